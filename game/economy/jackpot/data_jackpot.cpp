/*
 * Stores the free spins, the count of losses and the unpaid win of the jackpot machine. Asking for
 * the remaining spins first compares the stored UTC day with today's, so a new day takes effect on
 * the first question and needs no timer. Used or given spins are saved before StateChanged tells
 * the listeners.
 */
#include "game/economy/jackpot/data_jackpot.h"

#include "engine/core/clock.h"
#include "game/economy/jackpot/factory_jackpot.h"

namespace Game {

static constexpr int kLossesBeforeWin = 10;
static constexpr double kMostOwedTimes = 3;  // three of a kind
// Ticks are 100 nanoseconds long: 86,400 seconds times 10,000,000.
static constexpr int64_t kDayInTicks = 864'000'000'000;

static RunStatic<Event<>> s_jackpotChanged;
Event<>& Data_Jackpot::StateChanged() { return *s_jackpotChanged; }

void Data_Jackpot::Describe(Fields& fields) {
  fields("_lastFreeSpinUtcDay", _lastFreeSpinUtcDay);
  fields("_freeSpinUsed", _freeSpinUsed);
  fields("_debugFreeSpinBonus", _debugFreeSpinBonus);
  fields("_jackpotPityCount", _jackpotPityCount);
  fields("_hasUnlockedOriginalRates", _hasUnlockedOriginalRates);
  fields("_owedSymbol", _owedSymbol);
  fields("_owedTimes", _owedTimes);
}

void Data_Jackpot::Init() {
  DataBlock::Init();
  EnsureCell(_lastFreeSpinUtcDay, -1);
  EnsureCell(_freeSpinUsed, 0);
  EnsureCell(_debugFreeSpinBonus, 0);
  EnsureCell(_jackpotPityCount, 0);
  EnsureCell(_hasUnlockedOriginalRates, false);
  EnsureCell(_owedSymbol, "");
  EnsureCell(_owedTimes, 0);
  // A higher number can't come from the game, and giving so many boosts would take all memory.
  _owedTimes->SetValue(std::min(_owedTimes->Value(), kMostOwedTimes));
}

// ---- Spins

void Data_Jackpot::EnsureDailyState() {
  Data_Jackpot& block = Instance();
  int64_t day = Clock::UtcTicks() / kDayInTicks;
  if (block._lastFreeSpinUtcDay->Value() == day) return;
  // Given spins stay; only the used ones start again from 0.
  block._lastFreeSpinUtcDay->SetValue(day);
  block._freeSpinUsed->SetValue(0);
}

int Data_Jackpot::FreeSpinTotal() {
  return Factory_Jackpot::FreeSpinsPerDay() + Instance()._debugFreeSpinBonus->Value();
}

int Data_Jackpot::FreeSpinRemaining() {
  EnsureDailyState();
  // With 1 spin a day, 2 given and 3 used, nothing is left. A total lowered below the used count
  // also gives 0.
  return std::max(0, FreeSpinTotal() - Instance()._freeSpinUsed->Value());
}

bool Data_Jackpot::TryConsumeFreeSpin() {
  if (FreeSpinRemaining() == 0) return false;
  Parlex::DataValue<int>& used = *Instance()._freeSpinUsed;
  used.SetValue(used.Value() + 1);
  Save();
  StateChanged().Raise();
  return true;
}

void Data_Jackpot::GrantFreeSpins(int amount) {
  // Nothing is saved or raised for zero or less.
  if (amount > 0) DebugGrantFreeSpins(amount);
}

void Data_Jackpot::DebugGrantFreeSpins(int amount) {
  EnsureDailyState();
  Parlex::DataValue<int>& bonus = *Instance()._debugFreeSpinBonus;
  bonus.SetValue(bonus.Value() + std::max(0, amount));
  Save();
  StateChanged().Raise();
}

// ---- Luck

bool Data_Jackpot::ShouldForceJackpot() {
  return Instance()._jackpotPityCount->Value() >= kLossesBeforeWin;
}

void Data_Jackpot::RecordJackpotResult(bool isWin) {
  Parlex::DataValue<int>& losses = *Instance()._jackpotPityCount;
  // The count stops at 10, so the win stays due until one is recorded.
  losses.SetValue(isWin ? 0 : std::min(losses.Value() + 1, kLossesBeforeWin));
  Save();
}

void Data_Jackpot::SetOwed(const std::string& symbol, double times) {
  // Once nothing is left the symbol goes too, as the debt is looked up by its name.
  Instance()._owedSymbol->SetValue(times > 0 ? symbol : "");
  Instance()._owedTimes->SetValue(times);
  Save();
}

bool Data_Jackpot::HasUnlockedOriginalRates() {
  return Instance()._hasUnlockedOriginalRates->Value();
}

void Data_Jackpot::RecordOriginalRatesUnlock(int level) {
  // Never taken back here, even if the level falls again.
  if (!HasUnlockedOriginalRates() && level >= Factory_Jackpot::OriginalRateUnlockLevel())
    Instance()._hasUnlockedOriginalRates->SetValue(true);
}

}  // namespace Game
