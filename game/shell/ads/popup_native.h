#pragma once

#include "engine/core/task.h"
#include "engine/scene/scene_object.h"

namespace Game {

// Makes room for an ad on the left of a popup: its content moves to the right half of the screen.
// While there is none to show, the popup stays as it is and the banner is shown instead.
class PopupNative : public Component {
 public:
  virtual void Show();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  static constexpr double _nativeRetryInterval = 2;  // seconds

  // How the popup was authored.
  struct Layout {
    Ref<Transform> parent;
    int siblingIndex = 0;
    Vec2 pivot, anchoredPosition, anchorMin, anchorMax, sizeDelta;
  };

  Task<> Retry(CancelToken token);
  void KeepPlace();  // also when the window changes
  void ApplyRightHalfLayout();
  float ScaleFor(const Vec2& available, float height) const;
  void RestoreContentTransform();

  Ref<SceneObject> _content;
  std::string _rightHalfWrapperName = "NativeRight";
  bool _keepRatio = false;
  float _paddingPercent = 3;           // of the canvas, on each side
  float _verticalPaddingPercent = 10;  // likewise

  Layout _original;
  Ref<RectTransform> _rightHalfWrapper;
  bool _isUsingRightHalfWrapper = false;
  bool _isNativeSuccess = false;
  IVec2 _window{0, 0};  // its size when the ad was placed
  CancelToken _nativeRetryCts;
};

}  // namespace Game
