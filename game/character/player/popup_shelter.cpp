/*
 * Keeps one flag that is on while a popup is open and for 1.5 seconds after the last one or an ad
 * has closed. Popup and frame loop events drive it, and each change goes through Set, which also
 * tells the listeners.
 */
#include "game/character/player/popup_shelter.h"

#include "base/ui/popup/popup_manager.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/tween/tween_handle.h"
#include "game/shell/ads/ads_break.h"
#include "game/shell/loading/scene_change.h"

namespace Game {

using Parlex::PopupManager;

namespace {

struct Shelter {
  bool isOn = false;
  TweenHandle respite;
  Event<> changed;
};
RunStatic<Shelter> s_shelter;

void Set(bool isOn) {
  // An older delay must not run out and end protection that has begun since.
  s_shelter->respite.Stop();
  s_shelter->isOn = isOn;
  s_shelter->changed.Raise();
}

const StartHook s_listen(StartMoment::BeforeFirstScene, [] {
  PopupManager::EventPopupOpened().Add(nullptr, [](const auto&) { Set(true); });
  PopupManager::EventPopupClosed().Add(nullptr, [](const auto&) { PopupShelter::GiveRespite(); });
  FrameLoop::Resumed().Add(nullptr, &PopupShelter::GiveRespite);  // after an ad
  AdsBreak_Static::EventAsked().Add(
      nullptr, [](bool& isOK) { isOK = isOK && PopupShelter::MayInterrupt(); });
});

}  // namespace

bool PopupShelter::IsBehindPopup() { return PopupManager::Count() > 0; }
bool PopupShelter::IsOn() { return s_shelter->isOn; }
bool PopupShelter::MayInterrupt() { return !IsOn() && !IsSceneChanging(); }
void PopupShelter::GiveRespite() {
  constexpr float kRespite = 1.5f;  // seconds
  // With another popup still open, the flag stays on without a time limit.
  if (IsBehindPopup()) return;
  Set(true);
  s_shelter->respite = TweenHandle::Delay(nullptr, kRespite, [] { Set(false); });
}
Event<>& PopupShelter::EventChanged() { return s_shelter->changed; }

}  // namespace Game
