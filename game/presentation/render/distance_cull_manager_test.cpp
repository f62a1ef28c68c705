/*
 * Runs small scenes frame by frame and checks which texts and sprites stay enabled as the camera
 * moves. The first test gives the lists directly in the scene data; the second has them collected
 * from a target object, which covers inactive objects and countdown texts. A camera move shows its
 * effect only after the next frame, so each move is followed by one before the checks.
 */
#include "game/presentation/render/distance_cull_manager.h"

#include <gtest/gtest.h>

#include "game/testing/own_content.h"

namespace Game {
namespace {

// From a camera at the origin, Near is 80 away, and Far and Sign are both 90 away, on either side
// of the limit of 85.
constexpr char kStreet[] = R"({"objects": [
  {"name": "Camera", "components": [{"type": "Camera", "isMain": true}]},
  {"name": "Near", "position": [0, 0, 80], "components": [{"type": "WorldText"}]},
  {"name": "Far", "position": [0, 0, 90], "components": [{"type": "WorldText"}]},
  {"name": "Sign", "position": [0, 90, 0], "components": [{"type": "SpriteRenderer"}]},
  {"name": "Street", "components": [{"type": "Game.DistanceCullManager",
    "worldTexts": ["Near", "Far"], "spriteRenderers": ["Sign"]}]}]})";

TEST(DistanceCullManager, ShowsOnlyWhatIsNear) {
  TestGame game(OwnContent({{"a.scene.json", kStreet}}));
  auto shown = [&] {
    std::string names;
    for (const char* name : {"Near", "Far"})
      if (game.Get<WorldText>(name)->IsEnabled()) names += name;
    if (Ref<SpriteRenderer> sign = game.Get<SpriteRenderer>("Sign"); sign && sign->IsEnabled())
      names += "Sign";
    return names;
  };
  game.Frame();
  EXPECT_EQ(shown(), "Near");
  // Near is now 70 away and Far 80, so both are in range, while Sign is about 90.6 away.
  game.Find("Camera")->GetTransform().SetPosition({0, 0, 10});
  game.Frame();
  EXPECT_EQ(shown(), "NearFar");
  // Near is only 2 away, below the lower limit of 3; Far is 12 away.
  game.Find("Camera")->GetTransform().SetPosition({0, 0, 78});  // it would fill the screen
  game.Frame();
  EXPECT_EQ(shown(), "Far");
  DestroyNow(game.Find("Sign"));  // later updates must not touch the destroyed sign
  // Near and Far are now about 120 and 127 away, so both go dark.
  game.Find("Camera")->GetTransform().SetPosition({0, 90, 0});
  game.Frame();
  EXPECT_EQ(shown(), "");
}

TEST(DistanceCullManager, CollectsAllButCountdowns) {
  TestGame game(OwnContent({{"a.scene.json", R"({"objects": [
    {"name": "Camera", "components": [{"type": "Camera", "isMain": true}]},
    {"name": "Town", "children": [
      {"name": "Sign", "active": false, "components": [{"type": "SpriteRenderer"}]},
      {"name": "Price", "components": [{"type": "WorldText"}]},
      {"name": "Platform", "components": [{"type": "Game.Platform_Fade_Countdown"}],
       "children": [{"name": "Count", "components": [{"type": "WorldText"}]}]},
      {"name": "Canvas", "rect": {}, "components": [{"type": "Canvas", "mode": "World"}], "children": [
        {"name": "Name", "rect": {}, "components": [{"type": "Label"}]}]}]},
    {"name": "Street", "children": [{"name": "Cull", "active": false, "components": [
      {"type": "Game.DistanceCullManager", "targetPrefabs": ["Town"]}]}]},
    {"name": "Idle", "components": [{"type": "Game.DistanceCullManager"}]}]})"}}));
  Ref<DistanceCullManager> manager = game.Get<DistanceCullManager>("Street/Cull");
  // The manager's object is still inactive, so its lists are filled before OnStart reads them.
  manager->FetchRenderersFromPrefabs();
  EXPECT_EQ(manager->SpriteRenderers().size(), 1u);
  ASSERT_EQ(manager->WorldTexts().size(), 1u);
  EXPECT_EQ(manager->WorldTexts()[0]->Owner().Name(), "Price");
  EXPECT_EQ(manager->CanvasTexts().size(), 1u);
  manager->Owner().SetActive(true);
  game.Frames(2);
  EXPECT_EQ(game.CountLines("Không có Renderer nào"), 1);  // logged by the idle manager only
  DestroyNow(game.Find("Idle"));
  // All of Town is now 90 away. The label is covered and goes off, while the countdown's text,
  // just as far, was left out of the lists and stays on.
  game.Find("Camera")->GetTransform().SetPosition({0, 0, -90});
  game.Frame();
  EXPECT_FALSE(manager->CanvasTexts()[0]->IsEnabled());
  EXPECT_TRUE(game.Get<WorldText>("Town/Platform/Count")->IsEnabled());
}

}  // namespace
}  // namespace Game
