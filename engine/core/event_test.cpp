/*
 * Checks which handlers a raise calls, and in which order, while handlers add, remove, throw or
 * destroy things under it. Listeners write down what they hear, and their hook runs the disturbing
 * step in the middle of a raise. Further tests cover calls that are named in files, with the
 * conversion of their arguments, and references to objects that have ended.
 */
#include "engine/core/event.h"

#include <gtest/gtest.h>

#include "engine/core/authored_event.h"
#include "engine/core/json_fields.h"

namespace {

struct Listener : Object {
  std::vector<int> heard;
  std::function<void()> also;
  void On(int value) {
    heard.push_back(value);
    // Calls a copy, since the hook may clear or replace itself while it runs.
    if (std::function<void()> call = also) call();
  }
  // The sign tells its entries from those of On.
  void OnOther(int value) { heard.push_back(-value); }
  void Say(std::string text) { heard.push_back(static_cast<int>(text.size())); }
};
// Calls from files find these methods by name.
REGISTER_TYPE(Listener, "Test.Listener")
    .Callable("On", &Listener::On)
    .Callable("Say", &Listener::Say);

TEST(EventTest, ARaiseWalksTheListAsItWasAtItsStart) {
  Event<int> event;
  Listener first, second, third;
  event.Add(&first, &Listener::On);
  event.Add(&second, &Listener::On);
  first.also = [&] {
    // Cleared first, or the inner raise would run this hook again without end.
    first.also = nullptr;
    event.Remove(&second, &Listener::On);
    event.Add(&third, &Listener::On);
    event.Raise(7);  // a raise inside a handler finishes first and sees the new list
  };
  // First hears 1, then the inner raise gives 7 to first and third. Second left after the outer
  // walk began and still hears 1; third joined too late for it.
  event.Raise(1);
  event.Raise(2);
  EXPECT_EQ(first.heard, (std::vector{1, 7, 2}));
  EXPECT_EQ(second.heard, (std::vector{1}));
  EXPECT_EQ(third.heard, (std::vector{7, 2}));
}

TEST(EventTest, ADeadOwnerIsSkippedAndItsHandlersLeave) {
  Event<int> event;
  Listener first;
  auto second = std::make_unique<Listener>();
  event.Add(&first, &Listener::On);
  event.Add(second.get(), &Listener::On);
  event.Add(second.get(), &Listener::OnOther);
  // Second ends while the walk is still before its two handlers; both are skipped and leave the
  // count at once, from 3 to 1.
  first.also = [&] { second.reset(); };
  event.Raise(1);
  EXPECT_EQ(event.Count(), 1);
}

TEST(EventTest, RemovesTheLastOfEqualHandlers) {
  Event<int> event;
  Listener one, two;
  event.Add(&one, &Listener::On);
  event.Add(&two, &Listener::On);
  event.Add(&one, &Listener::On);
  // Was never added, so nothing happens.
  event.Remove(&one, &Listener::OnOther);
  // Takes the third entry and leaves one, two. Taking the first would give the order 2, 1.
  event.Remove(&one, &Listener::On);
  std::vector<int> order;
  one.also = [&] { order.push_back(1); };
  two.also = [&] { order.push_back(2); };
  event.Raise(0);
  EXPECT_EQ(order, (std::vector{1, 2}));
}

TEST(EventTest, AHandlerThatThrowsEndsOnlyThatRaise) {
  Event<int> event;
  Listener first, second;
  event.Add(&first, &Listener::On);
  event.Add(&second, &Listener::On);
  first.also = [] { throw std::runtime_error("no"); };
  EXPECT_THROW(event.Raise(1), std::runtime_error);
  first.also = nullptr;
  // The exception has ended the first walk on its way out, so this raise starts afresh and reaches
  // second for the first time.
  event.Raise(2);
  EXPECT_EQ(second.heard, (std::vector{2}));
}

TEST(EventTest, AHandlerMayDestroyTheEvent) {
  auto event = std::make_unique<Event<int>>();
  Listener first, second;
  event->Add(&first, &Listener::On);
  event->Add(&second, &Listener::On);
  // The list detaches the running walk and leaves it the closures, so the raise ends without
  // touching the list again.
  first.also = [&] { event.reset(); };
  event->Raise(1);
  EXPECT_EQ(first.heard.size(), 1u);
  EXPECT_TRUE(second.heard.empty());
}

// The first closure owns what removes the second handler as it is freed.
TEST(EventTest, AClosureThatIsFreedMayTakeTheNextHandlerWithIt) {
  struct Remover {
    Event<>* event;
    uint64_t ticket = 0;
    ~Remover() { event->Remove(ticket); }
  };
  const int before = HandlerList::LiveCount();
  // Three ways to free the closures: clearing, destroying the event, and clearing from within a
  // raise, where freeing waits for the end of the walk.
  void (*const ends[])(std::unique_ptr<Event<>>&) = {
      [](auto& event) { event->Clear(); },
      [](auto& event) { event.reset(); },
      [](auto& event) {
        event->Add(nullptr, [&event] { event->Clear(); });
        event->Raise();
      },
  };
  for (auto end : ends) {
    auto event = std::make_unique<Event<>>();
    // Shared, because copying the closure must not copy the Remover, whose destructor acts.
    auto remover = std::make_shared<Remover>(event.get());
    event->Add(nullptr, [remover] {});
    remover->ticket = event->Add(nullptr, [] {});
    // Now the closure is the only owner, so the Remover ends exactly when the closure is freed.
    remover.reset();
    end(event);
    EXPECT_EQ(HandlerList::LiveCount(), before);
  }
}

TEST(AuthoredEventTest, CallsFromFilesRunFirstWithTheirArgument) {
  AuthoredEvent<int> event;
  Listener listener;
  event.Add(&listener, &Listener::OnOther);
  // Without an argument of its own the first call passes on the raised 3; the others use theirs,
  // and "four" is heard as its length. They precede the handler though it was added earlier.
  event.calls = {
      {&listener, "On", {}, {}}, {&listener, "On", "5", {}}, {&listener, "Say", "four", {}}};
  event.Raise(3);
  EXPECT_EQ(listener.heard, (std::vector{3, 5, 4, -3}));
}

struct Taker : Object {
  std::string got;
  void Switch(bool on) { got += on ? "on, " : "off, "; }
  void Count(int number) { got += std::to_string(number) + ", "; }
  void Say(std::string text) { got += text; }
};
REGISTER_TYPE(Taker, "Test.Taker")
    .Callable("Switch", &Taker::Switch)
    .Callable("Count", &Taker::Count)
    .Callable("Say", &Taker::Say);

TEST(AuthoredEventTest, AnArgumentFitsWhatItsOperationTakes) {
  auto given = [](const std::string& argument) {
    Taker taker;
    AuthoredCall call{.target = &taker};
    // Reads the argument as from a file, so that true, 2.5 and "3" arrive in their JSON kinds.
    JsonFields::ReadText(R"({"argument": )" + argument + "}", JsonFields::Describing(call),
                         JsonFields::Unknown::Report);
    for (const char* operation : {"Switch", "Count", "Say"}) {
      call.operation = operation;
      call.Invoke({});
    }
    return taker.got;
  };
  EXPECT_EQ(given("true"), "on, 1, true");
  EXPECT_EQ(given("false"), "off, 0, false");
  EXPECT_EQ(given("0"), "off, 0, 0");
  // Not zero, so on; the whole number loses its fraction; the text stays as written.
  EXPECT_EQ(given("2.5"), "on, 2, 2.5");
  EXPECT_EQ(given(R"("3")"), "on, 3, 3");
  EXPECT_EQ(given(R"("word")"), "off, 0, word");
}

TEST(RefTest, IdsAreNeverUsedTwice) {
  uint32_t last = 0;
  for (int i = 0; i < 1'000'000; ++i) {
    Object object;
    // Each object ends before the next begins, so its memory may be reused, but its id must not
    // be. ASSERT stops at the first failure.
    ASSERT_GT(object.Id(), last);
    last = object.Id();
  }
}

TEST(RefTest, ReadsNoneAfterTheEndAndNamesTheMissingClass) {
  Ref<Listener> ref;
  {
    Listener listener;
    ref = &listener;
    EXPECT_TRUE(ref);
  }
  // The reference must not take a new object for the one that has ended.
  Object reusesTheSlot;
  EXPECT_FALSE(ref);
  try {
    ref->On(1);
    FAIL();
  } catch (const MissingObject& missing) {
    EXPECT_NE(std::string(missing.what()).find("Listener"), std::string::npos);
  }
}

}  // namespace
