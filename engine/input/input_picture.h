#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/input/input.h"

// Something a device or a script did, in the order it happened.
struct InputEvent {
  enum class Kind {
    KeyDown,
    KeyRepeat,
    KeyUp,
    Text,
    MouseMove,
    MouseDown,
    MouseUp,
    Wheel,
    TouchDown,
    TouchMove,
    TouchUp,
    TouchCancel,
    Acceleration,
    ReleaseAll,
  };
  Kind kind;
  KeyCode key = KeyCode::None;
  MouseButton button = MouseButton::Left;
  int finger = 0;
  Vec2 position{0, 0};
  float amount = 0;
  std::string text = {};
  Vec3 acceleration{0, 0, 0};
};

// Turns the events since the last frame into the state that Input shows. It stops before an event
// that would move a pointer away from where it was pressed or released in this frame. The rest
// waits for the next frame, but never more than a few presses.
class InputPicture {
 public:
  void Push(InputEvent event) { _events.push_back(std::move(event)); }
  void NextFrame(float seconds);

  struct Button {
    bool held = false, down = false, up = false;
    bool isForgotten = false;  // moves no axis until it is pressed anew
    bool IsPressed() const { return held || down; }
  };
  const Button& Key(KeyCode key) const { return _keys[static_cast<size_t>(key)]; }
  const Button& Mouse(MouseButton button) const { return _mouse[static_cast<size_t>(button)]; }

  Vec2 mousePosition{-1, -1};
  float wheel = 0;
  std::string text = {};
  std::vector<KeyCode> strokes;
  std::vector<Touch> touches;
  Vec3 acceleration{0, -1, 0};

  float horizontal = 0, vertical = 0;
  Vec2 look{0, 0};  // inches of this frame
  float Direction(KeyCode negative, KeyCode positive) const;
  void SetWalkingKeysForgotten(bool isForgotten);

 private:
  bool LeadsAway(const InputEvent& event);
  void Apply(const InputEvent& event);
  void Press(Button& button, bool down);
  void ReleaseAll();
  void Walk(float seconds);

  // A finger that lands and lifts between two frames still shows both, one after the other.
  struct Finger {
    Touch touch;
    std::optional<TouchPhase> ending;
  };
  Finger* Find(int finger);
  void Land(int finger, Vec2 position, bool isMouse);
  void MoveFinger(int finger, Vec2 position);
  void Lift(int finger, TouchPhase phase);
  void MoveMouseFingers();
  void AddWheelFingers();

  std::vector<InputEvent> _events;
  Button _keys[static_cast<size_t>(KeyCode::Count)];
  Button _mouse[3];
  std::vector<Finger> _fingers;
  float _stride = 0;   // of the walking keys, from 0 to 1
  Vec2 _mirror{0, 0};  // where Ctrl went down
  Vec3 _restingAcceleration{0, -1, 0};
  double _shaken = 0;
};
