/*
 * Answers the game's questions about input and lets a script play the player. Input reads the
 * InputPicture that Devices holds; InputScript pushes events into that same picture, just as
 * Devices does for real hardware, so scripted and real input take the same path to the game.
 */
#include "engine/input/input.h"

#include <algorithm>

#include "engine/input/devices.h"
#include "engine/input/input_script.h"

namespace {

// Const, so the queries below cannot change the picture; calls that do change it use
// Devices::Picture directly.
const InputPicture& Picture() { return Devices::Picture(); }

}  // namespace

bool Input::IsHeld(KeyCode key) { return Picture().Key(key).held; }
bool Input::WentDown(KeyCode key) { return Picture().Key(key).down; }
bool Input::WentUp(KeyCode key) { return Picture().Key(key).up; }
bool Input::BackWentDown() { return WentDown(KeyCode::Escape) || WentDown(KeyCode::Back); }

bool Input::IsHeld(MouseButton button) { return Picture().Mouse(button).held; }
bool Input::WentDown(MouseButton button) { return Picture().Mouse(button).down; }
bool Input::WentUp(MouseButton button) { return Picture().Mouse(button).up; }

Vec2 Input::MousePosition() { return Picture().mousePosition; }
float Input::Wheel() { return Picture().wheel; }
// Goes through Devices rather than the picture, since the read itself is what keeps text input on.
const std::string& Input::TypedText() { return Devices::ReadText(); }
const std::vector<KeyCode>& Input::KeyStrokes() { return Picture().strokes; }

float Input::Axis(std::string_view name) {
  const InputPicture& picture = Picture();
  if (name == "Horizontal") return picture.horizontal;
  if (name == "Vertical") return picture.vertical;
  if (name == "HorizontalArrow") return picture.look.x;
  if (name == "VerticalArrow") return picture.look.y;
  // An unknown name gives 0, like an axis at rest, without a warning.
  return 0;
}
void Input::ForgetWalkingKeys() { Devices::Picture().SetWalkingKeysForgotten(true); }
void Input::RecallWalkingKeys() { Devices::Picture().SetWalkingKeysForgotten(false); }

std::span<const Touch> Input::Touches() { return Picture().touches; }
Vec3 Input::Acceleration() { return Picture().acceleration; }

// ---- InputScript

namespace {

using Kind = InputEvent::Kind;
void Push(InputEvent event) { Devices::Picture().Push(std::move(event)); }

}  // namespace

void InputScript::Press(KeyCode key) { Push({.kind = Kind::KeyDown, .key = key}); }
void InputScript::Release(KeyCode key) { Push({.kind = Kind::KeyUp, .key = key}); }
// Both events are pushed in one call, with no frame between them.
void InputScript::Tap(KeyCode key) {
  Press(key);
  Release(key);
}
// Pushes the text alone, without key events; a script that needs the key strokes too must press
// the keys itself.
void InputScript::Type(std::string_view text) {
  Push({.kind = Kind::Text, .text = std::string(text)});
}

void InputScript::MoveMouse(Vec2 position) {
  Push({.kind = Kind::MouseMove, .position = position});
}
void InputScript::Press(MouseButton button) { Push({.kind = Kind::MouseDown, .button = button}); }
void InputScript::Release(MouseButton button) { Push({.kind = Kind::MouseUp, .button = button}); }
// The move comes first so that the button goes down at the position given.
void InputScript::Click(Vec2 position) {
  MoveMouse(position);
  Press(MouseButton::Left);
  Release(MouseButton::Left);
}
void InputScript::TurnWheel(float notches) { Push({.kind = Kind::Wheel, .amount = notches}); }

// The finger number is passed on as it is, while Devices numbers real fingers from 2 and leaves 0
// and 1 to the mouse.
void InputScript::TouchDown(int finger, Vec2 position) {
  Push({.kind = Kind::TouchDown, .finger = finger, .position = position});
}
void InputScript::TouchMove(int finger, Vec2 position) {
  Push({.kind = Kind::TouchMove, .finger = finger, .position = position});
}
void InputScript::TouchUp(int finger) { Push({.kind = Kind::TouchUp, .finger = finger}); }
void InputScript::TouchCancel(int finger) { Push({.kind = Kind::TouchCancel, .finger = finger}); }
void InputScript::Accelerate(Vec3 acceleration) {
  Push({.kind = Kind::Acceleration, .acceleration = acceleration});
}
