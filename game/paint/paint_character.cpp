/*
 * Pays a character for the keys it paints and dresses it for the work. A report of fresh keys
 * enters through OnPainted and becomes money in the shared balance at once, while the text that
 * shows it waits in _pendingTextMoney until Tick flushes it. Tick runs only between OnEnable,
 * which joins the driver, and OnDisable, which leaves it. The looks follow events: a newly
 * equipped ink recolours can and roller, and a newly loaded figure takes both over.
 */
#include "game/paint/paint_character.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/parts/character_animator.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/ink/ink_can.h"
#include "game/paint/paint_brush.h"
#include "game/paint/paint_driver.h"
#include "game/paint/paint_tutorial.h"
#include "game/paint/paint_upgrade.h"
#include "game/presentation/device/device.h"
#include "game/presentation/fx/text_spread.h"
#include "game/presentation/localize/factory_localize_number.h"

namespace Game {

REGISTER_TYPE(PKB_Character, "Game.PKB_Character", MonoCached, IKB_Painter);

void PKB_Character::Describe(Fields& fields) {
  fields("_character", _character);
  fields("_paintCan", _paintCan);
  fields("_paintRoller", _paintRoller);
  fields("_inkCan", _inkCan);
}

void PKB_Character::OnCreate() {
  if (!_character) _character = GetInParents<Character>(true);
  if (!_paintCan) _paintCan = GetInChildren<PKB_Paint_Can>(true);
  if (!_paintRoller) _paintRoller = GetInChildren<PKB_Paint_Roller>(true);
  if (_character && _character->Renderer())
    _character->Renderer()->EventSkinLoaded.Add(this, &PKB_Character::SetFigure);
  // A random head start keeps characters that appear together from showing their first texts in
  // the same frame.
  _timer = Random::Global().Range(0.0f, BatchInterval());
}

void PKB_Character::OnEnable() {
  RefreshInk();
  PKB_Driver<PKB_Character>::Join(this);
  Data_PaintKeyboard::InkEquipped().OnValueChanged.Add(this, &PKB_Character::OnInkEquipped);
  _isEquipped = false;
  // Called directly, because SetEquipped(false) returns early when the flag is already false and
  // would leave the roller as the scene has it.
  ShowEquipped();
  SetFigure(GetInChildren<Character_Skin>(true));
  if (IsPlayer()) ApplyRollSize();
}

void PKB_Character::OnDisable() {
  PKB_Driver<PKB_Character>::Leave(this);
  Data_PaintKeyboard::InkEquipped().OnValueChanged.Remove(this, &PKB_Character::OnInkEquipped);
  _pendingTextMoney = 0;  // a worker may be hired again after a rebirth
}

bool PKB_Character::IsPlayer() const { return _character && _character->IsPlayer(); }

// ---- Ink

Shared<PKB_Ink_Asset> PKB_Character::Ink() { return Factory_PaintKeyboard::EquippedInk(); }
Color PKB_Character::InkColor() {
  Shared<PKB_Ink_Asset> ink = Ink();
  return ink ? ink->GetColor() : Color::Clear;
}

bool PKB_Character::HasInk() const { return !_inkCan || _inkCan->HasInk(); }
void PKB_Character::ConsumeInk(int amount) {
  if (_inkCan) _inkCan->Consume(amount);
}

void PKB_Character::OnPainted(int freshKeys) {
  AddEarning(freshKeys);
  ConsumeInk(freshKeys);
}

void PKB_Character::RefreshInk() {
  Shared<PKB_Ink_Asset> ink = Ink();
  if (!ink) return;
  if (_paintCan) _paintCan->SetColor(ink->GetColor(), ink->Pattern());
  if (_paintRoller) _paintRoller->SetColor(ink->GetColor());
}

// ---- What it carries

void PKB_Character::SetFigure(Ref<Character_Skin> figure) {
  // Without a figure or body every part is null: the can then hangs on the character itself and
  // the roller gets no hands.
  constexpr Vec3 kInsideTheTorso{0, 0.17f, 0.05f};
  const Ref<BodyRenderer> body = figure ? figure->Renderer() : nullptr;
  auto part = [&body](const char* name) { return body ? body->FindPart(name) : nullptr; };
  if (_paintRoller) _paintRoller->SetHands(part("HandL"), part("HandR"));
  if (!_paintCan) return;
  const Ref<Transform> back = part("Torso"), windup = part("Windup");
  _paintCan->GetTransform().SetParent(back ? back.Get() : &GetTransform(), false);
  if (windup) windup->SetLocalPosition(kInsideTheTorso);  // or it would stick in the can
}

void PKB_Character::SetEquipped(bool equipped) {
  if (_isEquipped == equipped) return;
  _isEquipped = equipped;
  ShowEquipped();
}

void PKB_Character::ShowEquipped() {
  constexpr int kCarriesRoller = 2;
  if (_paintRoller) _paintRoller->Owner().SetActive(_isEquipped);
  if (_character && _character->Animator())
    _character->Animator()->SetMotionType(_isEquipped ? kCarriesRoller : 0);
}

void PKB_Character::ApplyRollSize() {
  const float scale =
      Factory_PaintKeyboard::RollSizeScale(Data_PaintKeyboard::RollSizeLevel().Value());
  if (_paintRoller) _paintRoller->SetSizeScale(scale);
  if (auto brush = GetInChildren<ZTL_Keyboard_Paint_Brush>(true))
    brush->GetTransform().SetLocalScale({scale, 1, 1});  // its collider is as wide as the paint
}
// Reaches enabled characters only, as the others have left the driver. A player enabled later
// catches up in OnEnable.
void PKB_Character::ApplyRollSizeToPlayer() {
  for (const Ref<PKB_Character>& painter : PKB_Driver<PKB_Character>::Active())
    if (painter && painter->IsPlayer()) painter->ApplyRollSize();
}

// ---- Earning

float PKB_Character::MoneyMultiplier() { return PKB_Upgrade::CurrentMoneyMultiplier(); }

// Three fresh keys with an ink of 2 per step and a multiplier of 2 make 3 * 2 * 2 = 12, before the
// boost that Earn adds.
void PKB_Character::AddEarning(int freshPressCount) {
  Shared<PKB_Ink_Asset> ink = Ink();
  if (freshPressCount <= 0 || !ink || ink->MoneyPerStep() <= 0) return;
  Earn(static_cast<double>(freshPressCount) * ink->MoneyPerStep() * MoneyMultiplier());
}
void PKB_Character::AddItemEarning(double money) {
  if (money > 0) Earn(money * MoneyMultiplier());
}

// The tutorial's boost is applied here so that it covers painted keys and keycaps alike. The same
// boosted sum is kept for the text, which therefore agrees with the balance.
void PKB_Character::Earn(double money) {
  money *= PKB_Tutorial::MoneyBoostMultiplier();
  Parlex::DataValue<double>& balance = PKB_Upgrade::Money();
  balance.SetValue(balance.Value() + money);
  if (ShowsTexts()) _pendingTextMoney += money;
}

// ---- Texts that show the earnings

bool PKB_Character::ShowsTexts() const { return IsPlayer() || Device::IsHighEnd(); }
float PKB_Character::BatchInterval() const {
  return IsPlayer() ? Factory_PaintKeyboard::TextBatchInterval
                    : Factory_PaintKeyboard::WorkerTextBatchInterval;
}

// The timer advances only while money waits. A worker that finds the budget spent keeps its money
// and timer and asks again in the next tick, with a larger sum by then. The player is let through
// before the budget is touched.
void PKB_Character::Tick() {
  if (_pendingTextMoney <= 0) return;
  _timer += Clock::Delta();
  if (_timer >= BatchInterval() && (IsPlayer() || TryConsumeWorkerTextBudget())) Flush();
}

// The first request at least one second after the window began opens a new one. The count rises
// only below the limit, so the twelfth request still passes and the thirteenth is refused without
// being counted.
bool PKB_Character::TryConsumeWorkerTextBudget() {
  struct Budget {
    double windowStart = 0;  // game time
    int shown = 0;
  };
  static RunStatic<Budget> s_budget;
  if (Clock::Time() - s_budget->windowStart >= 1) *s_budget = {Clock::Time(), 0};
  return s_budget->shown < MAX_WORKER_TEXT_PER_SECOND && ++s_budget->shown;
}

void PKB_Character::Flush() {
  _timer = 0;
  if (Ref<Text_Spread> text = Factory_PaintKeyboard::CreateMoneyText())
    text->ShowBeside("<style=\"money\">+" +
                         Factory_Localize_Number::CompactRounded(_pendingTextMoney, 2) + "</style>",
                     GetTransform());
  // Cleared even if no text could be created. The balance already has the money, so nothing but
  // its display is lost.
  _pendingTextMoney = 0;
}

}  // namespace Game
