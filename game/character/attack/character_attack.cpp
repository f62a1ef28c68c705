/*
 * Carries out a character's swings and, for the player, marks who would be hit. Attack checks
 * whether a swing is allowed and starts TaskAttack, which fixes place, direction and targets at
 * its start, plays the animation, starts the cooldown and after a wind-up either throws or shoots
 * the item or schedules a blow per target. OnHit checks the target again when its blow lands.
 * _isReady bars further swings until the cooldown ends, and the move lock has its own timer, with
 * death, revival and destruction as further ways out.
 */
#include "game/character/attack/character_attack.h"

#include "base/core/optimize/script_lookup.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "engine/physics/physics.h"
#include "game/character/attack/character_other_detector.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_static.h"
#include "game/character/parts/character_animator.h"
#include "game/character/parts/character_effect.h"
#include "game/character/parts/character_fx.h"
#include "game/character/parts/character_item.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/player/player_gui.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/fx/factory_pool.h"
#include "game/presentation/fx/fx_follow.h"

namespace Game {

REGISTER_TYPE(Character_Attack, "Game.Character_Attack", MonoCached);

namespace {

// Both blows count from the end of the wind-up: a normal one lands 0.35 seconds after the start of
// the swing, one from the carpet after 0.2.
constexpr float kWindUp = 0.1f, kBlow = 0.25f, kBlowOnCarpet = 0.1f;  // seconds
constexpr float kWaveFlight = 0.1875f;
constexpr float kBareHandsAnimation = 0.3f;
constexpr float kLift = 5;  // upwards, for characters that are knocked over

}  // namespace

void Character_Attack::Describe(Fields& fields) {
  fields("_power", _power);
  fields("_cooldown", _cooldown);
  fields("_overlapBufferSize", _overlapBufferSize);
  fields("_verticalTolerance", _verticalTolerance);
  fields("_attackableCheckInterval", _attackableCheckInterval);
}

void Character_Attack::OnCreate() {
  Ref<Game::Character> self = Character();
  if (!self) return;
  if (self->Renderer())
    self->Renderer()->EventSkinLoaded.Add(this, &Character_Attack::OnSkinLoaded);
  if (self->Item()) self->Item()->EventEquipped.Add(this, &Character_Attack::OnEquipped);
  self->EventDead().Add(this, &Character_Attack::UnlockMove);
  self->EventRevive().Add(this, &Character_Attack::UnlockMove);
  self->EventTick.Add(this, &Character_Attack::OnTick);
  RefreshWeaponInfo();
}

void Character_Attack::OnDestroy() {
  // The lock sits on the controller and the marks on other characters, which may outlive this
  // component, so both are taken back here.
  UnlockMove();
  MarkAttackable({});
}

void Character_Attack::OnTick() {
  if (_isMoveLockedByAttack && Character()->State() != Character_State::Alive) UnlockMove();
  if (IsPlayer()) UpdateAttackable();
}

// Without a weapon, the values of the last one remain.
void Character_Attack::RefreshWeaponInfo() {
  _weaponInfo = Character_Extensions::WeaponInfo(Character());
  if (!_weaponInfo) return;
  _power = _weaponInfo->Power;
  _cooldown = _weaponInfo->Cooldown;
  _range.SetValue(_weaponInfo->Range);
}

float Character_Attack::AtkRange() {
  const Ref<CharacterKC>& controller = Character()->Controller();
  float side = IsPlayer() ? Factory_Character::PlayerAttackRangeExtra()
                          : GameStatic::AIAttackRangeMultiplier().Value();
  // A weapon range of 2 on a character scaled to 1.5 reaches 3 before the last two factors.
  // Without a controller the scale counts as 1.
  return _range.Value() * (controller ? controller->GetScale() : 1) * _attackRangeMultiplier * side;
}

// ---- Targets in reach

Character_Attack::Swing Character_Attack::StartSwing() {
  const Transform& place = Character()->GetTransform();
  // Flattened, so that looking up or down doesn't shorten the front. Looking straight up leaves
  // nothing to normalise; hasFront is then false and the angle check falls away.
  Vec3 forward = ProjectOnPlane(place.Forward(), kUp);
  bool hasFront = SquaredLength(forward) > 0.0001f;
  return {place.Position(), hasFront ? Normalized(forward) : forward, hasFront};
}

// The front half of a square that reaches as far as the weapon; for the player the angle is wider.
bool Character_Attack::IsTargetInAttackArea(const Swing& swing, const Vec3& target) {
  const Vec3 way = ProjectOnPlane(target - swing.origin, kUp);
  const float range = AtkRange();
  // The square lies along the world's axes and doesn't turn with the character: with a range of 2,
  // a target at 1.9 on both x and z is in reach, though 2.7 away. One on the very same spot has no
  // direction and is left out.
  if (SquaredLength(way) <= 0.0001f || std::abs(way.x) > range || std::abs(way.z) > range)
    return false;
  if (swing.canCheckFrontDot) {
    float halfAngle = 90 + (IsPlayer() ? Factory_Character::PlayerAttackAngleExtra() : 0);
    // 90 degrees give a least value of 0; 30 extra give cos 120 = -0.5, which reaches a little
    // behind the shoulders. The clamp matters since the cosine rises again beyond 180 and would
    // narrow the angle.
    float least = std::cos(std::clamp(halfAngle, 0.0f, 180.0f) * kDegreesToRadians);
    if (glm::dot(swing.forward, Normalized(way)) < least) return false;
  }
  return IsPlayer() || std::abs(target.y - swing.origin.y) <= _verticalTolerance;
}

void Character_Attack::Gather(const Swing& swing, Characters& reached) {
  Ref<Game::Character> self = Character();
  const Ref<Character_OtherDetector>& detector = self->OtherDetector();
  if (!detector) return GatherByOverlap(swing, reached);
  reached.clear();
  for (const Ref<Game::Character>& other : detector->GetSnapshotArray())
    if (other && other != self && !other->IsDead() && std::ssize(reached) < _overlapBufferSize &&
        IsTargetInAttackArea(swing, other->GetTransform().Position()))
      reached.push_back(other);
}

void Character_Attack::GatherByOverlap(const Swing& swing, Characters& reached) {
  reached.clear();
  _overlapBuffer.resize(static_cast<size_t>(std::max(_overlapBufferSize, 0)));
  // The corners of the square are about 1.41 times the range away, so a ball of just that range
  // would miss them. The exact check follows for each collider.
  for (const Ref<Collider>& collider :
       Physics::OverlapSphere(swing.origin, AtkRange() * kBallRoundSquare, _overlapBuffer,
                              Factory_Config::LayerAttackable())) {
    Ref<Game::Character> other = Parlex::OptScriptLookup::TryFindFirst<Game::Character>(collider);
    // A character can have several colliders and must not be listed, and later hit, twice.
    if (other && other != Character() && !other->IsDead() &&
        std::ranges::find(reached, other) == reached.end() &&
        IsTargetInAttackArea(swing, collider->GetTransform().Position()))
      reached.push_back(other);
  }
}

// ---- One swing

bool Character_Attack::IsAttackAllowed() {
  Ref<Game::Character> self = Character();
  if (!self || !Item_Static::IsItemAvailable().Value()) return false;
  Shared<Item_Info> equipped = Character_Extensions::GetEquippedItem(self);
  if (!_isReady || !equipped || !self->IsReadyForAttack()) return false;
  const Ref<Character_OtherDetector>& detector = self->OtherDetector();
  // A character other than the player holds back while the player is near but not to be attacked,
  // unless the player is its focus.
  if (!IsPlayer() && detector && detector->IsContainsPlayer() && !detector->IsPlayerAttackable() &&
      !(self->CharacterFocus && self->CharacterFocus->IsPlayer()))
    return false;
  return equipped->IsAttackable();
}

void Character_Attack::Attack() {
  if (!IsAttackAllowed()) return;
  if (Character()->Animator()) Character()->Animator()->TurnOnUpperBody();
  TaskAttack();
}

Task<> Character_Attack::TaskAttack() {
  // Closed before the first wait, so that a second Attack in the same frame is refused.
  _isReady = false;
  if (_weaponInfo && _weaponInfo->IsMoveLockedWhenAttacking) LockMove(_weaponInfo->AttackDuration);
  const Swing swing = StartSwing();
  Characters reached;
  // Targets are chosen now and not when the blow lands: whoever steps in later is spared, and
  // whoever steps away can still be hit.
  Gather(swing, reached);

  const Shared<Item_Info> equipped = Character_Extensions::GetEquippedItem(Character());
  _isAnimatingAttack = true;
  if (Character()->Animator()) Character()->Animator()->PlayAttack();
  _animationWait.Stop();
  _animationWait =
      TweenHandle::Delay(this, _weaponInfo ? _weaponInfo->AttackDuration : kBareHandsAnimation,
                         [this] { _isAnimatingAttack = false; });
  if (equipped) equipped->PlayFxUsed(swing.origin);
  StartCooldown();

  co_await WaitSeconds(kWindUp);
  if (equipped)
    equipped->PlayFxUsed(Character(), swing.origin + Game::Character::kChest,
                         swing.canCheckFrontDot ? LookRotation(swing.forward) : Quat(1, 0, 0, 0));
  if (TryThrowOrShootEquippedItem(swing, reached)) co_return;

  const Ref<CharacterKC>& controller = Character()->Controller();
  const bool flies = controller && controller->CurrentState() == CharacterKC::State::FlyCarpet;
  for (const Ref<Game::Character>& target : reached)
    TweenHandle::Delay(this, flies ? kBlowOnCarpet : kBlow, [this, target] { OnHit(target); });
  if (flies && !reached.empty()) SpawnFlyCarpetWaves(std::move(reached));
}

void Character_Attack::StartCooldown() {
  if (IsPlayer() && GameStatic::Player() && GameStatic::Player()->GUI())
    GameStatic::Player()->GUI()->Cooldown(_cooldown);
  _cooldownWait.Stop();
  // Runs from the start of the swing: with a cooldown of 0.5 the next one may begin 0.15 seconds
  // after a normal blow has landed.
  _cooldownWait = TweenHandle::Delay(this, _cooldown, [this] { _isReady = true; });
}

// Only an effect: the hits are dealt elsewhere.
Task<> Character_Attack::SpawnFlyCarpetWaves(Characters targets) {
  co_await WaitSeconds(kBlowOnCarpet);
  const Vec3 start = Character()->GetTransform().Position() + Game::Character::kChest;
  for (const Ref<Game::Character>& target : targets) {
    if (!target || target->IsDead()) continue;
    auto wave = Parlex::PoolPrefabGlobal::Get<Fx_FollowTarget>(Factory_Pool::FxAttackWave());
    if (!wave) continue;
    wave->Init(start, GetTransform().Rotation());
    wave->Follow(&target->GetTransform(), {0, 0.5f, 0}, kWaveFlight);
  }
}

// ---- Standing still during a swing

void Character_Attack::LockMove(float seconds) {
  // A new lock replaces the timer of the old one, which would otherwise free the character too
  // early.
  _moveLockWait.Stop();
  SetMoveLockByAttack(true);
  _moveLockWait = TweenHandle::Delay(this, std::max(seconds, 0.0f), [this] { UnlockMove(); });
}

void Character_Attack::UnlockMove() {
  _moveLockWait.Stop();
  SetMoveLockByAttack(false);
}

void Character_Attack::SetMoveLockByAttack(bool locked) {
  // UnlockMove is called from several places, also when nothing is locked; the controller and the
  // skin hear of real changes only.
  if (std::exchange(_isMoveLockedByAttack, locked) == locked) return;
  Ref<Game::Character> self = Character();
  if (self && self->Controller()) self->Controller()->SetMoveInputLocked(locked);
  if (!Character_Extensions::IsSkinAvailable(self)) return;
  const Ref<Character_Skin>& skin = self->Renderer()->Skin();
  (locked ? skin->OnLockMove : skin->OnUnlockMove).Raise();
}

// ---- Hits

bool Character_Attack::CanBeHit(const Ref<Game::Character>& target) {
  return Character_Extensions::IsHitAllowed(target) && target->Owner().ActiveInHierarchy() &&
         !(target->Controller() && target->Controller()->IsTinyPerson());
}

void Character_Attack::OnHit(const Ref<Game::Character>& target) {
  if (!CanBeHit(target)) return;
  const Ref<Game::Character> self = Character();
  const Shared<Item_Info> item = Character_Extensions::GetEquippedItem(self);
  // Set before Kill and OnHit, so that what these set off can already read who struck and with
  // what.
  target->AttackerSkin = self->Renderer() ? self->Renderer()->SkinAsset() : nullptr;
  target->Attacker = self;
  target->AttackerWeapon = item;

  const Vec3 place = target->GetTransform().Position();
  // The effect stands half a unit from the chest towards the attacker: from x = 0 against a target
  // at x = 2 it appears at 1.5.
  if (Ref<Parlex::PoolPrefabItem> hit = Parlex::PoolPrefabGlobal::Get(Factory_Pool::FxHit()))
    hit->GetTransform().SetPosition(place + Game::Character::kChest -
                                    Normalized(place - GetTransform().Position()) * 0.5f);

  if (item) {
    item->PlayFxHit(place);
    auto weapon = Item_Info_Weapon::Of(item);
    // A shield takes the place of the death and is used up by it. If Kill returns false, the
    // target is struck as by an ordinary weapon.
    if (weapon && (weapon->IsOneShot || _isForceKillWhenHit)) {
      if (target->IsShielded()) return target->ClearShield();
      if (target->Kill(Killer_Type::Enemy)) return;
    }
  }
  if (!IsPlayer() && target->IsPlayer() && target->IsShielded()) return;
  if (item && item->AttackEffect() != Effect_Type::None) {
    if (target->Effect()) target->Effect()->AddEffect(item->AttackEffect());
    target->ClearShield();
  }

  target->OnHit();
  KnockOver(target, GetTransform().Forward() * (_power * _powerForceMultiplier));
  if (IsPlayer()) Haptics::Play(HapticKind::Medium);
  EventCharacterHit.Raise(target);
}

void Character_Attack::OnHitRope(const Ref<Game::Character>& target, Vec3 direction) {
  if (!Character_Extensions::IsHitAllowed(target)) return;
  if (SquaredLength(direction) < 0.0001f) direction = GetTransform().Forward();
  target->AttackerSkin = nullptr;
  target->AttackerWeapon = nullptr;
  target->OnHit();
  if (target->IsPlayer()) Haptics::Play(HapticKind::Medium);
  KnockOver(target, Normalized(direction) * _power);
}

void Character_Attack::KnockOver(const Ref<Game::Character>& target, const Vec3& force) {
  if (Character_Extensions::IsSkinAvailable(target))
    target->Renderer()->Skin()->ActiveRagdollWithForce(force + kUp * kLift,
                                                       target->GetTransform().Position());
}

// ---- Marks over characters that the player would hit

void Character_Attack::UpdateAttackable() {
  // This includes the cooldown, so the marks vanish after a swing and return when it is over.
  if (!IsAttackAllowed()) return MarkAttackable({});
  _attackableCheckTimer -= Clock::Delta();
  if (_attackableCheckTimer > 0) return;
  _attackableCheckTimer = _attackableCheckInterval;
  GatherByOverlap(StartSwing(), _attackable);
  std::erase_if(_attackable, [](const auto& other) { return !CanBeHit(other); });
  MarkAttackable(_attackable);
}

void Character_Attack::MarkAttackable(const Characters& reached) {
  auto mark = [](const Characters& some, const Characters& butNot, bool isMarked) {
    for (const Ref<Game::Character>& character : some)
      if (character && character->Fx() && std::ranges::find(butNot, character) == butNot.end())
        character->Fx()->SetAttackableActive(isMarked);
  };
  // Switches just the difference: with A and B marked and B and C reached, A goes off, C comes on
  // and B is left alone. The old list must stay until both passes are done.
  mark(_attackableMarked, reached, false);
  mark(reached, _attackableMarked, true);
  _attackableMarked = reached;
}

}  // namespace Game
