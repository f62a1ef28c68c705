/*
 * Builds a scene with one renderer for each case that the unifier tells apart, runs it for a
 * frame, and checks materials, blocks and the logged count. The unifier's object starts inactive,
 * so that the test can give one renderer a block of its own before OnStart runs.
 */
#include "game/presentation/render/material_instancing_unifier.h"

#include <gtest/gtest.h>

#include "game/testing/small_scene.h"

namespace Game {
namespace {

TEST(MaterialInstancingUnifierTest, VariantsShareOneMaterialAndKeepTheirLook) {
  TestGame::Setup setup = SmallScene({});
  auto material = [](const std::string& values) {
    return R"({"shader": "AutoTiling", "values": {)" + values + "}}";
  };
  setup.files["tiles.material.json"] = material("");
  setup.files["red.material.json"] = material(R"("_Color": "#FF0000", "_TexelsPerUnit": 2)");
  // This one differs in a texture, which is not carried over, so its renderer must keep it.
  setup.files["own.material.json"] = material(R"("_MainTex": "images/star.png")");
  setup.files["other.material.json"] = R"({"shader": "Toon/Lit"})";
  auto box = [](const char* name, const std::string& materials) {
    return std::string(R"({"name": ")") + name +
           R"(", "components": [{"type": "MeshRenderer", "materials": [)" + materials + "]}]},";
  };
  setup.files["a.scene.json"] =
      R"({"objects": [)" + box("Red", R"("red.material.json")") +
      box("Recoloured", R"("red.material.json")") + box("Shared", R"("tiles.material.json")") +
      box("Own picture", R"("own.material.json")") + box("Other", R"("other.material.json")") +
      box("Two", R"("red.material.json", "red.material.json")") +
      R"({"name": "Unifier", "active": false, "components": [
          {"type": "Game.Material_Instancing_Unifier", "_sharedMaterial": "tiles.material.json"}]}]})";
  TestGame game(setup);
  const int color = ShaderProperty::Id("_Color");
  PropertyBlock green;
  green.SetColor(color, {0, 1, 0, 1});
  // A colour set on the renderer must win over the red of its material.
  game.Get<Renderer>("Recoloured")->SetBlock(green);
  // It is the last object in the scene text, hence the last root.
  Scenes::Active()->Roots().back()->SetActive(true);  // the unifier
  game.Frame();

  Shared<Material> shared = game.Get<Renderer>("Shared")->SharedMaterial();
  for (const char* name : {"Red", "Recoloured"}) {
    Ref<Renderer> renderer = game.Get<Renderer>(name);
    EXPECT_EQ(renderer->SharedMaterial(), shared);
    // The 2 comes from the red material and now lives in the block.
    EXPECT_EQ(renderer->Block().GetFloat(ShaderProperty::Id("_TexelsPerUnit")), 2);
  }
  EXPECT_EQ(game.Get<Renderer>("Red")->Block().GetColor(color), (Color{1, 0, 0, 1}));
  EXPECT_EQ(game.Get<Renderer>("Recoloured")->Block().GetColor(color), (Color{0, 1, 0, 1}));
  for (const char* name : {"Own picture", "Other", "Two"})
    EXPECT_NE(game.Get<Renderer>(name)->SharedMaterial(), shared) << name;
  // Six renderers were looked at and two changed. Shared is not counted, because it had that
  // material from the start.
  EXPECT_EQ(game.CountLines("Gom 2/6 renderer về 'tiles.material' trong "), 1);
}

}  // namespace
}  // namespace Game
