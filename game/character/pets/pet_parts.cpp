/*
 * Holds the working parts of a pet. MoveTo just notes a goal; the pet's OnTick then turns and
 * moves it a step at a time until Stop, which also ends the running animation. The parts find
 * their pet and animator on first use and keep them.
 */
#include "game/character/pets/pet_parts.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/type_registry.h"
#include "game/character/parts/hash_dictionary.h"
#include "game/character/pets/pet.h"

namespace Game {

REGISTER_TYPE(Pet_Animator, "Game.Pet_Animator", MonoCached);
REGISTER_TYPE(Pet_Movement, "Game.Pet_Movement", MonoCached);
REGISTER_TYPE(Pet_Renderer, "Game.Pet_Renderer", MonoCached);

Ref<Game::Pet> Pet_Component::Pet() {
  if (!_pet) _pet = GetInParents<Game::Pet>(true);
  return _pet;
}

// Looks below first, then above. A failed search isn't remembered, so a model loaded later is
// still found.
Ref<::Animator> Pet_Animator::Animator() {
  if (!_animator) _animator = GetInChildren<::Animator>(true);
  if (!_animator) _animator = GetInParents<::Animator>(true);
  return _animator;
}

void Pet_Animator::SetRunning(bool running) {
  // Pet_Movement asks for running in each tick, but just a change goes on to the animator.
  if (std::exchange(_isRunning, running) == running) return;
  if (Animator()) Animator()->SetBool(HashDictionary::IsRunning, running);
}

void Pet_Movement::Describe(Fields& fields) {
  fields("_moveSpeed", _moveSpeed);
  fields("_rotateSpeed", _rotateSpeed);
}

void Pet_Movement::OnCreate() {
  if (Pet()) Pet()->OnTick.Add(this, &Pet_Movement::OnTick);
}

void Pet_Movement::MoveTo(const Vec3& destination, float speed) {
  _destination = destination;
  _speed = speed > 0 ? speed : _moveSpeed;
  _isMoving = true;
}

void Pet_Movement::Stop() {
  _isMoving = false;
  _speed = _moveSpeed;
  if (Pet()->Animator()) Pet()->Animator()->SetRunning(false);
}

void Pet_Movement::OnTick(float seconds) {
  if (_isLockMovement || !_isMoving) return;
  if (Pet()->Animator()) Pet()->Animator()->SetRunning(true);
  Transform& place = Pet()->GetTransform();
  const Vec3 way = _destination - place.Position();
  // At the goal itself there is no direction to look in, so the rotation stays.
  if (Normalized(way) != Vec3(0))
    place.SetRotation(RotateTowards(place.Rotation(), LookRotation(way),
                                    _rotateSpeed * seconds * kRadiansToDegrees));
  // Walks where it faces after the turn. The step is capped by the way left, so a long frame can't
  // carry it past the goal.
  place.SetPosition(place.Position() +
                    place.Forward() * std::min(_speed * seconds, glm::length(way)));
  // Tests the way as it was before the step. At 3 metres a second and 60 frames, 0.12 metres left
  // take one more step of 0.05; the next tick finds 0.07 and puts the pet exactly on its goal.
  if (glm::length(way) > ArriveThreshold) return;
  place.SetPosition(_destination);
  Stop();
}

void Pet_Renderer::LoadSkin(const Ref<SceneObject>& model) {
  // Cleared before the new model is made, which would otherwise be destroyed with the old one.
  ExtensionsGameObject::DestroyChildren(Renderer()->Owner());
  if (!model) return;
  Transform& made = ExtensionsGameObject::Create(model, Renderer())->GetTransform();
  // A copy brings the placement of its source, so it is reset to the parent's own; the rotation
  // has w first and means no turn.
  made.SetLocalPosition({0, 0, 0});
  made.SetLocalRotation({1, 0, 0, 0});
  made.SetLocalScale({1, 1, 1});
}

}  // namespace Game
