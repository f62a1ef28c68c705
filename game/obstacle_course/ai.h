#pragma once

#include "base/core/state/state_machine.h"
#include "engine/physics/physics.h"
#include "game/obstacle_course/character_kc.h"

namespace Obby {

class Character;

// Finds out what lies just ahead of a bot, at most once a frame.
class AIAvoidance : public Component {
 public:
  bool IsObstacleAhead();  // a wall; slopes don't count
  bool IsFallAhead();      // no ground, or ground that kills
  Ref<Collider> GetCharacterAhead();

  void Describe(Fields& fields) override;

 private:
  void Look();
  std::optional<RayHit> Cast(const Vec3& from, const Vec3& to, LayerMask mask) const;

  LayerMask _layerMaskObstacle, _layerMaskCharacter;
  // In the bot's own space.
  Vec3 _checkBlockStart{0, 0.1f, 0}, _checkBlockEnd{0, 0.1f, 1};
  Vec3 _checkFallStart{0, 0.5f, 0.4f}, _checkFallEnd{0, -0.5f, 0.4f};
  Vec3 _checkCharacterStart{0, 0.1f, 0}, _checkCharacterEnd{0, 0.1f, 1};

  int64_t _lastCacheFrame = -1;
  std::optional<RayHit> _cachedBlockHit, _cachedFallHit, _cachedCharacterHit;
};

// Steers a bot: it stands about, or runs to a goal, over gaps and walls and round the others.
class AI : public Parlex::MonoCached {
 public:
  enum class State { Stop = 0, Idle = 1, Chase = 2 };

  Event<> EventIdleComplete, EventChaseComplete;

  const Ref<Obby::Character>& Character() const { return _character; }
  bool IsChasing() const { return _stateMachine.CurrentState() == State::Chase; }

  void Stop() { _stateMachine.ChangeState(State::Stop); }
  void Idle();                                                             // for a while
  void IdleWaitForDistance(const Ref<Transform>& target, float distance);  // until target is near
  void Chase(const Ref<Transform>& target);  // also while the target moves
  void Chase(const Vec3& position);
  void Win();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  Vec3 PositionGoal() const;
  bool MoveTo(const Vec3& point);  // true once it is there
  void JumpIfNecessery();
  void UpdateIdle();
  void UpdateChase();
  void OnRevive() { Idle(); }

  Ref<Obby::Character> _character;
  Ref<AIAvoidance> _avoidance;
  float _turnSpeed = 120;            // radians a second
  Vec2 _idleDurationRange{0.5f, 1};  // seconds
  Ref<Transform> _targetTransform;   // none: the goal is a fixed place
  Vec3 _targetPosition{0, 0, 0};

  struct Wait {
    float time = 0, timeOut = 0;  // seconds
    Ref<Transform> target;
    float targetDistance = 0;
  };
  Wait _idle;
  std::optional<Vec3> _evadePosition;  // while it goes round somebody

  CharacterKCInputAI _inputAI;
  Parlex::StateMachine<State> _stateMachine{*this};
};
ENUM_NAMES_IN_CLASS(AI::State, Stop, Idle, Chase)

}  // namespace Obby
