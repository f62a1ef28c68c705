#pragma once

#include <vector>

#include "engine/physics/collision_world.h"
#include "engine/physics/contact.h"

// Two shapes that touch, kept by the one of the higher rank: a carried shape ranks above a static
// one, an older one above a younger.
struct TouchingPair {
  ColliderShape* other;
  bool isTrigger;
  uint32_t seenStep;
};

// Compares after each physics step which shapes touch, and notifies both sides of changes.
class Contacts {
 public:
  static Contacts& Get();

  void BeginStep();  // remembers where everything that can move stands
  void EndStep();

  // Removes a shape that is going away, without telling either side.
  void Forget(ColliderShape& shape);

 private:
  struct Change {
    Ref<Collider> first, second;
    Vec3 point, normal;  // out of the second
    float impulse;
    float when;  // 0 to 1 within the step
    uint32_t place;
    bool isTrigger;
  };
  void Compare(ColliderShape& shape);
  void Keep(ColliderShape& keeper, const TouchingPair& touch);
  void SwapRanks(ColliderShape& before, ColliderShape& now);
  void Tell(const Change& change, bool isEnter);

  std::vector<Change> _exits, _enters;
  std::vector<ColliderShape*> _keepers;  // those with touches, hidden ones too
  uint32_t _step = 0;
};
