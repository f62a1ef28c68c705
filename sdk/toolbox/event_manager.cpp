/*
 * Connects event names with handlers. For each name s_all keeps the event and, by the owner's id,
 * the ticket that is needed to remove the handler again. An EventComponent notes the names it
 * listens to, and ClearEvents uses them to take back its subscriptions.
 */
#include "sdk/toolbox/event_manager.h"

#include <map>
#include <stdexcept>

#include "engine/core/run_static.h"

namespace WelkorCommon {

namespace {

struct Listeners {
  Event<const BaseEvent&> event;
  std::map<uint32_t, uint64_t> tickets;  // by owner
};
RunStatic<std::map<std::string, Listeners>> s_all;

}  // namespace

void EventManager::AddEvent(const std::string& eventName, Object& owner, Handler handler) {
  Listeners& listeners = (*s_all)[eventName];
  // The place is taken before the handler is added, so a second attempt throws and leaves the
  // first subscription as it was.
  auto [ticket, isNew] = listeners.tickets.try_emplace(owner.Id());
  if (!isNew) throw std::invalid_argument("listens to " + eventName + " twice");
  ticket->second = listeners.event.Add(&owner, std::move(handler));
}

void EventManager::RemoveEvent(const std::string& eventName, const Object& owner) {
  auto listeners = s_all->find(eventName);
  // An unknown name or owner is no error, so removing twice does nothing.
  if (listeners == s_all->end()) return;
  auto ticket = listeners->second.tickets.find(owner.Id());
  if (ticket == listeners->second.tickets.end()) return;
  listeners->second.event.Remove(ticket->second);
  listeners->second.tickets.erase(ticket);
}

void EventManager::PushEvent(const std::string& eventName, const BaseEvent& event) {
  // Looks the name up with find, as the index operator would create an entry for each event nobody
  // listens to.
  auto listeners = s_all->find(eventName);
  if (listeners != s_all->end()) listeners->second.event.Raise(event);
}

void EventComponent::ClearEvents() {
  for (const std::string& name : _eventsInThis) EventManager::RemoveEvent(name, *this);
  _eventsInThis.clear();
}

}  // namespace WelkorCommon
