#pragma once

#include <map>

#include "base/core/optimize/collision_lookup.h"
#include "engine/tween/tween_handle.h"
#include "game/obstacles/platform/platform_fade.h"

namespace Game {

// A plate in the floor that is down while anybody stands on it.
class PressureButton : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  enum class DetectMode { TriggerOnly = 0, CollisionOnly = 1, Both = 2 };

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;
  void OnCollisionEnterFunc(Ref<Character> character) override;
  void OnCollisionExitFunc(Ref<Character> character) override;

 protected:
  PressureButton(float pressDown, float releaseBuffer, float minPressedHold)
      : _pressDown(pressDown), _releaseBuffer(releaseBuffer), _minPressedHold(minPressedHold) {}
  virtual void OnPressed() = 0;
  virtual void OnReleased() {}

 private:
  void HandleEnter(const Ref<Character>& character);
  void HandleExit(const Ref<Character>& character);
  void MoveCap(float depth);

  Ref<Transform> _renderer;  // the cap
  float _pressDown, _pressDuration = 0.1f;
  float _releaseBuffer;   // seconds until the cap rises
  float _minPressedHold;  // the shortest time that it stays down
  DetectMode _detectMode = DetectMode::TriggerOnly;

  std::map<uint32_t, int> _characterOverlapCounts;  // touches of each character
  Vec3 _defaultLocalPosition{0, 0, 0};
  double _lastPressedTime = 0;
  TweenHandle _moveTween, _release;
};
ENUM_NAMES_IN_CLASS(PressureButton::DetectMode, TriggerOnly, CollisionOnly, Both)

// Makes something vanish for good.
class Interactive_Button_On : public PressureButton {
 public:
  Interactive_Button_On() : PressureButton(0.2f, 0.08f, 0.15f) {}
  void Describe(Fields& fields) override;

 protected:
  void OnPressed() override;

 private:
  Ref<SceneObject> _target;
};

// Makes something appear for good.
class Interactive_Button_Off : public PressureButton {
 public:
  Interactive_Button_Off() : PressureButton(0.2f, 0.08f, 0) {}
  void Describe(Fields& fields) override;

 protected:
  void OnPressed() override;

 private:
  Ref<SceneObject> _target;
};

// Lets platforms fade away, together or one after the other, until the plate is free again.
class Interactive_Button_Fade : public PressureButton {
 public:
  enum class FadeMode { All = 0, OneByOne = 1 };

  Interactive_Button_Fade() : PressureButton(0.08f, 0, 0) {}
  void Describe(Fields& fields) override;

 protected:
  void OnPressed() override;
  void OnReleased() override;

 private:
  Task<> FadeTargets(CancelToken token);

  std::vector<Ref<PlatformFade>> _targets;
  FadeMode _fadeMode = FadeMode::All;
  float _delayBetween = 0.15f;
  CancelToken _cancelToken;
};
ENUM_NAMES_IN_CLASS(Interactive_Button_Fade::FadeMode, All, OneByOne)

}  // namespace Game
