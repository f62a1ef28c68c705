#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/enum_names.h"
#include "engine/core/maths.h"
#include "engine/input/touch.h"

// clang-format off
enum class KeyCode {
  None,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Space, Enter, Escape, Tab, Backspace, Delete, Insert, Home, End, PageUp, PageDown,
  LeftArrow, RightArrow, UpArrow, DownArrow,
  LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
  Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon, Quote, Backquote, Comma, Period,
  Slash,
  Back,  // of a phone
  Count
};
ENUM_NAMES(KeyCode, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y,
           Z, Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, F1,
           F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Space, Enter, Escape, Tab, Backspace,
           Delete, Insert, Home, End, PageUp, PageDown, LeftArrow, RightArrow, UpArrow, DownArrow,
           LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, Minus, Equals,
           LeftBracket, RightBracket, Backslash, Semicolon, Quote, Backquote, Comma, Period, Slash,
           Back)
// clang-format on

enum class MouseButton { Left, Right, Middle };
ENUM_NAMES(MouseButton, Left, Right, Middle)

// What the player does with keys, mouse and fingers; it stays the same for a whole frame.
class Input {
 public:
  static bool IsHeld(KeyCode key);
  static bool WentDown(KeyCode key);  // in this frame; a quick tap shows both at once
  static bool WentUp(KeyCode key);
  static bool BackWentDown();  // Escape, or the back key of a phone

  static bool IsHeld(MouseButton button);
  static bool WentDown(MouseButton button);
  static bool WentUp(MouseButton button);

  static Vec2 MousePosition();  // pixels from the bottom left
  static float Wheel();         // notches of this frame, away from the player is positive

  // What text fields read: the text typed in this frame (UTF-8), and the keys in the order they
  // were struck, repeated while held. Only read the text while somebody types: as long as it is
  // read in every frame, an input method such as one for Vietnamese takes the keys, and the game
  // gets none.
  static const std::string& TypedText();
  static const std::vector<KeyCode>& KeyStrokes();

  // "Horizontal" (A D) and "Vertical" (S W) glide to -1 or 1 when a player starts to walk; stops
  // and turns count at once. "HorizontalArrow" and "VerticalArrow" (arrow keys) give inches of
  // finger travel for this frame.
  static float Axis(std::string_view name);
  // "Horizontal" and "Vertical" stop, and ignore the keys held now until they are pressed anew.
  static void ForgetWalkingKeys();
  static void RecallWalkingKeys();  // those still held count again

  static std::span<const Touch> Touches();  // in order of landing

  // Of the device, in g: (0, -1, 0) at rest. On a desktop F8 shakes it.
  static Vec3 Acceleration();
};
