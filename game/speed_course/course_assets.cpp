/*
 * Reads the settings of step bonuses, teleports, trails and timed events, and links teleports and
 * trails to the player's save. The assets themselves hold no progress: whether something is
 * unlocked or worn is looked up in Data_Zoomtile at each call. Prices stay text and are parsed
 * when asked for. Equipping and unequipping a trail write the save first and then post an event.
 */
#include "game/speed_course/course_assets.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/type_registry.h"
#include "game/character/item/item_events.h"
#include "game/presentation/config/factory_audio.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Step_Bonus_Asset, "Game.ZTL_Step_Bonus_Asset", Asset);
REGISTER_TYPE(ZTL_Teleport_Asset, "Game.ZTL_Teleport_Asset", Asset);
REGISTER_TYPE(ZTL_Trail_Asset, "Game.ZTL_Trail_Asset", Asset);
REGISTER_TYPE(ZTL_Event_Asset, "Game.ZTL_Event_Asset", Asset);

void ZTL_Step_Bonus_Asset::Describe(Fields& fields) {
  UtilsNumber::AmountField(fields, "_bonusValuePerStepStr", _bonusValuePerStepStr);
  UtilsNumber::AmountField(fields, "_entrophyRequiredStr", _entrophyRequiredStr);
}

double ZTL_Step_Bonus_Asset::Parse(const std::string& amount) {
  return UtilsNumber::ParseCompactNumber(amount);
}

void ZTL_Teleport_Asset::Describe(Fields& fields) {
  fields("_ID", _ID);
  UtilsNumber::AmountField(fields, "_priceStr", _priceStr);
}

double ZTL_Teleport_Asset::Price() const { return UtilsNumber::ParseCompactNumber(_priceStr); }

bool ZTL_Teleport_Asset::IsUnlocked() const {
  // The save holds one number for each world, and it opens the stages up to it: 3 opens 2 and 3,
  // but not 4. The answer depends on the world the player is in now.
  return Data_Zoomtile::GetTeleport(ZTL_Static::Now().WorldID.Value()).Value() >= _ID;
}

void ZTL_Trail_Asset::Describe(Fields& fields) {
  // This key fills the shown name. The save goes by the asset's Name() instead, so changing the
  // text here loses no progress.
  fields("_name", _trailName);
  fields("_multiplier", _multiplier);
  fields("_dailyLoginOnly", _dailyLoginOnly);
  UtilsNumber::AmountField(fields, "_entrophyPriceStr", _entrophyPriceStr);
  fields("_prefab", _prefab);
  fields("_spriteFrame", _spriteFrame);
  fields("_icon", _icon);
}

double ZTL_Trail_Asset::EntrophyPrice() const {
  return UtilsNumber::ParseCompactNumber(_entrophyPriceStr);
}

ZTL_Trail_Data& ZTL_Trail_Asset::Data() const { return Data_Zoomtile::GetTrail(Name()); }

bool ZTL_Trail_Asset::IsEquipped() const {
  return Data_Zoomtile::TrailEquipped().Value() == Name();
}

bool ZTL_Trail_Asset::IsWeakerThanEquipped() const {
  Shared<ZTL_Trail_Asset> equipped = Factory_Zoomtile::GetEquippedTrail();
  // An equal multiplier does not count as weaker, and without an equipped trail the answer is
  // false.
  return equipped && equipped->Multiplier() > Multiplier();
}

void ZTL_Trail_Asset::Unlock() {
  // A trail that is already owned is not put on again, and neither the sound nor the log entry is
  // repeated.
  if (IsUnlocked()) return;
  Data().Unlock();
  Equip();
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxItemPurchased());
  if (Factory_Zoomtile::GetTrail(Name())) LogHelper::ZoomtileTrailPurchased(Name());
}

void ZTL_Trail_Asset::UnlockAsGift() {
  // Has to be read before Unlock, which puts the new trail on. Wearing a trail of 2 and given one
  // of 1.5, the player changes to the gift and straight back, so two equip events are posted.
  Shared<ZTL_Trail_Asset> kept =
      IsWeakerThanEquipped() ? Factory_Zoomtile::GetEquippedTrail() : nullptr;
  Unlock();
  if (kept) kept->Equip();
}

void ZTL_Trail_Asset::UnlockByDebug() { Data().Unlock(); }

void ZTL_Trail_Asset::Equip() {
  // Saved before the event is posted, so that listeners who ask the save find the new trail.
  Data_Zoomtile::TrailEquipped().SetValue(Name());
  Parlex::StaticBus<Event_Character_Trail_Equip>::Post(
      {.trail = Factory_Zoomtile::GetTrail(Name())});
}

void ZTL_Trail_Asset::Unequip() {
  // Keeps a trail that is not worn from taking off the one that is.
  if (!IsEquipped()) return;
  Data_Zoomtile::TrailEquipped().SetValue("");
  Parlex::StaticBus<Event_Character_Trail_Equip>::Post({});
}

void ZTL_Event_Asset::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_weight", _weight);
  fields("_durationSeconds", _durationSeconds);
  fields("_expMultiplier", _expMultiplier);
}

}  // namespace Game
