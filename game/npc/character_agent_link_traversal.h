#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/core/curve.h"

class CrowdAgent;

namespace Game {

class Character;

// Carries an NPC across the links of its path, in a leap if they are long.
class Character_AgentLinkTraversal : public Parlex::MonoCachedFast {
 public:
  static constexpr float WALK_THROUGH_DISTANCE = 5;  // metres

  // A point on an arc from start to end that rises by `height` in its middle.
  static Vec3 ParabolicLerp(const Vec3& start, const Vec3& end, float share, float height);

  void Describe(Fields& fields) override { fields("_jumpEase", _jumpEase); }
  void OnStart() override;
  void OnUpdate() override;

 private:
  Ref<CrowdAgent> AgentNavmesh() { return GetCached<CrowdAgent>(); }
  Ref<Game::Character> Character() { return GetCached<Game::Character>(); }
  void Begin();
  void Advance();
  void EndLeap();
  void Place(const Vec3& position);
  void ShowJump(bool on);

  Curve _jumpEase = Curve::EaseInOut(0, 0, 1, 1);
  bool _supportsLinkTraversal = false;
  bool _jumping = false;
  Quat _jumpRotation{1, 0, 0, 0};
  float _timer = 0, _duration = 0;
  Vec3 _start{0, 0, 0}, _end{0, 0, 0};
  float _jumpHeight = 0;
};

}  // namespace Game
