/*
 * Checks what really reaches the screen by comparing captured frames. The tests build a small
 * off-screen stage, capture it, change something, run one or more frames and capture again.
 * Difference then gives the box of changed pixels, whose place and size the tests check. Two tests
 * also compare the counts of draw calls with those taken beforehand.
 */
#include <gtest/gtest.h>

#include "engine/core/json_fields.h"
#include "engine/render/camera.h"
#include "engine/render/capture.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/sprite.h"
#include "engine/render/window.h"
#include "engine/testing/stage.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_mask.h"
#include "engine/ui/world_image.h"

namespace {

// The smallest box around all pixels that differ.
Rect Difference(const Picture& a, const Picture& b) {
  // Starts inside out, so that the first differing pixel sets both corners. If none differs, max
  // stays below min and the result is an empty Rect.
  Vec2 min(1e9f), max(-1e9f);
  for (int y = 0; y < a.height; ++y) {
    for (int x = 0; x < a.width; ++x) {
      if (a.At(x, y) == b.At(x, y)) continue;
      min = glm::min(min, Vec2(x, y));
      // The far corner lies behind the pixel, so a single differing pixel gives a box of 1 by 1.
      max = glm::max(max, Vec2(x + 1, y + 1));
    }
  }
  return max.x < min.x ? Rect() : Rect::FromMinMax(min, max);
}

bool IsWithin(const Rect& inner, const Rect& outer) {
  return inner.x >= outer.x && inner.y >= outer.y && inner.Max().x <= outer.Max().x &&
         inner.Max().y <= outer.Max().y;
}

TEST(Pictures, MasksClipTextsAndImages) {
  Stage stage({.screen = ScreenMode::OffScreen, .width = 400, .height = 300});
  Ref<SceneObject> window = stage.MakeRect("Window", {100, 100, 200, 100});
  window->Add<RectMask>();
  stage.game.Frames(2);
  Picture before = Capture::Frame();
  // Positions count from the window, so the row spans 50 to 350 across and 160 to 240 upwards. It
  // sticks out of the mask on three sides, and the changes must end exactly at 300 and 200.
  stage.MakeImage("Row", {-50, 60, 300, 80}, &window->GetTransform());
  stage.MakeLabel("Keys keys keys keys keys", {-50, 0, 300, 50}, 40, &window->GetTransform())
      ->SetWraps(false);
  stage.game.Frames(2);
  Rect changed = Difference(before, Capture::Frame());
  EXPECT_EQ(changed.Max(), Vec2(300, 200));
  EXPECT_EQ(changed.x, 100);
  EXPECT_TRUE(IsWithin(changed, {100, 100, 200, 100}));
}

TEST(Pictures, EveryChangeIsSeenInTheNextFrame) {
  Stage stage({.screen = ScreenMode::OffScreen, .width = 400, .height = 300});
  Ref<Label> cups = stage.MakeLabel("10", {0, 200, 100, 100}, 40);
  Ref<Image> bar = stage.MakeRect("Bar", {0, 100, 100, 100})->Add<Image>([](Image& made) {
    JsonFields::ReadText(R"({"imageType": "Filled"})", JsonFields::Describing(made),
                         JsonFields::Unknown::Report);
  });
  Ref<Image> item = stage.MakeImage("Item", {0, 0, 100, 100});
  Ref<CanvasGroup> popup = stage.MakeImage("Popup", {200, 0, 100, 100})->Owner().Add<CanvasGroup>();
  // Applied one after the other to the same stage. The popup is made half clear before it is
  // hidden, so that both steps have something visible to change.
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"a text", [&] { cups->SetContent("20"); }},
      {"a bar's length", [&] { bar->SetFillAmount(0.5f); }},
      {"a picture", [&] { item->SetSprite(Sprite::Whole(Texture::Checkered())); }},
      {"how clear a popup is", [&] { popup->SetAlpha(0.5f); }},
      {"that it is hidden", [&] { popup->Owner().SetActive(false); }},
  };
  stage.game.Frames(2);
  for (const auto& [what, change] : changes) {
    const Picture before = Capture::Frame();
    change();
    // A single frame on purpose: a change that showed a frame late would leave both pictures
    // alike.
    stage.game.Frame();
    EXPECT_GT(Difference(before, Capture::Frame()).width, 5) << what;
  }
}

TEST(Pictures, ALabelIsSeenOnAPanelThatCoversOtherLabels) {
  Stage stage({.screen = ScreenMode::OffScreen, .width = 400, .height = 300});
  stage.MakeLabel("Behind", {100, 100, 200, 100}, 40);
  stage.MakeImage("Panel", {50, 50, 300, 200})->SetColor(Color::Black);
  stage.game.Frames(2);
  // Taken with the panel already over the first label, so the difference can come only from the
  // label added next.
  const Picture panel = Capture::Frame();
  stage.MakeLabel("On it", {100, 100, 200, 100}, 40);
  stage.game.Frames(2);
  EXPECT_GT(Difference(panel, Capture::Frame()).width, 50);
}

TEST(Pictures, TextsSideBySideShareOneDrawCall) {
  Stage stage({.screen = ScreenMode::OffScreen, .width = 400, .height = 300});
  SceneObject::Create("Camera")->Add<Camera>([](Camera& camera) { camera.SetMain(true); });
  stage.game.Frames(3);
  const Picture before = Capture::Frame();
  // The baseline contains what the stage draws anyway, so the test needn't know that number.
  const int callsBefore = DrawStatistics::Last().drawCalls;
  Ref<SceneObject> sign;
  for (int i = 0; i < 3; ++i) {
    sign = SceneObject::Create("Sign");
    sign->GetTransform().SetPosition({static_cast<float>(i) * 2 - 2, 0, 8});
    sign->Add<WorldText>()->SetContent(std::to_string(i));
  }
  stage.game.Frames(2);
  // Three signs may add one call together, not one each.
  EXPECT_EQ(DrawStatistics::Last().drawCalls, callsBefore + 1);
  const Picture signs = Capture::Frame();
  EXPECT_GT(Difference(before, signs).width, 140) << "from the first to the last";
  // The variable still holds the last sign of the loop, the one at x = 2.
  sign->GetTransform().Translate({0, 1, 0});
  stage.game.Frame();
  EXPECT_GT(Difference(signs, Capture::Frame()).height, 20) << "a sign moves with its owner";
}

TEST(Pictures, AFigureInAPopupStaysInItsImageAndCostsNothingAfterwards) {
  Stage stage({.screen = ScreenMode::OffScreen, .width = 640, .height = 360});
  SceneObject::Create("Camera")->Add<Camera>([](Camera& camera) { camera.SetMain(true); });
  stage.game.Frames(3);
  // Adds both kinds of calls, so that a leftover from the image or from the figure shows up in the
  // final comparison.
  int callsBefore = DrawStatistics::Last().drawCalls + DrawStatistics::Last().canvasCalls;

  Rect place{350, 100, 200, 200};
  Ref<SceneObject> popup = stage.MakeRect("Popup", place);
  Ref<WorldImage> view = popup->Add<WorldImage>();
  // It stands right before the game's own camera, which must not see it.
  Ref<SceneObject> figure = SceneObject::Create("Figure");
  figure->GetTransform().SetPosition({0, 0, 5});
  Shared<Material> paint = Material::Make("Unlit");
  const Color peach = *Color::FromHex("#FFC29A");
  paint->SetColor(ShaderProperty::Id("_BaseColor"), peach);
  figure->Add<MeshRenderer>([&](MeshRenderer& shape) {
    shape.SetMesh(Mesh::Builtin("capsule"));
    shape.SetSharedMaterials({paint});
  });
  view->Add(figure);
  stage.game.Frames(2);
  Picture still = Capture::Frame();
  // Lies inside the image, level with its middle across and 40 pixels off its middle in height,
  // where the capsule covers it. The unlit material should show the paint's colour nearly
  // unchanged.
  const Color seen = still.At(450, 160);
  EXPECT_LT(glm::distance(Vec3(seen.r, seen.g, seen.b), Vec3(peach.r, peach.g, peach.b)), 0.02f);
  figure->GetTransform().Translate({0.3f, 0.2f, 0});
  stage.game.Frame();
  Rect changed = Difference(still, Capture::Frame());
  EXPECT_GT(changed.width, 10);
  // A change outside the image would mean that the game's own camera sees the figure too.
  EXPECT_TRUE(IsWithin(changed, place));

  // Taken out of the image it stands in the world again.
  view->Remove(figure);
  stage.game.Frames(2);
  // The opposite of the check above: now the figure must show up outside the image's rectangle.
  EXPECT_FALSE(IsWithin(Difference(still, Capture::Frame()), place));

  Destroy(popup);
  Destroy(figure);
  // Gives the destroyed objects some frames to go before the calls are counted again.
  stage.game.Frames(3);
  EXPECT_EQ(DrawStatistics::Last().drawCalls + DrawStatistics::Last().canvasCalls, callsBefore);
}

}  // namespace
