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
constexpr float kPaws = 0.3f;     // metres that it looks ahead

void Pet_Follower::Describe(Fields& fields) {
  fields("_place", _place);
  fields("_rest", _rest);
  fields("_lost", _lost);
}

void Pet_Follower::OnCreate() {
  if (Pet()) Pet()->OnTick.Add(this, &Pet_Follower::OnTick);
}

bool Pet_Follower::IsGroundOnTheWayTo(const Vec3& goal) const {
  const Vec3 place = GetTransform().Position();
  const Vec3 next = place + ClampLength(goal - place, kPaws);
  return Physics::Raycast(next + kUp * kPaws, -kUp, 3 * kPaws, Factory_Config::LayerDefault())
      .has_value();
}

void Pet_Follower::OnTick(float) {
  Ref<Character> leader = GameStatic::PlayersCharacter();
  if (!leader || !Pet()->Movement()) return;
  Transform& own = Pet()->GetTransform();
  Vec3 goal = leader->GetTransform().PointToWorld(_place);
  const bool stands = leader->Controller()->IsStableOnGround();
  if (!stands) {  // it neither leaps nor falls after the player
    goal.y = own.Position().y;
    if (!IsGroundOnTheWayTo(goal)) return Pet()->Movement()->Stop();
  }
  const float distance = glm::distance(goal, own.Position());
  if (distance > _lost && stands)
    own.SetPosition(goal);
  else if (distance > _rest || Pet()->Movement()->IsMoving())
    Pet()->Movement()->MoveTo(goal, kCatchUp * leader->Controller()->StableMoveSpeedMax());
}

}  // namespace Game
