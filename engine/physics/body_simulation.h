#pragma once

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/physics/collision_world.h"
#include "engine/physics/joint.h"
#include "engine/physics/rigid_body.h"

class btCollisionShape;
class btCompoundShape;
class btRigidBody;

struct RigidBody::State {
  float mass = 1, drag = 0, angularDrag = 0.05f;
  std::optional<Vec3> centerOfMass;
  Vec3 velocity{0, 0, 0}, angularVelocity{0, 0, 0};
  bool usesGravity = true, isKinematic = false, isInterpolated = false;
  FrozenAxes frozen;
  Ref<ColliderCarrier> character;

  // ---- While it is simulated
  bool isFree = false;
  Ref<ColliderCarrier> motor;  // on the same object, when its components were last counted
  size_t componentsSeen = 0;
  bool isThrown = false;  // beside a motor that is off only a push sets it free
  Vec3 position{0, 0, 0}, previousPosition{0, 0, 0};
  Quat rotation{1, 0, 0, 0}, previousRotation{1, 0, 0, 0};
  Vec3 writtenPosition{0, 0, 0}, writtenLocalPosition{0, 0, 0};
  Quat writtenRotation{1, 0, 0, 0}, writtenLocalRotation{1, 0, 0, 0};
  Vec3 speedBefore{0, 0, 0}, turnBefore{0, 0, 0};

  size_t shapeMark = 0;  // of the colliders that its solid was built from
  Vec3 massCenter{0, 0, 0};
  int layer = 0, depth = 0;
  std::vector<std::unique_ptr<btCollisionShape>> parts;
  std::unique_ptr<btCompoundShape> solid;
  std::unique_ptr<btRigidBody> body;
  bool isInWorld = false;

  State();
  ~State();
};

class btGeneric6DofSpring2Constraint;
struct Joint::Constraint {
  Ref<RigidBody> limb, parent;
  // Where the two meet at rest, in the space of each object without its scale.
  Vec3 limbAnchor{0, 0, 0}, parentAnchor{0, 0, 0};
  Quat limbAxes{1, 0, 0, 0}, parentAxes{1, 0, 0, 0};
  std::unique_ptr<btGeneric6DofSpring2Constraint> tie;
  const btRigidBody *tiedLimb = nullptr, *tiedParent = nullptr;

  Constraint();
  ~Constraint();
};

// Lets free bodies fall and fly. Only colliders near one of them take part.
class BodySimulation {
 public:
  static BodySimulation& Get();

  BodySimulation();
  ~BodySimulation();

  void BeginStep();
  void Step();
  void ShowPoses();  // between the last two steps

  void Add(RigidBody& body);
  void Remove(RigidBody& body);
  void Add(Joint& joint);
  void Remove(Joint& joint);

  static const ColliderCarrier* MotorBeside(const RigidBody& body);  // none if there is none
  static bool ShouldBeFree(const RigidBody& body);
  void RefreshFree(RigidBody& body);
  void BuildSolid(RigidBody& body);
  static void Push(RigidBody& body, const Vec3& impulse, const Vec3& turn);

 private:
  struct World;
  struct StandIn;

  static bool IsMovedByHand(const RigidBody& body);  // since the last WritePose
  void Accelerate(RigidBody& body, float delta);
  void EnterWorld(RigidBody& body);
  void FindNeighbours(const RigidBody& body, float delta);
  void PlaceStandIn(const ColliderShape& shape);
  void DropUnusedStandIns();
  void TakeResult(RigidBody& body);
  void TieJoints();
  void Untie(Joint::Constraint& constraint);
  void CloseJoints();
  void WritePose(RigidBody& body, const Vec3& position, const Quat& rotation);
  void Leave(RigidBody::State& state);

  std::vector<RigidBody*> _bodies;
  std::vector<RigidBody*> _free;  // parents before their children
  std::vector<Joint*> _joints;
  std::unordered_map<uint32_t, std::unique_ptr<StandIn>> _standIns;  // by the collider's id
  std::unique_ptr<World> _world;
  uint32_t _step = 0;
};
