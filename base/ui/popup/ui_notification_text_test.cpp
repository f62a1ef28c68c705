/*
 * Runs the toast in a small test game, with a template written as JSON, and steps time by hand.
 * The first test checks replacement, rise, scale and fade for several canvas sizes; the second
 * checks that a message moves up for other texts and stays there. The expected times follow from
 * the default durations of the class, so changing those means changing the frame counts here.
 */
#include "base/ui/popup/ui_notification_text.h"

#include <gtest/gtest.h>

#include "base/core/components/parlex_factory.h"
#include "engine/scene/template.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

// A reference width of 0 stands for a canvas that doesn't scale itself, so the toast has to.
std::string EmptyCanvas(int referenceWidth) {
  return R"({"objects": [{"name": "Canvas", "rect": {}, "components": [
    {"type": "Canvas", "referenceSize": [)" +
         std::to_string(referenceWidth) + ", 720]}]}]}";
}
constexpr char kToast[] =
    R"({"name": "Toast", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
  "components": [{"type": "CanvasGroup"}, {"type": "UINotificationText", "_txtMain": "./Moved"}],
  "children": [{"name": "Moved", "rect": {"sizeDelta": [400, 100]}, "components": [{"type": "Label"}]}]})";

struct Size {
  int width, referenceWidth;
  float scale, start, end;
};
// GoogleTest finds this function by its name and prints the parameter with it instead of its raw
// bytes.
void PrintTo(const Size& given, std::ostream* out) { *out << given.width; }
class ToastTest : public testing::TestWithParam<Size> {};

TEST_P(ToastTest, ANewMessageReplacesTheOldOneThenRisesAndFades) {
  const Size& given = GetParam();
  TestGame game({.files = {{"a.scene.json", EmptyCanvas(given.referenceWidth)},
                           {"toast.template.json", kToast}},
                 .width = given.width,
                 .height = 720});
  game.Frame();
  Core::ParlexFactory::SetUINotificationTextOverride(Template::Load("toast.template.json"));
  UINotificationText::Push("first");
  // This object comes after the toast among the siblings, so the second Push() has to move the
  // toast to index 1.
  SceneObject::CreateRect("Popup", &game.Find("Canvas")->GetTransform());
  UINotificationText::Push("second");
  Ref<SceneObject> toast = game.Find("Canvas/Toast");
  ASSERT_TRUE(toast);
  EXPECT_EQ(toast->GetTransform().SiblingIndex(), 1) << "it lies over the popup";
  EXPECT_EQ(Scenes::FindAll<UINotificationText>(true).size(), 1u);
  RectTransform& moved = *game.Find("Canvas/Toast/Moved")->GetRect();
  EXPECT_EQ(moved.Get<Text>()->Content(), "second");
  EXPECT_NEAR(moved.AnchoredPosition().y, given.start, 0.01f);
  // The extra millisecond keeps the checks off the exact borders between tweens: after 41 more
  // frames the time is 0.411 s, just past the rise of 0.4 s.
  game.Frame(0.001);
  game.Frames(41, 0.01);
  EXPECT_NEAR(moved.AnchoredPosition().y, given.end, 0.01f);
  EXPECT_FLOAT_EQ(moved.LocalScale().x, given.scale);
  // At 0.891 s the delay, which ends at 0.9 s, still holds the full alpha.
  game.Frames(48, 0.01);
  EXPECT_FLOAT_EQ(toast->Get<CanvasGroup>()->Alpha(), 1);
  game.Frames(10, 0.01);
  EXPECT_LT(toast->Get<CanvasGroup>()->Alpha(), 1);
  EXPECT_TRUE(toast->ActiveSelf());
  // At 1.821 s the fade-out, which ends at 1.8 s, is over.
  game.Frames(83, 0.01);
  EXPECT_FALSE(toast->ActiveSelf());
}
// The heights are 720 * (0.7 - 0.5) = 144 and 720 * (0.75 - 0.5) = 180. Scale 2 adds half of the
// label's height of 100, so 194 and 230.
INSTANTIATE_TEST_SUITE_P(Screens, ToastTest,
                         testing::Values(Size{1280, 0, 1, 144, 180}, Size{2560, 0, 2, 194, 230},
                                         Size{2560, 1280, 1, 144, 180}));

TEST(ToastPlace, AMessageMakesRoomForTextsThatComeLater) {
  std::string toast = kToast;
  toast.insert(toast.find("\"_txtMain\""), "\"_anchorYOverPopup\": [0.9, 0.95], ");
  TestGame game({.files = {{"a.scene.json", EmptyCanvas(1280)}, {"toast.template.json", toast}},
                 .width = 1280,
                 .height = 720});
  game.Frame();
  Core::ParlexFactory::SetUINotificationTextOverride(Template::Load("toast.template.json"));
  UINotificationText::Push("+500 gems!");
  game.Frames(50, 0.01);
  // Static, because only a lambda without captures converts to the plain function pointer.
  static bool isWarning;
  isWarning = true;
  auto usual = std::exchange(UINotificationText::IsPlaceTaken, [] { return isWarning; });
  game.Frame(0.01);
  const RectTransform& moved = *game.Find("Canvas/Toast/Moved")->GetRect();
  // The rise is over, so the end share counts: 0.95 - 0.5 = 0.45.
  EXPECT_NEAR(moved.AnchoredPosition().y, 720 * 0.45f, 0.01f);
  isWarning = false;
  game.Frame(0.01);
  EXPECT_NEAR(moved.AnchoredPosition().y, 720 * 0.45f, 0.01f) << "it hops down again";
  // The hook is shared by the whole program, so later tests would keep seeing this one.
  UINotificationText::IsPlaceTaken = usual;
}

}  // namespace
}  // namespace Parlex
