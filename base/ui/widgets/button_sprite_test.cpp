/*
 * Plays scripted mouse and finger input against three buttons and compares the events they raise,
 * in order, as text. Each listener appends the button's name and the event to one string, and each
 * step runs a frame and takes what was heard. A covers the 3D collider, B the 2D one, and Low lies
 * behind an interface panel.
 */
#include "base/ui/widgets/button_sprite.h"

#include <gtest/gtest.h>

#include "engine/input/input_script.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

// Two buttons in the world, left and right of the middle, and a panel that covers the lower half.
constexpr char kButtonScene[] = R"({"objects": [
  {"name": "Camera", "position": [0, 0, -10],
   "components": [{"type": "Camera", "isMain": true, "orthographic": true, "orthographicSize": 3.6}]},
  {"name": "Events", "components": [{"type": "EventSystem"}]},
  {"name": "A", "position": [-3, 1, 0], "components": [{"type": "BoxCollider"}, {"type": "UtilsButtonSprite"}]},
  {"name": "B", "position": [3, 1, 0], "components": [{"type": "BoxCollider2D"}, {"type": "UtilsButtonSprite"}]},
  {"name": "Low", "position": [0, -2, 0], "components": [{"type": "BoxCollider"}, {"type": "UtilsButtonSprite"}]},
  {"name": "Canvas", "rect": {}, "components": [{"type": "Canvas"}], "children": [
    {"name": "Panel", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 0.5], "sizeDelta": [0, 0]},
     "components": [{"type": "Image"}]}]}]})";
// An orthographic size of 3.6 shows 7.2 units, which at 100 pixels a unit is 720 pixels. With the
// middle at (640, 360), A at (-3, 1) lands on (340, 460).
constexpr Vec2 kA{340, 460}, kB{940, 460}, kLow{640, 160};

class ButtonSpriteTest : public testing::Test {
 protected:
  TestGame game{{.files = {{"a.scene.json", kButtonScene}}}};
  std::string heard;

  void SetUp() override {
    for (const char* name : {"A", "B", "Low"}) {
      Ref<UtilsButtonSprite> button = game.Get<UtilsButtonSprite>(name);
      auto note = [this, name](const char* what) {
        return [this, name, what] { heard += std::string(name) + what + " "; };
      };
      button->ClickFunc.Add(nullptr, note("click"));
      button->MouseDownOnceFunc.Add(nullptr, note("down"));
      button->MouseUpOnceFunc.Add(nullptr, note("up"));
      button->MouseRightUpFunc.Add(nullptr, note("right"));
    }
    game.Frames(2);
  }
  std::string Step() {
    game.Frame();
    // Hands over the text and empties it, so that a step reports its own frame only.
    return std::exchange(heard, "");
  }
};

TEST_F(ButtonSpriteTest, TheMouseClicksOnThePress) {
  InputScript::MoveMouse(kA);
  InputScript::Press(MouseButton::Left);
  EXPECT_EQ(Step(), "Aclick Adown ");
  InputScript::Release(MouseButton::Left);
  EXPECT_EQ(Step(), "Aup ");
  InputScript::Press(MouseButton::Right);
  Step();
  InputScript::Release(MouseButton::Right);
  // The right release reaches all three, even Low under its panel, since it is raised from each
  // button's update.
  EXPECT_EQ(Step(), "Aright Bright Lowright ");
}

TEST_F(ButtonSpriteTest, AFingerClicksOnItsReleaseOverTheSameButton) {
  // Runs both buttons, because the router finds them through different physics calls.
  for (auto [name, at] : {std::pair{"A", kA}, std::pair{"B", kB}}) {
    InputScript::TouchDown(0, at);
    EXPECT_EQ(Step(), std::string(name) + "down ");
    InputScript::TouchUp(0);
    EXPECT_EQ(Step(), std::string(name) + "up " + name + "click ");
  }
  InputScript::TouchDown(0, kA);
  Step();
  InputScript::TouchMove(0, kB);
  Step();
  InputScript::TouchUp(0);
  // The up event goes to A, where the finger landed, though it now lies over B; neither is
  // clicked.
  EXPECT_EQ(Step(), "Aup ");
}

TEST_F(ButtonSpriteTest, PressesThatBeginOnTheInterfaceNeverReachAButton) {
  InputScript::TouchDown(0, kLow);
  Step();
  InputScript::TouchMove(0, kA);
  Step();
  // Lifted over A, but the landing on the panel was never recorded.
  InputScript::TouchUp(0);
  EXPECT_EQ(Step(), "");

  InputScript::MoveMouse(kLow);
  InputScript::Press(MouseButton::Left);
  EXPECT_EQ(Step(), "");
  InputScript::Release(MouseButton::Left);
  Step();
}

TEST_F(ButtonSpriteTest, APressedButtonMayBeGoneWhenTheFingerLifts) {
  InputScript::TouchDown(0, kA);
  Step();
  // Destroyed at once, so the router still has the finger's entry but its reference is empty by
  // the time of the lift.
  DestroyNow(game.Find("A"));
  InputScript::TouchUp(0);
  EXPECT_EQ(Step(), "");
}

}  // namespace
}  // namespace Parlex
