#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/enum_names.h"
#include "engine/core/event.h"
#include "engine/scene/component.h"

namespace Parlex {

// A state written as an object.
class IStateMachine {
 public:
  virtual ~IStateMachine() = default;
  virtual void Init() {}
  virtual void OnStart() {}
  virtual void OnUpdate() {}
  virtual void OnFixedUpdate() {}
  virtual void OnStop() {}
  virtual void OnDestroy() {}
};

struct StateMachineRules {
  template <class T>
  using Changed = Event<T, T>;  // the label left, the label entered; or an event without them
};

// States by label, one of them current. Its owner changes the state and drives it each frame. With
// an owner component, the states' end callbacks run when that component is destroyed, while
// everything can still be read.
template <class T, class Rules = StateMachineRules>
class StateMachine {
 public:
  using Callback = std::function<void()>;

  typename Rules::template Changed<T> OnStateChanged;

  StateMachine() = default;
  explicit StateMachine(Component& owner) {
    owner.Ending().Add(&_lifetime, [this] { Dispose(); });
  }
  StateMachine(const StateMachine&) = delete;
  StateMachine& operator=(const StateMachine&) = delete;

  void AddState(T label, Callback onStart = {}, Callback onUpdate = {}, Callback onFixedUpdate = {},
                Callback onStop = {}, Callback onDestroy = {}) {
    auto state = std::make_shared<State>(State{label, std::move(onStart), std::move(onUpdate),
                                               std::move(onFixedUpdate), std::move(onStop),
                                               std::move(onDestroy)});
    for (auto& known : _states)
      if (known->label == label) {
        known = std::move(state);
        return;
      }
    _states.push_back(std::move(state));
  }
  void AddState(T label, std::shared_ptr<IStateMachine> state) {
    state->Init();
    AddState(
        label, [state] { state->OnStart(); }, [state] { state->OnUpdate(); },
        [state] { state->OnFixedUpdate(); }, [state] { state->OnStop(); },
        [state] { state->OnDestroy(); });
  }
  // Entering the state starts the inner machine at this label; leaving it does not stop the inner
  // machine.
  template <class Inner>
  void AddState(T label, StateMachine<Inner, Rules>& subMachine, Inner subMachineStartState) {
    AddState(
        label,
        [&subMachine, subMachineStartState] { subMachine.ChangeState(subMachineStartState); },
        [&subMachine] { subMachine.Update(); }, [&subMachine] { subMachine.FixedUpdate(); });
  }

  // Before the first change: the label of value 0.
  T CurrentState() const { return _current ? _current->label : T{}; }
  T PreviousState() const { return _previous ? _previous->label : CurrentState(); }

  // Stops the current state and starts the other one, also when it is the same. An unknown label
  // throws after the stop; the old state stays current.
  void ChangeState(T label) {
    T left = CurrentState();
    _previous = _current;
    if (_current) Run(_current->onStop);
    _current = Find(label);
    Run(_current->onStart);
    if constexpr (requires { OnStateChanged.Raise(left, label); })
      OnStateChanged.Raise(left, label);
    else
      OnStateChanged.Raise();
  }

  void Update() {
    if (_current) Run(_current->onUpdate);
  }
  void FixedUpdate() {
    if (_current) Run(_current->onFixedUpdate);
  }

  std::string ToString() const {
    if constexpr (NamedEnum<T>)
      return std::string(EnumText(CurrentState()));
    else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
      return std::to_string(static_cast<int64_t>(CurrentState()));
    else
      return std::string(CurrentState());
  }

  // Runs the end of every state, once. The current state stays as it is.
  void Dispose() {
    if (_disposed) return;
    for (size_t i = 0; i < _states.size(); ++i) {
      std::shared_ptr<State> keep = _states[i];
      Run(keep->onDestroy);
    }
    _states.clear();
    _disposed = true;
  }

 private:
  struct State {
    T label;
    Callback onStart, onUpdate, onFixedUpdate, onStop, onDestroy;
  };

  // A callback may replace the state that it belongs to.
  void Run(const Callback& callback) {
    if (!callback) return;
    std::shared_ptr<State> keep = _current;
    callback();
  }
  std::shared_ptr<State> Find(T label) const {
    for (const auto& state : _states)
      if (state->label == label) return state;
    throw std::out_of_range("a state machine has no such state");
  }

  std::vector<std::shared_ptr<State>> _states;  // in the order in which they were added
  std::shared_ptr<State> _current, _previous;
  bool _disposed = false;
  Object _lifetime;  // a machine that ends before its owner no longer hears of the owner's end
};

}  // namespace Parlex
