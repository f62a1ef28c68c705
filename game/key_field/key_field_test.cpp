#include <map>
#include <set>

#include "engine/core/clock.h"
#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/random.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/capture.h"
#include "engine/render/window.h"
#include "engine/testing/count_allocations.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/keyboard.h"
#include "game/key_field/keyboard_manager.h"
#include "game/key_field/press_tracker.h"
#include "game/obstacles/platform/platform_fade.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/testing/own_content.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// A scene of its own with the game's keys. Fields build themselves in the first frame.
struct KeyFields : TestGame {
  explicit KeyFields(const std::string& objects, ScreenMode screen = ScreenMode::None)
      : TestGame(SetupFor(objects, screen)) {}

  static std::string Field(const std::string& name, const Vec3& place, const IVec2& size,
                           const std::string& more = "", const std::string& components = "") {
    auto number = [](auto value) { return std::to_string(value); };
    return R"({"name": ")" + name + R"(", "position": [)" + number(place.x) + ", " +
           number(place.y) + ", " + number(place.z) +
           R"(], "components": [{"type": "Game.Keyboard", "_colors": ["#FF5050", "#50FF50", "#5050FF"],
              "_layoutGrid": {"_fieldSize": [)" +
           number(size.x) + ", " + number(size.y) + "]" + more + "}}" + components + "]}";
  }

  static Setup SetupFor(const std::string& objects, ScreenMode screen) {
    std::map<std::string, std::string> files{{"a.scene.json", R"({"objects": [)" + objects + "]}"}};
    std::vector<std::string> paths{"course/key.template.json",
                                   "course/key.material.json",
                                   "course/key_letter.material.json",
                                   "course/key_field.material.json",
                                   "models/keycap.glb",
                                   "models/keycap_fine.glb"};
    files["clicks.json"] = R"({"type": "Game.ZTL_Key_Asset", "_sfx": [
        "audio/key_click_1.json", "audio/key_click_2.json",
        "audio/key_click_3.json", "audio/key_click_4.json"]})";
    files["Parlex/ConfigAssets/Game.Factory_Keyboard.json"] = R"({
        "type": "Game.Factory_Keyboard", "_keyPrefab": "course/key.template.json",
        "_keyHighQualityMesh": "models/keycap_fine.glb",
        "_keyMaterial": "course/key_field.material.json", "_keyFadeShader": "Key/Field",
        "_keys": ["clicks.json", "silence.json"], "_keyDefault": "clicks.json"})";
    files["silence.json"] = R"({"type": "Game.ZTL_Key_Asset", "_type": "Clacky"})";
    files["Parlex/ConfigAssets/Game.Factory_PaintKeyboard.json"] =
        R"({"type": "Game.Factory_PaintKeyboard", "_defaultColor": "#FFFFFF00"})";
    files["Parlex/ConfigAssets/Game.Factory_Audio.json"] = R"({"type": "Game.Factory_Audio"})";
    for (std::string number : {"1", "2", "3", "4"}) {
      paths.push_back("audio/key_click_" + number + ".json");
      paths.push_back("sounds/key_click_" + number + ".ogg");
    }
    for (const std::string& path : paths)
      files[path] = Files::ReadText(TestGame::ProjectFolder() + "/content/" + path).value_or("");
    Setup setup = OwnContent(std::move(files));
    setup.screen = screen;
    setup.width = setup.height = 256;
    return setup;
  }

  static std::set<int> PressedKeys(const Keyboard& field) {
    std::set<int> pressed;
    for (int key = 0; key < field.KeyCount(); ++key)
      if (field.GetKeyPressAmount01(key) > 0) pressed.insert(key);
    return pressed;
  }
  static int Byte(const Keyboard& field, int key) {
    return static_cast<int>(std::lround(field.GetKeyPressAmount01(key) * 255));
  }
};

struct TestRunner : Component, IKB_SpeedSource {
  float speed = 4.5f;
  bool isPlayer = true;
  float circle = 0;  // radius of the circle that it runs in, in metres
  Vec3 middle;

  void OnUpdate() override {
    if (circle == 0) return;
    float angle = static_cast<float>(Clock::Time()) * speed / circle;
    GetTransform().SetPosition(middle + circle * Vec3(std::cos(angle), 0, std::sin(angle)));
  }
  float CurrentSpeedMax() override { return speed; }
  float BaseSpeedMax() override { return 4.5f; }
  bool IsPlayer() override { return isPlayer; }
};

// A foot that presses keys.
Ref<TestRunner> MakeRunner(const Vec3& place) {
  Ref<SceneObject> object = SceneObject::Create("Runner");
  object->GetTransform().SetPosition(place);
  object->Add<RigidBody>([](RigidBody& body) { body.SetKinematic(true); });
  object->Add<SphereCollider>([](SphereCollider& foot) {
    foot.SetTrigger(true);
    foot.SetRadius(0.5f);
  });
  auto runner = object->Add<TestRunner>([&](TestRunner& made) { made.middle = place; });
  object->Add<Keyboard_Vertex_CharacterPressTracker>();
  return runner;
}

// ---- Layout

struct PlanCase {
  IVec2 size;
  size_t count;
  Keyboard_Chunk_Planner::Rect first, last;
};
void PrintTo(const PlanCase& given, std::ostream* out) {
  *out << given.size.x << " x " << given.size.y;
}
class KeyFieldPlanTest : public testing::TestWithParam<PlanCase> {};

TEST_P(KeyFieldPlanTest, CutsLargeGrids) {
  const PlanCase& wanted = GetParam();
  auto plan = Keyboard_Chunk_Planner::Plan(wanted.size, 256);
  ASSERT_EQ(plan.size(), wanted.count);
  EXPECT_EQ(plan.front(), wanted.first);
  EXPECT_EQ(plan.back(), wanted.last);
  int keys = 0;
  for (const auto& part : plan) {
    EXPECT_LE(part.Rows * part.Cols, 256);
    keys += part.Rows * part.Cols;
  }
  EXPECT_EQ(keys, wanted.size.x * wanted.size.y);
}
INSTANTIATE_TEST_SUITE_P(, KeyFieldPlanTest,
                         testing::Values(PlanCase{{16, 16}, 1, {0, 0, 16, 16}, {0, 0, 16, 16}},
                                         PlanCase{{17, 16}, 2, {0, 0, 8, 17}, {8, 0, 8, 17}},
                                         PlanCase{{100, 10}, 4, {0, 0, 10, 25}, {0, 75, 10, 25}},
                                         PlanCase{{300, 10}, 12, {0, 0, 10, 25}, {0, 275, 10, 25}},
                                         PlanCase{{10, 300}, 12, {0, 0, 25, 10}, {275, 0, 25, 10}},
                                         PlanCase{
                                             {300, 300}, 361, {0, 0, 15, 15}, {284, 284, 16, 16}}),
                         [](const auto& tested) {
                           const IVec2& size = tested.param.size;
                           return std::to_string(size.x) + "x" + std::to_string(size.y);
                         });

TEST(KeyFieldTest, EveryKeyIsFoundAtItsPlace) {
  KeyFields game(KeyFields::Field("Whole", {3, 0, 0}, {12, 10}) + "," +
                 KeyFields::Field("Forward", {30, 0, 0}, {12, 10}, R"(, "_reverseSpawn": false)") +
                 "," + KeyFields::Field("Large", {60, 0, 0}, {20, 20}));
  game.Frame();
  int fields = 0;
  for (const Ref<Keyboard>& field : Scenes::FindAll<Keyboard>()) {
    EXPECT_TRUE(field->IsRuntimeBaked());
    Vec3 place;
    Quat rotation;
    if (field->Owner().Name() == "Large") {
      EXPECT_FALSE(field->TryGetKeyWorldPose(0, place, rotation));  // its parts have the keys
      continue;
    }
    ++fields;
    for (int key = 0; key < field->KeyCount(); ++key) {
      ASSERT_TRUE(field->TryGetKeyWorldPose(key, place, rotation));
      ASSERT_EQ(field->GetKeyIndexFromWorld(place), key);
    }
    EXPECT_FALSE(field->TryGetKeyWorldPose(field->KeyCount(), place, rotation));
    // Key 0 is at -x and +z.
    field->TryGetKeyWorldPose(0, place, rotation);
    EXPECT_EQ(field->GetKeyIndexFromWorld(place - Vec3(0.44f, 0, 0)), 0);
    EXPECT_EQ(field->GetKeyIndexFromWorld(place - Vec3(0.46f, 0, 0)), -1);
    EXPECT_EQ(field->GetKeyIndexFromWorld(place + Vec3(0.9f, 0, -0.9f)), field->FieldSize().x + 1);
  }
  EXPECT_EQ(fields, 4);
}

TEST(KeyFieldTest, KeysLieOnTheSlopeOfASurface) {
  KeyFields game(R"({"name": "Hill", "rotation": [0, 0, 30], "scale": [10, 1, 10],
      "components": [{"type": "MeshRenderer", "mesh": "builtin/plane"}]},
    {"name": "Keys", "components": [{"type": "Game.Keyboard", "_layoutMode": "Surface",
      "_layoutSurface": {"_surface": "Hill", "_embedScale": 0}}]})");
  game.Frame();
  Ref<Keyboard> field = game.Get<Keyboard>("Keys");
  ASSERT_GT(field->KeyCount(), 50);
  Vec3 first, second;
  Quat turn;
  ASSERT_TRUE(field->TryGetKeyWorldPose(0, first, turn));
  ASSERT_TRUE(field->TryGetKeyWorldPose(1, second, turn));
  float slope = std::tan(glm::radians(30.0f));
  EXPECT_NEAR(first.y, first.x * slope, 0.001f);
  EXPECT_NEAR((turn * kUp).y, std::cos(glm::radians(30.0f)), 0.001f);
  float step = second.x - first.x;
  int columns = ToInt(std::floor(10 * std::cos(glm::radians(30.0f)) / step)) + 1;
  EXPECT_EQ(field->KeyCount(), columns * (ToInt(std::floor(10 / step)) + 1));

  // With no key in reach, the nearest one is pressed.
  field->RequestPressAtWorld(
      {.place = first + Vec3(0.45f * step, 0, 0.48f * step), .downSpeed = 10});
  game.Frame();
  EXPECT_EQ(KeyFields::PressedKeys(*field), std::set<int>{0});
}

// ---- Letters and colours

// Sees the first 16 rows of a field.
constexpr char kCameraAbove[] = R"({"name": "Camera", "position": [0, 9, 0],
    "rotation": [90, 0, 0],
    "components": [{"type": "Camera", "isMain": true, "clear": "Color", "background": "#000000",
                    "orthographic": true, "orthographicSize": 7.2}]})";

Picture LookDownOn(const std::string& field) {
  KeyFields game(field + "," + kCameraAbove, ScreenMode::OffScreen);
  game.Frames(3);
  return Capture::Frame();
}

int CountDifferent(const Picture& a, const Picture& b) {
  int different = 0;
  for (size_t i = 0; i < a.rgba.size(); ++i) different += std::abs(a.rgba[i] - b.rgba[i]) > 8;
  return different;
}

TEST(KeyFieldTest, DistantKeysAreBlocksOfTheSameSize) {
  using Keyboard_Mesh_Math::GridKeyVertex;
  std::vector<GridKeyVertex> key;
  for (float x : {-1.0f, 1.0f})
    for (float z : {-1.0f, 1.0f}) {
      key.push_back({{x, 0, z}, kUp, {}, {}, false});
      key.push_back({{x * 0.7f, 1, z * 0.7f}, kUp, {}, {}, true});
    }
  const auto block = Keyboard_Mesh_Math::BuildFarKeyTemplate(key);
  ASSERT_EQ(block.size(), 30u);
  for (size_t i = 0; i < block.size(); i += 3) {
    Vec3 middle = (block[i].position + block[i + 1].position + block[i + 2].position) / 3.0f;
    Vec3 outward = glm::cross(block[i + 1].position - block[i].position,
                              block[i + 2].position - block[i].position);
    EXPECT_GT(glm::dot(outward, middle - Vec3(0, 0.5f, 0)), 0) << "faces inwards, corner " << i;
  }
  for (const GridKeyVertex& corner : block) {
    float reach = corner.position.y > 0.5f ? 0.7f : 1;
    EXPECT_FLOAT_EQ(std::abs(corner.position.x), reach);
    EXPECT_FLOAT_EQ(std::abs(corner.position.z), reach);
  }
}

TEST(KeyFieldTest, ASeedGivesTheSameKeysToFieldsInParts) {
  const std::string order = R"(, "_reverseSpawn": false)";
  Picture whole = LookDownOn(KeyFields::Field("Whole", {0, 0, 0}, {16, 16}, order));
  // One row more makes two parts; its first 16 rows lie where the whole field's are.
  Picture parts = LookDownOn(KeyFields::Field("Parts", {0, 0, -0.45f}, {16, 17}, order));
  Picture others = LookDownOn(KeyFields::Field("Others", {0, 0, 0}, {16, 16}));
  ASSERT_FALSE(whole.IsEmpty());
  EXPECT_LT(CountDifferent(whole, parts), 100);
  EXPECT_GT(CountDifferent(whole, others), 50000);
}

TEST(KeyFieldTest, BuildingUsesNoneOfTheGamesRandomNumbers) {
  KeyFields game(KeyFields::Field("Keys", {0, 0, 0}, {20, 20}));
  Random::ResetGlobal(5);
  uint32_t next = Random::Global().Next();
  Random::ResetGlobal(5);
  ASSERT_TRUE(game.Get<Keyboard>("Keys")->TryBuildRuntime());
  EXPECT_EQ(Random::Global().Next(), next);
}

// ---- Pressing

struct FeetCase {
  const char* name;
  Vec3 feet;  // on 16 x 16 keys of 0.9 m around the origin
  std::set<int> keys;
};
void PrintTo(const FeetCase& given, std::ostream* out) { *out << given.name; }
class KeyFieldFeetTest : public testing::TestWithParam<FeetCase> {};

TEST_P(KeyFieldFeetTest, TheKeysAroundThemSink) {
  KeyFields game(KeyFields::Field("Keys", {0, 0, 0}, {16, 16}));
  game.Frame();
  const Ref<TestRunner> runner = MakeRunner(GetParam().feet);
  game.Seconds(0.2);
  EXPECT_EQ(KeyFields::PressedKeys(*game.Get<Keyboard>("Keys")), GetParam().keys);
  runner->Owner().SetActive(false);
  game.Seconds(0.6);
  runner->Owner().SetActive(true);
  game.Seconds(0.2);
  EXPECT_EQ(KeyFields::PressedKeys(*game.Get<Keyboard>("Keys")), GetParam().keys)
      << "hidden before";
}
INSTANTIATE_TEST_SUITE_P(
    , KeyFieldFeetTest,
    testing::Values(FeetCase{"Middle", {0.1f, 0.3f, -0.1f}, {119, 120, 135, 136}},
                    FeetCase{"FirstKey", {-6.6f, 0.3f, 6.6f}, {0, 1, 16, 17}},
                    FeetCase{"FirstCorner", {-7.1f, 0.3f, 7.1f}, {0}},
                    FeetCase{"LastKey", {6.6f, 0.3f, -6.6f}, {238, 239, 254, 255}},
                    FeetCase{"LastCorner", {7.1f, 0.3f, -7.1f}, {255}},
                    FeetCase{"Beside", {8, 0.3f, 0}, {}}),
    [](const auto& tested) { return tested.param.name; });

TEST(KeyFieldTest, AKeySinksAndRisesAtTheGivenSpeed) {
  KeyFields game(KeyFields::Field("Keys", {0, 0, 0}, {10, 10}));
  game.Frame();
  Ref<Keyboard> field = game.Get<Keyboard>("Keys");
  int fresh = 0;
  field->OnKeyFreshPress.Add(&*field, [&](int key, const Ref<IKB_Painter>&) {
    EXPECT_EQ(key, 55);
    ++fresh;
  });
  bool isHeld = true;
  struct Hand : Component {
    std::function<void()> press;
    void OnUpdate() override { press(); }
  };
  SceneObject::Create("Hand")->Add<Hand>([&](Hand& hand) {
    hand.press = [&] {
      if (isHeld) field->RequestKeyPress(55, {.downSpeed = 10});
    };
  });
  for (int depth : {42, 84, 126, 168, 210, 252, 255, 255}) {
    game.Frame();
    EXPECT_EQ(KeyFields::Byte(*field, 55), depth);
  }
  isHeld = false;
  game.Frame();  // still down: a request counts for two frames
  EXPECT_EQ(KeyFields::Byte(*field, 55), 255);
  for (int depth = 244; depth > 0; depth -= 11) {
    game.Frame();
    EXPECT_EQ(KeyFields::Byte(*field, 55), depth);
  }
  // A key that is still rising doesn't count as fresh.
  EXPECT_FALSE(field->RequestKeyPress(55, {.downSpeed = 0}));
  game.Seconds(0.45);
  EXPECT_EQ(KeyFields::Byte(*field, 55), 0);
  EXPECT_TRUE(field->RequestKeyPress(55, {.downSpeed = 10}));
  EXPECT_EQ(fresh, 2);
}

TEST(KeyFieldTest, ASlowPressIsCompletedInShortFrames) {
  KeyFields game(KeyFields::Field("Keys", {0, 0, 0}, {4, 4}));
  game.Frame();
  Ref<Keyboard> field = game.Get<Keyboard>("Keys");
  for (int frame = 0; frame < 300; ++frame) {
    field->RequestKeyPress(3, {.downSpeed = 1});
    game.Frame(1.0 / 1000);
  }
  EXPECT_EQ(field->GetKeyPressAmount01(3), 1);
}

TEST(KeyFieldTest, PressedKeysOfADisabledFieldRiseLater) {
  KeyFields game(KeyFields::Field("Keys", {0, 0, 0}, {4, 4}));
  game.Frame();
  Ref<Keyboard> field = game.Get<Keyboard>("Keys");
  field->RequestKeyPress(3, {.downSpeed = 100});
  game.Frames(2);
  field->Owner().SetActive(false);
  EXPECT_FALSE(field->RequestKeyPress(4, {.downSpeed = 100}));
  game.Seconds(1);
  field->Owner().SetActive(true);
  EXPECT_GT(field->GetKeyPressAmount01(3), 0);
  game.Seconds(1);
  EXPECT_EQ(field->GetKeyPressAmount01(3), 0);
}

TEST(KeyFieldTest, InTheCourseOnlyThePlayerMovesKeys) {
  KeyFields game(KeyFields::Field("Keys", {0, 0, 0}, {16, 16}));
  game.Frame();
  Ref<Keyboard> field = game.Get<Keyboard>("Keys");
  Minigame_Static::Type().SetValue(Minigame_Type::Zoomtile);
  Ref<TestRunner> racer = MakeRunner({0, 0.3f, 0});
  racer->isPlayer = false;
  game.Seconds(0.2);
  EXPECT_TRUE(KeyFields::PressedKeys(*field).empty());
  racer->isPlayer = true;
  game.Seconds(0.2);
  EXPECT_EQ(KeyFields::PressedKeys(*field).size(), 4u);
}

TEST(KeyFieldTest, PressingAllocatesNothingAndUploadsOncePerFrame) {
  KeyFields game(KeyFields::Field("Keys", {0, 0, 0}, {16, 16}) + "," +
                     KeyFields::Field("Others", {20, 0, 0}, {16, 16}),
                 ScreenMode::OffScreen);
  Window::SetDraws(false);
  Minigame_Static::Type().SetValue(Minigame_Type::PaintKeyboard);
  game.Frame();
  std::vector<Ref<TestRunner>> runners;
  for (float x : {-3.0f, 0.0f, 3.0f}) {
    runners.push_back(MakeRunner({x, 0.3f, 0}));
    runners.back()->isPlayer = false;  // sounds allocate memory
    runners.back()->circle = 3;
  }
  game.Seconds(10);
  Commit::Finish();  // so does writing the save
  for (int frame = 0; frame < 300; ++frame) {
    long before = allocationCount;
    game.Frame();
    ASSERT_EQ(allocationCount - before, 0) << "in frame " << frame;
    ASSERT_EQ(DrawStatistics::Last().textureUploads, 1) << "in frame " << frame;
  }
  for (Ref<TestRunner>& runner : runners) DestroyNow(Ref<SceneObject>(&runner->Owner()));
  game.Seconds(1);
  for (int frame = 0; frame < 10; ++frame) {
    game.Frame();
    EXPECT_EQ(DrawStatistics::Last().textureUploads, 0);
  }
}

TEST(KeyFieldTest, PaintShowsOnItsKeyUntilItFades) {
  KeyFields game(kCameraAbove, ScreenMode::OffScreen);
  Keyboard_Static::MODE().SetValue(Keyboard_Mode::Paint);
  Ref<Keyboard> field = SceneObject::Create("Keys")->Add<Keyboard>();
  game.Frames(3);
  const Picture plain = Capture::Frame();
  field->PaintKeyIndex(55, {}, {.color = {0, 0, 0, 255}, .presses = false});
  game.Frames(2);
  const Picture painted = Capture::Frame();
  EXPECT_GT(CountDifferent(plain, painted), 300);
  Window::SetDraws(false);
  const Keyboard_PaintLook look = Keyboard_Static::Paint();
  game.Seconds(static_cast<double>(look.keepTime + look.fadeTime) + 0.1);
  Window::SetDraws(true);
  game.Frames(2);
  EXPECT_EQ(CountDifferent(plain, Capture::Frame()), 0);
}

// ---- Sounds

TEST(KeyFieldTest, ClicksAreSpacedAndLimited) {
  using Parlex::Audio::AudioManager;
  KeyFields game(KeyFields::Field("Keys", {0, 0, 0}, {16, 16}));
  game.Frame();
  Ref<Keyboard> field = game.Get<Keyboard>("Keys");
  field->SetAudioSpeed(1);
  field->RequestKeyPress(0, {.downSpeed = 10, .isHeard = true});
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
  game.Frame(0.01);
  field->RequestKeyPress(1, {.downSpeed = 10, .isHeard = true});
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
  game.Frame(0.02);
  field->RequestKeyPress(2, {.downSpeed = 10, .isHeard = true});
  EXPECT_EQ(AudioManager::ActiveCount(), 2);
  for (int key = 3; key < 20; ++key) {
    game.Frame(0.021);
    field->RequestKeyPress(key, {.downSpeed = 10, .isHeard = true});
    EXPECT_LE(AudioManager::ActiveCount(), 3);
  }
  game.Seconds(1);
  field->RequestKeyPress(20, {.downSpeed = 10, .isHeard = true});
  EXPECT_EQ(AudioManager::ActiveCount(), 1) << "the ended clicks leave no room for others";
  field->StopKeyAudio();
  EXPECT_EQ(AudioManager::ActiveCount(), 0);

  Factory_Keyboard::GetKey(ZTL_Key_Type::Clacky)->Equip();  // makes no sound here
  game.Seconds(1);
  EXPECT_TRUE(field->RequestKeyPress(0, {.downSpeed = 10, .isHeard = true}));
  EXPECT_EQ(AudioManager::ActiveCount(), 0) << "it isn't the player's own sound";
  game.Restart();
  game.Frame();
  game.Get<Keyboard>("Keys")->RequestKeyPress(0, {.downSpeed = 10, .isHeard = true});
  EXPECT_EQ(AudioManager::ActiveCount(), 0) << "the player's own sound is forgotten";
}

TEST(KeyFieldTest, WhereFieldsMeetEachStepIsHeardOnce) {
  KeyFields game(KeyFields::Field("Left", {-1.8f, 0, 0}, {4, 4}) + "," +
                 KeyFields::Field("Right", {1.8f, 0, 0}, {4, 4}));
  game.Frame();
  MakeRunner({0.1f, 0.3f, 0});
  game.Seconds(0.05);
  EXPECT_EQ(KeyFields::PressedKeys(*game.Get<Keyboard>("Left")).size(), 2u);
  EXPECT_EQ(KeyFields::PressedKeys(*game.Get<Keyboard>("Right")).size(), 2u);
  EXPECT_EQ(Parlex::Audio::AudioManager::ActiveCount(), 1);
}

// ---- Building

TEST(KeyFieldTest, ManagersBuildTheFieldsTheyList) {
  const std::string keys = R"("components": [{"type": "Game.Keyboard_Manager",
      "_autoLoadOnStart": false, "_keyboards": ["A", null, "B", null]}])";
  KeyFields game(KeyFields::Field("A", {0, 0, 0}, {4, 4}) + "," +
                 KeyFields::Field("B", {9, 0, 0}, {4, 4}) + "," +
                 KeyFields::Field("Unlisted", {18, 0, 0}, {4, 4}) + R"(, {"name": "Keys", )" +
                 keys + R"(}, {"name": "More keys", )" + keys + "}");
  game.Frames(3);
  EXPECT_FALSE(game.Get<Keyboard>("A")->IsRuntimeBaked());
  std::vector<float> progress;
  game.Get<Keyboard_Manager>("Keys")->LoadKeyboardsAsync(
      [&](float done) { progress.push_back(done); }, 0);
  EXPECT_EQ(progress, (std::vector<float>{0.25f, 0.25f, 0.5f, 0.5f, 1}));
  EXPECT_TRUE(game.Get<Keyboard>("B")->IsRuntimeBaked());
  EXPECT_FALSE(game.Get<Keyboard>("Unlisted")->IsRuntimeBaked());

  DestroyNow(game.Find("More keys"));
  EXPECT_TRUE(Keyboard::SUPPRESS_AUTO_BUILD());
  DestroyNow(game.Find("Keys"));
  EXPECT_FALSE(Keyboard::SUPPRESS_AUTO_BUILD());
}

// ---- Fading

TEST(KeyFieldTest, AFieldFadesWithItsPartsAndLinkedPlatforms) {
  auto fadesWith = [](const std::string& other) {
    return R"(, {"type": "Game.PlatformFade", "_fadeOutDuration": 0.5},
                {"type": "Game.Keyboard_Linked_Fade", "_linkedFades": [")" +
           other + R"("]})";
  };
  KeyFields game(KeyFields::Field("Large", {0, 0, 0}, {20, 20}, "", fadesWith("Small")) + "," +
                 KeyFields::Field("Small", {20, 0, 0}, {4, 4}, "", fadesWith("Large")));
  game.Frames(3);
  auto countShown = [] {
    int shown = 0;
    for (const Ref<MeshRenderer>& renderer : Scenes::FindAll<MeshRenderer>())
      shown += renderer->Owner().Name() == Keyboard::BAKED_KEYBOARD;
    return shown;
  };
  EXPECT_EQ(countShown(), 3);
  game.Get<Keyboard>("Large/Keyboard_Chunk_1")->RequestKeyPress(0, {.downSpeed = 10});
  game.Seconds(0.4);
  EXPECT_EQ(countShown(), 3);
  game.Seconds(0.2);
  EXPECT_EQ(countShown(), 0);
  EXPECT_FALSE(game.Get<Keyboard>("Small")->RequestKeyPress(0, {.downSpeed = 10}));
  game.Seconds(2);
  EXPECT_EQ(countShown(), 3);
  game.Seconds(1);
  int fades = 0;
  game.Get<PlatformFade>("Small")->OnFadeStarted.Add(nullptr, [&fades] { ++fades; });
  EXPECT_TRUE(game.Get<Keyboard>("Small")->RequestKeyPress(0, {.downSpeed = 10}));
  EXPECT_EQ(fades, 1) << "linked both ways";
}

// ---- The course

TEST(KeyFieldTest, TheRunnerLeavesAWakeOfLight) {
  Road road("scenes/World1.scene.json");
  using Paws = ZTL_Keyboard_Vertex_ObjectPressTracker;
  for (const Ref<Paws>& paws : Scenes::FindAll<Paws>()) paws->SetEnabled(false);
  road.Seconds(1);
  auto countPressed = [] {
    size_t pressed = 0;
    for (const Ref<Keyboard>& field : Scenes::FindAll<Keyboard>())
      pressed += KeyFields::PressedKeys(*field).size();
    return pressed;
  };
  EXPECT_EQ(countPressed(), 4u);  // at the start it stands on the seam of two fields
  Road::Runner()->Teleport({0.42f, 0.26f, 3}, {1, 0, 0, 0});
  road.Seconds(1);
  EXPECT_EQ(countPressed(), 4u);
  InputScript::Press(KeyCode::W);
  road.Seconds(3);
  EXPECT_GT(countPressed(), 4u);
  road.Keep("wake");
}

}  // namespace
}  // namespace Game
