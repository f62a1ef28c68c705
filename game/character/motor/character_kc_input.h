#pragma once

#include "engine/core/maths.h"

namespace Game {

// What the player wants in this frame.
struct CharacterKCInputPlayer {
  float moveAxisForward = 0, moveAxisRight = 0;  // -1 to 1
  Quat cameraRotation{1, 0, 0, 0};
  bool jumpDown = false;     // one frame for each press
  bool jetpackDown = false;  // while held

  void Reset() { *this = {}; }
};

// What an NPC wants.
struct CharacterKCInputAI {
  Vec3 MoveVector{0, 0, 0};  // in the world; its length scales the speed
  Vec3 LookVector{0, 0, 0};
  bool Jump = false;  // cleared when it was read

  void Clear() { *this = {}; }
};

}  // namespace Game
