/*
 * Turns the screen position of one pointer into a direction at most 1 long. The first pointer to
 * go down claims the stick, and its drags replace the stored position. Push works from that
 * position again on each update, so ResetStick lasts only until the next update while the claim
 * stands. LetGo ends the claim and puts a moved base back where SetParts found it.
 */
#include "engine/ui/joystick.h"

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

REGISTER_TYPE(Joystick, "Joystick").Callable("ResetStick", &Joystick::ResetStick);

void Joystick::Describe(Fields& fields) {
  fields("base", _base);
  fields("handle", _handle);
  fields("deadZone", _deadZone);
  fields("comesToFinger", _comesToFinger);
}

void Joystick::SetParts(const Ref<RectTransform>& base, const Ref<RectTransform>& handle) {
  _base = base;
  _handle = handle;
  if (_base) _basePosition = _base->AnchoredPosition();
}

void Joystick::OnCreate() { SetParts(_base ? _base : Ref(GetRect()), _handle); }

void Joystick::ResetStick() {
  _direction = Vec2(0);
  if (_handle) _handle->SetAnchoredPosition({0, 0});
}

void Joystick::LetGo() {
  ResetStick();
  _isDragged = false;
  if (_base && _comesToFinger && _base != GetRect()) _base->SetAnchoredPosition(_basePosition);
}

bool Joystick::Takes(const PointerEvent& event) const {
  if (event.id != PointerEvent::kMouse) return true;
  const std::optional<Vec2> push = PushAt(event.position);
  return push && glm::length(*push) <= 1;
}

void Joystick::OnPointerDown(const PointerEvent& event) {
  if (_isDragged || !_base) return;  // a second finger does not take it over
  _isDragged = true;
  _pointer = event.id;
  _finger = event.position;
  // Brings the centre of the base under the finger, so that the press itself is no push. A base
  // that is the component's own rectangle stays where it is.
  if (_comesToFinger && _base != GetRect())
    if (auto point = PointerToLocalPoint(*_base, event.position))
      _base->SetAnchoredPosition(_base->AnchoredPosition() + *point - _base->LocalRect().Center());
  Push();
}

void Joystick::OnDrag(const PointerEvent& event) {
  if (event.id != _pointer) return;
  _finger = event.position;
  Push();
}

void Joystick::OnPointerUp(const PointerEvent& event) {
  if (event.id == _pointer) LetGo();
}

float Joystick::Radius() const { return std::min(_base->Size().x, _base->Size().y) / 2; }

std::optional<Vec2> Joystick::PushAt(const Vec2& screenPoint) const {
  if (!_base || Radius() <= 0) return std::nullopt;
  auto point = PointerToLocalPoint(*_base, screenPoint);
  if (!point) return std::nullopt;
  // On a base of 200 by 200 the radius is 100, so a point 50 right of the centre gives (0.5, 0).
  return (*point - _base->LocalRect().Center()) / Radius();
}

void Joystick::Push() {
  const std::optional<Vec2> wanted = _isDragged ? PushAt(_finger) : std::nullopt;
  if (!wanted) return;
  const Vec2 push = ClampLength(*wanted, 1);
  if (_handle) _handle->SetAnchoredPosition(push * Radius());
  // The handle has already moved by then, so it shows even a push that the dead zone swallows.
  _direction = glm::length(push) < _deadZone ? Vec2(0) : push;
}
