#pragma once

#include <set>

#include "engine/render/renderer.h"
#include "game/paint/keycap/keycap_item.h"

namespace Game {

class Keyboard;
class IKB_Painter;
class PKB_Field;

// Puts the player's keycaps on the keys of a field, each as often as it was rolled: the rarest
// first, from the first field outward. They sink with their keys and pay when pressed.
class PKB_Item_Decor : public Component {
 public:
  void Rebuild();  // shows all keycaps again that aren't below land for sale
  void SetKeyDecorVisible(int key, bool visible);  // a hidden one still pays
  bool IsKeyDecorVisible(int key) const { return !_hiddenKeys.contains(key); }

  void OnCreate() override;
  void OnEnable() override { Rebuild(); }
  void OnLateUpdate() override;

 private:
  // All keycaps of one kind on this field.
  struct Batch {
    Shared<PKB_Item_Asset> item;
    Shared<Mesh> mesh;
    Shared<Material> material;
    std::vector<int> keys;
    std::vector<Mat4> matrices;
    std::vector<float> pressed;  // when the matrix was made; below 0: not yet
  };

  void OnItemRolled(const Shared<PKB_Item_Asset>&) { Rebuild(); }
  void OnKeyFreshPress(int key, const Ref<IKB_Painter>& presser);
  std::optional<int> FirstSlot() const;  // of this field among all open ones
  int KeyOfSlot(int slot) const;
  void HideBelowLandForSale();
  void MakeBatches();
  Mat4 MatrixOf(const PKB_Item_Asset& item, int key, float pressed) const;

  Ref<Keyboard> _keyboard;
  Ref<PKB_Field> _field;
  std::vector<Shared<PKB_Item_Asset>> _items;  // by key
  std::vector<Batch> _batches;
  std::set<int> _hiddenKeys;
};

}  // namespace Game
