/*
 * Ties the data of shop boosts and of their restock weights to named fields, and turns a boost's
 * price from text into a number.
 */
#include "game/economy/shop/boost_asset.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Shop_Boost_Asset, "Game.Shop_Boost_Asset", Asset);

void Shop_Boost_Asset::Describe(Fields& fields) {
  // The strings are the keys in the data, so renaming one cuts existing assets off from that
  // field.
  fields("_ID", _ID);
  fields("_display", _display);
  fields("_ranking", _ranking);
  fields("_thumbnail", _thumbnail);
  fields("_boostValue", _boostValue);
  fields("_unlockType", _unlockType);
  UtilsNumber::AmountField(fields, "_unlockPriceStr", _unlockPriceStr);
  fields("_maxStock", _maxStock);
}

double Shop_Boost_Asset::UnlockPrice() const {
  // Parsed anew on each call, so the text stays the one source of the price.
  return UtilsNumber::ParseCompactNumber(_unlockPriceStr);
}

void Shop_Boost_Rank_Weight::Describe(Fields& fields) {
  fields("Ranking", Ranking);
  fields("Weight", Weight);
}

void Shop_Boost_Slot_Weight_Set::Describe(Fields& fields) {
  fields("_baseWeights", _baseWeights);
  fields("_altWeights", _altWeights);
}

void Shop_Boost_Restock_World_Config::Describe(Fields& fields) {
  fields("_worldID", _worldID);
  fields("_weights", _weights);
}

}  // namespace Game
