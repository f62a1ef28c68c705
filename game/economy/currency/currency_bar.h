#pragma once

#include "base/core/components/mono_cached.h"
#include "base/core/data/data_value.h"
#include "game/economy/currency/currency_type.h"

class Text;

namespace Game {

// The balance of one currency on the screen.
class Currency_Bar : public MonoCached {
 public:
  Parlex::DataValue<double>& Value() const;
  void UpdateText(double value);
  void UpdateValue() { UpdateText(Value().Value()); }  // stand-in: counting up
  void ForceUpdateValue(double value) { UpdateText(value); }

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnBalanceChanged(const double&) { UpdateValue(); }

  Currency_Type _type = Currency_Type::Gem;
  Ref<::Text> _txtCount;
};

}  // namespace Game
