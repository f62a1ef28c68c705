#pragma once

#include <functional>

#include "base/core/data/data_value.h"

namespace Game {

class Character;

// The lasting upgrades of the painting game, and what they come to right now.
class PKB_Upgrade {
 public:
  static constexpr int MoneyX2DurationSeconds = 600;

  static Parlex::DataValue<double>& Money();
  // Pays with a sound, or tells the player that there is not enough money.
  static bool TrySpend(double price);

  // ---- One level more, for money. True when it was bought.
  static bool TryUpgradeWalkSpeed();
  static bool TryUpgradePaintTank();
  static bool TryUpgradeWorkerSpeed();
  static bool TryUpgradeRollerSize();
  static bool TryUpgradeRollSpeed();

  // ---- Luck, for a rewarded ad; without an end
  using OnAdEnd = std::function<void(bool isUpgraded)>;
  static void TryUpgradeRollLuckByAd(OnAdEnd onEnd = {});
  static void TryUpgradeRollLuckByBreakAd(OnAdEnd onEnd = {});

  // ---- What holds now
  static bool IsRollSpeedMaxed();
  static float CurrentRollTimeSeconds();
  static float CurrentRollLuck();
  static float CurrentMoneyMultiplier();  // by rebirths and the timed boost

  // ---- Twice the money for some time, which goes on while the game is closed
  static bool IsMoneyX2Active() { return MoneyX2RemainingSeconds() > 0; }
  static int64_t MoneyX2RemainingSeconds();
  static void ActivateMoneyX2();  // from now on, however much was left

  // ---- Makes the saved levels felt
  static void ApplyWalkSpeed();
  static void ApplyWorkerSpeedToAll();
  static void ApplyRollSize();
};

}  // namespace Game
