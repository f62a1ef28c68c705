/*
 * Keeps a list of the characters in contact with the belt and pushes those on it in each fixed
 * step. Contacts and triggers feed the same list, and PushFor picks the direction and strength
 * from the way a character walks. Generate is separate from this and only lays out the visible
 * belt.
 */
#include "game/obstacles/platform/platform_conveyor.h"

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/presentation/config/factory_config.h"

namespace Game {

REGISTER_TYPE(PlatformConveyor, "Game.PlatformConveyor", MonoCached)
    .Callable("Generate", &PlatformConveyor::Generate);

void PlatformConveyor::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_conveyor", _conveyor);
  fields("_size", _size);
  fields("_reverseDirection", _reverseDirection);
  fields("_velocity", _velocity);
  fields("_addMoveDirectionBoost", _addMoveDirectionBoost);
  fields("_moveDirectionBoostVelocity", _moveDirectionBoostVelocity);
}

void PlatformConveyor::Generate() {
  if (!_conveyor) return;
  _size = std::max(_size, 1);
  if (!_conveyorBaseScale) _conveyorBaseScale = _conveyor->LocalScale();
  auto length = static_cast<float>(_size);
  _conveyor->SetLocalScale({_conveyorBaseScale->x, _conveyorBaseScale->y, length});
  Vec3 place = _conveyor->LocalPosition();
  // A size of 5 gives a z scale of 5 and a centre at 2.5, so a mesh of unit length with its origin
  // in the middle starts at 0.
  _conveyor->SetLocalPosition({place.x, place.y, length / 2});
}

void PlatformConveyor::OnTriggerEnterFunc(Ref<Character> character) {
  // A second entry would push the character twice in each step.
  if (std::ranges::find(_characters, character) == _characters.end())
    _characters.push_back(character);
}

void PlatformConveyor::Remove(const Ref<Character>& character) {
  auto found = std::ranges::find(_characters, character);
  if (found != _characters.end()) _characters.erase(found);
}

void PlatformConveyor::OnFixedUpdate() {
  // References to characters that are gone must leave the list before the loop below uses them.
  std::erase_if(_characters, [](const Ref<Character>& character) { return !character; });
  // Nobody is pushed in the air or under a permanent shield. The push is scaled by the step: at
  // 0.02 seconds, 700 adds 14.
  for (const Ref<Character>& character : _characters)
    if (character->Controller() && character->Controller()->IsStableOnGround() &&
        !character->IsPermanentShieldEnabled())
      character->Controller()->AddVelocity(PushFor(*character) * Clock::Delta());
}

Vec3 PlatformConveyor::PushFor(Character& character) const {
  Vec3 belt = GetTransform().Forward() * (_reverseDirection ? -1.0f : 1.0f);
  const Vec3& wish = character.Controller()->MoveInput();
  Vec3 heading = Normalized(wish);
  // The limit is on the squared length, so input shorter than 0.1 counts as standing still.
  bool isWalking = SquaredLength(wish) > 0.01f;
  // The boost replaces the belt's push, even for a character that walks against it.
  if (_addMoveDirectionBoost && isWalking) return heading * _moveDirectionBoostVelocity;
  // The small margin below 0 lets a character that walks straight across, or just slightly against
  // the belt, still get the normal push.
  if (!isWalking || glm::dot(belt, heading) >= -0.1f) return belt * _velocity;
  // A character that walks against the belt is slowed by a share of its own speed.
  Vec3 own = character.Motor()->BaseVelocity();
  return belt * std::hypot(own.x, own.z) *
         Factory_Config::PlatformConveyorMovingAgainstMultiplier();
}

}  // namespace Game
