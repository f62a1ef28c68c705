/*
 * Simulates a tank that refills itself and pours into the can of the player in contact with it.
 * The trigger methods only remember or forget that can; the flow happens in OnUpdate, which
 * regenerates first, then lets FillCan move ink, then moves the drawn level. That level is
 * separate from the real amount, so pouring shows even when regeneration makes up for it.
 */
#include "game/paint/ink/ink_tank.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"

namespace Game {

REGISTER_TYPE(PKB_Ink_Tank, "Game.PKB_Ink_Tank", MonoCached);

void PKB_Ink_Tank::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_visual", _visual);
  fields("_pumpVisualLevel", _pumpVisualLevel);
}

void PKB_Ink_Tank::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (!_visual) _visual = GetInChildren<PKB_Paint_Can>(true);
  Data_PaintKeyboard::InkEquipped().OnValueChanged.Add(this, &PKB_Ink_Tank::OnInkEquipped);
}

void PKB_Ink_Tank::OnStart() {
  _current = Capacity();
  // The event reports only later changes, so the ink already in use is applied here.
  RefreshColor();
  _display.Show(_visual, _displayRatio);
}

void PKB_Ink_Tank::RefreshColor() {
  if (Shared<PKB_Ink_Asset> ink = Factory_PaintKeyboard::EquippedInk(); ink && _visual)
    _visual->SetColor(ink->GetColor(), ink->Pattern());
}

// ---- How much it holds

float PKB_Ink_Tank::PlayerCanCapacityGain() {
  const Shared<PKB_Ink_Can_Asset>& can = Factory_PaintKeyboard::CanConfig();
  if (!can) return 0;
  // If the can holds 100 at level 1 and 250 now, the tank gains 150.
  return std::max(0.0f,
                  can->GetCapacity(Data_PaintKeyboard::CanLevel().Value()) - can->GetCapacity(1));
}
float PKB_Ink_Tank::Capacity() const {
  const Shared<PKB_Ink_Tank_Asset>& config = Factory_PaintKeyboard::TankConfig();
  return (config ? config->BaseCapacity() : 1000) + PlayerCanCapacityGain();
}
float PKB_Ink_Tank::RegenPerSecond() const {
  const Shared<PKB_Ink_Tank_Asset>& config = Factory_PaintKeyboard::TankConfig();
  // Used as a share, not a percentage: 0.3 of 1000 gives 300 per second.
  return (config ? config->RegenPercentPerSecond() : 0.3f) * Capacity();
}

// ---- Filling the player's can

void PKB_Ink_Tank::OnTriggerEnterFunc(Ref<Character> character) {
  if (character->IsPlayer()) _can = character->GetCached<PKB_Ink_Can>();
}
void PKB_Ink_Tank::OnTriggerExitFunc(Ref<Character> character) {
  if (character->IsPlayer()) _can = nullptr;
}

bool PKB_Ink_Tank::FillCan() {
  if (!_can || _current <= 0) return false;
  // The speed scales with the can, so an empty one takes CanFillDuration() at any size, as long as
  // the tank has ink. For 100 in 2 s, a frame of 0.05 s offers 2.5.
  const float speed = _can->Capacity() / Factory_PaintKeyboard::CanFillDuration();
  const float added = _can->Refill(std::min(Clock::Delta() * speed, _current));
  _current -= added;
  return added > 0;
}

void PKB_Ink_Tank::OnUpdate() {
  const float capacity = Capacity();
  _current = std::min(capacity, _current + Clock::Delta() * RegenPerSecond());
  const bool isPumping = FillCan();
  const float ratio = isPumping ? _pumpVisualLevel : capacity > 0 ? _current / capacity : 0;
  // Sinks from full to _pumpVisualLevel in the time of one can filling: from 1 to 0.5 in 2 s is
  // 0.25 per second. A full can takes nothing, so the level then heads back to the real ratio.
  const float speed = (1 - _pumpVisualLevel) / Factory_PaintKeyboard::CanFillDuration();
  _displayRatio = MoveTowards(_displayRatio, ratio, Clock::Delta() * speed);
  _display.Show(_visual, _displayRatio);
}

}  // namespace Game
