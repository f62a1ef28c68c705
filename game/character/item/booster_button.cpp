#include "game/character/item/booster_button.h"

#include "engine/core/type_registry.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/shell/ads/ads_helper.h"

namespace Game {

REGISTER_TYPE(BoosterButton, "Game.BoosterButton", Parlex::UIButtonBase);

using Parlex::StaticBus;

void BoosterButton::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_goAds", _goAds);
  fields("_imgFill", _imgFill);
  fields("_txtLeft", _txtLeft);
  fields("_config", _config);
  fields("_adsPlacement", _adsPlacement);
}

void BoosterButton::OnCreate() {
  UIButtonBase::OnCreate();
  StaticBus<Event_Character_Booster>::Subscribe(this, &BoosterButton::OnBooster);
}
void BoosterButton::OnStart() {
  UIButtonBase::OnStart();
  ShowRunning(false);
}

void BoosterButton::ShowRunning(bool running) {
  _goAds->SetActive(!running);
  _imgFill->Owner().SetActive(running);
}

void BoosterButton::Button_OnClick() {
  if (!_goAds->ActiveSelf()) return;
  Ref<BoosterButton> self = this;
  AdsHelper::ShowRewarded(
      [self](bool earned) {
        if (earned && self) self->Run();
      },
      _adsPlacement);
}

void BoosterButton::Run() {
  Post(true);
  ShowRunning(true);
  _txtLeft->Init(_config->Duration());
  _tween.Stop();
  _tween = TweenHandle::Value(this, 1.0f, 0, _config->Duration(), [this](float left) {
             _imgFill->SetFillAmount(left);
           }).OnComplete([this] {
    ShowRunning(false);
    Post(false);
  });
}

void BoosterButton::Post(bool isActive) {
  Ref<Player> player = GameStatic::Player();
  StaticBus<Event_Character_Booster>::Post({.character = player ? player->Character() : nullptr,
                                            .config = _config,
                                            .isActive = isActive});
}

void BoosterButton::OnBooster(const Event_Character_Booster* event) {
  Owner().SetActive(!event->isActive || event->config == _config);
}

}  // namespace Game
