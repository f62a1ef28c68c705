#pragma once

#include "base/core/components/ui_button_base.h"
#include "engine/tween/tween_handle.h"

namespace Parlex {

// Removes its object some time after it was enabled.
class AutoDestructObject : public MonoBase {
 public:
  Event<> OnDestruct;

  void Destruct();

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  float _delay = 0;            // seconds of game time
  bool _deactiveOnly = false;  // else it is destroyed
  TweenHandle _tween;
};

// Keeps one clone of a template at its own place: a new one some time after the last is gone.
class AutoSpawnObject : public MonoBase {
 public:
  void SpawnTheItem();  // in place of the present one

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void FixedTick() override;

 private:
  Ref<SceneObject> _template;
  float _spawnTime = 4;
  bool _spawnAtStart = true;
  Ref<SceneObject> _ins;
  float _timer = 0;
};

class UIButtonOpenURL : public UIButtonBase {
 public:
  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override;

 private:
  std::string _strURL;  // a web or mail address
};

class UIButtonSpawnObject : public UIButtonBase {
 public:
  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override;

 private:
  Ref<SceneObject> _template;
};

// Swings back and forth around its starting position.
class Oscillator : public MonoBase {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 protected:
  void Tick() override;

 private:
  float _amplitude = 1;
  float _period = 1;  // seconds
  Vec3 _direction{0, 1, 0};
  Vec3 _startPosition{0, 0, 0};  // relative to its parent, so that it moves with it
};

// Sets the game's frame rate.
class FpsUnlock : public Component {
 public:
  int TargetFPS = 60;
  int VSyncCount = 0;

  virtual void UpdateSettings();

  void Describe(Fields& fields) override;
  void OnStart() override { UpdateSettings(); }
};

}  // namespace Parlex
