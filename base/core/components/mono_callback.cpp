#include "base/core/components/mono_callback.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(MonoBase, "Parlex.MonoBase", Component);
REGISTER_TYPE(MonoCallback, "Parlex.MonoCallback", MonoBase);

template <class Rules>
void BasicMonoBase<Rules>::RegisterTick() {
  if (_tickRegistered) return;
  Ref<typename Rules::Hub> hub = Rules::Hub::SafeInstance();
  if (!hub) return;
  hub->EventUpdate.Add(this, &BasicMonoBase::Tick);
  hub->EventLateUpdate.Add(this, &BasicMonoBase::LateTick);
  hub->EventFixedUpdate.Add(this, &BasicMonoBase::FixedTick);
  _tickRegistered = true;
}

template <class Rules>
void BasicMonoBase<Rules>::UnregisterTick() {
  if (!_tickRegistered || !Rules::Hub::HasInstance()) return;
  Ref<typename Rules::Hub> hub = Rules::Hub::Instance();
  hub->EventUpdate.Remove(this, &BasicMonoBase::Tick);
  hub->EventLateUpdate.Remove(this, &BasicMonoBase::LateTick);
  hub->EventFixedUpdate.Remove(this, &BasicMonoBase::FixedTick);
  _tickRegistered = false;
}

template class BasicMonoBase<MonoRules>;

void MonoCallback::OnCreate() {
  MonoSingleton::OnCreate();
  if (IsTheInstance()) Scenes::ActiveChanged().Add(this, &MonoCallback::OnActiveSceneChanged);
}

void MonoCallback::OnActiveSceneChanged(Ref<Scene> previous, Ref<Scene> next) {
  EventActiveSceneChanged.Raise(previous, next);
}

}  // namespace Parlex
