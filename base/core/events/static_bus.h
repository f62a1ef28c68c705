#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "engine/core/event.h"
#include "engine/core/run_static.h"

namespace Parlex {

// What a bus can carry. Events are plain structs with constant fields.
struct IEvent {};

// One channel for the whole game per kind of event, and per library that has buses. Posting calls
// every handler, in the order of subscribing, before it returns. A task started in a handler has to
// copy what it needs from the event.
//   StaticBus<Event_Character_Dead>::Subscribe(this, &Camera::OnDead);
//   StaticBus<Event_Character_Dead>::Post({.character = this});
template <class T, class Library = void>
requires std::is_base_of_v<IEvent, T>
class StaticBus {
 public:
  template <class Owner, class C>
  static void Subscribe(Owner* owner, void (C::*handler)(const T*)) {
    s_handlers->Add(owner, handler);
  }
  template <class Owner, class C>
  static void Unsubscribe(Owner* owner, void (C::*handler)(const T*)) {
    s_handlers->Remove(owner, handler);
  }
  static uint64_t Subscribe(Object* owner, std::function<void(const T*)> handler) {
    return s_handlers->Add(owner, std::move(handler));
  }
  static void Unsubscribe(uint64_t ticket) { s_handlers->Remove(ticket); }

  static void Post(const T& event) { s_handlers->Raise(&event); }
  static void Post() { s_handlers->Raise(nullptr); }  // events without data carry no object
  static int HandlerCount() { return s_handlers->Count(); }

 private:
  static inline RunStatic<Event<const T*>> s_handlers;
};

// A bus as an object, with a channel of its own for each kind of event.
class EventBus {
 public:
  template <class T, class Owner, class C>
  requires std::is_base_of_v<IEvent, T>
  void Subscribe(Owner* owner, void (C::*handler)(const T*)) { Channel<T>().Add(owner, handler); }
  template <class T, class Owner, class C>
  requires std::is_base_of_v<IEvent, T>
  void Unsubscribe(Owner* owner, void (C::*handler)(const T*)) {
    Channel<T>().Remove(owner, handler);
  }
  template <class T>
  requires std::is_base_of_v<IEvent, T>
  void Post(const T* event) { Channel<T>().Raise(event); }

 private:
  struct AnyChannel {
    virtual ~AnyChannel() = default;
  };
  template <class T>
  struct ChannelOf : AnyChannel {
    Event<const T*> handlers;
  };
  template <class T>
  Event<const T*>& Channel() {
    std::unique_ptr<AnyChannel>& channel = _channels[typeid(T)];
    if (!channel) channel = std::make_unique<ChannelOf<T>>();
    return static_cast<ChannelOf<T>&>(*channel).handlers;
  }
  std::unordered_map<std::type_index, std::unique_ptr<AnyChannel>> _channels;
};

}  // namespace Parlex
