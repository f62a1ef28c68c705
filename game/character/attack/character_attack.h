#pragma once

#include "base/core/data/data_value.h"
#include "engine/core/task.h"
#include "engine/tween/tween_handle.h"
#include "game/character/character_component.h"
#include "game/character/item/item_info.h"

class Collider;

namespace Game {

class Character_Skin;
class Item;

// Swings, throws or shoots what a character holds, and hits others with it. A swing goes like this:
//   at once   those in front are chosen, and the cooldown begins
//   0.1 s     its effects; what is thrown or shot leaves the hand
//   0.35 s    those chosen are hit, wherever they are by then (0.2 s from a flying carpet)
class Character_Attack : public Character_Component {
 public:
  // An attack reaches a square. A ball that finds everybody in it must be wider by this factor.
  static constexpr float kBallRoundSquare = 1.42f;

  Event<Ref<Game::Character>> EventCharacterHit;

  void Attack();  // does nothing when it is not allowed
  bool IsAttackAllowed();
  void OnHit(const Ref<Game::Character>& target);
  // A hit by an obstacle, which has no weapon and no attacker.
  void OnHitRope(const Ref<Game::Character>& target, Vec3 direction);

  Parlex::DataValue<float>& Range() { return _range; }  // the weapon's own
  float AtkRange();                                     // with all multipliers
  float AttackRangeMultiplier() const { return _attackRangeMultiplier; }
  void SetAttackRangeMultiplier(float multiplier) { _attackRangeMultiplier = multiplier; }
  void SetPowerForceMultiplier(float multiplier) { _powerForceMultiplier = multiplier; }
  bool IsAnimatingAttack() const { return _isAnimatingAttack; }
  bool IsForceKillWhenHit() const { return _isForceKillWhenHit; }  // every weapon kills at once
  void SetForceKillWhenHit(bool on) { _isForceKillWhenHit = on; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  using Characters = std::vector<Ref<Game::Character>>;
  struct Swing {
    Vec3 origin, forward;   // forward lies flat
    bool canCheckFrontDot;  // false while it looks straight up or down
  };

  void RefreshWeaponInfo();
  void OnSkinLoaded(Ref<Character_Skin>) { RefreshWeaponInfo(); }
  void OnEquipped(Shared<Item_Info>) { RefreshWeaponInfo(); }
  void OnTick();

  Swing StartSwing();
  bool IsTargetInAttackArea(const Swing& swing, const Vec3& target);
  void Gather(const Swing& swing, Characters& reached);
  void GatherByOverlap(const Swing& swing, Characters& reached);
  Task<> TaskAttack();
  void StartCooldown();
  Task<> SpawnFlyCarpetWaves(Characters targets);
  static bool CanBeHit(const Ref<Game::Character>& target);
  void KnockOver(const Ref<Game::Character>& target, const Vec3& force);

  void LockMove(float seconds);
  void UnlockMove();
  void SetMoveLockByAttack(bool locked);

  void UpdateAttackable();
  void MarkAttackable(const Characters& reached);

  // ---- Throwing and shooting; true when they replace the blow
  bool TryThrowOrShootEquippedItem(const Swing& swing, const Characters& reached);
  static Ref<Game::Character> SelectThrowTarget(const Swing& swing, const Characters& reached);
  Task<> ThrowParabola(Ref<Item> held, Ref<Game::Character> target);
  Task<> ThrowEquippedLinear(Ref<Item> held, Ref<Game::Character> target);
  Wait UntilInHandAgain() const;
  void ShowAgain(const Ref<Item>& held);

  float _power = 10, _cooldown = 0;  // until the first weapon sets them
  int _overlapBufferSize = 32;       // most characters that one swing can hit
  float _verticalTolerance = 2;      // metres up or down that an NPC reaches
  float _attackableCheckInterval = 0.15f;

  Shared<Item_Info_Weapon> _weaponInfo;
  Parlex::DataValue<float> _range{2};
  float _attackRangeMultiplier = 1, _powerForceMultiplier = 1;
  bool _isForceKillWhenHit = false;
  bool _isReady = true, _isAnimatingAttack = false, _isMoveLockedByAttack = false;
  TweenHandle _cooldownWait, _animationWait, _moveLockWait;

  std::vector<Ref<Collider>> _overlapBuffer;
  Characters _attackable, _attackableMarked;  // those that the player's swing would reach now
  float _attackableCheckTimer = 0;
};

}  // namespace Game
