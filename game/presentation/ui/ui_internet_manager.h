#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/core/task.h"
#include "engine/ui/button.h"

class Material;

namespace Game {

// Covers and pauses the game while it needs the internet and has none. Checks the connection every
// 15 seconds and whenever it is asked to; once the game is covered, only the button here uncovers
// it.
class UI_Internet_Manager : public Parlex::MonoSingleton<UI_Internet_Manager> {
 public:
  static void RequestCheck();  // returns at once
  static bool IsCheckEnabled();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void Tick() override;

 private:
  // Two secure addresses that answer anybody with internet access: a page made for detecting login
  // walls, and one that shows a visitor's connection.
  static constexpr char CHECK_URL_PRIMARY[] = "https://www.gstatic.com/generate_204";
  static constexpr char CHECK_URL_FALLBACK[] = "https://www.cloudflare.com/cdn-cgi/trace";
  static constexpr double CHECK_TIMEOUT_SECONDS = 5;
  static constexpr double IDLE_CHECK_INTERVAL = 15;
  static constexpr double RECONNECTING_SECONDS = 5;  // shown for so long at least

  Task<> Monitor(CancelToken token);
  Task<> Check(CancelToken token);
  Task<> Reconnect();
  Task<bool> CheckOnlineAsync(CancelToken token);  // a cancelled one never returns
  Task<bool> PingAsync(std::string url, CancelToken token);

  void SetRootActive(bool active);
  void ShowWarning();
  void SetTryAgainInteractable(bool interactable);
  void BtnTryAgain_OnClick();

  Ref<SceneObject> _root, _stateWarning, _stateReconnecting;
  Ref<Button> _btnTryAgain;
  std::string _checkUrlPrimary = CHECK_URL_PRIMARY, _checkUrlFallback = CHECK_URL_FALLBACK;
  double _checkTimeout = CHECK_TIMEOUT_SECONDS;  // of each address

  Shared<Material> _btnTryAgainDefaultMaterial;
  bool _isShowing = false, _isChecking = false;
  CancelToken _monitorCts;
};

}  // namespace Game
