#pragma once

#include "base/core/data/data_block.h"

namespace Game {

// The language that the player has chosen, or that was found at the first start.
class Data_Localize : public Parlex::DataBlock<Data_Localize> {
 public:
  static Parlex::DataValue<std::string>& LocaleCode();  // empty until then

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  Parlex::DataCell<std::string> _localeCode;
};

}  // namespace Game
