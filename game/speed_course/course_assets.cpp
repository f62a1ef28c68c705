#include "game/speed_course/course_assets.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/type_registry.h"
#include "game/speed_course/data_zoomtile.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Step_Bonus_Asset, "Game.ZTL_Step_Bonus_Asset", Asset);
REGISTER_TYPE(ZTL_Teleport_Asset, "Game.ZTL_Teleport_Asset", Asset);
REGISTER_TYPE(ZTL_Trail_Asset, "Game.ZTL_Trail_Asset", Asset);
REGISTER_TYPE(ZTL_Event_Asset, "Game.ZTL_Event_Asset", Asset);

void ZTL_Step_Bonus_Asset::Describe(Fields& fields) {
  fields("_bonusValuePerStepStr", _bonusValuePerStepStr);
  fields("_entrophyRequiredStr", _entrophyRequiredStr);
}

double ZTL_Step_Bonus_Asset::Parse(const std::string& amount) {
  return UtilsNumber::ParseCompactNumber(amount);
}

void ZTL_Teleport_Asset::Describe(Fields& fields) {
  fields("_ID", _ID);
  fields("_priceStr", _priceStr);
}

double ZTL_Teleport_Asset::Price() const { return UtilsNumber::ParseCompactNumber(_priceStr); }

bool ZTL_Teleport_Asset::IsUnlocked() const {
  return Data_Zoomtile::GetTeleport(ZTL_Static::WorldID().Value()).Value() >= _ID;
}

void ZTL_Trail_Asset::Describe(Fields& fields) {
  fields("_name", _trailName);
  fields("_multiplier", _multiplier);
  fields("_dailyLoginOnly", _dailyLoginOnly);
  fields("_entrophyPriceStr", _entrophyPriceStr);
  fields("_prefab", _prefab);
  fields("_spriteFrame", _spriteFrame);
  fields("_icon", _icon);
}

void ZTL_Event_Asset::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_weight", _weight);
  fields("_durationSeconds", _durationSeconds);
  fields("_expMultiplier", _expMultiplier);
}

}  // namespace Game
