#pragma once

#include "engine/render/sprite.h"
#include "game/presentation/localize/ranking_type.h"
#include "game/shell/save/currency_type.h"

namespace Game {

// A boost that the boost stand can offer: it makes the player gain speed faster.
class Shop_Boost_Asset : public Asset {
 public:
  const std::string& ID() const { return _ID; }  // used in the saves
  const std::string& Display() const { return _display; }
  Ranking_Type Ranking() const { return _ranking; }
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  int BoostValue() const { return _boostValue; }  // percent
  // Boosts always cost cups. This only decides whether a price that is too high turns red.
  Currency_Type UnlockType() const { return _unlockType; }
  const std::string& UnlockPriceStr() const { return _unlockPriceStr; }  // "1.5K"
  double UnlockPrice() const;
  int MaxStock() const { return _maxStock; }  // most that a player can own; 0: no limit

  void Describe(Fields& fields) override;

 private:
  std::string _ID, _display;
  Ranking_Type _ranking = Ranking_Type::Common;
  Shared<Sprite> _thumbnail;
  int _boostValue = 5;
  Currency_Type _unlockType = Currency_Type::Cup;
  std::string _unlockPriceStr = "50";
  int _maxStock = 10;
};

// How likely a tier is on the stand.
struct Shop_Boost_Rank_Weight {
  Ranking_Type Ranking = Ranking_Type::Common;
  float Weight = 0;

  void Describe(Fields& fields);
};

// How many of one boost a slot of the stand may hold, both ends included.
struct Shop_Boost_Stock_Range {
  Ranking_Type Ranking = Ranking_Type::Common;
  int Min = 1, Max = 1;
};

// The chances of the tiers in ordinary restocks, and in the special ones that come every few times.
class Shop_Boost_Slot_Weight_Set {
 public:
  using Weights = std::vector<Shop_Boost_Rank_Weight>;

  Shop_Boost_Slot_Weight_Set() = default;
  Shop_Boost_Slot_Weight_Set(Weights baseWeights, Weights altWeights)
      : _baseWeights(std::move(baseWeights)), _altWeights(std::move(altWeights)) {}

  const Weights& BaseWeights() const { return _baseWeights; }
  const Weights& AltWeights() const { return _altWeights; }

  void Describe(Fields& fields);

 private:
  Weights _baseWeights, _altWeights;
};

// The settings from this world on, until those of a later world take over.
class Shop_Boost_Restock_World_Config {
 public:
  int WorldID() const { return _worldID; }
  const std::optional<Shop_Boost_Slot_Weight_Set>& Weights() const { return _weights; }

  void Describe(Fields& fields);

 private:
  int _worldID = 1;
  std::optional<Shop_Boost_Slot_Weight_Set> _weights;
};

}  // namespace Game
