/*
 * Keeps track of who is inside a boss's box and raises events as racers enter and leave, with the
 * zone's music while the player is there. Trigger contacts maintain the list of racers, whereas
 * the quick position check uses bounds stored when the zone is created, so the two are independent
 * of each other. A small component beside it switches on the outline of a boss's skin.
 */
#include "game/speed_course/racers/boss_zone.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/npc/ai.h"
#include "game/presentation/audio/bgm_helper.h"
#include "game/speed_course/box_event/pursuer.h"
#include "game/speed_course/racers/zoomtile_ai.h"
#include "game/speed_course/zoomtile_character.h"

namespace Game {

REGISTER_TYPE(ZTL_AI_Boss_Zone, "Game.ZTL_AI_Boss_Zone", MonoCached);
REGISTER_TYPE(ZTL_Boss_Highlight, "Game.ZTL_Boss_Highlight", MonoCached);
REGISTER_TYPE(ZTL_Boss_State_VIP, "Game.ZTL_Boss_State_VIP", Component);

void ZTL_AI_Boss_Zone::Describe(Fields& fields) {
  fields("_boxZone", _boxZone);
  fields("_AI", _AI);
  fields("_bgm", _bgm);
}

void ZTL_AI_Boss_Zone::OnCreate() {
  BGMHelper::Prepare(_bgm);
  RebuildCache();
  if (_AI) _AI->SetBossZone(this);
}

// The boss itself is always inside.
void ZTL_AI_Boss_Zone::OnStart() {
  if (!_AI) return;
  Ref<ZTL_Character> boss = _AI->AI()->Character()->GetCached<ZTL_Character>();
  if (boss && !IsCharacterInside(boss)) _charactersInside.push_back(boss);
}

void ZTL_AI_Boss_Zone::RebuildCache() {
  // Without a box the zone shrinks to a point at its own position, with a radius of 0.
  const Bounds box =
      _boxZone ? _boxZone->WorldBounds() : Bounds{GetTransform().Position(), {0, 0, 0}};
  _centerWorld = box.center;
  // The larger half wins: half sizes of 10 and 6 give a radius of 10, which reaches the sides but
  // not the corners, 11.7 away.
  _horizontalRadius = std::max(box.extents.x, box.extents.z);
  _minX = box.Min().x;
  _maxX = box.Max().x;
  _minZ = box.Min().z;
  _maxZ = box.Max().z;
}

// The edges count as inside.
bool ZTL_AI_Boss_Zone::IsInsideHorizontalFast(const Vec3& position) const {
  return _minX <= position.x && position.x <= _maxX && _minZ <= position.z && position.z <= _maxZ;
}
bool ZTL_AI_Boss_Zone::IsCharacterInside(const Ref<ZTL_Character>& racer) const {
  return racer && std::ranges::find(_charactersInside, racer) != _charactersInside.end();
}
bool ZTL_AI_Boss_Zone::IsBoxEventActor(const Ref<Character>& character) {
  return character && character->GetInParents<ZTL_BoxEvent_Pursuer>();
}

// Entering and leaving share this filter, so whoever is ignored on the way in is ignored on the
// way out.
Ref<ZTL_Character> ZTL_AI_Boss_Zone::RacerOf(const Contact& contact) {
  auto character = Parlex::OptScriptLookup::TryFindFirst<Character>(contact.other);
  if (!character || IsBoxEventActor(character)) return {};
  return character->GetCached<ZTL_Character>();
}

void ZTL_AI_Boss_Zone::OnTriggerEnter(const Contact& contact) {
  Ref<ZTL_Character> racer = RacerOf(contact);
  if (!racer) return;
  // A second contact adds no second entry, which also covers the boss put in by OnStart. The event
  // is raised for each contact all the same.
  if (!IsCharacterInside(racer)) _charactersInside.push_back(racer);
  EventCharacterEnter.Raise(racer);
  if (!racer->IsPlayer() || !_bgm) return;
  BGMHelper::SetVolume(1);
  BGMHelper::Play(_bgm, BGMHelper::DEFAULT_FADE_TIME);
}

void ZTL_AI_Boss_Zone::OnTriggerExit(const Contact& contact) {
  Ref<ZTL_Character> racer = RacerOf(contact);
  if (!racer) return;
  std::erase(_charactersInside, racer);
  EventCharacterExit.Raise(racer);
  if (racer->IsPlayer() && _bgm) BGMHelper::Fallback();
}

void ZTL_Boss_Highlight::OnCreate() {
  // Listens rather than acting once, because each skin loaded later needs its outline too.
  if (Hub() && Hub()->Character()->Renderer())
    Hub()->Character()->Renderer()->EventSkinLoaded.Add(this, &ZTL_Boss_Highlight::OnSkinLoaded);
}
void ZTL_Boss_Highlight::OnSkinLoaded(Ref<Character_Skin> skin) {
  skin->SetHighlightEffectActive(true);
}

}  // namespace Game
