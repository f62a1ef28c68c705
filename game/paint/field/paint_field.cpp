/*
 * Keeps a list of the fields in the scene, decides which are open and switches their contents to
 * match. Fields join the list in OnCreate and leave it in OnDestroy. Apply brings one field in
 * line with the saved data, and Unlock saves first and then applies and raises the event. These
 * changes also mark the patrol zones dirty, and Zones() rebuilds them from the open fields the
 * next time it is asked.
 */
#include "game/paint/field/paint_field.h"

#include "engine/core/random.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/key_field/keyboard.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/field/field_expand.h"
#include "game/paint/paint_tutorial.h"

namespace Game {

REGISTER_TYPE(PKB_Field, "Game.PKB_Field", Component);

namespace {

RunStatic<std::vector<Ref<PKB_Field>>> s_fields;
RunStatic<Event<>> s_onFieldVisualChanged;

struct PatrolZones {
  std::vector<PKB_Field_PatrolZones::Zone> zones;
  bool isDirty = true;
};
RunStatic<PatrolZones> s_patrol;

}  // namespace

// ---- All fields

const std::vector<Ref<PKB_Field>>& PKB_Field::All() { return *s_fields; }
Event<>& PKB_Field::OnFieldVisualChanged() { return *s_onFieldVisualChanged; }

void PKB_Field::ApplyAll() {
  // Goes over a copy because Apply switches objects on, and a field created by that would add
  // itself to the list during the loop.
  for (const Ref<PKB_Field>& field : std::vector(All())) field->Apply();
  OnFieldVisualChanged().Raise();
}

std::vector<Ref<PKB_Field>> PKB_Field::GetUnlockedFields() {
  std::vector<Ref<PKB_Field>> open;
  std::ranges::copy_if(All(), std::back_inserter(open),
                       [](const Ref<PKB_Field>& field) { return field->IsUnlocked(); });
  auto first = std::ranges::find_if(
      open, [](const Ref<PKB_Field>& field) { return field->_unlockedByDefault; });
  // Sorts by distance from the first field that is open by default, or from the world's origin if
  // there is none. Fields equally far away keep their order in the list.
  const Vec3 origin = first == open.end() ? Vec3(0) : (*first)->GetTransform().Position();
  std::ranges::stable_sort(open, {}, [&origin](const Ref<PKB_Field>& field) {
    return glm::distance(field->GetTransform().Position(), origin);
  });
  return open;
}

// ---- One field

void PKB_Field::Describe(Fields& fields) {
  fields("_UUID", _uuid);
  fields("_unlockedByDefault", _unlockedByDefault);
  fields("_root", _root);
  fields("_expands", _expands);
}

void PKB_Field::OnCreate() {
  if (_root) _keyboard = _root->GetInChildren<Game::Keyboard>(true);
  s_fields->push_back(this);
  PKB_Field_PatrolZones::MarkDirty();
}
void PKB_Field::OnDestroy() {
  std::erase(*s_fields, Ref<PKB_Field>(this));
  PKB_Field_PatrolZones::MarkDirty();
}

bool PKB_Field::IsUnlocked() const {
  // A field open by default is settled without touching the saved data.
  return _unlockedByDefault || Data_PaintKeyboard::GetFieldUnlocked(_uuid).Value();
}

void PKB_Field::Apply() {
  const bool isOpen = IsUnlocked();
  if (_root) _root->SetActive(isOpen);
  if (isOpen && _keyboard) _keyboard->TryBuildRuntime();
  PKB_Field_PatrolZones::MarkDirty();
  // Land is shown for sale when this field is open and the one it sells is still locked, unless
  // the tutorial holds it back.
  for (const Ref<PKB_Field_Expand>& expand : _expands)
    if (expand)
      expand->Owner().SetActive(isOpen && expand->TargetField() &&
                                !expand->TargetField()->IsUnlocked() &&
                                !PKB_Tutorial::AreExpandLandsSuppressed());
}

bool PKB_Field::IsLandForSaleAt(const Vec3& point) const {
  return std::ranges::any_of(_expands, [&point](const Ref<PKB_Field_Expand>& land) {
    return land && land->Owner().ActiveInHierarchy() && land->Covers(point);
  });
}

void PKB_Field::Unlock() {
  if (IsUnlocked()) return;
  Data_PaintKeyboard::GetFieldUnlocked(_uuid).SetValue(true);
  Data_PaintKeyboard::Save();
  // Applies just this field. If another field also sells it, that land stays up until its own
  // field is applied or until TryBuy removes it free of charge.
  Apply();
  OnFieldVisualChanged().Raise();
}

std::optional<Bounds> PKB_Field::KeyboardBounds() const {
  Ref<::BoxCollider> box = _keyboard ? _keyboard->BoxCollider() : nullptr;
  if (!box) return std::nullopt;
  const Transform& place = box->GetTransform();
  // Bounds take half sizes, so a box 10 wide at scale 2 has an extent of 10. Rotation is left out,
  // so the result fits keyboards that lie along the world's axes.
  return Bounds{place.PointToWorld(box->Center()), box->Size() * place.WorldScale() / 2.0f};
}

// ---- Patrol zones

Vec3 PKB_PatrolZone::RandomPoint() const {
  const Vec3 least = bounds.center - bounds.extents, most = bounds.center + bounds.extents;
  float x = Random::Global().Range(least.x, most.x), z = Random::Global().Range(least.z, most.z);
  return {x, bounds.center.y, z};
}

void PKB_Field_PatrolZones::MarkDirty() { s_patrol->isDirty = true; }

const std::vector<PKB_Field_PatrolZones::Zone>& PKB_Field_PatrolZones::Zones() {
  // Reads and clears the mark in one step. A rebuild refills the same vector with new zones, so a
  // zone kept from before stays alive but is no longer in the list.
  if (!std::exchange(s_patrol->isDirty, false)) return s_patrol->zones;
  s_patrol->zones.clear();
  for (const Ref<PKB_Field>& field : PKB_Field::All())
    if (std::optional<Bounds> bounds = field->IsUnlocked() ? field->KeyboardBounds() : std::nullopt)
      s_patrol->zones.push_back(std::make_shared<PKB_PatrolZone>(PKB_PatrolZone{*bounds}));
  return s_patrol->zones;
}

}  // namespace Game
