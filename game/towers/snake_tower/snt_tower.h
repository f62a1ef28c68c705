#pragma once

#include <limits>

#include "base/core/components/mono_singleton.h"
#include "base/ui/extensions/extensions_list.h"
#include "game/towers/snake_tower/snt_floor.h"

namespace Game {

// Picks one of those that fit, each with the same chance.
template <class T, class Fits>
Ref<T> PickRandom(const std::vector<Ref<T>>& all, Fits fits) {
  std::vector<Ref<T>> fitting;
  for (const Ref<T>& one : all)
    if (one && fits(*one)) fitting.push_back(one);
  return fitting.empty() ? nullptr : ExtensionsList::GetRandom(fitting);
}

// Knows where snakes come out of the tower and where one is safe from them.
class SNT_Tower : public Parlex::MonoSingleton<SNT_Tower> {
 public:
  static constexpr float VERTICAL_WEIGHT_DEFAULT = 25;  // of a floor's height against its width
  static constexpr float kAnywhere = std::numeric_limits<float>::infinity();

  static std::vector<Ref<SNT_SafeZone>>& SafeZones();

  static Ref<SNT_Snake_Pit> GetNearestSnakePitToPlayer();  // on the player's floor or the next
  static Ref<SNT_SafeZone> GetNearestSafeZone(const Vec3& position, float maxDistance = kAnywhere,
                                              bool horizontalOnly = false,
                                              float verticalWeight = VERTICAL_WEIGHT_DEFAULT);
  static Ref<SNT_SafeZone> GetNearestSafeZoneToPlayer(
      float maxDistance = kAnywhere, bool horizontalOnly = false,
      float verticalWeight = VERTICAL_WEIGHT_DEFAULT);
  static Ref<SNT_SafeZone> GetRandomSafeZone(const Ref<SNT_SafeZone>& exclude = {});
  static Ref<SNT_SafeZone> GetRandomSafeZoneForPlayer(const Ref<SNT_SafeZone>& exclude = {});

  bool PersistAcrossScenes() const override { return false; }
  void OnDestroy() override;

 private:
  const std::vector<Ref<SNT_Snake_Pit>>& Pits();
  std::vector<Ref<SNT_Snake_Pit>> _snakePits;  // below it, the lowest first
};

}  // namespace Game
