/*
 * Describes items to the engine and plays the sounds and effects of using them. An item can bring
 * a sub item, reached through SubInfo(), and most questions are answered for both: whether it can
 * attack, which weapon it has, what is heard and seen. Weapon, cape, coil spring and speed boost
 * add their own values to the shared ones. Sounds and the weapon lookup go one sub item deep,
 * while effects go down the whole chain.
 */
#include "game/character/item/item_info.h"

#include "engine/core/type_registry.h"
#include "game/character/attack/fx_owner.h"
#include "game/character/character.h"
#include "game/character/item/fx_tornado.h"
#include "game/character/item/item_asset.h"
#include "game/character/parts/character_animator.h"
#include "game/character/wing/wing_asset.h"
#include "game/presentation/fx/global_fx.h"

namespace Game {

REGISTER_TYPE(Item_Info, "Game.Item_Info", Asset);
REGISTER_TYPE(Item_Info_Weapon, "Game.Item_Info_Weapon", Item_Info);
REGISTER_TYPE(Item_Info_Cape, "Game.Item_Info_Cape", Item_Info);
REGISTER_TYPE(Item_Info_CoilSpring, "Game.Item_Info_CoilSpring", Item_Info);
REGISTER_TYPE(Item_Info_SpeedBoost, "Game.Item_Info_SpeedBoost", Item_Info);

using Parlex::Audio::AudioManager;

void Item_Info::Describe(Fields& fields) {
  fields("_name", _name);
  fields("_type", _type);
  fields("_rank", _rank);
  fields("_isFree", _isFree);
  fields("_thumbnail", _thumbnail);
  fields("_prefab", _prefab);
  fields("_subItem", _subItem);
  fields("_class", _class);
  fields("_sfxUsed", _sfxUsed);
  fields("_sfxHit", _sfxHit);
  fields("_fxUsed", _fxUsed);
}

void Item_Info_Weapon::Describe(Fields& fields) {
  // The kinds below do the same: without the call to the base, the shared values such as name and
  // type wouldn't be described.
  Item_Info::Describe(fields);
  fields("AttackType", AttackType);
  fields("Range", Range);
  fields("Power", Power);
  fields("Cooldown", Cooldown);
  fields("SpeedMultiplier", SpeedMultiplier);
  fields("IsMoveLockedWhenAttacking", IsMoveLockedWhenAttacking);
  fields("AttackDuration", AttackDuration);
  fields("IsOneShot", IsOneShot);
  fields("Effect", Effect);
  fields("IncludedWing", IncludedWing);
}
void Item_Info_Cape::Describe(Fields& fields) {
  Item_Info::Describe(fields);
  fields("AttackAimDecreaseRate", AttackAimDecreaseRate);
}
void Item_Info_CoilSpring::Describe(Fields& fields) {
  Item_Info::Describe(fields);
  fields("JumpMultiplier", JumpMultiplier);
  fields("FallDecreaseRate", FallDecreaseRate);
}
void Item_Info_SpeedBoost::Describe(Fields& fields) {
  Item_Info::Describe(fields);
  fields("SpeedMultiplier", SpeedMultiplier);
}

// Uses the sub item named in the fields. Unlike Item_Asset::SubItem(), it doesn't put in the
// default weapon for carpets and shoes.
Shared<Item_Info> Item_Info::SubInfo() const { return _subItem ? _subItem->BaseInfo() : nullptr; }

Shared<Item_Info_Weapon> Item_Info_Weapon::Of(const Shared<Item_Info>& item) {
  if (!item) return {};
  auto weapon = item.As<Item_Info_Weapon>();
  // For a cape with a sword as its sub item the cast above fails, and this gives the sword's info.
  return weapon ? weapon : item->SubInfo().As<Item_Info_Weapon>();
}

bool Item_Info::IsAttackable() const {
  const Item_Info* info = this;
  // Follows the sub items until one is of class Battle. A Support item with a Battle sub item
  // takes one step. The limit of 8 steps ends the walk even if sub items name each other in a
  // circle.
  for (int depth = 0; info && info->_class != Item_Class::Battle && depth < 8; ++depth)
    info = info->SubInfo().Get();
  // The loop also stops at the end of the chain or at the limit, so the class is checked once
  // more.
  return info && info->_class == Item_Class::Battle;
}

void Item_Info::PlayFxUsed(const Vec3& position) const {
  AudioManager::Play(_sfxUsed, position);
  // The sub item's sound plays on top of the item's own, not instead of it.
  if (Shared<Item_Info> sub = SubInfo()) AudioManager::Play(sub->_sfxUsed, position);
}
void Item_Info::PlayFxHit(const Vec3& position) const {
  AudioManager::Play(_sfxHit, position);
  if (Shared<Item_Info> sub = SubInfo()) AudioManager::Play(sub->_sfxHit, position);
}

void Item_Info::PlayFxUsed(const Ref<Character>& owner, const Vec3& position,
                           const Quat& rotation) const {
  // The sub item's effects start first, and those of its own sub item before them, since it runs
  // this same method.
  if (Shared<Item_Info> sub = SubInfo()) sub->PlayFxUsed(owner, position, rotation);
  // Combos count from 1 and motions from 0, so motion 2 shows combo 3. Without an owner or
  // animator it's the first combo.
  int combo = owner && owner->Animator() ? owner->Animator()->AttackMotion() + 1 : 1;
  for (const Fx_Info& fx : _fxUsed) {
    // Global effects are played by their ID and take nothing from a pool here.
    if (fx.Type == Fx_Type::GlobalFx) {
      GlobalFx::Play(fx.GlobalFxId, position, rotation);
      continue;
    }
    Ref<Parlex::PoolPrefabItem> effect =
        fx.PoolPrefabConfig ? Parlex::PoolPrefabGlobal::Get(fx.PoolPrefabConfig) : nullptr;
    // An entry without a pool or a free object is left out; the ones after it still play.
    if (!effect) continue;
    effect->GetTransform().SetPositionAndRotation(position, rotation);
    if (Ref<Fx_Combo> swing = effect->Get<Fx_Combo>()) {
      swing->SetOwner(owner);
      swing->ShowCombo(combo);
    }
    if (Ref<Fx_Tornado> tornado = effect->Get<Fx_Tornado>()) {
      // Flies where the owner faces, or along the given rotation if there is no owner.
      tornado->Play(position, owner ? owner->GetTransform().Forward() : rotation * kForward, 1,
                    0.75f, 1.25f);
      tornado->SetOwner(owner);
    }
  }
}

}  // namespace Game
