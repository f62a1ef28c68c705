#pragma once

#include "game/character/item/carpet_controller.h"
#include "game/character/item/item.h"

namespace Game {

// On a figure that carries the models of all items: shows the one that is held.
class Item_Activator : public Component {
 public:
  const Shared<Item_Info>& EquippedInfo() const { return _equippedInfo; }
  Ref<Item> Equipped();  // the model of the held item
  Ref<Game::Character> Character();

  void Equip(const Shared<Item_Info>& info);  // none: empty hands
  void SetItemActive(const Shared<Item_Info>& info, bool active);
  void SetEquippedActive(bool active) { Show(Equipped(), active); }
  void SetCarpetActive(bool on);
  void BeginTrail();
  void EndTrail();

  // Remembers which models are visible, so that all can be hidden and shown again.
  struct VisualSnapshot {
    Shared<Item_Info> held;
    std::vector<std::pair<Ref<SceneObject>, bool>> models;
  };
  VisualSnapshot CaptureVisualSnapshot();
  void RestoreVisualSnapshot(const VisualSnapshot& snapshot);  // unless something else is held now
  void SetAllVisualActive(bool active);

  void Describe(Fields& fields) override;
  void OnCreate() override { Init(); }

 private:
  void Init();
  Ref<Item> ModelOf(const Shared<Item_Info>& info);
  void Show(const Ref<Item>& model, bool active);
  void ShowKind(Item_Type type, bool active);

  Ref<Transform> _root, _handR;
  std::vector<Ref<Item>> _items;  // all below it when none are authored
  std::vector<Ref<Item>> _shoes;
  Ref<Item> _carpetOn, _cape;
  Ref<CarpetController> _carpetController;

  std::map<Item_Type, Ref<Item>> _byType;
  bool _isInitialized = false;
  Shared<Item_Info> _equippedInfo;
  Ref<Game::Character> _character;
};

}  // namespace Game
