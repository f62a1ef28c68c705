/*
 * Checks the ticking components, look-up caches, singletons, event buses, state machine, handler
 * chain and settings assets. Each test builds a TestGame first, then runs frames or loads scenes
 * by hand and looks at what has happened. Where order matters, the calls append characters to a
 * string, so that one comparison covers which calls came, how often and in what order. The small
 * classes between the tests are the components, events and assets they work on; those that scene
 * or settings files name are registered under a "Test." name.
 */
#include <gtest/gtest.h>

#include "base/core/components/config_asset.h"
#include "base/core/components/mono_cached.h"
#include "base/core/components/mono_callback.h"
#include "base/core/data/data_settings.h"
#include "base/core/events/static_bus.h"
#include "base/core/state/chain_of_responsibility.h"
#include "base/core/state/state_machine.h"
#include "engine/core/files.h"
#include "engine/core/type_registry.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

// Shared by the ticking classes below. Frames run only to let components join write to it too, so
// a test clears it just before the frames it checks.
std::string ticks;

class Letter : public MonoBase {
 public:
  char letter = '?';
  std::function<void()> also;
  void Describe(Fields& fields) override { fields("number", number); }
  int number = 0;

 protected:
  void Tick() override {
    ticks += letter;
    // Runs a copy, so that the function stays alive even if it replaces also or destroys this
    // component.
    if (std::function<void()> call = also) call();
  }
  // Adding 32 turns 'A' (65) into 'a' (97), which tells a fixed tick from an update.
  void FixedTick() override { ticks += static_cast<char>(letter + 32); }
};

Ref<Letter> Make(char letter) {
  return SceneObject::Create(std::string(1, letter))->Add<Letter>([letter](Letter& made) {
    made.letter = letter;
  });
}

TEST(MonoBaseTest, TicksInTheOrderOfJoining) {
  TestGame game;
  Ref<Letter> a = Make('A'), b = Make('B'), c = Make('C');
  // b has not started yet, so neither call reaches the hub, and b still joins in its turn at the
  // first frame.
  b->SetEnabled(false);
  b->SetEnabled(true);
  game.Frames(2);  // the hub is made by the first one that joins and ticks from then on
  a->SetEnabled(false);
  a->SetEnabled(true);
  ticks.clear();
  game.Frame(0.02);
  // a left and joined again at the end, hence b, c, a. The fixed ticks of the frame come before
  // its updates.
  EXPECT_EQ(ticks, "bcaBCA");

  b->also = [&] {
    a->SetEnabled(false);           // still called in this raise
    DestroyNow(Ref<Component>(c));  // skipped at once
  };
  ticks.clear();
  game.Frames(2, 0.001);
  // The first frame gives "BA": a was switched off during the raise but is still called, while the
  // destroyed c is not. The second gives "B". Frames of 0.001 s are too short here to bring a
  // fixed tick.
  EXPECT_EQ(ticks, "BAB");
}

class Part : public Component {};
REGISTER_TYPE(Part, "Test.Part", Component);
class Member : public MonoCachedHub<Part> {};
REGISTER_TYPE(Member, "Test.Member", Component);
class Finder : public MonoCachedFast {};
REGISTER_TYPE(Finder, "Test.Finder", Component);
class OnceFinder : public MonoCachedOpt {};
REGISTER_TYPE(OnceFinder, "Test.OnceFinder", Component);

class TickingFinder : public MonoBaseOpt {
 protected:
  void Tick() override { ticks += GetCached<Part>() ? '+' : '-'; }
};

TEST(MonoBaseTest, LooksUpOnceWhileItTicks) {
  TestGame game;
  Ref<SceneObject> object = SceneObject::Create("Object");
  Ref<TickingFinder> finder = object->Add<TickingFinder>();
  game.Frames(2);
  ticks.clear();
  game.Frame();
  object->Add<Part>();
  game.Frame();
  finder->ClearComponentCache();
  game.Frame();
  // Part is already there at the second tick, but the miss is remembered until the cache is
  // cleared.
  EXPECT_EQ(ticks, "--+");
}

TEST(MonoCachedTest, EachKindOfLookUpHasItsOwnRangeAndCache) {
  TestGame game;
  Ref<SceneObject> object = SceneObject::Create("Object"), child = SceneObject::Create("Child");
  child->GetTransform().SetParent(&object->GetTransform(), false);
  // Inactive, so that the look-ups differ in whether they see the child.
  child->SetActive(false);
  Ref<Finder> finder = object->Add<Finder>();
  Ref<OnceFinder> once = object->Add<OnceFinder>();
  Ref<Member> member = object->Add<Member>();
  // Both finders remember this miss, which the checks below rely on.
  EXPECT_FALSE(finder->GetCached<Part>());
  EXPECT_FALSE(once->GetCached<Part>());

  Ref<Part> inactive = child->Add<Part>();
  EXPECT_FALSE(finder->GetCached<Part>(true, false));  // a remembered miss
  // This call does search again, but leaves out the inactive child.
  EXPECT_FALSE(finder->GetCached<Part>(false));
  EXPECT_EQ(finder->GetCached<Part>(), inactive);
  // Hub() searches the children without asking for inactive ones, so it does not see the part
  // either. It stores no miss and will search again at the next call.
  EXPECT_FALSE(member->Hub());

  Ref<Part> own = object->Add<Part>();
  EXPECT_EQ(member->Hub(), own);
  // The cached part stays, although a new search would now find the one on the object itself
  // first.
  EXPECT_EQ(finder->GetCached<Part>(), inactive);
  EXPECT_FALSE(once->GetCached<Part>());
  once->ClearComponentCache();
  EXPECT_EQ(once->GetCached<Part>(), own);

  DestroyNow(Ref<Component>(inactive));
  // The cached reference has become empty with the part's destruction, so the entry is dropped and
  // a new search finds the other part.
  EXPECT_EQ(finder->GetCached<Part>(), own);
  DestroyNow(Ref<Component>(own));
  EXPECT_FALSE(member->Hub());
}

class Manager : public MonoSingleton<Manager> {
 public:
  bool PersistAcrossScenes() const override { return false; }
};
REGISTER_TYPE(Manager, "Test.Manager", MonoBase);

class Keeper : public MonoSingleton<Keeper> {
 public:
  bool PersistAcrossScenes() const override { return true; }
};
REGISTER_TYPE(Keeper, "Test.Keeper", MonoBase);

// Uses the keeper before the keeper's own creation.
class Early : public Component {
 public:
  // The search in Instance() stores the keeper before Keeper::OnCreate has run. OnCreate must not
  // take this for the work being done, or the keeper would die with its scene.
  void OnCreate() override { EXPECT_TRUE(Keeper::Instance()); }
  int ExecutionOrder() const override { return UpdateOrder::Bodies; }
};
REGISTER_TYPE(Early, "Test.Early", Component);

constexpr char kWithManager[] =
    R"({"objects": [{"name": "M", "components": [{"type": "Test.Manager"}]}]})";

TEST(MonoSingletonTest, FollowsTheScenes) {
  // Scene a has one of each, b a manager of its own, and c a manager whose object is inactive.
  TestGame game({.files = {{"a.scene.json", R"({"objects": [
                     {"name": "E", "components": [{"type": "Test.Early"}]},
                     {"name": "K", "components": [{"type": "Test.Keeper"}]},
                     {"name": "M", "components": [{"type": "Test.Manager"}]}]})"},
                           {"b.scene.json", kWithManager},
                           {"c.scene.json", R"({"objects": [{"name": "M", "active": false,
                              "components": [{"type": "Test.Manager"}]}]})"}}});
  auto go = [&](const char* scene) {
    auto load = Scenes::Load(scene);
    game.UntilReal([&] { return load->IsDone(); });
  };
  Ref<Manager> first = Manager::Instance();
  EXPECT_TRUE(first);
  // The old manager has to be destroyed before the new one is created, or the new one would count
  // as a duplicate and destroy its object.
  go("b");
  EXPECT_TRUE(Manager::Instance());
  EXPECT_NE(Manager::Instance(), first);
  EXPECT_TRUE(Keeper::HasInstance());
  go("c");
  EXPECT_FALSE(Manager::Instance());
  // The manager of b has died, and the one in c is not created while its object is inactive. Until
  // then isDestroyed keeps even SafeInstance() from making a replacement.
  EXPECT_FALSE(Manager::SafeInstance());
  // Activation runs OnCreate, which makes this manager the instance and clears isDestroyed.
  Scenes::Active()->Roots()[0]->SetActive(true);
  EXPECT_TRUE(Manager::Instance());
  Ref<SceneObject> second = SceneObject::Create("Second");
  second->Add<Manager>();
  game.Frame();
  // The duplicate took its whole object with it, and its OnDestroy left the real instance alone.
  EXPECT_FALSE(second);
  EXPECT_TRUE(Manager::HasInstance());
}

TEST(MonoSingletonTest, SafeInstanceCreatesOnce) {
  TestGame game;
  EXPECT_FALSE(Manager::Instance());
  Ref<Manager> made = Manager::SafeInstance();
  // Only what follows the last colon of the class name is used, so the namespaces are gone.
  EXPECT_EQ(made->Owner().Name(), "[Singleton] Manager");
  EXPECT_EQ(Manager::SafeInstance(), made);
}

struct Event_Test : IEvent {
  const int number;
};
struct Event_Empty : IEvent {};

TEST(StaticBusTest, CarriesEventsWithAndWithoutData) {
  TestGame game;
  struct Listener : Object {
    int sum = 0, empty = 0;
    void On(const Event_Test* event) { sum += event->number; }
    // Post() without data passes a null pointer, so a handler of such an event must not read from
    // it.
    void OnEmpty(const Event_Empty* event) { empty += event == nullptr; }
  } listener;
  StaticBus<Event_Test>::Subscribe(&listener, &Listener::On);
  StaticBus<Event_Empty>::Subscribe(&listener, &Listener::OnEmpty);
  StaticBus<Event_Test>::Post({.number = 3});
  StaticBus<Event_Empty>::Post();
  EXPECT_EQ(listener.sum, 3);
  EXPECT_EQ(listener.empty, 1);
}

// Subscribes and never unsubscribes.
class Hearer : public MonoBase {
 public:
  void OnEnable() override {
    MonoBase::OnEnable();
    StaticBus<Event_Empty>::Subscribe(this, &Hearer::OnEmpty);
    Settings::DataSettings::MusicVolume().OnValueChanged.Add(this, &Hearer::OnVolume);
  }

 private:
  void OnEmpty(const Event_Empty*) {}
  void OnVolume(const float&) {}
};
REGISTER_TYPE(Hearer, "Test.Hearer", MonoBase);

TEST(StaticBusTest, SceneChangesLeaveNoHandlerBehind) {
  constexpr char kScene[] =
      R"({"objects": [{"name": "H", "components": [{"type": "Test.Hearer"}]}]})";
  TestGame game({.files = {{"a.scene.json", kScene}, {"b.scene.json", kScene}}});
  Event<const float&>& volume = Settings::DataSettings::MusicVolume().OnValueChanged;
  // Scene a is open at the start, so even passes load b and odd ones a. Each scene brings one new
  // Hearer; if the handlers of the old one stayed, the counts would climb to 2 and beyond.
  for (int i = 0; i < 100; ++i) {
    ASSERT_EQ(StaticBus<Event_Empty>::HandlerCount(), 1);
    ASSERT_EQ(volume.Count(), 1);
    auto load = Scenes::Load(i % 2 ? "a" : "b");
    game.UntilReal([&] { return load->IsDone(); });
  }
}

TEST(StaticBusTest, ChangesCountFromTheNextPost) {
  TestGame game;
  struct Listener : Object {
    std::string heard;
    void First(const Event_Empty*) {
      heard += '1';
      StaticBus<Event_Empty>::Unsubscribe(this, &Listener::Second);
      // True in the first post only, where the count has just dropped from 2 to 1. In the second
      // post Third is in the list and makes it 2, so it is not subscribed twice.
      if (StaticBus<Event_Empty>::HandlerCount() == 1)
        StaticBus<Event_Empty>::Subscribe(this, &Listener::Third);
    }
    void Second(const Event_Empty*) { heard += '2'; }
    void Third(const Event_Empty*) { heard += '3'; }
  } listener;
  StaticBus<Event_Empty>::Subscribe(&listener, &Listener::First);
  StaticBus<Event_Empty>::Subscribe(&listener, &Listener::Second);
  StaticBus<Event_Empty>::Post();
  // Second is still called although First has just removed it, and Third has to wait for the next
  // post.
  EXPECT_EQ(listener.heard, "12");
  StaticBus<Event_Empty>::Post();
  EXPECT_EQ(listener.heard, "1213");
}

TEST(EventBusTest, EachBusHasItsOwnListeners) {
  TestGame game;
  struct Listener : Object {
    int sum = 0;
    void On(const Event_Test* event) { sum += event->number; }
  } listener;
  EventBus one, another;
  const Event_Test event{.number = 3};
  one.Post(&event);  // nobody listens yet
  one.Subscribe(&listener, &Listener::On);
  // Removing a listener that this bus does not know has no effect, here or on the other bus.
  another.Unsubscribe(&listener, &Listener::On);
  another.Post(&event);
  one.Post(&event);
  one.Unsubscribe(&listener, &Listener::On);
  one.Post(&event);
  // Of the four posts only the second one on the first bus finds a listener.
  EXPECT_EQ(listener.sum, 3);
}

enum class Mood { Calm, Busy, Done };
ENUM_NAMES(Mood, Calm, Busy, Done)

TEST(StateMachineTest, StopsTheOldStateStartsTheNewOneAndRaisesTheChange) {
  TestGame game;
  std::string log;
  auto say = [&log](const char* text) { return [&log, text] { log += text; }; };
  StateMachine<Mood> machine;
  machine.AddState(Mood::Calm, say("+c"), {}, {}, say("-c"));
  machine.AddState(Mood::Busy, say("+b"), say("."), {}, say("-b"));
  machine.OnStateChanged.Add(nullptr, [&](Mood from, Mood to) {
    log +=
        "(" + std::to_string(static_cast<int>(from)) + std::to_string(static_cast<int>(to)) + ")";
  });
  machine.ChangeState(Mood::Busy);
  machine.Update();
  machine.ChangeState(Mood::Busy);
  // Calm is the initial value but was never started, so there is no "-c", though the change is
  // reported as coming from it (0). Changing to the current state stops and starts it again and is
  // reported as well (11).
  EXPECT_EQ(log, "+b(01).-b+b(11)");
  log.clear();
  EXPECT_THROW(machine.ChangeState(Mood::Done), std::out_of_range);
  // The old state is stopped before the new one turns out to be unknown. After the throw Busy is
  // still the current state, although its stop function has run.
  EXPECT_EQ(log, "-b");
  EXPECT_EQ(machine.ToString(), "Busy");

  machine.AddState(Mood::Done, say("+d"));
  // Adding a state again replaces its functions: neither "+c" nor "-c" shows up below.
  machine.AddState(Mood::Calm, [&] { machine.ChangeState(Mood::Done); });
  log.clear();
  machine.ChangeState(Mood::Calm);  // which moves on at once
  // The inner change runs inside the start of Calm, so it is reported first (02) and the outer one
  // after it (10). The last report therefore names Calm, while the machine is in Done.
  EXPECT_EQ(log, "-b+d(02)(10)");
  EXPECT_EQ(machine.CurrentState(), Mood::Done);

  StateMachine<int> floors;
  floors.AddState(-2);
  floors.ChangeState(-2);
  // A state type without names is written as its number.
  EXPECT_EQ(floors.ToString(), "-2");
}

TEST(StateMachineTest, EndsItsStatesWhileTheOwnerCanStillBeRead) {
  TestGame game;
  Ref<Letter> owner = Make('A');
  StateMachine<Mood> machine(*owner);
  int ended = 0;
  // Calm is only added and never entered, yet its end function runs. It counts only if the letter
  // can still be read.
  machine.AddState(Mood::Calm, {}, {}, {}, {}, [&] { ended += owner->letter == 'A'; });
  Destroy(Ref<Component>(owner));
  game.Frame();
  EXPECT_EQ(ended, 1);
}

TEST(StateMachineTest, MayEndBeforeItsOwner) {
  TestGame game;
  Ref<Letter> owner = Make('A');
  int ended = 0;
  auto machine = std::make_unique<StateMachine<Mood>>(*owner);
  machine->AddState(Mood::Calm, {}, {}, {}, {}, [&] { ++ended; });
  // Destroying the machine itself does not call the end functions, and the owner's destruction
  // afterwards must not reach the machine that is gone.
  machine = nullptr;
  Destroy(Ref<Component>(owner));
  game.Frame();
  EXPECT_EQ(ended, 0);
}

class Taker : public ChainBase<std::string> {
 public:
  explicit Taker(char letter) : _letter(letter) {}

 protected:
  // The first character decides. Both steps below append at the end, so the same handlers qualify
  // before and after.
  bool CanHandle(const std::string& request) override { return request[0] == _letter; }
  void ProcessRequest(std::string& request) override { request += _letter; }
  void PostProcessRequest(std::string& request) override { request += '!'; }

 private:
  char _letter;
};

TEST(ChainTest, TheFirstCapableHandlerTakesTheRequest) {
  ChainManager<std::string> chain;
  std::string b = "b", x = "x";
  // With no handler in the chain the request stays as it is.
  chain.Process(b);
  for (char letter : {'a', 'b', 'b'}) chain.AddHandler(std::make_shared<Taker>(letter));
  for (std::string* request : {&b, &x}) {
    chain.Process(*request);
    chain.PostProcess(*request);
  }
  // One 'b' shows that only the first of the two equal handlers took the request; nobody takes x.
  EXPECT_EQ(b, "bb!");
  EXPECT_EQ(x, "x");
}

class Factory_Test : public ConfigAssetSingleton<Factory_Test> {
 public:
  int price = 3, count = 4;
  bool isReady = false;
  void Describe(Fields& fields) override {
    fields("_price", price);
    fields("_count", count);
  }

 protected:
  // Describe leaves isReady out, so only this call can set it.
  void OnInitialize() override { isReady = true; }
};
REGISTER_TYPE(Factory_Test, "Test.Factory_Test", Asset);

TEST(ConfigAssetTest, AFaultyFieldKeepsItsDefault) {
  std::string path = "Parlex/ConfigAssets/" + FieldTypeName<Factory_Test>() + ".json";
  // "_prise" matches no field and "_price" holds a word instead of a number. Each is reported, and
  // "_count" is read all the same.
  TestGame game(
      {.files = {{"a.scene.json", R"({"objects": []})"}, {path, R"({"type": "Test.Factory_Test",
                                      "_prise": 1, "_price": "much", "_count": 9})"}}});
  game.ExpectError("_prise");
  game.ExpectError("_price");
  Shared<Factory_Test> factory = Factory_Test::Instance();
  EXPECT_EQ(factory->price, 3);
  EXPECT_EQ(factory->count, 9);
  EXPECT_TRUE(factory->isReady);
  EXPECT_EQ(Factory_Test::Instance(), factory);
  // The second Instance() returned the loaded object without reading the file again.
  EXPECT_EQ(game.CountLines("_prise"), 1);
}

TEST(ConfigAssetTest, AMissingOrDamagedFileIsLoggedOnce) {
  for (bool isDamaged : {false, true}) {
    TestGame game;
    game.ExpectError("Factory_Test.json");
    if (isDamaged)
      Files::Write(
          Files::ContentPath("Parlex/ConfigAssets/" + FieldTypeName<Factory_Test>()) + ".json",
          "{");
    EXPECT_FALSE(Factory_Test::Instance());
    EXPECT_FALSE(Factory_Test::Instance());
    EXPECT_EQ(game.CountLines("Factory_Test.json"), 1);
    // Instance() says "is missing" only if the file does not exist. The one line about a damaged
    // file comes from loading it, so the count is 1 for a missing file and 0 for a damaged one.
    EXPECT_EQ(game.CountLines("is missing"), !isDamaged);
  }
}

}  // namespace
}  // namespace Parlex
