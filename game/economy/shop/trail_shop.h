#pragma once

#include "engine/ui/world_image.h"
#include "game/character/item/item_events.h"
#include "game/economy/shop/shop_list.h"
#include "game/speed_course/course_assets.h"

namespace Game {

class Shop_Trail_Item;

// The shop hub's trails: those of all worlds that the player has reached, and the
// owned ones of the others.
class Shop_Trail_Popup : public Shop_List {
 public:
  void Select(const Ref<Shop_List_Row>& row, bool scroll) override;
  void Describe(Fields& fields) override;

 protected:
  Shop_All_Type Tab() const override { return Shop_All_Type::Trail; }
  void MakeRows() override;

 private:
  Ref<Shop_Trail_Item> _itemPrefab;
};

class Shop_Trail_Item : public Shop_List_Row {
 public:
  void Init(const Shared<ZTL_Trail_Asset>& trail, const Ref<Shop_Trail_Popup>& owner);
  bool IsEquipped() const override { return _config->IsEquipped(); }
  void ShowPreview() override;
  void UpdateGUI();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;

 protected:
  bool IsUnlocked() const override { return _config->IsUnlocked(); }
  bool IsDailyLoginOnly() const override { return _config->IsDailyLoginOnly(); }
  Shared<Asset> Thing() const override { return _config; }
  double Price() const override { return _config->EntrophyPrice(); }
  void OnBought() override { _config->Unlock(); }
  void OnEquipClick() override { _config->Equip(); }

 private:
  void OnTrailEquip(const Event_Character_Trail_Equip* event);
  void OnEquippedClick();

  Ref<::Text> _txtBoost;
  Ref<Image> _icon;
  Shared<ZTL_Trail_Asset> _config;
  double _lastChoice = 0;  // when a trail was put on or taken off
};

// A character that runs with the selected trail, far from the world, seen through a picture.
class Shop_Trail_Preview : public Component {
 public:
  static Ref<Shop_Trail_Preview> Instance();

  void Show(const Shared<ZTL_Trail_Asset>& trail);
  void Hide();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override { Hide(); }

 private:
  void SpawnSkin();
  void AttachTrail(const Shared<ZTL_Trail_Asset>& trail);

  Ref<WorldImage> _worldImage;
  Vec3 _startPosition{10000, 0, 0};
  float _moveSpeed = 5;  // metres a second
  Ref<SceneObject> _skinGO, _trailGO;
  float _localZ = 0;  // how far it has run
};

}  // namespace Game
