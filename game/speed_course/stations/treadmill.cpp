/*
 * Shares out the slots of one row and starts or ends training there. OnTriggerEnterFunc sends an
 * NPC straight to EnterTreadmill, but for the player it only publishes the treadmill in
 * SelectedTreadmill, which the button reads. _occupiedSlots holds the taken indices, decorative
 * runners included, while _characterSlots also records who took them, so TryTakeSlot and
 * ReleaseSlot change both together. Stepping out, a forced exit and OnDisable free a racer's slot
 * before calling ExitTreadmill.
 */
#include "game/speed_course/stations/treadmill.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/type_registry.h"
#include "engine/text/locales.h"
#include "game/character/character.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"
#include "game/presentation/ui/world_sign.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/zoomtile_character.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Treadmill, "Game.ZTL_Treadmill", MonoCached);

constexpr char kSpeedSprite[] = R"(<style="shoes"></style>)";

void ZTL_Treadmill::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_txtMultiplier", _txtMultiplier);
  fields("_slots", _slots);
  fields("_focus", _focus);
  fields("_outlineController", _outlineController);
  fields("_type", _type);
  fields("_unlockType", _unlockType);
  UtilsNumber::AmountField(fields, "_cupPriceStr", _cupPriceStr);
  UtilsNumber::AmountField(fields, "_speedMultiplierStr", _speedMultiplierStr);
  fields("_bypassUnlock", _bypassUnlock);
}

void ZTL_Treadmill::OnCreate() {
  OptCollisionRegister::OnCreate();
  // The sign holds a localized phrase, so it has to be built again when the language changes.
  Locales::SelectedChanged().Add(this, &ZTL_Treadmill::UpdateMultiplierText);
}

void ZTL_Treadmill::OnStart() {
  if (_txtMultiplier) _txtMultiplier->SetWraps(false);
  UpdateMultiplierText();
}

void ZTL_Treadmill::UpdateMultiplierText() {
  if (_txtMultiplier) _txtMultiplier->SetContent(SpeedText());
}

// ---- Price and gain

ZTL_Treadmill_Unlock_Type ZTL_Treadmill::UnlockType() const {
  // The bypass is applied here, so other code should ask UnlockType() and not read _unlockType.
  // IsUnlocked then returns true without consulting the save.
  return _bypassUnlock ? ZTL_Treadmill_Unlock_Type::Free : _unlockType;
}
double ZTL_Treadmill::CupPrice() const { return UtilsNumber::ParseCompactNumber(_cupPriceStr); }
bool ZTL_Treadmill::IsUnlocked() const {
  // Only the Cup kind looks at the save. Reward counts as unlocked too, so whoever starts a
  // training must check for that kind separately.
  return UnlockType() != ZTL_Treadmill_Unlock_Type::Cup ||
         Data_Zoomtile::GetTreadmillUnlocked(_type).Value();
}
void ZTL_Treadmill::Unlock() { Data_Zoomtile::GetTreadmillUnlocked(_type).SetValue(true); }

int64_t ZTL_Treadmill::SpeedMultiplierValue() {
  // Parsed on first use and kept; -1 means not parsed yet. The cast drops a fraction, so "1.5"
  // gives 1.
  if (_speedMultiplier < 0)
    _speedMultiplier = static_cast<int64_t>(UtilsNumber::ParseCompactNumber(_speedMultiplierStr));
  return _speedMultiplier;
}

std::string ZTL_Treadmill::SpeedText() {
  return kSpeedSprite + Factory_Localize::Get(LocalizeKey::ZtlSpeedBoost, {SpeedMultiplierValue()});
}

void ZTL_Treadmill::SetHighlightActive(bool active) {
  if (!_outlineController) _outlineController = GetInChildren<OutlineController>(true);
  if (_outlineController) _outlineController->SetActive(active);
}

void ZTL_Treadmill::SetSignActive(bool active) {
  if (!_txtMultiplier) return;
  if (Ref<World_Sign> sign = _txtMultiplier->GetInParents<World_Sign>(true))
    sign->Owner().SetActive(active);
}

// ---- Slots

Ref<Transform> ZTL_Treadmill::GetSlot(int index) const {
  // An index out of range, such as the -1 of a failed search, gives null. An unfilled entry of the
  // row is null as well, and IsFree treats both as not free.
  return index >= 0 && index < SlotCount() ? _slots[static_cast<size_t>(index)] : nullptr;
}

int ZTL_Treadmill::FirstFreeSlot() const {
  for (int i = 0; i < SlotCount(); ++i)
    if (IsFree(i)) return i;
  return -1;
}

// In an empty row the middle slot, else one in front of everybody.
int ZTL_Treadmill::SlotForPlayer() const {
  // The mean z of the slots marks the middle. With slots at z 0, 2 and 4 it is 2, the ranks in an
  // empty row are -2, 0 and -2, and index 1 wins. Once index 1 is taken, z itself is the rank and
  // index 2 wins with 4.
  float sum = 0, count = 0;
  for (const Ref<Transform>& slot : _slots)
    if (slot) {
      sum += slot->Position().z;
      ++count;
    }
  int best = -1;
  float bestRank = 0;
  for (int i = 0; i < SlotCount(); ++i) {
    if (!IsFree(i)) continue;
    float z = GetSlot(i)->Position().z;
    // A free slot is never null, so count is at least 1 when this divides.
    float rank = _occupiedSlots.empty() ? -std::abs(z - sum / count) : z;
    // On equal ranks the lower index stays.
    if (best >= 0 && rank <= bestRank) continue;
    best = i;
    bestRank = rank;
  }
  return best;
}

bool ZTL_Treadmill::TryReserveFakeSlot(int& index) {
  // A decorative runner has no entry in _characterSlots, so ReleaseSlot can't free its slot: the
  // caller keeps the index and hands it to ReleaseFakeSlot. On failure index is -1.
  index = FirstFreeSlot();
  if (index >= 0) _occupiedSlots.insert(index);
  return index >= 0;
}

bool ZTL_Treadmill::TryTakeSlot(const Ref<Character>& character) {
  // Asking twice is harmless: the button reserves a slot before the training starts, and a later
  // call must not take a second one.
  if (_characterSlots.contains(character.Id())) return true;
  const int index = character->IsPlayer() ? SlotForPlayer() : FirstFreeSlot();
  if (index < 0) return false;
  _characterSlots[character.Id()] = {character, index};
  _occupiedSlots.insert(index);
  return true;
}

void ZTL_Treadmill::SnapToSlot(const Ref<Character>& character) {
  // The character must hold a slot, since at() throws for one that doesn't.
  if (Ref<Transform> slot = GetSlot(_characterSlots.at(character.Id()).second))
    character->Teleport(slot->Position(), slot->Rotation());
}

void ZTL_Treadmill::ReleaseSlot(const Ref<Character>& character) {
  auto held = _characterSlots.find(character.Id());
  if (held == _characterSlots.end()) return;
  _occupiedSlots.erase(held->second.second);
  _characterSlots.erase(held);
}

// ---- Getting on and off

Ref<ZTL_Character> ZTL_Treadmill::RacerOn(const Ref<Character>& character) {
  Ref<ZTL_Character> racer = character ? character->GetCached<ZTL_Character>() : nullptr;
  return racer && racer->IsInTreadmill(this) ? racer : nullptr;
}

void ZTL_Treadmill::OnTriggerEnterFunc(Ref<Character> character) {
  Ref<ZTL_Character> racer = character ? character->GetCached<ZTL_Character>() : nullptr;
  // A racer already training here is ignored, so entering the trigger again neither selects the
  // treadmill nor restarts anything.
  if (!racer || racer->IsInTreadmill(this)) return;
  if (character->IsPlayer()) {
    SetHighlightActive(true);
    ZTL_Static::Now().SelectedTreadmill.SetValue(this);
  } else if (IsAnySlotAvailable()) {
    racer->EnterTreadmill(this);
  }
}

void ZTL_Treadmill::OnTriggerExitFunc(Ref<Character> character) {
  if (!character) return;
  // Someone who only walks through, or trains on another treadmill, gives no racer here and is not
  // made to exit.
  if (Ref<ZTL_Character> racer = RacerOn(character)) {
    ReleaseSlot(character);
    racer->ExitTreadmill(this);
  }
  if (!character->IsPlayer()) return;
  ZTL_Static::Now().SelectedTreadmill.SetValue({});
  SetHighlightActive(false);
}

void ZTL_Treadmill::ForceExitCharacter(const Ref<Character>& character) {
  Ref<ZTL_Character> racer = RacerOn(character);
  if (!racer) return;
  ReleaseSlot(character);
  racer->ExitTreadmill(this);
  if (!character->IsPlayer()) return;
  ZTL_Static::Now().SelectedTreadmill.SetValue(this);  // the player still stands there
  SetHighlightActive(false);
}

void ZTL_Treadmill::OnDisable() {
  OptCollisionRegister::OnDisable();
  // Walks over a copy, because ForceExitCharacter erases from _characterSlots through ReleaseSlot.
  for (const auto& [id, held] : std::map(_characterSlots)) ForceExitCharacter(held.first);
  // Has to follow the loop: forcing the player off selects this treadmill again, and a disabled
  // one must not stay selected.
  if (ZTL_Static::Now().SelectedTreadmill.Value() == this)
    ZTL_Static::Now().SelectedTreadmill.SetValue({});
  SetHighlightActive(false);
}

}  // namespace Game
