#pragma once

#include "engine/render/sprite.h"
#include "engine/scene/scene_object.h"
#include "game/shell/save/trail_data.h"
#include "game/shell/save/zoomtile_types.h"

namespace Game {

// What a step on the keys is worth. Amounts are compact numbers: "1.5K".
class ZTL_Step_Bonus_Asset : public Asset {
 public:
  static double Parse(const std::string& amount);  // 0 for a blank one

  const std::string& BonusValuePerStepStr() const { return _bonusValuePerStepStr; }
  const std::string& EntrophyRequiredStr() const { return _entrophyRequiredStr; }
  double BonusValuePerStep() const { return Parse(_bonusValuePerStepStr); }
  double EntrophyRequired() const { return Parse(_entrophyRequiredStr); }  // cups

  void Describe(Fields& fields) override;

 private:
  std::string _bonusValuePerStepStr = "25", _entrophyRequiredStr = "0";
};

// A stage of a world that the player can be taken back to.
class ZTL_Teleport_Asset : public Asset {
 public:
  int ID() const { return _ID; }  // 2, 3, 4 ... in the order of the course
  void SetID(int id) { _ID = id; }
  const std::string& PriceStr() const { return _priceStr; }
  double Price() const;
  bool IsUnlocked() const;

  void Describe(Fields& fields) override;

 private:
  int _ID = 1;
  std::string _priceStr = "2";
};

// What a racer draws behind itself, and how much faster it gains speed with it. It is saved under
// its file's name.
class ZTL_Trail_Asset : public Asset {
 public:
  const std::string& TrailName() const { return _trailName; }
  float Multiplier() const { return _multiplier; }
  bool IsDailyLoginOnly() const { return _dailyLoginOnly; }
  const std::string& EntrophyPriceStr() const { return _entrophyPriceStr; }
  double EntrophyPrice() const;
  const Ref<SceneObject>& Prefab() const { return _prefab; }
  const Shared<Sprite>& SpriteFrame() const { return _spriteFrame; }
  const Shared<Sprite>& Icon() const { return _icon; }

  ZTL_Trail_Data& Data() const;
  bool IsUnlocked() const { return Data().IsUnlocked(); }
  bool IsEquipped() const;
  bool IsWeakerThanEquipped() const;
  void Unlock();         // and puts it on
  void UnlockAsGift();   // puts it on unless the player wears a stronger one
  void UnlockByDebug();  // without putting it on
  void Equip();
  void Unequip();

  void Describe(Fields& fields) override;

 private:
  std::string _trailName;
  float _multiplier = 1.5f;
  bool _dailyLoginOnly = false;
  std::string _entrophyPriceStr = "50";
  Ref<SceneObject> _prefab;
  Shared<Sprite> _spriteFrame, _icon;
};

// A timed event of a world.
class ZTL_Event_Asset : public Asset {
 public:
  ZTL_Event_Type Type() const { return _type; }
  float Weight() const { return _weight; }
  float DurationSeconds() const { return _durationSeconds; }
  float ExpMultiplier() const { return _expMultiplier; }

  void Describe(Fields& fields) override;

 private:
  ZTL_Event_Type _type = ZTL_Event_Type::CandyTreadmill;
  float _weight = 10, _durationSeconds = 300, _expMultiplier = 2;
};

}  // namespace Game
