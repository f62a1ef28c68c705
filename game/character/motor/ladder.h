#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/physics/collider.h"

namespace Game {

// A ladder to climb. It stands on its origin and goes up along its own up axis; a character jumps
// off against its forward axis.
class Ladder : public MonoCached {
 public:
  float Height() const { return _height; }  // above its origin, in its own space
  void SetHeight(float height) { _height = height; }
  void SetCollider(const Ref<Collider>& collider) { _collider = collider; }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Collider> _collider;
  float _height = 5;
};

// Finds out whether a probe has hit a ladder or a wall. Of several ladders with the same collider,
// the first one counts.
class LadderExtension {
 public:
  static void Subscribe(const Ref<Collider>& collider, const Ref<Ladder>& ladder);
  static void Unsubscribe(const Ref<Collider>& collider);
  static Ref<Ladder> Find(const Ref<Collider>& collider);
  static bool IsLadder(const Ref<Collider>& collider) { return Find(collider) != nullptr; }
};

// Puts the upper end of a navigation link at the ladder's top.
class Ladder_NavmeshLink : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  Ref<Ladder> _ladder;  // the one above it, if none is authored
  Ref<Transform> _end;
};

}  // namespace Game
