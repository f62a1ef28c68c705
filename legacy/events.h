#pragma once

#include "base/core/events/static_bus.h"
#include "base/core/state/state_machine.h"

namespace Yarnkit {

using Parlex::EventBus;
using Parlex::IEvent;
using Parlex::IStateMachine;

// Separates these buses from the base library's, which may carry the same events.
struct OwnBuses;
template <class T>
using StaticBus = Parlex::StaticBus<T, OwnBuses>;

struct StateMachineRules {
  template <class T>
  using Changed = Event<>;  // without the old and new labels
};

// Its states have no callback for physics steps.
template <class T>
class StateMachine : public Parlex::StateMachine<T, StateMachineRules> {
 public:
  using Base = Parlex::StateMachine<T, StateMachineRules>;
  using Callback = typename Base::Callback;

  void AddState(T label, Callback onStart = {}, Callback onUpdate = {}, Callback onStop = {}) {
    Base::AddState(label, std::move(onStart), std::move(onUpdate), {}, std::move(onStop));
  }
  void AddState(T label, std::shared_ptr<IStateMachine> state) {
    Base::AddState(label, std::move(state));
  }
  // Entering the state starts the inner machine at this label; leaving it does not stop the inner
  // machine.
  template <class Inner>
  void AddState(T label, StateMachine<Inner>& subMachine, Inner subMachineStartState) {
    Base::AddState(label, subMachine, subMachineStartState);
  }
};

}  // namespace Yarnkit
