/*
 * Plays tutorial focuses in the running game: pointer and message overlays, the button pinned to a
 * place in the world, and the zoom hint. The fixture starts every test in the home scene and
 * counts completions, so a test can tell an end that calls back from a silent one. Input is
 * scripted as clicks and keys at window positions, and time advances through the road's frames and
 * seconds. The waits matter, since a frame needs 0.3 s to close before taps count.
 */
#include <array>

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "engine/render/window.h"
#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "game/character/camera/camera_manager.h"
#include "game/presentation/ui/quest_focus_msg.h"
#include "game/presentation/ui/quest_focus_pointer.h"
#include "game/presentation/ui/ui_button_focus.h"
#include "game/shell/ads/ads_helper.h"
#include "game/speed_course/tutorial/quest_zoom.h"
#include "game/testing/road.h"

namespace Game {
namespace {

using Parlex::PopupManager;

Vec2 MiddleOf(const RectTransform& rect) {
  std::array<Vec3, 4> corners = rect.WorldCorners();
  return Vec2(corners[0] + corners[2]) * 0.5f;
}

class FocusTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(road.GoHome()); }

  Ref<RectTransform> SettingsButton() { return road.Find("Interface/Menu/Settings")->GetRect(); }
  // Has no owner, so the call is made whatever has been destroyed meanwhile.
  BoundCall Count() {
    return {nullptr, [this] { ++completed; }};
  }
  void Tap(const Vec2& place) {
    InputScript::Click(place);
    road.Frames(2);
  }
  // The settings stand for any window with a button that a tutorial points at.
  Ref<RectTransform> ButtonInPopup() {
    Tap(MiddleOf(*SettingsButton()));
    road.Seconds(0.4);
    return PopupManager::Top()->GetTransform().Find("Board/Sound")->GetRect();
  }

  Road road;
  int completed = 0;
};

TEST_F(FocusTest, ATapOnTheClosedFrameEndsItOnce) {
  Ref<RectTransform> target = SettingsButton();
  Quest_Focus_Pointer::Focus(target, "Here are the settings", Count());
  road.Seconds(0.2);
  // At 0.2 s the frame is still closing, so neither this tap nor the one outside may end the
  // focus.
  Tap(MiddleOf(*target));
  Tap({640, 100});
  EXPECT_TRUE(Quest_Focus_Pointer::IsFocusing());
  road.Seconds(0.2);
  road.Keep("pointer_home");
  Tap(MiddleOf(*target));
  // A further tap must not complete it a second time.
  Tap({640, 100});
  EXPECT_FALSE(Quest_Focus_Pointer::IsFocusing());
  EXPECT_EQ(completed, 1);
  // The tap that ended the focus must not have opened the settings beneath it.
  EXPECT_EQ(PopupManager::Count(), 0);
}

TEST_F(FocusTest, WithoutDismissalTapsReachOnlyWhatIsFramed) {
  Ref<RectTransform> target = SettingsButton();
  Quest_Focus_Pointer::Focus({.uiTarget = target,
                              .dismissOnClickFocusBox = false,
                              .dismissOnClickOutside = false,
                              .onCompleted = Count()});
  road.Seconds(0.4);
  // Choosing a minigame means reaching something outside the frame, so nothing may start to load.
  road.Pick(Minigame_Type::Zoomtile);
  road.Frames(3);
  EXPECT_FALSE(LoadingScreen::IsBusy());
  Tap(MiddleOf(*target));
  // The framed button did get its tap and opened the popup, and the focus went on regardless.
  EXPECT_EQ(PopupManager::Count(), 1);
  EXPECT_TRUE(Quest_Focus_Pointer::IsFocusing());
  Quest_Focus_Pointer::StopFocus(false);
  road.Frames(2);
  EXPECT_FALSE(Quest_Focus_Pointer::IsFocusing());
  EXPECT_EQ(completed, 0);
}

TEST_F(FocusTest, EscapeClosesWindowAndFrameAndTheNextFocusIsSeen) {
  Ref<RectTransform> target = ButtonInPopup(), next = SettingsButton();
  // Starts a new focus from within the completion of the old one. This works because Stop gives up
  // its claim and cleans up before it raises the event.
  auto goOn = [this, next] {
    ++completed;
    Quest_Focus_Pointer::Focus(next, "And now this one", Count());
  };
  Quest_Focus_Pointer::Focus({.uiTarget = target,
                              .message = "Tap here to play without sound",
                              .handOffset = {0, -25},
                              .dismissOnClickFocusBox = false,
                              .dismissOnClickOutside = false,
                              .onCompleted = {nullptr, goOn}});
  road.Seconds(0.4);
  road.Keep("pointer_popup");
  // Closing the popup takes the target away, which completes the first focus and so starts the
  // second.
  InputScript::Tap(KeyCode::Escape);
  road.Seconds(0.4);
  EXPECT_EQ(PopupManager::Count(), 0);
  EXPECT_EQ(completed, 1);
  EXPECT_TRUE(Quest_Focus_Pointer::IsFocusing());
  road.Seconds(0.3);
  Tap(MiddleOf(*next));
  EXPECT_EQ(completed, 2);

  Quest_Focus_Msg::Focus(next, "One more", Count());
  road.Seconds(0.4);
  // With no popup open, the key ends the message itself and counts as a completion.
  InputScript::Tap(KeyCode::Escape);
  road.Frames(2);
  EXPECT_FALSE(Quest_Focus_Msg::IsFocusing());
  EXPECT_EQ(completed, 3);
}

TEST_F(FocusTest, AClosingPopupCanStopItWithoutTheCallback) {
  Ref<RectTransform> target = ButtonInPopup();
  // The popup is closing, so its button is about to vanish. The silent stop must come before the
  // overlay notices the lost target and completes.
  PopupManager::Top()->Ending().Add(nullptr, [] { Quest_Focus_Pointer::StopFocus(false); });
  Quest_Focus_Pointer::Focus(target, "", Count());
  road.Seconds(0.4);
  InputScript::Tap(KeyCode::Escape);
  road.Seconds(0.4);
  EXPECT_EQ(completed, 0);
  EXPECT_FALSE(Quest_Focus_Pointer::IsFocusing());
}

TEST_F(FocusTest, TheFrameKeepsToCentreOffsetAndSizeOfAMovingTarget) {
  Ref<RectTransform> target = SettingsButton();
  Quest_Focus_Pointer::Focus(
      {.uiTarget = target, .offsetPosition = {12, -6}, .extendSize = {20, 10}});
  // Canvas units are turned into window pixels: the offset of (12, -6) becomes (8, -4).
  float pixels = 1280.0f / 1920;
  for (int i = 0; i < 3; ++i) {
    target->SetAnchoredPosition(target->AnchoredPosition() - Vec2(50, 30));
    target->SetSize(target->Size() + Vec2(10));
    // One frame is enough for the overlay to catch up, as it follows right before the canvases are
    // drawn.
    road.Frames(1);
    const RectTransform& frame = *Quest_Focus_Pointer::Instance()->GetRect();
    Vec2 off = MiddleOf(frame) - MiddleOf(*target) - Vec2(12, -6) * pixels;
    EXPECT_LT(glm::length(off), 0.01f);
    // The size already fits although the frame is still closing, because a separate part of the
    // overlay does the closing.
    EXPECT_LT(glm::length(frame.Size() - target->Size() - Vec2(20, 10)), 0.01f);
  }
}

TEST_F(FocusTest, ACallbackEndsWithItsObject) {
  struct Tutorial : Component {
    int* calls = nullptr;
    void OnShown() { ++*calls; }
  };
  Ref<Tutorial> tutorial = SceneObject::Create("Tutorial")->Add<Tutorial>();
  tutorial->calls = &completed;
  Quest_Focus_Msg::FocusScreen({300, 200, 0}, {200, 100}, "", {&*tutorial, &Tutorial::OnShown});
  DestroyNow(Ref<SceneObject>(&tutorial->Owner()));
  // The event is raised, but the object behind the callback is dead, so nothing is counted.
  Quest_Focus_Msg::StopFocus(true);
  EXPECT_EQ(completed, 0);
}

TEST_F(FocusTest, AFocusDestroyedWhileItShowsCountsAsCompleted) {
  // Destroyed while it shows, the overlay completes and the count becomes 1. In the second round
  // it is switched off first, which forgets the focus, so the count stays at 1.
  for (bool isSwitchedOff : {false, true}) {
    Quest_Focus_Pointer::Focus(SettingsButton(), "", Count());
    Ref<SceneObject> overlay = &Quest_Focus_Pointer::Instance()->Owner();
    if (isSwitchedOff) overlay->SetActive(false);
    DestroyNow(overlay);
    EXPECT_EQ(completed, 1);
  }
  Quest_Focus_Pointer::Focus(SettingsButton(), "", Count());
  // A restart with a focus showing must not count as a completion either.
  road.Restart();
  EXPECT_EQ(completed, 1);
}

TEST_F(FocusTest, EndsWithItsSceneAndFollowsPlacesOnTheCourse) {
  // Two kinds of overlay can show at the same time, as each kind has its own instance.
  Quest_Focus_Pointer::FocusScreen({0, 0, 0}, {300, 200}, "", Count());
  Quest_Focus_Msg::FocusScreen({300, 200, 0}, {300, 200}, "", Count());
  road.Frames(2);
  EXPECT_LT(glm::distance(MiddleOf(*Quest_Focus_Msg::Instance()->GetRect()), Vec2(300, 200)), 0.1f);
  // Both belong to the home scene and end silently when it is unloaded.
  LoadingScreen::Load("World1");
  ASSERT_TRUE(road.Reaches([&] { return road.IsIn("World1") && !LoadingScreen::IsBusy(); }));
  EXPECT_FALSE(Quest_Focus_Pointer::IsFocusing());
  EXPECT_FALSE(Quest_Focus_Msg::IsFocusing());
  EXPECT_EQ(completed, 0);
  road.Seconds(1);

  // A button over a place in the world stays there while the camera moves.
  Ref<UI_Button_Focus> pinned = road.Get<UI_Button_Focus>("Cup button");
  Ref<SceneObject> place = SceneObject::Create("Place");
  place->GetTransform().SetPosition({1.5f, 0.3f, 12});
  pinned->SetFocus(&place->GetTransform());
  // The button belongs 1.75 above the place, so at a height of 0.3 + 1.75 = 2.05, which the loop
  // checks.
  pinned->SetOffset({0, 1.75f, 0});
  Vec3 sign{-2, 1, 14};
  Quest_Focus_Msg::FocusWorld(sign, {625, 225}, "Run over the keys: every one makes you faster!",
                              Count());
  auto error = [](const RectTransform& rect, const Vec3& point) {
    return glm::distance(MiddleOf(rect), Vec2(Camera::Main()->WorldToScreen(point)));
  };
  // The runner moves and takes the camera along, so the screen positions change while both world
  // points stay put.
  InputScript::Press(KeyCode::W);
  for (int i = 0; i < 30; ++i) {
    road.Frame();
    ASSERT_LT(error(*pinned->ButtonRectTrans(), {1.5f, 2.05f, 12}), 0.05f);
    ASSERT_LT(error(*Quest_Focus_Msg::Instance()->GetRect(), sign), 0.05f);
  }
  InputScript::Release(KeyCode::W);
  road.Keep("message_course");

  // Behind the camera.
  Road::Runner()->Teleport({0, 0.3f, 60}, {1, 0, 0, 0});
  road.Seconds(2);
  // The sign is now behind the camera and cannot be placed, which ends the message with its
  // callback. The pinned button is merely hidden and comes back once its place is in view again.
  EXPECT_FALSE(Quest_Focus_Msg::IsFocusing());
  EXPECT_EQ(completed, 1);
  EXPECT_FALSE(pinned->ButtonRectTrans()->Owner().ActiveInHierarchy());
  place->GetTransform().SetPosition({1.5f, 0.3f, 66});
  road.Frames(1);
  EXPECT_TRUE(pinned->ButtonRectTrans()->Owner().ActiveInHierarchy());
  road.Keep("pinned_button");
  // Without a main camera there is no screen position, so the button has to hide as well.
  Camera::Main()->SetMain(false);
  road.Frames(1);
  EXPECT_FALSE(pinned->ButtonRectTrans()->Owner().ActiveInHierarchy());
}

TEST_F(FocusTest, AButtonOverAPlaceLeavesFixedOnesFree) {
  LoadingScreen::Load("World1");
  ASSERT_TRUE(road.Reaches([&] { return road.IsIn("World1") && !LoadingScreen::IsBusy(); }));
  Welkor::AdUnit::SetHasAds(true);
  road.SetDate(Clock::UtcMilliseconds() + 3600000);
  AdsHelper::ShowBanner();
  ASSERT_TRUE(road.Until([&] { return road.Find("Test board") != nullptr; }));

  // A button is free when the frontmost hit at its middle belongs to it, so that a tap there would
  // reach it.
  auto isFree = [](const Ref<SceneObject>& button) {
    auto hits = EventSystem::HitsAt(MiddleOf(*button->GetRect()));
    return !hits.empty() && hits.front()->GetTransform().IsBelow(button->GetTransform());
  };
  std::vector<Ref<SceneObject>> fixed{road.Find("Test board/Board")};
  // Keeps the buttons that can be reached before the pinned one gets its place. Those already
  // covered could not tell anything later.
  for (const Ref<Button>& button : Scenes::FindAll<Button>())
    if (isFree(&button->Owner())) fixed.push_back(&button->Owner());
  // Makes sure that the loops below really have buttons to check.
  EXPECT_GT(fixed.size(), 7u);

  Ref<UI_Button_Focus> pinned = road.Get<UI_Button_Focus>("Cup button");
  // The pinned button joins the list, since it must stay reachable too.
  fixed.push_back(&pinned->Button()->Owner());
  Ref<SceneObject> place = SceneObject::Create("Place");
  pinned->SetFocus(&place->GetTransform());
  // A wide and a tall window, because the fixed buttons sit differently in each.
  for (Vec2 size : {Vec2(1280, 720), Vec2(540, 960)}) {
    Window::SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
    road.Frame();
    for (int i = 0; i < 25; ++i) {
      // A grid of 5 by 5 points from edge to edge, at depth 10. In the wide window i = 7 gives
      // column 2 and row 1, so (640, 180).
      const Vec3 point(Vec2(i % 5, i / 5) / 4.0f * size, 10);
      place->GetTransform().SetPosition(Camera::Main()->ScreenToWorld(point));
      road.Frame();
      for (const Ref<SceneObject>& button : fixed)
        EXPECT_TRUE(isFree(button)) << button->Name() << ", place at " << point.x << " " << point.y;
    }
  }
}

TEST_F(FocusTest, TheZoomHintWaitsForAZoom) {
  LoadingScreen::Load("World1");
  ASSERT_TRUE(road.Reaches([&] { return road.IsIn("World1") && !LoadingScreen::IsBusy(); }));
  Ref<CameraThirdPerson> camera = CameraManager::CameraThirdPerson();
  // With a zoom of 1.2 the hint is still there after 0.4 s and has completed by 0.6 s.
  camera->SetUserZoom(1.2f);
  Quest_Zoom::Show(Count());
  road.Seconds(0.4);
  EXPECT_TRUE(Quest_Zoom::IsActive());
  road.Seconds(0.2);
  EXPECT_FALSE(Quest_Zoom::IsActive());
  EXPECT_EQ(completed, 1);

  // A zoom of 1.1 is not enough: the hint is still there after 2.7 s, and Hide ends it without the
  // callback.
  camera->SetUserZoom(1.1f);
  Quest_Zoom::Show(Count());
  road.Seconds(0.7);
  road.Keep("zoom");
  road.Seconds(2);
  EXPECT_TRUE(Quest_Zoom::IsActive());
  Quest_Zoom::Hide();
  EXPECT_EQ(completed, 1);
}

}  // namespace
}  // namespace Game
