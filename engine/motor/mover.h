#pragma once

#include "engine/scene/component.h"

// Sets a mover's goal once in each physics step. Position and rotation come in as they are now.
class IMoverController {
 public:
  virtual ~IMoverController() = default;
  virtual void UpdateMovement(Vec3& position, Quat& rotation, float delta) = 0;
};

// A platform that carries and turns the characters on it. A character that leaves it takes the
// platform's speed along. The colliders on its object and below are the platform.
class Mover : public Component {
 public:
  Mover();
  ~Mover() override;

  // Must be a component, too. Without one the mover stands still.
  void SetController(IMoverController* controller);
  IMoverController* Controller() const;

  Vec3 Velocity() const;
  Vec3 VelocityAt(const Vec3& point) const;

  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class MotorSystem;
  struct State;
  std::unique_ptr<State> _state;
};
