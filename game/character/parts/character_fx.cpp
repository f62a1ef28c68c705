/*
 * Plays a character's effects and places the mark that shows it can be attacked. Effects set on
 * the character itself are preferred for death, with a shared pool as the fallback. The mark is
 * attached anew whenever a skin is loaded, since figures differ in height.
 */
#include "game/character/parts/character_fx.h"

#include "engine/core/type_registry.h"
#include "game/character/parts/factory_effect.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/presentation/fx/fx_particles.h"

namespace Game {

REGISTER_TYPE(Character_Fx, "Game.Character_Fx", MonoCached);

void Character_Fx::Describe(Fields& fields) {
  fields("_fxAttackable", _fxAttackable);
  fields("_fxDead", _fxDead);
  fields("_fxLevelUp", _fxLevelUp);
}

void Character_Fx::OnCreate() {
  if (Hub()) Hub()->EventSkinLoaded.Add(this, &Character_Fx::OnSkinLoaded);
}

void Character_Fx::OnSkinLoaded(Ref<Character_Skin> skin) {
  constexpr float kAboveHats = 0.55f;  // with room for the seconds of ice and poison
  if (!_fxAttackable || !skin || !skin->Renderer()) return;
  Transform& mark = _fxAttackable->GetTransform();
  mark.SetParent(&skin->Renderer()->GetTransform(), false);
  // Set after the parent, because the place is relative to it. A figure whose bounds end at 1.8
  // gets its mark at 2.35.
  mark.SetLocalPosition({0, skin->Renderer()->LocalBounds().Max().y + kAboveHats, 0});
}

void Character_Fx::SetAttackableActive(bool active) {
  if (_fxAttackable) _fxAttackable->SetActive(active);
}

void Character_Fx::PlayFxDead() {
  if (_fxDead)
    _fxDead->Play();
  else
    PlayPooled(Factory_Effect::FxDeath());
}
void Character_Fx::PlayFxHeroLanding() { PlayPooled(Factory_Effect::FxLanding()); }

// Tells the caller whether there was an effect to play, as no pooled one steps in here.
bool Character_Fx::PlayFxLevelUp() {
  if (_fxLevelUp) _fxLevelUp->Play();
  return static_cast<bool>(_fxLevelUp);
}

void Character_Fx::PlayPooled(const Shared<Parlex::PoolPrefabConfig>& pool) {
  // Without a pool, or when it yields nothing, no effect is shown.
  Ref<Parlex::PoolPrefabItem> effect = pool ? Parlex::PoolPrefabGlobal::Get(pool) : nullptr;
  if (effect && Hub())
    effect->GetTransform().SetPosition(Hub()->GetTransform().Position() + kUp * 0.5f);
}

}  // namespace Game
