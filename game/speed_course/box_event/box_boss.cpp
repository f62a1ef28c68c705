/*
 * Lets a boss rest, then hunt the player until the time is over or its kill trigger catches them.
 * Init has to come first: it brings the boss to life, registers it with the manager and enters
 * Idle, from where OnUpdate drives the state machine on to Chasing. The hunt ends in a reward, a
 * catch or ForceEnd. Each of these clears _isRunning before Cleanup, so that a second ending finds
 * nothing to do.
 */
#include "game/speed_course/box_event/box_boss.h"

#include "base/core/optimize/script_lookup.h"
#include "base/ui/extensions/extensions_vector.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "game/character/camera/camera_shaker.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/npc/ai.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"
#include "game/speed_course/box_event/box_event.h"
#include "game/speed_course/cup_reward.h"
#include "game/speed_course/effect_copy.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_BoxEvent_Boss, "Game.ZTL_BoxEvent_Boss", MonoCached);

using BossState = ZTL_BoxEvent_Boss_State;

void ZTL_BoxEvent_Boss::Describe(Fields& fields) {
  ZTL_BoxEvent_Pursuer::Describe(fields);
  fields("_visualRoot", _visualRoot);
  fields("_killTrigger", _killTrigger);
  fields("_effectDespawn", _effectDespawn);
  fields("_audioAppear", _audioAppear);
}

void ZTL_BoxEvent_Boss::OnCreate() {
  ZTL_BoxEvent_Pursuer::OnCreate();
  // The first function runs on entering a state, the second on each update in it.
  _stateMachine.AddState(
      BossState::Idle, [this] { BeginRest(); },
      [this] {
        if (HasRested()) _stateMachine.ChangeState(BossState::Chasing);
      });
  _stateMachine.AddState(
      BossState::Chasing, [this] { BeginChase(); }, [this] { Chase(); });
}

void ZTL_BoxEvent_Boss::Init(const Vec3& place, const Shared<ZTL_BoxEvent_Config>& config,
                             const Ref<ZTL_BoxEvent_Manager>& manager) {
  _duration = ExtensionsVector2::RandomWithin(config->BossDuration());
  if (_visualRoot) _visualRoot->SetActive(true);
  if (_killTrigger) _killTrigger->SetEnabled(false);  // while it rests, one can still run away
  ComeAlive(place, config, manager);
  Parlex::Audio::AudioManager::Play(_audioAppear, place);
  if (Ref<Game::Character> player = GameStatic::PlayersCharacter();
      player && player->State() == Character_State::Ragdoll)
    player->EscapseFromRagdoll();  // or it would be caught lying down
  if (_manager) _manager->RegisterBoss(this);
  _isRunning = true;
  _stateMachine.ChangeState(BossState::Idle);
}

void ZTL_BoxEvent_Boss::OnUpdate() {
  if (_isRunning) _stateMachine.Update();
}

void ZTL_BoxEvent_Boss::BeginChase() {
  if (_killTrigger) _killTrigger->SetEnabled(true);
  if (_ai) _ai->SetHarmless(false);
  // The countdown starts here and not in Init, so resting takes nothing from it.
  _timeLeft = _duration;
  ShowTimeLeft();
}

void ZTL_BoxEvent_Boss::ShowTimeLeft() {
  ZTL_Static::Now().BoxEventChaseEndTime.SetValue(Clock::Time() + static_cast<double>(_timeLeft));
}

void ZTL_BoxEvent_Boss::Chase() {
  const bool hunts = RunAfterPlayer(_config->BossSpeedRatio(), 0);
  // Switched on again, the trigger also feels a player who already stands in it.
  if (_killTrigger) _killTrigger->SetEnabled(hunts);
  // The end time moves along with the clock while the boss can't hunt, so the countdown stands
  // still. With 12 seconds left it is 112 at time 100 and 113 at time 101.
  if (!hunts) return ShowTimeLeft();
  // Reached in hunting frames alone, so a player has to be hunted for the whole duration to earn
  // the cups.
  _timeLeft -= Clock::Delta();
  if (_timeLeft > 0) return;
  _isRunning = false;
  CupReward::Grant(_config->RewardFor(ZTL_Static::Now().BoxEventBaseTrophy.Value()));
  Cleanup();
}

void ZTL_BoxEvent_Boss::OnTriggerEnter(const Contact& contact) {
  auto caught = Parlex::OptScriptLookup::TryFindFirst<Game::Character>(contact.other);
  // Contacts can also come from another collider of the boss, from someone it doesn't hunt, or
  // after the end; none of these may kill.
  if (!_isRunning || contact.own != _killTrigger || !IsHunted(caught)) return;
  // Cleared before Kill, because the manager answers the player's death with ForceEnd, which would
  // otherwise clean up as well.
  _isRunning = false;
  caught->Kill(Killer_Type::Boss);
  ZTL_Spawner::Respawn(caught);
  Parlex::UINotificationText::Push(Factory_Localize::Get(LocalizeKey::ResultYouWereKilled));
  CameraShaker::Shake(0.6f, 4, 0.3f);
  Haptics::Play(HapticKind::Medium);
  Cleanup();
}

void ZTL_BoxEvent_Boss::ForceEnd() {
  // The exchange reads and clears the flag in one step, so a boss that has already ended isn't
  // cleaned up twice.
  if (std::exchange(_isRunning, false)) Cleanup();
}

void ZTL_BoxEvent_Boss::Cleanup() {
  if (_killTrigger) _killTrigger->SetEnabled(false);
  if (IsAiReady() && Brain()) Brain()->Idle();
  if (_visualRoot) _visualRoot->SetActive(false);
  PlayEffect(_effectDespawn, Place());
  Destroy(Ref<SceneObject>(&Owner()));
  if (!_manager) return;
  // Comes before OnEventEnded, so that the manager no longer holds this boss when it schedules the
  // return of the boxes.
  _manager->UnregisterBoss(this);
  _manager->OnEventEnded();
}

}  // namespace Game
