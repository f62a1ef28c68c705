/*
 * Plays the tutorial with scripted keys, touches and mouse, and checks the phase, the arrow, the
 * cups and the camera after each step. The fixture's helpers put the runner at fixed places of the
 * course and let it walk the rest. In the long test each step builds on the phase, cups and level
 * that the one before left behind, so their order matters. The pinch tests load World2 directly
 * and check which pointers may change the zoom.
 */
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/render/window.h"
#include "game/character/camera/camera_manager.h"
#include "game/presentation/ui/quest_focus_msg.h"
#include "game/presentation/ui/quest_focus_pointer.h"
#include "game/presentation/ui/quest_target_arrow_guide.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/return_stage/return_stage.h"
#include "game/speed_course/teleports/teleport_popup.h"
#include "game/speed_course/tutorial/quest_zoom.h"
#include "game/speed_course/tutorial/tutorial_sequences.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct CourseTutorialTest : testing::Test {
  static int Phase() { return Data_Zoomtile::TutorialPhase().Value(); }
  void Put(const Vec3& place) {
    Road::Runner()->Teleport(place, {1, 0, 0, 0});
    game.Seconds(0.5);
  }
  // Starts at z 347 and holds W until z is below 100, which shows that the runner was brought
  // back. The result of the wait isn't checked here; the callers see a failure by the phase.
  void Finish() {
    Put({0, 0.3f, 347});
    InputScript::Press(KeyCode::W);
    game.Until([] { return Road::RunnersPlace().z < 100; }, 5);
    InputScript::Release(KeyCode::W);
    game.Seconds(0.2);
  }
  // A failed ASSERT_TRUE leaves only this helper, not the test that called it.
  void WalkToTheStages() {
    Put({14, 0.3f, 53.4f});
    InputScript::Press(KeyCode::D);
    ASSERT_TRUE(game.Until([] { return ZTL_Teleport_Popup::HasInstance(); }, 3));
    InputScript::Release(KeyCode::D);
    game.Seconds(1);
  }
  bool HasControls() {
    return game.Find("Player/Controls/Root/Jump")->ActiveInHierarchy() &&
           game.Find("Game/Views/Course HUD/Root/Settings")->ActiveInHierarchy();
  }
  void PressBack() {
    InputScript::Tap(KeyCode::Escape);
    game.Seconds(0.6);
  }

  Road game;
};

TEST_F(CourseTutorialTest, LeadsANewPlayerThroughTheCourse) {
  ASSERT_TRUE(game.GoHome());
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(1);
  ASSERT_EQ(Phase(), 1);
  EXPECT_TRUE(QuestTargetArrowGuide::IsGuiding());
  game.Keep("tutorial_1");
  // IsGuiding tells whether there is a target, this whether the line is drawn. High above the
  // ground the guide keeps its target but hides the line.
  const auto seesArrows = [] {
    return QuestTargetArrowGuide::Instance()->GetInChildren<LineRenderer>()->IsEnabled();
  };
  Put({0, 12, 60});
  EXPECT_FALSE(seesArrows()) << "they would hang in the air";
  Put({0, 0.3f, 80});
  EXPECT_TRUE(seesArrows());
  Put({0, 0.3f, 150});
  EXPECT_TRUE(QuestTargetArrowGuide::IsGuiding());

  // Back to a stage, where a hand points.
  const double earned = Road::Cups() + Scenes::FindFirst<ZTL_Return_Stage>()->RewardValue();
  // Phase 2 starts during this return and calls GrantCupsForAStage. The total equals the old cups
  // plus the reward only if nothing was missing.
  Finish();
  ASSERT_EQ(Phase(), 2);
  EXPECT_EQ(Road::Cups(), earned) << "the lesson only adds cups that are missing";
  game.Keep("tutorial_2");
  WalkToTheStages();
  ASSERT_TRUE(Quest_Focus_Pointer::IsFocusing());
  game.Keep("tutorial_2_hand");
  PressBack();
  ASSERT_FALSE(ZTL_Teleport_Popup::HasInstance());
  EXPECT_TRUE(QuestTargetArrowGuide::IsGuiding());
  Data_Currency::Cup().SetValue(0);  // spent on the way
  WalkToTheStages();
  // Keeps the level below PHASE4_LEVEL_REQUIRED, or the arrow of phase 4 would already show before
  // the level is raised further down.
  Data_Zoomtile::Level().SetValue(1);  // whatever all that running has earned
  EXPECT_EQ(Road::Cups(), 0) << "they could be spent elsewhere";
  game.Tap(&Scenes::FindFirst<ZTL_Teleport_Popup_Item>()->EntrophyButtonRect()->Owner(), 0.05);
  ASSERT_EQ(Phase(), 3) << "paying gives what is missing";
  EXPECT_EQ(Road::Cups(), 0);

  // A look at what is to come.
  ASSERT_TRUE(game.Until([] { return Quest_Focus_Msg::IsFocusing(); }, 4));
  EXPECT_FALSE(ZTL_Teleport_Popup::HasInstance());
  EXPECT_TRUE(Road::Runner()->IsDead());  // a locked character counts as dead
  game.Seconds(0.6);
  game.Keep("tutorial_3");
  const float field = Camera::Main()->FieldOfView();
  // Same height but narrower, from 16:9 to 4:3, so the camera needs a wider angle to keep the sign
  // in view.
  Window::SetSize(960, 720);
  game.Frames(3);
  EXPECT_GT(Camera::Main()->FieldOfView(), field + 5) << "the frame shrinks, so the sign must, too";
  Window::SetSize(1280, 720);
  EXPECT_TRUE(Parlex::UINotificationText::IsPlaceTaken()) << "by the button of the lesson";
  // This tap comes little more than 0.6 seconds after the message and must be ignored. The next
  // one, about 0.6 seconds later, closes it.
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.2);
  ASSERT_TRUE(Quest_Focus_Msg::IsFocusing()) << "nobody has read it yet";
  game.Seconds(0.4);
  InputScript::Tap(KeyCode::Space);
  ASSERT_TRUE(game.Until([] { return Phase() == 4; }, 3));
  EXPECT_TRUE(Road::Runner()->IsDead()) << "until the camera is back";
  game.Seconds(2.2);
  EXPECT_FALSE(Road::Runner()->IsDead());
  EXPECT_TRUE(HasControls());
  EXPECT_FALSE(Road::Runner()->IsKillable()) << "a moment of peace, as after a popup";
  EXPECT_NEAR(Road::RunnersPlace().z, 80, 3);
  game.Keep("tutorial_4");

  // To the finish again, at level 5 or more; 50 opens the second world, too.
  EXPECT_FALSE(QuestTargetArrowGuide::IsGuiding());
  // The change of the level calls OnProgress, which shows the arrow right away, so no frame has to
  // pass before the check.
  Data_Zoomtile::Level().SetValue(50);
  EXPECT_TRUE(QuestTargetArrowGuide::IsGuiding());
  Finish();
  EXPECT_EQ(Phase(), 5);

  game.Seconds(1);
  EXPECT_TRUE(Quest_Zoom::IsActive());
  game.Keep("tutorial_5");
  InputScript::TouchDown(1, {400, 300});
  InputScript::TouchDown(2, {900, 300});
  game.Frames(2);
  // The fingers start 500 apart and come 20 closer in each of ten steps, ending 300 apart. A
  // shrinking distance raises the zoom.
  for (int i = 1; i <= 10; ++i) {
    InputScript::TouchMove(1, {400 + i * 10, 300});
    InputScript::TouchMove(2, {900 - i * 10, 300});
    game.Frame();
  }
  InputScript::TouchUp(1);
  InputScript::TouchUp(2);
  game.Seconds(1);
  EXPECT_NEAR(CameraManager::CameraThirdPerson()->UserZoom(), 3, 0.01f);
  EXPECT_TRUE(Data_Zoomtile::IsTutorialCompleted().Value());
  EXPECT_FALSE(QuestTargetArrowGuide::IsGuiding()) << "the player is told to run, not to go back";
  game.Keep("tutorial_done");
  PressBack();  // no rating
  EXPECT_TRUE(HasControls());
}

TEST_F(CourseTutorialTest, WaitsInANewWorldUntilAStageWasReached) {
  ASSERT_TRUE(game.GoHome());
  // In World2 no stage is unlocked yet, so HasReachedAStage holds back both the arrow and the
  // cups.
  Data_Zoomtile::TutorialPhase().SetValue(2);
  LoadingScreen::Load("World2");
  ASSERT_TRUE(game.Reaches([&] { return game.IsIn("World2") && !LoadingScreen::IsBusy(); }));
  game.Seconds(1);
  EXPECT_FALSE(QuestTargetArrowGuide::IsGuiding());
  WalkToTheStages();
  EXPECT_FALSE(Quest_Focus_Pointer::IsFocusing());
  // The click is refused although there are plenty of cups, and none may be taken for it.
  Data_Currency::Cup().SetValue(1000);
  EXPECT_FALSE(Scenes::FindFirst<ZTL_Teleport_Popup_Item>()->TriggerEntrophyClick());
  EXPECT_EQ(Road::Message(), "Stage 2: Run");
  EXPECT_EQ(Road::Cups(), 1000);
  PressBack();

  // Setting the phase by hand skips to the zoom lesson, which the back key can end as well.
  Data_Zoomtile::TutorialPhase().SetValue(5);
  ASSERT_TRUE(game.Until([] { return Quest_Zoom::IsActive(); }, 2));
  PressBack();
  EXPECT_TRUE(Data_Zoomtile::IsTutorialCompleted().Value());
}

TEST_F(CourseTutorialTest, ALessonBeginsAgainIfTheGameWasClosedMeanwhile) {
  ASSERT_TRUE(game.GoHome());
  // Phase 2 shows its arrow only if a stage is unlocked, so the saved data needs one before the
  // restart.
  Data_Zoomtile::GetTeleport(1).SetValue(2);
  // Set once before the loop: phase 2 fills the cups up, and the later rounds go on with what is
  // left.
  Data_Currency::Cup().SetValue(0);  // all spent
  for (auto [phase, hasBegun] : {std::pair(2, &QuestTargetArrowGuide::IsGuiding),
                                 {3, &Quest_Focus_Msg::IsFocusing},
                                 {5, &Quest_Zoom::IsActive}}) {
    Data_Zoomtile::TutorialPhase().SetValue(phase);
    // The phase is saved first, so the lesson has to start from the saved number alone, without
    // the change that normally leads to it.
    game.Restart();
    ASSERT_TRUE(game.GoHome());
    ASSERT_TRUE(game.GoToCourse());
    EXPECT_TRUE(game.Until(hasBegun, 4)) << phase;
    EXPECT_GE(Road::Cups(), Factory_Zoomtile::GetTeleports(1)->front()->Price())
        << "the lesson needs them";
  }
}

TEST(PinchZoomTest, AThumbOnTheStickAndOneThatLooksAroundDontZoom) {
  Road game("scenes/World2.scene.json");
  game.Seconds(1);
  InputScript::TouchDown(1, {155, 155});  // the stick
  InputScript::TouchDown(2, {800, 400});
  // The distance between the fingers falls from about 690 to 391, which would zoom if the first
  // one didn't belong to the stick.
  for (int i = 1; i <= 30; ++i) {
    InputScript::TouchMove(1, {155, 155 + i * 2});
    InputScript::TouchMove(2, {800 - i * 10, 400});
    game.Frame();
  }
  EXPECT_EQ(CameraManager::CameraThirdPerson()->UserZoom(), 1);
}

TEST(PinchZoomTest, TheLessonCanBeDoneWithAMouseThatHasNoWheel) {
  Road game("scenes/World2.scene.json");
  game.Seconds(1);
  // Leaves the button pressed, so the caller decides when the drag ends.
  auto drag = [&](const Vec2& from, const Vec2& to) {
    InputScript::MoveMouse(from);
    InputScript::Press(MouseButton::Left);
    game.Seconds(1);
    InputScript::MoveMouse(to);
    game.Seconds(0.2);
  };
  drag({155, 155}, {155, 200});  // runs into the lesson
  Data_Zoomtile::TutorialPhase().SetValue(5);
  ASSERT_TRUE(game.Until([] { return Quest_Zoom::IsActive(); }, 2));
  game.Seconds(1);
  // This pointer was taken by the stick before the lesson began. It stays the stick's until it is
  // released, so moving it must not complete the lesson.
  InputScript::MoveMouse({300, 300});
  game.Seconds(0.2);
  EXPECT_TRUE(Quest_Zoom::IsActive());
  InputScript::Release(MouseButton::Left);
  game.Frames(2);

  const Ref<Parlex::Popup> popup = Road::OpenSettings();
  // The same drag as the one that ends the lesson below, but with a popup open it must not count.
  drag({400, 360}, {500, 360});
  InputScript::Release(MouseButton::Left);
  EXPECT_FALSE(Quest_Zoom::IsActive()) << "it waits, unseen";
  popup->Close();
  ASSERT_TRUE(game.Until([] { return Quest_Zoom::IsActive(); }, 1)) << "the drag was for the popup";
  EXPECT_FALSE(game.Find("Player/Controls/Root/Jump")->ActiveInHierarchy());

  // One pointer is mirrored at the middle of the window. In one 1280 wide, x 400 pairs with 880
  // and x 500 with 780, so the distance shrinks from 480 to 280 as in a pinch.
  drag({400, 360}, {500, 360});
  EXPECT_FALSE(Quest_Zoom::IsActive());
}

TEST(PinchZoomTest, WaitingForTheStickOrScrollingAListDoesntZoom) {
  Road game("scenes/World2.scene.json");
  game.Seconds(1);
  const auto zoom = [] { return CameraManager::CameraThirdPerson()->UserZoom(); };
  Ref<Parlex::Popup> popup = Road::OpenSettings();
  // Goes down while the popup hides the stick, so it isn't accepted for zooming and stays refused
  // until it is lifted.
  InputScript::TouchDown(1, {155, 155});
  InputScript::TurnWheel(-5);
  game.Seconds(0.5);
  EXPECT_EQ(zoom(), 1);
  popup->Close();
  game.Seconds(0.5);
  // This finger alone would be accepted, but both touches must be, so the pair doesn't zoom.
  InputScript::TouchDown(2, {800, 400});
  game.Frame();
  InputScript::TouchMove(2, {500, 400});
  game.Frames(2);
  EXPECT_EQ(zoom(), 1);
  InputScript::TouchUp(1);
  InputScript::TouchUp(2);
  game.Frames(2);
  // The same turn as before, now without popup or fingers. It shows that the wheel does zoom and
  // that the popup was what held it back.
  InputScript::TurnWheel(-5);
  game.Frames(2);
  EXPECT_GT(zoom(), 1);
}

}  // namespace
}  // namespace Game
