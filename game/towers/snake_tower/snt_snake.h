#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/state/state_machine.h"
#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/navigation/path_follower.h"
#include "game/towers/snake_tower/snt_floor.h"

namespace Game {

class SNT_Snake_Head;

enum class SNT_Snake_State {
  Patrol = 0,
  Chase = 1,
  ReturnToPatrol = 2,
  JumpScare = 3,
  ReturnToPit = 4,
  Stop = 5
};
ENUM_NAMES(SNT_Snake_State, Patrol, Chase, ReturnToPatrol, JumpScare, ReturnToPit, Stop)

// Patrols its floor, chases whoever it sees and kills whoever its head touches. Off its floor it
// hurries back. The body follows the head's track.
class SNT_Snake : public Parlex::OptCollisionSensor<ISNT_Snake_Collidable> {
 public:
  void Init(const Ref<SNT_Snake_Pit>& pit);  // comes out there

  // ---- What it sees
  void OnCharacterEnterVisible(const Ref<Character>& character);
  void OnCharacterExitVisible(const Ref<Character>& character);
  void OnExitSnakePitFloor();
  bool SeesPrey() const;                               // in any of its sight volumes
  Ref<Character> PickNearestVisibleCharacter() const;  // on its own floor

  // ---- For its states
  const Ref<SNT_Snake_Pit>& OwnedPit() const { return _ownedPit; }
  Ref<SNT_Tower_Floor> Floor() const { return _ownedPit ? _ownedPit->Floor() : nullptr; }
  void SwitchState(SNT_Snake_State state);  // not while it hurries back
  void EndReturnToPit() { _stateMachine.ChangeState(SNT_Snake_State::Patrol); }
  bool Chase(const Vec3& point);  // true once it is there
  void StandStill() { _AIPath->ClearDestination(); }
  void TurnHead(float degrees);  // to its right
  void BiteTargetIfNear();
  void SetMoveSpeed(float speed);
  const Ref<Neuron_Node>& PickedNode() const { return _pickedNode; }
  void SetPickedNode(const Ref<Neuron_Node>& node) { _pickedNode = node; }
  const Ref<Character>& ChaseTarget() const { return _chaseTarget; }
  void SetChaseTarget(const Ref<Character>& target);  // marks it, and unmarks the one before
  void GiveUp(const Ref<Character>& target);          // looks around for it, unless it is dead
  const Vec3& LastKnownTargetPosition() const { return _lastKnownTargetPosition; }
  void SetLastKnownTargetPosition(const Vec3& position) { _lastKnownTargetPosition = position; }

  // ---- Its body, from the head on
  Vec3 HeadPosition() const;
  const std::vector<Ref<Transform>>& Bodies() const { return _bodies; }
  Ref<Transform> AddBody();
  bool RemoveBody();
  void ClearBodies();
  const Ref<AudioSource>& AudioInsideJumpscare() const { return _asInsideJumpscare; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override { _stateMachine.Update(); }
  void OnLateUpdate() override;
  void OnDestroy() override;

 private:
  bool MayHunt(const Ref<Character>& character) const;
  void CreateHead();
  void FollowHead();
  Vec3 GetPointAtDistanceAlongHistory(float distance) const;
  void TrimHistory(float maxLength);

  Ref<PathFollower> _AIPath;
  Ref<Transform> _head, _body;  // parents of the head and of the segments
  Ref<AudioSource> _asInsideJumpscare;
  int _initialBodyCount = 9;
  float _segmentSpacing = 0.5f, _sampleMinDistance = 0.01f;
  Vec3 _bodyOffsetToHead{0, -0.5f, 0};
  std::vector<Ref<SceneObject>> _heads;  // templates; each snake has one of them

  Ref<Neuron_Node> _pickedNode;
  std::vector<Ref<Collider>> _colliders;  // of the head
  Ref<SNT_Snake_Pit> _ownedPit;
  Ref<SNT_Snake_Head> _activeHead;
  Ref<Character> _chaseTarget;
  Vec3 _lastKnownTargetPosition{0, 0, 0};
  std::vector<Ref<Transform>> _bodies;
  std::vector<Vec3> _posHistory;  // of the head, the oldest first
  Parlex::StateMachine<SNT_Snake_State> _stateMachine{*this};
};

// The part of the snake that bites. It also sees everybody around.
class SNT_Snake_Head : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void SetSnake(const Ref<SNT_Snake>& snake) { _snake = snake; }
  const Ref<SceneObject>& Body() const { return _body; }
  const ::Color& Color() const { return _color; }
  bool Sees(const Ref<Character>& character) const { return IsWithin(_triggerRange, character); }

  void Describe(Fields& fields) override;
  void OnStart() override;
  bool Strikes() const override { return true; }
  void OnCollisionEnterFunc(Ref<Character> character) override { Bite(character); }
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;
  void Bite(const Ref<Character>& character);  // only a living one outside of shelters

 private:
  Ref<SNT_Snake> _snake;
  Ref<SphereCollider> _triggerRange;
  Ref<Animator> _animator;
  Shared<Parlex::Audio::AudioConfig> _sfxBite;
  Ref<SceneObject> _body;  // template of one segment
  ::Color _color = ::Color::White;
};

}  // namespace Game
