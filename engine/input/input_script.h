#pragma once

#include <string_view>

#include "engine/input/input.h"

// Plays in place of a person: tests and demonstrations press, type and touch with it.
// What it does shows in the next frame, together with what real devices report.
class InputScript {
 public:
  static void Press(KeyCode key);
  static void Release(KeyCode key);
  static void Tap(KeyCode key);  // down and up within one frame
  static void Type(std::string_view text);

  static void MoveMouse(Vec2 position);  // pixels from the bottom left
  static void Press(MouseButton button);
  static void Release(MouseButton button);
  static void Click(Vec2 position);  // moves there; down and up within one frame
  static void TurnWheel(float notches);

  static void TouchDown(int finger, Vec2 position);
  static void TouchMove(int finger, Vec2 position);
  static void TouchUp(int finger);
  static void TouchCancel(int finger);  // as when the system takes the screen away

  static void Accelerate(Vec3 acceleration);  // in g, until the next call
};
