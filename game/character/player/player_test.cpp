/*
 * Plays a course with scripted keys, mouse and fingers and checks how the runner and the camera
 * respond. Each test builds a RunningCourse of its own, puts input into InputScript and then
 * advances the game, since input takes effect only as frames pass. Expected values are mostly
 * distances and angles after a known stretch of game time, with some tolerance. W runs towards +z
 * and D towards +x.
 */
#include "base/core/audio/audio_manager.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/audio/audio_output.h"
#include "engine/core/clock.h"
#include "engine/core/resources.h"
#include "engine/scene/frame_loop.h"
#include "game/character/attack/character_attack.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/item/factory_item.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/skin/factory_character.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// The player at the start of the course.
struct RunningCourse : Road {
  // The two seconds let the runner come to rest on the ground, so that each test starts standing.
  RunningCourse() : Road("scenes/World1.scene.json") { Seconds(2); }
  static float Height() { return RunnersPlace().y; }
  bool IsInTheAir() const { return !Runner()->Motor()->Ground().stable; }
};

TEST(PlayerTest, RunsNoFasterDiagonally) {
  RunningCourse game;
  ZTL_Character::Players()->SetPreventLevelUp(true);  // or it would soon be faster
  InputScript::Press(KeyCode::W);
  InputScript::Press(KeyCode::D);
  // Getting up to speed takes a moment and must not count. After it, half a second at 4.5 a second
  // makes 2.25; adding both keys without limiting the sum would give about 3.18.
  game.Seconds(0.7);
  Vec3 start = Road::RunnersPlace();
  game.Seconds(0.5);
  EXPECT_NEAR(glm::length(Road::RunnersPlace() - start), 4.5 * 0.5, 0.05);
}

TEST(PlayerTest, KeysActInTheFrameOfTheirPress) {
  RunningCourse game;
  const Vec3 start = Road::RunnersPlace();
  InputScript::Press(KeyCode::W);
  InputScript::Tap(KeyCode::Space);
  // A single long frame: the jump and the step must both come from keys first seen in it, for no
  // later frame could make up for them.
  game.Frame(0.1);
  EXPECT_GT(Road::RunnersPlace().y, start.y + 0.5f);
  EXPECT_GT(Road::RunnersPlace().z, start.z + 0.1f);
}

TEST(PlayerTest, JumpsOnceForEachPress) {
  RunningCourse game;
  float ground = RunningCourse::Height(), highest = ground;
  double start = Clock::Time(), landed = 0;
  int jumps = 0;
  bool wasInTheAir = false;
  InputScript::Press(KeyCode::Space);
  for (int frame = 0; frame < 120; ++frame) {
    game.Frame();
    highest = std::max(highest, RunningCourse::Height());
    // Space stays down for all 120 frames, so a second take-off would mean that holding the key
    // jumps again.
    if (game.IsInTheAir() && !wasInTheAir) ++jumps;
    if (!game.IsInTheAir() && wasInTheAir) landed = Clock::Time();
    wasInTheAir = game.IsInTheAir();
  }
  EXPECT_EQ(jumps, 1);
  const Factory_CharacterKC::Values& tuning = Factory_CharacterKC::Get();
  // Rising lasts speed / gravity, at a mean of half the first speed. With a speed of 10 and a
  // gravity of -20, for example, that is 0.5 seconds, a height of 2.5 and a landing after 1
  // second.
  const float timeUp = tuning.jumpUpSpeed / -tuning.gravity.y;
  EXPECT_NEAR(highest - ground, timeUp * tuning.jumpUpSpeed / 2, 0.15);
  EXPECT_NEAR(landed - start, 2 * timeUp, 0.08);
}

TEST(PlayerTest, APopupInMidJumpOnlyInterruptsTheJump) {
  RunningCourse game;
  InputScript::Press(KeyCode::W);
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.3);
  const Vec3 before = Road::RunnersPlace();
  ASSERT_TRUE(game.IsInTheAir());
  Ref<Parlex::Popup> popup = Road::OpenSettings();
  game.Seconds(2);
  EXPECT_LT(glm::distance(Road::RunnersPlace(), before), 0.2f);
  // With W released, the way still gained in z after the popup can only come from the speed kept
  // from before it.
  InputScript::Release(KeyCode::W);
  popup->Close();
  EXPECT_TRUE(game.Until([&] { return !game.IsInTheAir(); }, 2));
  EXPECT_GT(Road::RunnersPlace().z, before.z + 0.3f);
}

TEST(PlayerTest, APopupOfAPlaceStopsTheRunner) {
  RunningCourse game;
  InputScript::Press(KeyCode::W);
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.3);
  Ref<Parlex::Popup> popup;
  ASSERT_TRUE(GameStatic::Player()->OpenAtPlace([&popup] { popup = Road::OpenSettings(); }));
  const Vec3 place = Road::RunnersPlace();
  game.Seconds(1);
  // Unlike the popup in mid-jump, one opened by OpenAtPlace lets the runner come down, while W,
  // still held, carries it no further.
  EXPECT_FALSE(game.IsInTheAir());
  InputScript::Press(KeyCode::A);
  game.Seconds(0.5);
  InputScript::Release(KeyCode::A);
  EXPECT_NEAR(Road::RunnersPlace().x, place.x, 0.1f) << "behind the popup no key walks";
  popup->Close();
  // W has been down the whole time, yet counts again only after it is released and pressed anew
  // below. D is a new press and works at once.
  game.Seconds(1);
  EXPECT_NEAR(Road::RunnersPlace().z, place.z, 0.1f);
  InputScript::Press(KeyCode::D);
  game.Seconds(0.5);
  EXPECT_GT(Road::RunnersPlace().x, place.x + 0.5f);
  EXPECT_NEAR(Road::RunnersPlace().z, place.z, 0.1f);
  InputScript::Release(KeyCode::W);
  InputScript::Press(KeyCode::W);
  game.Seconds(0.5);
  EXPECT_GT(Road::RunnersPlace().z, place.z + 0.5f);
}

// Only the press that a popup has interrupted is ignored afterwards.
TEST(PlayerTest, AfterAPopupEachKeyPressedSinceThenWalks) {
  // In the first round S is pressed after the popup has closed, in the second during an ad, while
  // the frame loop stands still.
  for (bool isPressedInAnAd : {false, true}) {
    RunningCourse game;
    Welkor::AdUnit::SetHasAds(true);
    InputScript::Press(KeyCode::W);
    game.Seconds(1);
    Ref<Parlex::Popup> popup;
    GameStatic::Player()->OpenAtPlace([&popup] { popup = Road::OpenSettings(); });
    game.Seconds(0.5);
    if (isPressedInAnAd) {
      AdsHelper::ShowRewarded([](bool) {}, "Test");
      ASSERT_TRUE(game.Until([] { return FrameLoop::IsSuspended(); }, 5));
      InputScript::Press(KeyCode::S);
      game.Seconds(2);
      game.ClickAdsClose();
      game.Seconds(0.5);
    }
    popup->Close();
    game.Seconds(0.5);
    if (!isPressedInAnAd) InputScript::Press(KeyCode::S);
    const Vec3 place = Road::RunnersPlace();
    game.Seconds(0.3);
    // W is still down here. Were it counted too, the keys would cancel out and z would hardly
    // fall.
    EXPECT_LT(Road::RunnersPlace().z, place.z - 0.5f) << isPressedInAnAd;
  }
}

// With a finger and with the mouse; the stick wins over a key.
TEST(PlayerTest, TheStickWalks) {
  constexpr Vec2 kStick{153, 153}, kPushed{153, 230};
  for (bool isTouched : {true, false}) {
    RunningCourse game;
    // S pulls the other way, so moving towards +z proves that the stick has overruled it.
    InputScript::Press(KeyCode::S);
    const Vec3 start = Road::RunnersPlace();
    isTouched ? InputScript::TouchDown(1, kStick) : InputScript::MoveMouse(kStick);
    if (!isTouched) InputScript::Press(MouseButton::Left);
    game.Frame();
    isTouched ? InputScript::TouchMove(1, kPushed) : InputScript::MoveMouse(kPushed);
    game.Seconds(1);
    game.Keep("stick");
    EXPECT_GT(Road::RunnersPlace().z, start.z + 3.5f) << isTouched;
    if (isTouched) {  // another finger jumps
      game.Tap("Player/Controls/Root/Jump", 0.2);
      EXPECT_GT(Road::RunnersPlace().y, start.y + 1);
    }
    isTouched ? InputScript::TouchUp(1) : InputScript::Release(MouseButton::Left);
  }
}

// Seconds from the second press to the landing, and whether it makes a jump.
TEST(PlayerTest, APressShortlyBeforeLandingCounts) {
  for (auto [before, counts] : {std::pair(0.4, true), std::pair(0.6, false)}) {
    RunningCourse game;
    InputScript::Tap(KeyCode::Space);
    // The first jump lasts about 0.76 seconds. Both rounds look at 0.91 seconds, just after that
    // landing, when only a jump from the second press can have the runner in the air.
    game.Seconds(0.76 - before);
    InputScript::Tap(KeyCode::Space);
    game.Seconds(before + 0.15);
    EXPECT_EQ(game.IsInTheAir(), counts) << before;
  }
}

TEST(PlayerTest, ADragTurnsTheCameraTheSameAtAnyFrameRate) {
  for (int rate : {30, 144}) {
    RunningCourse game;
    Ref<FreeLookRig> rig = CameraManager::CameraThirdPerson()->FreeLook();
    float before = rig->Heading();
    InputScript::MoveMouse({600, 300});
    InputScript::Press(MouseButton::Left);
    game.Frames(1, 1.0 / rate);
    // Twelve steps of 8 pixels make 96, spread over 0.4 seconds at 30 frames a second and 0.083 at
    // 144. Both must turn the camera by about 20 degrees.
    for (int i = 1; i <= 12; ++i) {
      InputScript::MoveMouse({600 + 8 * i, 300});
      game.Frames(1, 1.0 / rate);
    }
    InputScript::Release(MouseButton::Left);
    game.Frames(3, 1.0 / rate);
    EXPECT_NEAR(std::abs(rig->Heading() - before), 20, 2.5) << rate;
  }
}

TEST(PlayerTest, ArrowKeysTurnTheCameraRaiseAndLowerIt) {
  RunningCourse game;
  const Transform& eye = Camera::Main()->GetTransform();
  const auto turnTo = [&](KeyCode key) {
    InputScript::Press(key);
    game.Seconds(0.5);
    InputScript::Release(key);
    game.Seconds(0.3);
    // Taking the offset from the runner leaves only the camera's own movement.
    return eye.Position() - Road::RunnersPlace();
  };
  const Vec3 left = turnTo(KeyCode::LeftArrow), right = turnTo(KeyCode::RightArrow);
  EXPECT_GT(glm::distance(left, right), 1);
  const Vec3 up = turnTo(KeyCode::UpArrow), down = turnTo(KeyCode::DownArrow);
  EXPECT_GT(std::abs(up.y - down.y), 1);
}

TEST(PlayerTest, AQuickTurnIsWhole) {
  RunningCourse game;
  Ref<FreeLookRig> rig = CameraManager::CameraThirdPerson()->FreeLook();
  const float before = rig->Heading();
  InputScript::MoveMouse({600, 300});
  InputScript::Press(MouseButton::Left);
  game.Frame(0.1);
  InputScript::MoveMouse({696, 300});
  // The whole 96 pixels and the release fall into one frame: the drag must count although the
  // button is already up when the frame runs.
  InputScript::Release(MouseButton::Left);
  for (int frame = 0; frame < 5; ++frame) {
    game.Frame(0.1);
    EXPECT_NEAR(std::abs(rig->Heading() - before), 20, 0.1) << "it turns at once, and once only";
  }
}

TEST(PlayerTest, NoTurnIsLeftForTheEndOfAnAd) {
  RunningCourse game;
  Welkor::AdUnit::SetHasAds(true);
  ASSERT_TRUE(game.Until(&AdsHelper::IsRewardReadyToShow, 70));
  Ref<FreeLookRig> rig = CameraManager::CameraThirdPerson()->FreeLook();
  const float before = rig->Heading();
  InputScript::MoveMouse({600, 300});
  InputScript::Press(MouseButton::Left);
  game.Frame();
  Road::Runner()->EventTick.Add(nullptr, [isAsked = false]() mutable {
    if (!std::exchange(isAsked, true)) AdsHelper::ShowRewarded([](bool) {}, "Test");
  });
  InputScript::MoveMouse({696, 300});
  game.Frame();  // the ad begins between the movement and the turn
  ASSERT_TRUE(FrameLoop::IsSuspended());
  InputScript::Release(MouseButton::Left);
  game.Seconds(6);
  game.ClickAdsClose();
  game.Seconds(0.5);
  EXPECT_FALSE(FrameLoop::IsSuspended());
  EXPECT_NEAR(rig->Heading(), before, 0.1);
}

TEST(PlayerTest, FallsOffTheEdgeAndComesBackOnce) {
  RunningCourse game;
  int revived = 0;
  Road::Runner()->EventRevive().Add(Road::Runner().Get(), [&revived] { ++revived; });
  Road::Runner()->Teleport({40, 0, 10}, {1, 0, 0, 0});
  ASSERT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 5));
  EXPECT_NEAR(RunningCourse::Height(), -10, 1);
  // Still dead after 1.8 seconds and alive by 4.8: the revival takes its time, and the counter
  // shows that it came once.
  game.Seconds(1.8);
  EXPECT_TRUE(Road::Runner()->IsDead());
  game.Seconds(3);
  EXPECT_FALSE(Road::Runner()->IsDead());
  EXPECT_EQ(revived, 1);
  EXPECT_NEAR(Road::RunnersPlace().z, 3, 0.1);

  InputScript::Press(KeyCode::W);
  // W is held while the runner is turned towards +x. Steering goes by the camera, so a heading
  // left over from before would carry the runner along z.
  Road::Runner()->Revive(Road::RunnersPlace(), LookRotation({1, 0, 0}));
  game.Frames(5, 0.1);
  EXPECT_GT(Road::RunnersPlace().x, 0.5f);
  EXPECT_NEAR(Road::RunnersPlace().z, 3, 0.1) << "it ran before the camera had turned";

  const Transform& eye = Camera::Main()->GetTransform();
  Road::Runner()->Revive({0, 0, 60}, LookRotation({0, 0, -1}));
  int cuts = 0;
  for (int frame = 0; frame < 6; ++frame) {
    const Vec3 before = eye.Position();
    game.Frame();
    // A move of more than 3 in one frame is a cut. Exactly one is wanted: none would mean that the
    // eye glided or never came, two that it showed a wrong place in between.
    cuts += glm::distance(eye.Position(), before) > 3;
  }
  EXPECT_EQ(cuts, 1) << "the picture waits for the camera";
}

TEST(PlayerTest, OnTheCarpetTurningBackIsNoSomersault) {
  RunningCourse game;
  Factory_Item::Get(Item_Type::Carpet)->UnlockAndEquipThisMinigame();
  GameStatic::Player()->SetModeCarpetEnabled(true);
  game.Seconds(1);
  const Vec3 start = Road::RunnersPlace();
  InputScript::Press(KeyCode::S);
  for (int frame = 0; frame < 90; ++frame) {
    game.Frame();
    // An up vector with y above 0.8 is a tilt of less than about 37 degrees. It is checked in each
    // frame because a turn through upside down would end upright too.
    ASSERT_GT((Road::Runner()->GetTransform().Rotation() * kUp).y, 0.8f) << frame;
  }
  EXPECT_LT(Road::RunnersPlace().z, start.z - 3);
}

TEST(PlayerTest, WhoDiesOnTheCarpetComesBackOnItWhateverKeyIsPressedMeanwhile) {
  RunningCourse game;
  Factory_Item::Get(Item_Type::Carpet)->UnlockAndEquipThisMinigame();
  GameStatic::Player()->SetModeCarpetEnabled(true);
  game.Seconds(0.5);
  Road::Runner()->AttackerSkin = Factory_Character::SkinDefault();
  EXPECT_FALSE(Road::Runner()->Kill(Killer_Type::Obstacle)) << "it flies over them";
  EXPECT_FALSE(Road::Runner()->AttackerSkin) << "the attacker before the obstacle counts no more";
  // An obstacle doesn't kill on the carpet, so another kind of killer has to cause the death this
  // test needs.
  Road::Runner()->Kill(Killer_Type::Other);
  game.Seconds(0.5);
  InputScript::Tap(KeyCode::Space);
  ASSERT_TRUE(game.Until([] { return !Road::Runner()->IsDead(); }, 5));
  game.Seconds(0.5);
  EXPECT_EQ(Road::Runner()->Controller()->CurrentState(), CharacterKC::State::FlyCarpet);
}

TEST(PlayerTest, GetsUpByItselfWhenThrownIntoACheckpoint) {
  RunningCourse game;
  auto isLying = [] { return Road::Runner()->State() == Character_State::Ragdoll; };
  Road::Runner()->Attack()->OnHitRope(Road::Runner(), {0, 0, 0.1f});
  // Six seconds show that time alone doesn't raise the runner; the new checkpoint value is then
  // the only thing that changes.
  game.Seconds(6);
  ASSERT_TRUE(isLying()) << "it waits for a key";
  Data_Checkpoint::Get().SetValue(1);
  EXPECT_TRUE(game.Until([&] { return !isLying(); }, 2));
}

TEST(PlayerTest, HearsItselfAtEveryZoomAndOthersFromTheirPlace) {
  using Parlex::Audio::AudioManager;
  RunningCourse game;
  // With the scene's other sources muted, the capture holds just the jump sound.
  for (const Ref<AudioSource>& other : Scenes::FindAll<AudioSource>()) other->SetMute(true);
  auto jump = Resources::Load<Parlex::Audio::AudioConfig>("audio/jump.json");
  auto loudest = [&](const Vec3& place) {
    game.Seconds(1);
    AudioOutput::BeginCapture();
    AudioManager::Play(jump, place);
    game.Seconds(0.2);
    float most = 0;
    for (float sample : AudioOutput::TakeCaptured()) most = std::max(most, std::abs(sample));
    return most;
  };
  float near = loudest(Road::RunnersPlace());
  EXPECT_LT(loudest(Road::RunnersPlace() + Vec3(0, 0, 100)), near / 10);
  CameraManager::CameraThirdPerson()->SetUserZoom(3);
  EXPECT_NEAR(loudest(Road::RunnersPlace()), near, near / 20);
}

TEST(PlayerTest, AtFullSpeedNoWallIsTooThin) {
  RunningCourse game;
  Data_Zoomtile::Level().SetValue(200);
  Ref<SceneObject> wall = SceneObject::Create("Wall");
  wall->GetTransform().SetPosition({0, 2, 150});
  // At 60 frames a second, a step at speed 62.9 is about 1.05, some twenty times the thickness of
  // this wall. Looking only at the end of each step would miss it.
  wall->Add<BoxCollider>([](BoxCollider& box) { box.SetSize({30, 10, 0.05f}); });
  InputScript::Press(KeyCode::W);
  game.Seconds(1);
  EXPECT_NEAR(Road::Runner()->Motor()->BaseVelocity().z, 62.9, 0.1);
  game.Seconds(3);
  EXPECT_LT(Road::RunnersPlace().z, 150);
  EXPECT_GT(Road::RunnersPlace().z, 148);
}

}  // namespace
}  // namespace Game
