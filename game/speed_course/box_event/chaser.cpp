/*
 * Runs the first pursuer of a box event, from its leap out of the box to the moment a boss takes
 * its place. Init prepares the character and starts a state machine that goes from appearing
 * through a rest and the hunt to the transformation, and OnUpdate drives it while _isRunning is
 * set. The attack zone reports contacts to the chaser, which decides whether they count. An event
 * ends here either early through ForceEnd or by handing config, manager and last firm ground to
 * the boss.
 */
#include "game/speed_course/box_event/chaser.h"

#include "base/core/optimize/script_lookup.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "game/character/camera/camera_shaker.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/speed_course/box_event/box_boss.h"
#include "game/speed_course/box_event/box_event.h"
#include "game/speed_course/box_event/chaser_animation.h"
#include "game/speed_course/effect_copy.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_BoxEvent_Chaser, "Game.ZTL_BoxEvent_Chaser", MonoCached);
REGISTER_TYPE(ZTL_BoxEvent_Chaser_AttackZone, "Game.ZTL_BoxEvent_Chaser_AttackZone", Component);

using Parlex::Audio::AudioManager;
using ChaserState = ZTL_Chaser_State;

void ZTL_BoxEvent_Chaser::Describe(Fields& fields) {
  ZTL_BoxEvent_Pursuer::Describe(fields);
  fields("_anim", _anim);
  fields("_offsetFollow", _offsetFollow);
  fields("_bossPrefab", _bossPrefab);
  fields("_effectTransform", _effectTransform);
  fields("_soundSpawnBoss", _soundSpawnBoss);
  fields("_soundAttackPlayer", _soundAttackPlayer);
}

void ZTL_BoxEvent_Chaser::OnCreate() {
  ZTL_BoxEvent_Pursuer::OnCreate();
  if (!_anim) _anim = GetInChildren<ZTL_BoxEvent_Chaser_Anim>(true);

  // Follow and TransformToBoss share this countdown, so each has to set _timeLeft on entry.
  auto spend = [this] { return (_timeLeft -= Clock::Delta()) <= 0; };
  _stateMachine.AddState(
      ChaserState::Appear,
      [this] {
        if (_anim) _anim->PlayAppear();
      },
      [this] { _stateMachine.ChangeState(ChaserState::Idle); });
  _stateMachine.AddState(
      ChaserState::Idle, [this] { BeginRest(); },
      [this] {
        if (HasRested()) _stateMachine.ChangeState(ChaserState::Follow);
      });
  _stateMachine.AddState(
      ChaserState::Follow,
      [this] {
        _timeLeft = _duration;
        if (_anim) _anim->PlayMoveLoop();
      },
      [this, spend] {
        // The order matters: RunAfterPlayer returns false while the player can't be hurt, and
        // spend is then not called. With a duration of 8 seconds and a player shielded for 2 of
        // them, the change comes after 10.
        if (RunAfterPlayer(_config->ChaserSpeedRatio(), _offsetFollow) && spend())
          _stateMachine.ChangeState(ChaserState::TransformToBoss);
      });
  // Without an animation the time is 0 and the first update completes the change.
  _stateMachine.AddState(
      ChaserState::TransformToBoss, [this] { _timeLeft = _anim ? _anim->PlayTransform() : 0; },
      [this, spend] {
        if (spend()) CompleteTransformation();
      });
}

void ZTL_BoxEvent_Chaser::Init(const Vec3& place, float duration,
                               const Shared<ZTL_BoxEvent_Config>& config,
                               const Ref<ZTL_BoxEvent_Manager>& manager) {
  _duration = duration;
  // Gives the boss a place even if the chaser never stands on firm ground.
  _lastGround = place;
  ZTL_Static::Now().BoxEventBaseTrophy.SetValue(
      Factory_Zoomtile::GetHighestUnlockedWorldDeepestStageTrophy());
  // Sets _config and _manager, which the lines below and the states rely on, so it must come
  // before the first state.
  ComeAlive(place, config, manager);
  Ref<ICheckpoint> checkpoint = Checkpoint_Static::Get(Checkpoint_Static::PlayersIndex());
  // The chaser takes over the player's checkpoint.
  if (_character && _character->Checkpoint() && checkpoint)
    _character->Checkpoint()->Now().SetValue(checkpoint->Index());
  if (_manager) _manager->RegisterChaser(this);
  _isRunning = true;
  _stateMachine.ChangeState(ChaserState::Appear);
}

void ZTL_BoxEvent_Chaser::OnUpdate() {
  if (!_isRunning) return;
  // The AI may not be ready when Init runs, so this is tried in each update until it succeeds
  // once.
  if (!_reviveEventReleased && IsAiReady() && Brain()) {
    _reviveEventReleased = true;
    Brain()->ReleaseReviveEvent();
  }
  // Noted before the state machine runs, so a transformation in this same update uses the newest
  // ground.
  if (_character && _character->Controller() && _character->Controller()->IsStableOnGround())
    _lastGround = Place();
  _stateMachine.Update();
}

void ZTL_BoxEvent_Chaser::ForceEnd() {
  // The exchange makes a second call harmless, as well as one after CompleteTransformation has
  // cleared the flag.
  if (!std::exchange(_isRunning, false)) return;
  if (_anim) _anim->Stop();
  Destroy(Ref<SceneObject>(&Owner()));
}

void ZTL_BoxEvent_Chaser::OnDestroy() {
  // ForceEnd and CompleteTransformation both end in Destroy, so signing off here serves the two of
  // them.
  if (_manager) _manager->UnregisterChaser(this);
}

void ZTL_BoxEvent_Chaser::CompleteTransformation() {
  // Cleared first, so that further contacts and updates do nothing while the object awaits its
  // destruction.
  _isRunning = false;
  PlayEffect(_effectTransform, _lastGround);
  if (_bossPrefab) {
    Ref<ZTL_BoxEvent_Boss> boss =
        ExtensionsGameObject::Create(_bossPrefab, _lastGround, Quat(1, 0, 0, 0));
    boss->Owner().SetActive(true);
    boss->Init(_lastGround, _config, _manager);
  } else if (_manager) {
    // With no boss to end the event later, the chaser has to report the end itself.
    _manager->OnEventEnded();
  }
  AudioManager::Play(_soundSpawnBoss);
  Destroy(Ref<SceneObject>(&Owner()));
}

// ---- Pushing

void ZTL_BoxEvent_Chaser::TryAttack(const Ref<Collider>& other) {
  auto hit = Parlex::OptScriptLookup::TryFindFirst<Game::Character>(other);
  if (!_isRunning || !IsHunted(hit) || !Character_Extensions::IsHitAllowed(hit)) return;
  hit->OnHit();
  const Vec3 place = hit->GetTransform().Position();
  Vec3 away = (place - Place()) * Vec3(1, 0, 1);
  // Within a centimetre of each other there is no usable direction to normalise, so the player is
  // pushed the way the chaser faces.
  if (SquaredLength(away) < 1e-4f) away = GetTransform().Forward();
  if (Ref<Character_Skin> skin = hit->Renderer() ? hit->Renderer()->Skin() : nullptr)
    skin->ActiveRagdollWithForce(
        Normalized(away) * _config->ChaserKnockbackForce() + Vec3(0, -5, 0), place);
  CameraShaker::Shake(0.3f, 3, 0.15f);
  Haptics::Play(HapticKind::Medium);
  AudioManager::Play(_soundAttackPlayer, place);
  if (_anim) _anim->PlayAttack();
}

void ZTL_BoxEvent_Chaser_AttackZone::OnCreate() {
  if (!_owner) _owner = GetInParents<ZTL_BoxEvent_Chaser>(true);
}

void ZTL_BoxEvent_Chaser_AttackZone::OnTriggerEnter(const Contact& contact) {
  if (_owner) _owner->TryAttack(contact.other);
}

}  // namespace Game
