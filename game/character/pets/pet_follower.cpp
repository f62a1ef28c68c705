#include "game/character/pets/pet_follower.h"

#include "engine/core/type_registry.h"
#include "engine/physics/physics.h"
#include "game/character/character.h"
#include "game/character/pets/pet.h"
#include "game/character/player/game_static.h"
#include "game/presentation/config/factory_config.h"

namespace Game {

REGISTER_TYPE(Pet_Follower, "Game.Pet_Follower", MonoCached);

constexpr float kCatchUp = 1.2f;  // times the player's speed
constexpr float kHop = 1;         // metres without ground that it crosses

void Pet_Follower::Describe(Fields& fields) {
  fields("_place", _place);
  fields("_rest", _rest);
  fields("_lost", _lost);
  fields("_left", _left);
}

void Pet_Follower::OnCreate() {
  if (Pet()) Pet()->OnTick.Add(this, &Pet_Follower::OnTick);
}

static bool IsGround(const Vec3& place) {
  return Physics::Raycast(place + 0.5f * kUp, -kUp, 1.2f, Factory_Config::LayerDefault())
      .has_value();
}

// It neither leaps nor falls after the player, but waits where the ground ends.
void Pet_Follower::OnTick(float seconds) {
  Ref<Character> leader = GameStatic::PlayersCharacter();
  if (!leader || !Pet()->Movement()) return;
  Transform& own = Pet()->GetTransform();
  const Vec3 place = own.Position();
  const bool isAwaited = !leader->IsDead() && leader->Controller()->IsStableOnGround();
  Vec3 goal = leader->GetTransform().PointToWorld(_place);
  if (!isAwaited) goal.y = place.y;
  const float distance = glm::distance(goal, place);
  const float speed = kCatchUp * leader->Controller()->StableMoveSpeedMax();
  const Vec3 next = place + ClampLength(goal - place, speed * seconds);
  const bool hasWay = IsGround(next) || IsGround(next + ClampLength(goal - next, kHop));
  if (isAwaited && (distance > _lost || (!hasWay && (distance > _left || !IsGround(place))))) {
    own.SetPosition(IsGround(goal) ? goal : leader->GetTransform().Position());
    Pet()->Movement()->Stop();  // or it would turn towards its old goal, which may be far below
  } else if (!hasWay) {
    Pet()->Movement()->Stop();
  } else if (distance > _rest || Pet()->Movement()->IsMoving()) {
    Pet()->Movement()->MoveTo(goal, speed);
  }
}

}  // namespace Game
