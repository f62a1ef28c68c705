/*
 * Plays the widgets in small scenes with scripted touches and simulated time. Each test builds its
 * own game from a JSON scene, lets a frame pass so that the components are set up, then acts and
 * compares what listeners heard or what the widget shows. Waiting times are chosen a little longer
 * than the tweens they wait for, or clearly within them where an interruption is tested.
 */
#include <gtest/gtest.h>

#include "base/core/data/data_master.h"
#include "base/ui/widgets/press_tweens.h"
#include "base/ui/widgets/slider_sensor.h"
#include "base/ui/widgets/ui_group.h"
#include "base/ui/widgets/ui_pointer.h"
#include "base/ui/widgets/ui_safe_area.h"
#include "engine/core/clock.h"
#include "engine/input/input_script.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

// A scene with one canvas, whose children are given.
std::string OnCanvas(const std::string& children) {
  // The children go into a JSON array, so callers pass one object or several with commas between
  // them.
  return R"({"objects": [{"name": "Events", "components": [{"type": "EventSystem"}]},
    {"name": "Canvas", "rect": {}, "components": [{"type": "Canvas"}], "children": [)" +
         children + "]}]}";
}

TEST(UITouchDetectorTest, FollowsOnlyOneFingerAtATime) {
  TestGame game({.files = {{"a.scene.json", OnCanvas(R"(
    {"name": "A", "rect": {"anchoredPosition": [-300, 0]},
     "components": [{"type": "Image"}, {"type": "UITouchDetector"}]},
    {"name": "B", "rect": {"anchoredPosition": [300, 0]},
     "components": [{"type": "Image"}, {"type": "UITouchDetector"}]})")}}});
  game.Frame();
  std::string heard;
  auto listen = [&](const char* name) {
    Ref<UITouchDetector> detector = game.Get<UITouchDetector>(std::string("Canvas/") + name);
    // The name is captured by value, as the listener outlives this call; the log is shared by
    // reference.
    auto note = [&heard, name](const char* what) {
      return [&heard, name, what](const PointerEvent&) { heard += std::string(name) + what + " "; };
    };
    detector->eventPointerDown.Add(nullptr, note("down"));
    detector->eventPointerUp.Add(nullptr, note("up"));
    detector->eventPointerClick.Add(nullptr, note("click"));
    detector->eventBeginDrag.Add(nullptr, note("drag"));
    detector->eventEndDrag.Add(nullptr, note("end"));
  };
  listen("A");
  listen("B");
  // The points lie on the two images: offsets of -300 and 300 from a centre at x 640 give 340 and
  // 940.
  Vec2 a(340, 360), b(940, 360);
  auto step = [&] {
    game.Frame();
    // Empties the log, so each step sees only the events of its own frame.
    return std::exchange(heard, "");
  };
  InputScript::TouchDown(0, a);
  EXPECT_EQ(step(), "Adown ");
  InputScript::TouchDown(1, b);
  // Finger 0 holds the shared id, so B ignores the press of finger 1.
  EXPECT_EQ(step(), "");
  InputScript::TouchUp(1);
  // The release is ignored as well, but clicks are not filtered by pointer.
  EXPECT_EQ(step(), "Bclick ");
  InputScript::TouchMove(0, a + Vec2(30, 0));
  EXPECT_EQ(step(), "Adrag ");
  InputScript::TouchUp(0);
  // The release comes first and frees the shared id; the end of the drag is still recognised by
  // the id that A kept.
  EXPECT_EQ(step(), "Aup Aend ");
  InputScript::TouchDown(2, b);
  // With the id free again, the other detector can take a new finger.
  EXPECT_EQ(step(), "Bdown ");
}

TEST(USliderSensorTest, ANotifyingAutoPlayRunsToItsEndUnlessThePlayerTakesOver) {
  TestGame game({.files = {{"a.scene.json", OnCanvas(R"({"name": "Bar", "rect": {},
    "components": [{"type": "Slider"}, {"type": "USliderSensor"}]})")}}});
  game.Frame();
  Ref<USliderSensor> sensor = game.Get<USliderSensor>("Canvas/Bar");
  int told = 0;
  sensor->Slider()->valueChanged.Add(nullptr, [&](float) { ++told; });
  sensor->PlayTo(1, 0.5f, USliderSensor::UpdateMode::Notify);
  game.Seconds(0.6);
  EXPECT_FLOAT_EQ(sensor->Value(), 1);
  // If the sensor took its own notifications for the player's, it would stop after the first one.
  EXPECT_GT(told, 5);
  EXPECT_FALSE(sensor->IsAuto());

  sensor->PlayTo(0, 0.5f, USliderSensor::UpdateMode::Silent);
  game.Seconds(0.1);
  // A change from outside stands for the player's hand, even though the running tween is a silent
  // one.
  sensor->Slider()->SetValue(0.7f);
  EXPECT_FALSE(sensor->IsAuto());
  game.Seconds(0.6);
  // The value would have moved on towards 0 if the tween were still running.
  EXPECT_FLOAT_EQ(sensor->Value(), 0.7f);
}

TEST(PressTweensTest, ShrinkWhileHeldAndRestOnDisable) {
  TestGame game({.files = {{"a.scene.json", OnCanvas(R"(
    {"name": "A", "rect": {"anchoredPosition": [-300, 0]},
     "components": [{"type": "Image"}, {"type": "UIPressTweenA"}]},
    {"name": "B", "rect": {"anchoredPosition": [300, 0]},
     "components": [{"type": "Image"}, {"type": "Button"}, {"type": "UIPressTweenB"}]})")}}});
  game.Frame();
  // Only tweens on unscaled time can move now, so this also checks that presses work in a paused
  // game.
  Clock::SetTimeScale(0);
  for (auto [name, x] : {std::pair{"Canvas/A", 340.0f}, std::pair{"Canvas/B", 940.0f}}) {
    Ref<SceneObject> object = game.Find(name);
    auto scale = [&] { return object->GetTransform().LocalScale().x; };
    InputScript::TouchDown(0, {x, 360});
    // Both widgets need 0.1 seconds by default.
    game.Seconds(0.2);
    EXPECT_FLOAT_EQ(scale(), 0.9f) << name;
    InputScript::TouchUp(0);
    game.Seconds(0.2);
    EXPECT_FLOAT_EQ(scale(), 1) << name;
    InputScript::TouchDown(0, {x, 360});
    game.Seconds(0.2);
    object->SetActive(false);
    // No frame has passed since the object was switched off, so the scale must be restored at once
    // and not by a tween.
    EXPECT_FLOAT_EQ(scale(), 1) << name;
    object->SetActive(true);
    InputScript::TouchUp(0);
    game.Seconds(0.2);
    EXPECT_FLOAT_EQ(scale(), 1) << name;

    // Here the release happens while the object is off and does not reach the widget. OnDisable
    // must have forgotten the press, or the mouse entering later would shrink the object again.
    InputScript::TouchDown(0, {x, 360});
    game.Frame();
    object->SetActive(false);
    InputScript::TouchUp(0);
    game.Frame();
    object->SetActive(true);
    InputScript::MoveMouse({x, 360});
    game.Seconds(0.2);
    EXPECT_FLOAT_EQ(scale(), 1) << name << ": the mouse only passes over it";
  }
}

TEST(UIGroupTest, AShowDuringTheFadeOutGoesOnFromThere) {
  TestGame game({.files = {{"a.scene.json", OnCanvas(R"({"name": "Panel", "rect": {},
    "components": [{"type": "CanvasGroup"}, {"type": "UIGroup"}]})")}}});
  game.Frame();
  Ref<UIGroup> panel = game.Get<UIGroup>("Canvas/Panel");
  Ref<CanvasGroup> group = panel->Get<CanvasGroup>();
  std::string heard;
  panel->OnShowComplete.Add(nullptr, [&] { heard += "shown "; });
  panel->OnHideComplete.Add(nullptr, [&] { heard += "hidden "; });
  panel->Hide();
  EXPECT_FALSE(group->TakesHits());
  game.Seconds(0.1);
  // The fade-out is linear and takes 0.2 seconds, so half of it leaves about 0.5; the tolerance
  // allows for whole frames.
  EXPECT_NEAR(group->Alpha(), 0.5f, 0.1f);
  panel->Show();
  EXPECT_TRUE(group->TakesHits() && group->IsInteractable());
  // From about 0.5 the fade-in needs about 0.15 seconds. A full one of 0.3 would not be done yet.
  game.Seconds(0.2);
  EXPECT_FLOAT_EQ(group->Alpha(), 1);
  // The interrupted fade-out must not report its end.
  EXPECT_EQ(heard, "shown ");
  panel->Hide();
  game.Seconds(0.3);
  EXPECT_FALSE(panel->Owner().ActiveSelf());
  // The panel is already inactive, so this call returns early and adds nothing to the log.
  panel->Hide();
  EXPECT_EQ(heard, "shown hidden ");
}

TEST(UIHiddenTest, FollowsTheSwitchAndStillTakesTouches) {
  TestGame game(
      {.files = {
           {"a.scene.json",
            OnCanvas(R"({"name": "Panel", "rect": {}, "components": [{"type": "UIHidden"}]})")}}});
  game.Frame();
  Ref<CanvasGroup> group = game.Get<CanvasGroup>("Canvas/Panel");
  Data::DataMaster::UIHidden().SetValue(true);
  // No frame is needed: the listener sets the alpha while the switch is being changed.
  EXPECT_EQ(group->Alpha(), 0);
  EXPECT_TRUE(group->TakesHits());
  Data::DataMaster::UIHidden().SetValue(false);
  EXPECT_EQ(group->Alpha(), 1);
}

TEST(UISafeAreaTest, AnchorsEncloseTheSafeArea) {
  DeviceFacts phone;
  phone.screenWidth = 1080, phone.screenHeight = 2400;
  // The area leaves 120 pixels free at both ends of the height: 120 / 2400 is 0.05 and 2280 / 2400
  // is 0.95.
  phone.safeArea = {0, 120, 1080, 2160};
  phone.orientation = 1;
  TestGame game({.files = {{"a.scene.json", OnCanvas(R"(
                    {"name": "Both", "rect": {}, "components": [{"type": "UISafeArea"}]},
                    {"name": "Wide", "rect": {}, "components": [{"type": "UISafeArea", "_conformY": false}]})")}},
                 .device = phone});
  game.Frame();
  RectTransform& both = *game.Find("Canvas/Both")->GetRect();
  EXPECT_TRUE(NearlyEqual(both.AnchorMin(), Vec2(0, 0.05f)));
  EXPECT_TRUE(NearlyEqual(both.AnchorMax(), Vec2(1, 0.95f)));
  RectTransform& wide = *game.Find("Canvas/Wide")->GetRect();
  // The vertical range is replaced by the whole screen, and the area already spans the full width.
  EXPECT_EQ(wide.AnchorMin(), Vec2(0, 0));
  EXPECT_EQ(wide.AnchorMax(), Vec2(1, 1));
}

}  // namespace
}  // namespace Parlex
