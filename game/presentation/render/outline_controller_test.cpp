/*
 * Tests the choice between effect, shader and baked mesh, and the stencil values an outline needs.
 * ModelOn builds one scene with a model for each way, and the graphics name given to it decides
 * whether the device counts as high-end. The tests then switch outlines through the public methods
 * and read the results back from the effect, the materials and the scene objects.
 */
#include "game/presentation/render/outline_controller.h"

#include <gtest/gtest.h>

#include "engine/render/renderer.h"
#include "game/testing/small_scene.h"

namespace Game {
namespace {

const int kOutline = ShaderProperty::Id("_Outline"), kWidth = ShaderProperty::Id("_OutlineWidth");

TestGame::Setup ModelOn(const char* graphicsName) {
  DeviceFacts facts;
  facts.graphicsName = graphicsName;
  TestGame::Setup setup = SmallScene({.device = facts});
  // Only the first material has a shader name with the "Toon/" prefix, so only it may be treated
  // as an outline material; Body carries both.
  setup.files["toy.material.json"] = R"({"shader": "Toon/Lit"})";
  setup.files["plain.material.json"] = R"({"shader": "Unlit"})";
  // Model has an effect and toon materials, Plain has toon materials alone, and Baked has a baker
  // that names its inactive child Line.
  setup.files["a.scene.json"] = R"({"objects": [
      {"name": "Model", "components": [{"type": "Game.OutlineController"}, {"type": "Highlight"}],
       "children": [{"name": "Body", "components": [{"type": "MeshRenderer",
           "materials": ["toy.material.json", "plain.material.json"]}]}]},
      {"name": "Plain", "components": [{"type": "Game.OutlineController"}],
       "children": [{"name": "Skin", "components": [{"type": "MeshRenderer",
           "materials": ["toy.material.json"]}]}]},
      {"name": "Baked", "components": [{"type": "Game.OutlineController"},
          {"type": "Game.OutlineMeshBaker", "_saveFolder": "A\\B//", "_outlineObject": "./Line"}],
       "children": [{"name": "Line", "active": false}]}]})";
  return setup;
}

TEST(OutlineControllerTest, HighEndDevicesUseTheEffectOthersTheShaderOrABakedMesh) {
  for (bool isHigh : {true, false}) {
    TestGame game(ModelOn(isHigh ? "Adreno 740" : "Adreno 619"));
    Ref<OutlineController> outline = game.Get<OutlineController>("Model");
    Ref<Highlight> effect = game.Get<Highlight>("Model");
    Ref<Renderer> body = game.Get<Renderer>("Model/Body");
    // Taken before the outline is switched on, since the renderer may hold its own copy of the
    // material afterwards.
    Shared<Material> shared = body->SharedMaterial();

    outline->SetActive(true);
    // Set after switching on, so the width has to reach an outline that is already showing.
    // Whichever way is not in use must keep its 0.05.
    outline->SetOutlineWidth(0.2f);
    EXPECT_EQ(effect->IsEnabled(), isHigh);
    EXPECT_EQ(effect->IsHighlighted(), isHigh);
    EXPECT_EQ(effect->Width(), isHigh ? 0.2f : 0.05f);
    EXPECT_EQ(body->SharedMaterial()->GetFloat(kOutline), isHigh ? 0 : 1);
    EXPECT_EQ(body->SharedMaterial()->GetFloat(kWidth), isHigh ? 0.05f : 0.2f);
    EXPECT_EQ(shared->GetFloat(kOutline), 0);  // other models keep their look
    outline->SetActive(false);
    EXPECT_FALSE(effect->IsEnabled());
    EXPECT_EQ(body->SharedMaterial()->GetFloat(kOutline), 0);

    // Plain has no Highlight, so the shader draws its outline on the high-end device too.
    game.Get<OutlineController>("Plain")->SetActive(true);
    EXPECT_EQ(game.Get<Renderer>("Plain/Skin")->SharedMaterial()->GetFloat(kOutline), 1);

    // The controller got Line from the baker when it was created; no test code hands it over.
    game.Get<OutlineController>("Baked")->SetActive(true);
    EXPECT_TRUE(game.Find("Baked/Line")->ActiveSelf());
    game.Get<OutlineController>("Baked")->SetActive(false);
    EXPECT_FALSE(game.Find("Baked/Line")->ActiveSelf());
    EXPECT_EQ(game.Get<OutlineMeshBaker>("Baked")->SavePath(), "A/B/Outline_Combined.asset");
  }
}

TEST(OutlineControllerTest, OutlinesAroundAModelGetAStencilGroup) {
  TestGame::Setup setup = ModelOn("Adreno 619");
  // Comparison 6 asks for an outline around the model only. Switching on must then turn group 0
  // into 1 and pass operation 0 into 2.
  setup.files["shaders/stencil.shader"] = R"({"name": "Toon/Stencil", "properties": {
      "_Outline": 0, "_OutlineComp": 6, "_OutlineGroup": 0, "_OutlinePass": 0}})";
  setup.files["toy.material.json"] = R"({"shader": "Toon/Stencil"})";
  TestGame game(setup);
  game.Get<OutlineController>("Plain")->SetActive(true);
  Shared<Material> material = game.Get<Renderer>("Plain/Skin")->SharedMaterial();
  EXPECT_EQ(material->GetFloat(ShaderProperty::Id("_OutlineGroup")), 1);
  EXPECT_EQ(material->GetFloat(ShaderProperty::Id("_OutlinePass")), 2);
}

}  // namespace
}  // namespace Game
