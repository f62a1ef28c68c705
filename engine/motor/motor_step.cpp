#include "engine/motor/motor_step.h"

#include <algorithm>
#include <span>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/motor/motor_system.h"

namespace {

constexpr float kSkin = 0.005f;    // the distance a capsule keeps from the ground
constexpr float kBlock = 0.004f;   // how near it comes to what is in its way
constexpr float kClose = 1e-4f;    // closer than this counts as arrived
constexpr float kSettled = 2e-4f;  // a height that is not worth correcting
constexpr float kAirProbe = 0.005f;
constexpr int kMostSlides = 8;
constexpr float kRoomBeside = 0.1f;  // gathered beside a way, which may turn at a wall
constexpr float kRoomWhileCarried = 0.02f;
constexpr float kEdgeSpeed = 2.5f;    // metres a second gained at most by slipping over an edge
constexpr float kRisingSpeed = 0.5f;  // faster than this away from a surface is no landing
constexpr float kBeyondEdge = 0.7f;   // of the radius: where ground is looked for past an edge
constexpr float kEdgeDepth = 0.02f;   // how far below an edge ground counts in the air

// The turn of a rotation about an axis alone.
Quat TwistAbout(const Quat& rotation, const Vec3& axis) {
  float along = glm::dot(Vec3(rotation.x, rotation.y, rotation.z), axis);
  Quat twist(rotation.w, axis.x * along, axis.y * along, axis.z * along);
  float length = glm::length(twist);
  return length > 1e-6f ? twist / length : Quat(1, 0, 0, 0);
}

// In a corner only the way along both walls is left, or none if that leads off the ground by more
// than `mostRise`.
void TurnAtCorner(Vec3& velocity, const Vec3& wall, std::span<const Vec3> earlierWalls,
                  const Vec3& ground, float mostRise) {
  for (const Vec3& earlier : earlierWalls) {
    if (glm::dot(velocity, earlier) >= -1e-5f) continue;
    Vec3 crease = Unit(glm::cross(earlier, wall));
    velocity = crease * glm::dot(velocity, crease);
    for (const Vec3& other : earlierWalls)
      if (&other != &earlier && glm::dot(velocity, other) < -1e-5f) velocity = Vec3(0);
    if (std::abs(glm::dot(velocity, ground)) > mostRise) velocity = Vec3(0);
  }
}

}  // namespace

MotorStep::MotorStep(Motor& motor, Found& found)
    : _motor(&motor), _state(motor._state.get()), _found(found) {}

// A problem that repeats in every step is logged only once.
void MotorStep::Complain(const std::string& text, const Object* about) {
  if (_state->lastError == text) return;
  _state->lastError = text;
  Log::Error(text, about);
}

// False when the callback threw: then nothing that it has changed counts.
template <class Call>
bool MotorStep::Ask(Call&& call) {
  if (!_state->controllerComponent) return false;
  try {
    call(*_state->controller);
    return true;
  } catch (const std::exception& error) {
    Complain(error.what(), _state->controllerComponent.Get());
  } catch (...) {
    Complain("something unknown was thrown", _state->controllerComponent.Get());
  }
  return false;
}

void MotorStep::Carry(const Mover& mover, const Vec3& goal, const Quat& turn) {
  if (_motor->SolvesMovement()) {
    TakeCapsule();
    _room = kRoomWhileCarried;
    _without = &mover;
    const Vec3 way = goal - _state->pose.position;
    Gather(way);
    MoveSwept(way);
  } else {
    _state->pose.position = goal;
  }
  _state->pose.rotation = glm::normalize(TwistAbout(turn, _motor->Up()) * _state->pose.rotation);
}

// ---- what is around a motor

void MotorStep::TakeCapsule() {
  const CapsuleCollider& capsule = *_state->capsule;
  CollisionWorld::Get().Flush();  // its size may have changed just now
  _up = _state->pose.rotation * Vec3(0, 1, 0);
  float scale = 1;
  if (const ColliderShape* shape = capsule.Shape(); shape && capsule.Radius() > 0)
    scale = shape->radius / capsule.Radius();
  _radius = capsule.Radius() * scale;
  float half = std::max(0.0f, capsule.Height() * scale / 2 - _radius);
  Vec3 center = _up * (capsule.Center().y * scale);
  _toLower = center - _up * half;
  _toUpper = center + _up * half;
  _leastUp = std::cos(_motor->MaxSlope() * kDegreesToRadians) - 1e-5f;
}

// Collects what is around the motor's way, with some room beside it.
void MotorStep::Gather(const Vec3& way) {
  _found.obstacles.clear();
  _found.triangles.clear();
  CollisionWorld& world = CollisionWorld::Get();
  world.Flush();
  const Vec3& position = _state->pose.position;
  Vec3 low = position + glm::min(_toLower, _toUpper) - (_radius + kSkin);
  Vec3 high = position + glm::max(_toLower, _toUpper) + (_radius + kSkin);
  _gatheredLow = glm::min(low, low + way) - _room;
  _gatheredHigh = glm::max(high, high + way) + _room;
  Motor& motor = *_motor;
  int layer = motor.Owner().Layer();
  auto visit = [&](ColliderShape& shape) {
    if (shape.isTrigger || !shape.Overlaps(_gatheredLow, _gatheredHigh) ||
        !Layers::Meet(layer, shape.Layer()) || shape.IsCarriedBy(motor))
      return;
    if (ColliderCarrier* carrier = shape.carrier.Get()) {
      if (carrier->IsFree() || ColliderCarrier::DoPass(carrier, &motor)) return;
      // Shots hit, but don't push: whatever moves this far in one step is no obstacle.
      Vec3 moved = shape.Center() - shape.stepStart;
      if (!carrier->IsMotor() && SquaredLength(moved) > _radius * _radius &&
          !shape.object.GetInParents<Mover>())
        return;
    }
    if (_without && shape.object.GetTransform().IsBelow(_without->GetTransform())) return;
    if (!motor.Feels(shape.collider)) return;
    if (shape.kind != ColliderShape::Kind::Triangles) {
      _found.obstacles.push_back({&shape, -1, shape.low, shape.high});
      return;
    }
    shape.ForEachTriangle(_gatheredLow, _gatheredHigh, [&](const Triangle& triangle) {
      const Triangle placed = shape.box.ToWorld(triangle);
      _found.obstacles.push_back({&shape, static_cast<int>(_found.triangles.size()),
                                  glm::min(glm::min(placed.a, placed.b), placed.c),
                                  glm::max(glm::max(placed.a, placed.b), placed.c)});
      _found.triangles.push_back(placed);
    });
  };
  world.VisitAll(*_state->capsule->Shape(), _gatheredLow, _gatheredHigh, visit);
}

// The way may turn at a wall and leave the area that was searched.
void MotorStep::GatherMore(const Vec3& way) {
  Vec3 position = _state->pose.position;
  float reach = _radius + kSkin + _room * 0.75f;
  Vec3 low = position + glm::min(_toLower, _toUpper) + glm::min(way, Vec3(0)) - reach;
  Vec3 high = position + glm::max(_toLower, _toUpper) + glm::max(way, Vec3(0)) + reach;
  if (!glm::all(glm::greaterThanEqual(low, _gatheredLow)) ||
      !glm::all(glm::lessThanEqual(high, _gatheredHigh)))
    Gather(way);
}

Gap MotorStep::GapTo(const Obstacle& obstacle, const Vec3& shift) const {
  Vec3 from = _state->pose.position + shift;
  if (obstacle.triangle >= 0)
    return RoundToTriangle(from + _toLower, from + _toUpper, _radius,
                           _found.triangles[static_cast<size_t>(obstacle.triangle)]);
  return obstacle.shape->GapToRound(from + _toLower, from + _toUpper, _radius, 1);
}

// Every obstacle is convex, so that its distance along a straight way is convex, too, and the
// tangent never leads past the first touch.
bool MotorStep::Sweep(const Vec3& shift, const Vec3& way, float length, float keep,
                      Hit& hit) const {
  Vec3 start = _state->pose.position + shift, end = start + way * length;
  Vec3 low =
      glm::min(glm::min(start, end) + _toLower, glm::min(start, end) + _toUpper) - (_radius + keep);
  Vec3 high =
      glm::max(glm::max(start, end) + _toLower, glm::max(start, end) + _toUpper) + (_radius + keep);
  hit.distance = length;
  hit.obstacle = nullptr;
  for (const Obstacle& obstacle : _found.obstacles) {
    if (!BoxesTouch(obstacle.low, obstacle.high, low, high)) continue;
    float at = 0;
    for (int round = 0; round < 32; ++round) {
      Gap gap = GapTo(obstacle, shift + way * at);
      float left = gap.distance - keep;
      float approach = -glm::dot(gap.normal, way);
      if (approach < 1e-4f || !std::isfinite(left)) break;
      if (left < kClose) {
        hit = {at, gap, &obstacle};
        break;
      }
      at += left / approach;
      if (at >= hit.distance) break;
    }
  }
  return hit.obstacle != nullptr;
}

MotorStep::Surface MotorStep::SurfaceBelow(const Vec3& point, float depth) const {
  Surface surface;
  surface.depth = depth;
  for (const Obstacle& obstacle : _found.obstacles) {
    float distance = surface.depth;
    Vec3 normal;
    if (obstacle.triangle >= 0) {
      const Triangle& triangle = _found.triangles[static_cast<size_t>(obstacle.triangle)];
      if (!RayToTriangle(point, -_up, triangle, distance)) continue;
      normal = triangle.normal;
    } else if (!obstacle.shape->Raycast(point, -_up, distance, normal)) {
      continue;
    }
    surface = {true, distance, normal, obstacle.shape->Layer()};
  }
  return surface;
}

bool MotorStep::IsStandable(const Vec3& normal, int layer) const {
  return glm::dot(normal, _up) >= _leastUp && _motor->StableGroundLayers().Has(layer);
}

void MotorStep::Run(float delta) {
  Motor& motor = *_motor;
  Motor::State& state = *_state;
  Ask([&](IMotorController& controller) { controller.BeforeUpdate(delta); });
  if (!state.isListed) return;  // switched off in the callback

  LookAhead(delta);
  if (state.moveTo) MoveAsAsked();
  state.previousGround = state.ground;
  LoseGround();
  if (motor.SolvesMovement())
    PushOut();
  else
    FeelAround();
  Ref<Mover> lastMover = state.mover;
  UpdateGround(delta);
  UpdateRotation(delta);
  Vec3 velocity = NewVelocity(delta);
  if (!state.isListed) return;
  state.speedBeforeContact = velocity;
  if (motor.SolvesMovement())
    Slide(velocity, delta);
  else
    state.pose.position += velocity * delta;
  // A character that leaves a mover takes the mover's speed along. In this step it was already
  // carried.
  if (Mover* left = lastMover.Get();
      left && (state.mover.Get() != left || state.IsKeptOffGround())) {
    velocity += left->VelocityAt(state.pose.position);
    state.mover = nullptr;
  }
  state.baseVelocity = velocity;
  Ask([&](IMotorController& controller) { controller.AfterUpdate(delta); });
  if (state.isListed) state.pose.Write(motor.GetTransform());
}

// Gathers what is around the way that it will probably take.
void MotorStep::LookAhead(float delta) {
  TakeCapsule();
  // Fast runners look further down, so that they keep to a slope.
  Vec3 expected = _state->baseVelocity * delta;
  _probe = std::max({_radius, _motor->MaxStepHeight(), glm::length(expected) * 0.5f});
  _room = _probe + kRoomBeside;
  if (_state->moveTo) expected += *_state->moveTo - _state->pose.position;
  Gather(expected);
}

void MotorStep::MoveAsAsked() {
  Vec3 way = *_state->moveTo - _state->pose.position;
  _state->moveTo.reset();
  if (_motor->SolvesMovement())
    MoveSwept(way);
  else
    _state->pose.position += way;
}

void MotorStep::UpdateGround(float delta) {
  _state->mover = nullptr;
  if (!_motor->UsesGrounding()) return;
  if (!_state->IsKeptOffGround()) ProbeGround(delta);
  Ask([&](IMotorController& controller) { controller.PostGrounding(delta); });
}

void MotorStep::UpdateRotation(float delta) {
  StepPose& pose = _state->pose;
  Quat rotation = pose.rotation;
  if (!Ask([&](IMotorController& controller) { controller.UpdateRotation(rotation, delta); }) ||
      rotation == pose.rotation)
    return;
  if (!IsFinite(rotation) || glm::length(rotation) < 1e-6f)
    return Complain("a rotation that is not finite is refused", _motor);
  pose.rotation = glm::normalize(rotation);
  TakeCapsule();
}

Vec3 MotorStep::NewVelocity(float delta) {
  Vec3 velocity = _state->baseVelocity;
  if (!Ask([&](IMotorController& controller) { controller.UpdateVelocity(velocity, delta); }))
    return _state->baseVelocity;
  if (IsFinite(velocity)) return velocity;
  Complain("a velocity that is not finite is refused", _motor);
  return _state->baseVelocity;
}

// Everything the capsule nearly touches where it is now.
void MotorStep::FeelAround() {
  _found.near.clear();
  const Vec3& position = _state->pose.position;
  float reach = _radius + 2 * kSkin;
  Vec3 low = position + glm::min(_toLower, _toUpper) - reach;
  Vec3 high = position + glm::max(_toLower, _toUpper) + reach;
  for (size_t i = 0; i < _found.obstacles.size(); ++i)
    if (BoxesTouch(_found.obstacles[i].low, _found.obstacles[i].high, low, high))
      _found.near.push_back({i, GapTo(_found.obstacles[i], Vec3(0))});
}

void MotorStep::PushOut() {
  for (int round = 0; round < 4; ++round) {
    FeelAround();
    bool isFree = true;
    for (const Near& near : _found.near) {
      if (near.gap.distance >= 0) continue;
      // An earlier push may have helped here, too.
      Gap gap = isFree ? near.gap : GapTo(_found.obstacles[near.obstacle], Vec3(0));
      if (gap.distance >= 0) continue;
      _state->pose.position += gap.normal * (kSkin - gap.distance);
      isFree = false;
    }
    if (isFree) return;
  }
  FeelAround();
  for (size_t i = 0; i < _found.near.size(); ++i) {
    if (_found.near[i].gap.distance >= 0) continue;
    Collider& collider = _found.obstacles[_found.near[i].obstacle].shape->collider;
    Ask([&](IMotorController& controller) { controller.DiscreteCollision(collider); });
  }
}

void MotorStep::MoveSwept(const Vec3& way) {
  float length = glm::length(way);
  if (length < 1e-7f) return;
  Vec3 direction = way / length;
  for (int slide = 0; slide < 4 && length > 1e-6f; ++slide) {
    GatherMore(direction * length);
    Hit hit;
    bool isBlocked = Sweep(Vec3(0), direction, length, kBlock, hit);
    _state->pose.position += direction * hit.distance;
    if (!isBlocked) return;
    Vec3 rest = ProjectOnPlane(direction * (length - hit.distance), hit.gap.normal);
    if (glm::dot(rest, way) <= 0) return;
    length = glm::length(rest);
    if (length > 1e-6f) direction = rest / length;
  }
}

// ---- ground

void MotorStep::ProbeGround(float delta) {
  Motor::State& state = *_state;
  const bool wasStable = state.previousGround.stable;
  const Vec3 before = state.pose.position;
  float drop = 0;
  if (!IsSettled() && !DropToGround(wasStable ? _probe : kAirProbe, drop)) return;

  const ColliderShape* stood = JudgeUnderfoot(wasStable);
  if (!state.ground.stable) state.pose.position = before;
  if (!state.ground.stable && drop > kAirProbe + kClose) return LoseGround();
  for (size_t i = 0; i < _found.underfoot.size(); ++i)
    Ask([&](IMotorController& controller) { controller.GroundHit(_found.underfoot[i]); });
  // A callback may have forced the character off the ground.
  if (state.IsKeptOffGround()) return LoseGround();
  if (!state.ground.stable) return;
  if (!wasStable) {
    Vec3 level = ProjectOnPlane(state.baseVelocity, _up);
    state.baseVelocity = _motor->TangentToSurface(level, state.ground.normal) * glm::length(level);
  }
  StandOn(stood, delta);
}

// Whether it is already as high above the ground as it should be.
bool MotorStep::IsSettled() const {
  return std::ranges::any_of(_found.near, [&](const Near& near) {
    return std::abs(near.gap.distance - kSkin) < kSettled && glm::dot(near.gap.normal, _up) > 0.1f;
  });
}

// Lowers the capsule onto what is below; false if there is nothing within reach. This can also lift
// it, when something has pushed it closer to the ground than it should be.
bool MotorStep::DropToGround(float reach, float& drop) {
  Hit hit;
  if (!Sweep(Vec3(0), -_up, reach + kSkin, kSkin, hit)) return false;
  drop = hit.distance;
  float rise =
      std::max(0.0f, kSkin - hit.gap.distance) / std::max(0.2f, glm::dot(hit.gap.normal, _up));
  if (drop > kSettled || rise > kSettled)
    _state->pose.position += _up * (drop > kSettled ? -drop : rise);
  FeelAround();
  return true;
}

// Judges every surface underfoot and returns the best one.
const ColliderShape* MotorStep::JudgeUnderfoot(bool wasStable) {
  _found.underfoot.clear();
  const ColliderShape* best = nullptr;
  for (const Near& near : _found.near) {
    const Obstacle& obstacle = _found.obstacles[near.obstacle];
    const Gap& gap = near.gap;
    if (gap.distance > kSkin + 3 * kClose || glm::dot(gap.normal, _up) < 0.01f) continue;
    bool wasBetter = _state->ground.stable;
    JudgeGround(obstacle, gap, wasStable);
    if (!best || (_state->ground.stable && !wasBetter)) best = obstacle.shape;
    Collider& collider = obstacle.shape->collider;
    if (std::ranges::none_of(_found.underfoot,
                             [&](const MotorHit& known) { return &known.collider == &collider; }))
      _found.underfoot.push_back({collider, gap.point, gap.normal});
  }
  return best;
}

void MotorStep::LoseGround() {
  _state->ground = GroundReport();
  _state->ground.normal = _up;
}

void MotorStep::JudgeGround(const Obstacle& obstacle, const Gap& gap, bool wasStable) {
  GroundReport& ground = _state->ground;
  int layer = obstacle.shape->Layer();
  Vec3 normal = gap.normal;
  bool isStable = false;
  if (gap.onFace) {
    isStable = IsStandable(normal, layer);
  } else {
    // On an edge it stands as long as there is ground below its axis, or also beyond it: the gap
    // between two keys carries.
    float depth = _radius + kSkin + (wasStable ? _motor->MaxStepHeight() : kEdgeDepth);
    Vec3 side = ProjectOnPlane(LowerEnd() - gap.point, _up);
    Surface below = SurfaceBelow(LowerEnd(), depth);
    if (!below.found && SquaredLength(side) > 1e-10f)
      below = SurfaceBelow(LowerEnd() + Unit(side) * (_radius * kBeyondEdge), depth);
    if (below.found && IsStandable(below.normal, below.layer)) {
      isStable = true;
      normal = below.normal;
    }
  }
  // Rising past something is no landing.
  if (!wasStable && glm::dot(_state->baseVelocity, normal) > kRisingSpeed) isStable = false;
  bool isBetter =
      !ground.any || (isStable && !ground.stable) ||
      (isStable == ground.stable && glm::dot(normal, _up) > glm::dot(ground.normal, _up) + 1e-4f);
  if (!isBetter) return;
  ground.any = true;
  ground.stable = isStable;
  ground.normal = normal;
}

void MotorStep::StandOn(const ColliderShape* shape, float delta) {
  Motor::State& state = *_state;
  const MotorSystem& system = MotorSystem::Get();
  if (system.movers.empty() || !shape) return;
  if (state.groundCollider != shape->collider.Id() || state.moversSeen != system.moversVersion) {
    state.groundCollider = shape->collider.Id();
    state.moversSeen = system.moversVersion;
    state.groundMover = shape->object.GetInParents<Mover>();
  }
  Ref<Mover> mover = state.groundMover;
  state.mover = mover;
  if (!mover || state.previousGround.stable) return;
  // Landed on a mover: from now on speed is relative to it, and it has moved in this step
  // while the character was still in the air.
  Vec3 speed = mover->VelocityAt(state.pose.position);
  state.baseVelocity -= ProjectOnPlane(speed, state.ground.normal);
  if (_motor->SolvesMovement()) MoveSwept(ProjectOnPlane(speed, state.ground.normal) * delta);
}

// ---- moving

void MotorStep::Slide(Vec3& velocity, float delta) {
  Motor::State& state = *_state;
  const bool follows = state.ground.stable && !state.IsKeptOffGround();
  Vec3 ground = state.ground.normal;
  if (follows) velocity = AlongGround(velocity, ground);

  float time = delta;
  Vec3 walls[3];
  size_t wallCount = 0;
  for (int slide = 0; slide < kMostSlides && time > 1e-7f; ++slide) {
    float speed = glm::length(velocity);
    if (speed * time < 1e-7f) break;
    GatherMore(velocity * time);
    Vec3 way = velocity / speed;
    Hit hit;
    bool isBlocked = Sweep(Vec3(0), way, speed * time, kBlock, hit);
    state.pose.position += way * hit.distance;
    time -= hit.distance / speed;
    if (!isBlocked) break;

    Vec3 normal = hit.gap.normal;
    const bool isStandable = AskIfStandable(hit);
    if (follows && isStandable) {
      ground = normal;
      velocity = AlongGround(velocity, ground);
      continue;
    }
    float done = 0;
    if (follows && _motor->ClimbsSteps() && StepUp(way, speed * time, done)) {
      time -= done / speed;
      continue;
    }
    if (follows) {
      // A wall: the rest of the way stays on the ground.
      Vec3 level = Unit(ProjectOnPlane(normal, ground));
      if (level != Vec3(0)) normal = level;
    }
    const Vec3 before = velocity;
    velocity -= normal * glm::dot(velocity, normal);
    if (!follows && (isStandable || !hit.gap.onFace))
      SlipOver(velocity, before, normal, isStandable);
    TurnAtCorner(velocity, normal, {walls, wallCount}, ground, follows ? 1e-3f * speed : INFINITY);
    if (wallCount < std::size(walls)) walls[wallCount++] = normal;
  }
}

// Turns a velocity into the ground's plane without losing speed on the way up or down.
Vec3 MotorStep::AlongGround(const Vec3& velocity, const Vec3& ground) const {
  Vec3 tangent = _motor->TangentToSurface(velocity, ground);
  float level = glm::length(ProjectOnPlane(velocity, _up));
  return tangent * std::max(level, glm::dot(velocity, tangent));
}

bool MotorStep::AskIfStandable(const Hit& hit) {
  const ColliderShape& shape = *hit.obstacle->shape;
  const MotorHit found{shape.collider, hit.gap.point, hit.gap.normal};
  const bool isStandable =
      IsStandable(hit.gap.normal, shape.Layer()) && (hit.gap.onFace || !_motor->ClimbsSteps());
  Ask([&](IMotorController& controller) { controller.MovementHit(found); });
  bool answer = isStandable;
  return Ask([&](IMotorController& controller) { controller.HitStability(found, answer); })
             ? answer
             : isStandable;
}

// A character that meets an edge or the ground in the air slips over it: a fall does not turn into
// a run, nor a run into a leap at an edge.
void MotorStep::SlipOver(Vec3& velocity, const Vec3& before, const Vec3& normal,
                         bool isGround) const {
  const float mostUp = std::max(glm::dot(before, _up), kEdgeSpeed);
  const float excess = glm::dot(velocity, _up) - mostUp;
  const Vec3 climb = Unit(ProjectOnPlane(_up, normal));
  if (!isGround && excess > 0 && climb != Vec3(0))
    velocity -= climb * (excess / glm::dot(climb, _up));
  const float level = glm::length(ProjectOnPlane(velocity, _up));
  const float mostLevel = std::max(glm::length(ProjectOnPlane(before, _up)), kEdgeSpeed);
  if (level > mostLevel) velocity *= mostLevel / level;
}

// Up, ahead and down again. What it lands on must not be higher than a step, and deep enough.
bool MotorStep::StepUp(const Vec3& way, float length, float& done) {
  float most = _motor->MaxStepHeight();
  Vec3 ahead = Unit(ProjectOnPlane(way, _up));
  if (most <= 0 || ahead == Vec3(0)) return false;
  Hit hit;
  Sweep(Vec3(0), _up, most, kBlock, hit);
  Vec3 raised = _up * hit.distance;
  Sweep(raised, ahead, length, kBlock, hit);
  if (hit.distance < 1e-5f) return false;
  float forward = hit.distance;
  Vec3 over = raised + ahead * forward;
  float feet = glm::dot(LowerEnd(), _up) - _radius - kSkin;
  if (Sweep(over, -_up, glm::length(raised), kSkin, hit)) {
    if (glm::dot(hit.gap.point, _up) - feet > most + 1e-3f) return false;
    int layer = hit.obstacle->shape->Layer();
    if (hit.gap.onFace) {
      if (!IsStandable(hit.gap.normal, layer)) return false;
    } else {
      Vec3 above = hit.gap.point + ahead * std::max(_motor->MinStepDepth(), 1e-3f) + _up * 0.05f;
      Surface top = SurfaceBelow(above, 0.15f);
      if (!top.found || !IsStandable(top.normal, top.layer)) return false;
    }
  }
  _state->pose.position += over - _up * hit.distance;
  done = forward;
  return true;
}
