/*
 * Deals the owned keycaps out to the keys of this field and draws them in batches. Rebuild does
 * the dealing: it lists the keycaps by rank, skips those that earlier fields take, fills _items by
 * key and makes the batches from that. It runs again when a keycap is rolled, a field changes or
 * the component is enabled, since these can shift what lies where. Between rebuilds OnLateUpdate
 * remakes only outdated matrices, and presses are paid from _items, not from what is drawn.
 */
#include "game/paint/keycap/keycap_decor.h"

#include "engine/core/type_registry.h"
#include "game/key_field/keyboard.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/field/paint_field.h"
#include "game/paint/keycap/keycap_lever.h"
#include "game/paint/paint_character.h"

namespace Game {

REGISTER_TYPE(PKB_Item_Decor, "Game.PKB_Item_Decor", Component);

using Item = Shared<PKB_Item_Asset>;

void PKB_Item_Decor::OnCreate() {
  _keyboard = Get<Keyboard>();
  _field = GetInParents<PKB_Field>(true);
  PKB_Item_RNG_Lever::OnItemRolled().Add(this, &PKB_Item_Decor::OnItemRolled);
  PKB_Field::OnFieldVisualChanged().Add(this, &PKB_Item_Decor::Rebuild);
  if (_keyboard) _keyboard->OnKeyFreshPress.Add(this, &PKB_Item_Decor::OnKeyFreshPress);
}

// ---- Which key carries what

namespace {

// Every keycap that the player owns, as often as it was rolled, the highest rank first.
std::vector<Item> OwnedItems(size_t most) {
  std::vector<Item> kinds;
  std::ranges::copy_if(Factory_PaintKeyboard::Items(), std::back_inserter(kinds),
                       [](const Item& item) { return static_cast<bool>(item); });
  // Stable, so keycaps of equal rank keep the order of Items() and don't swap places between
  // rebuilds.
  std::ranges::stable_sort(kinds, std::ranges::greater(),
                           [](const Item& item) { return item->Rank(); });
  std::vector<Item> owned;
  for (const Item& item : kinds) {
    const int count = Data_PaintKeyboard::GetItemCount(item->Key()).Value();
    // Appends count copies up to the limit: with 7 in the list, a count of 5 and a limit of 10,
    // three are added.
    owned.resize(std::min(most, owned.size() + static_cast<size_t>(std::max(0, count))), item);
  }
  return owned;
}

}  // namespace

// Adds up the keys of the open fields before this one: after two of 60 keys it starts at 120. A
// field that isn't open gets no slot and stays bare.
std::optional<int> PKB_Item_Decor::FirstSlot() const {
  int first = 0;
  for (const Ref<PKB_Field>& field : PKB_Field::GetUnlockedFields()) {
    if (field == _field) return first;
    if (field->Keyboard()) first += field->Keyboard()->KeyCount();
  }
  return std::nullopt;
}

// On a grid the last row comes first.
int PKB_Item_Decor::KeyOfSlot(int slot) const {
  if (_keyboard->IsSurfaceMode()) return slot;
  const IVec2& size = _keyboard->FieldSize();
  // On a grid of 10 by 6, slot 0 is key 50 and slot 13 is key 43.
  return (size.y - 1 - slot / size.x) * size.x + slot % size.x;
}

void PKB_Item_Decor::Rebuild() {
  if (!_keyboard || !_field) return;
  const int count = _keyboard->KeyCount();
  _items.assign(static_cast<size_t>(count), nullptr);
  _hiddenKeys.clear();
  if (std::optional<int> first = FirstSlot()) {
    // The limit also keeps the index below in range, as no slot reaches past this field's last
    // key. With first at 120, 60 keys and 130 owned, slots 120 to 129 fill the first ten places.
    const auto owned = OwnedItems(static_cast<size_t>(*first + count));
    for (auto slot = static_cast<size_t>(*first); slot < owned.size(); ++slot)
      _items[static_cast<size_t>(KeyOfSlot(static_cast<int>(slot) - *first))] = owned[slot];
  }
  MakeBatches();
  HideBelowLandForSale();
}

void PKB_Item_Decor::HideBelowLandForSale() {
  Vec3 place;
  Quat rotation;
  for (int key = 0; key < _keyboard->KeyCount(); ++key)
    if (_keyboard->TryGetKeyWorldPose(key, place, rotation) && _field->IsLandForSaleAt(place))
      SetKeyDecorVisible(key, false);
}

void PKB_Item_Decor::OnKeyFreshPress(int key, const Ref<IKB_Painter>& presser) {
  const auto place = static_cast<size_t>(key);
  auto painter = presser.As<PKB_Character>();
  // _items is empty before the first Rebuild, hence the range check. A keycap without a model pays
  // too.
  if (painter && place < _items.size() && _items[place])
    painter->AddItemEarning(_items[place]->MoneyPerStep());
}

// ---- Drawing

void PKB_Item_Decor::SetKeyDecorVisible(int key, bool visible) {
  if (visible)
    _hiddenKeys.erase(key);
  else
    _hiddenKeys.insert(key);
  // Marks the matrices as outdated; otherwise OnLateUpdate would skip a resting key and the change
  // wouldn't show.
  for (Batch& batch : _batches) std::ranges::fill(batch.pressed, -1);
}

void PKB_Item_Decor::MakeBatches() {
  _batches.clear();
  for (size_t key = 0; key < _items.size(); ++key) {
    const Item& item = _items[key];
    auto model = item && item->Model() ? item->Model()->GetInChildren<MeshRenderer>(true) : nullptr;
    if (!model || !model->GetMesh() || !model->SharedMaterial()) continue;
    auto batch = std::ranges::find(_batches, item, &Batch::item);
    if (batch == _batches.end())
      batch = _batches.insert(batch, {item, model->GetMesh(), model->SharedMaterial(), {}, {}, {}});
    // keys, matrices and pressed share one index, so they must grow together. The matrix is a
    // placeholder that OnLateUpdate replaces before drawing, because pressed is -1.
    batch->keys.push_back(static_cast<int>(key));
    batch->matrices.emplace_back(1.0f);
    batch->pressed.push_back(-1);
  }
}

Mat4 PKB_Item_Decor::MatrixOf(const PKB_Item_Asset& item, int key, float pressed) const {
  // A zero matrix shrinks a hidden keycap to nothing while its place in the batch stays.
  if (!IsKeyDecorVisible(key)) return Mat4(0);
  Vec3 place;
  Quat rotation;
  _keyboard->TryGetKeyWorldPose(key, place, rotation);
  // With the top at 0.5, an offset of 0.1 and a press depth of 0.2, a half pressed key puts the
  // model at 0.5.
  const float height =
      Keyboard::GetKeyTopLocalHeight() + item.Offset() - _keyboard->PressDepth() * pressed;
  return ToMatrix(place + rotation * kUp * height, rotation * EulerDegrees(item.Rotation()),
                  Vec3(item.Scale()));
}

// Only keys that move need new matrices.
void PKB_Item_Decor::OnLateUpdate() {
  for (Batch& batch : _batches) {
    for (size_t i = 0; i < batch.keys.size(); ++i) {
      const float pressed = _keyboard->GetKeyPressAmount01(batch.keys[i]);
      if (pressed == batch.pressed[i]) continue;
      batch.pressed[i] = pressed;
      batch.matrices[i] = MatrixOf(*batch.item, batch.keys[i], pressed);
    }
    DrawMeshes({.mesh = batch.mesh,
                .material = batch.material,
                .matrices = batch.matrices,
                .layer = Owner().Layer()});
  }
}

}  // namespace Game
