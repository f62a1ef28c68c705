/*
 * Plays the obstacles as a scripted player: a test puts the runner at fixed coordinates, presses
 * keys, lets game time pass and then checks places, states, texts or volumes. Party loads the
 * scene that the tests share, while the glass of the obstacle course is tried in its own scene.
 * The coordinates belong to the authored scenes, so whoever moves an obstacle there has to change
 * the numbers here. Where a moment depends on a cycle, as with the owl and the rope, the tests
 * wait for it with Until instead of counting seconds.
 */
#include <sstream>

#include "base/core/data/data_settings.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/audio/audio_source.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/player_obby.h"
#include "game/obstacles/breakable_glass.h"
#include "game/obstacles/caculator.h"
#include "game/obstacles/green_red_light.h"
#include "game/obstacles/teleporter.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct Party : Road {
  Party() : Road("scenes/dev_obstacles.scene.json") { Seconds(0.5); }
  // The 0.4 seconds let the scene react to the arrival, so a check may follow at once. They also
  // count towards any time that a test measures afterwards.
  void Put(const Vec3& place) {
    Runner()->Teleport(place, {1, 0, 0, 0});
    Seconds(0.4);
  }
  // Height counts too, so a runner who has fallen more than 1.5 below the place is no longer near
  // it.
  static bool IsNear(const Vec3& place) { return glm::distance(RunnersPlace(), place) < 1.5f; }
};

TEST(ObstaclesTest, PressurePlatesOpenTheWay) {
  Party game;
  EXPECT_TRUE(game.Find("Gate"));
  game.Put({-3, 0.3f, 7});
  game.Keep("party_plate");
  EXPECT_FALSE(game.Find("Gate"));
  game.Put({3, 0.3f, 12.6f});
  game.Keep("party_bridge");
  EXPECT_TRUE(game.Find("Bridge"));
}

TEST(ObstaclesTest, AStandShowsItsPopupWhileThePlayerIsThere) {
  Party game;
  // The second visit shows that leaving closes the popup in a way that lets it open again.
  for (int visit : {1, 2}) {
    game.Put({4.6f, 0.1f, 3});
    game.Seconds(1);
    game.Keep("party_stand");
    EXPECT_EQ(Parlex::PopupManager::Count(), 1) << visit;
    game.Put({0, 0.1f, 3});
    EXPECT_EQ(Parlex::PopupManager::Count(), 0) << visit;
  }
}

TEST(ObstaclesTest, ALadderCanBeClimbed) {
  Party game;
  game.Put({-4.7f, 0.1f, 27.6f});
  // The key stays down to the end of the test, since the climb from 0.1 to above 3.9 goes on
  // during Until.
  InputScript::Press(KeyCode::W);
  game.Seconds(1.5);
  game.Keep("party_ladder");
  EXPECT_TRUE(game.Until([] { return Road::RunnersPlace().y > 3.9f; }, 5));
}

TEST(ObstaclesTest, ATeleporterSendsNobodyStraightBack) {
  Party game;
  game.Put({5, 0.1f, 24});
  game.Keep("party_teleport");
  game.Seconds(1);
  EXPECT_TRUE(game.IsNear({5, 0, 77}));
  // The runner now stands on the pad at the other end. Another second there must not send it back
  // to z = 24.
  game.Seconds(1);
  EXPECT_TRUE(game.IsNear({5, 0, 77}));
  const Ref<Character_Skin> figure = Road::Runner()->Renderer()->Skin();
  EXPECT_EQ(figure->StealthAlpha(), 1) << "the player can see the figure again";
  // With a value other than 1 the way back shows that the teleporter restores the alpha it found,
  // not simply full visibility.
  figure->SetStealthAlphaImmediate(0.3f);  // as under a cape
  // The runner steps off the pad and onto it again, because merely standing there after an arrival
  // doesn't start a journey.
  game.Put({0, 0.1f, 77});
  game.Put({5, 0.1f, 77});
  game.Seconds(1);
  EXPECT_TRUE(game.IsNear({5, 0, 24}));
  EXPECT_EQ(figure->StealthAlpha(), 0.3f);
  InputScript::Press(KeyCode::W);
  game.Seconds(0.5);
  EXPECT_TRUE(game.MovesLimbs(Road::Runner()));
  EXPECT_GT(Road::RunnersPlace().z, 25) << "the player can move the figure again";
}

TEST(ObstaclesTest, TheOwlShootsWhoeverMovesInRedLight) {
  Party game;
  game.Put({0, 0.1f, 40});
  game.Keep("party_green");
  Ref<Obs_GreenRedLight> owl = Scenes::FindFirst<Obs_GreenRedLight>();
  const Ref<Text> sign = game.Get<Text>("Owl/Text");
  // W goes down in the last half second of green, so the runner is already moving when the light
  // changes.
  ASSERT_TRUE(game.Until([&] { return owl->RemainingTime() < 0.5f; }));
  InputScript::Press(KeyCode::W);
  ASSERT_TRUE(game.Until([&] { return !owl->IsGreenLight(); }));
  // Running on for 0.3 seconds of red is allowed, as the owl starts to watch a little after the
  // light has changed.
  game.Seconds(0.3);
  InputScript::Release(KeyCode::W);
  auto waitUntilItWatches = [&] {  // sometimes the light isn't red for long enough
    ASSERT_TRUE(game.Until([&] { return owl->IsWatching(); }, 60));
  };
  waitUntilItWatches();
  game.Keep("party_red");
  EXPECT_EQ(sign->Content(), "Red Light");
  game.Seconds(0.6);
  EXPECT_FALSE(Road::Runner()->IsDead()) << "a player who stops in time lives";
  Road::Runner()->OnHit();
  game.Seconds(0.6);
  EXPECT_FALSE(Road::Runner()->IsDead()) << "being knocked over is no running";
  // Getting up takes the W key, which would count as running in red light, so the test waits for
  // green first.
  ASSERT_TRUE(game.Until([&] { return owl->IsGreenLight(); }));
  EXPECT_EQ(sign->Content(), "Green Light");
  InputScript::Press(KeyCode::W);  // to get up
  ASSERT_TRUE(game.Until([] { return Road::Runner()->State() == Character_State::Alive; }));
  InputScript::Release(KeyCode::W);
  // This place lies before the owl's field, so the same short run that is tried here while it
  // watches has no effect.
  game.Put({0, 0.1f, 27});
  waitUntilItWatches();
  InputScript::Press(KeyCode::W);
  game.Seconds(0.3);
  InputScript::Release(KeyCode::W);
  game.Seconds(0.6);
  EXPECT_FALSE(Road::Runner()->IsDead()) << "before its field anybody may move";
  ASSERT_TRUE(game.Until([&] { return owl->IsGreenLight(); }));
  // The deadly case comes last, because the checks before it need a living runner.
  game.Put({0, 0.1f, 40});
  waitUntilItWatches();
  InputScript::Press(KeyCode::W);
  EXPECT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 1));
  game.Keep("party_shot");
}

TEST(ObstaclesTest, TheRopeKnocksOverWhoeverDoesNotJump) {
  Party game;
  const Ref<Text> speed = game.Get<Text>("Jump rope/Speed");
  // The text at the start is the reference: the pad at x = 6.2 must change it and the one at x =
  // -6.2 must bring it back.
  const std::string usual = speed->Content();
  game.Put({6.2f, 0.1f, 68});
  EXPECT_NE(speed->Content(), usual) << "the pad makes the rope slower";
  game.Put({-6.2f, 0.1f, 68});
  EXPECT_EQ(speed->Content(), usual);
  game.Put({0, 0.1f, 68});
  game.Keep("party_rope_before");
  const Ref<Parlex::Popup> popup = Road::OpenSettings();
  // The runner stands in the rope's way for all this time. Only after the popup closes may the
  // rope knock it over, within 6 seconds.
  game.Seconds(3.5);
  EXPECT_TRUE(game.IsNear({0, 0, 68})) << "behind a popup the rope passes through the player";
  popup->Close();
  EXPECT_TRUE(game.Until([] { return Road::Runner()->State() == Character_State::Ragdoll; }, 6));
  game.Seconds(0.2);
  game.Keep("party_rope_hit");
}

TEST(ObstaclesTest, GlassBreaksAfterAWrongGuess) {
  Party game;
  // The pane at x = -1.5 is the right guess and carries the runner; its neighbour at x = 1.5 is
  // the one that breaks.
  game.Put({-1.5f, 0.1f, 80.6f});
  EXPECT_GT(Road::RunnersPlace().y, -0.2f);
  game.Put({0, 2, 79});
  game.Keep("party_glass");
  auto countBroken = [] {
    return std::ranges::count_if(Scenes::FindAll<Platform_Breakable>(),
                                 [](const auto& pane) { return pane->IsBroken(); });
  };
  // The pane has to mend by either way back: a direct Revive after the fall, or the checkpoint
  // event for a runner who is still alive.
  for (bool survivesTheFall : {false, true}) {
    Road::Runner()->Teleport({1.5f, 0.5f, 80.6f}, {1, 0, 0, 0});
    game.Seconds(0.6);
    game.Keep("party_splinters");
    EXPECT_LT(Road::RunnersPlace().y, -0.5f);
    EXPECT_EQ(countBroken(), 1);
    if (survivesTheFall)
      Parlex::StaticBus<Event_Character_Revive_Checkpoint>::Post({.character = Road::Runner()});
    else
      Road::Runner()->Revive({0, 0.1f, 76}, {1, 0, 0, 0});
    game.Frame();
    EXPECT_EQ(countBroken(), 0) << "it is whole again for the next attempt";
  }
}

TEST(ObstaclesTest, GlassOfTheObstacleCourseComesBack) {
  Road game("ObstacleCourse");
  game.Seconds(1);
  game.Keep("obby_glass");
  Ref<SceneObject> tile = game.Find("Glass way/Tile 3");
  auto pane = [&] { return tile->GetInChildren<Platform_Breakable>(); };
  const Ref<SceneObject> splinter = pane()->BreakWindow().front();
  // The average of the first three corners, in world space, stands for the middle of the splinter.
  auto middle = [&] {
    const std::vector<Vec3>& corners = splinter->Get<MeshRenderer>()->GetMesh()->Positions();
    return splinter->GetTransform().PointToWorld((corners[0] + corners[1] + corners[2]) / 3.0f);
  };
  const Vec3 before = middle();
  game.Seconds(0.3);
  game.Keep("obby_glass_broken");
  EXPECT_TRUE(pane()->IsBroken());
  // Only x and z count, since the splinter may fall. Turning about any point but its middle would
  // also carry the middle sideways.
  const Vec3 way = middle() - before;
  EXPECT_NEAR(std::hypot(way.x, way.z), 0, 0.01f) << "it turns about its middle";
  game.Seconds(2);
  EXPECT_FALSE(pane()->IsBroken());
  EXPECT_GT(game.Find("Glass raft")->GetTransform().Position().z, 6);  // it has set off

  // Nothing is expected in this loop; it only has to run through the return of a pane while a
  // character is held in its place on each frame.
  for (int frame = 0; frame < 150; ++frame) {  // it comes back where somebody is, and breaks again
    Obby::Player_Obby::Character()->Motor()->SetPosition(tile->GetTransform().Position());
    game.Frame();
  }
}

// Solves "7 - 3 = ?" and "12 + 5 + 4 = ?".
int Solve(const std::string& question) {
  std::istringstream text(question);
  int result = 0, number = 0;
  // The first number is the start, then each sign is read with the number after it. "12 + 5 + 4 =
  // ?" gives 12, 17 and 21, and the equals sign ends the loop before the question mark is read.
  text >> result;
  for (char sign; text >> sign && sign != '=' && text >> number;)
    result += sign == '+' ? number : -number;
  return result;
}

TEST(ObstaclesTest, TheRightSumOpensTheDoor) {
  using Operation = Interactive_Caculator::MathOperation;
  Party game;
  // Even rounds ask for a difference and odd ones for a sum, ten of each.
  for (int i = 0; i < 20; ++i) {
    const auto sum = Interactive_Caculator::Ask(i % 2 ? Operation::Add : Operation::Subtract, {});
    EXPECT_EQ(sum.answer, Solve(sum.text)) << sum.text;
  }
  game.Put({2, 0.1f, 98});
  game.Keep("party_sum");
  Ref<Interactive_Caculator> caculator = Scenes::FindFirst<Interactive_Caculator>();
  // The click goes to the point on the screen where the camera shows the key, so the key must be
  // in view. The short wait keeps two taps from falling together.
  auto tap = [&](const Component& key) {
    InputScript::Click(Vec2(Camera::Main()->WorldToScreen(key.GetTransform().Position())));
    game.Seconds(0.1);
  };
  auto type = [&](const std::string& digits) {
    auto numbers = caculator->Owner().GetAllInChildren<Interactive_Caculator_Number>();
    // Each character is turned into its value to find the key, so the text may hold digits only.
    for (char digit : digits)
      tap(**std::ranges::find(numbers, digit - '0', [](const auto& key) { return key->Number(); }));
  };
  auto submit = [&](int answer) {
    type(std::to_string(answer));
    game.Keep("party_typed");
    tap(*caculator->Owner().GetInChildren<Interactive_Caculator_Action>());
  };
  auto shown = [&](const char* sign) {
    return game.Get<Text>(std::string("Sum door/") + sign)->Content();
  };
  int answer = Solve(shown("Board/Question"));
  const auto actions = caculator->Owner().GetAllInChildren<Interactive_Caculator_Action>();
  const Ref<Parlex::Popup> popup = Road::OpenSettings();
  type("6");
  popup->Close();
  game.Seconds(0.5);
  EXPECT_EQ(shown("Board/Input"), "") << "a popup covers the keys";
  // The leading zero must stay. Each tap on the Off key takes one character away, from "06" to "0"
  // to "", and the last tap meets an empty input.
  type("06");
  for (const char* rest : {"06", "0", ""}) {
    EXPECT_EQ(shown("Board/Input"), rest);
    tap(**std::ranges::find(actions, Interactive_Caculator_Action::ActionType::Off,
                            [](const auto& key) { return key->Type(); }));
  }
  // A wrong sum leaves the same question on the board, so the answer worked out above is still
  // right for the next attempt.
  submit(answer + 1);
  EXPECT_FALSE(caculator->IsDoorOpen());
  EXPECT_EQ(Solve(shown("Board/Question")), answer);
  submit(answer);
  EXPECT_TRUE(caculator->IsDoorOpen());
  const Ref<SceneObject> door = game.Find("Sum door/Door");
  game.Seconds(5);
  EXPECT_FALSE(door->ActiveSelf()) << "there is time to go in";
  EXPECT_TRUE(game.Find("Sum door/Closing")->ActiveSelf()) << "the door says how much";
  game.Put({0, 0.1f, 106});
  game.Keep("party_door");
  // The time to go in runs out during this wait, but the door may not close on somebody in the
  // doorway. It closes once the runner has left.
  game.Seconds(31);
  EXPECT_TRUE(caculator->IsDoorOpen());  // the player stands in the doorway
  game.Put({0, 0.1f, 72});
  game.Keep("party_rope");
  EXPECT_FALSE(caculator->IsDoorOpen());
  EXPECT_TRUE(door->ActiveSelf());
  for (int visit : {1, 2}) {
    game.Put({0, 0.1f, 107});
    EXPECT_TRUE(caculator->IsDoorOpen()) << "from inside the door opens by itself, visit " << visit;
    game.Put({0, 0.1f, 72});
    // Closing by hand spares the wait for the timer and lets the second visit begin at a closed
    // door.
    caculator->CloseDoor();
  }
}

TEST(ObstaclesTest, WhatIsHeardInAZoneFollowsTheSettings) {
  using Parlex::Settings::DataSettings;
  Party game;
  const Ref<AudioSource> music = game.Get<AudioSource>("Music");
  // Leaves the zone and enters it again, with time for the volume to settle.
  auto comeAgain = [&] {
    game.Put({0, 0.1f, 100});
    game.Put({0, 0.1f, 112});
    game.Seconds(0.5);
  };
  comeAgain();
  EXPECT_EQ(music->Volume(), 1);
  comeAgain();
  EXPECT_EQ(music->Volume(), 1) << "after a few steps out and back";
  // The change must reach the playing music at once, without a frame in between, and entering
  // again must not bring the old volume back.
  DataSettings::MusicVolume().SetValue(0);
  EXPECT_EQ(music->Volume(), 0);
  comeAgain();
  EXPECT_EQ(music->Volume(), 0);

  const Ref<AudioSource> owl = game.Get<AudioSource>("Owl/Song");
  game.Put({0, 0.1f, 40});
  // The music setting is still 0 here, so a volume of 1 shows that the song follows the sound
  // setting instead.
  EXPECT_EQ(owl->Volume(), 1);
  DataSettings::SoundVolume().SetValue(0);
  game.Frame();
  EXPECT_EQ(owl->Volume(), 0);
}

TEST(ObstaclesTest, TheUsualMusicComesBackAfterAZoneWithItsOwn) {
  constexpr float kMusic = 112, kOwl = 40;
  for (float zone : {kMusic, kOwl}) {
    Party game;
    // Leaving on foot is tried first, because loading Home takes the runner out of the scene for
    // good; each zone then starts with a new Party.
    for (bool leavesTheScene : {false, true}) {
      game.Put({0, 0.1f, zone});
      EXPECT_FALSE(Road::Hears("music_home")) << zone;
      if (leavesTheScene) {
        Scenes::Load("Home");
        ASSERT_TRUE(game.GoHome());
      } else {
        game.Put({0, 0.1f, 20});
      }
      EXPECT_TRUE(Road::Hears("music_home")) << zone << leavesTheScene;
    }
  }
}

}  // namespace
}  // namespace Game
