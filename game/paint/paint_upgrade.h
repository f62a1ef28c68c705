#pragma once

#include <functional>

#include "base/core/data/data_value.h"

namespace Game {

class Character;

// The lasting upgrades of the painting game, and the values that follow from them.
class PKB_Upgrade {
 public:
  static constexpr int MoneyX2DurationSeconds = 600;

  static Parlex::DataValue<double>& Money();
  // Pays with a sound, or says that there is not enough money.
  static bool TrySpend(double price);

  // ---- Buy one more level; true on success
  static bool TryUpgradeWalkSpeed();
  static bool TryUpgradePaintTank();
  static bool TryUpgradeWorkerSpeed();
  static bool TryUpgradeRollerSize();
  static bool TryUpgradeRollSpeed();

  // ---- More luck for a rewarded ad, without a limit
  using OnAdEnd = std::function<void(bool isUpgraded)>;
  static void TryUpgradeRollLuckByAd(OnAdEnd onEnd = {});
  static void TryUpgradeRollLuckByBreakAd(OnAdEnd onEnd = {});

  // ---- Current values
  static bool IsRollSpeedMaxed();
  static float CurrentRollTimeSeconds();
  static float CurrentRollLuck();
  static float CurrentMoneyMultiplier();  // by rebirths and the timed boost

  // ---- Twice the money for some time, which goes on while the game is closed
  static bool IsMoneyX2Active() { return MoneyX2RemainingSeconds() > 0; }
  static int64_t MoneyX2RemainingSeconds();
  static void ActivateMoneyX2();  // from now on, however much was left

  // ---- Apply the saved levels to the characters
  static void ApplyWalkSpeed();
  static void ApplyWorkerSpeedToAll();
  static void ApplyRollSize();
};

}  // namespace Game
