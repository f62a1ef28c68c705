#pragma once

#include "base/core/data/data_block.h"
#include "engine/render/sprite.h"
#include "engine/scene/scene_object.h"

namespace Game {

struct Wing_Data {
  bool isUnlocked = false;
  void Describe(Fields& fields) { fields("_isUnlocked", isUnlocked); }
};

// The player's wings.
class Data_Wing : public Parlex::DataBlock<Data_Wing> {
 public:
  static Parlex::DataValue<std::string>& Equipped() { return *Instance()._equipped; }
  static Wing_Data& Get(const std::string& id) { return Instance()._data[id]; }

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  std::map<std::string, Wing_Data> _data;
  Parlex::DataCell<std::string> _equipped;  // an ID, empty for none
};

// Wings to wear. They help to jump higher.
class Wing_Asset : public Asset {
 public:
  const std::string& ID() const { return _ID; }
  const std::string& Name() const { return _name; }  // for players
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  const Ref<SceneObject>& Prefab() const { return _prefab; }
  float JumpMultiplier() const { return _jumpMutiplier; }  // added to that of its wearer

  bool IsUnlocked() const { return Data_Wing::Get(_ID).isUnlocked; }
  void Unlock();
  void Equip();  // only when it is owned
  void Unequip();

  void Describe(Fields& fields) override;

 private:
  std::string _ID, _name;
  Shared<Sprite> _thumbnail;
  Ref<SceneObject> _prefab;
  float _jumpMutiplier = 2;
};

// Marks the model of a pair of wings.
class Wing : public Component {};

}  // namespace Game
