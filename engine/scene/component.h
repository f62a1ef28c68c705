#pragma once

#include <memory>

#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/ref.h"

class RectTransform;
class SceneObject;
class Transform;

// When a component's turn comes within each phase of a frame.
struct UpdateOrder {
  enum : int {
    SceneMasters = -100,  // set the scene's rules before others need them
    Bodies = -60,         // a character and its motor find their parts
    Minds = -55,          // then the controllers that steer it
    Singletons = -50,
    Usual = 0,
    AfterUsual = 10,  // builds on what the others did in the same phase
    Last = 10000,
  };
};

// A behaviour on a scene object. The engine calls its hooks; what a hook throws is logged with
// the object's name and the frame goes on.
class Component : public Object {
 public:
  SceneObject& Owner() const { return *_owner; }
  Transform& GetTransform() const;
  RectTransform* GetRect() const;  // none when the object is no rectangle

  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const;  // enabled, and its object active with all its parents
  void MarkDestroyPending() { _destroyPending = true; }  // searches skip it from now on

  // Components of the same object, as in SceneObject.
  template <class T>
  Ref<T> Get() const;
  template <class T>
  Ref<T> GetInChildren(bool includeInactive = false) const;
  template <class T>
  Ref<T> GetInParents(bool includeInactive = false) const;

  virtual void OnCreate() {}  // once, when first active; all fields are set
  virtual void OnEnable() {}
  virtual void OnStart() {}      // once, before the first tick
  virtual void OnInput();        // each frame before its physics steps, so that keys act at once
  virtual void OnUpdate();       // each frame after them
  virtual void OnLateUpdate();   // after all OnUpdate
  virtual void OnFixedUpdate();  // each physics step
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // only after OnCreate
  virtual void OnPause(bool) {}
  virtual void OnFocus(bool) {}
  virtual void OnQuit() {}
  virtual void OnRectChanged() {}  // the size of the object's rectangle, by layout too
  virtual void OnAuthored() {}     // right after a file has set the fields; no other hook ran yet

  // Raised right after OnDestroy, while everything can still be read.
  Event<>& Ending();

  // Orders new components and every tick; components with the same order run as they joined.
  virtual int ExecutionOrder() const { return UpdateOrder::Usual; }

 private:
  friend class SceneObject;
  friend class World;

  SceneObject* _owner = nullptr;
  bool _enabled = true;
  bool _created = false;
  bool _destroyed = false;  // has had OnDestroy
  bool _running = false;    // has had OnEnable and not OnDisable since
  bool _started = false;
  bool _waitsForStart = false;
  bool _destroyPending = false;
  int _order = 0;
  int _places[4] = {-1, -1, -1, -1};  // in the tick lists
  std::unique_ptr<Event<>> _ending;
};
