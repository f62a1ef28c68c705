#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/optimize/collision_lookup.h"
#include "engine/render/sprite.h"
#include "engine/text/text.h"
#include "engine/tween/tween_handle.h"
#include "game/character/character_component.h"
#include "game/character/i_character_collidable.h"
#include "game/obstacles/obstacle_events.h"
#include "game/shell/shell_events.h"

namespace Game {

// A doll that sings while everybody may run, then turns round and shoots whoever still moves.
class Obs_GreenRedLight : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  bool IsGreenLight() const { return _isGreenLight; }
  // True once its head has turned and everybody had time to stop, as long as there is time for a
  // shot.
  bool IsWatching() const;
  float RemainingTime() const { return _timeRemaining; }    // of the green light
  bool IsNeedShoot(const Ref<Character>& character) const;  // in the area where it shoots
  Task<> Shoot(Ref<Character> character);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisable() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  void OnCutSceneComplete(const Event_CutScene_Complete*) { GreenLight(); }
  void GreenLight();
  void RedLight();
  void Turn(bool isGreen, const Color& color, float angle);
  void ShowText();

  Ref<::Text> _lightTxt;
  Ref<SpriteRenderer> _light;
  Ref<Transform> _dollHead;
  Ref<AudioSource> _audioSource;  // its song, heard by everybody in its zone
  Ref<BoxCollider> _boxAttack;
  float _timeRotateHead = 0.5f;
  Ref<SceneObject> _shootLine, _bullet;  // templates
  Shared<Parlex::Audio::AudioConfig> _sfxShoot;

  bool _isGreenLight = true;
  float _volume = 0, _timeRemaining = 0;
  double _watchesFrom = 0, _watchesUntil = 0;  // in game time
  TweenHandle _tweenRotate, _nextPhase;
};

// Keeps the doll's rules for one character: bots stop and go, and whoever moves in red light is
// shot.
class Character_Party : public Character_Component {
 public:
  void OnCreate() override;

 private:
  void OnEnterDollLight(const Event_Character_Party_Enter_DollLight* event);
  void OnExitDollLight(const Event_Character_Party_Exit_DollLight* event);
  void OnTick();
  void DecideToStop();
  bool StandsStill();
  void ComeNearPlayer();
  void Go();

  Ref<Obs_GreenRedLight> _light;  // the doll in whose zone the character is
  bool _isConsiderStop = false;   // whether a bot wants to stop
  double _nextTimeConsiderStop = 0;
  Task<> _shot;  // the doll's shot at this character
};

}  // namespace Game
