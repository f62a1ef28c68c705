/*
 * Checks the path from Vibration through the method table to the pulses that Haptics records. The
 * tests replace the table to force each fallback, and run game time to count repeated pulses.
 */
#include <gtest/gtest.h>

#include "engine/input/haptics.h"
#include "game/presentation/haptics/haptic_methods.h"
#include "game/presentation/haptics/vibration.h"
#include "game/testing/own_content.h"

namespace Game {
namespace {

std::string Felt() {
  std::string text;
  for (const HapticPulse& pulse : Haptics::Played())
    text += std::string(EnumText(pulse.kind)) + " ";
  return text;
}

TEST(HapticsTest, EachOperationFindsItsMethod) {
  TestGame game(OwnContent());
  Vibration::Impact(Vibration::ImpactType::Heavy);
  Vibration::Notification(Vibration::NotificationType::Error);
  Vibration::Selection();
  Vibration::Vibrate(200);
  // Error is index 2 of its enum and must land on Failure, the third kind from Success.
  EXPECT_EQ(Felt(), "Heavy Failure Selection Length ");
  EXPECT_EQ(Haptics::Played().back().milliseconds, 200);
  // With the table empty, Selection falls back to a plain vibration, and the switch must silence
  // that too, so the count stays 4.
  Haptics::SetOn(false);
  HapticMethods::All().clear();
  Vibration::Selection();
  EXPECT_EQ(Haptics::Played().size(), 4u);
}

TEST(HapticsTest, WithoutAMethodThatFitsThereIsOnePlainVibration) {
  TestGame game(OwnContent());
  int calls = 0;
  // "HapticsPlugin" is a known name and so wins over the second provider. Its function takes 2
  // arguments and Impact offers 1, so neither function is called.
  HapticMethods::All() = {{"HapticsPlugin", "impact", 2, [&](auto&) { return ++calls, true; }},
                          {"MyHapticsThing", "IMPACT", 1, [&](auto&) { return ++calls, true; }}};
  Vibration::Impact(Vibration::ImpactType::Heavy);
  EXPECT_EQ(Felt(), "Length ");
  EXPECT_EQ(calls, 0);

  // A method that doesn't take numbers gets the name.
  std::string told;
  HapticMethods::All() = {{"MyHapticsThing", "ImpactOccurred", 1, [&](const HapticArgument& what) {
                             const std::string_view* name = std::get_if<std::string_view>(&what);
                             if (name) told = *name;
                             return name != nullptr;
                           }}};
  // The index is offered first and refused, then the name is accepted. The one recorded pulse is
  // still the earlier fallback.
  Vibration::Impact(Vibration::ImpactType::Heavy);
  EXPECT_EQ(told, "Heavy");
  EXPECT_EQ(Haptics::Played().size(), 1u);
}

TEST(HapticsTest, PulsesEndWithTheirTimeAndTheirHost) {
  TestGame game(OwnContent());
  Ref<Component> host = SceneObject::Create("Host")->Add<Component>();
  Vibration::StartContinuousVibration(host, 1, 0.12f);
  game.Seconds(2);
  // Pulses start at 0, 0.12 and so on up to 0.96, the last below 1 second, which makes 9.
  EXPECT_EQ(Haptics::Played().size(), 9u);
  Vibration::StartContinuousVibration(host, 0.5f, 0);
  game.Seconds(1);
  // Without an interval there is a pulse each frame, about 30 in half a second.
  EXPECT_NEAR(static_cast<double>(Haptics::Played().size()), 9 + 30, 2);
  size_t before = Haptics::Played().size();
  Vibration::StartContinuousVibration(host, 10, 0.1f);
  Vibration::StopAllVibrationCoroutines(host);
  game.Seconds(1);
  // The first pulse comes at the start, before any wait, so stopping can only prevent the later
  // ones.
  EXPECT_EQ(Haptics::Played().size(), before + 1);
  EXPECT_THROW(Vibration::StartContinuousVibration({}, 1, 1), std::invalid_argument);
}

}  // namespace
}  // namespace Game
