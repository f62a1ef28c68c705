/*
 * Keeps a button near a place in the world while holding it clear of the screen's fixed controls.
 * While enabled, it recomputes the position before each canvas draw, and hides the root when there
 * is no focus or no position for it.
 */
#include "game/presentation/ui/ui_button_focus.h"

#include "engine/core/type_registry.h"
#include "engine/ui/canvas.h"
#include "game/presentation/ui/ui_global_canvas.h"

namespace Game {

REGISTER_TYPE(UI_Button_Focus, "Game.UI_Button_Focus", Component);

void UI_Button_Focus::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_buttonRectTrans", _buttonRectTrans);
  fields("_button", _button);
  fields("_focus", _focus);
  fields("_offset", _offset);
}

void UI_Button_Focus::OnCreate() {
  if (_button) _button->clicked.Add(this, &UI_Button_Focus::Button_OnClick);
}

void UI_Button_Focus::OnEnable() {
  Canvas::BeforeDraw().Add(this, &UI_Button_Focus::RefreshFocusPosition);
}
void UI_Button_Focus::OnDisable() {
  Canvas::BeforeDraw().Remove(this, &UI_Button_Focus::RefreshFocusPosition);
}

void UI_Button_Focus::RefreshFocusPosition() {
  SetActive(_focus && TrySetPositionFromWorld(_focus->Position() + _offset));
}

void UI_Button_Focus::SetActive(bool active) {
  // Runs before every draw, so the root is switched just when its state differs.
  if (_root && _root->ActiveSelf() != active) _root->SetActive(active);
}

// How far the stick, the fixed buttons and the banner ad reach into the screen.
constexpr Vec2 kLowerLeft{176, 370}, kUpperRight{186, 204};

bool UI_Button_Focus::TrySetPositionFromWorld(const Vec3& point) {
  std::optional<Vec2> place = UIGlobalCanvas::PointOf(point);
  if (!place || !_buttonRectTrans) return false;
  const Vec2 corner = UIGlobalCanvas::CanvasRectTrans()->Size() * 0.5f;
  const Bounds button = RelativeBounds(*_buttonRectTrans, *_buttonRectTrans);
  // The button's own extent is taken off as well, so its edges stay inside, not just its pivot. On
  // a 1920 by 1080 canvas, a centred 100 by 100 button may go from (-734, -120) to (724, 286).
  const Vec2 lowest = kLowerLeft - corner - Vec2(button.Min());
  const Vec2 highest = corner - kUpperRight - Vec2(button.Max());
  _buttonRectTrans->SetAnchoredPosition(glm::clamp(*place, lowest, highest));
  return true;
}

}  // namespace Game
