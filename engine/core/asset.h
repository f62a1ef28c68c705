#pragma once

#include <memory>
#include <string>

#include "engine/core/ref.h"

// Loaded or made content: a mesh, a picture, a settings file. It has an identity and lives as
// long as somebody holds a Shared to it.
class Asset : public Object {
 public:
  const std::string& Name() const { return _name; }  // the file name without its ending
  void SetName(std::string name) { _name = std::move(name); }
  const std::string& Path() const { return _path; }  // empty when it came from no file

  virtual void OnLoaded() {}  // right after a file has set the fields

 private:
  friend class Resources;
  std::string _name;
  std::string _path;
};

// Shared ownership of an asset. Letting go never affects others who still use it. -> on none throws
// MissingObject.
template <class T>
class Shared {
 public:
  Shared() = default;
  Shared(std::nullptr_t) {}
  explicit Shared(std::shared_ptr<T> pointer) : _pointer(std::move(pointer)) {}
  template <IsA<T> U>
  Shared(const Shared<U>& other) : _pointer(other.Pointer()) {}

  template <class... Args>
  static Shared Make(Args&&... args) {
    return Shared(std::make_shared<T>(std::forward<Args>(args)...));
  }

  T* Get() const { return _pointer.get(); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!_pointer) throw MissingObject(TypeNameOf<T>());
    return *_pointer;
  }
  explicit operator bool() const { return _pointer != nullptr; }
  void Reset() { _pointer.reset(); }
  long UseCount() const { return _pointer.use_count(); }
  const std::shared_ptr<T>& Pointer() const { return _pointer; }

  template <class U>
  Shared<U> As() const {
    return Shared<U>(std::dynamic_pointer_cast<U>(_pointer));
  }

  template <class U>
  bool operator==(const Shared<U>& other) const {
    return _pointer.get() == other.Get();
  }
  bool operator==(std::nullptr_t) const { return !_pointer; }

 private:
  std::shared_ptr<T> _pointer;
};

template <class T>
struct std::hash<Shared<T>> {
  size_t operator()(const Shared<T>& asset) const { return std::hash<T*>()(asset.Get()); }
};
