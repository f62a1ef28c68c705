#include "engine/physics/body_simulation.h"

#include <btBulletDynamicsCommon.h>

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/physics/bullet_maths.h"
#include "engine/physics/physics.h"

namespace {

RunStatic<BodySimulation> s_simulation;

constexpr float kFastestTurn = 10;  // radians a second
constexpr int kParts = 3;           // of a step: joints hold better in small ones
// Metres. What moves further in one step is teleported and must not strike or drag anything.
constexpr float kJump = 2.5f;

// What the filters need to know about a Bullet object.
struct Stand {
  int layer;
  Ref<ColliderCarrier> carrier;
};

std::unique_ptr<btCollisionShape> MakePart(const ColliderShape& shape) {
  switch (shape.kind) {
    case ColliderShape::Kind::Box: return std::make_unique<btBoxShape>(ToBullet(shape.box.half));
    case ColliderShape::Kind::Round:
      if (shape.a == shape.b) return std::make_unique<btSphereShape>(shape.radius);
      // Bullet wants the distance between the centres of the two end balls, not the full length:
      // ends 1.2 apart with a radius of 0.3 make a capsule 1.8 long.
      return std::make_unique<btCapsuleShape>(shape.radius, glm::length(shape.b - shape.a));
    case ColliderShape::Kind::Hull: {
      auto hull = std::make_unique<btConvexHullShape>(*shape.mesh->hull);
      hull->setMargin(0.01f);
      return hull;
    }
    case ColliderShape::Kind::Triangles:
      // The scaled wrapper only borrows the triangles, so whoever keeps this shape must keep the
      // mesh shape alive as well.
      return std::make_unique<btScaledBvhTriangleMeshShape>(shape.mesh->soup.get(),
                                                            btVector3(1, 1, 1));
    case ColliderShape::Kind::None: break;
  }
  return nullptr;
}

// Boxes, hulls and triangles all take their pose from the box. A Bullet capsule stands along its y
// axis, so it is turned from up onto the line between its ends; a ball has no such line and keeps
// the identity.
btTransform PoseOf(const ColliderShape& shape) {
  if (shape.kind != ColliderShape::Kind::Round)
    return btTransform(ToBullet(glm::quat_cast(shape.box.axes)), ToBullet(shape.box.center));
  Quat turn = shape.a == shape.b ? Quat(1, 0, 0, 0) : FromToRotation(kUp, shape.b - shape.a);
  return btTransform(ToBullet(turn), ToBullet((shape.a + shape.b) * 0.5f));
}

// A fingerprint that tells whether a Bullet shape built earlier still fits. The layer is not part
// of it, so callers have to look at that separately.
size_t MarkOf(const ColliderShape& shape) {
  const SurfaceMaterial& material = shape.collider.Material();
  size_t mark = shape.order * 1000003u + shape.version;
  for (float value : {material.friction, material.bounce})
    mark = mark * 1000003u + std::hash<float>()(value);
  return mark + std::hash<const void*>()(shape.mesh.get());
}

// The colliders that make a free body solid.
std::vector<const ColliderShape*> SolidShapesOf(const RigidBody& body) {
  CollisionWorld& collisions = CollisionWorld::Get();
  collisions.Flush();
  std::vector<const ColliderShape*> shapes;
  for (const ColliderShape* shape : collisions.carriedShapes) {
    const ColliderCarrier* carrier = shape->carrier.Get();
    // Bullet cannot simulate a moving body made of a triangle mesh, so those are left out.
    // Comparing owners rather than carriers also accepts shapes that are carried by a motor on the
    // same object.
    if (!shape->isTrigger && shape->kind != ColliderShape::Kind::Triangles && carrier &&
        &carrier->Owner() == &body.Owner())
      shapes.push_back(shape);
  }
  return shapes;
}

std::unique_ptr<btRigidBody> MakeBody(btCompoundShape& solid, float mass) {
  btVector3 inertia(0, 0, 0);
  if (solid.getNumChildShapes() == 0)
    inertia = btVector3(0.1f, 0.1f, 0.1f) * mass;  // of a ball as large as a hand
  else
    solid.calculateLocalInertia(mass, inertia);
  // Thin limbs would spin wildly at the joints.
  float least = 0.2f * std::max({inertia.x(), inertia.y(), inertia.z()});
  // Raises each axis to a fifth of the largest: (1, 0.05, 1) becomes (1, 0.2, 1).
  inertia.setMax(btVector3(least, least, least));
  // There is no motion state, so poses go in and out through the world transform alone.
  btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, &solid, inertia);
  auto body = std::make_unique<btRigidBody>(info);
  // Poses and velocities are set from outside in every step, so Bullet must not put the body to
  // sleep.
  body->setActivationState(DISABLE_DEACTIVATION);
  return body;
}

// Bullet may ask this as soon as an object is added, so the user pointer must hold a Stand by
// then. Two kinematic objects need no contact, since neither would give way.
bool MeetInWorld(const btCollisionObject& first, const btCollisionObject& second) {
  if (first.isStaticOrKinematicObject() && second.isStaticOrKinematicObject()) return false;
  const auto& a = *static_cast<const Stand*>(first.getUserPointer());
  const auto& b = *static_cast<const Stand*>(second.getUserPointer());
  return Layers::Meet(a.layer, b.layer) &&
         !ColliderCarrier::DoPass(a.carrier.Get(), b.carrier.Get());
}

struct LayerFilter : btOverlapFilterCallback {
  bool needBroadphaseCollision(btBroadphaseProxy* first, btBroadphaseProxy* second) const override {
    return MeetInWorld(*static_cast<btCollisionObject*>(first->m_clientObject),
                       *static_cast<btCollisionObject*>(second->m_clientObject));
  }
};

class PartedWorld : public btDiscreteDynamicsWorld {
 public:
  using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
  // Takes the place of stepSimulation, which carries leftover time from call to call. Here the
  // whole delta is spent at once: 0.03 s in 3 parts are 0.01 s each.
  void Step(float delta, int parts) {
    // Gives kinematic bodies a velocity from their last and their new pose. It takes the full
    // delta, not that of a part: a platform that moved 0.04 m in 0.02 s pushes with 2 m/s.
    saveKinematicState(delta);
    for (int i = 0; i < parts; ++i) internalSingleStepSimulation(delta / static_cast<float>(parts));
    clearForces();
  }
};

}  // namespace

// A collider that free bodies near it can hit.
struct BodySimulation::StandIn {
  StandIn(const ColliderShape& original, size_t originalMark)
      : mark(originalMark),
        mesh(original.mesh),
        shape(MakePart(original)),
        body(btRigidBody::btRigidBodyConstructionInfo(0, nullptr, shape.get())),
        stand{original.Layer(), original.carrier} {
    // Colliders without a body may move too, as a platform does, and carry what lies on them.
    body.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
    body.setActivationState(DISABLE_DEACTIVATION);
    body.setUserPointer(&stand);
  }

  // The order of these members matters: the body is built from the shape and the shape from the
  // mesh, and they are destroyed in reverse.
  size_t mark;
  std::shared_ptr<const MeshShape> mesh;  // used by the shape
  std::unique_ptr<btCollisionShape> shape;
  btRigidBody body;
  Stand stand;
  // Step counts up before it places anything, so the first step is 1 and 0 means not used yet.
  uint32_t usedInStep = 0;
};

struct BodySimulation::World {
  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btSequentialImpulseConstraintSolver solver;
  LayerFilter filter;
  PartedWorld world{&dispatcher, &broadphase, &solver, &configuration};
  // Bullet keeps pointers to these values. An unordered_map never moves its elements when it
  // grows, so they hold until the entry is erased.
  std::unordered_map<const RigidBody*, Stand> stands;

  World() {
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    // Bullet's default is 10 rounds; more of them leave smaller errors at the joints.
    world.getSolverInfo().m_numIterations = 30;
    // Pushes overlapping bodies apart without adding that push to their velocity, so they do not
    // fly off.
    world.getSolverInfo().m_splitImpulse = 1;
    // Accelerate adds gravity to the velocities itself, so Bullet must not add it again.
    world.setGravity(btVector3(0, 0, 0));
  }
};

// These are defined here because the header only declares the Bullet types, and a unique_ptr needs
// the whole type to delete it.
RigidBody::State::State() = default;
RigidBody::State::~State() = default;
Joint::Constraint::Constraint() = default;
Joint::Constraint::~Constraint() = default;

BodySimulation& BodySimulation::Get() { return *s_simulation; }
BodySimulation::BodySimulation() : _world(std::make_unique<World>()) {}

BodySimulation::~BodySimulation() {
  for (auto& [id, standIn] : _standIns) _world->world.removeRigidBody(&standIn->body);
}

void BodySimulation::Add(RigidBody& body) {
  if (std::ranges::find(_bodies, &body) == _bodies.end()) _bodies.push_back(&body);
}

// Ties go first because they refer to the Bullet body, and the stand goes last because the body
// points to it while it is in the world.
void BodySimulation::Remove(RigidBody& body) {
  for (Joint* joint : _joints) {
    Joint::Constraint& constraint = *joint->_constraint;
    if (constraint.limb.Get() == &body || constraint.parent.Get() == &body) Untie(constraint);
  }
  Leave(*body._state);
  body._state->isFree = false;
  body._state->velocity = body._state->angularVelocity = Vec3(0);
  std::erase(_bodies, &body);
  std::erase(_free, &body);
  _world->stands.erase(&body);
}

void BodySimulation::Leave(RigidBody::State& state) {
  if (state.isInWorld) _world->world.removeRigidBody(state.body.get());
  state.isInWorld = false;
}

void BodySimulation::Add(Joint& joint) { _joints.push_back(&joint); }

void BodySimulation::Remove(Joint& joint) {
  std::erase(_joints, &joint);
  if (joint._constraint) Untie(*joint._constraint);
}

// The search with its casts is repeated only when the number of components has changed. If several
// are motors, the last one wins.
const ColliderCarrier* BodySimulation::MotorBeside(const RigidBody& body) {
  RigidBody::State& state = *body._state;
  const auto& components = body.Owner().Components();
  if (state.componentsSeen != components.size()) {
    state.componentsSeen = components.size();
    state.motor = nullptr;
    for (const auto& component : components)
      if (auto* carrier = dynamic_cast<ColliderCarrier*>(component.get());
          carrier && carrier->IsMotor())
        state.motor = carrier;
  }
  return state.motor.Get();
}

bool BodySimulation::ShouldBeFree(const RigidBody& body) {
  if (body._state->isKinematic || !body.Owner().ActiveInHierarchy()) return false;
  const ColliderCarrier* motor = MotorBeside(body);
  return !motor || (!motor->IsActiveAndEnabled() && body._state->isThrown);
}

void BodySimulation::RefreshFree(RigidBody& body) {
  RigidBody::State& state = *body._state;
  bool isFree = ShouldBeFree(body);
  if (isFree == state.isFree) return;
  // The next time the motor is switched off, it takes a new push to set the body free.
  if (!isFree) state.isThrown = false;
  state.isFree = isFree;
  if (isFree) {
    const Transform& transform = body.GetTransform();
    // Previous, current and written poses all start from the transform. Otherwise ShowPoses would
    // blend from an old place and IsMovedByHand would report a move that nobody made.
    state.position = state.previousPosition = transform.Position();
    state.rotation = state.previousRotation = transform.Rotation();
    state.writtenPosition = state.position;
    state.writtenRotation = state.rotation;
    state.writtenLocalPosition = transform.LocalPosition();
    state.writtenLocalRotation = transform.LocalRotation();
    _free.push_back(&body);
    BuildSolid(body);
  } else {
    // The Bullet body stays in the world for now; the next Step takes it out.
    state.velocity = state.angularVelocity = Vec3(0);
    std::erase(_free, &body);
  }
}

// Builds the Bullet body from the colliders, but only if their marks, the mass or the set centre
// of mass have changed. It reads the pose in the state, so that has to be current.
void BodySimulation::BuildSolid(RigidBody& body) {
  RigidBody::State& state = *body._state;
  const std::vector<const ColliderShape*> shapes = SolidShapesOf(body);
  size_t mark = 7;
  // The marks are summed, so the order in which the shapes are listed makes no difference.
  for (const ColliderShape* shape : shapes) mark += MarkOf(*shape);
  mark = mark * 31 + std::hash<float>()(state.mass);
  if (state.centerOfMass)
    for (int i = 0; i < 3; ++i) mark = mark * 31 + std::hash<float>()((*state.centerOfMass)[i]);
  // Set before the early return, since a new layer alone needs no new solid; EnterWorld deals with
  // it.
  state.layer = shapes.empty() ? body.Owner().Layer() : shapes[0]->Layer();
  if (state.body && mark == state.shapeMark) return;
  state.shapeMark = mark;

  // The old body is freed below, so the world and the joints have to let go of it first.
  Leave(state);
  for (Joint* joint : _joints) {
    Joint::Constraint& constraint = *joint->_constraint;
    if (constraint.tiedLimb == state.body.get() || constraint.tiedParent == state.body.get())
      Untie(constraint);
  }
  Quat back = glm::inverse(state.rotation);
  Vec3 middle(0);
  // The plain mean of the shapes' centres in the space of the body, whatever their sizes: centres
  // at 0 and 1 give 0.5. Without shapes the loop does not run, so nothing is divided by 0.
  for (const ColliderShape* shape : shapes)
    middle += back * (shape->Center() - state.position) / static_cast<float>(shapes.size());
  state.massCenter = state.centerOfMass.value_or(middle);
  // Bullet takes the origin of a body as its centre of mass, so the parts are placed relative to
  // that point and not to the object's origin.
  btTransform toBody(ToBullet(state.rotation),
                     ToBullet(state.position + state.rotation * state.massCenter));
  auto solid = std::make_unique<btCompoundShape>();
  std::vector<std::unique_ptr<btCollisionShape>> parts;
  for (const ColliderShape* shape : shapes) {
    parts.push_back(MakePart(*shape));
    solid->addChildShape(toBody.inverse() * PoseOf(*shape), parts.back().get());
  }
  // Replaced from the outside in: the old body goes before the solid it uses, and the solid before
  // its parts.
  state.body = MakeBody(*solid, state.mass);
  state.solid = std::move(solid);
  state.parts = std::move(parts);
  if (shapes.empty()) return;
  state.body->setFriction(shapes[0]->collider.Material().friction);
  state.body->setRestitution(shapes[0]->collider.Material().bounce);
}

// Changes only the velocities in the state, which EnterWorld hands to Bullet in the next step. An
// impulse of 10 on a mass of 2 adds 5 m/s. Without a Bullet body there is no inertia to divide by,
// and the turn is dropped.
void BodySimulation::Push(RigidBody& body, const Vec3& impulse, const Vec3& turn) {
  RigidBody::State& state = *body._state;
  state.velocity += impulse / state.mass;
  if (turn == Vec3(0) || !state.body) return;
  btMatrix3x3 axes(ToBullet(state.rotation));
  btVector3 inverse = state.body->getInvInertiaDiagLocal();
  // The inertia is given along the body's own axes, so the turn is brought into them, scaled axis
  // by axis and turned back into the world.
  btVector3 local = axes.transpose() * ToBullet(turn);
  state.angularVelocity += FromBullet(axes * (local * inverse));
  state.angularVelocity = ClampLength(state.angularVelocity, kFastestTurn);
}

// ---- the step

void BodySimulation::BeginStep() {
  for (RigidBody* body : _bodies) RefreshFree(*body);
  if (_free.empty()) return;
  for (RigidBody* body : _free) {
    RigidBody::State& state = *body->_state;
    state.depth = 0;
    const Transform& transform = body->GetTransform();
    for (const Transform* at = transform.Parent(); at; at = at->Parent()) ++state.depth;
    // Somebody has moved the body itself, not only an object above it.
    if (IsMovedByHand(*body) && (!NearlyEqual(transform.Position(), state.writtenPosition) ||
                                 Angle(transform.Rotation(), state.writtenRotation) > 0.1f)) {
      // A new parent changes the local pose but may leave the world pose alone. Then the simulated
      // pose stands, because the transform of an interpolated body shows only a blend that lags
      // behind it.
      state.position = transform.Position();
      state.rotation = transform.Rotation();
    }
    state.previousPosition = state.position;
    state.previousRotation = state.rotation;
  }
  // Writing a parent's pose drags its children along, so the children must be written after it.
  std::ranges::stable_sort(_free, {}, [](RigidBody* body) { return body->_state->depth; });
  // Replaces the blended poses from ShowPoses by the exact ones before the step begins.
  for (RigidBody* body : _free) WritePose(*body, body->_state->position, body->_state->rotation);
}

void BodySimulation::WritePose(RigidBody& body, const Vec3& position, const Quat& rotation) {
  RigidBody::State& state = *body._state;
  Transform& transform = body.GetTransform();
  transform.SetPositionAndRotation(position, rotation);
  state.writtenPosition = position;
  state.writtenRotation = rotation;
  // Read back rather than computed, because IsMovedByHand compares exactly and the last bits could
  // differ.
  state.writtenLocalPosition = transform.LocalPosition();
  state.writtenLocalRotation = transform.LocalRotation();
}

// Looks at the local pose, so a body that was merely carried along by its parent does not count as
// moved.
bool BodySimulation::IsMovedByHand(const RigidBody& body) {
  const Transform& transform = body.GetTransform();
  return transform.LocalPosition() != body._state->writtenLocalPosition ||
         transform.LocalRotation() != body._state->writtenLocalRotation;
}

void BodySimulation::ShowPoses() {
  // With steps of 0.02 s and 0.005 s gone since the last one, the share is 0.25. The clamp keeps a
  // late frame from running past the newest pose.
  float share = Clamp01(static_cast<float>((Clock::Time() - Clock::StepTime()) /
                                           static_cast<double>(Clock::StepLength())));
  for (RigidBody* body : _free) {
    RigidBody::State& state = *body->_state;
    // Writing here would wipe out the move before BeginStep or Step could take it over.
    if (IsMovedByHand(*body)) continue;
    if (state.isInterpolated)
      WritePose(*body, LerpUnclamped(state.previousPosition, state.position, share),
                Slerp(state.previousRotation, state.rotation, share));
    else if (body->GetTransform().Parent())
      WritePose(*body, state.position, state.rotation);  // what it hangs on may have moved
  }
}

void BodySimulation::Step() {
  for (RigidBody* body : _bodies) RefreshFree(*body);
  ++_step;
  if (_free.empty()) return DropUnusedStandIns();
  float delta = Clock::StepLength();
  for (RigidBody* body : _free) {
    // Catches moves made since BeginStep. It has to come before BuildSolid and EnterWorld, which
    // both read the pose in the state.
    if (IsMovedByHand(*body)) {
      body->_state->position = body->GetTransform().Position();
      body->_state->rotation = body->GetTransform().Rotation();
    }
    BuildSolid(*body);
    Accelerate(*body, delta);
    EnterWorld(*body);
    FindNeighbours(*body, delta);
  }
  for (RigidBody* body : _bodies)
    if (!body->_state->isFree) Leave(*body->_state);
  DropUnusedStandIns();
  // Joints need both bodies in the world with their final solids, so they are tied after the loops
  // above.
  TieJoints();
  _world->world.Step(delta, kParts);
  for (RigidBody* body : _free) TakeResult(*body);
  // Needs the results of all bodies, since a limb is placed by its parent, and comes before the
  // poses are written.
  CloseJoints();
  for (RigidBody* body : _free) WritePose(*body, body->_state->position, body->_state->rotation);
}

void BodySimulation::Accelerate(RigidBody& body, float delta) {
  RigidBody::State& state = *body._state;
  if (state.usesGravity && !MotorBeside(body)) state.velocity += Physics::Gravity() * delta;
  // The lower bound of 0 keeps a strong drag from turning the motion round. A drag of 2 over 0.02
  // s leaves 0.96 of the velocity.
  state.velocity *= std::max(0.0f, 1 - state.drag * delta);
  state.angularVelocity *= std::max(0.0f, 1 - state.angularDrag * delta);
  // Kept from before Bullet changes the velocities through contacts and joints.
  state.speedBefore = state.velocity;
  state.turnBefore = state.angularVelocity;
}

void BodySimulation::EnterWorld(RigidBody& body) {
  RigidBody::State& state = *body._state;
  btRigidBody& solid = *state.body;
  btTransform pose(ToBullet(state.rotation),
                   ToBullet(state.position + state.rotation * state.massCenter));
  // The pose of the centre of mass, not of the object; TakeResult undoes the same shift.
  solid.setWorldTransform(pose);
  solid.setInterpolationWorldTransform(pose);
  solid.setLinearVelocity(ToBullet(state.velocity));
  solid.setAngularVelocity(ToBullet(state.angularVelocity));
  const FrozenAxes& frozen = state.frozen;
  // Bullet multiplies impulses by these factors: 0 on a frozen axis, 1 on a free one.
  solid.setLinearFactor(btVector3(!frozen.positionX, !frozen.positionY, !frozen.positionZ));
  solid.setAngularFactor(btVector3(!frozen.rotationX, !frozen.rotationY, !frozen.rotationZ));
  // The inertia in world space depends on the rotation that was set just now.
  solid.updateInertiaTensor();
  Stand& stand = _world->stands[&body];
  // Bullet asks the filter when a pair forms, not in every step, so a body with a new layer has to
  // leave and enter again. The old layer must be compared before the stand is overwritten.
  if (state.isInWorld && stand.layer != state.layer) Leave(state);
  stand = {state.layer, MotorBeside(body) ? state.motor : Ref<ColliderCarrier>(&body)};
  solid.setUserPointer(&stand);
  if (!state.isInWorld) _world->world.addRigidBody(&solid);
  solid.setGravity(btVector3(0, 0, 0));
  state.isInWorld = true;
}

void BodySimulation::FindNeighbours(const RigidBody& body, float delta) {
  const RigidBody::State& state = *body._state;
  btVector3 low, high;
  state.body->getAabb(low, high);
  // Fast small bodies must not pass through thin walls.
  btVector3 size = high - low;
  float smallest = std::min({size.x(), size.y(), size.z()});
  // A body 0.2 m thin is swept once it moves more than 0.05 m in a part, using a ball of radius
  // 0.04 m that fits inside it.
  state.body->setCcdMotionThreshold(smallest * 0.25f);
  state.body->setCcdSweptSphereRadius(smallest * 0.2f);
  // Twice the way of one step plus a margin: 5 m/s over 0.02 s reaches 0.3 m to both sides.
  Vec3 way = glm::abs(state.velocity) * delta * 2.0f + 0.1f;
  CollisionWorld& collisions = CollisionWorld::Get();
  collisions.VisitAll(FromBullet(low) - way, FromBullet(high) + way, [&](ColliderShape& shape) {
    if (shape.isTrigger) return;
    const ColliderCarrier* carrier = shape.carrier.Get();
    Ref<RigidBody> other = carrier ? carrier->Get<RigidBody>() : nullptr;
    if (!other || !other->_state->isFree) PlaceStandIn(shape);
  });
}

void BodySimulation::PlaceStandIn(const ColliderShape& shape) {
  std::unique_ptr<StandIn>& standIn = _standIns[shape.collider.Id()];
  // Several bodies may be near the same collider, but it is placed once a step.
  if (standIn && standIn->usedInStep == _step) return;
  btDynamicsWorld& world = _world->world;
  const size_t mark = MarkOf(shape);
  const btTransform pose = PoseOf(shape);
  if (standIn && (standIn->mark != mark || standIn->stand.layer != shape.Layer())) {
    world.removeRigidBody(&standIn->body);
    standIn.reset();
  }
  bool isNew = !standIn;
  if (isNew) standIn = std::make_unique<StandIn>(shape, mark);
  btRigidBody& body = standIn->body;
  standIn->usedInStep = _step;
  body.setFriction(shape.collider.Material().friction);
  body.setRestitution(shape.collider.Material().bounce);
  // With both poses equal, saveKinematicState finds no movement and gives no velocity. Otherwise
  // the old pose stays, and the way from it to the new one becomes the velocity.
  if (isNew || body.getWorldTransform().getOrigin().distance(pose.getOrigin()) > kJump)
    body.setInterpolationWorldTransform(pose);
  body.setWorldTransform(pose);
  if (isNew) world.addRigidBody(&body);
  world.updateSingleAabb(&body);
}

void BodySimulation::DropUnusedStandIns() {
  std::erase_if(_standIns, [&](const auto& entry) {
    StandIn& standIn = *entry.second;
    if (standIn.usedInStep == _step) return false;
    // Has to happen before the entry is erased, which frees the body.
    _world->world.removeRigidBody(&standIn.body);
    return true;
  });
}

void BodySimulation::TakeResult(RigidBody& body) {
  RigidBody::State& state = *body._state;
  const btTransform& pose = state.body->getWorldTransform();
  Quat rotation = glm::normalize(FromBullet(pose.getRotation()));
  Vec3 position = FromBullet(pose.getOrigin()) - rotation * state.massCenter;
  // A NaN or an infinity in one term spoils the whole sum, so one test is enough. Returning here
  // keeps the last good pose in the state.
  if (!std::isfinite(position.x + position.y + position.z + rotation.w)) {
    Log::Error("a body's position is no longer finite, so it stands still now", &body);
    state.velocity = state.angularVelocity = Vec3(0);
    return;
  }
  state.position = position;
  state.rotation = rotation;
  state.velocity = FromBullet(state.body->getLinearVelocity());
  state.angularVelocity = ClampLength(FromBullet(state.body->getAngularVelocity()), kFastestTurn);
}

// ---- joints

void BodySimulation::TieJoints() {
  for (Joint* joint : _joints) {
    Joint::Constraint& constraint = *joint->_constraint;
    RigidBody *limb = constraint.limb.Get(), *parent = constraint.parent.Get();
    bool isOn = limb && parent && limb->_state->isInWorld && parent->_state->isInWorld;
    // A rebuilt solid has a new Bullet body, and a tie to the old one is of no use. The test of
    // isOn comes first, as limb or parent may be null.
    if (!isOn || constraint.tiedLimb != limb->_state->body.get() ||
        constraint.tiedParent != parent->_state->body.get())
      Untie(constraint);
    if (!isOn || constraint.tie) continue;
    // Anchors count from the object's origin, Bullet's frames from the centre of mass: an anchor
    // at height 1 with the centre at 0.4 lies at 0.6.
    btTransform onParent(ToBullet(constraint.parentAxes),
                         ToBullet(constraint.parentAnchor - parent->_state->massCenter));
    btTransform onLimb(ToBullet(constraint.limbAxes),
                       ToBullet(constraint.limbAnchor - limb->_state->massCenter));
    constraint.tiedLimb = limb->_state->body.get();
    constraint.tiedParent = parent->_state->body.get();
    constraint.tie = std::make_unique<btGeneric6DofSpring2Constraint>(
        *parent->_state->body, *limb->_state->body, onParent, onLimb);
    auto& tie = *constraint.tie;
    // Equal lower and upper limits lock an axis, so the anchors cannot drift apart by design, only
    // by solver error.
    tie.setLinearLowerLimit(btVector3(0, 0, 0));
    tie.setLinearUpperLimit(btVector3(0, 0, 0));
    auto radians = [](float degrees) { return degrees * kDegreesToRadians; };
    // x is the twist with its own two bounds; the swings are symmetric, so 30 degrees allows -0.52
    // to 0.52 radians.
    tie.setAngularLowerLimit(
        btVector3(radians(joint->_lowTwist), -radians(joint->_swing1), -radians(joint->_swing2)));
    tie.setAngularUpperLimit(
        btVector3(radians(joint->_highTwist), radians(joint->_swing1), radians(joint->_swing2)));
    // True keeps the two joined bodies from colliding with each other.
    _world->world.addConstraint(&tie, true);
  }
}

// May be called without a tie and then does nothing. The world must drop the constraint before it
// is freed.
void BodySimulation::Untie(Joint::Constraint& constraint) {
  if (constraint.tie) _world->world.removeConstraint(constraint.tie.get());
  constraint.tie.reset();
}

// Closes the gaps that the solver has left at the joints, by moving the limb.
void BodySimulation::CloseJoints() {
  // Walks the free bodies with parents first, so a limb is placed by a parent that has already
  // been moved.
  for (RigidBody* body : _free)
    for (Joint* joint : _joints) {
      const Joint::Constraint& constraint = *joint->_constraint;
      if (!constraint.tie || constraint.limb.Get() != body) continue;
      RigidBody::State &limb = *body->_state, &parent = *constraint.parent->_state;
      Vec3 anchor = parent.position + parent.rotation * constraint.parentAnchor;
      // Only the position changes. With the anchor at height 2 and an unturned limb whose own
      // anchor is at 0.5, the limb goes to 1.5.
      limb.position = anchor - limb.rotation * constraint.limbAnchor;
    }
}
