#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "engine/core/object.h"
#include "engine/core/type_name.h"

// Thrown by -> and * on a reference that holds nothing.
class MissingObject : public std::runtime_error {
 public:
  explicit MissingObject(std::string_view typeName)
      : std::runtime_error("missing object of type " + std::string(typeName)) {}
};

// A U is a T, or derives from it.
template <class U, class T>
concept IsA = std::is_convertible_v<U*, T*>;

// Holds an object that others may destroy; it then reads as none. T may be a class that is
// only declared, or an interface that the object implements. Compares and hashes by id.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}

  Ref(T* pointer) {
    if (!pointer) return;
    Object* object;
    if constexpr (std::is_base_of_v<Object, T>)
      object = pointer;
    else
      object = dynamic_cast<Object*>(pointer);
    if (!object || !object->IsAlive()) return;
    _pointer = pointer;
    _id = object->_id;
    _slot = object->_slot;
  }

  template <IsA<T> U>
  Ref(const Ref<U>& other) : _pointer(other._pointer), _id(other._id), _slot(other._slot) {}

  T* Get() const { return ObjectSlots::IsAlive(_slot, _id) ? _pointer : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!ObjectSlots::IsAlive(_slot, _id)) throw MissingObject(TypeNameOf<T>());
    return *_pointer;
  }
  explicit operator bool() const { return ObjectSlots::IsAlive(_slot, _id); }

  // The same object seen as another class or interface, none when it is not one.
  template <class U>
  Ref<U> As() const {
    T* pointer = Get();
    return pointer ? Ref<U>(dynamic_cast<U*>(pointer)) : Ref<U>();
  }

  uint32_t Id() const { return _id; }  // stays after the object's end: maps are keyed by it

  template <class U>
  bool operator==(const Ref<U>& other) const {
    return _id == other._id;
  }
  bool operator==(std::nullptr_t) const { return !*this; }
  bool operator==(const T* pointer) const { return Get() == pointer; }

 private:
  template <class U>
  friend class Ref;

  T* _pointer = nullptr;
  uint32_t _id = 0;
  uint32_t _slot = 0;
};

template <class T>
struct std::hash<Ref<T>> {
  size_t operator()(const Ref<T>& ref) const { return ref.Id(); }
};
