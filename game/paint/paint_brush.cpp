/*
 * Paints keys under a moving brush and poses the roller that goes with it. In each late update the
 * brush lays a grid of touch points around its pivot, sends them to the fields it is on and
 * reports the total of newly painted keys to its character. Contacts with fields also decide
 * whether the character counts as equipped. The roller takes colour, size and hands through its
 * setters and stretches its handle from the hands to the roll.
 */
#include "game/paint/paint_brush.h"

#include "engine/core/type_registry.h"
#include "game/key_field/keyboard.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_character.h"

namespace Game {

REGISTER_TYPE(PKB_Paint_Roller, "Game.PKB_Paint_Roller", Component);
REGISTER_TYPE(ZTL_Keyboard_Paint_Brush, "Game.ZTL_Keyboard_Paint_Brush", MonoCached);

// ---- The roller

void PKB_Paint_Roller::Describe(Fields& fields) {
  fields("_rollerRenderers", _rollerRenderers);
  fields("_rollerTrans", _rollerTrans);
  fields("_handle", _handle);
}

// Empty renderers and materials without _MainColor are passed over, so the list may mix shaders.
void PKB_Paint_Roller::SetColor(const Color& color) {
  static const int kMainColor = ShaderProperty::Id("_MainColor");
  for (const Ref<MeshRenderer>& renderer : _rollerRenderers)
    if (Shared<Material> material = renderer ? renderer->OwnMaterial() : nullptr;
        material && material->Has(kMainColor))
      material->SetColor(kMainColor, color);
}

void PKB_Paint_Roller::SetSizeScale(float scale) {
  Transform& target = _rollerTrans ? *_rollerTrans : GetTransform();
  // The first call remembers the original scale, and later calls start from it. Scaling by 1.5 and
  // then by 2 gives twice the original width, not three times.
  if (!_baseLocalScale) _baseLocalScale = target.LocalScale();
  target.SetLocalScale(*_baseLocalScale * Vec3(scale, 1, 1));
}

void PKB_Paint_Roller::SetHands(const Ref<Transform>& left, const Ref<Transform>& right) {
  _handL = left;
  _handR = right;
}

void PKB_Paint_Roller::OnLateUpdate() {
  constexpr Vec3 kPalm{0, -0.035f, 0};
  if (!_handle || !_rollerTrans || !_handL || !_handR) return;
  const Vec3 left = _handL->PointToWorld(kPalm), right = _handR->PointToWorld(kPalm);
  const Vec3 middle = (left + right) * 0.5f, way = _rollerTrans->Position() - middle;
  // The handle sits midway between the palms and points at the roll. The cross product gives an up
  // direction square to both the handle and the line between the hands.
  _handle->SetPositionAndRotation(middle, LookRotation(way, glm::cross(way, right - left)));
  // Stretched along z by the distance, so a model one unit long just reaches the roll.
  _handle->SetLocalScale({1, 1, glm::length(way)});
}

// ---- The brush

namespace {

// Flat on the ground, as long as it doesn't point straight up or down.
Vec3 FlatAxis(const Vec3& axis) {
  Vec3 flat(axis.x, 0, axis.z);
  // A nearly vertical axis leaves almost no flat part to normalize, so it is returned as it is.
  return glm::length(flat) > 1e-5f ? glm::normalize(flat) : axis;
}

// Where the roller touches along one of its sides, in keys from its middle: at both ends, and at
// most a key apart between them.
std::vector<float> TouchesAlong(float length) {
  // A length of 4 gives a reach of 1.5 and 3 gaps, so the places are -1.5, -0.5, 0.5 and 1.5. A
  // length of 2.5 gives -0.75, 0 and 0.75. At 1 or less only the middle remains, and the max below
  // avoids dividing by zero gaps.
  const float reach = std::max(0.0f, (length - 1) / 2), gaps = std::ceil(2 * reach);
  std::vector<float> places;
  for (float i = 0; i <= gaps; ++i) places.push_back(reach * (2 * i / std::max(1.0f, gaps) - 1));
  return places;
}

}  // namespace

void ZTL_Keyboard_Paint_Brush::Describe(Fields& fields) {
  fields("_brushPivot", _brushPivot);
  fields("_brushWidthCells", _brushWidthCells);
  fields("_brushHeightCells", _brushHeightCells);
  fields("_paintColor", _paintColor);
  fields("_pressKeys", _pressKeys);
  fields("_pressDownDuration", _pressDownDuration);
}

void ZTL_Keyboard_Paint_Brush::OnCreate() { _pkbCharacter = GetInParents<PKB_Character>(true); }

// Contacts are also reported while the brush is off.
void ZTL_Keyboard_Paint_Brush::UpdateEquipped() {
  if (_pkbCharacter) _pkbCharacter->SetEquipped(IsActiveAndEnabled() && IsOnAnyField());
}
void ZTL_Keyboard_Paint_Brush::OnDisable() {
  if (_pkbCharacter) _pkbCharacter->SetEquipped(false);
}
void ZTL_Keyboard_Paint_Brush::OnTriggerEnter(const Contact& contact) {
  KeyFieldSensor::OnTriggerEnter(contact);
  UpdateEquipped();
}
void ZTL_Keyboard_Paint_Brush::OnTriggerExit(const Contact& contact) {
  KeyFieldSensor::OnTriggerExit(contact);
  UpdateEquipped();
}

void ZTL_Keyboard_Paint_Brush::OnLateUpdate() {
  if (!IsOnAnyField()) return;
  const Transform& pivot = _brushPivot ? *_brushPivot : GetTransform();
  const Vec3 middle = pivot.Position();
  const Vec3 right = FlatAxis(pivot.Right()), forward = FlatAxis(pivot.Forward());
  const float scale =
      Factory_PaintKeyboard::RollSizeScale(Data_PaintKeyboard::RollSizeLevel().Value());
  const std::vector<float> across = TouchesAlong(scale * static_cast<float>(_brushWidthCells)),
                           along = TouchesAlong(scale * static_cast<float>(_brushHeightCells));
  // The ink's colour needs both a character and ink; otherwise _paintColor is used. A brush
  // without a character has paint that sticks, while one with a character needs ink for that.
  const bool hasInk = _pkbCharacter && PKB_Character::Ink();
  const KeyPaint paint{.color = Rgba8::From(hasInk ? PKB_Character::InkColor() : _paintColor),
                       .sticks = !_pkbCharacter || _pkbCharacter->HasInk(),
                       .presses = _pressKeys};
  // Turns a duration into a speed: 0.1 s gives 10 per second. The lower bound caps it at 100.
  const float downSpeed = 1 / std::max(0.01f, _pressDownDuration);

  // A brush lying across two fields marks only the one under its middle as heard.
  const Ref<Keyboard> heard = FieldUnder(middle);
  int fresh = 0;
  ForEachField([&](Keyboard& field) {
    // Offsets are counted in keys and scaled by each field's own cell size, so the brush spans as
    // many keys on small fields as on large ones.
    const float cell = field.ApproxWorldCellSize();
    KeyTouch touch{.downSpeed = downSpeed, .isHeard = heard == &field, .by = _pkbCharacter};
    for (float i : across)
      for (float j : along) {
        touch.place = middle + right * (cell * i) + forward * (cell * j);
        fresh += field.PaintAtWorldPoint(touch, paint);
      }
  });
  // Reported once per update with the sum over all points and fields, and not at all when nothing
  // new was painted.
  if (fresh > 0 && _pkbCharacter) _pkbCharacter->OnPainted(fresh);
}

}  // namespace Game
