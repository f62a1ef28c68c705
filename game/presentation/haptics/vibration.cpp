/*
 * Translates each kind of feedback into likely function names and the forms its argument can take,
 * and lets HapticMethods find a match. If none accepts, one plain vibration of fixed length is
 * played. Continuous vibration repeats Vibrate in a task that belongs to the host.
 */
#include "game/presentation/haptics/vibration.h"

#include <stdexcept>

#include "engine/core/clock.h"
#include "engine/input/haptics.h"
#include "game/presentation/haptics/haptic_methods.h"

namespace Game {

namespace {

constexpr int kOneShotMilliseconds = 400;
constexpr int kPulseMilliseconds = 50;

void CallOrVibrate(std::initializer_list<std::string_view> names,
                   std::initializer_list<HapticArgument> arguments) {
  // Every name is tried with the first argument before the next argument gets its turn, so an
  // index goes before its text.
  for (const HapticArgument& argument : arguments)
    if (HapticMethods::Call({names.begin(), names.size()}, argument)) return;
  Haptics::Vibrate(kOneShotMilliseconds);
}

// The host is the first parameter, so that the task belongs to it.
Task<> Pulses(Component& /*host*/, float duration, float interval) {
  for (double elapsed = 0; elapsed < static_cast<double>(duration);) {
    Vibration::Vibrate(kPulseMilliseconds);
    double before = Clock::Time();
    co_await WaitSeconds(static_cast<double>(interval));
    // An interval of 0 would never bring elapsed up to duration, so the time that really passed is
    // counted instead.
    elapsed += interval > 0 ? static_cast<double>(interval) : Clock::Time() - before;
  }
}

}  // namespace

void Vibration::Impact(ImpactType type) {
  CallOrVibrate({"Impact", "ImpactOccurred", "ImpactFeedback"},
                {static_cast<int32_t>(type), EnumText(type)});
}

void Vibration::Selection() {
  CallOrVibrate({"Selection", "SelectionChanged", "SelectionFeedback"}, {std::monostate()});
}

void Vibration::Notification(NotificationType type) {
  CallOrVibrate({"Notification", "NotificationOccurred", "NotificationFeedback"},
                {static_cast<int32_t>(type), EnumText(type)});
}

// The 64-bit type is what marks the number as milliseconds; an int32_t would be taken for an index
// and refused by the built-in function.
void Vibration::Vibrate(int64_t milliseconds) {
  CallOrVibrate({"Vibrate", "VibrateFor", "VibrateMilliseconds", "VibrateForDuration"},
                {milliseconds});
}

Task<> Vibration::StartContinuousVibration(Ref<Component> host, float durationSeconds,
                                           float pulseInterval) {
  // This function is not a coroutine itself, so the exception reaches the caller at once and not
  // through the task.
  if (!host) throw std::invalid_argument("host");
  return Pulses(*host, durationSeconds, pulseInterval);
}

void Vibration::StopAllVibrationCoroutines(const Ref<Component>& host) {
  if (host) TaskCore::StopAllOf(*host);
}

}  // namespace Game
