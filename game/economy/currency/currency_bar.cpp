#include "game/economy/currency/currency_bar.h"

#include "base/ui/numbers/big_number.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Currency_Bar, "Game.Currency_Bar", MonoCached);

void Currency_Bar::Describe(Fields& fields) {
  fields("_Type", _type);
  fields("_txtCount", _txtCount);
}

void Currency_Bar::OnStart() {
  Value().OnValueChanged.Add(this, &Currency_Bar::OnBalanceChanged);
  UpdateValue();
}

Parlex::DataValue<double>& Currency_Bar::Value() const { return Data_Currency::Get(_type); }

void Currency_Bar::UpdateText(double value) {
  if (_txtCount) _txtCount->SetContent(BigNumber(value).ToCompactString(2));
}

}  // namespace Game
