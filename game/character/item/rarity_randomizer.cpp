/*
 * Draws a rarity in two steps: the money picks a table, then one random number is compared with
 * the running sum of its rates. The first filled band that contains the money wins, and the
 * default table serves when none does.
 */
#include "game/character/item/rarity_randomizer.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/random.h"
#include "engine/core/utf8.h"

namespace Game {

void Rarity_Asset::Describe(Fields& fields) {
  fields("Type", Type);
  fields("Color", Color);
  fields("FxShiny", FxShiny);
}

void Rarity_Randomizer_Data::Describe(Fields& fields) {
  fields("Rarity", Rarity);
  fields("Rate", Rate);
}

void Rarity_Randomizer_MoneyBand::Describe(Fields& fields) {
  UtilsNumber::AmountField(fields, "_moneyFrom", _moneyFrom);
  UtilsNumber::AmountField(fields, "_moneyTo", _moneyTo);
  fields("_data", _data);
}

void Rarity_Randomizer::Describe(Fields& fields) {
  fields("_data", _data);
  fields("_moneyBands", _moneyBands);
}

double Rarity_Randomizer_MoneyBand::ParseMoney(const std::string& text, double fallback) {
  return Utf8::Trimmed(text).empty() ? fallback : UtilsNumber::ParseCompactNumber(text);
}

// The last band ignores its own end, even a written one.
bool Rarity_Randomizer_MoneyBand::Contains(double money, bool isLastBand) const {
  if (money < ParseMoney(_moneyFrom, 0)) return false;
  return isLastBand || money < ParseMoney(_moneyTo, std::numeric_limits<double>::infinity());
}

Rarity_Type Rarity_Randomizer::GetRandom(double money) const {
  for (const Rarity_Randomizer_MoneyBand& band : _moneyBands)
    if (!band.Data().empty() && band.Contains(money, &band == &_moneyBands.back()))
      return GetRandom(band.Data());
  return GetRandom();
}

// With rates 0.7 and 0.3, a draw of 0.8 passes 0.7 and stops at the sum of 1, the second entry.
Rarity_Type Rarity_Randomizer::GetRandom(const Table& table) {
  if (table.empty()) return Rarity_Type::Common;
  const float drawn = Random::Global().Value();
  float sum = 0;
  for (const Rarity_Randomizer_Data& entry : table)
    if (drawn <= (sum += entry.Rate)) return entry.Rarity;
  // Reached when the rates add up to less than the draw, so the last entry takes the remainder.
  return table.back().Rarity;
}

}  // namespace Game
