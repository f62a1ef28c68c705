/*
 * Checks meshes partly by drawing them and partly by reading their data back. The two drawing
 * tests build a scene, run frames, capture the picture and count pixels or channel values in it.
 * The others build, combine or load a mesh and compare its indices, sub-meshes, normals and
 * refusals with what the input calls for. A TestGame is set up before the meshes and materials are
 * made, and changes to a scene need a new frame before they can be captured.
 */
#include <gtest/gtest.h>

#include "engine/core/resources.h"
#include "engine/render/capture.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/testing/picture_scene.h"

namespace {

// Every texel lights its own quad: the texture's number k is read for coordinate k / (n - 1).
TEST(Meshes, EachQuadReadsItsOwnTexel) {
  // With 1500 the quads fill the whole width of the window. With 301 the columns from 301 on stay
  // black.
  for (int count : {301, 1500}) {
    // The view is 16 units high on 16 pixels, so one unit is one pixel and quad i covers column i.
    TestGame::Setup setup = PictureScene(
        "",
        R"(, "clear": "Color", "background": "#000000", "orthographic": true, "orthographicSize": 8)",
        1500, 16);
    // The vertex shader rounds to the nearest texel, so a coordinate may be off by almost half a
    // step: with 301 texels, 0.5 gives 150.5 and then 150. The flat output keeps the value from
    // being blended across the quad.
    setup.files["texels.shader"] =
        R"({"name": "Texels", "properties": {"_PressTex": "white"}, "cull": "off"}
=== vertex
flat out float v_Light;
void main() {
  int width = textureSize(_PressTex, 0).x;
  v_Light = texelFetch(_PressTex, ivec2(int(a_Uv2.x * float(width - 1) + 0.5), 0), 0).r;
  gl_Position = ToClip(WorldPosition());
}
=== fragment
flat in float v_Light;
void main() { o_Color = vec4(vec3(v_Light), 1.0); }
)";
    TestGame game(setup);
    Quality::Current()->multisampling = 1;  // pixels as they are drawn
    game.Frame();
    auto mesh = Shared<Mesh>::Make();
    std::vector<Vec3> positions;
    std::vector<Vec2> numbers;
    std::vector<uint32_t> triangles;
    for (int i = 0; i < count; ++i) {
      // Quad 0 starts at -750, the left edge of the view. The number runs from 0 to exactly 1, in
      // steps of 1/300 or 1/1499.
      float left = static_cast<float>(i) - 750,
            number = static_cast<float>(i) / static_cast<float>(count - 1);
      auto first = static_cast<uint32_t>(positions.size());
      // The four corners carry the same number, so it doesn't matter which vertex supplies the
      // flat value.
      for (Vec2 corner : {Vec2(0, -8), Vec2(0, 8), Vec2(1, 8), Vec2(1, -8)}) {
        positions.push_back({left + corner.x, corner.y, 5});
        numbers.push_back({number, 0});
      }
      triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    mesh->SetPositions(positions);
    mesh->SetCoordinates(2, numbers);
    mesh->SetTriangles(triangles);
    // Data and packing are set before the upload, because Upload(true) leaves the mesh unreadable,
    // as the next check shows.
    mesh->SetPacked(true);
    mesh->Upload(true);
    EXPECT_FALSE(mesh->IsReadable());
    auto texture = Shared<PixelTexture>::Make(count, PixelTexture::Format::Byte);
    auto material = Shared<Material>::Make(Resources::Load<Shader>("texels.shader"));
    material->SetTexture(ShaderProperty::Id("_PressTex"), texture);
    SceneObject::Create("Quads")->Add<MeshRenderer>([&](MeshRenderer& made) {
      made.SetMesh(mesh);
      made.SetSharedMaterials({material});
    });
    std::span<uint8_t> texels = texture->Texels();
    // Each round draws and captures a frame, so a sample has to do: 43 of the 301 texels and 41 of
    // the 1500.
    for (int i = 0; i<count; i += count> 1000 ? 37 : 7) {
      texels[static_cast<size_t>(i)] = 255;
      texture->Upload();
      game.Frame();
      Picture picture = Capture::Frame();
      // Exactly one lit column means that no neighbour read the same texel. The check after it
      // makes sure that it is the right column.
      int lit = 0;
      for (int x = 0; x < 1500; ++x) lit += picture.At(x, 8).r > 0.5f;
      EXPECT_EQ(lit, 1) << i << " of " << count;
      EXPECT_GT(picture.At(i, 8).r, 0.5f) << i << " of " << count;
      // Goes to the texture with the next round's upload, so that one texel is lit at a time.
      texels[static_cast<size_t>(i)] = 0;
    }
  }
}

// Draws 40 crates one by one, then the same crates as one mesh for each of four materials, and
// compares the two pictures.
TEST(Meshes, CombinedMeshesLookTheSame) {
  TestGame game(PictureScene(R"({"name": "Sun", "rotation": [50, -35, 0],
                                 "components": [{"type": "Sun", "shadowStrength": 0}]})",
                             "", 640, 360));
  game.Frame();
  const int kColor = ShaderProperty::Id("_BaseColor");
  std::vector<Shared<Material>> materials;
  for (Color color : {Color::Red, Color::Green, Color::Blue, Color::Yellow}) {
    materials.push_back(Material::Make("Toon/Lit"));
    materials.back()->SetColor(kColor, color);
    materials.back()->SetFloat(ShaderProperty::Id("_Gloss"), 0);
  }
  std::vector<std::vector<Mesh::Piece>> pieces(4);
  std::vector<Ref<SceneObject>> crates;
  for (int i = 0; i < 40; ++i) {
    Ref<SceneObject> crate = SceneObject::Create("Crate");
    Transform& place = crate->GetTransform();
    // A grid of eight columns and five rows. The integer division gives the row: crate 39 is in
    // row 4, at y = 3.
    place.SetPosition(
        {static_cast<float>(i % 8) * 1.5f - 5.2f, static_cast<float>(i / 8) * 1.5f - 3, 10});
    place.SetEulerAngles({static_cast<float>(i) * 31, static_cast<float>(i) * 17, 0});
    // Every third crate is mirrored, which reverses the winding of its triangles, and every fourth
    // is flattened, which changes the angles of its normals. Combining has to get both right;
    // crate 0 has both at once.
    place.SetLocalScale({i % 3 ? 1.0f : -1.0f, i % 4 ? 1.0f : 0.4f, 1});
    auto look = static_cast<size_t>(i % 4);
    crate->Add<MeshRenderer>([&](MeshRenderer& made) {
      made.SetMesh(Mesh::Builtin("rounded_box"));
      made.SetSharedMaterials({materials[look]});
    });
    // The matrix is taken after position, rotation and scale are set. The combined object is not
    // moved, so this matrix alone puts the crate in its place.
    pieces[look].push_back({Mesh::Builtin("rounded_box"), 0, place.WorldMatrix()});
    crates.push_back(crate);
  }
  game.Frames(2);
  Picture before = Capture::Frame();
  // Hidden crates neither cover the combined meshes nor add to the draw calls counted below.
  for (Ref<SceneObject>& crate : crates) crate->SetActive(false);
  for (size_t i = 0; i < 4; ++i) {
    auto mesh = Shared<Mesh>::Make();
    mesh->Combine(pieces[i]);
    SceneObject::Create("Combined")->Add<MeshRenderer>([&](MeshRenderer& made) {
      made.SetMesh(mesh);
      made.SetSharedMaterials({materials[i]});
    });
  }
  game.Frames(2);
  EXPECT_EQ(DrawStatistics::Last().drawCalls, 4 + 1);  // and the sky
  Picture after = Capture::Frame();
  // Counts channel values, not pixels, so one changed pixel can count several times. Differences
  // of up to 2 are ignored.
  int different = 0;
  for (size_t i = 0; i < before.rgba.size(); ++i)
    different += std::abs(before.rgba[i] - after.rgba[i]) > 2;
  // Edges may fall on the other side of a pixel's middle.
  EXPECT_LT(different, 60);
}

// 16-bit indices reach 65535. Two parts have 60000 vertices and fit; three have 90000 and don't.
TEST(Meshes, IndicesAreLongOnlyWhereNeeded) {
  TestGame game;
  auto part = Shared<Mesh>::Make();
  part->SetPositions(std::vector<Vec3>(30000));
  // Using the last vertex makes the highest index known: in the third part it is 2 * 30000 + 29999
  // = 89999.
  part->SetTriangles({0, 1, 2, 29997, 29998, 29999});
  auto two = Shared<Mesh>::Make(), three = Shared<Mesh>::Make();
  two->Combine({{part}, {part}});
  three->Combine({{part}, {part}, {part}}, Mesh::Merge::OneSubMeshEach);
  EXPECT_FALSE(two->HasLongIndices());
  EXPECT_TRUE(three->HasLongIndices());
  EXPECT_EQ(two->SubMeshCount(), 1);
  EXPECT_EQ(three->SubMeshCount(), 3);
  EXPECT_EQ(three->Triangles(2).back(), 89999u);
}

// Offers one colour for three vertices, an index 3 where 2 is the last, and 15 bytes for 2 * 2
// pixels of four bytes. Each must be refused with an error, and the triangles and the texture's
// size must stay as they were.
TEST(Meshes, RefuseWhatDoesNotFit) {
  TestGame::Setup setup;
  setup.expectedErrors = {"colours", "vertex 3", "takes 16 bytes"};
  TestGame game(setup);
  Mesh mesh;
  mesh.SetPositions({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
  mesh.SetTriangles({0, 1, 2});
  EXPECT_FALSE(mesh.SetColors({Color::Red}));
  EXPECT_FALSE(mesh.SetTriangles({0, 1, 3}));
  EXPECT_EQ(mesh.Triangles().size(), 3u);
  Texture texture;
  EXPECT_FALSE(texture.SetPixels(2, 2, std::vector<uint8_t>(15)));
  EXPECT_EQ(texture.Width(), 0);
}

// Builds a binary glTF by hand whose one triangle names material 99999 though the file lists no
// materials. The number of sub-meshes must not follow that index.
TEST(Meshes, AModelThatCountsItsMaterialsWronglyStaysSmall) {
  std::string text = R"({"asset": {"version": "2.0"}, "buffers": [{"byteLength": 36}],
      "bufferViews": [{"buffer": 0, "byteLength": 36}], "accessors": [
        {"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"}], "meshes": [
        {"primitives": [{"attributes": {"POSITION": 0}, "material": 99999}]}], "nodes": [{"mesh": 0}]})";
  // glTF wants its chunks to end on a multiple of four bytes and JSON to be filled up with spaces.
  text.resize((text.size() + 3) / 4 * 4, ' ');
  const float corners[] = {0, 0, 0, 0, 1, 0, 1, 0, 0};
  const auto length = static_cast<uint32_t>(text.size());
  // The 64 bytes besides the text are the 12-byte header, two chunk heads of 8 bytes and 36 bytes
  // of positions.
  const uint32_t head[] = {0x46546C67, 2, length + 64, length, 0x4E4F534A}, next[] = {36, 0x4E4942};
  // The parameter is a reference to the array, so sizeof gives the size of the whole array and not
  // of a pointer.
  auto bytes = [](const auto& data) {
    return std::string(reinterpret_cast<const char*>(data), sizeof data);
  };
  TestGame game({.files = {{"a.glb", bytes(head) + text + bytes(next) + bytes(corners)}}});
  auto mesh = Resources::Load<Mesh>("a.glb");
  ASSERT_TRUE(mesh);
  EXPECT_LE(mesh->SubMeshCount(), 16);
}

TEST(Meshes, BuiltinMeshesFaceOutward) {
  TestGame game;
  for (const char* name : {"box", "rounded_box", "sphere", "capsule", "cylinder", "cone", "ring",
                           "keycap", "plane", "quad"}) {
    Shared<Mesh> mesh = Mesh::Builtin(name);
    ASSERT_TRUE(mesh) << name;
    const auto& triangles = mesh->Triangles();
    for (size_t i = 0; i < triangles.size(); i += 3) {
      Vec3 a = mesh->Positions()[triangles[i]], b = mesh->Positions()[triangles[i + 1]],
           c = mesh->Positions()[triangles[i + 2]];
      Vec3 normal = mesh->Normals()[triangles[i]] + mesh->Normals()[triangles[i + 1]] +
                    mesh->Normals()[triangles[i + 2]];
      // The winding of a triangle and the sum of its corners' normals must point to the same side.
      // A triangle without area fails too, as its cross product is zero.
      EXPECT_GT(glm::dot(glm::cross(b - a, c - a), normal), 0) << name << " triangle " << i / 3;
    }
  }
}

}  // namespace
