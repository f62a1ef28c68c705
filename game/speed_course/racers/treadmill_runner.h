#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

class Character_Skin;
class ZTL_Treadmill;

// A figure that runs on a treadmill for ever and only looks like a racer. Now and then another one
// takes its place, while the player is there to see it.
class ZTL_Character_Treadmill : public MonoCached {
 public:
  // `index` says which one this is of all that come at the same time.
  void Init(const Vec3& position, const Quat& rotation, int index, int total);

  void Describe(Fields& fields) override { fields("_renderer", _renderer); }
  void OnUpdate() override;

 private:
  static constexpr float SKIN_INTERVAL_MIN = 90, SKIN_INTERVAL_MAX = 120;  // seconds
  static constexpr float INITIAL_SKIN_SPREAD = 1.5f;
  void LoadRandomSkin();

  Ref<Transform> _renderer;
  Ref<Character_Skin> _skin;
  double _nextSkinTime = 0;
  bool _hasInitialSkin = false;
};

// Puts such figures on the treadmills of a course. On each treadmill one slot stays free.
class ZTL_Character_Treadmill_Manager : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  struct Spawned {
    Ref<ZTL_Treadmill> treadmill;
    int slot;
  };
  static int Count(const ZTL_Treadmill& treadmill);
  bool SpawnOn(const Ref<ZTL_Treadmill>& treadmill, int total);

  Ref<SceneObject> _fakeCharPrefab;
  std::vector<Ref<ZTL_Treadmill>> _treadmills;
  std::vector<Spawned> _spawned;
};

}  // namespace Game
