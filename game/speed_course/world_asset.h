#pragma once

#include <functional>

#include "game/speed_course/course_assets.h"

namespace Game {

// One world of the speed course.
class ZTL_World_Asset : public Asset {
 public:
  template <class T>
  using List = std::vector<Shared<T>>;

  int WorldID() const { return _worldID; }
  int LevelRequired() const { return _levelRequired; }
  float CharacterSpeedAdditivePerLevel() const { return _characterSpeedAdditivePerLevel; }
  float MaxWorldSpeed() const { return _maxWorldSpeed; }  // as displayed; 0 or less: no cap
  const std::vector<int>& AdsSpeedMultiplierSteps() const { return _adsSpeedMultiplierSteps; }
  const Shared<ZTL_Step_Bonus_Asset>& DefaultBonus() const { return _defaultBonus; }
  const List<ZTL_Step_Bonus_Asset>& StepBonusAssets() const { return _stepBonusAssets; }
  const List<ZTL_Teleport_Asset>& Teleports() const { return _teleports; }
  const List<ZTL_Trail_Asset>& Trails() const { return _trails; }
  float EventIntervalMinSeconds() const { return _eventIntervalMinSeconds; }
  float EventIntervalMaxSeconds() const { return _eventIntervalMaxSeconds; }
  const List<ZTL_Event_Asset>& Events() const { return _events; }
  const std::string& SceneName() const { return _sceneName; }

  // Takes the player there. Everything that `onComplete` uses must survive the scene change.
  bool Switch(std::function<void()> onComplete = {}) const;
  // The last bonus that so many cups allow, or none.
  Shared<ZTL_Step_Bonus_Asset> GetBestStepBonus(double cups) const;

  void Describe(Fields& fields) override;

 private:
  int _worldID = 1;
  int _levelRequired = 1;
  float _characterSpeedAdditivePerLevel = 0.4f;
  float _maxWorldSpeed = 300;
  std::vector<int> _adsSpeedMultiplierSteps{4, 8, 16, 32, 64};
  Shared<ZTL_Step_Bonus_Asset> _defaultBonus;
  List<ZTL_Step_Bonus_Asset> _stepBonusAssets;  // by rising need of cups
  List<ZTL_Teleport_Asset> _teleports;
  List<ZTL_Trail_Asset> _trails;
  float _eventIntervalMinSeconds = 5, _eventIntervalMaxSeconds = 10;
  List<ZTL_Event_Asset> _events;
  std::string _sceneName;
};

}  // namespace Game
