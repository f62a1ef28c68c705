/*
 * Fixes how a limb and its parent body lie to each other and hands the joint to BodySimulation
 * whenever it is enabled with both bodies. OnEnable stores one world anchor and one set of axes
 * twice, in each body's own space. Opening turns both anchors back into world positions and
 * measures the distance between them.
 */
#include "engine/physics/joint.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/physics/body_simulation.h"

REGISTER_TYPE(Joint, "Joint", Component);

Joint::Joint() : _constraint(std::make_unique<Constraint>()) {}
Joint::~Joint() = default;

void Joint::Describe(Fields& fields) {
  fields("connectedBody", _connectedBody);
  fields("anchor", _anchor);
  fields("axis", _axis);
  fields("swingAxis", _swingAxis);
  fields("lowTwist", _lowTwist);
  fields("highTwist", _highTwist);
  fields("swing1", _swing1);
  fields("swing2", _swing2);
}

Ref<RigidBody> Joint::Body() const { return Get<RigidBody>(); }

Ref<RigidBody> Joint::ConnectedBody() const {
  if (_connectedBody) return _connectedBody;
  const Transform* parent = GetTransform().Parent();
  return parent ? parent->Owner().GetInParents<RigidBody>(true) : Ref<RigidBody>();
}

// The limits are measured from the pose that the limbs have when the joint finds them.
void Joint::OnEnable() {
  Constraint& constraint = *_constraint;
  if (!constraint.limb || !constraint.parent) {
    constraint.limb = Body();
    constraint.parent = ConnectedBody();
    if (!constraint.limb || !constraint.parent || constraint.limb == constraint.parent) {
      Log::Error("a joint needs two bodies", this);
      // An empty limb makes the next OnEnable look for both bodies again; once both are found,
      // enabling again keeps the first pose.
      constraint.limb = nullptr;
      return;
    }
    const Transform& limb = GetTransform();
    const Transform& parent = constraint.parent->GetTransform();
    Vec3 anchor = limb.PointToWorld(_anchor);
    Vec3 twist = Normalized(_axis);
    // With a twist of (1, 0, 0), a swing axis of (1, 1, 0) becomes (0, 1, 0). Parallel axes leave
    // nothing to swing about, hence the defaults below.
    Vec3 swing = Normalized(ProjectOnPlane(_swingAxis, twist));
    if (twist == Vec3(0) || swing == Vec3(0)) {
      twist = kRight;
      swing = kUp;
    }
    constraint.limbAxes = glm::quat_cast(Mat3(twist, swing, glm::cross(twist, swing)));
    // Undoes rotation and position but no scale, because Opening applies just these two.
    constraint.limbAnchor = glm::inverse(limb.Rotation()) * (anchor - limb.Position());
    // Makes both sets of axes coincide in the world at this moment, so that twist and swing start
    // from zero.
    constraint.parentAxes = glm::inverse(parent.Rotation()) * limb.Rotation() * constraint.limbAxes;
    constraint.parentAnchor = glm::inverse(parent.Rotation()) * (anchor - parent.Position());
  }
  BodySimulation::Get().Add(*this);
}

void Joint::OnDisable() { BodySimulation::Get().Remove(*this); }

float Joint::Opening() const {
  const Constraint& constraint = *_constraint;
  if (!constraint.limb || !constraint.parent) return 0;
  const RigidBody &limb = *constraint.limb, &parent = *constraint.parent;
  return glm::length(limb.Position() + limb.Rotation() * constraint.limbAnchor - parent.Position() -
                     parent.Rotation() * constraint.parentAnchor);
}
