#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "base/core/components/mono_cached.h"
#include "engine/core/run_static.h"
#include "engine/physics/contact.h"
#include "engine/physics/physics_2d.h"

namespace Parlex {

// Maps colliders to the world objects ("owners") that react to them, separately for each interface
// T. Owners are called in the order in which they registered; changes during a call take effect at
// the next one.
template <class AnyCollider>
class CollisionLookup {
 public:
  using Colliders = std::vector<Ref<AnyCollider>>;

  template <class T>
  static void Register(const Ref<T>& owner, const Colliders& colliders) {
    if (!owner) return;
    for (const Ref<AnyCollider>& collider : colliders) {
      if (!collider) continue;
      Owners<T>& owners = (*s_owners<T>)[collider.Id()];
      if (owners && std::ranges::find(*owners, owner) != owners->end()) continue;
      auto changed = owners ? std::make_shared<List<T>>(*owners) : std::make_shared<List<T>>();
      changed->push_back(owner);
      owners = std::move(changed);
    }
  }

  template <class T>
  static void Unregister(const Ref<T>& owner, const Colliders& colliders) {
    for (const Ref<AnyCollider>& collider : colliders) {
      auto found = s_owners<T>->find(collider.Id());
      if (found == s_owners<T>->end()) continue;
      auto changed = std::make_shared<List<T>>(*found->second);
      std::erase(*changed, owner);
      if (changed->empty())
        s_owners<T>->erase(found);
      else
        found->second = std::move(changed);
    }
  }

  template <class T, class Call>
  static void ForEach(const Ref<AnyCollider>& collider, Call&& call) {
    Owners<T> owners = Find<T>(collider);
    if (!owners) return;
    for (const Ref<T>& owner : *owners)
      if (owner) call(owner);
  }

  // Fills the list with the owners of a collider.
  template <class T>
  static void GetSnapshot(const Ref<AnyCollider>& collider, std::vector<Ref<T>>& owners) {
    owners.clear();
    ForEach<T>(collider, [&owners](const Ref<T>& owner) { owners.push_back(owner); });
  }

  template <class T>
  static Ref<T> TryGetFirst(const Ref<AnyCollider>& collider) {
    if (Owners<T> owners = Find<T>(collider))
      for (const Ref<T>& owner : *owners)
        if (owner) return owner;
    return {};
  }

  static void Clear() {  // of every interface
    for (void (*clear)() : *s_clears) clear();
  }

 private:
  template <class T>
  using List = std::vector<Ref<T>>;
  template <class T>
  using Owners = std::shared_ptr<const List<T>>;  // never changed: a call may be walking it

  template <class T>
  static Owners<T> Find(const Ref<AnyCollider>& collider) {
    auto found = s_owners<T>->find(collider.Id());
    return found == s_owners<T>->end() ? nullptr : found->second;
  }

  static inline RunStatic<std::vector<void (*)()>> s_clears;  // one for each interface in use
  template <class T>
  static std::unordered_map<uint32_t, Owners<T>> MakeOwners() {
    s_clears->push_back([] { s_owners<T>->clear(); });
    return {};
  }
  template <class T>
  static inline RunStatic<std::unordered_map<uint32_t, Owners<T>>> s_owners{
      &MakeOwners<T>};  // by collider
};
using OptCollisionLookup = CollisionLookup<Collider>;
using OptCollisionLookup2D = CollisionLookup<Collider2D>;

// A world object that reacts to touches of its colliders while it is enabled. It derives from its
// owner interfaces through this base:
//   class Checkpoint : public OptCollisionRegister<ICharacterCollidable> { ... };
// Overrides of OnCreate, OnEnable and OnDisable call this one's first.
template <class AnyCollider, class... Interfaces>
class CollisionRegister : public MonoCached, public Interfaces... {
 public:
  using OptCollisionRegister = CollisionRegister;  // for calls from overrides

  void Describe(Fields& fields) override { fields("_colliders", _colliders); }

  void OnCreate() override {
    if (_colliders.empty()) _colliders = this->Owner().template GetAllInChildren<AnyCollider>(true);
  }
  void OnEnable() override {
    (CollisionLookup<AnyCollider>::Register(Ref<Interfaces>(this), _colliders), ...);
  }
  void OnDisable() override {
    (CollisionLookup<AnyCollider>::Unregister(Ref<Interfaces>(this), _colliders), ...);
  }

  const std::vector<Ref<AnyCollider>>& Colliders() const { return _colliders; }

 protected:
  std::vector<Ref<AnyCollider>> _colliders;  // all of its object and below when none are authored
};
template <class... Interfaces>
using OptCollisionRegister = CollisionRegister<Collider, Interfaces...>;
template <class First, class Second>
using OptCollisionRegister2 = CollisionRegister<Collider, First, Second>;
template <class Interface>
using OptCollisionRegister2D = CollisionRegister<Collider2D, Interface>;
template <class First, class Second>
using OptCollisionRegisterPair2D = CollisionRegister<Collider2D, First, Second>;
template <class First, class Second, class Third>
using OptCollisionRegisterTriple2D = CollisionRegister<Collider2D, First, Second, Third>;

// A moving body: passes each thing it touches to that thing's owners of interface T.
template <class T, class Base>
class CollisionSensor : public Base, public IContactReceiver {
 public:
  using OptCollisionSensor = CollisionSensor;  // for calls from overrides

  void OnCollisionEnter(const Contact& contact) override {
    Dispatch(contact, &CollisionSensor::OnCollisionEnterFunc);
  }
  void OnCollisionExit(const Contact& contact) override {
    Dispatch(contact, &CollisionSensor::OnCollisionExitFunc);
  }
  void OnTriggerEnter(const Contact& contact) override {
    Dispatch(contact, &CollisionSensor::OnTriggerEnterFunc);
  }
  void OnTriggerExit(const Contact& contact) override {
    Dispatch(contact, &CollisionSensor::OnTriggerExitFunc);
  }

 protected:
  virtual void OnCollisionEnterFunc(Ref<T>) {}
  virtual void OnCollisionExitFunc(Ref<T>) {}
  virtual void OnTriggerEnterFunc(Ref<T>) {}
  virtual void OnTriggerExitFunc(Ref<T>) {}
  virtual bool FeelsWith(const Ref<Collider>& /*own*/) const { return true; }

 private:
  void Dispatch(const Contact& contact, void (CollisionSensor::*handler)(Ref<T>)) {
    if (!FeelsWith(contact.own)) return;
    OptCollisionLookup::ForEach<T>(contact.other,
                                   [&](const Ref<T>& owner) { (this->*handler)(owner); });
  }
};
template <class T>
using OptCollisionSensor = CollisionSensor<T, MonoCached>;
template <class T>
using OptCollisionSensorFast = CollisionSensor<T, MonoCachedFast>;

template <class T, class Base>
class CollisionSensor2D : public Base, public IContactReceiver2D {
 public:
  void OnTriggerEnter2D(const Contact2D& contact) override {
    Dispatch(contact, &CollisionSensor2D::OnTriggerEnterFunc);
  }
  void OnTriggerExit2D(const Contact2D& contact) override {
    Dispatch(contact, &CollisionSensor2D::OnTriggerExitFunc);
  }
  void OnCollisionEnter2D(const Contact2D& contact) override {
    Dispatch(contact, &CollisionSensor2D::OnCollisionEnterFunc);
  }
  void OnCollisionExit2D(const Contact2D& contact) override {
    Dispatch(contact, &CollisionSensor2D::OnCollisionExitFunc);
  }

 protected:
  virtual void OnTriggerEnterFunc(Ref<T>) {}
  virtual void OnTriggerExitFunc(Ref<T>) {}
  virtual void OnCollisionEnterFunc(Ref<T>) {}
  virtual void OnCollisionExitFunc(Ref<T>) {}

 private:
  void Dispatch(const Contact2D& contact, void (CollisionSensor2D::*handler)(Ref<T>)) {
    OptCollisionLookup2D::ForEach<T>(contact.other,
                                     [&](const Ref<T>& owner) { (this->*handler)(owner); });
  }
};
template <class T>
using OptCollisionSensor2D = CollisionSensor2D<T, MonoCached>;
template <class T>
using OptCollisionSensorFast2D = CollisionSensor2D<T, MonoCachedFast>;

}  // namespace Parlex
