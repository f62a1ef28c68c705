#pragma once

#include <cstdint>
#include <vector>

class Fields;
class Object;

// Something that ends with an object: a subscription, a task, a tween. It hangs in the object's
// list and is notified once, when the object dies.
class OwnedLink {
 public:
  OwnedLink() = default;
  OwnedLink(const OwnedLink&) = delete;
  OwnedLink& operator=(const OwnedLink&) = delete;
  virtual ~OwnedLink() { Unlink(); }

  void LinkTo(Object& owner);
  void Unlink();
  Object* LinkedTo() const { return _owner; }
  OwnedLink* Next() const { return _next; }

 protected:
  // The link is already out of the list. Deleting itself here is allowed.
  virtual void OnOwnerEnded() = 0;

 private:
  friend class Object;
  Object* _owner = nullptr;
  OwnedLink* _previous = nullptr;
  OwnedLink* _next = nullptr;
};

// What can die while others still hold a Ref to it. Objects belong to the main thread.
class Object {
 public:
  Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object();

  uint32_t Id() const { return _id; }  // never used twice in a process
  bool IsAlive() const { return !_ended; }

  // Names the authored or stored fields once; every loader, cloner and writer walks that list.
  virtual void Describe(Fields&) {}

  OwnedLink* FirstLink() const { return _firstLink; }

  // Objects that live at this moment, whatever their kind. Tests look for leaks with it.
  static int LiveCount();

 protected:
  // From here on every Ref reads none, and what belongs to the object has ended.
  // The memory stays valid until the object is deleted.
  void EndLife();

 private:
  template <class T>
  friend class Ref;
  friend class OwnedLink;

  uint32_t _id;
  uint32_t _slot;
  bool _ended = false;
  OwnedLink* _firstLink = nullptr;
};

namespace ObjectSlots {
// The id that lives in a slot, 0 when the slot is free.
extern std::vector<uint32_t>& ids;
inline bool IsAlive(uint32_t slot, uint32_t id) { return id != 0 && ids[slot] == id; }
}  // namespace ObjectSlots
