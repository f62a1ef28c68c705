#pragma once

#include "base/core/components/mono_cached.h"
#include "base/core/data/data_value.h"
#include "engine/tween/tween.h"
#include "game/shell/currency_events.h"
#include "game/shell/save/currency_type.h"

class Text;

namespace Game {

class Currency_Spread;

// The balance of one currency on the screen. When it changes the number counts to the new one.
class Currency_Bar : public MonoCached {
 public:
  static constexpr float s_duration = 0.7f;  // seconds of a count

  Currency_Type Type() const { return _type; }
  Parlex::DataValue<double>& Value() const;
  void UpdateText(double value);
  void UpdateValue();                      // counts from the last target to the balance
  void ForceUpdateValue(double newValue);  // shows this number until the next count
  // The next counts leave this amount out of the balance, until TakeIn.
  void LeaveOut(double amount) { _leftOut = amount; }
  void TakeIn();

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnBalanceChanged(const double&) { UpdateValue(); }

  Currency_Type _type = Currency_Type::Gem;
  Ref<::Text> _txtCount;
  Tween _tween;
  double _currentValue = 0;  // where the last count ends
  double _leftOut = 0;
};

// Hides the bar's shop button where no shop can be opened, and gives its room to the number.
class Currency_Bar_Size : public Component {
 public:
  void SetShopEnabled(bool enabled);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void ApplyShopState();

  bool _isShopEnabled = true;
  Ref<RectTransform> _rectText;
  std::vector<Ref<SceneObject>> _deactives;
  float _hiddenLeftPadding = 44, _hiddenRightPadding = 10;
  Vec2 _origAnchorMin{0, 0}, _origAnchorMax{1, 1}, _origOffsetMin{0, 0}, _origOffsetMax{0, 0};
  bool _initialized = false;
  bool _lastShopState = true;
};

// Lets rewards of the bar's currency fly to it. The reward is in the balance already when it sets
// off: the bar shows the old number until the icons arrive. A bar in the top popup is preferred.
class Currency_Bar_Spread : public MonoCached {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnAnnounced(const Event_Currency_Spread_Announced* event);
  void OnSpreadStart(const Event_Currency_Spread_Start* event);
  bool IsPreferred() const;

  Ref<Transform> _target;  // the icon
  Ref<Currency_Spread> _spreadPrefab;
  float _scaleValue = 1.2f;
  Ease _scaleEase = Ease::OutQuart;
  float _scaleDuration = 0.05f;
  int _scaleCount = 8;

  Ref<Currency_Bar> _bar;
  Vec3 _restScale{1, 1, 1};  // a pulse cut short must not leave the icon larger
  Sequence _sequence;
};

}  // namespace Game
