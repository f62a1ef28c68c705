/*
 * Runs the character's motor in a simulated game and checks where it ends up, since jumps, throws,
 * climbs and flights show best in heights, speeds and states. A test builds a Yard, or in one case
 * a tower scene, puts the runner somewhere, presses scripted keys and lets frames pass before it
 * measures. Time advances only through these frame calls, so a key press has no effect until the
 * next one. Places are relative to the Yard's floor, whose top is at height 0, and tests change
 * the shared tuning through Factory_CharacterKC::Get().
 */
#include "engine/core/clock.h"
#include "engine/core/json_fields.h"
#include "game/character/attack/character_other_detector.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/motor/ladder.h"
#include "game/character/motor/platform_trampoline.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// The runner on a separate floor beside the course.
struct Yard : Road {
  // Box, Stand and Place add or subtract this offset, so tests can count from the middle of the
  // floor. Calls that go straight to the runner or its motor, such as MoveTo or Revive, need it
  // added by hand.
  static constexpr Vec3 kPlace{200, 0, 0};

  // The floor is one metre thick with its centre at -0.5, which puts its top at 0, and it reaches
  // 30 metres each way. It has to exist before the runner is put on it; the second afterwards lets
  // the runner settle.
  Yard() : Road("scenes/World1.scene.json") {
    Box("Floor", {0, -0.5f, 0}, {60, 1, 60});
    Stand({0, 0, 0});
    Seconds(1);
  }
  // W runs where the camera looks, so a test that needs a run towards +z starts with this. The
  // camera is set after the runner has been placed, and gets a few frames to follow.
  void StandLookingAhead(const Vec3& place) {
    Stand(place);
    CameraManager::Instance()->FollowPlayer();
    Frames(5);
  }
  // The place is the centre of the box, not its foot: a box at height 2 that is 4 high reaches
  // from 0 to 4.
  static Ref<SceneObject> Box(const char* name, const Vec3& place, const Vec3& size) {
    Ref<SceneObject> box = SceneObject::Create(name);
    box->GetTransform().SetPosition(kPlace + place);
    box->Add<BoxCollider>([&](BoxCollider& collider) { collider.SetSize(size); });
    return box;
  }
  // Four metres up to the roof of a house.
  static void BuildLadder() {
    // The house fills z from 10 to 14 and the rungs lie flat against its front, from 9.8 to 10. A
    // climb to the top at height 4 therefore ends level with the roof.
    Box("House", {0, 2, 12}, {4, 4, 4});
    Ref<SceneObject> rungs = Box("Rungs", {0, 2, 9.9f}, {1, 4, 0.2f});
    rungs->SetLayer(Layers::Find("Ladder"));
    Ref<SceneObject> ladder = SceneObject::Create("Ladder");
    // Unlike the boxes, the ladder is placed by its foot; its height of 4 has to match the rungs.
    ladder->GetTransform().SetPosition(kPlace + Vec3(0, 0, 9.9f));
    ladder->Add<Ladder>([&](Ladder& made) {
      made.SetCollider(rungs->Get<Collider>());
      made.SetHeight(4);
    });
  }
  // The rotation is the identity with w first, so the runner faces +z, towards the pads and
  // ladders of the tests.
  static void Stand(const Vec3& place) { Runner()->Teleport(kPlace + place, {1, 0, 0, 0}); }
  static Vec3 Place() { return RunnersPlace() - kPlace; }
  static CharacterKC::State State() { return Runner()->Controller()->CurrentState(); }
  // The greatest height on the way.
  float HighestIn(double seconds) {
    float highest = Place().y;
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
      Frame();
      highest = std::max(highest, Place().y);
    }
    return highest;
  }
};

// The pad's top is at 0.2 and it reaches from z = 7 to 13. Without an exact height, LaunchHeight
// multiplies the fall by the pad's factor, unless the same pad threw the runner before and the
// place or the fall matches that throw.
TEST(CharacterKCTest, ATrampolineThrowsByTheFall) {
  Yard game;
  Ref<SceneObject> pad = Yard::Box("Pad", {0, 0, 10}, {3, 0.4f, 6});
  pad->Add<Platform_Trampoline>();
  Yard::Stand({0, 0.25f, 10});
  // The drop is only 0.05 metres, too little for LaunchHeight to return a height.
  EXPECT_LT(game.HighestIn(1), 0.4f) << "standing on it is no fall";
  Yard::Stand({0, 4.2f, 10});
  EXPECT_TRUE(game.Until([] { return Yard::Place().y < 0.3f; }));
  // From 4.2 down to 0.2 is a fall of 4; with a factor of 1.5 it gives a rise of 6 above the pad.
  EXPECT_NEAR(game.HighestIn(1.2), 0.2 + 6, 0.4);
  EXPECT_TRUE(game.Until([] { return Yard::Place().y < 0.3f; }));
  // Without the rule for repeated bounces this would be 6 * 1.5 = 9. The runner lands within two
  // metres of its last launch, so the last height of 6 is used again; it is above the least
  // repeated height of 5.
  EXPECT_NEAR(game.HighestIn(1.2), 0.2 + 6, 0.4) << "it goes on at the same height";
  // Now 2.5 metres from the last launch, too far for the rule of the same place. Only the fall of
  // about 6, which equals the last throw, tells that the bounce is a repeated one.
  Road::Runner()->Motor()->MoveTo(Yard::kPlace + Vec3(0, Yard::Place().y, 12.5f));
  EXPECT_TRUE(game.Until([] { return Yard::Place().y < 0.3f; }));
  EXPECT_NEAR(game.HighestIn(1.2), 0.2 + 6, 0.4) << "also at its other end";
}

TEST(CharacterKCTest, NeitherAPopupNorSpaceChangesAThrow) {
  Yard game;
  // Only the mode is set; the exact height keeps its default, on which the expected rise of 5
  // rests.
  Yard::Box("Pad", {0, 0, 10}, {3, 0.4f, 3})->Add<Platform_Trampoline>([](auto& pad) {
    JsonFields::ReadText(R"({"Mode": "ExactHeight"})", JsonFields::Describing(pad),
                         JsonFields::Unknown::Report);
  });
  Yard::Box("Next pad", {0, 0, 16}, {3, 0.4f, 6})->Add<Platform_Trampoline>();
  game.StandLookingAhead({0, 0, 5});
  // Two frames are about 0.03 seconds, less than the 0.05 between touch and throw. The runner has
  // touched the pad but is not thrown yet, which is the moment that the popup and the key have to
  // hit.
  auto touchPad = [&] {
    Yard::Stand({0, 0.21f, 10});
    game.Frames(2);
  };
  touchPad();
  const Ref<Parlex::Popup> popup = Road::OpenSettings();
  game.Seconds(1);
  // The throw has to wait while the popup is open, and must then come at full strength.
  EXPECT_LT(Yard::Place().y, 0.3f);
  popup->Close();
  EXPECT_NEAR(game.HighestIn(1), 0.2 + 5, 0.1);

  // Standing on the floor ends the previous throw; until then TryLaunch refuses a new one.
  Yard::Stand({0, 0, 5});
  game.Seconds(0.5);
  touchPad();
  // JumpIfWanted ignores the wish while a throw is pending or rising, and the launch sets the time
  // since the last chance to jump to infinity, so the press cannot add a jump at the top either.
  InputScript::Tap(KeyCode::Space);
  EXPECT_NEAR(game.HighestIn(1), 0.2 + 5, 0.1);

  Yard::Stand({0, 4.2f, 10});
  ASSERT_TRUE(game.Until([] { return Yard::Place().y < 0.3f; }));
  // The first pad throws to 5.2, and W carries the runner over to the second, which begins at z =
  // 13. That is another trampoline, so no bounce is repeated: the fall of 5 times 1.5 gives 7.5.
  InputScript::Press(KeyCode::W);
  game.Seconds(1);
  InputScript::Release(KeyCode::W);
  EXPECT_NEAR(game.HighestIn(1.2), 0.2 + 7.5, 0.2) << "the next one throws by the whole fall";
}

// A fall of 12 is more than the default heroLandingHeight of 10, and the second of waiting is
// longer than the default lock of 0.75. Afterwards W has to move the runner again.
TEST(CharacterKCTest, AHardLandingHoldsOnlyForAMoment) {
  Yard game;
  Yard::Stand({0, 12, 0});
  ASSERT_TRUE(game.Until([] { return Yard::State() == CharacterKC::State::Freeze; }, 3));
  game.Seconds(1);
  const Vec3 start = Yard::Place();
  InputScript::Press(KeyCode::W);
  game.Seconds(0.5);
  EXPECT_GT(glm::distance(Yard::Place(), start), 1);
}

TEST(CharacterKCTest, TurningInTheAirMakesNobodyFaster) {
  Yard game;
  Yard::Stand({0, 9, 0});
  const Ref<Motor>& motor = Road::Runner()->Motor();
  // Slightly faster than running, because MoveInAir has to keep such a speed when input steers,
  // yet must not add to it.
  const float speed = 1.05f * Road::Runner()->Controller()->StableMoveSpeedMax();
  motor->SetBaseVelocity({0, 0, speed});
  // The direction changes every three frames: frames 0 to 2 steer right, 3 to 5 forward, and so
  // on. Forty frames take about 0.67 seconds, while a free fall from 9 metres takes about 0.77, so
  // the runner stays in the air throughout.
  for (int frame = 0; frame < 40; ++frame) {
    Road::Steer(frame / 3 % 2 == 0 ? kRight : kForward, false);
    game.Frame();
    EXPECT_LE(glm::length(ProjectOnPlane(motor->BaseVelocity(), kUp)), speed * 1.001f);
  }
}

TEST(CharacterKCTest, ClimbsALadderToItsTop) {
  Yard game;
  Yard::BuildLadder();
  game.StandLookingAhead({0, 0, 7});
  InputScript::Press(KeyCode::W);
  EXPECT_TRUE(game.Until([] { return Yard::State() == CharacterKC::State::ClimbingLadder; }, 3));
  double start = Clock::Time();
  EXPECT_TRUE(game.Until([] { return Yard::Place().y > 3.9f; }, 3));
  // Four metres at the default climbing speed of 5 take 0.8 seconds; the tolerance leaves room for
  // getting on the ladder.
  EXPECT_NEAR(Clock::Time() - start, 0.8, 0.25);
  EXPECT_TRUE(game.Until([] { return Yard::State() == CharacterKC::State::Default; }, 2));
  game.Seconds(0.5);
  EXPECT_NEAR(Yard::Place().y, 4, 0.05);

  // W is released before the runner is moved, or it would already run while the camera settles.
  // Later the pause without a key leaves it hanging on the ladder, so the jump starts from rest.
  InputScript::Release(KeyCode::W);
  game.StandLookingAhead({0, 0, 9});
  InputScript::Press(KeyCode::W);
  EXPECT_TRUE(game.Until([] { return Yard::Place().y > 1.5f; }, 3));
  InputScript::Release(KeyCode::W);
  game.Seconds(0.4);
  InputScript::Tap(KeyCode::Space);
  game.Frames(6);
  EXPECT_NE(Yard::State(), CharacterKC::State::ClimbingLadder);
  EXPECT_LT(Yard::Place().z, 9.5f) << "it jumps off backwards";
}

// Up, still and down are checked in turn: the animation has to follow the movement on the ladder,
// not merely the climbing state.
TEST(CharacterKCTest, ItsLimbsMoveAsLongAsItClimbs) {
  Yard game;
  Yard::BuildLadder();
  game.StandLookingAhead({0, 0, 9});
  InputScript::Press(KeyCode::W);
  ASSERT_TRUE(game.Until([] { return Yard::Place().y > 1.5f; }, 3));
  EXPECT_TRUE(game.MovesLimbs(Road::Runner()));
  InputScript::Release(KeyCode::W);
  game.Seconds(0.5);
  EXPECT_FALSE(game.MovesLimbs(Road::Runner()));
  InputScript::Press(KeyCode::S);
  game.Seconds(0.2);
  EXPECT_TRUE(game.MovesLimbs(Road::Runner()));
}

TEST(CharacterKCTest, AFallEndsAtALadder) {
  Yard game;
  Yard::BuildLadder();
  game.StandLookingAhead({0, 0, 9.4f});
  // The camera was set at the foot of the ladder; only then is the runner lifted to 15. By the
  // time it is below 4 it has fallen more than 11 metres, enough for a hard landing if it met the
  // floor.
  Yard::Stand({0, 15, 9.4f});
  ASSERT_TRUE(game.Until([] { return Yard::Place().y < 4; }, 3));
  InputScript::Press(KeyCode::W);
  ASSERT_TRUE(game.Until([] { return Yard::State() == CharacterKC::State::ClimbingLadder; }, 3));
  InputScript::Release(KeyCode::W);
  game.Seconds(0.5);
  ASSERT_EQ(Yard::State(), CharacterKC::State::ClimbingLadder);
  // Climbing down ends on the floor. The height from before the climb must not count any more, or
  // this small step would freeze the runner.
  InputScript::Press(KeyCode::S);
  ASSERT_TRUE(game.Until([] { return Yard::State() != CharacterKC::State::ClimbingLadder; }, 3));
  for (int frame = 0; frame < 30; ++frame) {
    game.Frame();
    ASSERT_NE(Yard::State(), CharacterKC::State::Freeze) << "stepping off is no hard landing";
  }
}

// Leaves a climb by jetpack, by teleport and by Stop(). After each, a ceiling or the floor has to
// hold the runner, so a new way to end a climb belongs here as well.
TEST(CharacterKCTest, WhateverEndsAClimbMeetsWallsAgain) {
  Yard game;
  Yard::BuildLadder();
  Yard::Box("Ceiling", {0, 5, 8}, {4, 0.4f, 4});
  Road::Runner()->SetBoosterEnable(Booster_Type::JetPack, true);
  // The wait comes before the climb because UpdateVelocity refuels the jetpack only in the Default
  // state. Afterwards the runner hangs above 1.5 with no key pressed.
  const auto climb = [&game] {
    game.StandLookingAhead({0, 0, 9});
    game.Seconds(1.2);  // the tank fills
    InputScript::Press(KeyCode::W);
    EXPECT_TRUE(game.Until([] { return Yard::Place().y > 1.5f; }, 3));
    InputScript::Release(KeyCode::W);
  };
  climb();
  InputScript::Press(KeyCode::Space);
  EXPECT_LT(game.HighestIn(2), 4) << "the jetpack ends below the ceiling";
  InputScript::Release(KeyCode::Space);
  game.Seconds(1);

  climb();
  Yard::Stand({6, 0.5f, 0});
  game.Seconds(0.5);
  EXPECT_EQ(Yard::State(), CharacterKC::State::Default) << "no ladder follows a teleport";
  EXPECT_NEAR(Yard::Place().y, 0, 0.05f);

  climb();
  Road::Runner()->Controller()->Stop();
  game.Seconds(1);
  EXPECT_NEAR(Yard::Place().y, 0, 0.05f);
}

// The boxes leave a gap half a metre wide, with their tops at 2. The runner sinks in a little and
// is held by two edges without stable ground. MeasureRest notices that it no longer moves, and
// after 0.15 seconds IsWedged reports it as stuck, so the jump goes straight up instead of along
// the ground's normal.
TEST(CharacterKCTest, JumpsOutOfAGapThatHoldsIt) {
  Yard game;
  Yard::Box("Left", {-1.25f, 1, 10}, {2, 2, 4});
  Yard::Box("Right", {1.25f, 1, 10}, {2, 2, 4});
  Yard::Stand({0, 2.2f, 10});
  game.Seconds(1);
  ASSERT_GT(Yard::Place().y, 1);
  EXPECT_FALSE(Road::Runner()->Controller()->IsStableOnGround());
  InputScript::Tap(KeyCode::Space);
  EXPECT_GT(game.HighestIn(0.5), 3);
}

TEST(CharacterKCTest, JumpsWhileItSlipsAlongTheNextStone) {
  Road game("scenes/MonsterTower.scene.json");
  // The monsters are removed so that they cannot push or hit the runner on its way.
  for (const char* monsters : {"Ogres", "Cyclopss", "Yetis"}) DestroyNow(game.Find(monsters));
  game.Seconds(8);
  // Both starts lead to the same spot between two stones. W stays pressed, so the runner may slip
  // sideways there; with ground contact MeasureRest looks only at the change in height, and this
  // still counts as rest.
  for (float start : {11.5f, 11.7f}) {
    Road::Runner()->Revive({start, 10.45f, 1.6f}, LookRotation({0.33f, 0, -0.94f}));
    CameraManager::Instance()->FollowPlayer();
    game.Seconds(0.5);
    InputScript::Press(KeyCode::W);
    game.Seconds(0.8);
    const Vec3 place = Road::RunnersPlace();
    // Makes sure that the runner really reached the gap; a jump from elsewhere would prove
    // nothing.
    ASSERT_LT(glm::distance(place, Vec3(12.2f, 10.37f, 1.2f)), 0.2f) << "between two stones";
    InputScript::Tap(KeyCode::Space);
    game.Seconds(0.3);
    EXPECT_GT(Road::RunnersPlace().y, place.y + 1) << start;
    InputScript::Release(KeyCode::W);
    game.Seconds(0.5);
  }
}

// A press that can't be obeyed makes no jump later.
TEST(CharacterKCTest, JumpsOnlyIfItCouldWhenTheKeyWasPressed) {
  Yard game;
  const Ref<Character> runner = Road::Runner();
  const Ref<CharacterKC>& controller = runner->Controller();
  // Each case brings the runner into a state in which it cannot jump, and out of it again.
  struct Case {
    const char* state;
    std::function<void()> begin, end;
  };
  auto revive = [&] { runner->Revive(Yard::kPlace, {1, 0, 0, 0}); };
  const std::vector<Case> cases = {
      {"dead", [&] { runner->Kill(Killer_Type::Fall); }, revive},
      {"lying", [&] { runner->MarkRagdoll(10); }, [&] { runner->EscapseFromRagdoll(); }},
      {"in a lesson", [&] { runner->LockControl(true); }, [&] { runner->LockControl(false); }},
      {"on a treadmill", [&] { controller->SwitchState(CharacterKC::State::Treadmill); },
       [&] { controller->SwitchState(CharacterKC::State::Default); }},
  };
  for (const Case& one : cases) {
    one.begin();
    game.Seconds(0.5);
    // The state ends only 0.1 seconds after the press, well within the default 0.5 for which an
    // early press counts. A wish that was stored despite the state would thus show as a jump right
    // after the end.
    InputScript::Tap(KeyCode::Space);
    game.Seconds(0.1);
    one.end();
    EXPECT_LT(game.HighestIn(0.5), 0.5f) << one.state;
    game.Seconds(0.5);
  }
}

TEST(CharacterKCTest, JumpsJustAfterAnEdgeButNotLater) {
  // With a grace time of 0.5, a press about 0.2 seconds after the edge still jumps and one after
  // 0.7 does not.
  for (auto [late, jumps] : {std::pair(0.2, true), std::pair(0.7, false)}) {
    Yard game;
    Factory_CharacterKC::Get().jumpPostGroundingGraceTime = 0.5f;
    // The top is at 10, high enough that the runner is still in the air at the later press: 0.7
    // seconds of free fall are about 7.4 metres.
    Yard::Box("Roof", {0, 9.5f, 0}, {4, 1, 4});
    game.StandLookingAhead({0, 10, 0});
    InputScript::Press(KeyCode::W);
    ASSERT_TRUE(game.Until([] { return !Road::Runner()->Controller()->IsStableOnGround(); }, 2));
    game.Seconds(late);
    const float height = Yard::Place().y;
    InputScript::Tap(KeyCode::Space);
    // Compared with the height at the press, so a jump from the floor after landing does not count
    // as one from the edge.
    EXPECT_EQ(game.HighestIn(0.3) > height + 0.5f, jumps) << late;
  }
}

TEST(CharacterKCTest, JumpsWithoutAnyGraceTime) {
  Yard game;
  auto& tuning = Factory_CharacterKC::Get();
  tuning.jumpPreGroundingGraceTime = tuning.jumpPostGroundingGraceTime = 0;
  // A third of a second passes at each rate: 5, 20 or 48 frames. With no grace time a press has to
  // work in the very frame that sees it, whether steps are long or short. The second afterwards
  // brings the runner back to the floor.
  for (int rate : {15, 60, 144}) {
    InputScript::Tap(KeyCode::Space);
    game.Frames(rate / 3, 1.0 / rate);
    EXPECT_GT(Yard::Place().y, 1) << rate;
    game.Seconds(1);
  }
}

// Fuel runs from 0 to 1. By default a full tank lasts 3 seconds and refills in 1, so thrust goes
// on after 2.5 seconds and has ended after 4.5.
TEST(CharacterKCTest, AJetpackThrustsUntilItIsEmpty) {
  Yard game;
  Road::Runner()->SetBoosterEnable(Booster_Type::JetPack, true);
  game.Seconds(1.2);
  EXPECT_EQ(Road::Runner()->Controller()->JetpackFuel(), 1);
  InputScript::Press(KeyCode::Space);
  game.Seconds(2.5);
  float height = Yard::Place().y;
  EXPECT_GT(height, 6);
  EXPECT_EQ(Yard::State(), CharacterKC::State::Jetpack);
  game.Seconds(2);
  EXPECT_LT(Yard::Place().y, height) << "empty";
  InputScript::Release(KeyCode::Space);
  game.Seconds(2);
  EXPECT_EQ(Road::Runner()->Controller()->JetpackFuel(), 1);

  InputScript::Press(KeyCode::Space);
  game.Seconds(0.1);
  // The key goes up while the runner is frozen, when no thrust can react to it. During that second
  // Drop brings the runner back to the floor, so any height gained later comes from a thrust that
  // was not ended.
  Road::Runner()->Controller()->Freeze();
  InputScript::Release(KeyCode::Space);
  game.Seconds(1);
  Road::Runner()->Controller()->Unfreeze();
  game.Frame(0.04);
  EXPECT_LT(game.HighestIn(0.5), 0.05f) << "a key released in the ice thrusts no more";
}

TEST(CharacterKCTest, ACarpetFliesWhereTheCameraLooks) {
  Yard game;
  const Ref<CharacterKC>& controller = Road::Runner()->Controller();
  controller->SetFlyCarpetEnabled(true);
  game.Seconds(0.5);
  EXPECT_EQ(Yard::State(), CharacterKC::State::FlyCarpet);
  Vec3 start = Yard::Place();
  game.Seconds(0.5);
  EXPECT_LT(glm::distance(Yard::Place(), start), 0.05f) << "it hovers";

  const Ref<FreeLookRig> camera = CameraManager::CameraThirdPerson()->FreeLook();
  camera->SetHeight(0);  // it looks up
  InputScript::Press(KeyCode::W);
  game.Seconds(1.5);
  EXPECT_GT(Yard::Place().y, 1);
  const auto speed = [] { return glm::length(Road::Runner()->Motor()->BaseVelocity()); };
  const Factory_CharacterKC::Values& tuning = Factory_CharacterKC::Get();
  // The defaults give 8 * 1.25 = 10.
  EXPECT_NEAR(speed(), tuning.carpetMoveSpeed * tuning.carpetMoveExtraSpeed, 0.5);
  // A higher level makes the runner faster on foot, and the carpet has to keep ahead of it.
  Data_Zoomtile::Level().SetValue(60);
  game.Seconds(1.5);
  EXPECT_GT(speed(), controller->StableMoveSpeedMax()) << "faster than the same player on foot";
  camera->SetHeight(1);     // and down
  // The floor ends at z = 30, so nothing stops the dive here.
  Yard::Stand({0, 0, 40});  // beside the floor
  EXPECT_TRUE(game.Until([] { return Yard::Place().y < -15; }, 3)) << "a dive is no deadly fall";
  controller->SetFlyCarpetEnabled(false);
  game.Frames(4);
  EXPECT_NE(Yard::State(), CharacterKC::State::FlyCarpet);
}

TEST(CharacterKCTest, ACarpetIsLeftStraightUpAndRefuelsWhateverEndedTheFlight) {
  Yard game;
  const Ref<CharacterKC>& controller = Road::Runner()->Controller();
  // The runner is already running when the carpet starts. This speed must not come back when the
  // flight ends, which is why the way sideways is measured below.
  InputScript::Press(KeyCode::W);
  game.Seconds(0.3);
  controller->SetFlyCarpetEnabled(true);
  game.Seconds(0.2);
  InputScript::Release(KeyCode::W);
  Road::Runner()->EscapseFromRagdoll();  // as after a blow in flight
  game.Seconds(1);
  const Vec3 start = Yard::Place();
  controller->SetFlyCarpetEnabled(false);
  // A jump with the default speed of 11 against a gravity of 30 rises 121 / 60, about 2 metres,
  // and a little less with drag.
  EXPECT_NEAR(game.HighestIn(1), start.y + 1.9f, 0.2f);
  EXPECT_LT(glm::length(ProjectOnPlane(Yard::Place() - start, kUp)), 0.1f);

  controller->SetFlyCarpetEnabled(true);
  game.Seconds(1);
  // Freezing ends the flight before the carpet is switched off, so refuelling must not depend on
  // leaving the FlyCarpet state in the usual way.
  controller->Freeze();
  controller->SetFlyCarpetEnabled(false);
  game.Seconds(0.2);
  controller->Unfreeze();
  EXPECT_TRUE(game.Until([&] { return controller->CarpetFuel() == 1; }, 4));
}

TEST(CharacterKCTest, OnlyACarpetChangesTheLayer) {
  Yard game;
  game.Seconds(5);
  const int own = Road::Runner()->Owner().Layer();
  const Ref<CharacterKC>& controller = Road::Runner()->Controller();
  controller->SetFlyCarpetEnabled(true);
  game.Frames(4);
  EXPECT_EQ(Layers::Name(Road::Runner()->Owner().Layer()), "Character_Invisible");
  controller->SetFlyCarpetEnabled(false);
  game.Frames(4);
  EXPECT_EQ(Road::Runner()->Owner().Layer(), own);

  // The detectors have to stay on their own layer when the runner's changes and returns.
  for (const Ref<Character_OtherDetector>& detector : Scenes::FindAll<Character_OtherDetector>())
    EXPECT_EQ(Layers::Name(detector->Owner().Layer()), "Detector");
}

TEST(CharacterKCTest, GrowsWithItsCapsule) {
  Yard game;
  const Ref<CharacterKC>& controller = Road::Runner()->Controller();
  controller->SetScale(2, 0.5f);
  // The growth is given 0.5 seconds, so the size is final by now.
  game.Seconds(0.6);
  EXPECT_TRUE(controller->IsGiantPerson());
  EXPECT_FLOAT_EQ(controller->CurrentCapsuleHeight(), 2 * controller->DefaultCapsuleHeight());
  EXPECT_FLOAT_EQ(controller->CapsuleExpandRatio(), 2);
  // A scale of zero would leave no capsule, so the controller keeps a least scale of 0.01. Without
  // a duration it holds at once.
  controller->SetScale(0);
  EXPECT_FLOAT_EQ(controller->GetScale(), 0.01f);
}

}  // namespace
}  // namespace Game
