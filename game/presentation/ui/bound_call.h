#pragma once

#include <functional>
#include <utility>

#include "engine/core/ref.h"

namespace Game {

// A call for later, on an object that may have died by then; in that case nothing happens.
//   options.onReached = {this, &PKB_Tutorial::NextStep};
class BoundCall {
 public:
  BoundCall() = default;
  BoundCall(std::nullptr_t) {}
  BoundCall(Object* owner, std::function<void()> call)
      : _owner(owner), _isBound(owner != nullptr), _call(std::move(call)) {}
  template <class T, class C>
  BoundCall(T* owner, void (C::*method)())
      : BoundCall(owner, [owner, method] { (owner->*method)(); }) {}

  void operator()() const {
    if (_call && (_owner || !_isBound)) _call();
  }

 private:
  Ref<Object> _owner;
  bool _isBound = false;
  std::function<void()> _call;
};

}  // namespace Game
