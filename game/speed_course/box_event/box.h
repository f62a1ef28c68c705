#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_cached.h"
#include "engine/animation/animator.h"
#include "engine/core/task.h"
#include "engine/physics/contact.h"
#include "engine/tween/tween.h"
#include "game/presentation/ui/ui_button_focus.h"

namespace Game {

class Character;
class ZTL_BoxEvent_Chaser;
class ZTL_BoxEvent_Manager;

// A closed box on the course. Opening it lets a chaser out.
class ZTL_BoxEvent_BoxObj : public MonoCached, public IContactReceiver {
 public:
  bool IsOpen() const { return _isOpen; }
  void Init(const Ref<ZTL_BoxEvent_Manager>& manager) { _manager = manager; }

  void ResetBox();  // closes the box and shows it again
  void Show();      // it can be opened once it has popped up
  void Hide(bool anim);
  void Open();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnTriggerEnter(const Contact& contact) override;
  void OnTriggerExit(const Contact& contact) override;

 private:
  Task<> Appear();
  Task<> LetChaserOut();
  void SpawnChaser();
  void SetTriggerOn(bool on);
  Tween ScaleTo(float scale);
  bool PoseLid();  // false without an animation

  Ref<SceneObject> _visualRoot;
  Ref<SceneObject> _effectOpen, _effectSpawnChaser;
  Ref<ZTL_BoxEvent_Chaser> _chaserPrefab;
  Ref<Animator> _animator;
  std::string _openClip;
  Ref<Collider> _triggerInteract;
  Shared<Parlex::Audio::AudioConfig> _soundOpen, _soundSpawnChaser;

  Ref<ZTL_BoxEvent_Manager> _manager;
  bool _isOpen = false;
  Tween _scaling;
  Task<> _routine;  // of appearing or opening
  Vec3 _originalLocalPos{0, 0, 0};
  Quat _originalLocalRot{1, 0, 0, 0};
};

// Floats over the box at which the player stands.
class ZTL_BoxEvent_Button : public UI_Button_Focus {
 public:
  static void SetTarget(const Ref<ZTL_BoxEvent_BoxObj>& box);

  void OnCreate() override;
  void OnUpdate() override;

 protected:
  void Button_OnClick() override;
};

}  // namespace Game
