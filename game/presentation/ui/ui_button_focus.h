#pragma once

#include "engine/scene/rect_transform.h"
#include "engine/ui/button.h"

namespace Game {

// A button on the screen over a place in the world; hidden while that place is behind the camera.
// It is placed when the camera has moved, so it stands still over its place. While its place is
// beside the picture or under fixed buttons, it waits next to them.
class UI_Button_Focus : public Component {
 public:
  const Ref<Transform>& Focus() const { return _focus; }
  void SetFocus(const Ref<Transform>& focus) { _focus = focus; }
  void Unfocus() { _focus = nullptr; }
  const Vec3& Offset() const { return _offset; }
  void SetOffset(const Vec3& offset) { _offset = offset; }
  const Ref<::Button>& Button() const { return _button; }
  const Ref<RectTransform>& ButtonRectTrans() const { return _buttonRectTrans; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void Button_OnClick() {}

 private:
  void RefreshFocusPosition();
  void SetActive(bool active);
  bool TrySetPositionFromWorld(const Vec3& point);

  Ref<SceneObject> _root;  // shown and hidden; a child, or hiding it would end the tracking
  Ref<RectTransform> _buttonRectTrans;
  Ref<::Button> _button;
  Ref<Transform> _focus;
  Vec3 _offset{0, 0, 0};
};

}  // namespace Game
