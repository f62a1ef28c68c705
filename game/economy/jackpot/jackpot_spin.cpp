/*
 * Decides a spin by weighted random draws. Roll first notes whether the current level unlocks the
 * original rates, because the weights of the ordinary draw depend on that; it then decides and
 * records win or loss. In the ordinary case one symbol is drawn first, and a second roll settles
 * whether it comes as a loss, a pair or three of a kind.
 */
#include "game/economy/jackpot/jackpot_spin.h"

#include "engine/core/random.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/shell/save/data_zoomtile.h"

namespace Game {

using enum Jackpot_Spin_Outcome;
using Pool = Jackpot_Spin::Pool;
using Symbol = Jackpot_Spin::Symbol;

static constexpr int kMoreDraws = 8;  // attempts to get a different symbol

// None when nothing has a weight.
static Symbol Pick(const Pool& pool, const std::function<float(const Jackpot_Spin_Asset&)>& weight,
                   const Symbol& otherwise) {
  float total = 0;
  for (const Symbol& symbol : pool)
    if (symbol) total += weight(*symbol);
  if (total <= 0) return nullptr;
  // With weights 1 and 3 the total is 4. A draw of 0.5 leaves 2, the first symbol takes it to 1
  // and the second below 0, so the second is picked. Rounding can leave a rest above 0 after the
  // last symbol, which is when the fallback is returned.
  float left = total * Random::Global().Value();
  for (const Symbol& symbol : pool) {
    if (!symbol) continue;
    left -= weight(*symbol);
    if (left <= 0) return symbol;
  }
  return otherwise;
}

static Symbol PickWeighted(const Pool& pool) {
  auto rollRate = [](const Jackpot_Spin_Asset& symbol) {
    return std::max(0.0f, symbol.GetRollRate(Data_Jackpot::HasUnlockedOriginalRates()));
  };
  return Pick(pool, rollRate, pool.empty() ? nullptr : pool.back());
}

// After a row of losses: something common.
static Symbol PickPityReward(const Pool& pool) {
  Pool common;
  std::ranges::copy_if(pool, std::back_inserter(common), [](const Symbol& symbol) {
    return symbol && symbol->Ranking() <= Ranking_Type::Uncommon;
  });
  auto rate = [](const Jackpot_Spin_Asset& symbol) { return std::max(0.0f, symbol.Rate()); };
  return Pick(common, rate, nullptr);
}

static Symbol PickDifferent(const Pool& pool, const Symbol& excluded) {
  Symbol picked = PickWeighted(pool);
  for (int i = 0; i < kMoreDraws && picked == excluded; ++i) picked = PickWeighted(pool);
  return picked;
}

static Jackpot_Spin_Result Loss(const Pool& pool, const Symbol& first) {
  Symbol second = PickDifferent(pool, first);
  Symbol third = PickDifferent(pool, first);
  // Tries for three different symbols; the limit ends the search when the pool has too few.
  for (int i = 0; i < kMoreDraws && (third == second || third == first); ++i)
    third = PickDifferent(pool, first);
  return {{first, second, third}, NoReward, 0};
}

static Jackpot_Spin_Result ThreeOfAKind(const Symbol& symbol) {
  bool isJackpot = symbol->ClaimType() == Jackpot_Claim_Type::OnlyX3;
  return {{symbol, symbol, symbol}, isJackpot ? Jackpot : Triple, isJackpot ? 1 : 3};
}

static Jackpot_Spin_Result Decide(const Pool& pool) {
  // Without a common symbol of positive weight the pick is empty, and the ordinary draw below
  // takes over.
  if (Data_Jackpot::ShouldForceJackpot())
    if (Symbol symbol = PickPityReward(pool)) return ThreeOfAKind(symbol);
  Symbol symbol = PickWeighted(pool);
  if (!symbol) return {{}, NoReward, 0};
  // These are running sums: rates of 50, 30 and 20 give 50, 80 and 100, so a roll of 65 makes a
  // pair.
  float losses = std::max(0.0f, Factory_Jackpot::NoRewardRate());
  float doubles = losses + std::max(0.0f, Factory_Jackpot::DoubleRate());
  float all = doubles + std::max(0.0f, Factory_Jackpot::TripleRate());
  float roll = all > 0 ? all * Random::Global().Value() : 0;
  if (roll < losses) return Loss(pool, symbol);
  if (roll >= doubles) return ThreeOfAKind(symbol);
  if (symbol->ClaimType() == Jackpot_Claim_Type::OnlyX3) return Loss(pool, symbol);
  return {{symbol, symbol, PickDifferent(pool, symbol)}, Double, 2};
}

Jackpot_Spin_Result Jackpot_Spin::Roll(const Pool& pool) {
  Data_Jackpot::RecordOriginalRatesUnlock(Data_Zoomtile::Level().Value());
  Jackpot_Spin_Result result = Decide(pool);
  Data_Jackpot::RecordJackpotResult(result.IsWin());
  return result;
}

}  // namespace Game
