/*
 * Checks the connection in coroutines and covers the game when a check fails. The timer in Monitor
 * and RequestCheck both go through Check to CheckOnlineAsync, and a failure ends in ShowWarning;
 * Reconnect, started by the button, runs the same check to get out again. _isChecking and
 * _isShowing keep these paths from overlapping, and _monitorCts ends the timer and its checks when
 * the component is disabled.
 */
#include "game/presentation/ui/ui_internet_manager.h"

#include "base/ui/popup/back_key.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/net/http_request.h"
#include "engine/scene/device_info.h"
#include "engine/text/graphic.h"
#include "game/presentation/config/factory_config.h"
#include "sdk/services/remote_config.h"

namespace Game {

REGISTER_TYPE(UI_Internet_Manager, "Game.UI_Internet_Manager", Parlex::MonoBase);

void UI_Internet_Manager::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_stateWarning", _stateWarning);
  fields("_stateReconnecting", _stateReconnecting);
  fields("_btnTryAgain", _btnTryAgain);
  fields("_checkUrlPrimary", _checkUrlPrimary);
  fields("_checkUrlFallback", _checkUrlFallback);
  fields("_checkTimeout", _checkTimeout);
}

void UI_Internet_Manager::OnCreate() {
  MonoSingleton::OnCreate();
  if (!IsTheInstance()) return;
  // The material has to be kept before SetTryAgainInteractable first puts the grey one in its
  // place.
  if (Ref<Graphic> image = _btnTryAgain->TargetGraphic())
    _btnTryAgainDefaultMaterial = image->GetMaterial();
  _btnTryAgain->clicked.Add(this, &UI_Internet_Manager::BtnTryAgain_OnClick);
  SetRootActive(false);
}

void UI_Internet_Manager::OnEnable() {
  MonoBase::OnEnable();
  if (IsTheInstance()) Monitor(_monitorCts);
}

void UI_Internet_Manager::OnDisable() {
  MonoBase::OnDisable();
  _monitorCts.Cancel();
  // The time scale is global, so a component disabled while it covers the game has to set it back,
  // or the game would stay frozen.
  if (_isShowing) SetRootActive(false);
}

// ---- Checks

bool UI_Internet_Manager::IsCheckEnabled() {
  return Welkor::RemoteConfig::CONFIG()->isInternetRequiredEnabled;
}

void UI_Internet_Manager::RequestCheck() {
  if (!HasInstance()) return;
  Ref<UI_Internet_Manager> manager = Instance();
  if (!manager->_isShowing && !manager->_isChecking) manager->Check(manager->_monitorCts);
}

Task<> UI_Internet_Manager::Monitor(CancelToken token) {
  while (true) {
    co_await WaitSeconds(IDLE_CHECK_INTERVAL, TaskClock::Unscaled, token);
    // A turn that meets a shown warning or a running check is skipped, not made up for; the next
    // comes a full interval later.
    if (!_isShowing && !_isChecking) co_await Check(token);
  }
}

Task<> UI_Internet_Manager::Check(CancelToken token) {
  bool isOnline = co_await CheckOnlineAsync(token);
  if (!isOnline) ShowWarning();
}

Task<bool> UI_Internet_Manager::CheckOnlineAsync(CancelToken token) {
  if (!IsCheckEnabled()) co_return true;
  // The destructor clears the flag on each way out, also when a cancelled coroutine is destroyed.
  // A flag left true would block all later checks.
  struct Running {
    explicit Running(bool& flag) : isChecking(flag) { isChecking = true; }
    ~Running() { isChecking = false; }
    bool& isChecking;
  } running(_isChecking);
  // Up to here nothing waits, so without a network RequestCheck has covered the game by the time
  // it returns.
  if (!DeviceInfo::Facts().isNetworkReachable) co_return false;
  bool answers = co_await PingAsync(_checkUrlPrimary, token);
  if (!answers) answers = co_await PingAsync(_checkUrlFallback, token);
  co_return answers;
}

Task<bool> UI_Internet_Manager::PingAsync(std::string url, CancelToken token) {
  HttpReply reply = co_await HttpRequest(url).TimeOut(_checkTimeout).Until(token);
  co_return reply.Succeeded();
}

// ---- The view

// In each frame, because the end of another pause lets the game go on.
void UI_Internet_Manager::Tick() {
  if (_isShowing) Clock::SetTimeScale(0);
}

void UI_Internet_Manager::SetRootActive(bool active) {
  // This needs the old _isShowing, so it comes before the assignment. The call from OnCreate thus
  // leaves a time scale set by others alone.
  if (_isShowing && !active) Clock::SetTimeScale(1);
  if (active)
    Parlex::BackKey::Take(*this);
  else
    Parlex::BackKey::Leave(*this);
  _isShowing = active;
  if (_root) _root->SetActive(active);
}

void UI_Internet_Manager::ShowWarning() {
  SetRootActive(true);
  _stateWarning->SetActive(true);
  _stateReconnecting->SetActive(false);
  SetTryAgainInteractable(true);
}

void UI_Internet_Manager::SetTryAgainInteractable(bool interactable) {
  if (!_btnTryAgain) return;
  _btnTryAgain->SetInteractable(interactable);
  if (Ref<Graphic> image = _btnTryAgain->TargetGraphic())
    image->SetMaterial(interactable ? _btnTryAgainDefaultMaterial
                                    : Factory_Config::MaterialGrayScale());
}

void UI_Internet_Manager::BtnTryAgain_OnClick() {
  if (!_isChecking) Reconnect();
}

Task<> UI_Internet_Manager::Reconnect() {
  _stateWarning->SetActive(false);
  _stateReconnecting->SetActive(true);
  SetTryAgainInteractable(false);
  // The check runs beside the wait, so the longer of the two counts: an answer after 1 second
  // still shows the view for 5, and two silent addresses with 5 seconds each show it for about 10.
  // The wait is unscaled because the time scale is 0 here.
  Task<bool> check = CheckOnlineAsync({});
  co_await WaitSeconds(RECONNECTING_SECONDS, TaskClock::Unscaled);
  bool isOnline = co_await check;
  if (!isOnline) {
    ShowWarning();
    co_return;
  }
  SetRootActive(false);
  SetTryAgainInteractable(true);
}

}  // namespace Game
