/*
 * Turns a queue of input events into one frame's picture of keys, mouse, touches and axes.
 * NextFrame first drops what lasted only one frame, then feeds waiting events to Apply until
 * LeadsAway asks it to stop, and last derives touches, walking, look and acceleration. The mouse
 * takes part as a finger of its own, with a mirrored second one while Ctrl is held, so Apply must
 * update the buttons before it moves those fingers. Fingers stay in _fingers for one frame after
 * they lift, which lets a reader see the end.
 */
#include "engine/input/input_picture.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kMouseFinger = 0, kMirrorFinger = 1;
constexpr float kSecondsToFullStride = 1.0f / 3;
constexpr float kLookInchesPerSecond = 6;
constexpr float kWheelPixels = 20;  // a notch changes the fingers' distance by this
// The fingers' distance before the wheel turns, so one notch up shows them going from 200 to 220
// pixels apart.
constexpr float kWheelFingerDistance = 200;
constexpr float kShakesPerSecond = 5;
constexpr int kMostWaitingPresses = 3;

// Only presses count towards the limit on waiting events; moves and releases can queue up without
// forcing a frame to hurry.
bool IsPress(const InputEvent& event) {
  return event.kind == InputEvent::Kind::MouseDown || event.kind == InputEvent::Kind::TouchDown;
}

}  // namespace

void InputPicture::NextFrame(float seconds) {
  // Only the edges are cleared. held lasts until a release arrives.
  for (Button& key : _keys) key.down = key.up = false;
  for (Button& button : _mouse) button.down = button.up = false;
  wheel = 0;
  text.clear();
  strokes.clear();
  // Must come before the phases are reset below, or a finger that has ended would turn Stationary
  // and never leave.
  std::erase_if(_fingers, [](const Finger& finger) {
    return finger.touch.phase == TouchPhase::Ended || finger.touch.phase == TouchPhase::Canceled;
  });
  for (Finger& finger : _fingers) {
    // A finger that landed and lifted in the last frame showed Began there and shows its end now.
    // The erasure above takes it out one frame later.
    finger.touch.phase = finger.ending.value_or(TouchPhase::Stationary);
    finger.touch.movement = {0, 0};
  }

  // When too many clicks are waiting, one frame takes several of them, or the game would lag behind
  // more and more.
  auto waiting = std::ranges::count_if(_events, &IsPress);
  size_t count = 0;
  // The first event always gets through, because no button edge and no Began is left at this
  // point, so a queue that isn't empty shrinks in every frame. With five presses waiting, the
  // first two go through without a stop; from then on three are left and LeadsAway may end the
  // frame.
  for (; count < _events.size(); ++count) {
    const InputEvent& event = _events[count];
    if (waiting <= kMostWaitingPresses && LeadsAway(event)) break;
    if (IsPress(event)) --waiting;
    Apply(event);
  }
  _events.erase(_events.begin(), _events.begin() + static_cast<std::ptrdiff_t>(count));

  touches.clear();
  for (const Finger& finger : _fingers) touches.push_back(finger.touch);
  if (wheel != 0) AddWheelFingers();

  Walk(seconds);
  // Scaled by the frame's length and not by the stride: a held key gives 0.2 inches in a frame of
  // 1/30 second.
  look = Vec2(Direction(KeyCode::LeftArrow, KeyCode::RightArrow),
              Direction(KeyCode::DownArrow, KeyCode::UpArrow)) *
         (kLookInchesPerSecond * seconds);

  acceleration = _restingAcceleration;
  // Swings x by up to 2 around its resting value. The time starts from zero with each new press,
  // so every shake begins in the same way.
  if (Key(KeyCode::F8).IsPressed()) {
    _shaken += static_cast<double>(seconds);
    acceleration.x += 2 * std::sin(2 * kPi * kShakesPerSecond * static_cast<float>(_shaken));
  } else {
    _shaken = 0;
  }
}

// Whether this frame would no longer show where a pointer went down or up in it.
bool InputPicture::LeadsAway(const InputEvent& event) {
  using Kind = InputEvent::Kind;
  switch (event.kind) {
    case Kind::MouseMove:
      return event.position != mousePosition &&
             std::ranges::any_of(_mouse,
                                 [](const Button& button) { return button.down || button.up; });
    // A second press in the same frame would melt into the first one, since down is only a flag.
    case Kind::MouseDown: return Mouse(event.button).down;
    case Kind::TouchDown:
    case Kind::TouchMove: {
      const Finger* landed = Find(event.finger);
      return landed && landed->touch.phase == TouchPhase::Began &&
             (event.kind == Kind::TouchDown || event.position != landed->touch.position);
    }
    default: return false;
  }
}

void InputPicture::Apply(const InputEvent& event) {
  using Kind = InputEvent::Kind;
  switch (event.kind) {
    case Kind::KeyDown:
    case Kind::KeyRepeat:
      if (event.kind == Kind::KeyDown) {
        bool isControl = event.key == KeyCode::LeftControl || event.key == KeyCode::RightControl;
        // Has to read held before Press changes it. Another KeyDown of a key that is already held
        // leaves the centre where it was.
        if (isControl && !Key(event.key).held) _mirror = mousePosition;
        Press(_keys[static_cast<size_t>(event.key)], true);
        if (isControl) MoveMouseFingers();
      }
      strokes.push_back(event.key);
      break;
    case Kind::KeyUp:
      Press(_keys[static_cast<size_t>(event.key)], false);
      MoveMouseFingers();
      break;
    case Kind::Text: text += event.text; break;
    case Kind::MouseMove:
      mousePosition = event.position;
      MoveMouseFingers();
      break;
    case Kind::MouseDown:
      Press(_mouse[static_cast<size_t>(event.button)], true);
      if (event.button == MouseButton::Left) {
        // The mouse finger lands before its mirror, so it comes first in the list when both land
        // together.
        Land(kMouseFinger, mousePosition, true);
        MoveMouseFingers();
      }
      break;
    case Kind::MouseUp:
      Press(_mouse[static_cast<size_t>(event.button)], false);
      if (event.button == MouseButton::Left) {
        Lift(kMouseFinger, TouchPhase::Ended);
        Lift(kMirrorFinger, TouchPhase::Ended);
      }
      break;
    case Kind::Wheel: wheel += event.amount; break;
    case Kind::TouchDown: Land(event.finger, event.position, false); break;
    case Kind::TouchMove: MoveFinger(event.finger, event.position); break;
    case Kind::TouchUp: Lift(event.finger, TouchPhase::Ended); break;
    case Kind::TouchCancel: Lift(event.finger, TouchPhase::Canceled); break;
    case Kind::Acceleration: _restingAcceleration = event.acceleration; break;
    case Kind::ReleaseAll: ReleaseAll(); break;
  }
}

void InputPicture::Press(Button& button, bool down) {
  // A repeated down or up makes no new edge. A press and a release within one frame set both flags
  // and leave held false.
  if (button.held == down) return;
  button.held = down;
  if (down) button.isForgotten = false;
  (down ? button.down : button.up) = true;
}

void InputPicture::ReleaseAll() {
  for (Button& key : _keys) Press(key, false);
  for (Button& button : _mouse) Press(button, false);
  // Lift only marks fingers and erases none, so the loop's iterators stay valid.
  for (Finger& finger : _fingers) Lift(finger.touch.finger, TouchPhase::Canceled);
  _stride = 0;
}

float InputPicture::Direction(KeyCode negative, KeyCode positive) const {
  // IsPressed also counts a key that went down and up since the last frame, so even a short tap
  // pushes for one frame. Opposite keys cancel out to 0.
  auto push = [this](KeyCode key) {
    return Key(key).IsPressed() && !Key(key).isForgotten ? 1.0f : 0.0f;
  };
  return push(positive) - push(negative);
}

// The keys stay held for whoever asks, but stop steering until Press sees them go down again. The
// axes are zeroed here because Walk sets them only in the next frame.
void InputPicture::SetWalkingKeysForgotten(bool isForgotten) {
  for (KeyCode key : {KeyCode::A, KeyCode::D, KeyCode::S, KeyCode::W})
    _keys[static_cast<size_t>(key)].isForgotten = isForgotten;
  if (isForgotten) horizontal = vertical = _stride = 0;
}

// Only a start is gentle. The stride fades slowly, so that a player who changes keys keeps it, even
// with a short moment in between.
void InputPicture::Walk(float seconds) {
  const Vec2 way(Direction(KeyCode::A, KeyCode::D), Direction(KeyCode::S, KeyCode::W));
  // The stride grows by three per second, 0.05 in a frame of 1/60 second. With no direction it
  // shrinks at the same rate, while the axes drop to 0 at once because way is zero.
  _stride = MoveTowards(_stride, way == Vec2(0) ? 0.0f : 1.0f, seconds / kSecondsToFullStride);
  horizontal = way.x * _stride;
  vertical = way.y * _stride;
}

// The pointer leads into the vector and is void after the next landing or erasure.
InputPicture::Finger* InputPicture::Find(int finger) {
  auto found = std::ranges::find(_fingers, finger, [](const Finger& f) { return f.touch.finger; });
  return found == _fingers.end() ? nullptr : &*found;
}

void InputPicture::Land(int finger, Vec2 position, bool isMouse) {
  // A number that is still down ignores a second landing. One that has ended, or is about to,
  // makes room for the new touch, even if its end was never shown.
  if (Finger* known = Find(finger)) {
    bool hasLeft = known->ending || known->touch.phase == TouchPhase::Ended ||
                   known->touch.phase == TouchPhase::Canceled;
    if (!hasLeft) return;
    _fingers.erase(_fingers.begin() + (known - _fingers.data()));
  }
  Finger landed;
  landed.touch = {finger, position, {0, 0}, TouchPhase::Began, isMouse};
  _fingers.push_back(landed);
}

void InputPicture::MoveFinger(int finger, Vec2 position) {
  Finger* known = Find(finger);
  if (!known || known->touch.position == position) return;
  // Several moves in one frame add up: from 100 over 110 to 120 gives a movement of 20. A finger
  // that has just landed keeps the phase Began.
  known->touch.movement += position - known->touch.position;
  known->touch.position = position;
  if (known->touch.phase == TouchPhase::Stationary) known->touch.phase = TouchPhase::Moved;
}

void InputPicture::Lift(int finger, TouchPhase phase) {
  Finger* known = Find(finger);
  if (!known) return;
  // An end in the landing frame is put off, or the new phase would hide Began.
  if (known->touch.phase == TouchPhase::Began)
    known->ending = phase;
  else
    known->touch.phase = phase;
}

void InputPicture::MoveMouseFingers() {
  if (!Mouse(MouseButton::Left).held) return;
  MoveFinger(kMouseFinger, mousePosition);
  bool mirrors = Key(KeyCode::LeftControl).held || Key(KeyCode::RightControl).held;
  // The mouse's reflection through the point where Ctrl went down: with the centre at (100, 100)
  // and the mouse at (110, 100) it is (90, 100).
  Vec2 opposite = 2.0f * _mirror - mousePosition;
  if (!mirrors)
    Lift(kMirrorFinger, TouchPhase::Ended);
  else if (!Find(kMirrorFinger))
    Land(kMirrorFinger, opposite, true);
  else
    MoveFinger(kMirrorFinger, opposite);
}

// These fingers go into touches only, not into _fingers, so they vanish with the next frame.
// position is where a finger ends up, and position minus movement is where it was: one notch puts
// them 110 pixels to either side of the mouse, each having moved 10.
void InputPicture::AddWheelFingers() {
  float change = wheel * kWheelPixels;
  auto add = [&](int finger, float side, float movement) {
    Vec2 position = mousePosition + Vec2(side * (kWheelFingerDistance + change) / 2, 0);
    touches.push_back({finger, position, {movement, 0}, TouchPhase::Moved, true});
  };
  bool isPressing = Find(kMouseFinger) != nullptr;
  // Ctrl already holds the second finger, and a number must not appear twice.
  if (Find(kMirrorFinger)) return;
  if (isPressing) {
    // The pressing finger stays still; the other one does all the moving.
    touches.push_back({kMirrorFinger,
                       mousePosition + Vec2(kWheelFingerDistance + change, 0),
                       {change, 0},
                       TouchPhase::Moved,
                       true});
    return;
  }
  add(kMouseFinger, -1, -change / 2);
  add(kMirrorFinger, 1, change / 2);
}
