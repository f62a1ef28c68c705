#include "game/character/pets/pet_follower.h"

#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/pets/pet.h"
#include "game/character/player/game_static.h"

namespace Game {

REGISTER_TYPE(Pet_Follower, "Game.Pet_Follower", MonoCached);

constexpr float kCatchUp = 1.2f;  // times the player's speed

void Pet_Follower::Describe(Fields& fields) {
  fields("_place", _place);
  fields("_rest", _rest);
  fields("_lost", _lost);
}

void Pet_Follower::OnCreate() {
  if (Pet()) Pet()->OnTick.Add(this, &Pet_Follower::OnTick);
}

void Pet_Follower::OnTick(float) {
  Ref<Character> leader = GameStatic::PlayersCharacter();
  if (!leader || !Pet()->Movement()) return;
  Transform& own = Pet()->GetTransform();
  Vec3 goal = leader->GetTransform().PointToWorld(_place);
  if (!leader->IsGrounded()) goal.y = own.Position().y;  // it doesn't leap after the player
  const float distance = glm::distance(goal, own.Position());
  if (distance > _lost)
    own.SetPosition(goal);
  else if (distance > _rest || Pet()->Movement()->IsMoving())
    Pet()->Movement()->MoveTo(goal, kCatchUp * leader->Controller()->StableMoveSpeedMax());
}

}  // namespace Game
