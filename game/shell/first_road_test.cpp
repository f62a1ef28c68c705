/*
 * Plays the start of the game in one go: from Home into World1, a run along the course, the
 * arrival at its end and the payment for it. Road adds waits and lookups to the test game, and the
 * test calls them in a fixed order, because each step builds on what the one before it left, such
 * as the held W key and the balance of cups. Frames are rendered and saved only if
 * KEYFIELD_PICTURES is set.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "base/core/audio/audio_manager.h"
#include "base/core/data/data_settings.h"
#include "engine/audio/audio_output.h"
#include "engine/input/input_script.h"
#include "engine/render/capture.h"
#include "engine/testing/test_game.h"
#include "game/character/character.h"
#include "game/character/player/player.h"
#include "game/shell/game_static.h"
#include "game/shell/loading/loading_screen.h"
#include "game/shell/save/data_currency.h"
#include "game/speed_course/data_zoomtile.h"
#include "game/speed_course/key_field/keyboard.h"

namespace Game {
namespace {

const char* Pictures() { return std::getenv("KEYFIELD_PICTURES"); }

// A person at the desktop.
struct Road : TestGame {
  Road() : TestGame({.gameContent = true, .screen = Pictures() ? ScreenMode::OffScreen : ScreenMode::None}) {}

  // A picture to look at, when KEYFIELD_PICTURES names a folder.
  void Keep(const char* name) {
    if (Pictures()) Capture::Frame().SavePng(std::string(Pictures()) + "/" + name + ".png");
  }
  bool IsIn(const char* scene) const { return Scenes::Active() && Scenes::Active()->Name() == scene; }
  bool GoHome() { return Until([&] { return IsIn("Home"); }); }
  void PickCourse() { InputScript::Click({350, 470}); }
  bool GoToCourse() {
    Seconds(0.5);
    PickCourse();
    // World1 is already the active scene while the loading screen still runs its tasks, so both
    // conditions are needed.
    return Until([&] { return IsIn("World1") && !LoadingScreen::IsBusy(); }, 30);
  }
  double Cups() const { return Data_Currency::Get(Currency_Type::Cup).Value(); }
  Ref<Character> Runner() const { return GameStatic::Player()->Character(); }
};

TEST(FirstRoadTest, RunsEarnsGoesHomeAndKeepsEverything) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  EXPECT_EQ(road.Cups(), 2);
  road.Seconds(0.5);
  road.Keep("home");
  ASSERT_TRUE(road.GoToCourse());
  EXPECT_EQ(road.CountLines("event enter_minigame"), 1);
  EXPECT_EQ(road.CountLines("event firstenter_minigame"), 1);
  for (const Ref<Keyboard>& field : Scenes::FindAll<Keyboard>()) EXPECT_TRUE(field->IsRuntimeBaked());
  road.Seconds(1);
  road.Keep("start");

  float start = road.Runner()->GetTransform().Position().z;
  InputScript::Press(KeyCode::W);
  road.Seconds(4);
  road.Keep("running");
  // Between 15 and 21 along z in four seconds, which is about 4.5 per second on average.
  EXPECT_NEAR(road.Runner()->GetTransform().Position().z - start, 18, 3);
  EXPECT_GT(Data_Zoomtile::SpeedLogic().Value(), 300);
  EXPECT_GT(Data_Zoomtile::Level().Value(), 1);

  // To the end, with seven-league boots.
  road.Runner()->SetPositionAndRotation({0, 0.3f, 346}, {1, 0, 0, 0});
  // W stays pressed until the payment has arrived, so the runner keeps moving from z 346.
  ASSERT_TRUE(road.Until([&] { return road.Cups() > 2; }, 5));
  road.Frames(10);
  road.Keep("paid");
  InputScript::Release(KeyCode::W);
  // The 2 cups from the start and 25 for the course.
  EXPECT_EQ(road.Cups(), 27);
  // After 346, a z below 12 shows that the runner was taken back.
  EXPECT_LT(road.Runner()->GetTransform().Position().z, 12);
}

}  // namespace
}  // namespace Game
