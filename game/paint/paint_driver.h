#pragma once

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/scene/scene_object.h"

namespace Game {

// Ticks all members of a class, in the order in which they joined, from one object that outlives
// scenes. An exception from one is logged and does not stop the others. T has kDriver, the object's
// name, and kTickFailure, the start of the log line.
template <class T>
class PKB_Driver : public Component {
 public:
  static const std::vector<Ref<T>>& Active() { return s_state->active; }

  static void Join(T* one) {
    s_state->active.push_back(one);
    if (s_state->driver) return;
    Ref<SceneObject> object = SceneObject::Create(T::kDriver);
    object->SurviveSceneChanges();
    s_state->driver = object->Add<PKB_Driver>();
  }
  static void Leave(T* one) { std::erase(s_state->active, Ref<T>(one)); }

  void OnUpdate() override {
    _ticked = s_state->active;
    for (size_t i = 0; i < _ticked.size(); ++i) {
      if (!_ticked[i]) continue;
      try {
        _ticked[i]->Tick();
      } catch (const std::exception& error) {
        Log::Error(std::string(T::kTickFailure) + " '" + _ticked[i]->Owner().Name() + "' (index " +
                       std::to_string(i) + "): " + error.what() + " (This tick failed.)",
                   _ticked[i].Get());
      }
    }
  }

 private:
  struct State {
    std::vector<Ref<T>> active;
    Ref<PKB_Driver> driver;
  };
  static inline RunStatic<State> s_state;
  std::vector<Ref<T>> _ticked;  // the list may change meanwhile
};

}  // namespace Game
