/*
 * Plays the snake tower's scene and checks what a player meets there: the snake's visits, the
 * bots, the warriors, music, camera and checkpoints. The fixture makes a new Road for each of its
 * tests, so they start at the opening flight; tests that need the flight over first let some
 * seconds pass. Time moves on through the Road, by frames, by seconds or until a condition holds.
 * Tests about the snake and the player alone destroy the bots and the arena first, so that no
 * other character changes the outcome.
 */
#include "game/towers/snake_tower/snt_tower.h"
#include "base/core/data/data_settings.h"
#include "engine/core/clock.h"
#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"
#include "game/character/checkpoint/tower_manager.h"
#include "game/character/item/factory_item.h"
#include "game/character/parts/character_item.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/npc/battle/area_battle.h"
#include "game/shell/ads/ads_break.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/testing/climb.h"
#include "game/towers/snake_tower/character_snt_tower.h"
#include "game/towers/snake_tower/snt_tower_master.h"

namespace Game {
namespace {

// Holds the Road that loads the scene. The look-ups search the scene again at each call because
// the snake comes and goes: a Ref kept from one visit says nothing about the next, and Snake() is
// empty between visits.
struct SnakeTowerTest : testing::Test {
  SnakeTowerTest() : game("scenes/SnakeTower.scene.json") {}

  Ref<SNT_Snake> Snake() { return Scenes::FindFirst<SNT_Snake>(); }
  Ref<SNT_Tower_Master> Master() { return Scenes::FindFirst<SNT_Tower_Master>(); }
  void WaitForTheSnake() {
    ASSERT_TRUE(game.Until([&] { return static_cast<bool>(Snake()); }, 40));
  }
  static std::string Line() {
    return Scenes::FindFirst<SNT_Tower_GUI>()->Announcement()->GetInChildren<Text>()->Content();
  }
  static float Shake() {
    return CameraManager::CameraThirdPerson()->FreeLook()->Noise(1)->AmplitudeGain();
  }
  // A character that has been in a shelter gets no more time to hide.
  void VisitShelter() {
    // The frame between the two writes matters: code that looks at the flag once a frame would
    // otherwise never see it set.
    Road::Runner()->IsInSafeZone().SetValue(true);
    game.Frame();
    Road::Runner()->IsInSafeZone().SetValue(false);
  }

  Road game;
};

TEST_F(SnakeTowerTest, TheSnakeComesHuntsAndLeaves) {
  // The camera rests for 1.5 seconds before it sets off, so this picture is taken with the flight
  // under way.
  game.Seconds(3.5);
  game.Keep("tower_flight");
  ExpectNoCut(game, 4);
  game.Keep("tower_start");
  WaitForTheSnake();
  game.Keep("snake_comes");
  Ref<SNT_Snake> snake = Snake();
  EXPECT_EQ(snake->Floor()->Owner().Name(), "Floor 1") << "it comes where newcomers are warned";
  // Five units from the snake along z is near enough to be hunted, yet leaves a moment for the
  // picture before the bite.
  Road::Runner()->Teleport(snake->GetTransform().Position() + Vec3{0, 0.1f, 5}, {1, 0, 0, 0});
  game.Seconds(0.6);
  game.Keep("snake_hunts");
  ASSERT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 10));
  game.Keep("snake_bites");
  // A bite doesn't end the visit. The snake stays for the rest of its turn, hence the long limit.
  ASSERT_TRUE(game.Until([&] { return !Snake(); }, 26));
}

// Takes the player through three places in turn: too far away on the snake's floor, in the middle
// of that floor, and on another floor. The signs of a hunt (target, heartbeat, red skin, tint,
// shaking camera, warning) have to come with the second place and go with the third.
TEST_F(SnakeTowerTest, TheSnakeHuntsOnItsOwnFloorOnly) {
  for (const char* others : {"Bots", "Arena"}) DestroyNow(game.Find(others));
  WaitForTheSnake();
  Ref<SNT_Snake> snake = Snake();
  const Vec3 floor = snake->Floor()->GetTransform().Position();
  auto put = [&](const Vec3& place) {
    Road::Runner()->Teleport(place + Vec3(0, 0.1f, 0), {1, 0, 0, 0});
  };
  // Reads the color from the renderer's property block, where the red of a hunted character is
  // set. The comparison is exact, so a half-faded red does not count.
  auto isRed = [] {  // as its prey
    const PropertyBlock& look = Road::Runner()->Renderer()->Skin()->Renderer()->Block();
    return look.GetColor(ShaderProperty::Id("_BaseColor")) == Color::Red;
  };
  auto tint = [&] { return game.Get<Image>("Tint/Color")->GetColor().a; };
  // Points level from the snake's head through the middle of the floor and beyond. With the head 2
  // units from the middle, a place 6 units along this direction is 8 units from the head. The head
  // must not be right above the middle, since a zero vector can't be normalized.
  const Vec3 away = glm::normalize((floor - snake->HeadPosition()) * Vec3(1, 0, 1));
  put(floor + away * 6.0f);
  game.Seconds(0.3);
  EXPECT_FALSE(snake->ChaseTarget()) << "it does not see that far";
  put(floor);
  game.Frame();
  // Without this visit the snake would still grant a newcomer time to hide, and the limit of one
  // second below could run out.
  VisitShelter();
  EXPECT_TRUE(game.Until([&] { return snake->ChaseTarget() == Road::Runner(); }, 1));
  game.Frame();
  EXPECT_GT(snake->AudioInsideJumpscare()->Volume(), 0);
  Parlex::Settings::DataSettings::SoundVolume().SetValue(0);
  game.Frame();
  EXPECT_EQ(snake->AudioInsideJumpscare()->Volume(), 0) << "the heartbeat follows the settings";
  EXPECT_TRUE(isRed());
  game.Seconds(0.1);
  EXPECT_GT(tint(), 0);
  EXPECT_GT(Shake(), 0);
  EXPECT_NE(Line().find("Stay under a mushroom"), std::string::npos) << Line();

  put(game.Find("Floors/Floor 5")->GetTransform().Position());
  game.Seconds(0.3);
  // The sound is turned on again before the check, so that a silent heartbeat can only come from
  // the change of floor and not from the setting.
  Parlex::Settings::DataSettings::SoundVolume().SetValue(0.7f);
  game.Frame();
  EXPECT_EQ(snake->AudioInsideJumpscare()->Volume(), 0)
      << "the heartbeat is silent on other floors";
  EXPECT_FALSE(snake->ChaseTarget());
  EXPECT_NE(Line().find("The snake leaves"), std::string::npos) << Line();
  // Counts the seconds in which the head ends up less than 0.3 units from where it began. Short
  // rests are part of a patrol, so up to 4 of the 12 seconds may be still ones.
  int still = 0;
  for (int second = 0; second < 12; ++second) {
    const Vec3 before = snake->HeadPosition();
    game.Seconds(1);
    still += glm::distance(before, snake->HeadPosition()) < 0.3f;
  }
  EXPECT_LE(still, 4) << "it patrols";
  EXPECT_FALSE(isRed());
  // The tint fades out and may keep a tiny rest, so it gets a tolerance; the shake has to be
  // exactly zero.
  EXPECT_LT(tint(), 0.01f);
  EXPECT_EQ(Shake(), 0);
}

TEST_F(SnakeTowerTest, LeavingAShelterBesideTheSnakesHeadIsDeadly) {
  for (const char* others : {"Bots", "Arena"}) DestroyNow(game.Find(others));
  WaitForTheSnake();
  const Vec3 middle = Snake()->Floor()->GetTransform().Position();
  // The flag is set before the player arrives, so he counts as sheltered from his first frame in
  // the middle of the floor.
  Road::Runner()->IsInSafeZone().SetValue(true);
  Road::Runner()->Revive(middle, {1, 0, 0, 0});
  game.Seconds(0.4);
  // Puts the snake one unit beside the player. He has to survive this while the flag is set, which
  // proves that the bite below comes from clearing it.
  Snake()->GetTransform().SetPosition(middle + Vec3(1, 0, 0));
  game.Seconds(0.1);
  ASSERT_FALSE(Road::Runner()->IsDead());
  Road::Runner()->IsInSafeZone().SetValue(false);
  EXPECT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 0.5));
}

TEST_F(SnakeTowerTest, TheSnakePushesNobodyOutOfAShelter) {
  for (const char* others : {"Bots", "Arena"}) DestroyNow(game.Find(others));
  WaitForTheSnake();
  const Vec3 shelter = game.Find("Floors/Floor 1/Shelter")->GetTransform().Position();
  // The flag is not set by hand here: the shelter itself has to protect the player, as it does in
  // play.
  Road::Runner()->Revive(shelter, {1, 0, 0, 0});
  game.Seconds(0.3);
  // Moves the snake 4 units in steps of 0.06, which takes about 67 frames. Small steps make the
  // bodies overlap for many frames; one big jump could pass the player without touching him.
  for (float way = -2; way < 2; way += 0.06f) {  // right through the player
    Snake()->GetTransform().SetPosition(shelter + Vec3(way, 0, 0));
    game.Frame();
  }
  EXPECT_LT(glm::distance(Road::RunnersPlace(), shelter), 0.1f);
  EXPECT_FALSE(Road::Runner()->IsDead());
  EXPECT_FALSE(Snake()->ChaseTarget());
}

TEST_F(SnakeTowerTest, TheSnakeIgnoresAPlayerBehindAPopup) {
  for (const char* others : {"Bots", "Arena"}) DestroyNow(game.Find(others));
  WaitForTheSnake();
  game.Seconds(2);
  const Vec3 floor = Snake()->Floor()->GetTransform().Position();
  Road::Runner()->Revive(floor + Vec3(0, 0.1f, 0), {1, 0, 0, 0});
  game.Frame();
  VisitShelter();
  // The hunt must be on before the popup opens, or the missing target afterwards would prove
  // nothing.
  ASSERT_TRUE(game.Until([&] { return Snake()->ChaseTarget() == Road::Runner(); }, 2));
  const Vec3 place = Road::RunnersPlace();
  Road::OpenSettings();
  game.Seconds(0.2);
  EXPECT_FALSE(Snake()->ChaseTarget());
  // Watches the popup's protection until the snake has left, not just at its start.
  while (Snake()) {
    game.Seconds(0.5);
    ASSERT_FALSE(Road::Runner()->IsDead());
  }
  EXPECT_LT(glm::distance(Road::RunnersPlace(), place), 0.3f) << "the snake doesn't push either";
}

TEST_F(SnakeTowerTest, NoBreakComesBeforeOrWithTheSnake) {
  auto isOK = [] {
    // The event carries a reference to the answer. It starts as true, and a listener objects by
    // setting it to false; if nobody objects, a break is fine.
    bool answer = true;
    AdsBreak_Static::EventAsked().Raise(answer);
    return answer;
  };
  game.Seconds(8);
  EXPECT_TRUE(isOK());
  // Less than 15 seconds before the snake comes, the answer has to turn to no, so that a break
  // can't run into her arrival.
  ASSERT_TRUE(game.Until([&] { return Master()->TimeLeft() < 15; }, 60));
  EXPECT_FALSE(isOK());
  WaitForTheSnake();
  EXPECT_FALSE(isOK());
}

TEST_F(SnakeTowerTest, ARevivedPlayerStandsInAShelter) {
  DestroyNow(game.Find("Bots"));
  WaitForTheSnake();
  const auto& places = Tower_Manager::CHECKPOINTS();
  // Takes the checkpoint closest to the snake's head, the hardest case for a revived player.
  auto near = std::ranges::min_element(places, {}, [&](const Ref<Tower_Checkpoint>& place) {
    return glm::distance(place->GetTransform().Position(), Snake()->HeadPosition());
  });
  Road::Runner()->Revive(Ref<Transform>(&(*near)->Place()));
  while (Snake()) {
    game.Seconds(0.5);
    ASSERT_FALSE(Road::Runner()->IsDead());
  }
}

TEST_F(SnakeTowerTest, BotsClimbAndHideFromTheSnake) {
  game.Seconds(25);
  game.Keep("tower_bots");
  std::map<uint32_t, float> heights;
  // The first call for a bot stores its height and later calls keep that value, since try_emplace
  // doesn't overwrite. A bot first seen at height 2 counts as climbing once it is above 5.
  auto climbs = [&](const Ref<AI>& bot) {
    const float height = bot->Character()->GetTransform().Position().y;
    return height > heights.try_emplace(bot.Id(), height).first->second + 3;
  };
  EXPECT_TRUE(game.Until([&] { return std::ranges::any_of(Scenes::FindAll<AI>(), climbs); }, 30));
  WaitForTheSnake();
  auto hides = [](const Ref<AI>& bot) { return bot->State() == AI_State::HideToSafeZone; };
  // In the last second of a visit the bots have had the whole visit to reach a shelter, so one
  // that hides must be inside by then.
  auto isLeaving = [&] { return Snake() && Master()->TimeLeft() < 1; };
  // Now and then nobody wants to hide; the next snake comes within the minute.
  ASSERT_TRUE(game.Until(
      [&] { return isLeaving() && std::ranges::any_of(Scenes::FindAll<AI>(), hides); }, 300));
  // Bots that chose not to hide pass; only those in the hiding state are held to the flag.
  for (const Ref<AI>& bot : Scenes::FindAll<AI>())
    EXPECT_TRUE(!hides(bot) || bot->Character()->IsInSafeZone().Value());
}

TEST_F(SnakeTowerTest, ABotMayHideWhenItIsRevivedWhereTheSnakeIs) {
  WaitForTheSnake();
  const auto bots = Scenes::FindAll<AI>();
  const auto bot =
      std::ranges::find(bots, AI_Type::Parkour, [](const auto& one) { return one->Type(); });
  ASSERT_NE(bot, bots.end());
  // Each call is a new try: it revives the bot on the snake's floor and gives it 3 frames to
  // decide. Hiding is left to chance, so the test asks for one success among many tries and not
  // for one at the first.
  auto hides = [&] {
    (*bot)->Character()->Revive(Snake()->Floor()->GetTransform().Position(), {1, 0, 0, 0});
    game.Frames(3);
    return (*bot)->State() == AI_State::HideToSafeZone;
  };
  EXPECT_TRUE(game.Until(hides)) << "not once";
}

// Follows the bots for 90 seconds and fails if one of them stays within a unit of the same place
// for 30 seconds without hiding.
TEST_F(SnakeTowerTest, NoBotStopsForGood) {
  struct Watched {
    Vec3 place{0, 0, 0};
    double since = 0;
  };
  std::map<uint32_t, Watched> all;
  for (double end = Clock::Time() + 90; Clock::Time() < end; game.Frame())
    for (const Ref<AI>& bot : Scenes::FindAll<AI>()) {
      // Warriors are left out, as they may rest in their arena for long.
      if (bot->Type() == AI_Type::Battle) continue;
      const bool isRider = bot->Type() == AI_Type::PatrolCarpet;
      const Vec3 place = bot->Character()->GetTransform().Position();
      EXPECT_TRUE(!isRider || place.y >= 0) << place.y;
      Watched& watched = all[bot.Id()];
      // The place is noted anew only after more than one unit of way. A bot that rocks half a unit
      // to and fro therefore keeps its old time and is found out. Hiding renews the time, because
      // standing still is right then.
      if (glm::distance(place, watched.place) > 1 || bot->State() == AI_State::HideToSafeZone)
        watched = {place, Clock::Time()};
      ASSERT_LT(Clock::Time() - watched.since, 30) << isRider << " at " << place.y;
    }
}

// Repeats one arrival on three floors. The player waits on the last step before the floor until
// the snake is there, walks to the shelter in time, rests, and goes back to the middle, where no
// second delay may save him.
TEST_F(SnakeTowerTest, ArrivingBesideTheSnakeLeavesTimeToHideButNoMore) {
  for (const char* others : {"Bots", "Arena"}) DestroyNow(game.Find(others));
  const auto way = WayUp::WaypointsOfBots();
  game.Seconds(7);  // the camera's flight, during which no floor notices the player
  for (const std::string floor : {"2", "3", "6"}) {
    // Finds the floor's own waypoint in the bots' way. The element before it is the last step
    // below the floor, so the floor must not be the first waypoint.
    auto next = std::ranges::find(way, "Floor " + floor,
                                  [](const auto& waypoint) { return waypoint->Owner().Name(); });
    ASSERT_NE(next, way.end());
    const Vec3 lastStep = next[-1]->GetTransform().Position() + Vec3(0, 0.7f, 0);
    // A snake left from the round before must go first, so that the player is already waiting when
    // the next one comes.
    ASSERT_TRUE(game.Until([&] { return !Snake(); }, 60));
    Road::Runner()->Revive(lastStep, {1, 0, 0, 0});
    WaitForTheSnake();
    game.Seconds(6);  // it waits at the end of the steps
    // One floor is enough to check that even a player right at the head isn't bitten on arrival.
    // The revival afterwards puts him back on the step for the walk.
    if (floor == "2") {
      Road::Runner()->Teleport(Snake()->HeadPosition(), {1, 0, 0, 0});
      game.Seconds(0.3);
      EXPECT_FALSE(Road::Runner()->IsDead()) << "bitten on arrival";
      Road::Runner()->Revive(lastStep, {1, 0, 0, 0});
    }
    const Ref<SceneObject> home = game.Find("Floors/Floor " + floor);
    EXPECT_TRUE(FollowWay(game, {home->GetTransform().Find("Shelter")->Position()}, 8)) << floor;
    ASSERT_FALSE(Road::Runner()->IsDead()) << floor;
    game.Seconds(3);
    // The result is ignored on purpose: the player may die before he gets to the middle, and the
    // next line expects his death.
    FollowWay(game, {home->GetTransform().Position()}, 2);
    EXPECT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 8)) << floor;
  }
}

// Weapons come from the template, whatever was visited before.
TEST(SnakeTowerArmsTest, OnlyTheWarriorsAreArmed) {
  // Starts in another tower, so that something visited earlier could leave its mark on the bots
  // loaded next.
  Road game("scenes/CamoTower.scene.json");
  game.ExpectError("there is no ViewContainer");
  game.Seconds(1);
  Scenes::Load("SnakeTower");
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("SnakeTower"); }));
  game.Seconds(20);
  for (const Ref<AI>& bot : Scenes::FindAll<AI>())
    EXPECT_EQ(static_cast<bool>(bot->Character()->Item()->Held()), bot->Type() == AI_Type::Battle);
}

TEST_F(SnakeTowerTest, AnotherWarriorAttacksWhenTheFirstIsDead) {
  game.Seconds(1);
  // The player has to outlive the fight, because the warriors need him as their target until the
  // end.
  Road::Runner()->IsHitImmune = true;
  const Ref<SceneObject> arena = game.Find("Arena");
  Road::Runner()->Teleport(arena->GetTransform().Position() + Vec3(-2, 0.1f, -2),
                           LookRotation({1, 0, 1}));
  game.Frames(2);
  Parlex::StaticBus<Event_Camera_Reset>::Post();  // warriors that no camera sees would rest
  // Gives the first bot whose focus is the player, or an empty Ref when nobody has him in view.
  auto attacker = [] {
    for (const Ref<AI>& bot : Scenes::FindAll<AI>())
      if (bot->Character()->CharacterFocus == Road::Runner()) return bot;
    return Ref<AI>();
  };
  // Bots other than warriors count as up, so that all_of over the whole scene judges the warriors
  // alone: alive and inside the arena.
  auto isUp = [&](const Ref<AI>& bot) {
    return bot->Type() != AI_Type::Battle ||
           (bot->Character()->State() == Character_State::Alive &&
            arena->Get<Area_Battle>()->IsContains(bot->Character()));
  };
  ASSERT_TRUE(game.Until([&] { return static_cast<bool>(attacker()); }, 20));
  game.Seconds(6);  // until the other warrior has come
  ASSERT_TRUE(
      game.Until([&] { return attacker() && std::ranges::all_of(Scenes::FindAll<AI>(), isUp); }));
  const Ref<AI> first = attacker();
  first->Character()->Kill(Killer_Type::Other);
  // Both halves are needed: an empty attacker also differs from the first, and would pass without
  // a successor.
  EXPECT_TRUE(game.Until([&] { return attacker() && attacker() != first; }, 1));
}

TEST_F(SnakeTowerTest, NobodyIsWarnedWhereNoSnakeComes) {
  game.Seconds(8);
  // Floor 8 has to stay without a warning and floor 7 has to show one. Trying 8 first means that
  // no warning from 7 can still be on view.
  for (const auto& [floor, isWarned] : {std::pair("8", false), {"7", true}}) {
    const Vec3 place = game.Find(std::string("Floors/Floor ") + floor)->GetTransform().Position();
    Road::Runner()->Revive(place, {1, 0, 0, 0});
    game.Seconds(0.3);
    const Ref<SNT_Tower_GUI> view = Scenes::FindFirst<SNT_Tower_GUI>();
    EXPECT_EQ(view->Announcement()->Owner().ActiveInHierarchy(), isWarned) << floor;
  }
}

// Checks three cases: the snake is there but out of reach, the player comes within reach, and a
// visit that ends before he does.
TEST_F(SnakeTowerTest, HerMusicBeginsWhenThePlayerComesWithinHerReach) {
  auto stand = [&](const char* floor) {
    const Vec3 place = game.Find(std::string("Floors/Floor ") + floor)->GetTransform().Position();
    Road::Runner()->Revive(place, {1, 0, 0, 0});
    game.Seconds(0.3);
  };
  game.Seconds(8);
  stand("8");
  WaitForTheSnake();
  game.Seconds(2);
  EXPECT_FALSE(Road::Hears("music_snake"));
  stand("7");
  EXPECT_TRUE(Road::Hears("music_snake"));
  ASSERT_TRUE(game.Until([&] { return !Snake(); }, 30));
  // The count separates a cloud that is really being drawn from a smoke system that merely exists
  // in the scene.
  EXPECT_TRUE(std::ranges::any_of(Scenes::FindAll<ParticleSystem>(), [](const auto& smoke) {
    return smoke->Owner().Name() == "FX_8_Smoke" && smoke->Count() > 100;
  })) << "she vanishes in smoke";
  game.Seconds(1);
  EXPECT_FALSE(Road::Hears("music_snake"));
  EXPECT_TRUE(Road::Hears("music_tower"));

  stand("8");
  // The events are posted by hand, without a snake. Her coming starts a wait for the player to get
  // within reach, and her leaving has to end it, or the music would start when he steps onto floor
  // 7.
  Parlex::StaticBus<Event_SNT_Snake_Appear>::Post();
  game.Seconds(1);
  Parlex::StaticBus<Event_SNT_Snake_Leave>::Post();
  stand("7");
  EXPECT_FALSE(Road::Hears("music_snake")) << "she came and went in the meantime";
}

TEST_F(SnakeTowerTest, AHardLandingShakesTheCameraWithoutASnake) {
  game.Seconds(9);
  const Vec3 top = game.Find("Floors/Floor 8")->GetTransform().Position();
  // A fall of 12 units makes the landing hard. The shake must last beyond 0.2 seconds and be gone
  // about half a second later.
  Road::Runner()->Teleport(top + Vec3(0, 12, 0), {1, 0, 0, 0});
  ASSERT_TRUE(game.Until([] { return Shake() > 0; }, 3));
  game.Seconds(0.2);
  EXPECT_GT(Shake(), 0);
  game.Seconds(0.5);
  EXPECT_EQ(Shake(), 0);
}

TEST_F(SnakeTowerTest, TheCameraGlidesIntoACarpetFlightAndOutOfIt) {
  game.Seconds(9);
  CameraManager::CameraThirdPerson()->FreeLook()->SetHeight(0);
  game.Seconds(0.5);
  Factory_Item::Get(Item_Type::Carpet)->UnlockAndEquipThisMinigame();
  // Measures the camera relative to the player, so his own flight doesn't count as a jump of the
  // camera.
  auto camera = [] { return Camera::Main()->GetTransform().Position() - Road::RunnersPlace(); };
  // Checks the change into the flight and the change back, 90 frames each, since a jump could
  // occur in either.
  for (bool flies : {true, false}) {
    GameStatic::Player()->SetModeCarpetEnabled(flies);
    for (int frame = 0; frame < 90; ++frame) {
      const Vec3 before = camera();
      game.Frame();
      EXPECT_LT(glm::distance(camera(), before), 0.5f) << flies << " in frame " << frame;
    }
  }
}

TEST_F(SnakeTowerTest, GivingUpAfterADeepFallCostsOnlyTheFloorsAbove) {
  for (const char* others : {"Bots", "Arena"}) DestroyNow(game.Find(others));
  // Floor 6 stores checkpoint 5, because the index starts at zero. The drop to floor 3 must leave
  // it at 5 while the player can still decide; only closing the popup lowers it to 2.
  for (const char* floor : {"Floors/Floor 6", "Floors/Floor 3"}) {
    Road::Runner()->SetPosition(game.Find(floor)->GetTransform().Position() + Vec3(0, 1, 0));
    game.Seconds(0.8);
    EXPECT_EQ(Data_Checkpoint::Get().Value(), 5) << floor;
  }
  ASSERT_TRUE(game.Until([] { return Parlex::PopupManager::Count() > 0; }, 3));
  game.Seconds(0.5);
  InputScript::Tap(KeyCode::Escape);
  game.Seconds(1);
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 2);
}

TEST_F(SnakeTowerTest, TheCapOfAShelterHidesNoPlayerFromARaisedCamera) {
  game.Seconds(9);
  const Transform& shelter = game.Find("Floors/Floor 1/Shelter")->GetTransform();
  const Ref<MeshRenderer> cap = game.Get<MeshRenderer>("Floors/Floor 1/Shelter/Cap");
  // One place and view to try: the player's offset along the shelter's z axis, the height of the
  // camera, and the cap's opacity expected there.
  struct Case {
    const char* where;
    float beside, height, alpha;
  };
  for (const Case& each : {Case{"behind it", 2.6f, 1, 0.5f},
                           {"in front of it", -2.6f, 1, 1},
                           {"under it", 0, 1, 0.5f},
                           {"under it, seen from below", 0, 0.2f, 1}}) {
    // The player is turned like the shelter, so a camera at his back looks along its z axis. At
    // 2.6 the cap stands between them and has to turn half clear; at -2.6 it is beyond him and
    // stays solid.
    Road::Runner()->Revive(shelter.PointToWorld({0, 0.1f, each.beside}), shelter.Rotation());
    game.Seconds(0.4);
    CameraManager::CameraThirdPerson()->FreeLook()->SetHeight(each.height);
    game.Seconds(0.6);
    EXPECT_EQ(cap->Block().GetFloat(ShaderProperty::Id("_Alpha")), each.alpha) << each.where;
  }
}

TEST_F(SnakeTowerTest, TheFloorsCanBeClimbed) {
  for (const char* others : {"Bots", "Arena"}) DestroyNow(game.Find(others));
  game.Seconds(9);
  DestroyNow(Ref<Component>(Master()));  // no snake today
  EXPECT_TRUE(ClimbToTheTop(game, 90)) << Road::RunnersPlace().y;
  game.Keep("tower_top");

  const auto& checkpoints = Tower_Manager::CHECKPOINTS();
  // Going back to the lowest checkpoint after the climb must not lower the stored one.
  Road::Runner()->Teleport(checkpoints.front()->Place().Position(), {1, 0, 0, 0});
  game.Seconds(0.3);
  EXPECT_EQ(Data_Checkpoint::Get().Value(), checkpoints.back()->Index()) << "the highest counts";
}

}  // namespace
}  // namespace Game
