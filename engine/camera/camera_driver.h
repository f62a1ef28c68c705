#pragma once

#include "engine/camera/camera_view.h"

// Belongs on the main camera and puts it where the current view says, after every OnLateUpdate. A
// new view is reached over the blend time; the first one, or one that follows none, at once. With
// no view enabled the camera is left alone.
class CameraDriver : public Component {
 public:
  float BlendTime() const { return _blendTime; }  // seconds
  void SetBlendTime(float seconds) { _blendTime = seconds; }

  const Ref<CameraView>& ActiveView() const { return _view; }
  bool IsBlending() const { return _blendPassed + 1e-6 < _blendLength; }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class CameraViews;
  void Drive(const Ref<CameraView>& view, const std::optional<CameraPose>& pose, float delta);
  void Show(const CameraPose& pose);

  float _blendTime = 2;
  Ref<CameraView> _view;
  CameraPose _from, _shown;
  double _blendPassed = 0, _blendLength = 0;
};
