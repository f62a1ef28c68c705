/*
 * Describes a calendar day as data: the reward, its texts and its look, with a separate receiver
 * that hands the reward out. The reward type selects which of the reward fields count; the others
 * may stay empty.
 */
#pragma once

#include "engine/render/sprite.h"

namespace Game {

// Declared only, as the header merely holds shared references to them; code that calls their
// methods must include their own headers.
class Character_Skin_Asset;
class Shop_Boost_Asset;
class ZTL_Key_Asset;
class ZTL_Trail_Asset;

// A new type needs a case in TryReceive, or its day gives nothing and stays unfetched. Without one
// in RewardDisplayValue it shows the raw reward value.
enum class Daily_Login_Reward_Type {
  Trophy = 0,  // cups
  Speed = 10,
  Trail = 20,
  Skin = 30,
  Keycap = 40,
  JackpotSpin = 50,
  BoostItem = 60,
};
ENUM_NAMES(Daily_Login_Reward_Type, Trophy, Speed, Trail, Skin, Keycap, JackpotSpin, BoostItem)

// Only the look differs.
enum class Daily_Login_Day_Type { Normal = 0, Premium = 1, Special = 2 };
ENUM_NAMES(Daily_Login_Day_Type, Normal, Premium, Special)

enum class Daily_Login_Claim_State { Locked = 0, Today = 1, Missed = 2, Claimed = 3 };
// A press on Locked tells the waiting time, on Today fetches at once, on Missed starts an ad, and
// on Claimed does nothing.
ENUM_NAMES(Daily_Login_Claim_State, Locked, Today, Missed, Claimed)

// What one day of the calendar gives.
class Daily_Login_Asset : public Asset {
 public:
  Daily_Login_Reward_Type RewardType() const { return _rewardType; }
  const std::string& RewardValue() const { return _rewardValue; }  // "1.5K"
  const std::string& RewardDescription() const { return _rewardDescription; }
  const std::string& RewardDescriptionKey() const { return _rewardDescriptionKey; }
  const Shared<ZTL_Trail_Asset>& Trail() const { return _trail; }
  const Shared<Character_Skin_Asset>& Skin() const { return _skin; }
  const Shared<ZTL_Key_Asset>& Keycap() const { return _keycap; }
  int JackpotSpinCount() const { return _jackpotSpinCount; }
  const Shared<Shop_Boost_Asset>& Boost() const { return _boost; }
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  Daily_Login_Day_Type DayType() const { return _dayType; }
  const Shared<Sprite>& Frame() const { return _frame; }  // none: that of its day type

  std::string RewardDisplayValue() const;
  bool Gives(const Shared<Asset>& thing) const;

  void Describe(Fields& fields) override;

 private:
  Daily_Login_Reward_Type _rewardType = Daily_Login_Reward_Type::Trophy;
  // The value is kept as text and parsed only when the gift is given.
  std::string _rewardValue, _rewardDescription, _rewardDescriptionKey;
  Shared<ZTL_Trail_Asset> _trail;
  Shared<Character_Skin_Asset> _skin;
  Shared<ZTL_Key_Asset> _keycap;
  int _jackpotSpinCount = 1;
  Shared<Shop_Boost_Asset> _boost;
  Shared<Sprite> _thumbnail;
  Daily_Login_Day_Type _dayType = Daily_Login_Day_Type::Normal;
  Shared<Sprite> _frame;
};

class Daily_Login_Reward_Receiver {
 public:
  static bool TryReceive(const Shared<Daily_Login_Asset>& day);  // false: nothing was given
};

}  // namespace Game
