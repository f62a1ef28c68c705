/*
 * Ties effects to the character that made them and switches the parts of a combo effect on and
 * off. Fx_Combo passes an owner on to its Fx_Owner parts, which stay registered under their scene
 * object from creation to destruction.
 */
#include "game/character/attack/fx_owner.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/presentation/fx/script_by_object.h"

namespace Game {

REGISTER_TYPE(Fx_Owner, "Game.Fx_Owner", Component);
REGISTER_TYPE(Fx_Combo, "Game.Fx_Combo", MonoCached);

void Fx_Owner::OnCreate() { ScriptByObject::Register(&Owner(), this); }
void Fx_Owner::OnDestroy() { ScriptByObject::Unregister(&Owner(), this); }

void Fx_Combo::Describe(Fields& fields) {
  fields("_subFxOwners", _subFxOwners);
  fields("_combo", _combo);
  fields("_forceAll", _forceAll);
}

void Fx_Combo::SetOwner(const Ref<Character>& owner) {
  for (const Ref<Fx_Owner>& part : _subFxOwners)
    if (part) part->SetOwner(owner);
}

// With combo 2 and three parts, the first two play and the third is hidden. An empty slot still
// uses up its number.
void Fx_Combo::ShowCombo(int combo) {
  if (_forceAll) return SetAllActive(true);
  for (int i = 0; const Ref<ParticleSystem>& part : _combo) {
    bool isShown = i++ < combo;
    if (!part) continue;
    part->Owner().SetActive(isShown);
    if (isShown) part->Play();
  }
}

void Fx_Combo::SetAllActive(bool active) {
  for (const Ref<ParticleSystem>& part : _combo) {
    if (!part) continue;
    part->Owner().SetActive(active);
    if (active) part->Play();
  }
}

}  // namespace Game
