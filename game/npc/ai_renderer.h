#pragma once

#include "base/core/components/mono_cached.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

class AI;
class Character_Skin;
class Item_Asset;

// Chooses an NPC's skin and the item in its hands.
class AI_Renderer : public Parlex::MonoCachedHub<AI> {
 public:
  void SetFixedSkin(const Shared<Character_Skin_Asset>& skin);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override { LoadSkin(); }

 private:
  void LoadSkin();
  void EquipWeapon();
  void OnSkinLoaded(Ref<Character_Skin>) { EquipWeapon(); }

  Shared<Character_Skin_Asset> _overrideSkin;  // else any that is allowed
  Shared<Item_Asset> _overrideWeapon;
  bool _keepSkinIfHasWeapon = true;
  bool _weaponSkinInitialized = false;
};

}  // namespace Game
