#pragma once

#include <span>

#include "engine/core/enum_names.h"

enum class HapticKind { Light, Medium, Heavy, Selection, Success, Warning, Failure, Length };
ENUM_NAMES(HapticKind, Light, Medium, Heavy, Selection, Success, Warning, Failure, Length)

struct HapticPulse {
  HapticKind kind;
  int milliseconds;
};

// Short pulses in the player's hand: the rumble of a game pad, if there is one.
class Haptics {
 public:
  // False when nothing could be felt; the pulse is recorded all the same.
  static bool Play(HapticKind kind);
  static bool Vibrate(int milliseconds);
  static void Stop();

  static bool IsOn();
  static void SetOn(bool on);  // off: nothing is played or recorded

  // What was asked for in this run, the latest last; old ones are forgotten.
  static std::span<const HapticPulse> Played();
};
