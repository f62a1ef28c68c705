/*
 * Switches an item's model together with its trail and effect. SetActive drives all three;
 * OnEnable and OnDisable set the effect as well, so it also follows when a parent is shown or
 * hidden.
 */
#include "game/character/item/item.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(Item_Trail, "Game.Item_Trail", Component);
REGISTER_TYPE(Item, "Game.Item", MonoCached);

void Item_Trail::Describe(Fields& fields) {
  fields("_trailRenderer", _trailRenderer);
  fields("_enableTrailOnActive", _enableTrailOnActive);
}
// With the option off this hides the trail, even if it was showing.
void Item_Trail::Begin() {
  if (_trailRenderer) _trailRenderer->SetActive(_enableTrailOnActive);
}
void Item_Trail::End() {
  if (_trailRenderer) _trailRenderer->SetActive(false);
}

void Item::Describe(Fields& fields) {
  fields("_config", _config);
  fields("_trail", _trail);
  fields("_fx", _fx);
}

void Item::Attack(const Ref<Character>& owner, const Ref<Character>& target) {
  OnAttack.Raise(owner, target);
}

void Item::ShowFx(bool on) {
  if (_fx) _fx->SetActive(on);
}
void Item::BeginTrail() {
  if (_trail) _trail->Begin();
}
void Item::EndTrail() {
  if (_trail) _trail->End();
}

void Item::SetActive(bool active) {
  // A repeated call changes nothing: a trail stopped by EndTrail stays off when an already visible
  // item is activated again.
  if (Owner().ActiveSelf() == active) return;
  Owner().SetActive(active);
  if (active)
    BeginTrail();
  else
    EndTrail();
  ShowFx(active);
}

}  // namespace Game
