/*
 * Polls whether the network is reachable and shows or hides the panel when that changes. One
 * instance is kept across scenes and does the polling; a spinner turns from Show until Hide.
 */
#include "sdk/popups/popup_no_internet.h"

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/device_info.h"

namespace Welkor {

REGISTER_TYPE(PopupNoInternet, "Welkor.PopupNoInternet", Component);

static RunStatic<Ref<PopupNoInternet>> s_noInternet;
static RunStatic<bool> s_enabled;

void PopupNoInternet::SetEnabledForAll(bool enabled) { *s_enabled = enabled; }

void PopupNoInternet::ForceCheck() {
  if (*s_noInternet) (*s_noInternet)->Evaluate();
}

void PopupNoInternet::Describe(Fields& fields) {
  PopupBase::Describe(fields);
  fields("checkInterval", _checkInterval);
  fields("loading", _loading);
  fields("rotateSpeed", _rotateSpeed);
  fields("rotateUseUnscaledTime", _rotateUseUnscaledTime);
}

void PopupNoInternet::OnCreate() {
  PopupBase::OnCreate();
  // Leaves before registering, so a disabled popup is never polled, not even by ForceCheck.
  if (!*s_enabled) return Owner().SetActive(false);
  // A later scene may bring its own copy; the first one stays.
  if (*s_noInternet) return Destroy(Ref<SceneObject>(&Owner()));
  *s_noInternet = this;
  Owner().SurviveSceneChanges();
}

void PopupNoInternet::OnEnable() {
  // Only the registered instance polls.
  if (*s_noInternet == this) Monitor(_monitorRoutine);
}
void PopupNoInternet::OnDisable() {
  _monitorRoutine.Cancel();
  _spinRoutine.Cancel();
}

Task<> PopupNoInternet::Monitor(CancelToken token) {
  co_await WaitNextFrame(token);
  while (true) {
    Evaluate();
    // At least half a second, even if the interval is set to zero.
    co_await WaitSeconds(std::max(_checkInterval, 0.5f), TaskClock::Real, token);
  }
}

void PopupNoInternet::Evaluate() {
  bool isOffline = !DeviceInfo::Facts().isNetworkReachable;
  // Acts on changes only. The stored state begins as online, so a start with a network does
  // nothing.
  if (std::exchange(_lastOffline, isOffline) == isOffline) return;
  if (isOffline)
    Show();
  else
    Hide();
}

void PopupNoInternet::Show() {
  // A repeated Show must not leave two spins running, which would double the speed.
  _spinRoutine.Cancel();
  Spin(_spinRoutine);
  PopupBase::Show();
}

void PopupNoInternet::Hide() {
  _spinRoutine.Cancel();
  PopupBase::Hide();
}

Task<> PopupNoInternet::Spin(CancelToken token) {
  while (true) {
    float seconds = _rotateUseUnscaledTime ? Clock::UnscaledDelta() : Clock::Delta();
    // At 180 degrees a second, a frame of 0.02 seconds turns it by 3.6 degrees.
    _loading->Rotate({0, 0, -_rotateSpeed * seconds});
    co_await WaitNextFrame(token);
  }
}

}  // namespace Welkor
