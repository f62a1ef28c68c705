/*
 * Turns a field of keys into one mesh on one child renderer, with a second, simpler mesh for grids
 * seen from afar. BuildCombinedMesh places the keys by slot, copies a key template into the shared
 * buffers once per slot, and hands the meshes to CreateCombinedKeyboard, which makes the object
 * and its material. Press and paint states start afresh in arrays and textures sized by the key
 * count. ApplyPressPropertyBlock binds those textures, so it needs the renderer and the textures
 * to exist first.
 */
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/blending.h"
#include "engine/render/detail_group.h"
#include "engine/render/draw_list.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/keyboard.h"
#include "game/obstacles/platform/platform_fade.h"
#include "game/presentation/device/device.h"
#include "game/shell/device/device_policy.h"

namespace Game {

// Shows plain blocks in place of the keys as soon as a key's rim covers less than a pixel or two.
class Keyboard_FieldRenderer : public MeshRenderer {
 public:
  void SetFarMesh(Shared<Mesh> mesh) { _farMesh = std::move(mesh); }

  void Collect(DrawList& list) override {
    constexpr float kFarDistance = 22;
    const Vec3& viewer = list.GetView().position;
    // Measured to the nearest point of the bounds, not to their centre, so a long field keeps its
    // detail while the viewer stands at one end. Without a far mesh, as in surface mode, the
    // detailed one is used at any distance.
    if (_farMesh && glm::distance(WorldBounds().ClosestPoint(viewer), viewer) > kFarDistance)
      list.AddMesh(*this, *_farMesh, GetTransform().WorldMatrix());
    else
      MeshRenderer::Collect(list);
  }

 private:
  Shared<Mesh> _farMesh;
};
REGISTER_TYPE(Keyboard_FieldRenderer, "Game.Keyboard_FieldRenderer", MeshRenderer);

// Shared by all fields that are built one after another.
static RunStatic<Keyboard_Mesh_Buffers> s_buffers;

void Keyboard::ReleaseMeshBuildBuffers() { *s_buffers = Keyboard_Mesh_Buffers(); }

// Depends only on the seed. The generator is its own, so the game's other random numbers stay the
// same.
Keyboard::KeyVisuals Keyboard::GenerateKeyVisuals(int seed, int count) const {
  Random random(static_cast<uint64_t>(seed));
  auto size = static_cast<size_t>(count);
  KeyVisuals visuals{std::vector<char>(size), std::vector<Color>(size, Color::White)};
  const Color plain = IsPaintMode() ? Keyboard_Static::Paint().plain : Color::White;
  for (int i = 0; i < count; ++i) {
    bool isReversed = !IsSurfaceMode() && _layoutGrid.ReverseSpawn();
    // Reversal changes which key gets a draw, not the order of the draws: with 100 keys, the first
    // letter goes to key 99.
    auto key = static_cast<size_t>(isReversed ? count - 1 - i : i);
    // The letter is drawn before the colour in each round. Another draw, or another order, would
    // change the look that a seed gives. Paint mode draws no colours, so its letters can differ
    // from those of normal mode.
    visuals.letters[key] = static_cast<char>('a' + random.Range(0, 26));
    if (IsPaintMode())
      visuals.colors[key] = plain;
    else if (!_colors.empty())
      visuals.colors[key] =
          _colors[static_cast<size_t>(random.Range(0, static_cast<int>(_colors.size())))];
  }
  return visuals;
}

// Both cases of a letter share a cell, digits follow from 26, so '7' gives 33. Other characters
// fall back to cell 0, the one of 'a'.
static int CharToAtlasIndex(char letter) {
  if (letter >= 'a' && letter <= 'z') return letter - 'a';
  if (letter >= 'A' && letter <= 'Z') return letter - 'A';
  return letter >= '0' && letter <= '9' ? 26 + letter - '0' : 0;
}

bool Keyboard::UsePaintHighQualityMesh() const {
  return IsPaintMode() && Device::IsHighEnd() && Factory_Keyboard::KeyHighQualityMesh();
}

void Keyboard::PlaceKeys() {
  auto count = static_cast<size_t>(_keyCount);
  _keyCenterLocal.assign(count, Vec3(0));
  _keyRotationLocal.assign(count, Quat(1, 0, 0, 0));
  if (!IsSurfaceMode()) {
    // Centres are stored by slot, not by cell. With 10 columns, cell 23 lies in column 3, row 2:
    // three steps along +x and two along -z from the top left key.
    for (int cell = 0; cell < _keyCount; ++cell)
      _keyCenterLocal[static_cast<size_t>(KeySlotFromKeyIndex(cell))] =
          _topLeftLocal + Vec3(_step.x * static_cast<float>(cell % FieldSize().x), 0,
                               -_step.y * static_cast<float>(cell / FieldSize().x));
    return;
  }
  // Needs a pose for each key, so _surfacePoses must hold at least _keyCount entries.
  for (size_t i = 0; i < count; ++i) {
    const SurfacePose& pose = _surfacePoses[i];
    Vec3 forward = ProjectOnPlane(kForward, pose.normal);
    // Where the normal points along the forward axis, the projection shrinks to nothing and can't
    // be normalized, so the right axis gives the direction instead.
    if (glm::dot(forward, forward) < 0.0001f) forward = ProjectOnPlane(kRight, pose.normal);
    _keyCenterLocal[i] = pose.pos;
    _keyRotationLocal[i] = LookRotation(Normalized(forward), pose.normal);
  }
  // Comes last because it reads the centres filled in above. Grids have returned by now.
  _keyHash.Build(_keyCenterLocal, _layoutSurface.PressRadius());
}

void Keyboard::BuildCombinedMesh(const KeyVisuals& visuals) {
  const Keyboard_Key_Source* source = Keyboard_Key_Source::Get(UsePaintHighQualityMesh());
  if (!source) return;

  PlaceKeys();

  const Vec3 scale =
      IsSurfaceMode() ? SurfaceCompensatedKeyScale(source->keyLocalScale) : source->keyLocalScale;
  // The matrix moves the key's vertices, while the three turned axes are passed separately,
  // without the scale. Grid keys can share one such template because none of them is rotated.
  auto turned = [&](const Quat& turn) {
    return Keyboard_Mesh_Math::BuildGridKeyTemplate(
        *source, ToMatrix({0, 0, 0}, turn, scale) * source->baseLocalFromKey,
        {turn * kUp, turn * kRight, turn * kForward});
  };
  // Takes the template by value because surface mode replaces it for each slot, to fit that key's
  // own rotation. For the same reason a far template would be lost there, and surface fields get
  // no far mesh.
  auto bake = [&](std::vector<Keyboard_Mesh_Math::GridKeyVertex> key) {
    s_buffers->Begin(static_cast<size_t>(_keyCount) * key.size());
    for (size_t slot = 0; slot < _keyCenterLocal.size(); ++slot) {
      const Quat& turn = _keyRotationLocal[slot];
      if (IsSurfaceMode()) key = turned(turn);
      // From the slot back to the key's cell: the function is its own inverse.
      int number = KeySlotFromKeyIndex(static_cast<int>(slot));
      auto index = static_cast<size_t>(number);
      // Runs from 0 at the first key to 1 at the last: with 5 keys, key 1 gets 0.25. A single key
      // gets 0, which avoids dividing by zero.
      float keyNorm =
          _keyCount < 2 ? 0 : static_cast<float>(number) / static_cast<float>(_keyCount - 1);
      Keyboard_Mesh_Math::AppendKeyFromTemplate(
          key, _keyCenterLocal[slot],
          {CharToAtlasIndex(visuals.letters[index]), visuals.colors[index], keyNorm, turn * -kUp},
          *s_buffers);
    }
    return s_buffers->MakeMesh();
  };
  const auto key = turned({1, 0, 0, 0});
  if (key.empty() || _keyCount == 0 || !source->material) return;
  // Both meshes go through the same buffers. Each bake call fills them and makes its mesh before
  // it returns, so the two can't mix, whichever argument is evaluated first.
  CreateCombinedKeyboard(
      bake(key), IsSurfaceMode() ? nullptr : bake(Keyboard_Mesh_Math::BuildFarKeyTemplate(key)),
      source->material);
}

void Keyboard::CreateCombinedKeyboard(Shared<Mesh> near, Shared<Mesh> far,
                                      const Shared<Material>& source) {
  // Must be looked up before MakeMaterial runs below, since that picks the shader and blending by
  // whether there is a fade.
  if (!_platformFade) _platformFade = Get<PlatformFade>();
  Ref<SceneObject> baked = SceneObject::Create(BAKED_KEYBOARD, &GetTransform());
  _baseRenderer = baked->Add<Keyboard_FieldRenderer>([&](Keyboard_FieldRenderer& renderer) {
    renderer.SetMesh(std::move(near));
    renderer.SetFarMesh(std::move(far));
    renderer.SetSharedMaterial(MakeMaterial(source));
    renderer.SetCastsShadow(false);
  });
  // Done once the renderer has its mesh and material, so the fade is bound to the finished object.
  if (_platformFade) _platformFade->Rebind(_baseRenderer);
}

// Each field has its own, for its own press texture.
Shared<Material> Keyboard::MakeMaterial(const Shared<Material>& source) const {
  static const int kBaseColor = ShaderProperty::Id("_BaseColor"),
                   kColor = ShaderProperty::Id("_Color"),
                   kSrcBlend = ShaderProperty::Id("_SrcBlend"),
                   kDstBlend = ShaderProperty::Id("_DstBlend");
  Shared<Material> keyMaterial = Factory_Keyboard::KeyMaterial();
  Shared<Material> material = Material::Copy(keyMaterial ? keyMaterial : source);
  material->SetInstancing(false);
  // _Color is only tried when the shader has no _BaseColor.
  if (material->Has(kBaseColor))
    material->SetColor(kBaseColor, Color::White);
  else if (material->Has(kColor))
    material->SetColor(kColor, Color::White);
  if (!_platformFade) return material;

  if (Shared<Shader> fading = Factory_Keyboard::KeyFadeShader()) {
    material->SetShader(fading);
    // The usual alpha blend: at an alpha of 0.25, a quarter of the key's colour is added to three
    // quarters of what lies behind it.
    material->SetFloat(kSrcBlend, BlendFactor::SourceAlpha);
    material->SetFloat(kDstBlend, BlendFactor::OneMinusSourceAlpha);
    material->SetQueue(Material::kTransparentQueue);
  } else {
    // Without a shader that can be seen through, a fading field stays as it is.
    Log::Warning(
        "[Keyboard] " + Owner().Name() +
            ": PlatformFade cần Factory_Keyboard.KeyFadeShader để fade alpha được - "
            "hiện đang trống nên board này sẽ KHÔNG fade (shader gốc là Opaque hardcode, "
            "không có property Blend/ZWrite). (Without that shader this field can't fade.)",
        this);
  }
  return material;
}

void Keyboard::ApplyRuntimeLodGroup() {
  if (!_baseRenderer) return;
  Ref<DetailGroup> group = Get<DetailGroup>();
  // A group that is already there is used again, so a second call replaces its levels instead of
  // adding another component.
  if (!group) group = Owner().Add<DetailGroup>();
  group->SetLevels({{DevicePolicy::KeyboardLodCullThreshold(), {_baseRenderer}}});
  group->RecalculateBounds();
  // Set after the bounds are recalculated, so the fixed size has the last word.
  group->SetSize(DevicePolicy::KeyboardLodFixedSize());
}

// ---- What the key shader reads

void Keyboard::MakePressTexture() {
  // States, active list and texture are reset together. An index left in the list would point at a
  // state that was just cleared, or past the end if the field has shrunk.
  _pressStates.assign(static_cast<size_t>(_keyCount), PressState());
  _activePressKeys.clear();
  _press.CreateOrResizeAndClear(_keyCount);
  if (IsPaintMode()) MakePaintTexture();
}

void Keyboard::MakePaintTexture() {
  _paint.CreateOrResizeAndClear(_keyCount);
  if (Keyboard_Static::Paint().patterns) {
    _paintPattern.CreateOrResizeAndClear(_keyCount);
    _paintPatternStrength.CreateOrResizeAndClear(_keyCount);
  }
  _paintStates.assign(static_cast<size_t>(_keyCount), PaintState());
  _activePaintKeys.clear();
}

void Keyboard::ApplyPressPropertyBlock() {
  // Uses the material that the renderer shows: a fading platform may have replaced it by a copy.
  Shared<Material> material = _baseRenderer ? _baseRenderer->SharedMaterial() : nullptr;
  if (!material) return;
  // Skips missing textures and properties that the shader lacks, so the same calls serve materials
  // with and without paint.
  auto setTexture = [&](const char* name, const Shared<Texture>& texture) {
    int id = ShaderProperty::Id(name);
    if (texture && material->Has(id)) material->SetTexture(id, texture);
  };
  setTexture("_PressTex", _press.Texture());
  if (int depth = ShaderProperty::Id("_PressDepth"); material->Has(depth))
    material->SetFloat(depth, _pressDepth);
  // Set in both modes, before the return below, so that a material that was painted before loses
  // the keywords again in normal mode.
  for (const char* keyword : {"_KEYBOARD_PAINT", "_KEYBOARD_PAINT_UNLIT"})
    material->SetKeyword(keyword, IsPaintMode());
  if (!IsPaintMode()) return;
  setTexture("_PaintTex", _paint.Texture());
  const Keyboard_PaintLook look = Keyboard_Static::Paint();
  setTexture("_InkPatternAtlas", look.patterns);
  if (int grid = ShaderProperty::Id("_InkPatternAtlasGrid"); material->Has(grid))
    material->SetVector(grid, Vec4(look.patternGrid, 0, 0));
  setTexture("_PaintPatternTex", _paintPattern.Texture());
  setTexture("_PaintPatternStrengthTex", _paintPatternStrength.Texture());
}

}  // namespace Game
