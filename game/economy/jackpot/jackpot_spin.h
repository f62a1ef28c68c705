#pragma once

#include <array>

#include "game/economy/jackpot/factory_jackpot.h"

namespace Game {

enum class Jackpot_Spin_Outcome { NoReward = 0, Double = 1, Triple = 2, Jackpot = 3 };
ENUM_NAMES(Jackpot_Spin_Outcome, NoReward, Double, Triple, Jackpot)

// What a spin shows on the three reels and how many times it pays.
class Jackpot_Spin_Result {
 public:
  using Symbol = Shared<Jackpot_Spin_Asset>;
  using Symbols = std::array<Symbol, 3>;

  Jackpot_Spin_Result(Symbols items, Jackpot_Spin_Outcome outcome, int valueMultiplier)
      : _items(std::move(items)), _outcome(outcome), _valueMultiplier(valueMultiplier) {}

  const Symbols& Items() const { return _items; }
  Jackpot_Spin_Outcome Outcome() const { return _outcome; }
  int ValueMultiplier() const { return _valueMultiplier; }
  bool IsWin() const { return _outcome != Jackpot_Spin_Outcome::NoReward; }
  Symbol Reward() const { return IsWin() ? _items[0] : nullptr; }  // always on the first reel

 private:
  Symbols _items;
  Jackpot_Spin_Outcome _outcome;
  int _valueMultiplier;
};

// Decides a spin before the reels move: first the symbol, then how often it comes.
class Jackpot_Spin {
 public:
  using Pool = Factory_Jackpot::SymbolPool;
  using Symbol = Jackpot_Spin_Result::Symbol;

  static Jackpot_Spin_Result Roll(const Pool& pool);
};

}  // namespace Game
