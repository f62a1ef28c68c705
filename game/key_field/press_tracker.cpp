/*
 * Keeps track of the key fields that a character or an object touches, and asks them in each late
 * update to press or paint the keys beneath it. Trigger contacts fill the sensor's list of fields;
 * the trackers built on it send each listed field a touch with place, radius and speed. Nothing is
 * sent when a foot leaves, because a field lets its keys rise once requests stop.
 */
#include "game/key_field/press_tracker.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/key_field/keyboard.h"
#include "game/presentation/device/device.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

REGISTER_TYPE(KB_SpeedSource_Game, "Game.KB_SpeedSource_Game", MonoCached, IKB_SpeedSource);
REGISTER_TYPE(Keyboard_Vertex_CharacterPressTracker, "Game.Keyboard_Vertex_CharacterPressTracker",
              MonoCached);
REGISTER_TYPE(ZTL_Keyboard_Vertex_ObjectPressTracker, "Game.ZTL_Keyboard_Vertex_ObjectPressTracker",
              MonoCached);

namespace {

constexpr float kLeastPressTime = 0.01f;  // seconds
constexpr float kHalfKey = 0.45f;         // metres
RunStatic<int> s_sharedPaintRadiusCells{[] { return 1; }};

// Turns seconds into presses a second: 0.1 s gives 10, and 0 s gives 100 through the lower limit.
float PressSpeed(float duration) { return 1 / std::max(kLeastPressTime, duration); }

}  // namespace

float KB_SpeedSource_Game::CurrentSpeedMax() {
  // Without a character or its controller the speed is 0, which the press time treats like the
  // usual speed.
  bool hasController = Character() && Character()->Controller();
  return hasController ? Character()->Controller()->StableMoveSpeedMax() : 0;
}
float KB_SpeedSource_Game::BaseSpeedMax() { return Factory_CharacterKC::Get().stableMoveSpeedMax; }

void KeyFieldSensor::OnTriggerEnter(const Contact& contact) {
  auto field = Parlex::OptScriptLookup::TryFindFirst<Keyboard>(contact.other);
  // A field that reports contact twice is listed once, so it gets one request a frame and a single
  // exit removes it.
  if (field && std::ranges::find(_inside, field) == _inside.end()) _inside.push_back(field);
}

void KeyFieldSensor::OnTriggerExit(const Contact& contact) {
  if (auto field = Parlex::OptScriptLookup::TryFindFirst<Keyboard>(contact.other))
    std::erase(_inside, field);
}

// Colliders that were switched off report no exit; large fields switch theirs off when their parts
// take over.
void KeyFieldSensor::ForgetGone() {
  std::erase_if(_inside, [](const Ref<Keyboard>& field) {
    return !field || !field->BoxCollider()->IsActiveAndEnabled();
  });
}

Ref<Keyboard> KeyFieldSensor::FieldUnder(const Vec3& place) {
  // Has to come first, since the loop uses each field's box collider without a check.
  ForgetGone();
  Ref<Keyboard> nearest;
  float least = std::numeric_limits<float>::infinity();
  for (const Ref<Keyboard>& field : _inside) {
    const float distance = glm::distance(field->BoxCollider()->ClosestPoint(place), place);
    // Of equally near fields the first in the list stays. With no field at all the result is
    // empty.
    if (distance < least) nearest = field;
    least = std::min(least, distance);
  }
  return nearest;
}

int Keyboard_Vertex_CharacterPressTracker::SharedPaintRadiusCells() {
  return *s_sharedPaintRadiusCells;
}
void Keyboard_Vertex_CharacterPressTracker::SetSharedPaintRadiusCells(int cells) {
  *s_sharedPaintRadiusCells = std::max(1, cells);
}

void Keyboard_Vertex_CharacterPressTracker::OnCreate() {
  // A source that was set on the component goes before one found in the parents.
  _speedSource = _speedSourceObject.As<IKB_SpeedSource>();
  if (!_speedSource) _speedSource = GetInParents<IKB_SpeedSource>(true);
  _painter = GetInParents<IKB_Painter>(true);
}

// From 0.1 s at the usual speed down to nothing at four times as much.
float Keyboard_Vertex_CharacterPressTracker::PressDownDuration(float speed) {
  const auto& fixed = Keyboard_Static::PRESS_DURATION_OVERRIDE();
  if (fixed.isOn) return fixed.down;
  float ratio = speed / std::max(0.01f, _speedSource->BaseSpeedMax());
  // At 2.5 times the usual speed, (2.5 - 1) / 3 is 0.5 and the time 0.05 s. The clamp keeps 0.1 s
  // for anyone slower than usual.
  return 0.1f - 0.1f * Clamp01((ratio - 1) / 3);
}

void Keyboard_Vertex_CharacterPressTracker::OnLateUpdate() {
  // Off all fields _lastPlace is not updated, so the first step afterwards points from where the
  // last field was left.
  if (!IsOnAnyField() || !_speedSource) return;
  const bool isPlayer = _speedSource->IsPlayer();
  const float speed = _speedSource->CurrentSpeedMax();
  KeyPaint ink;
  // The second value is `sticks`: without ink the roller only presses.
  if (_painter) ink = {Rgba8::From(_painter->PaintColor()), _painter->HasInk()};
  // Other racers of the course leave its fields alone, or its ice would melt before the player
  // comes.
  const bool presses = isPlayer || Minigame_Static::Type().Value() != Minigame_Type::Zoomtile;

  KeyTouch touch{.place = GetTransform().Position(),
                 .downSpeed = PressSpeed(PressDownDuration(speed)),
                 .by = _painter};
  // Where fields meet, only the one that the foot is moving onto makes a sound.
  const Vec3 step = touch.place - std::exchange(_lastPlace, touch.place);
  const Vec3 next = touch.place + kHalfKey * Normalized(step);
  // Other characters get an empty reference, which matches no field, so their steps are silent.
  const Ref<Keyboard> heard = isPlayer ? FieldUnder(next) : Ref<Keyboard>();
  int painted = 0;
  ForEachField([&](Keyboard& field) {
    if (isPlayer) field.SetAudioSpeed(speed);
    // A field in paint mode is merely pressed by a character that has no painter.
    const bool paints = _painter && field.IsPaintMode();
    touch.isHeard = heard == &field && !paints;  // when painting, the roller makes the sound
    // The shared radius belongs to the player; other painters keep 2 x 2 keys.
    touch.radiusCells = paints && isPlayer ? SharedPaintRadiusCells() : 1;
    // Painting does not look at `presses`, so that rule for other racers covers plain pressing
    // only.
    if (paints)
      painted += field.RequestPaintAtWorld(touch, ink);
    else if (presses)
      field.RequestPressAtWorld(touch);
  });
  // Reports one sum for all fields. It can exceed 0 only through the painting branch, so there is
  // a painter here.
  if (painted > 0) _painter->OnPainted(painted);
}

void ZTL_Keyboard_Vertex_ObjectPressTracker::Describe(Fields& fields) {
  fields("_pressDownDuration", _pressDownDuration);
  fields("_pressRadiusCells", _pressRadiusCells);
}

void ZTL_Keyboard_Vertex_ObjectPressTracker::OnCreate() {
  // On weak devices the tracker removes itself, and its object then presses no keys.
  if (Device::IsLowEnd()) Destroy(Ref<Component>(this));
}

void ZTL_Keyboard_Vertex_ObjectPressTracker::OnLateUpdate() {
  const auto& fixed = Keyboard_Static::PRESS_DURATION_OVERRIDE();
  float duration = fixed.isOn ? fixed.down : _pressDownDuration;
  ForEachField([&](Keyboard& field) {
    // The touch names no painter and stays unheard, so objects press keys silently.
    field.RequestPressAtWorld({.place = GetTransform().Position(),
                               .radiusCells = std::max(1, _pressRadiusCells),
                               .downSpeed = PressSpeed(duration)});
  });
}

}  // namespace Game
