#include "game/character/parts/character_animator.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/parts/hash_dictionary.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"

namespace Game {

REGISTER_TYPE(Character_Animator, "Game.Character_Animator", MonoCached);

void Character_Animator::OnCreate() {
  Ref<Character_Renderer> renderer = Character() ? Character()->Renderer() : nullptr;
  if (renderer) renderer->EventSkinLoaded.Add(this, &Character_Animator::OnSkinLoaded);
}

void Character_Animator::OnSkinLoaded(Ref<Character_Skin> skin) {
  _animator = skin ? skin->Animator() : nullptr;
  ApplySpeed();
}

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
  if (Animator()) _animator->SetFloat(HashDictionary::ClimbY, height * 0.5f);
}
void Character_Animator::SetLayerWeight(int layer, float weight) {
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

void Character_Animator::SetBaseSpeed(float speed) {
  _baseAnimatorSpeed = speed;
  ApplySpeed();
}

void Character_Animator::SetSpeedSource(const std::string& source, float factor) {
  if (source.empty()) return;
  _speedSources[source] = factor;
  ApplySpeed();
}

void Character_Animator::RemoveSpeedSource(const std::string& source) {
  if (_speedSources.erase(source) > 0) ApplySpeed();
}

void Character_Animator::ApplySpeed() {
  if (!_animator) return;
  float speed = _baseAnimatorSpeed;
  for (const auto& [source, factor] : _speedSources) speed *= factor;
  _animator->SetSpeed(std::max(speed, 0.001f));
}

}  // namespace Game
