/*
 * Lays out a field, builds it once and converts between key numbers and places in the world.
 * TryBuildRuntime runs BuildLayout first, because key count, step and first cell decide everything
 * after it. It then bakes one mesh for the field or, for a large grid, creates child Keyboards
 * that go through the same build with a share of the letters and colours. Keys are numbered by
 * cell, while _keyCenterLocal follows the order of baking, and KeySlotFromKeyIndex leads from one
 * to the other.
 */
#include "game/key_field/keyboard.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/type_registry.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/keyboard_manager.h"
#include "game/obstacles/platform/platform_fade.h"

namespace Game {

REGISTER_TYPE(Keyboard, "Game.Keyboard", MonoCached);

void Keyboard::Describe(Fields& fields) {
  fields("_layoutMode", _layoutMode);
  fields("_layoutGrid", _layoutGrid);
  fields("_layoutSurface", _layoutSurface);
  fields("_colors", _colors);
  fields("_pressDepth", _pressDepth);
  fields("_bakeSeed", _bakeSeed);
  fields("_pressUpDuration", _pressUpDuration);
}

bool Keyboard::SUPPRESS_AUTO_BUILD() { return Keyboard_Manager::AreFieldsManaged(); }
bool Keyboard::IsPaintMode() const {
  return Keyboard_Static::MODE().Value() == Keyboard_Mode::Paint;
}

// ---- Life

void Keyboard::OnCreate() {
  // Nothing is baked yet, so this size comes from the grid's spacing. TryBuildRuntime fits the
  // collider again once there is a mesh.
  FitCollider();
  Parlex::OptScriptLookup::Register(this, BoxCollider());
}

void Keyboard::OnStart() {
  if (!SUPPRESS_AUTO_BUILD()) TryBuildRuntime();
}

// Keys that were down when the field was switched off rise now.
void Keyboard::OnEnable() {
  if (HasWork()) RegisterForTick();
}

void Keyboard::OnDisable() { UnregisterFromTick(); }

void Keyboard::OnDestroy() {
  // Uses the member and not BoxCollider(), which would add a new collider to an object that is
  // being destroyed.
  if (_collider) Parlex::OptScriptLookup::Unregister(this, _collider);
  _press.Destroy();
  _paint.Destroy();
  _paintPattern.Destroy();
  _paintPatternStrength.Destroy();
}

Ref<::BoxCollider> Keyboard::BoxCollider() {
  if (!_collider) _collider = Get<::BoxCollider>();
  if (!_collider) _collider = Owner().Add<::BoxCollider>();
  return _collider;
}

// ---- Layout

void Keyboard::BuildLayout() {
  // On a surface the number of keys is only known after the poses are found. _step and
  // _topLeftLocal belong to grids and stay untouched.
  if (IsSurfaceMode()) {
    BuildSurfacePoses();
    _keyCount = static_cast<int>(_surfacePoses.size());
    return;
  }
  const IVec2& size = _layoutGrid.FieldSize();
  Vec3 scale(1);
  Ref<ZTL_Key> prefab = Factory_Keyboard::KeyPrefab();
  if (_layoutGrid.MultiplySpacingByPrefabScale() && prefab)
    scale = glm::abs(prefab->GetTransform().LocalScale());
  _step = _layoutGrid.Spacing() * Vec2(scale.x, scale.z);
  _keyCount = size.x * size.y;
  // Centres the grid on the field's origin. Four columns and three rows with a step of 1 start at
  // (-1.5, 0, 1); columns run towards +x and rows towards -z.
  _topLeftLocal = {-static_cast<float>(size.x - 1) / 2 * _step.x, 0,
                   static_cast<float>(size.y - 1) / 2 * _step.y};
}

void Keyboard::FitCollider() {
  Ref<::BoxCollider> collider = BoxCollider();
  collider->SetTrigger(true);
  if (IsSurfaceMode() && !_keyCenterLocal.empty()) {
    Vec3 lowest = _keyCenterLocal.front(), highest = lowest;
    for (const Vec3& center : _keyCenterLocal) {
      lowest = glm::min(lowest, center);
      highest = glm::max(highest, center);
    }
    collider->SetCenter((lowest + highest) / 2.0f);
    // The centres alone would cut off half a key at each edge, so one footprint is added in x and
    // z, and two in height.
    collider->SetSize(highest - lowest + EstimateKeyFootprint() * Vec3(1, 2, 1));
    return;
  }
  if (_baseRenderer && _baseRenderer->GetMesh()) {
    // Bounds of the mesh are taken over unchanged, which fits as long as the renderer's object has
    // no offset, turn or scale against the field.
    const Bounds& bounds = _baseRenderer->GetMesh()->LocalBounds();
    collider->SetCenter(bounds.center);
    collider->SetSize(glm::abs(bounds.Size()));
    return;
  }
  // Before BuildLayout has run, _step is still 0 and the plain spacing stands in for it.
  Vec2 step(_step.x > 0 ? _step.x : _layoutGrid.Spacing().x,
            _step.y > 0 ? _step.y : _layoutGrid.Spacing().y);
  Vec2 size = glm::max(step * Vec2(FieldSize()), Vec2(0.01f));
  collider->SetCenter({0, 0, 0});
  collider->SetSize({size.x, 1, size.y});
}

// With reversed baking, key 0 of 6 lies in slot 5 and key 5 in slot 0. A key out of range gives a
// slot out of range, so callers have to test the result.
int Keyboard::KeySlotFromKeyIndex(int key) const {
  return !IsSurfaceMode() && _layoutGrid.ReverseSpawn()
             ? static_cast<int>(_keyCenterLocal.size()) - 1 - key
             : key;
}

bool Keyboard::TryGetKeyWorldPose(int key, Vec3& position, Quat& rotation) const {
  // Set before the test, so that the caller gets defined values even when the answer is false.
  position = {0, 0, 0};
  rotation = {1, 0, 0, 0};
  int slot = KeySlotFromKeyIndex(key);
  if (slot < 0 || slot >= static_cast<int>(_keyCenterLocal.size())) return false;
  position = GetTransform().PointToWorld(_keyCenterLocal[static_cast<size_t>(slot)]);
  rotation = GetTransform().Rotation() * _keyRotationLocal[static_cast<size_t>(slot)];
  return true;
}

int Keyboard::GetKeyIndexFromWorld(const Vec3& point) const {
  if (_keyCount == 0) return -1;
  const IVec2& size = FieldSize();
  Vec3 local = GetTransform().PointToLocal(point);
  Vec2 step = glm::max(_step, Vec2(0.0001f));
  // _topLeftLocal is the centre of a cell, so half a step is added to count from its edge. With 4
  // columns, 3 rows and a step of 1, the local point (0.2, 0, -0.3) gives column floor(2.2) = 2
  // and row floor(1.8) = 1, which is key 6.
  int column = ToInt(std::floor((local.x - _topLeftLocal.x + _step.x / 2) / step.x));
  int row = ToInt(std::floor((_topLeftLocal.z - local.z + _step.y / 2) / step.y));
  bool isInside = column >= 0 && column < size.x && row >= 0 && row < size.y;
  return isInside ? column + row * size.x : -1;
}

float Keyboard::ApproxWorldCellSize() const {
  Vec3 scale = GetTransform().WorldScale();
  float a = std::abs(_step.x * scale.x), b = std::abs(_step.y * scale.z);
  float mean = (a + b) / 2;
  return mean > 0.0001f ? mean : std::max(a, b);
}

float Keyboard::GetKeyTopLocalHeight() {
  const Keyboard_Key_Source* source = Keyboard_Key_Source::Get(false);
  return source ? source->topHeight : Keyboard_Key_Source::USUAL_TOP_HEIGHT;
}

// ---- Building

bool Keyboard::TryBuildRuntime() {
  if (_bakedAtRuntime) return true;
  // Leaves _bakedAtRuntime false, so a later call can try again once there is a prefab.
  if (!Factory_Keyboard::KeyPrefab()) return false;
  BuildLayout();
  // A grid of exactly 256 keys is still a single mesh. Fields on a surface are not split, whatever
  // their size.
  if (!IsSurfaceMode() && _keyCount > MaxKeysPerChunk) {
    BuildAsChunks();
  } else {
    ClearBaked();
    // Only ConfigureAsChunk fills the presets. A chunk must use them instead of a seed of its own,
    // or it wouldn't show its part of the whole field's pattern.
    bool isChunk = !_chunkPresets.letters.empty();
    BuildCombinedMesh(isChunk ? _chunkPresets : GenerateKeyVisuals(_bakeSeed, _keyCount));
    if (!_baseRenderer) return false;
    MakePressTexture();
    ApplyPressPropertyBlock();
    FitCollider();
    ApplyRuntimeLodGroup();
  }
  _bakedAtRuntime = true;
  return true;
}

void Keyboard::ClearBaked() {
  // Takes every child of the field, baked or not, so nothing that should last may be placed below
  // it.
  for (const Ref<Transform>& child : GetTransform().Children())
    Destroy(Ref<SceneObject>(&child->Owner()));
  _baseRenderer = nullptr;
}

void Keyboard::BuildAsChunks() {
  ClearBaked();
  // From now on only the parts are touched.
  Parlex::OptScriptLookup::Unregister(this, BoxCollider());
  BoxCollider()->SetEnabled(false);

  // Made once for the whole field and then cut up, so letters and colours don't depend on where
  // the chunks divide it.
  const KeyVisuals all = GenerateKeyVisuals(_bakeSeed, _keyCount);
  const Ref<Keyboard_Chunk_Group> group = FadeTogether();
  int number = 0;
  for (const auto& part : Keyboard_Chunk_Planner::Plan(FieldSize(), MaxKeysPerChunk))
    BuildChunk(part, number++, all, group);
}

// None when this field doesn't fade.
Ref<Keyboard_Chunk_Group> Keyboard::FadeTogether() {
  if (!_platformFade) _platformFade = Get<PlatformFade>();
  if (!_platformFade) return {};
  auto group = Owner().Add<Keyboard_Chunk_Group>();
  // The callback holds the group and not this field, and tests it on each call because the group
  // may be gone by then.
  _platformFade->SetFadeRedirect([group](float fade, float delay, float appear) {
    if (group) group->NotifyFade(fade, delay, appear);
  });
  return group;
}

void Keyboard::BuildChunk(const Keyboard_Chunk_Planner::Rect& part, int number,
                          const KeyVisuals& all, const Ref<Keyboard_Chunk_Group>& group) {
  KeyVisuals visuals;
  for (int row = 0; row < part.Rows; ++row) {
    // Letters and colours lie row by row across the whole field. In a field 20 wide, a part of 10
    // columns from row 2, column 5 starts by copying entries 45 to 54.
    auto first = (part.RowStart + row) * FieldSize().x + part.ColStart, end = first + part.Cols;
    visuals.letters.insert(visuals.letters.end(), all.letters.begin() + first,
                           all.letters.begin() + end);
    visuals.colors.insert(visuals.colors.end(), all.colors.begin() + first,
                          all.colors.begin() + end);
  }

  Ref<SceneObject> object =
      SceneObject::Create("Keyboard_Chunk_" + std::to_string(number), &GetTransform());
  // A chunk centres its keys on its own origin, so it is placed at the middle of its part. Columns
  // 5 to 14 have their middle at 9.5 steps from the first cell.
  Vec2 middle = Vec2(part.ColStart, part.RowStart) + Vec2(part.Cols - 1, part.Rows - 1) / 2.0f;
  object->GetTransform().SetLocalPosition(_topLeftLocal +
                                          Vec3(_step.x * middle.x, 0, -_step.y * middle.y));
  if (group) {
    auto fade = object->Add<PlatformFade>();
    fade->CopyConfigFrom(*_platformFade);
    group->Register(fade);
  }
  auto field = object->Add<Keyboard>();
  // Has to come before the build, which reads size, colours and presets. When OnStart runs later
  // on a chunk already built, it finds the flag set and does nothing.
  field->ConfigureAsChunk(*this, {part.Cols, part.Rows}, std::move(visuals), group);
  field->TryBuildRuntime();
}

void Keyboard::ConfigureAsChunk(const Keyboard& parent, const IVec2& size, KeyVisuals visuals,
                                const Ref<Keyboard_Chunk_Group>& group) {
  const Keyboard_GridLayout& layout = parent._layoutGrid;
  // The layout mode stays at its default, Grid. The seed is not handed on, since the presets take
  // its place.
  _layoutGrid = {size, layout.Spacing(), layout.MultiplySpacingByPrefabScale(), false};
  _colors = parent._colors;
  _pressDepth = parent._pressDepth;
  _pressUpDuration = parent._pressUpDuration;
  _chunkPresets = std::move(visuals);
  _chunkGroup = group;
}

}  // namespace Game
