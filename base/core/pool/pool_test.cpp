/*
 * Runs the pools inside a small test game whose scenes, templates and configurations are strings
 * in memory. The tests advance frames and seconds themselves, so they can look at an item between
 * two steps of its return. The component types at the top act as release hooks that count, last
 * long or fail, and PoolTest supplies configurations that differ in one or two fields. The last
 * tests cover PoolPrefabShared, PrefabPooler and Pool_Manager.
 */
#include <gtest/gtest.h>

#include "base/core/components/mono_callback.h"
#include "base/core/pool/pool_manager.h"
#include "base/core/pool/pool_prefab.h"
#include "base/core/pool/pool_prefab_shared.h"
#include "base/core/pool/pool_release_scheduler.h"
#include "base/core/pool/prefab_pooler.h"
#include "engine/core/clock.h"
#include "engine/core/resources.h"
#include "engine/core/type_registry.h"
#include "engine/scene/template.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

// Shared by all Hook components; the PoolTest constructor resets both values for each test.
int hooksRun;
bool hooksThrow;

class Hook : public Component, public IPoolRelease {
 public:
  void TaskBeforeRelease() override {
    ++hooksRun;
    if (hooksThrow) throw std::runtime_error("hook");
  }
};
REGISTER_TYPE(Hook, "Test.Hook", Component);

class SlowHook : public Component, public IPoolReleaseAync {
 public:
  // Long enough to be still running when a test destroys the object or changes the scene.
  Task<> TaskBeforeRelease() override { co_await WaitSeconds(100); }
};
REGISTER_TYPE(SlowHook, "Test.SlowHook", Component);

// Fails before it can return a task, or inside its task.
class FailingHook : public Component, public IPoolReleaseAync {
 public:
  bool isEarly = false;
  // Not a coroutine itself, so the early exception leaves the call directly. Fail is one, so the
  // late exception ends up in its task. CallSafely catches just the first kind.
  Task<> TaskBeforeRelease() override {
    if (isEarly) throw std::runtime_error("early");
    return Fail();
  }

 private:
  Task<> Fail() {
    co_await WaitNextFrame();
    throw std::runtime_error("late");
  }
};
REGISTER_TYPE(FailingHook, "Test.FailingHook", Component);

std::string Config(const std::string& fields) {
  // A comma precedes the fields, so at least one must be given.
  return R"({"type": "Parlex.PoolPrefabConfig", )" + fields + "}";
}
std::string Template(const std::string& components) {
  // The templates share the name "Hit", which tests search for to prove that no clone was made.
  return R"({"name": "Hit", "components": [)" + components + "]}";
}
constexpr char kItem[] = R"({"type": "Parlex.PoolPrefabItem"})";

// In these files hit and other share a template but are separate pools, bare lacks the
// PoolPrefabItem, empty has no template, and small wants 5 objects with room for 3.
struct PoolTest : testing::Test {
  PoolTest()
      : game({.files = {
                  {"a.scene.json", R"({"objects": []})"},
                  {"b.scene.json", R"({"objects": []})"},
                  {"hit.template.json", Template(kItem)},
                  {"bare.template.json", Template("")},
                  {"slow.template.json",
                   Template(std::string(kItem) + R"(, {"type": "Test.SlowHook"})")},
                  {"hit.json", Config(R"("_prefab": "hit.template.json")")},
                  {"other.json", Config(R"("_prefab": "hit.template.json")")},
                  {"bare.json", Config(R"("_prefab": "bare.template.json", "_poolPrewarm": 1)")},
                  {"empty.json", Config(R"("_poolPrewarm": 1)")},
                  {"slow.json", Config(R"("_prefab": "slow.template.json")")},
                  {"slow_kept.json", Config(R"("_prefab": "slow.template.json",
                                                "_persistAcrossScenes": true)")},
                  {"small.json", Config(R"("_prefab": "hit.template.json",
                                            "_poolPrewarm": 5, "_poolCapacityMax": 3)")},
                  {"kept.json", Config(R"("_prefab": "hit.template.json",
                               "_persistAcrossScenes": true, "_deactiveOnRelease": false)")}}}) {
    hooksRun = 0;
    hooksThrow = false;
  }
  Shared<PoolPrefabConfig> Load(const char* name) {
    // The list holds on to the asset for the whole test, even when a test does not store the
    // result.
    return configs.emplace_back(Resources::Load<PoolPrefabConfig>(name));
  }
  void Go(const char* scene) {
    auto load = Scenes::Load(scene);
    game.UntilReal([&] { return load->IsDone(); });
  }

  TestGame game;
  // Declared after game and therefore destroyed before it.
  std::vector<Shared<PoolPrefabConfig>> configs;
};

TEST_F(PoolTest, KeepsNoMoreObjectsThanItsCapacity) {
  Shared<PoolPrefabConfig> small = Load("small");
  PoolPrefab& pool = PoolPrefabGlobal::GetPool(small);
  EXPECT_EQ(game.CountLines("Prewarm (5) is greater than max capacity (3) for small"), 1);
  EXPECT_EQ(pool.WaitingCount(), 3);
  std::vector<Ref<PoolPrefabItem>> taken;
  // Three come from the prewarmed objects and two are made on demand: the capacity limits those
  // waiting, not those in use.
  for (int i = 0; i < 5; ++i) taken.push_back(PoolPrefabGlobal::Get(small));
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 5);
  EXPECT_TRUE(taken[4]->Owner().ActiveInHierarchy());
  for (const auto& item : taken) {
    PoolPrefabGlobal::Release(small, item);
    // The repeated release must change nothing. The first three objects fill the pool, and the
    // last two find it full.
    PoolPrefabGlobal::Release(small, item);
  }
  EXPECT_EQ(pool.WaitingCount(), 3);
  EXPECT_EQ(PoolPrefabGlobal::Get(small), taken[2]);  // last returned, first used
  EXPECT_EQ(PoolPrefabGlobal::Get(small), taken[1]);
  // Destroying the surplus objects takes effect with the next frame.
  game.Frame();
  EXPECT_FALSE(taken[4]);

  // taken[0] is the one object still waiting. Get runs before the frame that ends it, so the pool
  // must not hand it out: if it did, the count below would fall to 2 instead of staying at 3.
  Destroy(Ref<SceneObject>(&taken[0]->Owner()));
  EXPECT_TRUE(PoolPrefabGlobal::Get(small));
  game.Frame();
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 3);
}

TEST_F(PoolTest, ReturnsToThePoolThatMadeIt) {
  Shared<PoolPrefabConfig> hit = Load("hit"), other = Load("other");
  Ref<PoolPrefabItem> item = PoolPrefabGlobal::Get(hit);
  // The wrong configuration is passed on purpose. The item must still reach the pool of hit, as
  // the two Gets below show.
  PoolPrefabGlobal::Release(other, item);
  EXPECT_EQ(game.CountLines("belongs to hit, not to other"), 1);
  EXPECT_NE(PoolPrefabGlobal::Get(other), item);
  EXPECT_EQ(PoolPrefabGlobal::Get(hit), item);
}

TEST_F(PoolTest, LogsWhichTemplateCannotBePooled) {
  // The first line comes from prewarming one object, the second from Get itself. A failed prewarm
  // does not throw, so the pool exists and is asked.
  constexpr const char* kLines[] = {"Failed to create pooled item for bare", "Get failed for bare"};
  for (const char* line : kLines) game.ExpectError(line);
  EXPECT_FALSE(PoolPrefabGlobal::Get(Load("bare")));
  for (const char* line : kLines) EXPECT_EQ(game.CountLines(line), 1) << line;
  EXPECT_FALSE(game.Find("Hit"));
}

TEST_F(PoolTest, MakesNothingAndReportsNothingOnceTheGameQuits) {
  Application::Quit();
  // While playing, small would warn about its prewarm and make three objects. After Quit, both
  // Prewarm and Create return early.
  EXPECT_FALSE(PoolPrefabGlobal::Get(Load("small")));
  EXPECT_FALSE(game.Find("Hit"));
}

TEST_F(PoolTest, SceneChangesEmptyWhatDoesNotPersist) {
  Shared<PoolPrefabConfig> hit = Load("hit"), kept = Load("kept");
  Ref<PoolPrefabItem> waiting = PoolPrefabGlobal::Get(hit), first = PoolPrefabGlobal::Get(kept);
  // Still in use when the scene changes, so Clean has to return it.
  Ref<PoolPrefabItem> out = PoolPrefabGlobal::Get(kept);
  PoolPrefabGlobal::Release(hit, waiting);
  PoolPrefabGlobal::Release(kept, first);
  // kept does not deactivate on release but moves the object to kFarAway, where x is 99999.
  EXPECT_GT(first->GetTransform().Position().x, 9e4f);
  Go("b");
  EXPECT_FALSE(waiting);
  EXPECT_TRUE(first);
  EXPECT_TRUE(PoolPrefabGlobal::IsReleased(out));
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 0);
  // These are first, which was waiting, and out, which the scene change returned.
  EXPECT_EQ(PoolPrefabGlobal::GetPool(kept).WaitingCount(), 2);
  // Two calls in a row must not give the same object.
  EXPECT_NE(PoolPrefabGlobal::Get(kept), PoolPrefabGlobal::Get(kept));
  EXPECT_TRUE(PoolPrefabGlobal::Get(hit));
}

TEST_F(PoolTest, RunsReleaseHooksOverFrames) {
  Shared<PoolPrefabConfig> hit = Load("hit");
  auto makeWithHooks = [&](int count) {
    Ref<PoolPrefabItem> item = PoolPrefabGlobal::Get(hit);
    for (int i = 0; i < count; ++i) item->Owner().Add<Hook>();
    // OnCreate looked for hooks before these were added, so the cache is cleared and the lookup
    // repeated.
    item->ClearComponentCache();
    item->OnCreate();
    return item;
  };
  Ref<PoolPrefabItem> many = makeWithHooks(40), one = makeWithHooks(1);
  PoolPrefabGlobal::Release(hit, many);
  EXPECT_TRUE(PoolPrefabGlobal::IsPending(many));
  // Release just enqueues the item; the scheduler waits for a frame before it runs a hook.
  EXPECT_EQ(hooksRun, 0);
  game.Frame();
  EXPECT_EQ(hooksRun, 40);  // the last 8 after the frame's end
  EXPECT_TRUE(PoolPrefabGlobal::IsPending(many));
  game.Frame();
  EXPECT_TRUE(PoolPrefabGlobal::IsReleased(many));

  // The exception is logged, and the item must reach its pool all the same.
  hooksThrow = true;
  game.ExpectError("a release hook has failed: hook");
  PoolPrefabGlobal::Release(hit, one);
  game.Frames(3);
  EXPECT_TRUE(PoolPrefabGlobal::IsReleased(one));
}

TEST_F(PoolTest, AnObjectThatDiesInItsHookDelaysNoOther) {
  Shared<PoolPrefabConfig> slow = Load("slow");
  Ref<PoolPrefabItem> first = PoolPrefabGlobal::Get(slow), second = PoolPrefabGlobal::Get(slow);
  PoolPrefabGlobal::Release(slow, first);
  PoolPrefabGlobal::Release(slow, second);
  // Lets the scheduler get into the first item's hook before that object is destroyed.
  game.Frames(3);
  DestroyNow(Ref<SceneObject>(&first->Owner()));
  // The second hook starts its own 100 seconds after the first object is gone. At 99 it is still
  // running, and at 101 it has ended; waiting out the first hook as well would take about 200.
  game.Seconds(99);
  EXPECT_TRUE(PoolPrefabGlobal::IsPending(second));
  game.Seconds(2);
  EXPECT_TRUE(PoolPrefabGlobal::IsReleased(second));
}

TEST_F(PoolTest, AFailingTaskDelaysNoOther) {
  Shared<PoolPrefabConfig> hit = Load("hit");
  // The early round throws in the call and the late one inside the task. Both must be logged once
  // for each item and hold up neither.
  for (bool isEarly : {true, false}) {
    game.ExpectError(isEarly ? "early" : "late");
    Ref<PoolPrefabItem> first = PoolPrefabGlobal::Get(hit), second = PoolPrefabGlobal::Get(hit);
    for (const auto& item : {first, second}) {
      item->Owner().Add<FailingHook>()->isEarly = isEarly;
      item->ClearComponentCache();
      item->OnCreate();
      PoolPrefabGlobal::Release(hit, item);
    }
    game.Frames(8);
    EXPECT_EQ(game.CountLines(isEarly ? "early" : "late"), 2);
    EXPECT_TRUE(PoolPrefabGlobal::IsReleased(first));
    EXPECT_TRUE(PoolPrefabGlobal::IsReleased(second));
    // Otherwise the pool would hand these objects out again in the next round, with the old hook
    // still on them.
    DestroyNow(Ref<SceneObject>(&first->Owner()));
    DestroyNow(Ref<SceneObject>(&second->Owner()));
  }
}

TEST_F(PoolTest, AConfigurationWithoutATemplateLeavesNoPool) {
  Shared<PoolPrefabConfig> empty = Load("empty");
  game.ExpectError("Config hoặc prefab null!");
  EXPECT_FALSE(PoolPrefabGlobal::Get(empty));
  EXPECT_THROW(PoolPrefabGlobal::GetPool(empty), std::logic_error);
  // Clean visits each entry in the map of pools, so an empty one left behind by the exception
  // would be dereferenced here.
  Go("b");
  EXPECT_TRUE(PoolPrefabGlobal::Get(Load("hit")));
}

TEST_F(PoolTest, ASceneChangeCompletesPendingReturns) {
  Shared<PoolPrefabConfig> kept = Load("slow_kept");
  Ref<PoolPrefabItem> first = PoolPrefabGlobal::Get(kept), second = PoolPrefabGlobal::Get(kept);
  PoolPrefabGlobal::Release(kept, first);
  PoolPrefabGlobal::Release(kept, second);
  // The first item's hook has started by the time the scenes change, while the second item is
  // still queued. Clear returns the second without its hook, and the first keeps its 100 seconds.
  Go("b");
  EXPECT_TRUE(PoolPrefabGlobal::IsPending(first));  // its hook is running
  EXPECT_TRUE(PoolPrefabGlobal::IsReleased(second));
  game.Seconds(101);
  EXPECT_TRUE(PoolPrefabGlobal::IsReleased(first));
}

// Releases its effect as late as possible.
class Carrier : public Component {
 public:
  Shared<PoolPrefabConfig> config;
  Ref<PoolPrefabItem> effect;
  // By now the effect is ending together with its parent, so Release must refuse it; otherwise the
  // pool would keep a dying object.
  void OnDestroy() override { PoolPrefabGlobal::Release(config, effect); }
};

TEST_F(PoolTest, ObjectsDestroyedWithTheirParentAreReplaced) {
  // Covers four cases: a pool that deactivates and one that does not, each with the parent
  // destroyed alone and with its scene.
  for (const char* name : {"hit", "kept"}) {
    for (bool endsWithScene : {false, true}) {
      Shared<PoolPrefabConfig> config = Load(name);
      Ref<Carrier> owner = SceneObject::Create("Owner")->Add<Carrier>();
      owner->config = config;
      owner->effect = PoolPrefabGlobal::Get(config);
      owner->effect->GetTransform().SetParent(&owner->GetTransform());
      // A reference of its own, since the owner will be gone when it is tested.
      Ref<PoolPrefabItem> effect = owner->effect;
      if (endsWithScene)
        Go("b");
      else
        Destroy(Ref<SceneObject>(&owner->Owner()));
      game.Frame();
      EXPECT_FALSE(effect);
      // The effect was not released, so its entry went away through NotifyDestroyed.
      EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 0);
      Ref<PoolPrefabItem> next = PoolPrefabGlobal::Get(config);
      // A frame passes first, because an object about to be destroyed would still look alive right
      // after Get.
      game.Frame();
      EXPECT_TRUE(next && next->Owner().ActiveInHierarchy());
      // Brings the active count back to 0 for the next round.
      PoolPrefabGlobal::Release(config, next);
    }
  }
}

class Receiver : public Component, public Game::IPoolCallbackReceiver {
 public:
  int taken = 0, returned = 0;
  void OnGet() override { ++taken; }
  void OnRelease() override { ++returned; }
};
REGISTER_TYPE(Receiver, "Test.Receiver", Component);

TEST(PoolPrefabSharedTest, CallsReceiversAndOutlivesScenes) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": []})"},
                           {"b.scene.json", R"({"objects": []})"},
                           {"tail.template.json", Template(R"({"type": "Test.Receiver"})")}}});
  Ref<SceneObject> prefab = Template::Load("tail.template.json");
  Ref<Receiver> tail = Game::PoolPrefabShared::Get<Receiver>(prefab);
  Game::PoolPrefabShared::Release(&tail->Owner());
  // Ignored, because the first release removed the record; returned therefore stays at 1.
  Game::PoolPrefabShared::Release(&tail->Owner());
  EXPECT_EQ(tail->taken, 1);
  EXPECT_EQ(tail->returned, 1);
  EXPECT_FALSE(tail->Owner().ActiveSelf());
  auto load = Scenes::Load("b");
  game.UntilReal([&] { return load->IsDone(); });
  // The waiting object ended with its scene although the pool did not, so the next Get has to
  // supply a living one.
  EXPECT_FALSE(tail);
  EXPECT_TRUE(Game::PoolPrefabShared::Get(prefab));
  EXPECT_THROW(Game::PoolPrefabShared::Get(nullptr), std::invalid_argument);
}

TEST(PrefabPoolerTest, PoolsEndWithTheirScene) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": []})"},
                           {"b.scene.json", R"({"objects": []})"},
                           {"dot.template.json", Template(kItem)}}});
  Ref<SceneObject> prefab = Template::Load("dot.template.json");
  Game::PrefabPooler::Warmup(prefab, 2);
  Ref<PoolPrefabItem> dot = Game::PrefabPooler::Get<PoolPrefabItem>(prefab);
  // Inactive objects are included. One is in use and one waits, so Get has not made a third.
  EXPECT_EQ(Scenes::FindAll<PoolPrefabItem>(true).size(), 2u);
  Game::PrefabPooler::Release(prefab, dot);
  EXPECT_FALSE(dot->Owner().ActiveSelf());
  EXPECT_EQ(Game::PrefabPooler::Get<PoolPrefabItem>(prefab), dot);

  auto load = Scenes::Load("b");
  game.UntilReal([&] { return load->IsDone(); });
  Ref<SceneObject> loose = Clone(prefab);
  Game::PrefabPooler::Release(prefab, loose);  // there is no pool for it
  game.Frame();
  EXPECT_FALSE(loose);
  // The pool made for the new scene must give an active object, not one from the old scene.
  EXPECT_TRUE(Game::PrefabPooler::Get(prefab)->ActiveSelf());
}

TEST_F(PoolTest, TheManagerMakesThePoolsOfTheGamesList) {
  // Static, because SetConfigs takes a plain function pointer and the lambda therefore cannot
  // capture anything.
  static std::vector<Shared<PoolPrefabConfig>> list;
  // The null entry checks that both the manager and Init skip it.
  list = {Load("small"), Load("bare"), nullptr};
  Game::Pool_Manager::SetConfigs([] { return list; });
  game.ExpectError("Prefab Hit in config bare is missing PoolPrefabItem component.");
  game.ExpectError("Failed to create pooled item for bare");
  SceneObject::Create("Pools")->Add<Game::Pool_Manager>();
  EXPECT_EQ(game.CountLines("Invalid prewarm on config small. Prewarm=5, Max=3."), 1);
  EXPECT_EQ(PoolPrefabGlobal::GetPool(list[0]).WaitingCount(), 3);
  // The static list would otherwise keep the assets beyond the end of this test's game.
  list.clear();
}

}  // namespace
}  // namespace Parlex
