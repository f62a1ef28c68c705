#pragma once

#include "base/core/components/config_asset.h"
#include "base/core/data/data_value.h"
#include "engine/scene/scene_object.h"
#include "game/economy/daily/daily_login_asset.h"

namespace Game {

// The calendar of login rewards. Day 1 is the day on which the player first looks at it;
// every midnight in UTC opens the next one, up to the last.
class Factory_DailyLogin : public Parlex::ConfigAssetSingleton<Factory_DailyLogin> {
 public:
  static const std::vector<Shared<Daily_Login_Asset>>& Configs() { return Loaded()._configs; }
  static const Shared<Sprite>& TodayFrame() { return Loaded()._todayFrame; }
  static const Shared<Sprite>& NormalFrame() { return Loaded()._normalFrame; }
  static const Shared<Sprite>& PremiumFrame() { return Loaded()._premiumFrame; }
  static const Shared<Sprite>& SpecialFrame() { return Loaded()._specialFrame; }
  static const Shared<Sprite>& GetFrame(Daily_Login_Day_Type type);

  // Days are counted from 0 here, from 1 in the save.
  static int64_t DaysPassed();   // since the first one, also beyond the last
  static int CurrentDayIndex();  // -1 for an empty calendar
  static Daily_Login_Claim_State GetClaimState(int dayIndex);
  static Parlex::DataValue<bool>* Status(const Shared<Daily_Login_Asset>& day);  // whether claimed

  // Glides to the day that gives the thing, else to today.
  static void ShowPopup(const Shared<Asset>& thing = {});

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_DailyLogin>;

  std::vector<Shared<Daily_Login_Asset>> _configs;
  Shared<Sprite> _todayFrame, _normalFrame, _premiumFrame, _specialFrame;
  Ref<SceneObject> _popup;
};

}  // namespace Game
