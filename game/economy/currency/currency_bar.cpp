/*
 * Shows a balance as a counting number, fits the number's room to the shop button, and lets
 * rewards fly to the bar. Currency_Bar follows its balance through the change event.
 * Currency_Bar_Spread reacts to two events: the announcement, needed before the balance changes,
 * makes the bar leave the amount out, and the start takes it in again, puts the old number back
 * and launches the icons. A timed callback then counts to the full balance.
 */
#include "game/economy/currency/currency_bar.h"

#include "base/ui/numbers/big_number.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/utils/utils_math.h"
#include "engine/core/type_registry.h"
#include "engine/scene/scenes.h"
#include "engine/text/text.h"
#include "game/economy/currency/currency_spread.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Currency_Bar, "Game.Currency_Bar", MonoCached);
REGISTER_TYPE(Currency_Bar_Size, "Game.Currency_Bar_Size", Component);
REGISTER_TYPE(Currency_Bar_Spread, "Game.Currency_Bar_Spread", MonoCached);

// ---- The number

void Currency_Bar::Describe(Fields& fields) {
  fields("_Type", _type);
  fields("_txtCount", _txtCount);
}

void Currency_Bar::OnStart() {
  ForceUpdateValue(Value().Value());
  Value().OnValueChanged.Add(this, &Currency_Bar::OnBalanceChanged);
}

Parlex::DataValue<double>& Currency_Bar::Value() const { return Data_Currency::Get(_type); }

void Currency_Bar::UpdateText(double value) {
  if (_txtCount) _txtCount->SetContent(BigNumber(std::max(value, 0.0)).ToCompactString(2));
}

void Currency_Bar::UpdateValue() {
  // _currentValue is the last target and not the number on screen, so a change during a count
  // starts from where that count would have ended. With 1000 as the last target, 1250 in the
  // balance and 250 left out, no count starts.
  double start = _currentValue, target = Value().Value() - _leftOut;
  if (std::abs(start - target) < 0.01) {
    if (!_tween.IsAlive()) UpdateText(target);  // a count that is running ends there
    return;
  }
  _currentValue = target;
  _tween.Kill();
  auto show = [this, start, target](float share) {
    // The last step shows the exact target, since rounding could drop a fraction.
    UpdateText(share == 1 ? target
                          : std::round(UtilsMath::Lerp(start, target, static_cast<double>(share))));
  };
  _tween = Tween::Value(this, 0.0f, 1, s_duration, show).SetEase(Ease::OutCubic).SetUnscaled();
}

void Currency_Bar::TakeIn() {
  if (std::exchange(_leftOut, 0) != 0) UpdateValue();
}

void Currency_Bar::ForceUpdateValue(double newValue) {
  // A running count would overwrite the forced number at its next step.
  _tween.Kill();
  _currentValue = newValue;
  UpdateText(newValue);
}

// ---- The shop button

void Currency_Bar_Size::Describe(Fields& fields) {
  fields("_isShopEnabled", _isShopEnabled);
  fields("_rectText", _rectText);
  fields("_deactives", _deactives);
  fields("_hiddenLeftPadding", _hiddenLeftPadding);
  fields("_hiddenRightPadding", _hiddenRightPadding);
}

void Currency_Bar_Size::OnCreate() {
  // The layout is recorded once, before SetShopEnabled can change it, so that it can be restored
  // later.
  if (_rectText && !_initialized) {
    _origAnchorMin = _rectText->AnchorMin();
    _origAnchorMax = _rectText->AnchorMax();
    _origOffsetMin = _rectText->OffsetMin();
    _origOffsetMax = _rectText->OffsetMax();
    _initialized = true;
  }
  SetShopEnabled(_isShopEnabled);
}

void Currency_Bar_Size::OnUpdate() {
  if (_isShopEnabled != _lastShopState) SetShopEnabled(_isShopEnabled);
}

void Currency_Bar_Size::SetShopEnabled(bool enabled) {
  _isShopEnabled = _lastShopState = enabled;
  ApplyShopState();
}

void Currency_Bar_Size::ApplyShopState() {
  for (const Ref<SceneObject>& part : _deactives)
    if (part) part->SetActive(_isShopEnabled);
  if (!_rectText || !_initialized) return;
  if (_isShopEnabled) {
    _rectText->SetAnchors(_origAnchorMin, _origAnchorMax);
    _rectText->SetOffsetMin(_origOffsetMin);
    _rectText->SetOffsetMax(_origOffsetMax);
  } else {
    // Stretches the text over its parent's full width, less the paddings. The right offset is
    // negative because it points inward from the right edge.
    _rectText->SetAnchors({0, _origAnchorMin.y}, {1, _origAnchorMax.y});
    _rectText->SetOffsetMin({_hiddenLeftPadding, _origOffsetMin.y});
    _rectText->SetOffsetMax({-_hiddenRightPadding, _origOffsetMax.y});
  }
}

// ---- Rewards that fly in

void Currency_Bar_Spread::Describe(Fields& fields) {
  fields("_target", _target);
  fields("_spreadPrefab", _spreadPrefab);
  fields("_scaleValue", _scaleValue);
  fields("_scaleEase", _scaleEase);
  fields("_scaleDuration", _scaleDuration);
  fields("_scaleCount", _scaleCount);
}

void Currency_Bar_Spread::OnCreate() {
  _bar = Get<Currency_Bar>();
  if (_target) _restScale = _target->LocalScale();
  Parlex::StaticBus<Event_Currency_Spread_Announced>::Subscribe(this,
                                                                &Currency_Bar_Spread::OnAnnounced);
  Parlex::StaticBus<Event_Currency_Spread_Start>::Subscribe(this,
                                                            &Currency_Bar_Spread::OnSpreadStart);
}

void Currency_Bar_Spread::OnAnnounced(const Event_Currency_Spread_Announced* event) {
  if (_bar && event->type == _bar->Type()) _bar->LeaveOut(event->amount);
}

// A bar outside the top popup gives way only if that popup has one of the same currency. The
// comparison reads _bar, so the caller must have checked it.
bool Currency_Bar_Spread::IsPreferred() const {
  if (!Owner().ActiveInHierarchy()) return false;
  Ref<Parlex::Popup> top = Parlex::PopupManager::Top();
  if (!top || GetTransform().IsBelow(top->GetTransform())) return true;
  auto inFront = top->Owner().GetAllInChildren<Currency_Bar_Spread>();
  return std::ranges::none_of(
      inFront, [this](const auto& bar) { return bar->_bar && bar->_bar->Type() == _bar->Type(); });
}

void Currency_Bar_Spread::OnSpreadStart(const Event_Currency_Spread_Start* event) {
  if (!_bar || event->type != _bar->Type()) return;
  // This comes before the check for preference, so the other bars of this currency count to the
  // whole balance too.
  _bar->TakeIn();
  if (!_target || !_spreadPrefab || Scenes::IsTearingDown() || !IsPreferred()) return;
  // Replaces the count that TakeIn may have started. With 1250 in the balance and 250 on the way,
  // the bar shows 1000 until the icons arrive.
  _bar->ForceUpdateValue(_bar->Value().Value() - event->amount);

  Ref<Currency_Spread> spread = Clone(_spreadPrefab, {.parent = GetTransform().Parent()});
  spread->GetTransform().SetSiblingIndex(GetTransform().SiblingIndex());
  spread->Construct(event->startPosition, _target->Position(), event->amount, event->mode,
                    event->useBackground, event->renderCount, event->startIsWorldPos,
                    event->itemScale);

  _sequence.Kill();
  _target->SetLocalScale(_restScale);
  _sequence = Sequence::Make(this);
  _sequence.AppendInterval(spread->Config().ReachEndDelay());
  _sequence.AppendCallback([this] { _bar->UpdateValue(); });
  // Eight yoyo loops are four pulses that end at the rest scale; an odd number would leave the
  // icon at _scaleValue.
  _sequence.Append(Tween::Scale(_target, _scaleValue, _scaleDuration)
                       .SetEase(_scaleEase)
                       .SetLoops(_scaleCount, TweenLoop::Yoyo));
}

}  // namespace Game
