#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/ui/widgets/ui_text_countdown.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace DailyReward {

enum class DailyRewardType { Gem = 0, CharacterSkin = 1, Weapon = 2 };
ENUM_NAMES(DailyRewardType, Gem, CharacterSkin, Weapon)

}  // namespace DailyReward

namespace Game {

class Character_Skin_Asset;
class Item_Asset;
using DailyReward::DailyRewardType;

// Which picture of gems is shown.
enum class CurrencySize { Small = 0, Medium = 1, Large = 2, Big = 3 };
ENUM_NAMES(CurrencySize, Small, Medium, Large, Big)

// What one day of the gift row gives.
class DailyRewardConfig : public Asset {
 public:
  DailyRewardType dailyRewardType = DailyRewardType::Gem;
  int amount = 0;  // of gems
  CurrencySize currencySize = CurrencySize::Small;
  Shared<Item_Asset> weaponAsset;
  Shared<Character_Skin_Asset> characterSkinAsset;

  std::string AmountText() const;  // written like the balance
  void Describe(Fields& fields) override;
};

class DailyReward_Receiver {
 public:
  static void Receive(const Shared<DailyRewardConfig>& reward);
};

class DailyRewardButton : public Component {
 public:
  const Ref<::Button>& Button() const { return _button; }
  void Initialize(const Shared<DailyRewardConfig>& config, int dayIndex);
  void SetClaimed() { SetLook(false, false, true); }
  void SetTodayClaimed() { SetLook(false, true, true); }
  void SetToday() { SetLook(true, true, false); }
  void SetOtherDay() { SetLook(false, false, false); }

  void Describe(Fields& fields) override;

 private:
  void SetLook(bool isClaimable, bool isToday, bool isReceived);
  void ShowReward(const Ref<Image>& picture, const Shared<Sprite>& sprite, const std::string& name);

  Shared<DailyRewardConfig> rewardConfig;
  Ref<::Button> _button;
  Ref<::Text> _txtDay, _txtReward;
  Ref<Image> _thumbSkin, _thumbWeapon;
  Ref<SceneObject> _received, _today;
  std::map<CurrencySize, Ref<SceneObject>> _gemMapper;
};

// A row of gifts that are fetched one after the other, one a day. No day is ever missed.
class DailyRewardScreen : public Component {
 public:
  static Event<bool>& OnDailyRewardStatusUpdated();  // whether a gift can be fetched now
  static bool CheckHasUnclaimedReward(int totalDays);

  void RefreshUI();
  void Show();
  void Hide();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void Claim(int dayIndex);
  void CheatNextDay();  // these two for developers
  void ResetDailyRewardData();

  std::vector<Ref<DailyRewardButton>> dailyRewardButtons;
  std::vector<Shared<DailyRewardConfig>> dailyRewardConfigs;
  Ref<::Button> closeButton;
  Ref<Parlex::UITextTimeCountdown> _nextGift;  // shown until the next gift is due
  Shared<Parlex::Audio::AudioConfig> _sfxClaimReward;
};

// Marks the button of the gift row while a gift can be fetched.
class DailyRewardNotification : public Component {
 public:
  void UpdateNotificationUI(bool hasReward);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Refresh();
  void Pulse();
  void StopPulse();

  int totalRewardDays = 7;
  Ref<Image> notifyIconImage;
  Tween pulseTween;
};

}  // namespace Game
