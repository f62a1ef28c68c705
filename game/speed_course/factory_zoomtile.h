#pragma once

#include <unordered_map>

#include "base/core/audio/audio_manager.h"
#include "base/core/components/config_asset.h"
#include "base/core/pool/pool_prefab.h"
#include "game/speed_course/world_asset.h"

namespace Game {

class Text_Spread;

// The rules of the speed course: what a level costs, what a rebirth brings, and its worlds.
class Factory_Zoomtile : public Parlex::SerializedConfigAssetSingleton<Factory_Zoomtile> {
 public:
  template <class T>
  using List = std::vector<Shared<T>>;

  // ---- Worlds. An unknown number gives the first one.
  static const List<ZTL_World_Asset>& Worlds() { return Loaded()._worlds; }
  static Shared<ZTL_World_Asset> GetWorld(int worldID);
  static bool IsWorldUnlocked(int worldID);
  static void TryUnlockWorldsByLevel();
  static int GetHighestUnlockedWorldID();
  static float GetCharacterSpeedAdditivePerLevel(int worldID);
  static float GetNpcLevelScaleForWorld(int worldID);
  static const List<ZTL_Teleport_Asset>* GetTeleports(int worldID);
  static double GetHighestUnlockedWorldDeepestStageTrophy();  // what the course's events pay

  // ---- Speed. The displayed speed is another unit than the motor's.
  static float GetMaxDisplaySpeed(int worldID);  // 0: no cap
  static float DisplaySpeedToReal(float displaySpeed) { return (displaySpeed + 14.5f) / 5; }
  static float SpeedEarnInMovingEverySeconds() { return Loaded()._speedEarnInMovingEverySeconds; }
  static float SpeedEarnInTreadmillEverySeconds() {
    return Loaded()._speedEarnInTreadmillEverySeconds;
  }
  static const std::vector<int>& GetAdsSpeedMultiplierSteps(int worldID);
  static int GetAdsSpeedMultiplierAtStep(int worldID, int step);
  static bool IsMaxAdsSpeedStep(int worldID, int step);

  // ---- Levels
  static int LevelBasePoint();           // at least 1
  static double LevelPointMultiplier();  // above 1
  static double GetPointToNextLevel(int level);
  // Raises a level as often as the points allow. Returns the new level and the points left.
  static std::pair<int, double> RaiseLevel(int level, double points);
  static int GetRebirthMultiplierAtLevel(int rebirths);
  static const std::vector<int>& LevelNeededToBeAllowedRebirth() {
    return Loaded()._levelNeededToBeAllowedRebirth;
  }
  static Ref<SceneObject> FxLevelUp() { return Loaded()._fxLevelUp; }
  static Shared<Parlex::Audio::AudioConfig> SfxLevelUp() { return Loaded()._sfxLevelUp; }

  // ---- Trails
  static const List<ZTL_Trail_Asset>& AllTrails() { return Loaded()._allTrails; }
  static List<ZTL_Trail_Asset> GetUnlockedTrails();
  static Shared<ZTL_Trail_Asset> GetTrail(const std::string& name);
  static Shared<ZTL_Trail_Asset> GetEquippedTrail();

  // ---- What it shows
  static const Color& LockedColor() { return Loaded()._lockedColor; }
  static const Color& EquippedColor() { return Loaded()._equippedColor; }
  static const Color& AvailableColor() { return Loaded()._availableColor; }
  static void ShowTeleportPopup();
  static void ShowWorldPopup();
  static Ref<Text_Spread> CreateSpeedText();

  static void Bootstrap();  // from now on levels open worlds

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Zoomtile>;

  // From this level on the cost grows by this factor a level.
  struct LevelPointCurve {
    int startLevel = 1;
    float multiplier = 1;
    void Describe(Fields& fields);
  };

  int _levelBasePoint = 100;
  float _levelPointMultiplier = 1.15f;
  std::vector<LevelPointCurve> _levelPointCurves{{121, 1.09f}, {421, 1.03f}};
  std::vector<int> _levelNeededToBeAllowedRebirth{15};
  float _speedEarnInMovingEverySeconds = 0.25f, _speedEarnInTreadmillEverySeconds = 0.25f;
  Shared<Parlex::PoolPrefabConfig> _speedText;
  List<ZTL_World_Asset> _worlds;
  Ref<SceneObject> _teleportPopup, _worldPopup, _fxLevelUp;
  Shared<Parlex::Audio::AudioConfig> _sfxLevelUp;
  std::vector<int> _rebirthMultiplierSteps{2, 3, 4};
  Color _lockedColor = Color::White, _equippedColor = Color::White, _availableColor = Color::White;

  std::unordered_map<int, Shared<ZTL_World_Asset>> _worldDict;
  std::unordered_map<std::string, Shared<ZTL_Trail_Asset>> _trailDict;
  List<ZTL_Trail_Asset> _allTrails;
};

}  // namespace Game
