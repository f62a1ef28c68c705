#pragma once

#include "engine/render/sprite.h"
#include "game/presentation/localize/ranking_type.h"

namespace Game {

class Character_Skin_Asset;
class Shop_Boost_Asset;
class ZTL_Key_Asset;
class ZTL_Trail_Asset;

enum class Jackpot_Reward_Type {
  Trophy = 0,  // cups
  Speed = 10,
  Trail = 20,
  Skin = 30,
  Keycap = 40,
  ItemBoost = 50,
};
ENUM_NAMES(Jackpot_Reward_Type, Trophy, Speed, Trail, Skin, Keycap, ItemBoost)

enum class Jackpot_Claim_Type {
  Normal = 0,
  OnlyX3 = 1,  // pays only as three of a kind, and then once
};
ENUM_NAMES(Jackpot_Claim_Type, Normal, OnlyX3)

// What the paytable says instead of the text that follows from the claim type.
enum class Jackpot_Display_Override { None = 0, Jackpot = 10, Percentage = 20 };
ENUM_NAMES(Jackpot_Display_Override, None, Jackpot, Percentage)

// A symbol on the reels of the jackpot machine.
class Jackpot_Spin_Asset : public Asset {
 public:
  Jackpot_Reward_Type RewardType() const { return _rewardType; }
  const std::string& RewardValue() const { return _rewardValue; }  // "1.5K"
  const Shared<ZTL_Trail_Asset>& Trail() const { return _trail; }
  const Shared<Character_Skin_Asset>& Skin() const { return _skin; }
  const Shared<ZTL_Key_Asset>& Keycap() const { return _keycap; }
  const Shared<Shop_Boost_Asset>& ItemBoost() const { return _itemBoost; }
  Ranking_Type Ranking() const { return _ranking; }
  bool IsForceOutfitResult() const;
  float Rate() const { return _rate; }
  float DisplayRate() const { return _displayRate; }
  Jackpot_Claim_Type ClaimType() const { return _claimType; }
  Jackpot_Display_Override DisplayOverride() const { return _displayOverride; }
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }

  float GetRollRate(bool hasUnlockedOriginalRates) const;
  std::string RewardDisplayValue() const;

  void Describe(Fields& fields) override;

 private:
  Jackpot_Reward_Type _rewardType = Jackpot_Reward_Type::Trophy;
  std::string _rewardValue;
  Shared<ZTL_Trail_Asset> _trail;
  Shared<Character_Skin_Asset> _skin;
  Shared<ZTL_Key_Asset> _keycap;
  Shared<Shop_Boost_Asset> _itemBoost;
  Ranking_Type _ranking = Ranking_Type::Common;
  bool _isForceOutfitResult = false;  // cups and speed are fetched with a button, like things
  float _rate = 1;                    // weight in the roll
  bool _useRateBeforeUnlockLevel = false;
  float _rateBeforeUnlockLevel = 0;
  float _displayRate = -1;  // percent on the paytable; below 0: the rate
  Jackpot_Claim_Type _claimType = Jackpot_Claim_Type::Normal;
  Jackpot_Display_Override _displayOverride = Jackpot_Display_Override::None;
  Shared<Sprite> _thumbnail;
};

}  // namespace Game
