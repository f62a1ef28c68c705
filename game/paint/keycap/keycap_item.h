#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/fields.h"
#include "engine/render/sprite.h"
#include "engine/scene/scene_object.h"

namespace Game {

enum class PKB_Item_Rank {
  Common = 0,
  Uncommon = 1,
  Rare = 2,
  Epic = 3,
  Legend = 4,
  Mythic = 5,
  Exotic = 6,
  Divine = 7,
};
ENUM_NAMES(PKB_Item_Rank, Common, Uncommon, Rare, Epic, Legend, Mythic, Exotic, Divine)

// A keycap to collect: won at the lever, it stands on a key and pays whenever that is pressed.
class PKB_Item_Asset : public Asset {
 public:
  static Event<>& OnUnlockChanged();

  const std::string& Key() const { return Name(); }  // its key in the save
  const std::string& DisplayName() const { return _displayName; }
  const Shared<Sprite>& Icon() const { return _icon; }
  const Ref<SceneObject>& Model() const { return _model; }  // a template
  PKB_Item_Rank Rank() const { return _rank; }
  double MoneyPerStep() const { return _moneyPerStep; }
  double Weight() const { return _weight; }  // its share of all rolls
  double GetFinalWeight(double luck) const;
  int MaxCountOnField() const { return _maxCountOnField; }

  // How the model stands on a key: uniform scale, height above its top, turn in degrees.
  float Scale() const { return _scale; }
  float Offset() const { return _offset; }
  const Vec3& Rotation() const { return _rotation; }

  bool IsUnlocked() const;
  void Unlock();

  void Describe(Fields& fields) override;

 private:
  std::string _displayName;
  Shared<Sprite> _icon;
  Ref<SceneObject> _model;
  PKB_Item_Rank _rank = PKB_Item_Rank::Common;
  double _moneyPerStep = 2, _weight = 10000;
  bool _affectedByLuck = false;
  int _maxCountOnField = 15;
  float _scale = 1, _offset = 0;
  Vec3 _rotation{0, 0, 0};
};

// Draws keycaps by their weights.
class PKB_Item_RNG {
 public:
  static Shared<PKB_Item_Asset> RollItem(float luck);  // none when there is nothing to win
  static double RollsFor(const PKB_Item_Asset& item, float luck);  // until it is won, on average
};

}  // namespace Game
