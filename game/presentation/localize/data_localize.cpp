/*
 * Keeps the player's locale code in a data block and makes sure its cell exists before LocaleCode
 * dereferences it.
 */
#include "game/presentation/localize/data_localize.h"

namespace Game {

void Data_Localize::Describe(Fields& fields) { fields("_localeCode", _localeCode); }
void Data_Localize::Init() {
  DataBlock::Init();
  Parlex::EnsureCell(_localeCode, "");
}
Parlex::DataValue<std::string>& Data_Localize::LocaleCode() { return *Instance()._localeCode; }

}  // namespace Game
