#pragma once

#include <new>
#include <utility>

// Links every RunStatic that was touched in this run, so that the engine can reset them.
class RunStaticBase {
 public:
  // Called when the engine has stopped: the next run finds initial values again.
  static void ResetAll();

 protected:
  constexpr RunStaticBase() = default;
  void Touched();
  virtual void Reset() = 0;

 private:
  RunStaticBase* _next = nullptr;
};

// Static state of one run of the engine. The value is made at its first use and dropped when
// the engine stops, the last made first; no static destructor does any work.
//   static RunStatic<std::vector<Ref<Popup>>> s_stack;
//   static RunStatic<float> s_volume{[] { return 1.0f; }};
template <class T>
class RunStatic : private RunStaticBase {
 public:
  constexpr RunStatic() : _make([] { return T(); }) {}
  constexpr explicit RunStatic(T (*make)()) : _make(make) {}

  T& operator*() {
    if (!_made) {
      new (&_bytes) T(_make());
      _made = true;
      Touched();
    }
    return *std::launder(reinterpret_cast<T*>(&_bytes));
  }
  T* operator->() { return &**this; }
  bool IsTouched() const { return _made; }

 private:
  void Reset() override {
    _made = false;
    std::launder(reinterpret_cast<T*>(&_bytes))->~T();
  }

  T (*_make)();
  bool _made = false;
  alignas(T) unsigned char _bytes[sizeof(T)] = {};
};
