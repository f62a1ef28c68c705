#pragma once

#include <vector>

#include "engine/physics/collision_world.h"
#include "engine/physics/contact.h"

// Finds after each physics step which shapes have begun or ceased to touch, and notifies both
// sides.
class Contacts {
 public:
  static Contacts& Get();

  void BeginStep();  // remembers where everything that can move stands
  void EndStep();

  // Removes a shape that is going away, without notifying either side.
  void Forget(ColliderShape& shape);

 private:
  struct Pair {
    uint32_t older, younger;  // the order of the shapes
    bool isTrigger;
    auto operator<=>(const Pair&) const = default;
  };
  struct Touch {
    Pair pair;
    ColliderShape *first, *second;
    uint32_t seenStep;
  };
  struct Change {
    Ref<Collider> first, second;
    bool isTrigger;
    float when = 1;                        // 0 to 1 within the step
    Vec3 point{0, 0, 0}, normal{0, 0, 0};  // out of the second
    float impulse = 0;
  };
  void CompareWithNeighbours(ColliderShape& shape);
  void Compare(ColliderShape& shape, ColliderShape& other);
  void EndTouches();
  static void Notify(const Change& change, bool isEnter);

  std::vector<Touch> _touches;  // sorted by pair; those of hidden bodies, too
  std::vector<Change> _exits, _enters;
  uint32_t _step = 0;
};
