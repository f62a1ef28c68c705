/*
 * Feeds the animator of the current figure with what the character does. Movement values go
 * straight to the animator and are copied over when a new skin is loaded. The state of the hands
 * is kept in fields instead and written again at each tick, so it outlasts a change of figure by
 * itself. The playing speed is a product of a base and named factors, applied whenever one of them
 * changes.
 */
#include "game/character/parts/character_animator.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character_extensions.h"
#include "game/character/item/item_activator.h"
#include "game/character/parts/character_item.h"
#include "game/character/parts/hash_dictionary.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Character_Animator, "Game.Character_Animator", MonoCached);

constexpr float kTrailDuration = 0.3f;  // of a weapon in an attack

void Character_Animator::OnCreate() {
  Ref<Character_Renderer> renderer = Character() ? Character()->Renderer() : nullptr;
  if (renderer) renderer->EventSkinLoaded.Add(this, &Character_Animator::OnSkinLoaded);
  if (Character()) Character()->EventTick.Add(this, &Character_Animator::WriteHands);
}

// A new figure goes on with what the old one did.
void Character_Animator::OnSkinLoaded(Ref<Character_Skin> skin) {
  using Names = HashDictionary;
  // Without a skin the animator becomes null, and Animator() searches the children at its next
  // call.
  const Ref<::Animator> old = std::exchange(_animator, skin ? skin->Animator() : nullptr);
  if (old && _animator) {
    for (int id :
         {Names::IsJumping, Names::IsJumpingDouble, Names::IsClimbing, Names::IsHeroLanding})
      _animator->SetBool(id, old->GetBool(id));
    for (int id : {Names::VelocityZ, Names::SpeedMultiplier, Names::ClimbY})
      _animator->SetFloat(id, old->GetFloat(id));
  }
  // The new animator knows nothing of the speed set so far.
  ApplySpeed();
}

// Finds the animator on first use, so the setters also work before a skin has been reported. They
// test this call first and may then use _animator directly.
Ref<::Animator> Character_Animator::Animator() {
  if (!_animator) _animator = GetInChildren<::Animator>(true);
  return _animator;
}

void Character_Animator::SetJumping(bool on) {
  if (Animator()) _animator->SetBool(HashDictionary::IsJumping, on);
}
void Character_Animator::SetJumpingDouble(bool on) {
  if (Animator()) _animator->SetBool(HashDictionary::IsJumpingDouble, on);
}
void Character_Animator::SetClimbing(bool on) {
  if (Animator()) _animator->SetBool(HashDictionary::IsClimbing, on);
}
void Character_Animator::SetHeroLanding(bool on) {
  if (Animator()) _animator->SetBool(HashDictionary::IsHeroLanding, on);
}
void Character_Animator::SetClimbY(float height) {
  // The parameter advances by half the height: 3 becomes 1.5.
  if (Animator()) _animator->SetFloat(HashDictionary::ClimbY, height * 0.5f);
}
void Character_Animator::SetLayerWeight(int layer, float weight) {
  // Figures may have fewer layers than the caller expects, so an index outside the range is
  // ignored.
  if (Animator() && layer >= 0 && layer < _animator->LayerCount())
    _animator->SetLayerWeight(layer, weight);
}
void Character_Animator::SetVelocityZ(float velocity) {
  if (Animator()) _animator->SetFloat(HashDictionary::VelocityZ, velocity);
}
float Character_Animator::VelocityZ() {
  return Animator() ? _animator->GetFloat(HashDictionary::VelocityZ) : 0;
}
void Character_Animator::SetSpeedMultiplier(float multiplier) {
  if (Animator()) _animator->SetFloat(HashDictionary::SpeedMultiplier, multiplier);
}

// ---- Hands

void Character_Animator::WriteHands() {
  // Runs at each tick of the character, so what the setters for the hands store shows at the next
  // tick and not at once.
  if (!Animator()) return;
  _animator->SetFloat(HashDictionary::MotionType, static_cast<float>(_motionType));
  _animator->SetBool(HashDictionary::HasWeapon, _hasWeapon);
  _animator->SetFloat(HashDictionary::AttackType, static_cast<float>(_attackType));
  _animator->SetBool(HashDictionary::IsHolding, _isHolding);
}

// Stealing needs empty hands, so the weapon goes first. Switching it off only ends the holding;
// the weapon returns when SetHasWeapon or OnRevive sets it.
void Character_Animator::SetStealing(bool on) {
  if (on) SetHasWeapon(false);
  SetHolding(on);
}

int Character_Animator::NextAttackMotion() {
  // -1 means that there was no attack yet, so chance picks the first motion. After that 1 - last
  // swaps 0 and 1.
  _lastAttackMotion = _lastAttackMotion < 0 ? Random::Global().Range(0, 2) : 1 - _lastAttackMotion;
  return _lastAttackMotion;
}

void Character_Animator::PlayAttack() {
  if (!Animator()) return;
  // The motion is set before the trigger, so that the attack starts with the new one.
  _animator->SetFloat(HashDictionary::AttackMotion, static_cast<float>(NextAttackMotion()));
  _animator->SetTrigger(HashDictionary::TriggerAttack);
  Ref<Item_Activator> items = Character_Extensions::ItemActivator(Character());
  if (!items) return;
  items->BeginTrail();
  // The end of the last trail must not cut off the new one. For attacks at 0 s and 0.2 s, the
  // first delay would end the second trail after 0.1 s instead of 0.3 s.
  _trail.Stop();
  _trail = TweenHandle::Delay(this, kTrailDuration, [items] {
    // The item activator may be gone when the delay is over, so it is tested again.
    if (items) items->EndTrail();
  });
}

void Character_Animator::PlayBlock() {
  // Layer 1 is the upper body, which TurnOnUpperBody gives its full weight.
  if (Animator()) _animator->Play("SlashEnd", 1);
}
// 0 can mean the first motion or that there is no animator.
int Character_Animator::AttackMotion() {
  return Animator() ? ToInt(static_cast<double>(_animator->GetFloat(HashDictionary::AttackMotion)))
                    : 0;
}
bool Character_Animator::IsStandFreeze() {
  return Animator() && _animator->CurrentState(1) == HashDictionary::HasWeaponStr;
}

void Character_Animator::OnRevive() {
  // Needs a character, but not its item part: without one, nothing counts as held. The attack type
  // then stays as it was.
  Shared<Item_Info> held = Character()->Item() ? Character()->Item()->Held() : nullptr;
  SetHasWeapon(held && held->IsAttackable());  // a cape alone is none
  if (!held) return;
  Shared<Item_Info_Weapon> weapon = Item_Info_Weapon::Of(held);
  int bare = IsPlayer() ? HashDictionary::PlayerAnimatorLayer : HashDictionary::NpcAnimatorLayer;
  // A held thing that isn't a weapon gets the type for bare hands, which differs between the
  // player and others.
  SetAttackType(weapon ? weapon->AttackType : bare);
}

void Character_Animator::SetAnimator(const Shared<AnimationController>& controller) {
  if (Animator()) _animator->SetController(controller);
}

// ---- What its animator holds

bool Character_Animator::HasParameter(int id, AnimationParameterKind kind) {
  // An animator that is inactive or disabled counts as having no parameters, so the TryGet methods
  // then report false.
  return Animator() && _animator->IsActiveAndEnabled() && _animator->HasParameter(id, kind);
}
bool Character_Animator::TryGetBoolParameter(int id, bool& value) {
  const bool isThere = HasParameter(id, AnimationParameterKind::Bool);
  // The value is written in any case, and a parameter that isn't there is never read.
  value = isThere && _animator->GetBool(id);
  return isThere;
}
bool Character_Animator::TryGetFloatParameter(int id, float& value) {
  const bool isThere = HasParameter(id, AnimationParameterKind::Float);
  value = isThere ? _animator->GetFloat(id) : 0;
  return isThere;
}

// ---- How fast it plays

void Character_Animator::SetBaseSpeed(float speed) {
  _baseAnimatorSpeed = speed;
  ApplySpeed();
}

void Character_Animator::SetSpeedSource(const std::string& source, float factor) {
  if (source.empty()) return;
  // Each source has one factor, so setting it again replaces the old one instead of multiplying
  // twice.
  _speedSources[source] = factor;
  ApplySpeed();
}

void Character_Animator::RemoveSpeedSource(const std::string& source) {
  if (_speedSources.erase(source) > 0) ApplySpeed();
}

void Character_Animator::ApplySpeed() {
  // Uses the field and doesn't search. A speed set before there is an animator is kept and applied
  // by OnSkinLoaded.
  if (!_animator) return;
  float speed = _baseAnimatorSpeed;
  // Base 1 with factors 0.5 and 1.5 gives 0.75.
  for (const auto& [source, factor] : _speedSources) speed *= factor;
  // A factor of 0 would give speed 0, so the animation creeps on at 0.001 instead.
  _animator->SetSpeed(std::max(speed, 0.001f));
}

}  // namespace Game
