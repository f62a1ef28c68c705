/*
 * Checks that a tower of small meshes can be merged into one mesh without a visible change. Tower
 * builds a scene whose tower is switched off, so a test can still change children or settings
 * before the merge happens on activation. The first test compares pictures taken before and after
 * the merge, and the others look at the merged renderer, at what is left of the children, and at
 * the setters alone. Turned, uneven and mirrored transforms are part of the scene, because a merge
 * has to bake them into the vertices.
 */
#include "game/presentation/render/runtime_mesh_combiner.h"

#include <gtest/gtest.h>

#include "engine/render/capture.h"
#include "engine/render/window.h"
#include "engine/testing/picture_scene.h"
#include "game/testing/own_content.h"

namespace Game {
namespace {

// A tower below a turned and unevenly scaled hill; `settings` go to its combiner.
TestGame::Setup Tower(const std::string& settings) {
  // The settings are spliced in right after the component's type, so they must be empty or begin
  // with a comma. The Roof has a scale of -1 in x, which reverses the winding of its triangles.
  TestGame::Setup setup = PictureScene(R"(
    {"name": "Sun", "rotation": [50, -35, 0],
     "components": [{"type": "Sun", "shadowStrength": 0}]},
    {"name": "Hill", "position": [0, -1, 9], "rotation": [0, 30, 10], "scale": [2, 1, 1],
     "children": [{"name": "Tower", "active": false, "rotation": [10, 20, 0], "scale": [0.5, 1, 1],
       "components": [{"type": "Game.RuntimeMeshCombiner")" +
                                           settings + R"(}], "children": [
        {"name": "Base", "components": [
          {"type": "MeshRenderer", "mesh": "builtin/box", "materials": ["red.material.json"]}],
         "children": [
           {"name": "Flag", "position": [0, 2.4, 0], "components": [
             {"type": "MeshRenderer", "mesh": "builtin/cone", "materials": ["red.material.json"]}]}
         ]},
        {"name": "Roof", "position": [0, 1.3, 0], "scale": [-1, 0.6, 1], "rotation": [0, 0, 20],
         "components": [
          {"type": "MeshRenderer", "mesh": "builtin/rounded_box",
           "materials": ["blue.material.json"]}]},
        {"name": "Wing", "position": [1.5, 0, 0], "components": [
          {"type": "MeshRenderer", "mesh": "builtin/cylinder", "materials": ["red.material.json"]}]}
      ]}]})",
                                       "", 320, 240);
  setup.files["red.material.json"] =
      R"({"shader": "Toon/Lit", "values": {"_BaseColor": "#FF5040", "_Gloss": 0}})";
  setup.files["blue.material.json"] =
      R"({"shader": "Toon/Lit", "values": {"_BaseColor": "#4060FF", "_Gloss": 0}})";
  setup.files = OwnContent(std::move(setup.files)).files;
  return setup;
}

TEST(RuntimeMeshCombiner, TheMergedMeshLooksLikeTheChildren) {
  for (const char* settings :
       {"", R"(, "destroyCombinedChildren": true)", R"(, "deactivateCombinedChildren": true)"}) {
    SCOPED_TRACE(settings);
    // Flag is left out by its path, which starts at the tower.
    TestGame game(Tower(std::string(settings) + R"(, "meshFiltersToSkip": ["./Base/Flag"])"));
    Ref<SceneObject> tower = game.Find("Hill/Tower");
    Ref<MeshRenderer> flag = game.Get<MeshRenderer>("Hill/Tower/Base/Flag");
    PropertyBlock green;
    green.SetColor(ShaderProperty::Id("_BaseColor"), Color::Green);
    // The Wing shares the red material with the Base, but this block colours it green, so it needs
    // a submesh of its own.
    game.Get<MeshRenderer>("Hill/Tower/Wing")->SetBlock(green);
    Ref<RuntimeMeshCombiner> combiner = tower->Get<RuntimeMeshCombiner>();
    // The combiner is off while the tower wakes up, so the first picture shows the separate
    // children.
    combiner->SetEnabled(false);
    tower->SetActive(true);
    game.Frames(2);
    Picture before = Capture::Frame();

    combiner->SetEnabled(true);
    game.Frames(2);
    Picture after = Capture::Frame();
    // Counts colour bytes that differ by more than 8. A few may do so, since edges can land
    // slightly differently.
    int different = 0;
    for (size_t i = 0; i < before.rgba.size(); ++i)
      different += std::abs(before.rgba[i] - after.rgba[i]) > 8;
    EXPECT_LT(different, 60);
    Ref<MeshRenderer> merged = tower->Get<MeshRenderer>();
    EXPECT_EQ(merged->SharedMaterials().size(), 3u);  // red, blue, and red seen as green
    EXPECT_EQ(merged->GetMesh()->SubMeshCount(), 3);
    // Base, the parent of Flag, is merged and in one run destroyed, yet the skipped child must
    // stay alive and visible.
    EXPECT_TRUE(flag && flag->IsActiveAndEnabled());
    EXPECT_FALSE(merged->CastsShadow());

    // It happens once, also for a copy.
    Shared<Mesh> mesh = merged->GetMesh();
    combiner->SetEnabled(false);
    combiner->SetEnabled(true);
    EXPECT_EQ(merged->GetMesh(), mesh);
    EXPECT_EQ(Clone(merged)->GetMesh(), mesh);
  }
}

TEST(RuntimeMeshCombiner, MergesAllUnderOneMaterial) {
  TestGame::Setup setup = Tower(
      R"(, "createMultiMaterialMesh": false, "combineInactiveChildren": false,
           "setLayerAfterCombine": "Sky|Ground", "setShadowAfterCombine": "On")");
  // The order here gives the numbers Default 0, Ground 1 and Sky 2. From "Sky|Ground" the tower is
  // expected to take 1, the lower of the two.
  setup.files["project.json"] =
      R"({"type": "ProjectSettings", "scenes": ["a.scene.json"],
          "layers": ["Default", "Ground", "Sky"]})";
  TestGame game(setup);
  // With combineInactiveChildren off, the Roof's rounded box must be missing from the vertex sum
  // below.
  game.Find("Hill/Tower/Roof")->SetActive(false);
  Ref<SceneObject> tower = game.Find("Hill/Tower");
  tower->SetActive(true);
  // No frame has run yet: the merge happens within SetActive.
  Ref<MeshRenderer> merged = tower->Get<MeshRenderer>();
  ASSERT_EQ(merged->SharedMaterials().size(), 1u);
  EXPECT_EQ(merged->SharedMaterial()->Name(), "red.material");
  EXPECT_EQ(merged->GetMesh()->VertexCount(), Mesh::Builtin("box")->VertexCount() +
                                                  Mesh::Builtin("cone")->VertexCount() +
                                                  Mesh::Builtin("cylinder")->VertexCount());
  EXPECT_EQ(tower->Layer(), 1);
  EXPECT_TRUE(merged->CastsShadow());
}

TEST(RuntimeMeshCombiner, CanDestroyChildrenWhileTheirSceneBegins) {
  TestGame::Setup setup =
      Tower(R"(, "destroyCombinedChildren": true, "meshFiltersToSkip": ["./Base/Flag"])");
  std::string& scene = setup.files["a.scene.json"];
  // The first match is the Tower's own flag, and 15 is the length of the replaced text. The tower
  // is now active from the start, so it merges while the scene is still being set up.
  scene.replace(scene.find(R"("active": false)"), 15, R"("active": true)");
  TestGame game(setup);
  game.Frame();
  // Base, Roof and Wing are gone, and Flag has moved up from Base to the tower.
  EXPECT_EQ(game.Find("Hill/Tower")->GetTransform().ChildCount(), 1);
  EXPECT_TRUE(game.Get<MeshRenderer>("Hill/Tower/Flag")->IsActiveAndEnabled());
  EXPECT_GT(game.Get<MeshRenderer>("Hill/Tower")->GetMesh()->VertexCount(), 0);
}

TEST(RuntimeMeshCombiner, MergedChildrenAreEitherSwitchedOffOrDestroyed) {
  RuntimeMeshCombiner combiner;
  // Turning one choice on turns the other off, while turning one off leaves the other as it was.
  combiner.SetDestroyCombinedChildren(true);
  EXPECT_FALSE(combiner.DeactivateCombinedChildrenMeshRenderers());
  combiner.SetDeactivateCombinedChildren(false);
  EXPECT_TRUE(combiner.DestroyCombinedChildren());
  combiner.SetDeactivateCombinedChildren(true);
  EXPECT_FALSE(combiner.DestroyCombinedChildren());
}

}  // namespace
}  // namespace Game
