/*
 * Drives a Motor the way a player would: a test sets the wanted movement, and the motor's
 * callbacks turn it into a velocity on stable ground or in the air. Contacts, and positions on
 * request, gather in public lists that nothing here clears. The helpers in test_world build boxes
 * and walkers for such a scene.
 */
#pragma once

#include <vector>

#include "engine/core/clock.h"
#include "engine/motor/motor.h"
#include "engine/motor/mover.h"
#include "engine/physics/contact.h"
#include "engine/scene/scene_object.h"

// Walks, falls and jumps as the game's characters do; for tests and measurements.
class TestWalker : public Component, public IMotorController, public IContactReceiver {
 public:
  Vec3 move{0, 0, 0};  // the wanted way, length 0 to 1
  float speed = 4.5f;
  Vec3 gravity{0, -30, 0};
  float jumpSpeed = 11;
  bool wantsJump = false;
  bool followsGround = true;  // false: hands over a level velocity
  std::vector<const Collider*> ignored;

  int unstableSteps = 0;
  std::vector<Vec3> track;  // where it was after each step, while isTracked
  bool isTracked = false;
  std::vector<Contact> entered, left, bumped, parted;

  void OnCreate() override {
    _motor = Get<Motor>().Get();
    _motor->SetController(this);
  }

  bool ColliderValid(Collider& collider) override {
    for (const Collider* one : ignored)
      if (one == &collider) return false;
    return true;
  }
  void PostGrounding(float) override {
    // Steps of a jump or a fall count as well.
    if (!_motor->Ground().stable) ++unstableSteps;
  }
  void AfterUpdate(float) override {
    if (isTracked) track.push_back(_motor->TransientPosition());
  }
  void UpdateRotation(Quat&, float) override {}
  void UpdateVelocity(Vec3& velocity, float delta) override {
    Motor& motor = *_motor;
    const GroundReport& ground = motor.Ground();
    if (ground.stable) {
      Vec3 target = Vec3(move.x, 0, move.z) * speed;
      if (followsGround) {
        // Only the direction follows the slope; the old speed is put back on.
        velocity = motor.TangentToSurface(velocity, ground.normal) * glm::length(velocity);
        // The inner cross product points sideways, the outer one along the ground: on level ground
        // a move of (1, 0, 0) gives (0, 0, 1) and then (1, 0, 0) again.
        target = Normalized(glm::cross(ground.normal, glm::cross(move, motor.Up()))) *
                 (glm::length(move) * speed);
      }
      // The factor stays between 0 and 1 for any step. At 0.02 s it is 1 - e^-20, so the target is
      // practically reached at once.
      velocity += (target - velocity) * (1 - std::exp(-1000 * delta));
    } else {
      if (move != Vec3(0)) {
        Vec3 level = ProjectOnPlane(velocity, motor.Up());
        // Limits the level speed alone and leaves the fall as it is. From 4 along the move at 0.02
        // s, 4 + 20 is cut to 4.5, so 0.5 is added.
        Vec3 added = ClampLength(level + move * (1000 * delta), speed) - level;
        if (ground.any && glm::dot(velocity + added, added) > 0) {
          // The level part of the ground's normal. Without the push along it, steering can't drive
          // the walker up ground that is too steep to stand on.
          Vec3 wall = Normalized(glm::cross(glm::cross(motor.Up(), ground.normal), motor.Up()));
          added = ProjectOnPlane(added, wall);
        }
        velocity += added;
      }
      velocity += gravity * delta;
      velocity /= 1 + 0.1f * delta;
    }
    if (wantsJump && ground.stable) {
      // Cleared only here, so a jump asked for in the air waits for the landing.
      wantsJump = false;
      motor.ForceUnground(0.1f);
      // Replaces the upward speed instead of adding to it: rising at 2 adds 9 and leaves at 11.
      velocity += motor.Up() * (jumpSpeed - glm::dot(velocity, motor.Up()));
    }
  }

  void OnTriggerEnter(const Contact& contact) override { entered.push_back(contact); }
  void OnTriggerExit(const Contact& contact) override { left.push_back(contact); }
  void OnCollisionEnter(const Contact& contact) override { bumped.push_back(contact); }
  void OnCollisionExit(const Contact& contact) override { parted.push_back(contact); }

 private:
  Motor* _motor = nullptr;
};

namespace test_world {

inline Ref<BoxCollider> Box(const Vec3& center, const Vec3& size, bool isTrigger = false,
                            const Vec3& degrees = {0, 0, 0}) {
  Ref<SceneObject> object = SceneObject::Create("Box");
  object->GetTransform().SetPositionAndRotation(center, EulerDegrees(degrees));
  return object->Add<BoxCollider>([&](BoxCollider& box) {
    box.SetSize(size);
    box.SetTrigger(isTrigger);
  });
}

inline Ref<TestWalker> Walker(const Vec3& position) {
  Ref<SceneObject> object = SceneObject::Create("Walker");
  object->GetTransform().SetPosition(position);
  // The motor goes on first, since TestWalker's OnCreate fetches it from the object and uses it at
  // once.
  object->Add<Motor>();
  return object->Add<TestWalker>();
}

inline Motor& MotorOf(const Ref<TestWalker>& walker) { return *walker->Get<Motor>(); }

}  // namespace test_world
