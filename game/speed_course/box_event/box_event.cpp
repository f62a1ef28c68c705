/*
 * Keeps the boxes, the chase and the shared event state in step. Boxes report the player and their
 * opening; OnBoxOpened then turns the event on and hides the others. Chaser and boss register
 * here, so that a chase can be cut short. One that ends by itself goes through OnEventEnded, and
 * the boxes return after a random delay; the player's death or finish goes through
 * EndActiveEventNow, which skips the delay.
 */
#include "game/speed_course/box_event/box_event.h"

#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/speed_course/box_event/box.h"
#include "game/speed_course/box_event/box_boss.h"
#include "game/speed_course/box_event/chaser.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_BoxEvent_Config, "Game.ZTL_BoxEvent_Config", Asset);
REGISTER_TYPE(ZTL_BoxEvent_Manager, "Game.ZTL_BoxEvent_Manager", MonoCached);

void ZTL_BoxEvent_Config::Describe(Fields& fields) {
  fields("_respawnDelay", _respawnDelay);
  fields("_chaserDuration", _chaserDuration);
  fields("_chaserKnockbackForce", _chaserKnockbackForce);
  fields("_bossDuration", _bossDuration);
  fields("_chaserTrophyRewardCoefficient", _chaserTrophyRewardCoefficient);
  fields("_trophyRewardMinValue", _trophyRewardMinValue);
  fields("_chaserSpeedRatio", _chaserSpeedRatio);
  fields("_bossSpeedRatio", _bossSpeedRatio);
  fields("_idleAfterSpawn", _idleAfterSpawn);
}

// Keeps the field defaults but for two: the least reward is 100 cups instead of 1, and the idle
// time is 0 instead of 0.5 to 1.5 seconds.
Shared<ZTL_BoxEvent_Config> ZTL_BoxEvent_Config::Unset() {
  auto config = Shared<ZTL_BoxEvent_Config>::Make();
  config->_trophyRewardMinValue = 100;
  config->_idleAfterSpawn = {0, 0};
  return config;
}

double ZTL_BoxEvent_Config::RewardFor(double baseCups) const {
  // With a coefficient of 2 and a minimum of 1, a base of 30.25 gives 60.5, which rounds to the
  // even 60; a base of 0 gives 1.
  return RoundToEven(std::max(_trophyRewardMinValue, _chaserTrophyRewardCoefficient * baseCups));
}

// ---- The boxes

void ZTL_BoxEvent_Manager::Describe(Fields& fields) {
  fields("_config", _config);
  fields("_boxes", _boxes);
}

Shared<ZTL_BoxEvent_Config> ZTL_BoxEvent_Manager::ConfigOf(
    const Ref<ZTL_BoxEvent_Manager>& manager) {
  return manager && manager->_config ? manager->_config : ZTL_BoxEvent_Config::Unset();
}

void ZTL_BoxEvent_Manager::OnCreate() {
  using Parlex::StaticBus;
  StaticBus<Event_ZTL_ReturnBackWithReward>::Subscribe(this, &ZTL_BoxEvent_Manager::OnFinish);
  StaticBus<Event_Character_Dead>::Subscribe(this, &ZTL_BoxEvent_Manager::OnDead);
}

void ZTL_BoxEvent_Manager::OnStart() {
  // The boxes need their manager before they are shown, since their triggers report to it. Empty
  // entries in the list are skipped.
  for (const Ref<ZTL_BoxEvent_BoxObj>& box : _boxes)
    if (box) box->Init(this);
  ShowAllBoxes();
}

void ZTL_BoxEvent_Manager::ShowAllBoxes() {
  for (const Ref<ZTL_BoxEvent_BoxObj>& box : _boxes)
    if (box) box->ResetBox();
}

void ZTL_BoxEvent_Manager::OnPlayerEnterBox(const Ref<ZTL_BoxEvent_BoxObj>& box) {
  // Null is allowed and clears both the remembered box and the button's target.
  _activeProximityBox = box;
  ZTL_BoxEvent_Button::SetTarget(box);
}

void ZTL_BoxEvent_Manager::OnPlayerExitBox(const Ref<ZTL_BoxEvent_BoxObj>& box) {
  // A player who enters box B before leaving box A keeps B as the target, because A is no longer
  // the active one.
  if (box == _activeProximityBox) OnPlayerEnterBox(nullptr);
}

void ZTL_BoxEvent_Manager::OnBoxOpened(const Ref<ZTL_BoxEvent_BoxObj>& opened) {
  OnPlayerEnterBox(nullptr);
  ZTL_Static::Now().IsBoxEventOn.SetValue(true);
  _return.Stop();  // scheduled after the last chase
  for (const Ref<ZTL_BoxEvent_BoxObj>& box : _boxes)
    if (box && box != opened && !box->IsOpen()) box->Hide(true);
}

// ---- The chase

void ZTL_BoxEvent_Manager::UnregisterChaser(const ZTL_BoxEvent_Chaser* chaser) {
  // Compared first, so that a late call from an earlier chaser doesn't drop the present one.
  if (_activeChaser == chaser) _activeChaser = nullptr;
}
void ZTL_BoxEvent_Manager::UnregisterBoss(const ZTL_BoxEvent_Boss* boss) {
  if (_activeBoss == boss) _activeBoss = nullptr;
}

void ZTL_BoxEvent_Manager::ForgetChase() {
  ZTL_Static::Now().IsBoxEventOn.SetValue(false);
  ZTL_Static::Now().BoxEventChaseEndTime.SetValue(0);
}

void ZTL_BoxEvent_Manager::OnEventEnded() {
  ForgetChase();
  // A wait that is still running gives way to the new one, so the boxes return once.
  _return.Stop();
  _return = ReturnBoxes();
}

Task<> ZTL_BoxEvent_Manager::ReturnBoxes() {
  co_await WaitSeconds(
      static_cast<double>(ExtensionsVector2::RandomWithin(ConfigOf(this)->RespawnDelay())));
  ShowAllBoxes();
}

void ZTL_BoxEvent_Manager::EndActiveEventNow() {
  // The event is already off while the boxes wait to return, so a death in that time doesn't
  // shorten the delay.
  if (!ZTL_Static::Now().IsBoxEventOn.Value()) return;
  if (_activeChaser) _activeChaser->ForceEnd();
  if (_activeBoss) _activeBoss->ForceEnd();
  ForgetChase();
  // Has to follow the ForceEnd calls: the boss's cleanup goes through OnEventEnded, which
  // schedules a delayed return that isn't wanted here.
  _return.Stop();
  ShowAllBoxes();  // and stops one that is just opening
}

void ZTL_BoxEvent_Manager::OnFinish(const Event_ZTL_ReturnBackWithReward* event) {
  // An event without a character counts as the player's. Another racer's finish leaves the chase
  // running.
  if (!event->character || event->character->IsPlayer()) EndActiveEventNow();
}
void ZTL_BoxEvent_Manager::OnDead(const Event_Character_Dead* event) {
  if (!event->character || event->character->IsPlayer()) EndActiveEventNow();
}

}  // namespace Game
