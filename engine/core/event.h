#pragma once

#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "engine/core/ref.h"

// Identifies a handler: an object with one of its methods, a free function, or a ticket number.
struct HandlerKey {
  const void* owner = nullptr;
  uintptr_t method[2] = {0, 0};

  bool operator==(const HandlerKey&) const = default;
};

template <>
struct std::hash<HandlerKey> {
  size_t operator()(const HandlerKey& key) const {
    return reinterpret_cast<uintptr_t>(key.owner) * 31 + key.method[0] * 17 + key.method[1];
  }
};

// The ordered list behind every Event, free of its argument types.
class HandlerList {
 public:
  struct Node : OwnedLink {
    HandlerList* list = nullptr;
    HandlerKey key;
    uint64_t joined = 0;
    uint64_t left = 0;  // 0 while it is on the list
    Node* previous = nullptr;
    Node* next = nullptr;
    Node* previousEqual = nullptr;  // the equal handler added before this one
    bool ownerEnded = false;

    Node() { ++s_nodeCount; }
    ~Node() override { --s_nodeCount; }

   protected:
    void OnOwnerEnded() override;
  };

  HandlerList() = default;
  HandlerList(const HandlerList&) = delete;
  HandlerList& operator=(const HandlerList&) = delete;
  ~HandlerList();

  void Append(std::unique_ptr<Node> node, Object* owner);
  bool RemoveLast(const HandlerKey& key);
  void Clear();
  int Count() const { return _count; }

  // One walk over the list as it was when the walk began.
  class Walk {
   public:
    explicit Walk(HandlerList& list);
    ~Walk();
    Node* Next();  // none at the end, or when the list itself is gone

   private:
    HandlerList* _list;
    Walk* _outer;
    uint64_t _began;
    Node* _last = nullptr;
    Node* _orphans = nullptr;  // handlers of a list that ended while it was walked
    friend class HandlerList;
  };

  static uint64_t NextTicket();
  // Handlers on all lists together. Tests look for leaks with it.
  static int LiveCount() { return s_nodeCount; }

 private:
  void Leave(Node& node);
  void TakeOut(Node& node);
  static void FreeChain(Node* first);
  void FreeAllLeft();

  static inline int s_nodeCount = 0;
  Node* _first = nullptr;
  Node* _last = nullptr;
  std::unordered_map<HandlerKey, Node*> _lastEqual;
  uint64_t _changes = 0;
  int _count = 0;
  bool _hasLeft = false;
  Walk* _walk = nullptr;
};

// An ordered list of handlers. A raise walks the list as it was at its start: handlers added
// meanwhile wait for the next raise, removed ones are still called, those whose object has died are
// skipped. A handler that throws ends the raise; the exception reaches the raiser.
//   button.clicked.Add(this, &Shop::OnBuy);      ends with this object, if it is an Object
template <class... Args>
class Event {
 public:
  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  template <class T, class C>
  void Add(T* owner, void (C::*method)(Args...)) {
    Join(KeyOf(owner, method), OwnerOf(owner),
         [target = static_cast<C*>(owner), method](Args... args) { (target->*method)(args...); });
  }
  template <class T, class C>
  void Add(const Ref<T>& owner, void (C::*method)(Args...)) {
    Add(&*owner, method);
  }
  // Removes the handler that was added last among equal ones; an unknown one is ignored.
  template <class T, class C>
  void Remove(T* owner, void (C::*method)(Args...)) {
    _handlers.RemoveLast(KeyOf(owner, method));
  }

  void Add(void (*function)(Args...)) { Join(KeyOf(function), nullptr, function); }
  void Remove(void (*function)(Args...)) { _handlers.RemoveLast(KeyOf(function)); }

  // A closure ends with its owner, or is removed by the ticket it gets here.
  uint64_t Add(Object* owner, std::function<void(Args...)> function) {
    uint64_t ticket = HandlerList::NextTicket();
    Join(KeyOf(ticket), owner, std::move(function));
    return ticket;
  }
  void Remove(uint64_t ticket) { _handlers.RemoveLast(KeyOf(ticket)); }

  void Clear() { _handlers.Clear(); }
  int Count() const { return _handlers.Count(); }
  explicit operator bool() const { return Count() > 0; }

  void Raise(Args... args) {
    if (_handlers.Count() == 0) return;
    HandlerList::Walk walk(_handlers);
    while (HandlerList::Node* node = walk.Next()) static_cast<Handler*>(node)->function(args...);
  }

 private:
  struct Handler : HandlerList::Node {
    std::function<void(Args...)> function;
  };

  template <class T>
  static Object* OwnerOf(T* owner) {
    if constexpr (std::is_base_of_v<Object, T>)
      return owner;
    else if constexpr (std::is_polymorphic_v<T>)
      return dynamic_cast<Object*>(owner);
    else
      return nullptr;
  }
  template <class T, class C>
  static HandlerKey KeyOf(T* owner, void (C::*method)(Args...)) {
    HandlerKey key{static_cast<C*>(owner), {}};
    std::memcpy(key.method, &method, sizeof method);
    return key;
  }
  static HandlerKey KeyOf(void (*function)(Args...)) {
    return {nullptr, {reinterpret_cast<uintptr_t>(function), 0}};
  }
  static HandlerKey KeyOf(uint64_t ticket) { return {nullptr, {ticket, 1}}; }

  void Join(const HandlerKey& key, Object* owner, std::function<void(Args...)> function) {
    auto handler = std::make_unique<Handler>();
    handler->key = key;
    handler->function = std::move(function);
    _handlers.Append(std::move(handler), owner);
  }

  HandlerList _handlers;
};
