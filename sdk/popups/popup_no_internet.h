#pragma once

#include "engine/core/task.h"
#include "sdk/popups/popup_base.h"

namespace Welkor {

// Covers the game while the device is offline. Off unless it is enabled before it is created.
class PopupNoInternet : public PopupBase {
 public:
  static void SetEnabledForAll(bool enabled);
  static void ForceCheck();  // now

  void Show() override;
  void Hide() override;

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Task<> Monitor(CancelToken token);
  Task<> Spin(CancelToken token);
  void Evaluate();

  float _checkInterval = 1;  // seconds
  Ref<Transform> _loading;
  float _rotateSpeed = 180;  // degrees a second
  bool _rotateUseUnscaledTime = true;

  bool _lastOffline = false;
  CancelToken _monitorRoutine, _spinRoutine;
};

}  // namespace Welkor
