/*
 * Decides which trail a character wears and when it changes. Equip events, revives and changes of
 * the availability flag lead to Load, which takes off the old trail first and puts on the new one
 * only if its conditions hold. A character that was moved away just has its drawn trace cleared.
 */
#include "game/speed_course/trails/character_trail.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/item/item_events.h"
#include "game/presentation/fx/fx_particles.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/speed_course/factory_zoomtile.h"

namespace Game {

REGISTER_TYPE(Character_Trail, "Game.Character_Trail", MonoCached);
REGISTER_TYPE(Obby::Character_Trail_Obby, "Obby.Character_Trail_Obby", Character_Trail);

static bool IsOnSpeedCourse() { return Minigame_Static::Type().Value() == Minigame_Type::Zoomtile; }

void Character_Trail::Describe(Fields& fields) {
  fields("_localOffset", _localOffset);
  fields("_reviveChangeMin", _reviveChangeMin);
  fields("_reviveChangeMax", _reviveChangeMax);
}

void Character_Trail::OnCreate() {
  Parlex::StaticBus<Event_Character_Trail_Equip>::Subscribe(this, &Character_Trail::OnEquip);
  Minigame_Static::IsTrailAvailable().OnValueChanged.Add(this, &Character_Trail::OnAvailable);
  const Ref<ICharacterEventSource> wearer = GetInParents<ICharacterEventSource>(true);
  wearer->EventRevive().Add(this, &Character_Trail::OnRevive);
  wearer->EventMovedAway().Add(this, &Character_Trail::OnMovedAway);
}

void Character_Trail::OnStart() {
  _revivesLeft = Random::Global().Range(_reviveChangeMin, _reviveChangeMax + 1);
  LoadOwn();
}

void Character_Trail::OnEquip(const Event_Character_Trail_Equip* event) {
  // Load would take off the trail of a character here, so the event must stop before it.
  if (IsOnSpeedCourse()) return;
  // An event without a character is meant for the player, so the others ignore it.
  if (event->character ? event->character == Character() : IsPlayer()) Load(event->trail);
}

void Character_Trail::OnRevive() {
  // For the player the test ends before the countdown. With 5 revives left, four return here and
  // the fifth changes the trail.
  if (IsPlayer() || --_revivesLeft > 0) return;
  _revivesLeft = Random::Global().Range(_reviveChangeMin, _reviveChangeMax + 1);
  LoadOwn();
}

void Character_Trail::LoadOwn() {
  const auto& all = Factory_Zoomtile::AllTrails();
  if (IsPlayer())
    Load(Factory_Zoomtile::GetEquippedTrail());
  else
    Load(all.empty() ? nullptr : ExtensionsList::GetRandom(all));
}

void Character_Trail::Load(const Shared<ZTL_Trail_Asset>& trail) {
  // Comes before the check so that a trail also vanishes when it is no longer allowed, as after
  // IsTrailAvailable turns false.
  _worn.Drop();
  // Looked at only while loading: a character that starts to fly later keeps its trail until the
  // next Load.
  bool isFlying = !IsPlayer() && Character() && Character()->Controller() &&
                  Character()->Controller()->IsFlyCarpetEnabled();
  bool isAllowed = Minigame_Static::IsTrailAvailable().Value() && !isFlying &&
                   !(IsPlayer() && IsOnSpeedCourse());
  if (!isAllowed) return;
  _worn.Show(trail, GetTransform(), _localOffset);
  if (Ref<Fx_Trail> effect = _worn.Picture() ? _worn.Picture()->Get<Fx_Trail>() : nullptr) {
    effect->SetTime(TrailTime());
    effect->SetWidth(TrailWidth());
  }
}

}  // namespace Game
