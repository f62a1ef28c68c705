#pragma once

#include <unordered_map>

#include "base/core/components/config_asset.h"
#include "base/core/pool/pool_prefab.h"
#include "game/paint/ink/ink_asset.h"
#include "game/paint/keycap/keycap_item.h"

namespace Parlex {
class Popup;
}

namespace Game {

class Text_Spread;

// How much ink the player's can holds.
class PKB_Ink_Can_Asset : public Asset {
 public:
  float GetCapacity(int level) const;
  void Describe(Fields& fields) override;

 private:
  float _baseCapacity = 100, _capacityGrowthPerLevel = 0.1f;
};

// How much ink a tank holds and how fast it fills up.
class PKB_Ink_Tank_Asset : public Asset {
 public:
  float BaseCapacity() const { return _baseCapacity; }
  float RegenPercentPerSecond() const { return _regenPercentPerSecond; }  // 0 to 1 of the capacity
  void Describe(Fields& fields) override;

 private:
  float _baseCapacity = 1000, _regenPercentPerSecond = 0.3f;
};

// The settings of the painting game, with every price, speed and size as a rule of the level that
// the player has reached. Prices for the next level are looked up by the current one.
class Factory_PaintKeyboard : public Parlex::SerializedConfigAssetSingleton<Factory_PaintKeyboard> {
 public:
  static constexpr float TextBatchInterval = 0.3f, WorkerTextBatchInterval = 2;  // seconds

  // ---- Painted keys
  static const Color& DefaultColor() { return Loaded()._defaultColor; }       // unpainted
  static float ResetDelay() { return std::max(0.0f, Loaded()._resetDelay); }  // seconds it stays
  static float ResetDuration() { return std::max(0.01f, Loaded()._resetDuration); }  // and fades

  // ---- Inks. Any key that is unknown or empty means the default ink, which everybody has.
  using Ink = Shared<PKB_Ink_Asset>;
  static const std::vector<Ink>& Inks() { return Loaded()._inks; }
  static const Ink& DefaultInk() { return Loaded()._defaultInk; }
  static Ink GetInk(const std::string& key);
  static Ink EquippedInk();
  static bool IsInkUnlocked(const std::string& key);
  static void UnlockInk(const std::string& key);
  static void EquipInk(const std::string& key);

  // ---- Their patterns, side by side in one texture. Keys find theirs by their colour.
  static Shared<Texture> PatternAtlas();            // none: plain colours only
  static Vec2 PatternAtlasGrid();                   // columns, rows
  static int GetPatternArraySlice(const Ink& ink);  // its cell there; -1: no pattern
  static int FindPatternArraySliceByColor(const Rgba8& color);

  // ---- Can and tank
  static const Shared<PKB_Ink_Can_Asset>& CanConfig() { return Loaded()._canConfig; }
  static const Shared<PKB_Ink_Tank_Asset>& TankConfig() { return Loaded()._tankConfig; }
  static float CanFillDuration() { return std::max(0.1f, Loaded()._canFillDurationSeconds); }
  static double PaintTankUpgradePrice(int level);

  // ---- Speeds: in metres a second, and as shown to the player
  struct Speed {
    float base, perLevel;
    int displayBase, displayPerLevel;

    float At(int level) const { return base + perLevel * static_cast<float>(Above1(level)); }
    int DisplayAt(int level) const { return displayBase + displayPerLevel * Above1(level); }

   private:
    static int Above1(int level) { return std::max(0, level - 1); }
  };
  static Speed WalkSpeed();
  static Speed WorkerSpeed();
  static double WalkSpeedUpgradePrice(int level);
  static double WorkerSpeedUpgradePrice(int level);

  // ---- Roller
  static float RollSizeScale(int level);
  static double RollSizeUpgradePrice(int level);

  // ---- Keycaps
  static const std::vector<Shared<PKB_Item_Asset>>& Items() { return Loaded()._items; }
  static Shared<Sprite> GetRankFrame(PKB_Item_Rank rank);
  static float RollLuckStart() { return Loaded()._rollLuckStart; }
  static float RollLuckRewardStep() { return Loaded()._rollLuckRewardStep; }
  static float RollLuckBreakAdsRewardStep() { return 2 * RollLuckRewardStep(); }
  static int RollSpeedMaxLevel();
  static float RollTimeSeconds(int level);
  static double RollSpeedUpgradePrice(int level);

  // ---- Workers
  static const Ref<SceneObject>& WorkerPrefab() { return Loaded()._workerPrefab; }
  static const Ref<SceneObject>& WorkerFallbackSkinPrefab() {
    return Loaded()._workerFallbackSkinPrefab;
  }
  static double WorkerPrice(int ownedCount);
  static int WorkerPurchaseLimit(int rebirthLevel);

  // ---- Rebirth
  static double RebirthRequirement(int rebirthLevel);  // in money
  static float RebirthMoneyMultiplier(int rebirthLevel);
  static int RebirthWorkerBonusPerLevel() { return Loaded()._rebirthWorkerBonusPerLevel; }

  static Ref<Text_Spread> CreateMoneyText();
  static Ref<Parlex::Popup> OpenBreakAdsPopup();

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_PaintKeyboard>;
  struct Atlas {
    Shared<Texture> texture;
    int columns = 1, rows = 1;
    std::unordered_map<const PKB_Ink_Asset*, int> cells;
  };
  static const Atlas& Patterns();
  Atlas MakeAtlas() const;

  float _resetDelay = 10, _resetDuration = 0.35f;
  Color _defaultColor = Color::White;
  std::vector<Ink> _inks;
  Ink _defaultInk;
  Shared<Parlex::PoolPrefabConfig> _moneyText;
  std::vector<Shared<PKB_Item_Asset>> _items;
  Ref<SceneObject> _breakAdsPopup;
  std::map<PKB_Item_Rank, Shared<Sprite>> _rankFrame;
  Shared<PKB_Ink_Can_Asset> _canConfig;
  Shared<PKB_Ink_Tank_Asset> _tankConfig;
  float _canFillDurationSeconds = 1.5f;
  float _walkSpeedBase = 4.5f, _walkSpeedIncrementPerLevel = 0.2f;
  int _walkSpeedDisplayBase = 12, _walkSpeedDisplayIncrementPerLevel = 1;
  double _walkSpeedUpgradeBasePrice = 100;
  float _walkSpeedUpgradePriceGrowthPerLevel = 0.15f;
  double _paintTankUpgradeBasePrice = 100;
  float _paintTankUpgradePriceGrowthPerLevel = 0.15f;
  float _workerSpeedBase = 4.5f, _workerSpeedIncrementPerLevel = 0.2f;
  int _workerSpeedDisplayBase = 12, _workerSpeedDisplayIncrementPerLevel = 1;
  double _workerSpeedUpgradeBasePrice = 100;
  float _workerSpeedUpgradePriceGrowthPerLevel = 0.15f;
  float _rollSizeIncrementPerLevel = 0.1f;
  double _rollSizeUpgradeBasePrice = 100;
  float _rollSizeUpgradePriceGrowthPerLevel = 0.15f;
  float _rollLuckStart = 1, _rollLuckRewardStep = 1;
  float _rollTimeBase = 2, _rollTimeMin = 0, _rollTimeStepPerLevel = 0.2f;
  double _rollSpeedUpgradeBasePrice = 10'000'000;
  float _rngUpgradePriceGrowth = 1.5f;
  double _workerBasePrice = 500;
  float _workerPriceGrowth = 1.2f;
  Ref<SceneObject> _workerPrefab, _workerFallbackSkinPrefab;
  int _workerPurchaseLimitBase = 5, _workerPurchaseLimitBonusPerRebirth = 5;
  std::string _rebirthBaseRequirementStr = "600M";  // compact notation
  float _rebirthRequirementGrowth = 1.5f;
  int _rebirthWorkerBonusPerLevel = 2;
  float _rebirthMultiplierStep = 1;

  std::unordered_map<std::string, Ink> _inkDict;         // the first of each key
  std::unordered_map<uint32_t, Ink> _patternInkByColor;  // the first of each packed colour
  mutable std::optional<Atlas> _patternAtlas;            // made when first asked for
};

}  // namespace Game
