#pragma once

#include "base/core/components/mono_base.h"
#include "engine/core/run_static.h"
#include "engine/scene/scenes.h"

namespace Parlex {

struct SingletonRules {
  static constexpr bool kInstanceCreates = false;  // only SafeInstance does
  static constexpr bool kClosesAtQuit = false;     // there is no instance once the game quits
  static std::string NameOfCreated(std::string_view fullName) {
    size_t colon = fullName.rfind(':');
    return "[Singleton] " +
           std::string(colon == std::string_view::npos ? fullName : fullName.substr(colon + 1));
  }
};

// The only component of its class, reachable through the class itself. A second one destroys its
// whole object. Once a scene-bound one has died with its scene, there is none until the engine
// creates the next. Overrides of OnCreate and OnDestroy call this one's first.
template <class T, class Base = MonoBase, class Rules = SingletonRules>
class MonoSingleton : public Base {
 public:
  static Ref<T> Instance() {
    State& state = *s_state;
    if (state.isDestroyed || state.isClosed) return {};
    if (!state.instance) state.instance = Scenes::FindFirst<T>();
    if (!state.instance && Rules::kInstanceCreates) Create();
    return state.instance;
  }
  static Ref<T> SafeInstance() {
    if (!Instance() && !s_state->isDestroyed && !s_state->isClosed) Create();
    return s_state->instance;
  }
  static bool HasInstance() { return s_state->instance && !s_state->isDestroyed; }
  static bool IsDestroyed() { return s_state->isDestroyed; }

  // Puts an object below the instance, with its local values kept.
  static void Attach(Transform& transform) {
    if (HasInstance()) transform.SetParent(&s_state->instance->GetTransform(), false);
  }

  virtual bool PersistAcrossScenes() const = 0;

  int ExecutionOrder() const override { return UpdateOrder::Singletons; }

  void OnCreate() override {
    State& state = *s_state;
    if (state.instance && state.instance != static_cast<T*>(this)) {
      Destroy(Ref<SceneObject>(&this->Owner()));
      return;
    }
    // A search may have found this component before the hook ran, but it still has to survive scene
    // changes.
    state.isDestroyed = false;
    state.instance = static_cast<T*>(this);
    if (PersistAcrossScenes()) this->Owner().SurviveSceneChanges();
  }

  void OnDestroy() override {
    State& state = *s_state;
    if (state.instance != static_cast<T*>(this)) return;
    state.instance = nullptr;
    state.isDestroyed = true;
  }

  void OnQuit() override {
    if constexpr (Rules::kClosesAtQuit) *s_state = {.isDestroyed = true, .isClosed = true};
  }

 protected:
  // False for a duplicate, which has nothing to set up.
  bool IsTheInstance() const { return s_state->instance == static_cast<const T*>(this); }

 private:
  struct State {
    Ref<T> instance;
    bool isDestroyed = false;
    bool isClosed = false;
  };

  static void Create() {
    Ref<T> made = SceneObject::Create(Rules::NameOfCreated(TypeNameOf<T>()))->template Add<T>();
    if (!s_state->instance) s_state->instance = made;
    s_state->isDestroyed = false;
  }

  static inline RunStatic<State> s_state;
};

}  // namespace Parlex
