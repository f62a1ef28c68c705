#pragma once

#include "base/core/data/data_block.h"

namespace Game {

// The jackpot machine's free spins and luck. Every day in UTC brings new free spins.
class Data_Jackpot : public Parlex::DataBlock<Data_Jackpot> {
 public:
  static Event<>& StateChanged();  // spins were used or given

  static int FreeSpinRemaining();
  static int FreeSpinTotal();
  static bool TryConsumeFreeSpin();
  static void GrantFreeSpins(int amount);  // for this day and every later one
  static void DebugGrantFreeSpins(int amount);

  // Ten losses in a row make the next roll a win.
  static bool ShouldForceJackpot();
  static void RecordJackpotResult(bool isWin);

  // What a spin has won but not paid yet: a symbol, and how many times its reward.
  static const std::string& OwedSymbol() { return Instance()._owedSymbol->Value(); }  // empty: none
  static double OwedTimes() { return Instance()._owedTimes->Value(); }
  static void SetOwed(const std::string& symbol, double times);

  // Some symbols are rarer until the player has reached a level once.
  static bool HasUnlockedOriginalRates();
  static void RecordOriginalRatesUnlock(int level);

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  static void EnsureDailyState();

  Parlex::DataCell<int64_t> _lastFreeSpinUtcDay;  // -1: never
  Parlex::DataCell<int> _freeSpinUsed;            // on that day
  Parlex::DataCell<int> _debugFreeSpinBonus;      // given ones, on top of every day's
  Parlex::DataCell<int> _jackpotPityCount;
  Parlex::DataCell<bool> _hasUnlockedOriginalRates;
  Parlex::DataCell<std::string> _owedSymbol;
  Parlex::DataCell<double> _owedTimes;
};

}  // namespace Game
