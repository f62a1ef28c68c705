/*
 * Answers where the next snake should come out and which safe zone is near. Both searches compare
 * squared distances in which height weighs far more than width, so that places on the same floor
 * win. The pits are found once below the tower, while the safe zones sit in a list shared by all
 * callers. Results are empty when there is no tower, no player where one is needed, or nothing
 * that fits.
 */
#include "game/towers/snake_tower/snt_tower.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"

namespace Game {

REGISTER_TYPE(SNT_Tower, "Game.SNT_Tower", Parlex::MonoBase);

namespace {

RunStatic<std::vector<Ref<SNT_SafeZone>>> s_safeZones;

std::optional<Vec3> PlayersPlace() {
  Ref<Character> character = GameStatic::PlayersCharacter();
  if (!character) return {};
  return character->GetTransform().Position();
}

float HeightOf(const Ref<SNT_Snake_Pit>& pit) { return pit->GetTransform().Position().y; }

}  // namespace

std::vector<Ref<SNT_SafeZone>>& SNT_Tower::SafeZones() { return *s_safeZones; }

void SNT_Tower::OnDestroy() {
  MonoSingleton::OnDestroy();
  // The list is static and isn't freed with the tower, so its zones would still be in it for the
  // next one.
  SafeZones().clear();
}

const std::vector<Ref<SNT_Snake_Pit>>& SNT_Tower::Pits() {
  if (_snakePits.empty()) {
    _snakePits = Owner().GetAllInChildren<SNT_Snake_Pit>();
    // GetNearestSnakePitToPlayer takes the following entry as the next pit up, so this order
    // matters. An empty result isn't remembered: the next call searches again.
    std::ranges::stable_sort(_snakePits, {}, &HeightOf);
  }
  return _snakePits;
}

Ref<SNT_Snake_Pit> SNT_Tower::GetNearestSnakePitToPlayer() {
  constexpr float kSameCost = 1e-6f, kBelow = 0.01f;
  Ref<SNT_Tower> tower = Instance();
  std::optional<Vec3> player = PlayersPlace();
  if (!tower || !player) return {};
  const std::vector<Ref<SNT_Snake_Pit>>& pits = tower->Pits();
  size_t best = pits.size();
  float bestCost = kAnywhere, bestHeight = kAnywhere;
  for (size_t i = 0; i < pits.size(); ++i) {
    if (!pits[i]) continue;
    Vec3 way = pits[i]->GetTransform().Position() - *player;
    // The height is in the dot product too, so it counts 26 times. A pit 3 straight above costs
    // 234, and one 15 away on the same level costs 225 and wins.
    float cost = glm::dot(way, way) + VERTICAL_WEIGHT_DEFAULT * way.y * way.y;
    float height = std::abs(way.y);
    bool isSame = std::abs(cost - bestCost) <= kSameCost;
    // At practically equal cost the pit closer in height wins, and after that the earlier one.
    if (isSame ? height >= bestHeight : cost > bestCost) continue;
    best = i;
    bestCost = cost;
    bestHeight = height;
  }
  if (best == pits.size()) return {};
  // A pit below the player is swapped for the next higher one, if there is one. With pits at
  // heights 0 and 4 in the same spot and the player at 1, the lower is nearer but the upper is
  // returned.
  bool isBelow = HeightOf(pits[best]) < player->y - kBelow;
  return isBelow && best + 1 < pits.size() && pits[best + 1] ? pits[best + 1] : pits[best];
}

Ref<SNT_SafeZone> SNT_Tower::GetNearestSafeZone(const Vec3& position, float maxDistance,
                                                bool horizontalOnly, float verticalWeight) {
  if (!Instance()) return {};
  if (maxDistance < 0) maxDistance = kAnywhere;
  // A weight of zero means the default, so height can't be switched off this way. horizontalOnly
  // does that.
  if (verticalWeight <= 0) verticalWeight = VERTICAL_WEIGHT_DEFAULT;
  Ref<SNT_SafeZone> best;
  float bestCost = kAnywhere;
  for (const Ref<SNT_SafeZone>& zone : SafeZones()) {
    if (!zone) continue;
    Vec3 way = zone->GetTransform().Position() - position;
    // The limit is the full distance including height, even with horizontalOnly.
    if (glm::dot(way, way) > maxDistance * maxDistance) continue;
    float cost =
        way.x * way.x + way.z * way.z + (horizontalOnly ? 0 : verticalWeight * way.y * way.y);
    if (cost >= bestCost) continue;
    best = zone;
    bestCost = cost;
  }
  return best;
}

Ref<SNT_SafeZone> SNT_Tower::GetNearestSafeZoneToPlayer(float maxDistance, bool horizontalOnly,
                                                        float verticalWeight) {
  std::optional<Vec3> player = PlayersPlace();
  return player ? GetNearestSafeZone(*player, maxDistance, horizontalOnly, verticalWeight)
                : nullptr;
}

Ref<SNT_SafeZone> SNT_Tower::GetRandomSafeZone(const Ref<SNT_SafeZone>& exclude) {
  if (!Instance()) return {};
  // Compares by identity, so an empty exclude leaves all zones in the draw. If the excluded zone
  // is the only one, the result is empty.
  return PickRandom(SafeZones(), [&](const SNT_SafeZone& zone) { return &zone != exclude.Get(); });
}
Ref<SNT_SafeZone> SNT_Tower::GetRandomSafeZoneForPlayer(const Ref<SNT_SafeZone>& exclude) {
  // The player just has to exist. The position has no influence on the draw.
  return PlayersPlace() ? GetRandomSafeZone(exclude) : nullptr;
}

}  // namespace Game
