#pragma once

#include "base/core/components/config_asset.h"
#include "game/economy/jackpot/jackpot_spin_asset.h"

namespace Game {

// The symbols and settings of the jackpot machine.
class Factory_Jackpot : public Parlex::ConfigAssetSingleton<Factory_Jackpot> {
 public:
  using SymbolPool = std::vector<Shared<Jackpot_Spin_Asset>>;

  static const SymbolPool& Pool() { return Loaded()._pool; }
  static float RollDuration() { return Loaded()._rollDuration; }
  static float StartDelay() { return Loaded()._startDelay; }
  static float EndDelay() { return Loaded()._endDelay; }
  static float ScrollSpeed() { return Loaded()._scrollSpeed; }
  static const Vec2& IdleScrollSpeedRange() { return Loaded()._idleScrollSpeedRange; }
  static float IdleResumeMaxDuration() { return Loaded()._idleResumeMaxDuration; }
  static float NoRewardRate() { return Loaded()._noRewardRate; }
  static float DoubleRate() { return Loaded()._doubleRate; }
  static float TripleRate() { return Loaded()._tripleRate; }
  static int OriginalRateUnlockLevel() { return Loaded()._originalRateUnlockLevel; }
  static int FreeSpinsPerDay() { return Loaded()._freeSpinsPerDay; }

  static void BootstrapRateUnlock();  // the rates follow the course's level from now on

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Jackpot>;
  static void HandleLevelChanged(const int& level);

  SymbolPool _pool;
  float _rollDuration = 3;                 // seconds at full speed
  float _startDelay = 0.25f;               // each reel starts this much after the one before
  float _endDelay = 0.25f;                 // and stops this much after it
  float _scrollSpeed = 3;                  // times 3000 units a second
  Vec2 _idleScrollSpeedRange{0.1f, 0.2f};  // times 1000 units a second
  float _idleResumeMaxDuration = 2;
  float _noRewardRate = 0.15f, _doubleRate = 0.6f, _tripleRate = 0.25f;  // weights
  int _originalRateUnlockLevel = 75;
  int _freeSpinsPerDay = 1;
};

}  // namespace Game
