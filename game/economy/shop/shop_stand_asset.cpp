/*
 * Holds what a stand offers and decides, from the unlock type, whether the offer is timed and when
 * it counts as claimed. The elapsed time is not among the described fields.
 */
#include "game/economy/shop/shop_stand_asset.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Shop_Stand_Asset, "Game.Shop_Stand_Asset", Asset);

void Shop_Stand_Asset::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_item", _item);
  fields("_skin", _skin);
  fields("_unlockType", _unlockType);
  fields("_price", _price);
  fields("_freeWithTimeInSeconds", _freeWithTimeInSeconds);
}

bool Shop_Stand_Asset::IsTimed() const {
  return _unlockType == Unlock_Type::FreeWithWaitingTime ||
         _unlockType == Unlock_Type::FreePerLives ||
         _unlockType == Unlock_Type::FreeWithWaitingTimeAndLockWhenUse;
}

bool Shop_Stand_Asset::IsClaimed() const {
  if (!HasOffer()) return false;
  if (_type == Shop_Stand_Type::Skin) return _skin->IsUnlocked();
  // A timed item is claimed while merely on loan. An untimed one has to be owned for good, so a
  // borrowed item can still be bought.
  return IsTimed() ? _item->IsUnlocked() : _item->IsPermanentUnlocked();
}

// The surplus is dropped: with 60 seconds to wait, 59.9 gone and a step of 0.3, the count restarts
// at 0, not at 0.2.
bool Shop_Stand_Asset::Tick(float deltaSeconds) {
  if (!IsTimed()) return false;
  _elapsedTime += deltaSeconds;
  if (_elapsedTime < static_cast<float>(_freeWithTimeInSeconds)) return false;
  ResetFreeTime();
  return true;
}

}  // namespace Game
