/*
 * Runs the widgets of the world in small scenes written as JSON and checks what they do to
 * transforms, the camera and spawned objects. Each test builds its own TestGame, lets frames or
 * seconds pass and then reads the results. The order of these steps matters, since the checks rely
 * on how much time has gone by.
 */
#include <gtest/gtest.h>

#include "base/ui/widgets/auto_objects.h"
#include "base/ui/widgets/billboard.h"
#include "base/ui/widgets/camera_fit.h"
#include "base/ui/widgets/world_canvas.h"
#include "base/ui/widgets/world_text_animations.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

TEST(WorldCanvasTest, ComesBackAfterARootThatDiedWithItsScene) {
  TestGame game(
      {.files = {
           {"a.scene.json",
            R"({"objects": [{"name": "Own", "components": [{"type": "WorldCanvasRootSetter"}]}]})"},
           {"b.scene.json", R"({"objects": [{"name": "Text"}]})"}}});
  EXPECT_EQ(WorldCanvasManager::Root(), &game.Find("Own")->GetTransform());
  // Loading b ends scene a and with it the object that had offered itself as root. The root is
  // asked for only once an object of b can be found.
  Scenes::Load("b");
  ASSERT_TRUE(game.UntilReal([&] { return static_cast<bool>(game.Find("Text")); }));
  ASSERT_TRUE(WorldCanvasManager::Root());
  EXPECT_EQ(WorldCanvasManager::Root()->Owner().Name(), "CanvasWorld");
  Transform& text = game.Find("Text")->GetTransform();
  // Values other than the defaults, so that a Push that reset or converted the local position
  // would show.
  text.SetLocalPosition({1, 2, 3});
  WorldCanvasUtility::Push(&text);
  EXPECT_EQ(text.Parent(), WorldCanvasManager::Root().Get());
  EXPECT_EQ(text.LocalPosition(), Vec3(1, 2, 3));
}

TEST(WorldTextAnimationTest, MovesOutFromWhereTheTextIs) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [
    {"name": "Text", "rect": {}, "components": [{"type": "CanvasGroup"}, {"type": "Label"}, {"type": "UITextWorldCanvas"}]}]})"}}});
  game.Frame();
  Ref<UITextWorldCanvas> text = game.Get<UITextWorldCanvas>("Text");
  text->GetTransform().SetPosition({50, 20, 0});
  // With the defaults the text moves to a random point 1.25 away, over its whole live time.
  TextWorldCanvasAnimationMove move;
  Sequence sequence = Sequence::Make(text.Get());
  move.Apply(*text, sequence);
  // Two tiny frames start the movement but hardly advance it. A jump to the end, 1.25 away, would
  // break the limit of 0.1.
  game.Frame(0.001);
  game.Frame(0.001);
  EXPECT_LT(glm::distance(text->GetTransform().Position(), Vec3(50, 20, 0)), 0.1f);
  // Long enough for the movement to end. Its direction is random, so only the distance can be
  // checked.
  game.Seconds(1.1);
  EXPECT_NEAR(glm::distance(text->GetTransform().Position(), Vec3(50, 20, 0)), 1.25f, 0.01f);
}

TEST(BillboardTest, LooksAwayFromTheCamera) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [
    {"name": "Camera", "position": [0, 5, -10], "components": [{"type": "Camera", "isMain": true}]},
    {"name": "Free", "components": [{"type": "Billboard"}]},
    {"name": "Upright", "components": [{"type": "Billboard", "_direction": "Y"}]},
    {"name": "Inside", "position": [0, 5, -10], "rotation": [0, 45, 0], "components": [{"type": "Billboard"}]}]})"}}});
  game.Frames(2);
  auto forward = [&](const char* name) { return game.Find(name)->GetTransform().Forward(); };
  // From the camera at (0, 5, -10) to the object at the origin is (0, -5, 10): forward points away
  // from the camera.
  EXPECT_TRUE(NearlyEqual(forward("Free"), Normalized(Vec3(0, -5, 10))));
  // Turning about Y alone drops the height from that direction, which leaves (0, 0, 1).
  EXPECT_TRUE(NearlyEqual(forward("Upright"), Vec3(0, 0, 1)));
  // An object at the camera's own position has no direction to take, so it keeps its rotation. At
  // 45 degrees about y the x of forward is the sine, the root of 0.5.
  EXPECT_NEAR(forward("Inside").x, std::sqrt(0.5f), 1e-4f);
}

TEST(CameraFitTest, ShowsTheBoxInsideTheRectangle) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [
    {"name": "Camera", "position": [0, 0, -10], "components": [{"type": "Camera", "isMain": true, "orthographic": true}]},
    {"name": "Canvas", "rect": {}, "components": [{"type": "Canvas"}], "children": [
      {"name": "Half", "rect": {"anchorMin": [0.5, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]}},
      {"name": "Nothing", "rect": {"sizeDelta": [0, 100]}}]}]})"}}});
  game.Frame();
  Ref<Camera> camera = game.Get<Camera>("Camera");
  RectTransform& canvas = *game.Find("Canvas")->GetRect();
  // The centre is (7, 3, 0) and the size 8 by 1, so the width decides the fit.
  Bounds box{{7, 3, 0}, {8, 1, 1}};
  using Fitter = UtilsCameraOrthographicFitRectTransform;
  Fitter::Fit(*camera, canvas, *game.Find("Canvas/Half")->GetRect(), box, {0.5f, 0.5f});
  // The view becomes 32 wide: the box of 8 takes half of the rectangle, which is 16 wide as half
  // of the canvas.
  EXPECT_NEAR(camera->OrthographicSize() * 2 * camera->Aspect(), 32, 1e-3f);
  // 0.75 is the middle of the right half of the screen, and 10 is the distance from the camera's z
  // of -10 to the box.
  EXPECT_TRUE(NearlyEqual(camera->WorldToViewport(box.center), Vec3(0.75f, 0.5f, 10)));

  Vec3 before = camera->GetTransform().Position();
  // A rectangle without width offers no scale to fit to, so position and size must stay as the
  // first Fit left them.
  Fitter::Fit(*camera, canvas, *game.Find("Canvas/Nothing")->GetRect(), box, {0.5f, 0.5f});
  EXPECT_EQ(camera->GetTransform().Position(), before);
  EXPECT_NEAR(camera->OrthographicSize() * 2 * camera->Aspect(), 32, 1e-3f);
}

TEST(AutoObjectsTest, ADestroyedObjectIsReplacedAfterItsSpawnTime) {
  TestGame game(
      {.files = {
           {"a.scene.json", R"({"objects": [{"name": "Nest", "position": [0, 3, 0],
      "components": [{"type": "AutoSpawnObject", "_template": "egg.template.json", "_spawnTime": 1}]}]})"},
           {"egg.template.json",
            R"({"name": "Egg", "components": [{"type": "AutoDestructObject", "_delay": 0.5}]})"}}});
  game.Frame();
  ASSERT_TRUE(game.Find("Egg"));
  EXPECT_EQ(game.Find("Egg")->GetTransform().Position(), Vec3(0, 3, 0));
  // The egg goes at 0.5 seconds, so it is missing at 0.6.
  game.Seconds(0.6);
  EXPECT_FALSE(game.Find("Egg"));
  // This reaches 1.4 seconds. The spawn time of 1 counts from the loss at 0.5, so the next egg is
  // due at 1.5; counted from the first spawn it would already be here.
  game.Seconds(0.8);
  EXPECT_FALSE(game.Find("Egg"));
  // At 1.6 seconds the new egg must be there.
  game.Seconds(0.2);
  EXPECT_TRUE(game.Find("Egg"));
}

}  // namespace
}  // namespace Parlex
