/*
 * Drives the UI with scripted touches and mouse moves, and checks which component hears what, and
 * in which order. InputScript queues the input, the stage's frames deliver it, and listeners or
 * counters record the outcome. So a check has to come after the frame that handles its input, and
 * the split of input over frames is often the very thing under test. The later tests apply the
 * same method to the slider and the joystick.
 */
#include <gtest/gtest.h>

#include "engine/core/json_fields.h"
#include "engine/input/input_script.h"
#include "engine/render/camera.h"
#include "engine/scene/frame_loop.h"
#include "engine/testing/stage.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/joystick.h"
#include "engine/ui/rect_mask.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"

namespace {

// Writes down every event it gets.
class Listener : public Component,
                 public IPointerEnter,
                 public IPointerExit,
                 public IPointerDown,
                 public IPointerUp,
                 public IPointerClick {
 public:
  // One word and a space for each event, so that a single comparison checks the kinds, the number
  // and the order.
  std::string heard;
  void OnPointerEnter(const PointerEvent&) override { heard += "enter "; }
  void OnPointerExit(const PointerEvent&) override { heard += "exit "; }
  void OnPointerDown(const PointerEvent&) override { heard += "down "; }
  void OnPointerUp(const PointerEvent&) override { heard += "up "; }
  void OnPointerClick(const PointerEvent&) override { heard += "click "; }
};

class DragListener : public Listener, public IPointerDrag {
 public:
  bool atOnce = false;
  // The sum of all deltas, which shows whether movement got lost between events.
  Vec2 way{0, 0};
  int drags = 0;
  void OnBeginDrag(const PointerEvent&) override { heard += "begin "; }
  void OnDrag(const PointerEvent& event) override {
    ++drags;
    way += event.delta;
  }
  void OnEndDrag(const PointerEvent&) override { heard += "end "; }
  bool DragsAtOnce() const override { return atOnce; }
};

// Counts the clicks that act causes. The frames afterwards deliver input that act has only queued,
// such as a last TouchUp. The handler refers to a local counter, so it has to be removed before
// the function returns.
int Clicks(Stage& stage, const Ref<Button>& button, const std::function<void()>& act) {
  int clicks = 0;
  uint64_t ticket = button->clicked.Add(nullptr, [&] { ++clicks; });
  act();
  stage.game.Frames(3);
  button->clicked.Remove(ticket);
  return clicks;
}

TEST(PointerEvents, ATouchRaisesAllItsEventsInOrder) {
  Stage stage;
  Ref<Image> image = stage.MakeImage("Pad", {100, 100, 200, 200});
  Ref<DragListener> pad = image->Owner().Add<DragListener>();
  InputScript::TouchDown(0, {150, 150});
  stage.game.Frame();
  InputScript::TouchUp(0);
  stage.game.Frames(2);
  // A lifted finger is nowhere any more, so the exit follows the click.
  EXPECT_EQ(pad->heard, "enter down up click exit ");

  pad->heard.clear();
  InputScript::TouchDown(3, {150, 150});
  stage.game.Frame();
  // 50 pixels are well past the drag threshold, so this press ends without a click, and its up
  // comes before the end of the drag.
  InputScript::TouchMove(3, {200, 150});
  stage.game.Frame();
  InputScript::TouchUp(3);
  stage.game.Frames(2);
  EXPECT_EQ(pad->heard, "enter down begin up end exit ");

  pad->heard.clear();
  InputScript::TouchDown(3, {150, 150});
  stage.game.Frame();
  // Both changes fall into one frame, and neither may get lost: the first press still becomes a
  // click, and the second begins without leaving the pad in between.
  InputScript::TouchUp(3);  // twice within a frame
  InputScript::TouchDown(3, {150, 150});
  stage.game.Frame();
  InputScript::TouchCancel(3);  // the system takes the screen away
  stage.game.Frames(2);
  // A cancelled touch releases the press but is no click.
  EXPECT_EQ(pad->heard, "enter down up click down up exit ");
}

TEST(PointerEvents, TenPixelsAreAClickAndElevenScrollTheList) {
  for (auto [way, clicks] : {std::pair(10.0f, 1), std::pair(11.0f, 0)}) {
    Stage stage;
    Ref<SceneObject> list = stage.MakeRect("List", {100, 100, 300, 200});
    Ref<SceneObject> content =
        stage.MakeRect("Content", {0, -200, 300, 400}, &list->GetTransform());
    list->Add<ScrollView>([&](ScrollView& made) { made.SetContent(content->GetRect()); });
    list->Add<RectMask>();
    Ref<Button> button = stage.MakeButton("Buy", {0, 200, 300, 200}, &content->GetTransform());
    Ref<Button> hidden = stage.MakeButton("Next", {0, 0, 300, 200}, &content->GetTransform());
    // Hits the rectangle of "Next" where the mask hides it, so a click would mean that masks clip
    // the picture but not the hits.
    auto tapBelowTheList = [] { InputScript::Click({200, 50}); };
    EXPECT_EQ(Clicks(stage, hidden, tapBelowTheList), 0) << "it isn't scrolled into view yet";
    Ref<Listener> listener = button->Owner().Add<Listener>();
    float before = content->GetRect()->AnchoredPosition().y;
    EXPECT_EQ(Clicks(stage, button,
                     [&, way = way] {
                       InputScript::TouchDown(0, {200, 150});
                       stage.game.Frame();
                       InputScript::TouchMove(0, {200, 150 + way});
                       stage.game.Frame();
                       // The list takes over while the finger is still down, and the button gets
                       // its up at that moment. At exactly 10 pixels the press is still the
                       // button's.
                       EXPECT_EQ(listener->heard, way > 10 ? "enter down up " : "enter down ");
                       InputScript::TouchUp(0);
                     }),
              clicks)
        << way;
    // Click and scroll exclude each other: the content moves just in the case without a click.
    EXPECT_EQ(content->GetRect()->AnchoredPosition().y > before, clicks == 0) << way;
  }
}

TEST(PointerEvents, AButtonThatShrinksUnderThePointerIsStillClicked) {
  Stage stage;
  Ref<Button> button = stage.MakeButton("Buy", {100, 100, 200, 100});
  Ref<Listener> listener = button->Owner().Add<Listener>();
  auto press = [&] {
    listener->heard.clear();
    button->GetTransform().SetLocalScale(Vec3(1));
    // The button ends at 300, so this is 2 pixels inside. Shrunk to 0.9 it ends further in, and
    // the mouse at 303 is outside either size, yet only 5 pixels from the press and so no drag.
    InputScript::MoveMouse({298, 198});
    InputScript::Press(MouseButton::Left);
    stage.game.Frame();
    button->GetTransform().SetLocalScale(Vec3(0.9f));
    InputScript::MoveMouse({303, 198});
    stage.game.Frame();
  };
  press();
  InputScript::Release(MouseButton::Left);
  stage.game.Frame();
  // There is no exit either: the pressed button keeps the pointer in spite of the gap.
  EXPECT_EQ(listener->heard, "enter down up click ");

  press();
  stage.MakeImage("Popup", {0, 0, 1280, 720});
  stage.game.Frame();
  InputScript::Release(MouseButton::Left);
  stage.game.Frame();
  // No enter, since the pointer never left after the first press. The popup then takes the pointer
  // away, so the release is an up without a click.
  EXPECT_EQ(listener->heard, "down exit up ") << "covered by something new";
}

TEST(PointerEvents, TheSecondOfTwoTapsCannotFallThroughThePopup) {
  Stage stage;
  Ref<Button> buy = stage.MakeButton("Buy", {100, 100, 200, 100});
  int bought = 0;
  // The popup opens inside the first click, while the second release of the same frame is still to
  // be handled. That one must find the button covered.
  buy->clicked.Add(nullptr, [&] {
    ++bought;
    stage.MakeImage("Popup", {0, 0, 1280, 720});
  });
  InputScript::TouchDown(0, {150, 150});
  InputScript::TouchDown(1, {250, 150});
  stage.game.Frame();
  InputScript::TouchUp(0);
  InputScript::TouchUp(1);
  stage.game.Frames(3);
  EXPECT_EQ(bought, 1);
}

TEST(PointerEvents, TheTopmostGraphicTakesTheHit) {
  Stage stage;
  Ref<Button> below = stage.MakeButton("Below", {100, 100, 200, 100});
  Ref<Image> cover = stage.MakeImage("Cover", {100, 100, 200, 100});
  Ref<CanvasGroup> group = cover->Owner().Add<CanvasGroup>();
  // Sits on the lower button and stays without effect until the case that switches it off.
  Ref<CanvasGroup> ownGroup = below->Owner().Add<CanvasGroup>();
  auto click = [] { InputScript::Click({150, 150}); };
  struct Case {
    const char* what;
    std::function<void()> change;
    int clicks;
  };
  // The cases build on each other: each change applies to the state the one before has left, so
  // their order matters.
  const Case cases[] = {
      {"covered", [] {}, 0},
      {"an invisible cover still takes it", [&] { group->SetAlpha(0); }, 0},
      {"a group that takes no hits", [&] { group->SetTakesHits(false); }, 1},
      {"a graphic that takes no hits",
       [&] {
         // Undoes the case before, so that the cover's own switch is all that lets the click
         // through.
         group->SetTakesHits(true);
         cover->SetTakesHits(false);
       },
       1},
      {"behind an ad", [&] { FrameLoop::Suspend(SceneObject::Create("Ad")); }, 0},
      {"after the ad", [] { FrameLoop::Resume(); }, 1},
      {"below a message that takes no taps",
       [&] {
         // The image fills the screen on a canvas sorted above the others, so it would take the
         // click if its canvas took the pointer.
         Ref<SceneObject> message = SceneObject::CreateRect("Message");
         message->Add<Canvas>([](Canvas& made) {
           JsonFields::ReadText(R"({"sortingOrder": 1, "takesPointer": false})",
                                JsonFields::Describing(made), JsonFields::Unknown::Report);
         });
         stage.MakeImage("Back", {0, 0, 1280, 720}, &message->GetTransform());
       },
       1},
      {"in a group that is switched off", [&] { ownGroup->SetInteractable(false); }, 0},
      {"a button that is switched off",
       [&] {
         // Switches the group on again, so that the button's own switch is tested alone.
         ownGroup->SetInteractable(true);
         below->SetInteractable(false);
       },
       0},
  };
  for (const Case& test : cases) {
    test.change();
    EXPECT_EQ(Clicks(stage, below, click), test.clicks) << test.what;
  }
}

TEST(PointerEvents, APressedElementThatGoesAwayGetsNothingMore) {
  Stage stage;
  Ref<Button> behind = stage.MakeButton("Behind", {100, 100, 200, 100});
  Ref<Button> front = stage.MakeButton("Front", {100, 100, 200, 100});
  EXPECT_EQ(Clicks(stage, behind,
                   [&] {
                     InputScript::TouchDown(0, {150, 150});
                     stage.game.Frame();
                     Destroy(Ref<SceneObject>(&front->Owner()));
                     // A frame between the destruction and the release, in which the button behind
                     // becomes the topmost. It was never pressed, so the release gives it no
                     // click.
                     stage.game.Frame();
                     InputScript::TouchUp(0);
                   }),
            0);
}

TEST(PointerEvents, DisablingTheEventSystemReleasesAllPresses) {
  Stage stage;
  Ref<Button> button = stage.MakeButton("Buy", {600, 100, 200, 100});
  Ref<Joystick> stick = stage.MakeImage("Stick", {100, 100, 200, 200})->Owner().Add<Joystick>();
  EXPECT_EQ(Clicks(stage, button,
                   [&] {
                     // 50 pixels right of the stick's centre, which makes it point to the right.
                     InputScript::TouchDown(0, {250, 200});
                     InputScript::TouchDown(1, {650, 150});
                     stage.game.Frame();
                     EXPECT_GT(stick->Horizontal(), 0);
                     Ref<EventSystem> events = EventSystem::Current();
                     events->SetEnabled(false);
                     stage.game.Frame();
                     // The stick is let go although its finger is still down.
                     EXPECT_EQ(stick->Direction(), Vec2(0));
                     // Fingers that are still down are no new presses.
                     events->SetEnabled(true);
                     stage.game.Frame();
                     EXPECT_FALSE(stick->IsDragged());
                     // The press of this finger was dropped while the system was off, so lifting
                     // it is no click.
                     InputScript::TouchUp(1);
                   }),
            0);
}

TEST(PointerEvents, TheNearestOfSeveralBoardsInTheWorldTakesTheHit) {
  Stage stage;
  SceneObject::Create("Camera")->Add<Camera>([](Camera& camera) { camera.SetMain(true); });
  // The nearer board is made first. Among graphics of one canvas the later one would be on top, so
  // the expected result can come only from the distance.
  Ref<Image> images[2];
  for (int i = 0; i < 2; ++i) {
    Ref<SceneObject> board = SceneObject::CreateRect("Board");
    // Without a size of its own the board is a point, and the picture reaches 1 unit to each side
    // of it.
    board->GetRect()->SetSizeDelta({0, 0});
    board->GetTransform().SetPosition({0, 0, i == 0 ? 5.0f : 8.0f});
    board->Add<Canvas>([](Canvas& canvas) { canvas.SetMode(CanvasMode::World); });
    images[i] = stage.MakeImage("Picture", {-1, -1, 2, 2}, &board->GetTransform());
  }
  std::vector<Ref<Graphic>> hits = EventSystem::HitsAt({640, 360});
  ASSERT_EQ(hits.size(), 2u);
  EXPECT_EQ(hits.front(), images[0]);
}

TEST(PointerEvents, ADragReportsTheWholeMovementOfTheMouse) {
  // One move a frame, then a hundred: the mouse may report far more often than the game draws.
  for (int eventsAFrame : {1, 100}) {
    Stage stage;
    Ref<DragListener> pad = stage.MakeImage("Look", {0, 0, 1000, 700})
                                ->Owner()
                                .Add<DragListener>([](DragListener& made) { made.atOnce = true; });
    InputScript::MoveMouse({100, 100});
    InputScript::Press(MouseButton::Left);
    stage.game.Frame();
    // 10 or 1000 moves, which make ten frames and 96 pixels either way.
    int count = eventsAFrame * 10;
    for (int i = 1; i <= count; ++i) {
      InputScript::MoveMouse(
          {100 + 96.0f * static_cast<float>(i) / static_cast<float>(count), 100});
      if (i % eventsAFrame == 0) stage.game.Frame();
    }
    EXPECT_NEAR(pad->way.x, 96, 1e-3f) << eventsAFrame;
    // However many moves a frame brings, they arrive as one drag event with their sum.
    EXPECT_EQ(pad->drags, 10) << eventsAFrame;
    InputScript::Release(MouseButton::Left);
    stage.game.Frame();
  }
}

TEST(PointerEvents, KnowWhetherAPointerIsOnTheUi) {
  Stage stage;
  Ref<Button> button = stage.MakeButton("Buy", {100, 100, 200, 100});
  // Hides the button within its own click, so that nothing is under the pointer by the time the
  // game asks.
  button->clicked.Add(nullptr, [&] { button->Owner().SetActive(false); });
  InputScript::Click({150, 150});
  stage.game.Frame();
  // The button has closed itself, but the tap was its own.
  EXPECT_TRUE(EventSystem::IsPointerOver());
  for (const Touch& touch : Input::Touches()) EXPECT_TRUE(EventSystem::IsPointerOver(touch.finger));
  stage.game.Frame();
  // The claim lasts for the frame of the tap and no longer.
  EXPECT_FALSE(EventSystem::IsPointerOver());
  EXPECT_TRUE(EventSystem::HitsAt({150, 150}).empty());
}

TEST(Widgets, SliderFollowsTheFingerAndRaisesOnlyRealChanges) {
  Stage stage;
  Ref<Slider> slider = stage.MakeImage("Slider", {100, 100, 200, 20})->Owner().Add<Slider>();
  int raised = 0;
  slider->valueChanged.Add(nullptr, [&](float) { ++raised; });
  InputScript::TouchDown(0, {150, 110});
  stage.game.Frame();
  // 50 of 200 pixels along the slider.
  EXPECT_NEAR(slider->Value(), 0.25f, 1e-4f);
  InputScript::TouchMove(0, {500, 110});
  stage.game.Frame();
  // Far past the end at 300, so the value stops at 1.
  EXPECT_EQ(slider->Value(), 1);
  slider->SetValue(1);
  slider->SetValueSilently(0.5f);
  // Counts the press and the move. Setting the value it already has raises nothing, and neither
  // does the silent setter.
  EXPECT_EQ(raised, 2);
  slider->SetValue(0.5f);
  EXPECT_EQ(raised, 2);
  slider->SetInteractable(false);
  // The finger has been down since before the slider was switched off, but even so it may not move
  // it any more.
  InputScript::TouchMove(0, {120, 110});
  stage.game.Frame();
  EXPECT_EQ(slider->Value(), 0.5f);
}

TEST(Widgets, TheMouseTakesTheJoystickOnlyOnItsBase) {
  Stage stage;
  // Lies below the stick's graphic and gets the presses that the stick lets through.
  Ref<DragListener> look = stage.MakeImage("Look", {0, 0, 600, 600})->Owner().Add<DragListener>();
  Ref<Image> area = stage.MakeImage("Stick", {0, 0, 500, 500});
  Ref<SceneObject> base = stage.MakeRect("Base", {100, 100, 200, 200}, &area->GetTransform());
  Ref<Joystick> stick = area->Owner().Add<Joystick>();
  stick->SetParts(base->GetRect(), nullptr);
  auto drag = [&](Vec2 from) {
    look->drags = 0;
    InputScript::MoveMouse(from);
    InputScript::Press(MouseButton::Left);
    stage.game.Frame();
    InputScript::MoveMouse({200, 200});
    stage.game.Frame();
    // Read before the release, which ends the drag and would make it false in either case.
    const bool isTaken = stick->IsDragged();
    InputScript::Release(MouseButton::Left);
    stage.game.Frame();
    return isTaken;
  };
  // The base has its centre at (200, 200) and a radius of 100. This point is inside its square but
  // about 127 from the centre, so the press goes to what lies below.
  EXPECT_FALSE(drag({110, 110}));
  EXPECT_EQ(look->drags, 1);
  // 90 from the centre, so on the round base.
  EXPECT_TRUE(drag({110, 200}));
  EXPECT_EQ(look->drags, 0);
  // Far off the base but on the stick's graphic, which is enough for a finger.
  InputScript::TouchDown(0, {400, 400});
  stage.game.Frame();
  EXPECT_TRUE(stick->IsDragged());
}

TEST(Widgets, JoystickMovesInProportionAndRestsWhenSwitchedOff) {
  Stage stage;
  Ref<Joystick> stick = stage.MakeImage("Stick", {100, 100, 200, 200})->Owner().Add<Joystick>();
  // The exact centre, so the stick is held without being pushed.
  InputScript::TouchDown(0, {200, 200});
  stage.game.Frame();
  EXPECT_TRUE(stick->IsDragged());
  InputScript::TouchMove(0, {250, 200});
  stage.game.Frame();
  // 50 pixels on a radius of 100.
  EXPECT_NEAR(stick->Horizontal(), 0.5f, 1e-3f);
  InputScript::TouchDown(1, {110, 200});
  stage.game.Frame();
  InputScript::TouchUp(1);
  stage.game.Frames(2);
  EXPECT_NEAR(stick->Horizontal(), 0.5f, 1e-3f) << "a second finger changes nothing";
  // Four times the radius upwards, which is cut to a length of 1.
  InputScript::TouchMove(0, {200, 600});
  stage.game.Frame();
  EXPECT_NEAR(stick->Vertical(), 1, 1e-3f);
  stick->ResetStick();
  EXPECT_EQ(stick->Direction(), Vec2(0));
  // Without new input the stick works out its push again from where the finger was last seen.
  stage.game.Frame();
  EXPECT_NEAR(stick->Vertical(), 1, 1e-3f) << "the finger is still there";
  stick->SetEnabled(false);
  // No frame runs in between: switching the stick off has to bring it to rest at once.
  EXPECT_EQ(stick->Direction(), Vec2(0));
  EXPECT_FALSE(stick->IsDragged());
}

}  // namespace
