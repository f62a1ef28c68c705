#include "game/presentation/ui/ui_button_focus.h"

#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "game/presentation/ui/ui_global_canvas.h"

namespace Game {

REGISTER_TYPE(UI_Button_Focus, "Game.UI_Button_Focus", Component);

void UI_Button_Focus::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_buttonRectTrans", _buttonRectTrans);
  fields("_button", _button);
  fields("_offset", _offset);
}

void UI_Button_Focus::OnCreate() {
  if (_button) _button->clicked.Add(this, &UI_Button_Focus::Button_OnClick);
}

void UI_Button_Focus::RefreshFocusPosition() {
  bool isSeen = _focus && TrySetPositionFromWorld(_focus->Position() + _offset);
  if (_root && _root->ActiveSelf() != isSeen) _root->SetActive(isSeen);
}

bool UI_Button_Focus::TrySetPositionFromWorld(const Vec3& point) {
  Ref<Canvas> canvas = UIGlobalCanvas::Canvas();
  Ref<Camera> camera = Camera::Main();
  if (!_buttonRectTrans || !canvas || !camera) return false;
  Vec3 screen = camera->WorldToScreen(point);
  if (screen.z < 0) return false;
  std::optional<Vec2> place = ScreenToLocalPoint(*UIGlobalCanvas::CanvasRectTrans(), Vec2(screen));
  if (place) _buttonRectTrans->SetAnchoredPosition(*place);
  return place.has_value();
}

}  // namespace Game
