/*
 * Keeps money, gems and cups in saved cells that callers read and change through references. Gem
 * dereferences its cell, so Init has to make it first, while entries in the maps are made on
 * demand.
 */
#include "game/shell/save/data_currency.h"

#include "game/shell/minigame/minigame_static.h"

namespace Game {

using Parlex::DataValue;
using Parlex::EnsureCell;

void Data_Currency::Describe(Fields& fields) {
  fields("_money", _money);
  fields("_moneyDefaultGranted", _moneyDefaultGranted);
  fields("_gem", _gem);
  fields("_entrophy", _entrophy);
  fields("_entrophyDefaultGranted", _entrophyDefaultGranted);
  fields("_gemWorldCollectedFirstTime", _gemWorldCollectedFirstTime);
}

void Data_Currency::Init() {
  DataBlock::Init();
  // Every change of gems or cups asks for a commit.
  for (DataValue<double>* value :
       {&EnsureCell(_gem, 0), &EnsureCell(_entrophy, Minigame_Type::Zoomtile, 0.0)})
    value->OnValueChanged.Add(this, [](const double&) { Save(); });
}

DataValue<double>& Data_Currency::Gem() { return *Instance()._gem; }

// Cups stay under Zoomtile whichever minigame runs, whereas money follows the current one. Ads and
// Free end at the gems.
DataValue<double>& Data_Currency::Get(Currency_Type type) {
  Data_Currency& block = Instance();
  if (type == Currency_Type::Cup) return EnsureCell(block._entrophy, Minigame_Type::Zoomtile, 0.0);
  if (type == Currency_Type::Money)
    return EnsureCell(block._money, Minigame_Static::Type().Value(), 0.0);
  return *block._gem;
}

// Adds to the cups instead of setting them: with 3 cups and an amount of 2 the player has 5, and
// later calls return at the flag.
void Data_Currency::TryGrantDefaultEntrophy(Minigame_Type type, double amount) {
  Data_Currency& block = Instance();
  DataValue<bool>& isGranted = EnsureCell(block._entrophyDefaultGranted, type, false);
  if (isGranted.Value()) return;
  DataValue<double>& cups = EnsureCell(block._entrophy, type, 0.0);
  cups.SetValue(cups.Value() + amount);
  isGranted.SetValue(true);
}

bool Data_Currency::IsGemWorldCollectedFirstTime(const std::string& guid) {
  // try_emplace leaves a known guid alone and stores false for an unknown one, so merely asking
  // adds an entry.
  return !Instance()._gemWorldCollectedFirstTime.try_emplace(guid, false).first->second;
}
void Data_Currency::SetGemWorldCollected(const std::string& guid) {
  Instance()._gemWorldCollectedFirstTime[guid] = true;
}

}  // namespace Game
