#pragma once

#include "base/core/components/mono_singleton.h"

namespace Parlex {

// A library's hub: passes the engine's calls on to all components that have joined, in the order
// of joining. It is created at its first use and lives until the game ends.
template <class Singleton>
class BasicMonoCallback : public Singleton {
 public:
  Event<> EventUpdate;
  Event<> EventLateUpdate;
  Event<> EventFixedUpdate;
  Event<bool> EventApplicationPause;  // true: into the background
  Event<bool> EventApplicationFocus;
  Event<> EventApplicationQuit;
  Event<Ref<Scene>, Ref<Scene>> EventActiveSceneChanged;  // previous, new

  bool PersistAcrossScenes() const override { return true; }

  void OnCreate() override {
    Singleton::OnCreate();
    if (this->IsTheInstance())
      Scenes::ActiveChanged().Add(this, &BasicMonoCallback::OnActiveSceneChanged);
  }
  void OnUpdate() override { EventUpdate.Raise(); }
  void OnLateUpdate() override { EventLateUpdate.Raise(); }
  void OnFixedUpdate() override { EventFixedUpdate.Raise(); }
  void OnPause(bool paused) override { EventApplicationPause.Raise(paused); }
  void OnFocus(bool focused) override { EventApplicationFocus.Raise(focused); }
  void OnQuit() override {
    Singleton::OnQuit();
    EventApplicationQuit.Raise();
  }

 private:
  void OnActiveSceneChanged(Ref<Scene> previous, Ref<Scene> next) {
    EventActiveSceneChanged.Raise(previous, next);
  }
};

class MonoCallback : public BasicMonoCallback<MonoSingleton<MonoCallback>> {};

// Each library instantiates its BasicMonoBase in the .cpp of its hub.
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

}  // namespace Parlex
