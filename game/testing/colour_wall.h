#pragma once

#include "game/testing/road.h"
#include "game/towers/camo_tower/character_morph.h"

namespace Game {

// Turns to the camouflage tower's wall of this number until its colour is offered, and takes it.
// Returns false if the player doesn't have the colour afterwards.
inline bool TakeColour(Road& game, int number) {
  const Ref<SceneObject> wall = game.Find("Walls/Wall " + std::to_string(number));
  const Ref<SceneObject> button = game.Find("Morph button/Shown/Button");
  const bool isOffered = game.Until(
      [&] {
        if (button->ActiveInHierarchy()) return true;
        const Vec3 way = wall->GetTransform().Position() - Road::RunnersPlace();
        Road::Steer(glm::normalize(Vec3(way.x, 0, way.z)), false);
        return false;
      },
      3);
  Road::Steer({}, false);
  if (isOffered) game.Tap(button, 0.2);
  return Road::Runner()->Get<Character_Morph>()->Color() ==
         wall->GetInChildren<MorphTriggerZone>()->Color();
}

}  // namespace Game
