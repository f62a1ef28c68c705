#pragma once

#include "engine/physics/rigid_body.h"

// Ties the body on its object, a ragdoll's limb, to another one, its parent's. The two turn
// about the anchor within limits and do not collide with each other.
class Joint : public Component {
 public:
  Joint();
  ~Joint() override;

  Ref<RigidBody> Body() const;           // on the own object
  Ref<RigidBody> ConnectedBody() const;  // unless set: the nearest one above
  float Opening() const;                 // how far the two anchors have come apart

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class BodySimulation;
  struct Constraint;

  Ref<RigidBody> _connectedBody;
  Vec3 _anchor{0, 0, 0};  // in the own object's space
  Vec3 _axis{1, 0, 0};    // the limb twists about it
  Vec3 _swingAxis{0, 1, 0};
  float _lowTwist = -20, _highTwist = 70;  // degrees
  float _swing1 = 40, _swing2 = 40;        // degrees to both sides
  std::unique_ptr<Constraint> _constraint;
};
