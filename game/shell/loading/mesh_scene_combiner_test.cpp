/*
 * Builds small scenes from JSON text and code, lets the combiner work in them and compares the
 * outcome with what stood there before: the picture, the number of draw calls, which renderers are
 * still enabled and which "[Combined]" objects have appeared. Crate writes the JSON of one box and
 * AddMaterials the files it refers to, so a material passed to Crate has to be one of those that
 * AddMaterials makes. Where a test needs objects prepared in code, its combiner begins inactive
 * and is activated or called once they are ready.
 */
#include "game/shell/loading/mesh_scene_combiner.h"

#include <gtest/gtest.h>

#include "engine/core/resources.h"
#include "engine/render/capture.h"
#include "engine/render/detail_group.h"
#include "engine/render/window.h"
#include "engine/testing/picture_scene.h"
#include "game/presentation/render/mesh_combiner.h"
#include "game/testing/own_content.h"
#include "game/towers/camo_tower/morph_platform.h"

namespace Game {
namespace {

// The shadows have no strength because merged scenery receives none; with visible shadows the
// pictures before and after would differ for that reason alone.
const std::string kSun = R"({"name": "Sun", "rotation": [50, -35, 0],
                             "components": [{"type": "Sun", "shadowStrength": 0}]})";

// Call this before the TestGame is made from the setup, since it only fills in files.
void AddMaterials(TestGame::Setup& setup) {
  setup.files = OwnContent(std::move(setup.files)).files;
  for (auto [name, color] : {std::pair("red", "#FF5040"), {"blue", "#4060FF"}, {"grey", "#909090"}})
    setup.files[std::string(name) + ".material.json"] =
        std::string(R"({"shader": "Toon/Lit", "values": {"_Gloss": 0, "_BaseColor": ")") + color +
        "\"}}";
  // The Decoration layer has to be declared here for the "Leaf" case further down, which puts a
  // crate on it.
  setup.files["project.json"] = R"({"type": "ProjectSettings", "scenes": ["a.scene.json"],
                                    "layers": ["Default", "Decoration"]})";
}

// Both `more` and `components` are pasted in as raw JSON and must begin with a comma unless empty.
// `components` lands inside the component list, after the renderer; `more` lands after that list,
// as further fields of the object such as its layer or children.
std::string Crate(const std::string& name, const std::string& more = "",
                  const std::string& components = "", const std::string& material = "red") {
  return R"({"name": ")" + name + R"(", "components": [{"type": "MeshRenderer",
      "mesh": "builtin/box", "materials": [")" +
         material + R"(.material.json"]})" + components + "]" + more + "}";
}

TEST(MeshSceneCombiner, ChangesNothingButTheNumberOfDrawCalls) {
  for (bool belowOne : {false, true}) {
    SCOPED_TRACE(belowOne ? "below a component" : "of the scene");
    // Town is turned and stretched unevenly, so houses that have their own rotation end up
    // sheared. A merge that took only position, rotation and scale from them would show in the
    // picture.
    TestGame::Setup setup = PictureScene(
        kSun + R"(, {"name": "Town", "rotation": [0, 0, 5], "scale": [1, 1.2, 1]})", "", 640, 360);
    AddMaterials(setup);
    TestGame game(setup);
    game.Frame();
    Transform* town = &game.Find("Town")->GetTransform();
    const char* meshes[] = {"box", "rounded_box", "cone", "cylinder", "sphere"};
    for (int i = 0; i < 40; ++i) {
      Ref<SceneObject> house = SceneObject::Create("House", town);
      Transform& place = house->GetTransform();
      // Eight columns and five rows, 1.5 apart: house 13 is in column 5 of row 1, at x = 5 * 1.5 -
      // 5.2 = 2.3 and y = 1 * 1.5 - 3 = -1.5.
      place.SetPosition(
          {static_cast<float>(i % 8) * 1.5f - 5.2f, static_cast<float>(i / 8) * 1.5f - 3, 10});
      place.SetEulerAngles({static_cast<float>(i) * 31, static_cast<float>(i) * 17, 0});
      // Every third house is mirrored, which reverses the winding of its triangles, and every
      // fourth is flattened. House 12 is both, with a scale of (-1, 0.4, 1).
      place.SetLocalScale({i % 3 ? 1.0f : -1.0f, i % 4 ? 1.0f : 0.4f, 1});
      auto show = [&](const Ref<SceneObject>& object, const char* mesh) {
        return object->Add<MeshRenderer>([&](MeshRenderer& made) {
          made.SetMesh(Mesh::Builtin(mesh));
          made.SetSharedMaterials(
              {Resources::Load<Material>(i % 2 ? "red.material.json" : "blue.material.json")});
          PropertyBlock block;
          block.SetColor(ShaderProperty::Id("_BaseColor"), Color::Yellow);
          // Even houses are red and odd ones blue, and every fifth is tinted yellow through its
          // block. House 10 is yellow on the red material and house 5 yellow on the blue one,
          // which makes four groups in all.
          if (i % 5 == 0) made.SetBlock(block);
        });
      };
      Ref<MeshRenderer> fine = show(house, meshes[i % 5]);
      // Houses 0, 7, 14, 21, 28 and 35 go on to get a detail group with two levels.
      if (i % 7) continue;
      // From afar it would be a plain box.
      Ref<MeshRenderer> coarse = show(SceneObject::Create("Coarse", &place), "box");
      house->Add<DetailGroup>([&](DetailGroup& made) {
        made.SetLevels({{0.01f, {fine}}, {0, {coarse}}});
      });
    }
    game.Frames(2);
    Picture before = Capture::Frame();
    int calls = DrawStatistics::Last().drawCalls;

    if (belowOne)
      town->Owner().Add<MeshCombiner>();
    else
      SceneObject::Create("Combiner")->Add<MeshSceneCombiner>();
    game.Frames(8);  // one group in each at least
    Picture after = Capture::Frame();
    int different = 0;
    // This counts colour channels, not pixels, so one changed pixel can add several. Differences
    // of up to 8 steps are passed over as rounding.
    for (size_t i = 0; i < before.rgba.size(); ++i)
      different += std::abs(before.rgba[i] - after.rgba[i]) > 8;
    EXPECT_LT(different, 100);
    EXPECT_EQ(DrawStatistics::Last().drawCalls, 4 + 1);  // two materials, two colours; and the sky
    // Shows that the scene took more draws before; otherwise the count above could be right
    // without any merge.
    EXPECT_GT(calls, 10);
  }
}

TEST(MeshSceneCombiner, LeavesOutWhatMayMoveOrStandsAlone) {
  struct Case {
    const char* name;
    std::string object;
    bool merged;
  };
  // Given to objects that must stay out, to show that the exclusion reaches what is below them.
  const std::string child = R"(, "children": [)" + Crate("Child") + "]";
  // A row with an empty object adds nothing to the scene; it checks a child that an earlier row
  // has brought along.
  const Case cases[] = {
      {"Crate", Crate("Crate"), true},
      {"Recoloured", Crate("Recoloured"), false},  // the only one of its colour
      {"Alone", Crate("Alone", "", "", "grey"), false},
      {"Ground", Crate("Ground", child, R"(, {"type": "Game.Tag_SkipMeshSceneCombiner"})"), false},
      {"Ground/Child", "", false},
      {"Leaf", Crate("Leaf", R"(, "layer": "Decoration")" + child), false},
      {"Leaf/Child", "", false},
      {"Dice", Crate("Dice", "", R"(, {"type": "RigidBody"})"), false},
      {"Lift", Crate("Lift", "", R"(, {"type": "Parlex.Utilities.Animations.AnimationSequence"})"),
       false},
      {"Glass", Crate("Glass", "", R"(, {"type": "Game.PlatformFade"})"), false},
      {"Excluded", Crate("Excluded", child), false},
      {"Excluded/Child", "", false},
      {"Chameleon", Crate("Chameleon"), false},
      {"Closed/Off", R"({"name": "Closed", "active": false, "children": [)" + Crate("Off") + "]}",
       false},
      {"Two", R"({"name": "Two", "components": [{"type": "MeshRenderer", "mesh": "builtin/box",
                  "materials": ["red.material.json", "red.material.json"]}]})",
       false},
      {"Levels",
       R"({"name": "Levels", "components": [{"type": "DetailGroup", "levels": [
           {"threshold": 0.5, "renderers": ["./Fine", "./Odd"]}, {"renderers": ["./Coarse"]}]}],
           "children": [)" +
           Crate("Fine") + "," + Crate("Odd", "", "", "blue") + "," + Crate("Coarse") + "]}",
       true},
      {"Levels/Fine", "", true},
      {"Levels/Odd", "", false},
  };
  std::string objects;
  for (const Case& one : cases)
    if (!one.object.empty()) objects += one.object + ",";
  TestGame::Setup setup;
  AddMaterials(setup);
  setup.files["a.scene.json"] = R"({"objects": [)" + objects + R"(
      {"name": "Scene", "children": [{"name": "Combiner", "active": false, "components": [
        {"type": "Game.MeshSceneCombiner", "_excludeRoots": ["Excluded"]}]}]}]})";
  TestGame game(setup);
  // These two changes are made in code while the combiner is still inactive. They have to come
  // before its activation, or it would judge the objects without them.
  game.Find("Chameleon")->Add<MorphPlatform>();
  PropertyBlock block;
  block.SetColor(ShaderProperty::Id("_BaseColor"), Color::Yellow);
  game.Get<MeshRenderer>("Recoloured")->SetBlock(block);
  game.Find("Scene/Combiner")->SetActive(true);
  game.Frames(2);
  for (const Case& one : cases) {
    Ref<MeshRenderer> renderer = game.Get<MeshRenderer>(one.name);
    ASSERT_TRUE(renderer || std::string(one.name) == "Levels") << one.name;
    // "Levels" has no renderer of its own, so the left side is false there, which agrees with its
    // `merged` being true.
    EXPECT_EQ(renderer && renderer->IsEnabled(), !one.merged) << one.name;
  }
  EXPECT_FALSE(game.Get<DetailGroup>("Levels")->IsEnabled());
  // The coarse level is switched off without being merged: once the detail group is off, nothing
  // else would hide it and it would be drawn over the fine one.
  EXPECT_FALSE(game.Get<MeshRenderer>("Levels/Coarse")->IsEnabled());
  Ref<MeshRenderer> merged = game.Get<MeshRenderer>("[Combined] red.material");
  ASSERT_TRUE(merged);
  // The two boxes are Crate and Levels/Fine. If the coarse level had been merged as well, there
  // would be three.
  EXPECT_EQ(merged->GetMesh()->VertexCount(), 2 * Mesh::Builtin("box")->VertexCount());
  EXPECT_FALSE(merged->ReceivesShadow());
}

TEST(MeshSceneCombiner, SharesItsWorkOverFrames) {
  TestGame::Setup setup;
  AddMaterials(setup);
  std::string objects;
  for (const char* material : {"red", "blue", "grey"})
    for (int i = 0; i < 2; ++i) objects += Crate(material, "", "", material) + ",";
  setup.files["a.scene.json"] = R"({"objects": [)" + objects + R"(
      {"name": "Scene", "children": [{"name": "Combiner", "active": false, "components": [
        {"type": "Game.MeshSceneCombiner"}]}]}]})";
  TestGame game(setup);
  Ref<MeshSceneCombiner> combiner = game.Get<MeshSceneCombiner>("Scene/Combiner");
  std::vector<float> reported;
  auto report = [&](float share) { reported.push_back(share); };
  // With so small a budget a single group uses up the frame. The first one is dealt with inside
  // the call, hence one report before any frame has run.
  Task<> merge = combiner->CombineAsync(report, 1e-6f);
  EXPECT_EQ(reported.size(), 1u);
  // Its group was already collected and now has a single crate left, which isn't worth merging.
  DestroyNow(game.Find("blue"));  // the other blue crate stays as it is
  game.Frames(5);
  EXPECT_TRUE(merge.IsDone());
  // Three groups give a third each, and the end is reported once more. The blue group counts
  // although nothing came of it.
  EXPECT_EQ(reported, (std::vector{1 / 3.0f, 2 / 3.0f, 1.0f, 1.0f}));
  EXPECT_TRUE(game.Find("[Combined] grey.material"));
  EXPECT_FALSE(game.Find("[Combined] blue.material"));

  // A caller that waits for the merge goes on when the combiner is destroyed.
  game.Get<MeshRenderer>("red")->SetEnabled(true);
  merge = combiner->CombineAsync(report, 1e-6f);
  // The merge is now waiting for a later frame, so the combiner is destroyed in the middle of it.
  EXPECT_TRUE(merge.IsRunning());
  DestroyNow(game.Find("Scene/Combiner"));
  game.Frames(2);
  EXPECT_TRUE(merge.IsDone());
}

TEST(MeshSceneCombiner, PassesOverBrokenMeshesOfBakedGroups) {
  TestGame::Setup setup;
  AddMaterials(setup);
  // A and B are listed in both groups, the first of which names no material. D is in neither.
  setup.files["a.scene.json"] = R"({"objects": [)" + Crate("A") + "," + Crate("B") + "," +
                                Crate("C") + "," + Crate("D") + R"(,
      {"name": "Scene", "children": [{"name": "Combiner", "active": false, "components": [
        {"type": "Game.MeshSceneCombiner", "_bakedGroups": [{"renderers": ["A", "B"]},
          {"material": "red.material.json", "renderers": ["A", "B", "C"]}]}]}]}]})";
  TestGame game(setup);
  // After Upload(true) the vertices can't be read back. B therefore can't be merged and has to
  // stay enabled, or it would vanish from the scene.
  auto unreadable = Shared<Mesh>::Make();
  unreadable->Combine({{Mesh::Builtin("box")}});
  unreadable->Upload(true);
  game.Get<MeshRenderer>("B")->SetMesh(unreadable);
  game.Find("Scene/Combiner")->SetActive(true);
  game.Frames(2);
  EXPECT_FALSE(game.Get<MeshRenderer>("A")->IsEnabled());
  EXPECT_TRUE(game.Get<MeshRenderer>("B")->IsEnabled());
  EXPECT_FALSE(game.Get<MeshRenderer>("C")->IsEnabled());
  EXPECT_TRUE(game.Get<MeshRenderer>("D")->IsEnabled());  // was not chosen
  // B is listed twice but may be reported only once.
  EXPECT_EQ(game.CountLines("cannot be read"), 1);
}

}  // namespace
}  // namespace Game
