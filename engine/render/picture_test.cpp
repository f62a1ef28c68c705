/*
 * Checks what the renderer really draws. A test builds a scene with PictureScene, runs a few
 * frames and then looks at pixels of Capture::Frame, or at the counters and flags that drawing
 * leaves behind. The pixel numbers follow from the camera, which looks along z from the origin: in
 * a picture of 1280 by 720, a point lands about 623.5 * x / z pixels from the middle column, 640.
 * Changes to scenes or settings need at least a frame before they can be seen, which is why frames
 * are run between a change and its check.
 */
#include <gtest/gtest.h>

#include <array>

#include "engine/core/resources.h"
#include "engine/render/camera.h"
#include "engine/render/canvas_drawing.h"
#include "engine/render/capture.h"
#include "engine/render/full_screen.h"
#include "engine/render/gpu.h"
#include "engine/render/highlight.h"
#include "engine/render/image_file.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/post_volume.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/testing/picture_scene.h"

namespace {

// Only the objects of a scene, separated by commas and without brackets, because PictureScene puts
// them into a whole scene.
const std::string kStreet = R"(
    {"name": "Sun", "rotation": [50, -35, 0], "components": [{"type": "Sun"}]},
    {"name": "Sky", "components": [{"type": "Sky"}]},
    {"name": "Ground", "scale": [60, 1, 60],
     "components": [{"type": "MeshRenderer", "mesh": "builtin/plane"}]},
    {"name": "Box", "position": [0, 0.5, 2],
     "components": [{"type": "MeshRenderer", "mesh": "builtin/rounded_box"}]})";

TEST(Pictures, AreTheSameInEveryRun) {
  Picture first;
  for (int run = 0; run < 2; ++run) {
    // A new game for each run, so that nothing is carried over except the first picture.
    TestGame game(PictureScene(kStreet));
    game.Frames(5);
    Picture picture = Capture::Frame();
    ASSERT_EQ(picture.width, 1280);
    ASSERT_EQ(picture.height, 720);
    if (run == 0)
      first = picture;
    else
      EXPECT_EQ(picture.rgba, first.rgba);
  }
}

TEST(Pictures, ComeFromFilesWholeOrCheckered) {
  std::vector<uint8_t> texels;
  // Values that change from byte to byte, so that swapped rows or channels would show in the
  // comparison below.
  for (int i = 0; i < 32 * 16 * 4; ++i) texels.push_back(static_cast<uint8_t>(i * i >> 3));
  const std::vector<uint8_t> png = ImageFile::EncodePng(32, 16, texels);
  TestGame::Setup setup = PictureScene(kStreet);
  setup.files["whole.png"] = {png.begin(), png.end()};
  // The first half still holds the PNG header with the size, but not all pixels; the letter in
  // none.png has no size at all. So the two fail at different steps of loading.
  setup.files["half.png"] = {png.begin(), png.begin() + std::ssize(png) / 2};
  setup.files["none.png"] = "a letter";
  TestGame game(setup);
  auto whole = Resources::Load<Texture>("whole.png");
  EXPECT_EQ(whole->Width(), 32);
  EXPECT_EQ(whole->ReadPixels(), texels);
  for (const char* path : {"half.png", "none.png"}) {
    // Has to come before the load that reports the error.
    game.ExpectError("the picture cannot be read");
    auto broken = Resources::Load<Texture>(path);
    EXPECT_EQ(broken->ReadPixels(), Texture::Checkered()->ReadPixels()) << path;
  }
}

TEST(Pictures, SceneChangesLeaveNothingOnTheDevice) {
  TestGame::Setup setup = PictureScene(kStreet);
  setup.files["b.scene.json"] = R"({"objects": [
      {"name": "Camera", "components": [{"type": "Camera"}]},
      {"name": "Model", "position": [0, 0, 5],
       "components": [{"type": "MeshRenderer", "mesh": "toy.mesh.json"}]}]})";
  setup.files["toy.mesh.json"] = R"({"pieces": [{"shape": "sphere", "color": "#FF8A5C"}]})";
  TestGame game(setup);
  game.Frames(3);
  int objects = 0;
  int64_t bytes = 0;
  // Even changes load b.scene.json and odd ones a.scene.json.
  for (int change = 0; change < 50; ++change) {
    Scenes::Load(change % 2 ? "a.scene.json" : "b.scene.json");
    game.Frames(3);
    // By now both scenes have been loaded once, so what is kept for good is already there. The
    // last change, 49, is odd too, so the same scene is compared with itself.
    if (change == 1) {
      objects = DrawStatistics::Last().gpuObjects;
      bytes = DrawStatistics::Last().gpuBytes;
    }
  }
  EXPECT_EQ(DrawStatistics::Last().gpuObjects, objects);
  EXPECT_EQ(DrawStatistics::Last().gpuBytes, bytes);
}

TEST(Pictures, PaintCoversAModelsColoursButNotItsEyes) {
  TestGame::Setup setup = PictureScene(R"({"name": "Toy", "position": [0, 0, 5],
                       "components": [{"type": "MeshRenderer", "mesh": "toy.mesh.json"}]})");
  setup.files["toy.mesh.json"] = R"({"pieces": [
      {"shape": "sphere", "color": "#FF8A5C", "position": [-1, 0, 0]},
      {"shape": "sphere", "color": "#3A3F6B", "position": [0, 0, 0]},
      {"shape": "sphere", "color": "#2B2F57", "position": [1, 0, 0]}]})";
  TestGame game(setup);
  PropertyBlock paint;
  paint.SetColor(ShaderProperty::Id("_BaseColor"), Color{0.3f, 0.6f, 1, 1});
  paint.SetFloat(ShaderProperty::Id("_Painted"), 1);
  // Draws the toy unpainted first, so that the block has to take effect on a renderer that was
  // already in a picture.
  game.Frame();
  game.Find("Toy")->Get<Renderer>()->SetBlock(paint);
  game.Frame();
  const Picture picture = Capture::Frame();
  std::vector<float> blue;
  // The spheres at -1, 0 and 1 m, 5 m away, have their middles near pixels 515, 640 and 765.
  for (int x : {520, 640, 760}) blue.push_back(picture.At(x, 360).b);
  EXPECT_NEAR(blue[0], blue[1], 0.05f);
  EXPECT_GT(blue[0], 0.6f);
  // Unpainted, the third colour has a blue of 0x57 / 255 = 0.34, while the paint has 1. The second
  // colour is nearly as dark but is painted, so darkness alone does not decide.
  EXPECT_LT(blue[2], 0.4f);
}

TEST(Pictures, ThingsThatAFigureHidesShowAgainOnceTheyAreTakenOff) {
  // Asks for hiding while the figure is being destroyed, when the box is no longer its child and
  // must not be caught by it.
  struct HidesAtItsEnd : Component {
    Ref<BodyRenderer> body;
    void OnDestroy() override { body->SetHidesCarried(true); }
  };
  TestGame game(PictureScene(kStreet));
  const Ref<SceneObject> figure = SceneObject::Create("Figure"), box = game.Find("Box");
  const Ref<Renderer> carried = box->Get<Renderer>();
  box->GetTransform().SetParent(&figure->GetTransform());
  const Ref<BodyRenderer> body = figure->Add<BodyRenderer>();
  body->SetHidesCarried(true);
  // IsSeen changes only after a frame was drawn, in RenderWorld::ReportSeen.
  game.Frame();
  EXPECT_FALSE(carried->IsSeen());
  box->GetTransform().SetParent(nullptr);
  game.Frame();
  EXPECT_TRUE(carried->IsSeen());
  figure->Add<HidesAtItsEnd>()->body = body;
  Destroy(figure);
  game.Frames(2);
  EXPECT_TRUE(carried->IsSeen());
}

// How many dark pixels stand beside the box in the middle row.
int OutlineWidth(const Picture& picture, int y) {
  int width = 0;
  bool inside = false;
  // Reads the left half only, from the edge of the picture inwards, and returns the length of the
  // first dark run. A row without dark pixels gives 0.
  for (int x = 0; x < picture.width / 2; ++x) {
    Color color = picture.At(x, y);
    bool dark = color.r + color.g + color.b < 0.8f;
    inside |= dark;
    // The box itself is bright, so the outline ends at the first bright pixel after it.
    if (inside && !dark) break;
    width += dark;
  }
  return width;
}

TEST(Pictures, OutlinesHaveTheirWidthAndNoGaps) {
  const std::string box = R"({"name": "Box", "position": [0, 0, 5.5],
      "components": [{"type": "MeshRenderer", "mesh": "builtin/box"}]})";
  // The same outline as its own effect and as a pass of the material.
  for (bool asEffect : {true, false}) {
    // The second text adds fields to the camera. On white, the outline is the only dark thing left
    // of the box.
    TestGame game(PictureScene(box, R"(, "clear": "Color", "background": "#FFFFFF")"));
    game.Frame();
    Ref<SceneObject> object = game.Find("Box");
    Shared<Material> material = Material::Make("Toon/Lit");
    object->Get<Renderer>()->SetSharedMaterials({material});
    if (asEffect)
      object->Add<Highlight>([](Highlight& made) { made.SetHighlighted(true); });
    else
      material->SetFloat(ShaderProperty::Id("_Outline"), 1);
    game.Frames(2);
    Picture picture = Capture::Frame();
    EXPECT_NEAR(OutlineWidth(picture, 360), 6, 1);

    // Along every row that the outline reaches, it is there on both sides of the box.
    int gaps = 0;
    bool begun = false;
    for (int y = 0; y < 720; ++y) {
      int width = OutlineWidth(picture, y);
      begun |= width > 0;
      // The front of the box is 5 m away and 1 m high, so it covers rows 298 to 422. Rows before
      // the outline begins are no gaps, and stopping at 420 keeps the end of the box out of the
      // count.
      if (begun && width == 0 && y < 420) ++gaps;
    }
    EXPECT_TRUE(begun);
    EXPECT_EQ(gaps, 0);

    // A box that has faded out completely must take its outline with it, in both ways of drawing
    // it.
    PropertyBlock gone;
    gone.SetFloat(ShaderProperty::Id("_Alpha"), 0);
    object->Get<Renderer>()->SetBlock(gone);
    game.Frame();
    EXPECT_EQ(OutlineWidth(Capture::Frame(), 360), 0);
  }
}

TEST(Pictures, OnlyWhatIsThereHasAnOutline) {
  TestGame::Setup setup = PictureScene(R"({"name": "Figure", "position": [0, 0, 5],
      "components": [{"type": "BodyRenderer", "mesh": "toy.mesh.json"}, {"type": "Highlight"}]})",
                                       R"(, "clear": "Color", "background": "#FFFFFF")");
  setup.files["toy.mesh.json"] = R"({
      "parts": [{"name": "Torso"}, {"name": "Head"}],
      "pieces": [{"shape": "sphere", "part": "Torso"}, {"shape": "sphere", "part": "Head"}]})";
  TestGame game(setup);
  const Ref<SceneObject> figure = game.Find("Figure");
  figure->Get<BodyRenderer>()->MakeParts();
  figure->Get<Highlight>()->SetHighlighted(true);
  game.Frames(2);
  EXPECT_GT(OutlineWidth(Capture::Frame(), 360), 0);
  // Two frames after each move, then the outline in the middle row.
  const auto widthWithFigureAt = [&](const Vec3& position) {
    figure->GetTransform().SetPosition(position);
    game.Frames(2);
    return OutlineWidth(Capture::Frame(), 360);
  };
  // Behind the camera, so the renderer is in no picture and nothing may be outlined.
  EXPECT_EQ(widthWithFigureAt({0, 0, -50}), 0);
  EXPECT_GT(widthWithFigureAt({0, 0, 5}), 0);
  figure->Get<BodyRenderer>()->SetMesh(Mesh::Builtin("sphere"));  // has no parts
  // 2 m up at a distance of 5 m is about 249 pixels, while the sphere's radius is about 62, so the
  // middle row misses it. An outline still drawn from the old parts would show up here or be
  // missing in the next check.
  EXPECT_EQ(widthWithFigureAt({0, 2, 5}), 0);
  EXPECT_GT(widthWithFigureAt({0, 0, 5}), 0);
  // Own objects of one camera are left out of all others by RenderWorld::Collect. The figure stays
  // where it was just outlined, but the main camera may no longer show the outline either.
  SceneObject::Create("Mirror")->Add<Camera>([&](Camera& camera) {
    camera.SetTarget(Shared<RenderTarget>::Make(64, 64));
    camera.SetOwnObjects({figure});
  });
  EXPECT_EQ(widthWithFigureAt({0, 0, 5}), 0);
}

TEST(Pictures, WithoutASkyTheLastOneIsForgotten) {
  TestGame game(
      PictureScene(R"({"name": "Sky", "components": [{"type": "Sky", "top": "#FF0000"}]})"));
  game.Frame();
  EXPECT_GT(Capture::Frame().At(640, 700).r, 0.9f);
  // Without this sky its red must not stay behind in the lighting or background of later frames.
  Destroy(game.Find("Sky"));
  game.Frames(2);
  EXPECT_LT(Capture::Frame().At(640, 700).r, 0.7f);
}

TEST(Pictures, AYoungTrailRunsToAPoint) {
  TestGame game(PictureScene(R"({"name": "Runner", "position": [-2, 0, 5], "components": [
      {"type": "TrailRenderer", "width": 1, "lifetime": 9, "startColor": "#000000",
       "endColor": "#000000"}]})",
                             R"(, "clear": "Color", "background": "#FFFFFF")"));
  Transform& runner = game.Find("Runner")->GetTransform();
  // 40 steps of 0.1 m lead from -2 to 2. That takes less than the lifetime of 9 s, so no part of
  // the trail has expired and the thin end is due to its youth alone.
  for (int step = 0; step < 40; ++step) {
    runner.SetPosition(runner.Position() + Vec3{0.1f, 0, 0});
    game.Frame();
  }
  const Picture picture = Capture::Frame();
  const auto width = [&](float x) {  // of the trail, in pixels
    // Turns metres into a column with the camera itself. At 5 m, the full width of 1 m is about
    // 125 pixels.
    const auto column = static_cast<int>(Camera::Main()->WorldToScreen({x, 0, 5}).x);
    int dark = 0;
    for (int y = 0; y < picture.height; ++y) dark += picture.At(column, y).r < 0.5f;
    return dark;
  };
  EXPECT_GT(width(1.8f), 50);
  // -1.8 lies 0.2 m from where the trail began, and 1.8 lies 3.8 m from it.
  EXPECT_LT(width(-1.8f), width(1.8f) / 4);
}

// Over how many pixels a row goes from dark to bright around x.
int EdgeWidth(const Picture& picture, int from, int to, int y) {
  int between = 0;
  for (int x = from; x < to; ++x) {
    float light = picture.At(x, y).r;
    // Only pixels that are neither nearly black nor nearly white count. A sharp edge gives 0 to 2,
    // and so does a range without any edge, so the range has to contain the one in question.
    between += light > 0.1f && light < 0.9f;
  }
  return between;
}

TEST(Pictures, FocusBlursWhatIsFarAndLeavesTheRest) {
  TestGame game(PictureScene("", R"(, "clear": "Color", "background": "#000000")"));
  game.Frame();
  auto wall = [&](float distance, float left, float width) {
    Ref<SceneObject> object = SceneObject::Create("Wall");
    // The quad is centred on its object, so half the width leads from the left edge to the middle.
    object->GetTransform().SetPosition({left + width / 2, 0, distance});
    // The height grows with the distance, so every wall is equally high in the picture, about 187
    // pixels, and crosses row 360.
    object->GetTransform().SetLocalScale({width, distance * 0.3f, 1});
    object->Add<MeshRenderer>([](MeshRenderer& made) {
      made.SetMesh(Mesh::Builtin("quad"));
      made.SetSharedMaterials({Material::Make("Unlit")});
    });
  };
  // 640 - 623.5 * 1 / 3 = 432 here, and 640 + 623.5 * 5 / 25 = 765 for the other wall.
  wall(3, -2, 1);  // its right edge at -1 m, 3 m away: pixel 432
  wall(25, 5, 5);  // its left edge at 5 m, 25 m away: pixel 765
  game.Frames(2);
  Picture before = Capture::Frame();
  // Both edges start out sharp, which makes the blur measured later the work of the effect.
  EXPECT_LE(EdgeWidth(before, 400, 460, 360), 2);
  EXPECT_LE(EdgeWidth(before, 740, 790, 360), 2);

  auto profile = Shared<PostProfile>::Make();
  profile->depthOfField.emplace();
  // Unlike bloom, depth of field is switched off until asked for.
  profile->depthOfField->active = true;
  profile->depthOfField->focusDistance.Set(3);
  Ref<SceneObject> object = SceneObject::Create("Volume");
  object->Add<PostVolume>([&](PostVolume& made) { made.SetSharedProfile(profile); });
  game.Frames(2);
  Picture focused = Capture::Frame();
  EXPECT_LE(EdgeWidth(focused, 400, 460, 360), 2);
  EXPECT_GE(EdgeWidth(focused, 740, 790, 360), 8);

  // Distance 0 blurs everything, so now the near wall has to lose its sharp edge too.
  profile->depthOfField->focusDistance.Set(0);
  game.Frames(2);
  EXPECT_GE(EdgeWidth(Capture::Frame(), 400, 460, 360), 8);

  profile->depthOfField->active = false;
  game.Frames(2);
  // Switched off, the effect must leave no trace, down to the last byte.
  EXPECT_EQ(Capture::Frame().rgba, before.rgba);
}

TEST(Pictures, BrightPlacesShineOverTheirSurroundings) {
  TestGame game(PictureScene(R"({"name": "Lamp", "position": [0, 0, 5],
      "components": [{"type": "MeshRenderer", "mesh": "builtin/quad"}]})",
                             R"(, "clear": "Color", "background": "#000000")"));
  auto lamp = Material::Make("Toon/Lit");
  // White light of its own in addition to what falls on the lamp, so it can exceed 1 where the
  // picture can store that.
  lamp->SetColor(ShaderProperty::Id("_EmissionColor"), {1, 1, 1, 1});
  game.Get<Renderer>("Lamp")->SetSharedMaterials({lamp});
  auto profile = Shared<PostProfile>::Make();
  profile->bloom.emplace();
  SceneObject::Create("Volume")->Add<PostVolume>(
      [&](PostVolume& made) { made.SetSharedProfile(profile); });
  // The lamp's edge is at pixel 702.
  auto besideTheLamp = [&](bool hdr, float threshold, bool active) {
    // Changes the settings of the current quality level in place; the profile is shared with the
    // volume in the same way, so no call has to pass the changes on.
    Quality::Current()->hdr = hdr;
    profile->bloom->threshold.Set(threshold);
    profile->bloom->active = active;
    game.Frames(2);
    // 13 pixels outside the lamp on a black background, so any green there comes from the shine.
    return Capture::Frame().At(715, 360).g;
  };
  EXPECT_EQ(besideTheLamp(false, 0.5f, false), 0);
  EXPECT_GT(besideTheLamp(false, 0.5f, true), 0.1f);
  EXPECT_EQ(besideTheLamp(false, 1.1f, true), 0);  // nothing is brighter than white here
  // With hdr, values above 1 are kept, and the lamp passes a threshold of 1.1 that it cannot reach
  // without.
  EXPECT_GT(besideTheLamp(true, 1.1f, true), 0.1f);
}

TEST(Pictures, LookTheSameOnEveryDevice) {
  Picture first;
  // Round 0 makes the picture that the others are compared with. Rounds 1 to 3 take away raw
  // colour reads, writes and both; round 4 takes the path for devices that are not software and
  // draws with hdr.
  for (int lacking = 0; lacking < 5; ++lacking) {
    TestGame game(PictureScene(kStreet, "", 320, 180));
    Gpu::Abilities& can = Gpu::Change();
    if (lacking == 1) can.rawColorReads = false;
    if (lacking == 2) can.rawColorWrites = false;
    if (lacking == 3) can.rawColorReads = can.rawColorWrites = false;
    if (lacking == 4) can.isSoftware = false, Quality::Current()->hdr = true;
    // A half transparent triangle on the screen, because blending shows wrong colour encoding most
    // clearly. It must live until the picture is taken, since the world keeps only pointers to
    // canvas pictures.
    CanvasPicture label(CanvasPicture::Place::Screen);
    uint32_t color = PackColor({1, 0.5f, 0.2f, 0.5f});
    label.vertices = {{{0, 0, 0}, {0, 0}, color, {}},
                      {{0, 90, 0}, {0, 1}, color, {}},
                      {{90, 0, 0}, {1, 0}, color, {}}};
    label.indices = {0, 1, 2};
    label.batches = {{0, 3, Texture::Checkered(), nullptr, false, {}}};
    game.Frames(3);
    Picture picture = Capture::Frame();
    if (lacking == 0) first = picture;
    int different = 0;
    for (size_t i = 0; i < picture.rgba.size(); ++i)
      different += std::abs(picture.rgba[i] - first.rgba[i]) > 3;
    // A picture of 320 by 180 has 230400 bytes, so 800 is about 0.35 % of them. Differences of up
    // to 3 are not counted at all.
    EXPECT_LT(different, 800) << lacking;  // only edges, which are smoothed in several ways
  }
}

TEST(Pictures, KeepTheirColoursInAWindowThatEncodesThem) {
  // Presenting has to avoid encoding the colours twice both with and without raw reads.
  for (bool rawColorReads : {true, false}) {
    TestGame game(PictureScene(""));
    Gpu::Change().rawColorReads = rawColorReads;
    RenderTarget window(1, 1);  // encodes what is drawn into it
    Texture picture;
    // Three different values, so that swapped channels are noticed as well as wrong brightness.
    picture.SetPixels(1, 1, std::array<uint8_t, 4>{40, 120, 200, 255}, {});
    FullScreen::Present(picture, window.Framebuffer(), 1, 1);
    const std::vector<uint8_t> shown = window.ReadPixels();
    // One step of tolerance for rounding when a value is decoded and encoded again.
    EXPECT_NEAR(shown[0], 40, 1);
    EXPECT_NEAR(shown[1], 120, 1);
    EXPECT_NEAR(shown[2], 200, 1);
  }
}

}  // namespace
