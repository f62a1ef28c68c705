/*
 * Draws small scenes and checks what materials do to the finished picture. The tests start a game
 * from a scene description, add boxes or quads through Add with materials from Unlit, run frames
 * and compare pixels of the captured frame with colours worked out beforehand. The game has to
 * exist before objects are added, and a frame has to run between a change and the capture that
 * should show it. The shader change test compares material values alone, and the last test loads
 * its materials from files with mistakes and also counts log lines.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/core/resources.h"
#include "engine/render/camera.h"
#include "engine/render/canvas_drawing.h"
#include "engine/render/capture.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/testing/picture_scene.h"

namespace {

// Starts with a comma because it continues a JSON object that already has members.
const std::string kBlack = R"(, "clear": "Color", "background": "#000000")";

// The mesh name serves twice, as the name of the object and to find the built-in mesh. The one
// material goes into slot 0, and several renderers may be given the same one.
Ref<MeshRenderer> Add(const char* mesh, const Vec3& position, Shared<Material> material) {
  Ref<SceneObject> object = SceneObject::Create(mesh);
  object->GetTransform().SetPosition(position);
  return object->Add<MeshRenderer>([&](MeshRenderer& made) {
    made.SetMesh(Mesh::Builtin(mesh));
    made.SetSharedMaterials({material});
  });
}

// Makes a new material on each call, so two calls with the same colour do not share one. Tests
// that need sharing keep the result and pass it on.
Shared<Material> Unlit(const Color& color) {
  Shared<Material> material = Material::Make("Unlit");
  material->SetColor(ShaderProperty::Id("_BaseColor"), color);
  return material;
}

// Takes the expected channels as 0 to 255, as seen on the screen. Alpha is not compared, and a
// tolerance of 0 asks for the exact value.
void ExpectNear(const Color& color, int red, int green, int blue, int tolerance) {
  EXPECT_NEAR(color.r * 255, red, tolerance);
  EXPECT_NEAR(color.g * 255, green, tolerance);
  EXPECT_NEAR(color.b * 255, blue, tolerance);
}

TEST(Materials, TransparentPanesBlendInLinearLightWhateverTheirOrder) {
  std::array<int, 3> order{0, 1, 2};
  do {
    TestGame game(PictureScene("", kBlack, 64, 64));
    game.Frame();
    const Color colors[] = {{1, 0, 0, 0.5f}, {0, 1, 0, 0.5f}, {0, 0, 1, 0.5f}};
    for (int i : order)
      Add("quad", {0, 0, 5.0f + static_cast<float>(i)}, Unlit(colors[i]))
          ->GetTransform()
          .SetLocalScale({9, 9, 1});
    game.Frames(2);
    ExpectNear(Capture::Frame().At(32, 32), 188, 137, 99, 2);
  } while (std::ranges::next_permutation(order).found);
}

// Black at 0.94 over white leaves 0.06 * 255, about 15, when seen values are blended directly.
// Blending in linear light would give about 69, so the tolerance of 1 tells the two apart.
TEST(Materials, ScreenPicturesBlendInPlainValues) {
  TestGame game(PictureScene("", R"(, "clear": "Color", "background": "#FFFFFF")", 64, 64));
  CanvasPicture picture(CanvasPicture::Place::Screen);
  uint32_t color = PackColor(Color::Black.WithAlpha(0.94f));
  picture.vertices = {{{0, 0, 0}, {0, 0}, color, {}},
                      {{0, 64, 0}, {0, 1}, color, {}},
                      {{32, 64, 0}, {1, 1}, color, {}},
                      {{32, 0, 0}, {1, 0}, color, {}}};
  picture.indices = {0, 1, 2, 0, 2, 3};
  // The rectangle ends at y = 32 while the vertices reach down to 64. The point (16, 48) thus lies
  // within the shape but outside the clip, whereas (48, 16) is beside the shape itself.
  picture.batches = {{0, 6, nullptr, nullptr, true, {0, 0, 64, 32}}};
  game.Frames(2);
  Picture frame = Capture::Frame();
  ExpectNear(frame.At(16, 16), 15, 15, 15, 1);
  ExpectNear(frame.At(48, 16), 255, 255, 255, 0);
  ExpectNear(frame.At(16, 48), 255, 255, 255, 0);  // clipped
}

// Three boxes start with one shared material. The first then changes its own copy and the second
// gets a block, so neither the third box nor the shared material may change colour. Undoing both
// must bring back the first picture byte for byte.
TEST(Materials, CopiesAndBlocksBelongToOneRenderer) {
  TestGame game(PictureScene("", kBlack, 300, 100));
  game.Frame();
  const int kColor = ShaderProperty::Id("_BaseColor");
  Shared<Material> white = Unlit(Color::White);
  Ref<MeshRenderer> boxes[] = {Add("box", {-3, 0, 6}, white), Add("box", {0, 0, 6}, white),
                               Add("box", {3, 0, 6}, white)};
  Picture before;
  auto look = [&] {
    game.Frame();
    return Capture::Frame();
  };
  // Boxes are 43 pixels apart around the middle of the 300 pixel wide picture, so they are read at
  // x = 107, 150 and 193.
  auto at = [&](const Picture& picture, int box) { return picture.At(150 + (box - 1) * 43, 50); };
  before = look();

  boxes[0]->OwnMaterial()->SetColor(kColor, Color::Red);
  PropertyBlock block;
  block.SetColor(kColor, Color::Blue);
  // A block may hold a value for a property that the shader lacks; the blue beside it must still
  // arrive.
  block.SetFloat(ShaderProperty::Id("_NoSuchThing"), 3);
  boxes[1]->SetBlock(block);
  Picture changed = look();
  ExpectNear(at(changed, 0), 255, 0, 0, 0);
  ExpectNear(at(changed, 1), 0, 0, 255, 0);
  ExpectNear(at(changed, 2), 255, 255, 255, 0);
  EXPECT_EQ(white->GetColor(kColor), Color::White);
  EXPECT_EQ(boxes[2]->Block().GetColor(kColor), Color::Clear);

  boxes[0]->SetSharedMaterials({white});
  boxes[1]->SetBlock({});
  EXPECT_EQ(look().rgba, before.rgba);
}

TEST(Materials, AlphaAloneFadesAnOpaqueMaterial) {
  TestGame game(PictureScene("", kBlack, 64, 64));
  game.Frame();
  Ref<MeshRenderer> box = Add("box", {0, 0, 3}, Unlit(Color::White));
  // Higher than any channel can be, so the first comparison holds for the fully opaque box.
  float last = 2;
  for (int step = 10; step >= 0; --step) {
    box->OwnMaterial()->SetFloat(ShaderProperty::Id("_Alpha"), static_cast<float>(step) / 10);
    game.Frame();
    float seen = Capture::Frame().At(32, 32).r;
    EXPECT_LT(seen, last);
    // The back of the box does not add to its front.
    if (step > 1) {
      // Turns the seen value back into linear light, where a white box over black is as bright as
      // its alpha. At step 5 that is 0.5; if the back of the box were blended too, it would be
      // 0.75.
      EXPECT_NEAR(std::pow((seen + 0.055f) / 1.055f, 2.4f), static_cast<float>(step) / 10, 0.02f);
    }
    last = seen;
  }
}

TEST(Materials, WhatIsInsideAHalfFadedThingStaysHidden) {
  TestGame game(PictureScene("", kBlack, 64, 64));
  game.Frame();
  auto mesh = Shared<Mesh>::Make();
  // The half-sized box comes first and becomes sub-mesh 0, which takes the red material; the full
  // box around it becomes sub-mesh 1 and takes the white one.
  mesh->Combine({{Mesh::Builtin("box"), 0, ToMatrix({}, Quat(1, 0, 0, 0), Vec3(0.5f))},
                 {Mesh::Builtin("box")}},
                Mesh::Merge::OneSubMeshEach);
  Ref<MeshRenderer> box = Add("box", {0, 0, 3}, nullptr);
  box->SetMesh(mesh);
  box->SetSharedMaterials({Unlit({1, 0, 0, 0.5f}), Unlit({1, 1, 1, 0.5f})});
  game.Frames(2);
  // Half white over black is 0.5 in linear light, seen as 188. If the red box showed through, the
  // red channel would rise to 0.75, seen as about 225.
  ExpectNear(Capture::Frame().At(32, 32), 188, 188, 188, 2);
}

TEST(Materials, MaterialsThatDifferOnlyInColourShareADrawCall) {
  TestGame game(PictureScene("", kBlack, 64, 64));
  game.Frame();
  Shared<Material> white = Unlit(Color::White);
  for (int i = 0; i < 20; ++i) {
    const Color color{0, static_cast<float>(i) / 20, 0, 1};
    const Vec3 place(static_cast<float>(i % 5) - 2, static_cast<float>(i / 5) - 2, 12);
    // Odd boxes share the white material and get their colour from a block, even ones have a
    // material of their own. Both ways must end up in the same draw call.
    Ref<MeshRenderer> box = Add("box", place, i % 2 ? white : Unlit(color));
    PropertyBlock block;
    block.SetColor(ShaderProperty::Id("_BaseColor"), color);
    if (i % 2) box->SetBlock(block);
  }
  game.Frames(2);
  EXPECT_EQ(DrawStatistics::Last().drawCalls, 1);
  EXPECT_EQ(DrawStatistics::Last().visibleRenderers, 20);
  // The middle pixel shows box 12, in column 2 and row 2: 12 / 20 * 255 = 153. The next one to the
  // left is box 11, with 11 / 20 * 255, about 140. One is even and one odd, so both ways of
  // colouring are checked.
  ExpectNear(Capture::Frame().At(32, 32), 0, 153, 0, 2);
  ExpectNear(Capture::Frame().At(27, 32), 0, 140, 0, 2);
}

TEST(Materials, ChangeTheirShaderAndKeepTheirValues) {
  TestGame game(PictureScene(""));
  Shared<Material> material = Material::Make("Toon/Lit");
  const int kColor = ShaderProperty::Id("_BaseColor"), kGrey = ShaderProperty::Id("_GreyAmount");
  material->SetColor(kColor, Color::Red);
  material->SetFloat(kGrey, 0.25f);
  // Has asks the shader, not the stored values, so it is false although the value was just set.
  // The value shows up again once a shader with that property is in place.
  EXPECT_FALSE(material->Has(kGrey));
  material->SetShader(Shader::Find("UI/GreyImage"));
  EXPECT_TRUE(material->Has(kGrey));
  EXPECT_EQ(material->GetFloat(kGrey), 0.25f);
  material->SetShader(Shader::Find("Unlit"));
  EXPECT_EQ(material->GetColor(kColor), Color::Red);
  EXPECT_EQ(material->ShaderName(), "Unlit");
}

TEST(Materials, FilesWithMistakesLoadTheRest) {
  TestGame::Setup setup = PictureScene(
      R"({"name": "Box", "position": [0, 0, 3], "components": [
          {"type": "MeshRenderer", "mesh": "builtin/box", "materials": ["broken.material.json"]}]},
         {"name": "Wrong", "position": [2, 0, 3], "components": [
          {"type": "MeshRenderer", "mesh": "builtin/box", "materials": ["typo.material.json"]}]})",
      kBlack, 64, 64);
  // The unknown name stands in the fourth line of this text, counting the JSON line and the
  // section marker, hence the 4 in the expected message.
  setup.files["broken.shader"] =
      "{\"name\": \"Broken\", \"queue\": \"late\"}\n"
      "=== vertex\nvoid main() {\n  gl_Position = nothing;\n}\n"
      "=== fragment\nvoid main() {}\n";
  setup.files["broken.material.json"] = R"({"shader": "broken.shader"})";
  setup.files["typo.material.json"] =
      R"({"shader": "Unlit", "values": {"_BaseColour": "#FF0000", "_BaseTex": "gone.png", "_Alpha": 1}})";
  setup.expectedErrors = {"broken.shader:4", "\"queue\" cannot be", "_BaseColor", "gone.png"};
  TestGame game(setup);
  // Several frames run so that a message repeated while drawing would be counted more than once
  // below.
  game.Frames(5);
  EXPECT_EQ(game.CountLines("broken.shader:4"), 1);
  EXPECT_EQ(game.CountLines("the nearest is _BaseColor"), 1);
  EXPECT_EQ(game.CountLines("gone.png"), 1);
  Color standIn = Capture::Frame().At(32, 32);  // checkered, not black
  EXPECT_GT(standIn.r + standIn.g + standIn.b, 0.1f);
}

}  // namespace
