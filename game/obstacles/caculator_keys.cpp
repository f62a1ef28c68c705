/*
 * Builds a keypad in the world and turns touches into key presses. The board clones a number or an
 * action template per cell, and each clone remembers its resting place for the press animation. On
 * a touch, the raycast component looks for a key under the finger and raises one of two static
 * events with that key. It neither animates nor flashes the key: that is left to whoever listens
 * and calls PlayPressAnimation or Flash.
 */
#include "game/obstacles/caculator_keys.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/window.h"
#include "game/character/camera/camera_manager.h"
#include "game/presentation/localize/game_constants.h"

namespace Game {

REGISTER_TYPE(Interactive_Caculator_Number, "Game.Interactive_Caculator_Number", Component);
REGISTER_TYPE(Interactive_Caculator_Action, "Game.Interactive_Caculator_Action", Component);
REGISTER_TYPE(Interactive_Caculator_Board, "Game.Interactive_Caculator_Board", Component)
    .Callable("GenerateGrid", &Interactive_Caculator_Board::GenerateGrid);
REGISTER_TYPE(Interactive_Raycast_Input, "Game.Interactive_Raycast_Input", Component);

// ---- Keys

void Interactive_Caculator_Key::Describe(Fields& fields) {
  fields("_pressDepth", _pressDepth);
  fields("_pressDuration", _pressDuration);
}

void Interactive_Caculator_Key::PlayPressAnimation() {
  // A second press may come while the key is still moving. Both ends of the movement are reckoned
  // from the stored resting place, not from where the key is now, so quick presses cannot push it
  // deeper and deeper.
  _pressTween.Kill();
  Transform& key = GetTransform();
  // The depth is measured along the key's own z axis and turned into the parent's space. With a
  // rotation of 90 degrees about y, (0, 0, -0.03) becomes (-0.03, 0, 0).
  Vec3 pressed = _defaultLocalPosition + key.LocalRotation() * Vec3(0, 0, -_pressDepth);
  // Down and back take _pressDuration each, 0.12 seconds in all by default. OutBack overshoots the
  // resting place a little before it settles.
  _pressTween =
      Sequence::Make(this)
          .Append(Tween::LocalMove(key, pressed, _pressDuration).SetEase(Ease::OutQuad))
          .Append(
              Tween::LocalMove(key, _defaultLocalPosition, _pressDuration).SetEase(Ease::OutBack));
}

void Interactive_Caculator_Number::Describe(Fields& fields) {
  Interactive_Caculator_Key::Describe(fields);
  fields("_number", _number);
  fields("_txtNumber", _txtNumber);
  fields("_renderer", _renderer);
  fields("_colorNormal", _colorNormal);
  fields("_colorSelected", _colorSelected);
}

// Shows the stored number again, so a number that the board set before the start is kept.
void Interactive_Caculator_Number::OnStart() {
  SetNumber(_number);
  SetSelected(false);
}

void Interactive_Caculator_Number::SetNumber(int number) {
  _number = number;
  if (_txtNumber) _txtNumber->SetContent(std::to_string(number));
}

void Interactive_Caculator_Number::SetSelected(bool isSelected) {
  if (!_renderer) return;
  // The colour is set on this renderer through a property block, not by changing a material that
  // other keys may share.
  PropertyBlock look;
  look.SetColor(ShaderProperty::Id("_BaseColor"), isSelected ? _colorSelected : _colorNormal);
  _renderer->SetBlock(look);
}

void Interactive_Caculator_Number::Flash() {
  // Without this, the timer of an earlier flash would end the new one too soon. Presses at 0 and
  // 0.15 seconds keep the key lit until 0.35, not 0.2.
  _flash.Kill();
  SetSelected(true);
  _flash = Tween::Call(this, 0.2f, [this] { SetSelected(false); });
}

// Ends a flash at once and drops its pending call.
void Interactive_Caculator_Number::ResetVisual() {
  _flash.Kill();
  SetSelected(false);
}

void Interactive_Caculator_Action::Describe(Fields& fields) {
  Interactive_Caculator_Key::Describe(fields);
  fields("_actionType", _actionType);
  fields("_goOn", _goOn);
  fields("_goOff", _goOff);
}

// Shows the object that fits the type and hides the other. Either may be left unassigned.
void Interactive_Caculator_Action::SetType(ActionType type) {
  _actionType = type;
  if (_goOn) _goOn->SetActive(type == ActionType::On);
  if (_goOff) _goOff->SetActive(type == ActionType::Off);
}

// ---- Their board

void Interactive_Caculator_Board::GridCell::Describe(Fields& fields) {
  fields("Kind", Kind);
  fields("Number", Number);
}

void Interactive_Caculator_Board::Describe(Fields& fields) {
  fields("_numberTemplate", _numberTemplate);
  fields("_actionTemplate", _actionTemplate);
  fields("_gridSize", _gridSize);
  fields("_clearExistingChildren", _clearExistingChildren);
  fields("_autoCellSizeFromTemplateBounds", _autoCellSizeFromTemplateBounds);
  fields("_useCellSizeAsMinimumStep", _useCellSizeAsMinimumStep);
  fields("_cellSize", _cellSize);
  fields("_spacing", _spacing);
  fields("_templateRotationY", _templateRotationY);
  fields("_cells", _cells);
}

// Returns the first fault found. The templates come first because KeySize reads the number
// template without a check of its own. Surplus cells are no fault; they are ignored.
std::string Interactive_Caculator_Board::FindFault() const {
  if (!_numberTemplate || !_actionTemplate) return "The keypad's templates are missing.";
  if (_gridSize.x <= 0 || _gridSize.y <= 0) return "Grid size must be greater than zero.";
  // Multiplied in 64 bits so that a huge authored grid cannot overflow. The default 3 by 3 grid
  // needs 9 cells.
  const int64_t needed = int64_t{_gridSize.x} * _gridSize.y;
  if (std::ssize(_cells) >= needed) return "";
  return "Need at least " + std::to_string(needed) + " cells, but got " +
         std::to_string(_cells.size()) + ".";
}

// Tries the template's renderers, then its colliders, then _cellSize. A size counts as flat, and
// is passed over, when either side is at most 0.0001.
Vec2 Interactive_Caculator_Board::KeySize() const {
  if (!_autoCellSizeFromTemplateBounds) return _cellSize;
  auto isFlat = [](const Vec2& size) { return std::min(size.x, size.y) <= 1e-4f; };
  const SceneObject& key = _numberTemplate->Owner();
  const Vec2 look(ExtensionsGameObject::GetRendererBounds(key).Size());
  if (!isFlat(look)) return look;
  std::optional<Bounds> body;
  for (const Ref<Collider>& collider : key.GetAllInChildren<Collider>(true)) {
    const Bounds bounds = collider->WorldBounds();
    // The first collider starts the box. Growing a default box instead would draw the origin into
    // it.
    body ? body->Encapsulate(bounds) : void(body = bounds);
  }
  return body && !isFlat(Vec2(body->Size())) ? Vec2(body->Size()) : _cellSize;
}

// Works out each axis by itself. With a key 0.4 wide, a cell of 1 and a spacing of 0.1, the step
// is 1.1 if the cell size is the minimum, and 0.5 if it is not.
Vec2 Interactive_Caculator_Board::Step() const {
  constexpr float kLeast = 0.01f;
  Vec2 step = KeySize();
  for (int axis = 0; axis < 2; ++axis) {
    const float cell = std::abs(_cellSize[axis]);
    float& length = step[axis];
    // A key with almost no extent takes the cell's size, or 1 if that is tiny too.
    if (std::abs(length) < kLeast) length = cell < kLeast ? 1 : cell;
    length = std::max(length, _useCellSizeAsMinimumStep ? std::max(cell, kLeast) : kLeast);
    // Spacing may be negative to move keys closer. It is skipped where it would cancel the step,
    // as -1 does with a length of 1, because all keys on that axis would then share one place.
    if (std::abs(length + _spacing[axis]) >= 1e-4f) length += _spacing[axis];
  }
  return step;
}

void Interactive_Caculator_Board::GenerateGrid() {
  // Checked before anything is destroyed, so a faulty setup leaves the present children alone.
  if (std::string fault = FindFault(); !fault.empty()) return Log::Warning(fault, this);
  if (_clearExistingChildren) ExtensionsGameObject::DestroyChildren(Owner());
  const Vec2 step = Step(), size(_gridSize - 1);
  for (int place = 0; place < _gridSize.x * _gridSize.y; ++place) {
    // Cells fill row by row: in three columns, place 5 is column 2 of row 1, counted from 0.
    Vec2 cell(place % _gridSize.x, place / _gridSize.x);
    // Returns the clone as its own key type, so that the caller can go on with SetNumber or
    // SetType.
    auto put = [&](const auto& prefab) {
      auto key = Clone(prefab, {.parent = &GetTransform()});
      key->GetTransform().SetLocalRotation(EulerDegrees({0, _templateRotationY, 0}));
      // Centres the grid on the board, with row 0 on top because y is flipped. In a 3 by 3 grid
      // with step 1, place 0 lands at (-1, 1) and place 8 at (1, -1). This must come before
      // OnCreate, or the press animation would return the key to the wrong place.
      key->GetTransform().SetLocalPosition(Vec3((cell - size / 2.0f) * step * Vec2(1, -1), 0));
      key->OnCreate();  // takes its present place as its resting place
      return key;
    };
    const GridCell& key = _cells[static_cast<size_t>(place)];
    // The number of an action cell is ignored. Whatever is neither Number nor ActionOn becomes an
    // Off key.
    if (key.Kind == CellKind::Number)
      put(_numberTemplate)->SetNumber(key.Number);
    else
      put(_actionTemplate)
          ->SetType(key.Kind == CellKind::ActionOn ? Interactive_Caculator_Action::ActionType::On
                                                   : Interactive_Caculator_Action::ActionType::Off);
  }
}

// ---- Taps

static RunStatic<Event<Ref<Interactive_Caculator_Number>>> s_numberPressed;
static RunStatic<Event<Ref<Interactive_Caculator_Action>>> s_actionPressed;
Event<Ref<Interactive_Caculator_Number>>& Interactive_Raycast_Input::EventNumberPressed() {
  return *s_numberPressed;
}
Event<Ref<Interactive_Caculator_Action>>& Interactive_Raycast_Input::EventActionPressed() {
  return *s_actionPressed;
}

void Interactive_Raycast_Input::Describe(Fields& fields) {
  fields("_camera", _camera);
  fields("_useGameConstantLayer", _useGameConstantLayer);
  fields("_overrideLayerMask", _overrideLayerMask);
  fields("_maxDistance", _maxDistance);
  fields("_ignoreLeftViewportPercent", _ignoreLeftViewportPercent);
}

void Interactive_Raycast_Input::Tick() {
  if (Parlex::PopupManager::Count() > 0) return;  // taps reach below a popup
  // On a screen 1000 pixels wide, the default of 0.5 ignores touches left of 500. Only the start
  // of a touch counts, so a finger held down presses once, while two fingers landing together are
  // two taps.
  float left = _ignoreLeftViewportPercent * static_cast<float>(Window::Width());
  for (const Touch& touch : Input::Touches())
    if (touch.phase == TouchPhase::Began && touch.position.x >= left) Tap(touch.position);
}

void Interactive_Raycast_Input::Tap(const Vec2& point) const {
  Ref<Camera> camera = _camera ? _camera : CameraManager::Main();
  if (!camera) return;
  Ray ray = camera->ScreenToRay(point);
  const int layer = GameConstants::LayerRaycast();
  // A negative layer cannot form a mask, so the authored mask is used then, even if the flag is
  // set.
  const LayerMask mask =
      _useGameConstantLayer && layer >= 0 ? LayerMask::Of(layer) : _overrideLayerMask;
  // Triggers are included so that keys with trigger colliders can be hit too.
  std::optional<RayHit> hit =
      Physics::Raycast(ray.origin, ray.direction, _maxDistance, mask, Triggers::Include);
  if (!hit) return;
  // The collider may sit on a child of the key, hence the search upwards. A hit on something that
  // belongs to no key does nothing.
  if (auto number = hit->collider->GetInParents<Interactive_Caculator_Number>()) {
    Haptics::Play(HapticKind::Selection);
    EventNumberPressed().Raise(number);
  } else if (auto action = hit->collider->GetInParents<Interactive_Caculator_Action>()) {
    Haptics::Play(HapticKind::Selection);
    EventActionPressed().Raise(action);
  }
}

}  // namespace Game
