#pragma once

#include "base/core/data/data_block.h"
#include "game/shell/minigame/minigame_type.h"
#include "game/shell/save/currency_type.h"

namespace Game {

// The player's money, which is separate for each minigame, and the gems and cups of the whole game.
class Data_Currency : public Parlex::DataBlock<Data_Currency> {
 public:
  static Parlex::DataValue<double>& Gem();
  static Parlex::DataValue<double>& Cup() { return Get(Currency_Type::Cup); }
  // Money: of the current minigame. Everything but money and cups means gems.
  static Parlex::DataValue<double>& Get(Currency_Type type);

  // The first cups of a minigame: given once, ever.
  static void TryGrantDefaultEntrophy(Minigame_Type type, double amount);
  static bool IsGemWorldCollectedFirstTime(const std::string& guid);  // true until it is collected
  static void SetGemWorldCollected(const std::string& guid);

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  std::map<Minigame_Type, Parlex::DataCell<double>> _money, _entrophy;
  std::map<Minigame_Type, Parlex::DataCell<bool>> _moneyDefaultGranted, _entrophyDefaultGranted;
  Parlex::DataCell<double> _gem;
  std::map<std::string, bool> _gemWorldCollectedFirstTime;  // true once collected
};

}  // namespace Game
