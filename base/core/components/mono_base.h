#pragma once

#include "engine/scene/scene_object.h"

namespace Parlex {

class MonoCallback;

// How the library's components behave; the older library has rules of its own.
struct MonoRules {
  using Hub = MonoCallback;
  static constexpr bool kJoinsAtFirstFrame = true;  // else at every enable
};

// Gives access to a component's transform, under the library's names.
class PlacedComponent : public Component {
 public:
  Transform& TransformCached() const { return GetTransform(); }
  RectTransform* RectTransformCached() const { return GetRect(); }  // none when it is no rectangle
  SceneObject& GameObjectCached() const { return Owner(); }
};

// A component that is ticked by the library's hub, in the order in which components joined it: at
// its first frame, then at every enable. A class that overrides OnStart, OnEnable or OnDisable must
// call the base version as well.
template <class Rules>
class BasicMonoBase : public PlacedComponent {
 public:
  using MonoBase = BasicMonoBase;  // so that overrides can call MonoBase::OnStart()

  void OnStart() override {
    _isStarted = true;
    RegisterTick();
  }
  void OnEnable() override {
    if (_isStarted || !Rules::kJoinsAtFirstFrame) RegisterTick();
  }
  void OnDisable() override {
    if (_isStarted || !Rules::kJoinsAtFirstFrame) UnregisterTick();
  }

 protected:
  virtual void Tick() {}
  virtual void LateTick() {}
  virtual void FixedTick() {}

 private:
  void RegisterTick();
  void UnregisterTick();

  bool _tickRegistered = false;
  bool _isStarted = false;
};

using MonoBase = BasicMonoBase<MonoRules>;

}  // namespace Parlex
