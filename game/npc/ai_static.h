#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/core/task.h"

namespace Game {

struct RandomPathInBoundsResult {
  std::vector<Vec3> Path;  // none is planned
  Vec3 Target{0, 0, 0};
};

class AI_Static {
 public:
  // Anywhere in a box that is widened at its sides. It differs by the start and the moment.
  static Task<RandomPathInBoundsResult> FindRandomPathInBoundsAsync(Vec3 startPosition,
                                                                    Bounds bounds,
                                                                    float expandMultiplier,
                                                                    CancelToken token);
};

}  // namespace Game
