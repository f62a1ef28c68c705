/*
 * Gives each object an id and a slot in a shared table, which a Ref compares to learn whether its
 * object still lives. Slots are reused but ids are not, so an old Ref never matches a newcomer.
 */
#include "engine/core/object.h"

namespace {
// Both outlive every static destructor.
std::vector<uint32_t>& freeSlots = *new std::vector<uint32_t>;
uint32_t lastId = 0;
int liveCount = 0;
}  // namespace

// Slot 0 is taken from the start, so no object shares it with an empty Ref.
std::vector<uint32_t>& ObjectSlots::ids = *new std::vector<uint32_t>(1, 0);

Object::Object() : _id(++lastId) {
  if (freeSlots.empty()) {
    _slot = static_cast<uint32_t>(ObjectSlots::ids.size());
    ObjectSlots::ids.push_back(_id);
  } else {
    _slot = freeSlots.back();
    freeSlots.pop_back();
    ObjectSlots::ids[_slot] = _id;
  }
  ++liveCount;
}

Object::~Object() { EndLife(); }

int Object::LiveCount() { return liveCount; }

void Object::EndLife() {
  // The destructor calls this again after an early end; freeing the slot twice would give it to
  // two objects.
  if (_ended) return;
  _ended = true;
  ObjectSlots::ids[_slot] = 0;
  freeSlots.push_back(_slot);
  --liveCount;
  // Starts from the head each time, since a notified link may delete itself.
  while (OwnedLink* link = _firstLink) {
    link->Unlink();
    link->OnOwnerEnded();
  }
}

void OwnedLink::LinkTo(Object& owner) {
  Unlink();
  _owner = &owner;
  _next = owner._firstLink;
  if (_next) _next->_previous = this;
  owner._firstLink = this;
}

void OwnedLink::Unlink() {
  if (!_owner) return;
  if (_previous)
    _previous->_next = _next;
  else
    _owner->_firstLink = _next;
  if (_next) _next->_previous = _previous;
  _owner = nullptr;
  _previous = _next = nullptr;
}
