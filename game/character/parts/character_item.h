#pragma once

#include "base/core/data/data_value.h"
#include "game/character/character_component.h"
#include "game/character/item/item_info.h"

namespace Game {

class Character_Skin;
struct Event_Item_Equipped;

// Puts items into a character's hands and applies their effects on it.
class Character_Item : public Character_Component {
 public:
  Event<Shared<Item_Info>> EventEquipped;  // none: empty hands

  Shared<Item_Info> Held();
  void Equip(const Shared<Item_Info>& info);  // an unarmed character takes no weapon
  void Release();                             // ends the effects of the held item
  void SetEquippedActive(bool active);
  bool IsEquipAllowed() const { return _isEquipAllowed.Value(); }
  void SetEquipAllowed(bool allowed) { _isEquipAllowed.SetValue(allowed); }

  void OnCreate() override;

 private:
  bool CanCarry();
  void Boost();
  void ApplyCapeVisual(const Shared<Item_Info>& info);
  void SetSpeed(const std::string& source, float add);
  void OnItemsAvailable(const bool& available);
  void OnSkinReleased(Ref<Character_Skin>) { Release(); }
  void OnRevive();
  void OnItemEquipped(const Event_Item_Equipped* event);

  Parlex::DataValue<bool> _isEquipAllowed{true};
};

}  // namespace Game
