/*
 * Turns kinds of haptic feedback into a strength and a length, records each accepted pulse and
 * hands it to the game pad through Devices. Play and Vibrate meet in PlayPulse, where the switch
 * is checked and the record kept.
 */
#include "engine/input/haptics.h"

#include <algorithm>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/input/devices.h"

namespace {

constexpr size_t kKeptPulses = 256;

struct HapticState {
  bool on = true;
  bool hasWarned = false;
  std::vector<HapticPulse> played;
};
RunStatic<HapticState> s_haptics;

struct Feel {
  float strength;
  int milliseconds;
};
Feel FeelOf(HapticKind kind) {
  switch (kind) {
    case HapticKind::Light: return {0.3f, 20};
    case HapticKind::Medium: return {0.6f, 40};
    case HapticKind::Heavy: return {1.0f, 60};
    case HapticKind::Selection: return {0.2f, 10};
    case HapticKind::Success: return {0.6f, 80};
    case HapticKind::Warning: return {0.7f, 120};
    case HapticKind::Failure: return {1.0f, 160};
    case HapticKind::Length: break;
  }
  // Length has only a strength here; its time comes from Vibrate. Passed to Play, it has 0
  // milliseconds, which PlayPulse refuses.
  return {0.7f, 0};
}

bool PlayPulse(HapticPulse pulse, float strength) {
  if (!s_haptics->on || pulse.milliseconds <= 0) return false;
  auto& played = s_haptics->played;
  // The 257th pulse pushes out the oldest.
  if (played.size() == kKeptPulses) played.erase(played.begin());
  played.push_back(pulse);
  if (Devices::Rumble(strength, pulse.milliseconds)) return true;
  // Warns just once, and only where game pads are looked for at all.
  if (Devices::HaveGamePads() && !s_haptics->hasWarned) {
    s_haptics->hasWarned = true;
    Log::Warning("no game pad that can rumble");
  }
  return false;
}

}  // namespace

bool Haptics::Play(HapticKind kind) {
  Feel feel = FeelOf(kind);
  return PlayPulse({kind, feel.milliseconds}, feel.strength);
}

bool Haptics::Vibrate(int milliseconds) {
  return PlayPulse({HapticKind::Length, std::min(milliseconds, 10000)},
                   FeelOf(HapticKind::Length).strength);
}

void Haptics::Stop() { Devices::Rumble(0, 0); }

bool Haptics::IsOn() { return s_haptics->on; }
void Haptics::SetOn(bool on) {
  s_haptics->on = on;
  if (!on) Stop();
}

// The span points into the record, so the next pulse may invalidate it.
std::span<const HapticPulse> Haptics::Played() { return s_haptics->played; }
