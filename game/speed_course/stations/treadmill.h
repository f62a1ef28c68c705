#pragma once

#include <map>
#include <set>

#include "base/core/optimize/collision_lookup.h"
#include "engine/text/text.h"
#include "game/character/i_character_collidable.h"
#include "game/presentation/render/outline_controller.h"
#include "game/shell/save/zoomtile_types.h"

namespace Game {

class ZTL_Character;

// How the player gets to run on a treadmill. Cups are paid once for all treadmills of a kind.
enum class ZTL_Treadmill_Unlock_Type { Free = 0, Reward = 1, Cup = 2 };
ENUM_NAMES(ZTL_Treadmill_Unlock_Type, Free, Reward, Cup)

// A row of slots where racers train. In a slot one earns speed without moving, as many times faster
// as the treadmill says. NPCs step on by themselves; the player presses a button.
class ZTL_Treadmill : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  ZTL_Treadmill_Type Type() const { return _type; }
  bool IsVIP() const { return _type == ZTL_Treadmill_Type::VIP; }
  ZTL_Treadmill_Unlock_Type UnlockType() const;
  double CupPrice() const;
  bool IsUnlocked() const;
  void Unlock();  // all of its kind
  int64_t SpeedMultiplierValue();
  std::string SpeedText();                                // "x4 speed" with a picture of shoes
  const Ref<Transform>& Focus() const { return _focus; }  // its button floats there

  // ---- Slots, by index
  int SlotCount() const { return static_cast<int>(_slots.size()); }
  Ref<Transform> GetSlot(int index) const;
  bool IsAnySlotAvailable() const { return FirstFreeSlot() >= 0; }
  bool TryReserveFakeSlot(int& index);  // for decorative runners
  void ReleaseFakeSlot(int index) { _occupiedSlots.erase(index); }

  bool TryTakeSlot(const Ref<Character>& character);  // a character that has a slot keeps it
  void SnapToSlot(const Ref<Character>& character);
  void ReleaseSlot(const Ref<Character>& character);
  void ForceExitCharacter(const Ref<Character>& character);
  void SetHighlightActive(bool active);
  void SetSignActive(bool active);  // of the sign over it, which says the speed

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  bool IsFree(int index) const { return GetSlot(index) && !_occupiedSlots.contains(index); }
  int FirstFreeSlot() const;
  int SlotForPlayer() const;
  Ref<ZTL_Character> RacerOn(const Ref<Character>& character);
  void UpdateMultiplierText();

  Ref<::Text> _txtMultiplier;
  std::vector<Ref<Transform>> _slots;
  Ref<Transform> _focus;
  Ref<OutlineController> _outlineController;
  ZTL_Treadmill_Type _type = ZTL_Treadmill_Type::Normal;
  ZTL_Treadmill_Unlock_Type _unlockType = ZTL_Treadmill_Unlock_Type::Free;
  std::string _cupPriceStr = "100", _speedMultiplierStr = "1";  // compact notation: "2.5K"
  bool _bypassUnlock = false;                                   // free, whatever its kind

  std::map<uint32_t, std::pair<Ref<Character>, int>> _characterSlots;  // by character
  std::set<int> _occupiedSlots;
  int64_t _speedMultiplier = -1;
};

}  // namespace Game
