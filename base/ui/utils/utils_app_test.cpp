/*
 * Checks number texts, angles, device and clock facts, and the canvas and camera lookup with its
 * conversions. The tests that depend on time, device or scenes build a TestGame first, which
 * supplies the date, version, scene files and window size that the expected values are derived
 * from. The lookup test has to change the active scene before it can convert anything.
 */
#include "base/ui/utils/utils_app.h"

#include <gtest/gtest.h>

#include "base/ui/utils/utils_gui.h"
#include "engine/core/type_registry.h"
#include "engine/testing/test_game.h"

using namespace Parlex::Utilities::Utils;

namespace {

TEST(UtilsApp, Numbers) {
  struct Case {
    int64_t number;
    const char *text, *text2;
  };
  // The two formats differ only in where they begin to shorten: at 100000 and at 10000. The
  // shortened value is cut, not rounded, so 99999 becomes 99K. Negative numbers stay whole.
  for (auto [number, text, text2] :
       std::initializer_list<Case>{{9999, "9999", "9999"},
                                   {10000, "10000", "10K"},
                                   {99999, "99999", "99K"},
                                   {100000, "100K", "100K"},
                                   {123456789, "123M", "123M"},
                                   {100000000000, "100B", "100B"},
                                   {-5000000, "-5000000", "-5000000"}}) {
    EXPECT_EQ(UtilsApp::FormatSortNumber(number), text);
    EXPECT_EQ(UtilsApp::FormatSortNumber2(number), text2);
  }
  EXPECT_EQ(UtilsApp::FormatNumberSign(0), "+0");
  // INT64_MIN has no positive counterpart, so a format that negates the number first would
  // overflow here.
  EXPECT_EQ(UtilsApp::FormatNumberSign(INT64_MIN), "-9223372036854775808");
  // The double nearest to 1.005 lies slightly below it, so rounding the binary value would give
  // 1.00.
  EXPECT_EQ(UtilsApp::FormatNumber(1.005), "1.01");
  EXPECT_EQ(UtilsApp::FormatNumber(7), "7");
}

TEST(UtilsApp, DirectionsAndFacts) {
  EXPECT_FLOAT_EQ(UtilsApp::DirectionToEulersYByXZ({0, 0, -1}), 180);
  EXPECT_FLOAT_EQ(UtilsApp::DirectionToEulersYByXZ({-1, 0, 0}), 270);

  DeviceFacts facts;
  facts.version = "1.23.4";
  // The date is midnight of 1 January 2026 in UTC plus 3 hours and 4 minutes. As an int the time
  // is 3 * 100 + 4 = 304, without a leading zero.
  TestGame game({.date = 1767225600000 + 3 * 3600000 + 4 * 60000, .device = facts});
  EXPECT_EQ(UtilsApp::GetAppVersion(), 23);
  EXPECT_EQ(UtilsApp::CurrentDateInt(), 20260101);
  EXPECT_EQ(UtilsApp::CurrentTimeInt(), 304);
  for (const char* version : {"7", "1.x", "1."}) {
    DeviceInfo::Change().version = version;
    game.ExpectError("has no second number");
    EXPECT_EQ(UtilsApp::GetAppVersion(), 0);
  }
}

// Puts its object into the pending-destroy state as soon as it is created, like a duplicate canvas
// that removes itself.
struct Leaving : Component {
  void OnCreate() override { Destroy(Ref<SceneObject>(&Owner())); }
};
REGISTER_TYPE(Leaving, "Test.Leaving");

TEST(UtilsGUI, FindsCanvasAndCameraOfEachScene) {
  // The order matters: the canvas to be skipped comes first and a World canvas second, so taking
  // the first one found would fail the test.
  const char* scene = R"({"objects": [
    {"name": "Leaving", "rect": {}, "components": [{"type": "Canvas"}, {"type": "Test.Leaving"}]},
    {"name": "World", "rect": {}, "components": [{"type": "Canvas", "mode": "World"}]},
    {"name": "Overlay", "rect": {}, "components": [{"type": "Canvas"}]},
    {"name": "Camera", "components": [{"type": "Camera", "isMain": true, "fieldOfView": 90}]}
  ]})";
  TestGame game(
      {.files = {{"a.scene.json", scene}, {"b.scene.json", scene}}, .width = 1000, .height = 500});
  // The first scene has loaded, but the lookup runs only when the active scene changes, so the
  // cache is still empty.
  EXPECT_FALSE(UtilsGUI::MainCamera());
  EXPECT_EQ(UtilsGUI::WorldToAnchored({0, 0, 1}), Vec2(0));
  Scenes::Load("b");
  ASSERT_TRUE(game.UntilReal([] { return Scenes::Active()->Name() == "b"; }));
  game.Frame();
  ASSERT_TRUE(UtilsGUI::MainCamera());
  ASSERT_TRUE(UtilsGUI::Canvas());
  EXPECT_EQ(UtilsGUI::Canvas()->Owner().Name(), "Overlay");

  // With a field of view of 90 degrees, one unit at depth 1 spans half the window height, 250
  // pixels. Added to the centre (500, 250) this gives 750; relative to the canvas centre it is
  // 250.
  EXPECT_LT(glm::distance(UtilsGUI::WorldToScreen({1, 0, 1}), Vec2(750, 250)), 0.01f);
  EXPECT_LT(glm::distance(UtilsGUI::WorldToAnchored({1, 0, 1}), Vec2(250, 0)), 0.01f);
  EXPECT_FALSE(UtilsGUI::IsWorldOnScreen({0, 0, -1}, nullptr, 1e6f));
  EXPECT_TRUE(UtilsGUI::IsWorldOnScreen({0, 0, 1}));
  Ref<RectTransform> target =
      SceneObject::CreateRect("Target", UtilsGUI::Canvas().Get())->GetRect();
  target->SetSize({100, 2000});
  // The canvas reaches from (-500, -250) to (500, 250) and half the target is (50, 1000). So x
  // stops at 500 - 50 = 450, and y, where the target does not fit, becomes -250 + 1000 = 750.
  EXPECT_EQ(UtilsGUI::ClampAnchoredToCanvas({900, 0}, *target), Vec2(450, 750));
  EXPECT_EQ(UtilsGUI::ClampAnchoredToCanvas({10, 0}, *target).x, 10);

  Vec3 canvasPoint = UtilsApp::WorldToCanvasPosition(*UtilsGUI::CanvasComponent(), {1, 0, 1});
  EXPECT_LT(glm::distance(canvasPoint, Vec3(250, 0, 0)), 0.01f);
}

}  // namespace
