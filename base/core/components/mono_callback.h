#pragma once

#include "base/core/components/mono_singleton.h"

namespace Parlex {

// The hub: passes the engine's calls on to everyone who has joined, in the order of joining.
// It is made when somebody needs it first and lives until the game ends.
class MonoCallback : public MonoSingleton<MonoCallback> {
 public:
  Event<> EventUpdate;
  Event<> EventLateUpdate;
  Event<> EventFixedUpdate;
  Event<bool> EventApplicationPause;  // true: into the background
  Event<bool> EventApplicationFocus;
  Event<> EventApplicationQuit;
  Event<Ref<Scene>, Ref<Scene>> EventActiveSceneChanged;  // previous, new

  bool PersistAcrossScenes() const override { return true; }

  void OnCreate() override;
  void OnUpdate() override { EventUpdate.Raise(); }
  void OnLateUpdate() override { EventLateUpdate.Raise(); }
  void OnFixedUpdate() override { EventFixedUpdate.Raise(); }
  void OnPause(bool paused) override { EventApplicationPause.Raise(paused); }
  void OnFocus(bool focused) override { EventApplicationFocus.Raise(focused); }
  void OnQuit() override { EventApplicationQuit.Raise(); }

 private:
  void OnActiveSceneChanged(Ref<Scene> previous, Ref<Scene> next);
};

}  // namespace Parlex
