#pragma once

#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "engine/scene/scene_object.h"
#include "game/character/item/rarity_type.h"

namespace Game {

// How a rarity looks.
struct Rarity_Asset {
  Rarity_Type Type = Rarity_Type::Common;
  ::Color Color = ::Color::White;
  Ref<SceneObject> FxShiny;  // a template

  void Describe(Fields& fields);
};

struct Rarity_Randomizer_Data {
  Rarity_Type Rarity = Rarity_Type::Common;
  float Rate = 0;  // the rates of a table add up to 1

  void Describe(Fields& fields);
};

// The chances while the player's money is within these bounds.
class Rarity_Randomizer_MoneyBand {
 public:
  const std::string& MoneyFrom() const { return _moneyFrom; }
  const std::string& MoneyTo() const { return _moneyTo; }
  const std::vector<Rarity_Randomizer_Data>& Data() const { return _data; }

  bool Contains(double money, bool isLastBand) const;  // the last one has no upper bound
  static double ParseMoney(const std::string& text, double fallback);  // "1.5K"

  void Describe(Fields& fields);

 private:
  std::string _moneyFrom = "0", _moneyTo;  // the end is excluded; empty: no end
  std::vector<Rarity_Randomizer_Data> _data;
};

// Draws a rarity, with chances that may depend on the player's money.
class Rarity_Randomizer {
 public:
  using Table = std::vector<Rarity_Randomizer_Data>;

  Rarity_Type GetRandom() const { return GetRandom(_data); }
  Rarity_Type GetRandom(double money) const;
  static Rarity_Type GetRandom(const Table& table);

  void Describe(Fields& fields);

 private:
  Table _data;  // for money outside all bands
  std::vector<Rarity_Randomizer_MoneyBand> _moneyBands;
};

}  // namespace Game
