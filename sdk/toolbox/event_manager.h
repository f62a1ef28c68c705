#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/scene/scene_object.h"

namespace WelkorCommon {

// The base of all events that can be pushed. An event type names itself in kMessage:
//   struct ScoreChanged : BaseEvent { static constexpr char kMessage[] = "score_changed"; int by;
//   };
struct BaseEvent {
  virtual ~BaseEvent() = default;
};

// Passes events to everybody who listens to their name, in the order of subscribing.
class EventManager {
 public:
  using Handler = std::function<void(const BaseEvent&)>;

  // An owner listens to a name once; a second time throws.
  static void AddEvent(const std::string& eventName, Object& owner, Handler handler);
  static void RemoveEvent(const std::string& eventName, const Object& owner);

  // An exception from a handler ends the round and reaches the caller.
  template <class T>
  static void PushEvent(const T& event) {
    PushEvent(T::kMessage, event);
  }
  static void PushEvent(const std::string& eventName, const BaseEvent& event);
};

// A component that listens from its creation to its end. It subscribes in LoadEvents:
//   void LoadEvents() override { Listen(&Board::OnScore); }
class EventComponent : public Component {
 public:
  void OnCreate() override { LoadEvents(); }
  void OnDestroy() override { ClearEvents(); }

  template <class T>
  void PushEvent(const T& event) {
    EventManager::PushEvent(event);
  }

 protected:
  virtual void LoadEvents() {}
  void ClearEvents();

  template <class Self, class T>
  void Listen(void (Self::*method)(const T&)) {
    EventManager::AddEvent(T::kMessage, *this, [this, method](const BaseEvent& event) {
      (static_cast<Self*>(this)->*method)(static_cast<const T&>(event));
    });
    _eventsInThis.push_back(T::kMessage);
  }

 private:
  std::vector<std::string> _eventsInThis;
};

}  // namespace WelkorCommon
