/*
 * Plays the monster tower with real frames and checks its bots, its ways up and what happens to a
 * player after a fall or a death. Most tests build an EmptyTower, in which nobody else can disturb
 * the runner, and two need the whole population or the scene as it is. Ways and stands are given
 * in the space of their scene objects, so they hold wherever these stand. Times are often chosen
 * just below and above a limit of the game, so a change of such a limit can break a test that
 * looks unrelated.
 */
#include "base/core/data/data_master.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/tower_manager.h"
#include "game/character/result/result_revive_checkpoint.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin_asset.h"
#include "game/npc/ai.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/testing/climb.h"

namespace Game {
namespace {

TEST(MonsterTowerTest, MonstersClimbAndComeBackFromALongFall) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  game.Pick(Minigame_Type::MonsterTower);
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("MonsterTower"); }));
  InputScript::Press(KeyCode::W);  // has no effect during the camera's flight
  game.Seconds(4.5);
  InputScript::Release(KeyCode::W);
  game.Keep("monster_flight");
  ExpectNoCut(game, 4);
  // The forward key was held for 4.5 seconds, yet the runner must still be at its starting place.
  EXPECT_LT(glm::distance(Road::RunnersPlace(), Vec3(0, 0, -12.5f)), 0.5f);
  game.Keep("monster_start");

  auto isOnLadder = [](const Ref<AI>& bot) {
    return bot->Character()->Controller()->CurrentState() == CharacterKC::State::ClimbingLadder;
  };
  Ref<AI> climber;
  // The condition also stores the bot it finds, as that bot could have left the ladder by the time
  // somebody looked again.
  ASSERT_TRUE(game.Until(
      [&] {
        for (const Ref<AI>& bot : Scenes::FindAll<AI>())
          if (isOnLadder(bot)) climber = bot;
        return static_cast<bool>(climber);
      },
      40));
  const Transform& place = climber->Character()->GetTransform();
  const float start = place.Position().y;
  Road::Runner()->Teleport(place.Position() - place.Forward() * 1.2f + Vec3(0, 0.3f, 0),
                           place.Rotation());
  game.Frames(12);
  game.Keep("monster_climbs");
  EXPECT_TRUE(game.Until([&] { return place.Position().y > start + 1; }, 5));

  // Dropped from the highest floor to the second one, it starts again at its checkpoint.
  const Ref<Character>& monster = climber->Character();
  // Nothing but the return to the checkpoint should move the monster from here on. Its AI is
  // switched off and its last inputs are replaced by empty ones, as it could otherwise walk on
  // with them. Monster_Tower_AI is a component of its own, and the one tested here.
  climber->SetEnabled(false);
  CharacterKCInputAI standStill;
  monster->Controller()->SetInputs(standStill);
  // Otherwise the fall could kill it, and a revival after death would look like the return that is
  // expected.
  monster->DisableDieByFalling();
  // Checkpoints count from 0, so 7 is the eighth; the same index is used for the place below.
  monster->Checkpoint()->Now().SetValue(7);
  const Vec3 top = Tower_Manager::CHECKPOINTS()[7]->GetTransform().Position();
  const Vec3 floor = game.Find("Floors/Floor 2")->GetTransform().Position();
  monster->Revive(top + Vec3(0, 0.1f, 0), {1, 0, 0, 0});
  // Just longer than FALL_REVIVE_GUARD, which ignores drops for 2 seconds after the revival above.
  game.Seconds(2.1);
  monster->SetPositionAndRotation(floor + Vec3(0, 0.2f, 0), {1, 0, 0, 0});
  // The return comes half a second after the landing. At 0.4 the monster must still be on the
  // lower floor, which also shows that this is no deep fall with an immediate return; 0.5 later it
  // must be back.
  game.Seconds(0.4);
  EXPECT_LT(monster->GetTransform().Position().y, floor.y + 1);
  EXPECT_TRUE(Road::Hears("music_tower")) << "only a player at the top changes the music";
  game.Seconds(0.5);
  EXPECT_NEAR(monster->GetTransform().Position().y, top.y, 0.5f);
}

// Without the others, who would stand in the player's way or push the player off a ladder.
struct EmptyTower : Road {
  EmptyTower() : Road("scenes/MonsterTower.scene.json") {
    // They go before the wait, so none of them has time to get into the runner's way.
    for (const char* others : {"Ogres", "Cyclopss", "Yetis", "Guests"}) DestroyNow(Find(others));
    Seconds(7);
  }
};

TEST(MonsterTowerTest, CanBeClimbedToItsTop) {
  EmptyTower game;
  EXPECT_TRUE(ClimbToTheTop(game, 90)) << Road::RunnersPlace().y;
  game.Keep("monster_top");
  EXPECT_TRUE(Road::Hears("music_boss"));
  EXPECT_TRUE(game.Find("Goal/Party/Confetti")->ActiveSelf())
      << "there is confetti behind the arch";
  // The start is far below the goal, so the boss music has to give way again.
  Road::Runner()->Revive({0, 0.1f, -12.5f}, {1, 0, 0, 0});
  game.Seconds(0.3);
  EXPECT_TRUE(Road::Hears("music_tower"));
}

TEST(MonsterTowerTest, EachFloorHasASecondWayUp) {
  EmptyTower game;
  // The end that the ways share: 13 ahead of the start and 4 higher, in the space of the way.
  const Vec3 up(0, 4, 13);
  // One list for each way, in the order of the numbered objects in the scene. The points are
  // local, so a way that is turned or moved there needs no change here.
  const std::vector<std::vector<Vec3>> ways = {
      {{0, 0, 1.1f}, {0, 0, 4.3f}, up},                                           // plates
      {{-1.25f, 0, 1.3f}, {1.25f, 0, 3.7f}, {1.25f, 0, 6.1f}, {0, 0, 9.3f}, up},  // glass
      {{1.45f, 0.4f, 1.2f}, {1.45f, 3.9f, 11.3f}, up},                            // belt
      {{0, 0, 1.75f}, {0, 0, 5.45f}, {0, 0, 9.3f}, up},                           // countdowns
      {{0, 0.6f, 1.1f}, {0, 1.7f, 4.8f}, {0, 2.9f, 8.6f}, {0, 3.4f, 10.4f}, up},  // fading keys
      {{0, 0.4f, 1}, up},                                                         // tongue
      {{0, 0, 0.9f}, {0, 1.8f, 6.1f}, {0, 3.5f, 10.6f}, up}};                     // button
  for (size_t i = 0; i < ways.size(); ++i) {
    const std::string name = "Way " + std::to_string(i + 1);
    const Transform& start = game.Find("Second ways/" + name)->GetTransform();
    std::vector<Vec3> points;
    for (const Vec3& point : ways[i]) points.push_back(start.PointToWorld(point));
    bool isUp = false;
    // Each attempt begins anew one unit before the way, whatever became of the last one, and the
    // first success ends the loop. Only six failures in a row count against a way.
    for (int attempt = 0; attempt < 6 && !isUp; ++attempt) {  // some ways need the right moment
      Road::Runner()->Revive(start.PointToWorld({0, 0.2f, -1}), start.Rotation());
      // Time to drop the last bit to the ground before walking.
      game.Seconds(0.7);
      if (attempt == 0) game.Keep("monster_way_" + std::to_string(i + 1));
      isUp = FollowWay(game, points, 9);
    }
    EXPECT_TRUE(isUp) << name;
  }

  // The plate of the fifth way takes the stones of the usual one away, for as long as it is down.
  const Ref<SceneObject> stone = game.Find("Stones/Stone 5.2");
  const Vec3 plate = game.Find("Second ways/Way 5/Plate")->GetTransform().Position();
  Road::Runner()->Revive(plate + Vec3(0, 0.2f, 0), {1, 0, 0, 0});
  EXPECT_TRUE(game.Until([&] { return !stone->ActiveSelf(); }, 3));
  // The revival elsewhere takes the runner off the plate, so the stone has to return.
  Road::Runner()->Revive({0, 0.1f, -12.5f}, {1, 0, 0, 0});
  game.Seconds(0.3);
  EXPECT_TRUE(stone->ActiveSelf());
}

TEST(MonsterTowerTest, EachTrampolineBringsOneToTheNextFloor) {
  EmptyTower game;
  for (int floor : {2, 4, 6}) {
    const std::string name = "Trampoline " + std::to_string(floor);
    const Vec3 mat = game.Find("Things to take/" + name)->GetTransform().Position();
    const Vec3 next =
        game.Find("Floors/Floor " + std::to_string(floor + 1))->GetTransform().Position();
    // The height is left out, so the runner looks level at the next floor and doesn't tilt.
    const Vec3 ahead = glm::normalize(Vec3(next.x - mat.x, 0, next.z - mat.z));
    Road::Runner()->Revive(mat + Vec3(0, 0.1f, 0), LookRotation(ahead));
    game.Seconds(0.7);
    // The runner may be high up in a bounce by now. The next part should begin near the mat, so
    // that it covers a whole jump.
    game.Until([&] { return Road::RunnersPlace().y < mat.y + 0.5f; });
    EXPECT_TRUE(game.Until(
        [&] {
          const Vec3 way = next - Road::RunnersPlace();
          // Steers towards the floor only when the runner is at most 0.05 below it. With a floor
          // at 8 it goes straight up at 7.9 and turns forward from just above 7.95, as it would
          // otherwise run against the floor's edge or leave the mat too soon.
          Road::Steer(way.y < 0.05f ? glm::normalize(Vec3(way.x, 0, way.z)) : Vec3(0),
                      Road::Runner()->IsGrounded());
          // Arrival means being level with the floor and within 4 of its middle; passing it in the
          // air higher up doesn't count.
          return std::abs(way.y) < 0.05f && std::hypot(way.x, way.z) < 4;
        },
        8))
        << name;
    // Steering lasts until it is changed, so the runner would walk on into the next round.
    Road::Steer({}, false);
  }
}

TEST(MonsterTowerTest, TheTimedStairStaysUnderAPlayerBehindAPopup) {
  EmptyTower game;
  const Transform& way = game.Find("Second ways/Way 7")->GetTransform();
  Road::Runner()->Revive(way.PointToWorld({0, 0.2f, -1}), way.Rotation());
  game.Seconds(0.7);
  // The result isn't needed, because the height checked below tells whether the runner is on the
  // stair.
  FollowWay(game, {way.PointToWorld({0, 0, 0.9f}), way.PointToWorld({0, 1.8f, 6.1f})}, 4);
  const Vec3 place = Road::RunnersPlace();
  ASSERT_GT(place.y, way.Position().y + 1);
  const Ref<Parlex::Popup> popup = Road::OpenSettings();
  // The stair goes between 9 and 12 seconds after the popup closes. If time ran on behind the
  // popup, these 12 seconds alone would use it up.
  game.Seconds(12);
  popup->Close();
  game.Seconds(9);
  EXPECT_GT(Road::RunnersPlace().y, place.y - 1) << "the whole time is left";
  game.Seconds(3);
  EXPECT_LT(Road::RunnersPlace().y, place.y - 1);

  // Puts the runner back where the way begins, which sets the stair off a second time. The sign
  // must then change within half a second and not keep its last text.
  Road::Runner()->Revive(way.PointToWorld({0, 0.2f, 0.9f}), way.Rotation());
  game.Seconds(1);
  const Ref<Text> sign = way.Find("Stair/Time")->Owner().Get<Text>();
  const std::string left = sign->Content();
  game.Seconds(0.5);
  EXPECT_NE(sign->Content(), left) << "the next time its sign counts, too";
}

TEST(MonsterTowerTest, TheWardrobeLendsFiguresAndGivesThePlainOneBack) {
  Road game("scenes/MonsterTower.scene.json");
  // The yeti comes twice, the second time after the plain figure, to show that a figure can be
  // borrowed again once it has been given back.
  for (auto [stand, figure] : {std::pair("Party Frog", "party_frog"), std::pair("Yeti", "yeti"),
                               std::pair("Plain figure", "runner"), std::pair("Yeti", "yeti")}) {
    const Transform& place =
        game.Find("Things to take/Wardrobe/" + std::string(stand))->GetTransform();
    Road::Runner()->Teleport(place.PointToWorld({0, 0.1f, 0.8f}), place.Rotation());
    game.Seconds(0.3);
    EXPECT_EQ(Road::Runner()->Renderer()->SkinAsset()->ID(), figure);
  }
}

TEST(MonsterTowerTest, APlayerWhoFellIsAskedOnceWhetherToReturn) {
  EmptyTower game;
  // Moves the runner without a revival, since a revival would have effects of its own on the fall
  // being tested.
  auto put = [&](const char* where) {
    const Vec3 place = game.Find(where)->GetTransform().Position() + Vec3(0, 1, 0);
    Road::Runner()->SetPositionAndRotation(place, {1, 0, 0, 0});
  };
  Road::Runner()->SetPosition(Road::RunnersPlace() + Vec3(0, 9, 0));  // as with a jetpack
  game.Seconds(3);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0) << "the highest checkpoint is right there";
  // Falls from floor 4 by way of floor 2 to a stone below, and opens the settings before the
  // question comes up. The count of 1 shows that the question waits behind them. After they close
  // it must not appear at once, or the second Escape would answer it unseen.
  auto fallBehindSettings = [&] {
    put("Floors/Floor 4");
    game.Seconds(2.5);
    put("Floors/Floor 2");
    game.Seconds(0.4);
    put("Stones/Stone 1.4");  // falls on
    game.Seconds(0.4);
    Road::OpenSettings();
    game.Frames(15, 0.1);
    EXPECT_EQ(Parlex::PopupManager::Count(), 1);
    InputScript::Tap(KeyCode::Escape);
    game.Frames(5, 0.1);
    InputScript::Tap(KeyCode::Escape);  // one too many
    game.Frames(5, 0.1);
    EXPECT_EQ(Parlex::PopupManager::Count(), 0);
  };
  put("Floors/Floor 4");
  game.Seconds(0.5);
  EXPECT_EQ(Road::Message(), "New checkpoint reached!");
  // Floor 4 has index 3, as the checkpoints count from 0; the saved value below is the same 3.
  const Vec3 highest = Tower_Manager::CHECKPOINTS()[3]->GetTransform().Position();
  fallBehindSettings();
  put("Floors/Floor 4");
  game.Seconds(3);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0) << "back up in the meantime";
  // The same fall again, but this time the runner stays down, so the question has to come.
  fallBehindSettings();
  ASSERT_TRUE(game.Until(&Result_Revive_Checkpoint::HasInstance, 3));
  game.Seconds(0.5);
  game.Keep("monster_fell");
  const Vec3 place = Road::RunnersPlace();
  const Ref<SceneObject> controls = game.Find("Player/Controls");
  EXPECT_FALSE(controls->ActiveSelf());
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(1);
  EXPECT_TRUE(controls->ActiveSelf());
  // Escape declines the offer: the controls return and the runner isn't moved.
  EXPECT_LT(glm::distance(Road::RunnersPlace(), place), 0.1f) << "the player goes on from there";
  // Floor 2 is above the stone but still below the highest checkpoint. Climbing there must not
  // bring the question up again.
  put("Floors/Floor 2");
  game.Seconds(2);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0) << "on the way up again";
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 3) << "the highest one is kept";

  // Being back at the top for a while makes the next fall a new one, which may be asked about
  // again.
  put("Floors/Floor 4");
  game.Seconds(2.5);
  put("Stones/Stone 1.4");
  ASSERT_TRUE(game.Until(&Result_Revive_Checkpoint::HasInstance, 3));
  game.Seconds(0.5);
  Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
  game.TapInPopup("Revive", 1);
  EXPECT_LT(glm::distance(Road::RunnersPlace(), highest), 0.3f) << "an ad brings the player back";

  // Revives the runner on the spot, so only the revival itself could keep the next question from
  // coming.
  Road::Runner()->Revive(Road::RunnersPlace(), {1, 0, 0, 0});
  game.Seconds(2.5);
  put("Stones/Stone 1.4");
  EXPECT_TRUE(game.Until(&Result_Revive_Checkpoint::HasInstance, 3)) << "also after a revival";
}

TEST(MonsterTowerTest, APlayerWhoDiedOnABeltStandsStillAfterwards) {
  EmptyTower game;
  const Transform& way = game.Find("Second ways/Way 3")->GetTransform();
  // Sets the runner on one side of the belt and returns its height after 0.7 seconds. The two
  // sides lie at -1.45 and 1.45 and have to carry it to different heights, or the rest of the test
  // would not be about a moving belt.
  auto heightAfterARide = [&](float side) {
    Road::Runner()->Revive(way.PointToWorld({side, 2.2f, 5.5f}), way.Rotation());
    game.Seconds(0.7);
    return Road::RunnersPlace().y;
  };
  const float down = heightAfterARide(-1.45f);
  EXPECT_GT(heightAfterARide(1.45f), down + 0.2f);
  // The rides above began with a revival, which shields the runner for a time. The key can kill it
  // only afterwards.
  ASSERT_TRUE(game.Until([] { return !Road::Runner()->IsShielded(); }));
  // A teleport and not a revival, which would shield the runner again.
  Road::Runner()->Teleport(way.PointToWorld({1.3f, 2.3f, 5.8f}), way.Rotation());
  Road::Steer(-way.Right(), false);  // against one of the keys beside the belt
  ASSERT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 1));
  Road::Steer({}, false);
  game.Seconds(1.2);
  const Vec3 place(0, 0.02f, -12.5f);
  // The runner died while the belt was moving it. Any of that motion kept through the revival
  // would show as a drift from this place within the next second.
  Road::Runner()->Revive(place, {1, 0, 0, 0});
  EXPECT_TRUE(Road::Runner()->IsShielded());
  game.Seconds(1);
  EXPECT_LT(glm::distance(Road::RunnersPlace(), place), 0.1f);

  // Only brings the runner back onto the rising side; the height isn't needed this time.
  heightAfterARide(1.45f);
  Road::OpenSettings();
  const Vec3 before = Road::RunnersPlace();
  game.Seconds(1);
  EXPECT_LT(glm::distance(Road::RunnersPlace(), before), 0.3f) << "a belt rests behind a popup";
}

}  // namespace
}  // namespace Game
