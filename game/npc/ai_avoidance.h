#pragma once

#include <optional>

#include "engine/physics/physics.h"
#include "game/npc/ai_component.h"

namespace Game {

// Detects obstacles just ahead of an NPC. It looks once a frame, at the first call.
class AI_Avoidance : public AI_Component {
 public:
  bool IsObstacleAhead();  // a wall; slopes and ladders don't count
  bool IsObstacleKill();   // a low wall
  bool IsFallAhead();      // no ground, or ground that kills

  void Describe(Fields& fields) override;

 private:
  void Look();
  std::optional<RayHit> Cast(const Vec3& from, const Vec3& to);
  bool IsWall(const std::optional<RayHit>& hit);

  // In the character's own space.
  Vec3 _checkBlockStart{0, 0.1f, 0}, _checkBlockEnd{0, 1, 1};
  Vec3 _checkFallStart{0, 0.5f, 0.4f}, _checkFallEnd{0, -0.5f, 0.4f};

  int64_t _lastCacheFrame = -1;
  std::optional<RayHit> _cachedBlockHit, _cachedFallHit, _cachedBlockKillHit;
};

}  // namespace Game
