#pragma once

#include "base/core/components/ui_button_base.h"
#include "base/ui/widgets/ui_text_countdown.h"
#include "engine/ui/image.h"
#include "game/character/character_events.h"
#include "game/character/item/booster_asset.h"
#include "game/shell/ads/ads_placement.h"

namespace Game {

// Gives the player a booster for an ad, and shows how much of it is left. While a booster
// runs, the buttons of the others are hidden.
class BoosterButton : public Parlex::UIButtonBase {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 protected:
  void Tick() override;
  void Button_OnClick() override;

 private:
  void Run();
  void End();
  void ShowRunning(bool running);
  void SetTimeLeft(float seconds);
  void Post(bool isActive);
  void OnBooster(const Event_Character_Booster* event);

  Ref<SceneObject> _goAds;  // shown while the button can be pressed
  Ref<Image> _imgFill;
  Ref<Parlex::UITextTimeCountdownMS> _txtLeft;  // only shows the time; may be missing
  Shared<Booster_Asset> _config;
  AdsPlacement _adsPlacement = AdsPlacement::Unset;
  float _timeLeft = 0;  // seconds
};

}  // namespace Game
