/*
 * Gives walking agents their velocity each frame, from the route each one has. Frame first lets
 * the mesh take over a finished bake, then runs the followers, plans for the crowd agents and at
 * last bends the crowd agents' velocities round one another. One budget of plans is passed along,
 * followers first. Steering comes after the planning for the whole crowd, because it reads the
 * wanted velocities of the others.
 */
#include "engine/navigation/navigation_world.h"

#include <DetourCommon.h>
#include <DetourObstacleAvoidance.h>

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/navigation/navigation_data.h"
#include "engine/navigation/route.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/transform.h"

// Bends a velocity round other agents and away from walls.
class DetourAvoidance {
 public:
  static constexpr int kMostOthers = 8, kMostWalls = 8;

  DetourAvoidance() : query(dtAllocObstacleAvoidanceQuery()) {
    query->init(kMostOthers, kMostWalls);
  }
  ~DetourAvoidance() { dtFreeObstacleAvoidanceQuery(query); }
  // The destructor frees the query, so a copy would free it twice.
  DetourAvoidance(const DetourAvoidance&) = delete;

  dtObstacleAvoidanceQuery* query;
  dtLocalBoundary walls;
};

namespace {

constexpr int kPlansPerFrame = 8;
constexpr float kSlowest = 0.2f;  // below, an AI takes it for no velocity at all
constexpr float kArrival = 0.2f;
constexpr float kPushedAway = 1;  // from where it had arrived
constexpr float kAtLink = 0.5f;
constexpr float kFallenOffLink = 3;
constexpr float kAvoidingRange = 4;

struct State {
  std::vector<Ref<PathFollower>> followers;
  std::vector<Ref<CrowdAgent>> agents;
  // One for all agents: Steer resets the query before it fills it.
  std::unique_ptr<DetourAvoidance> avoidance = std::make_unique<DetourAvoidance>();
};
RunStatic<State> s_world;

bool Start() {
  FrameLoop::Add(FrameSlot::Navigation, &NavigationWorld::Frame);
  return true;
}
const EngineModule s_module(StartOrder::Navigation, "navigation", &Start, nullptr);

Vec3 Flat(const Vec3& vector) { return {vector.x, 0, vector.z}; }

// Level unless the next corner is straight above or below.
Vec3 Towards(const Vec3& from, const Vec3& to, float speed) {
  Vec3 way = to - from;
  Vec3 level = Flat(way);
  return Normalized(glm::length(level) > 0.05f ? level : way) * std::max(speed, kSlowest);
}

// Measured to the stretch between the ends: if they are at x 0 and 10, a point at x 12 has a share
// of 1.2, cut to 1, and is 2 away. A line of no length counts as its first point.
float DistanceToLine(const Vec3& point, const Vec3& from, const Vec3& to) {
  Vec3 line = to - from;
  float length = SquaredLength(line);
  float share = length > 0 ? Clamp01(glm::dot(point - from, line) / length) : 0;
  return glm::distance(point, from + line * share);
}

// For agents that walk across links by themselves.
void WalkOverLink(Route& route, const Vec3& position, float speed) {
  if (!route.IsCrossing()) return;
  Route::Link link = *route.NextLink();
  // Height is checked apart, as the two ends of a ladder can be close to each other on the level.
  bool isAcross =
      glm::length(Flat(link.end - position)) < kAtLink && std::abs(link.end.y - position.y) < 1;
  // In seconds: three times what the link takes at this speed, plus 3. A link of 11 units at 3.5
  // gets about 12.4.
  double patience =
      3 + 3 * static_cast<double>(glm::distance(link.start, link.end) / std::max(speed, kSlowest));
  bool hasFailed = DistanceToLine(position, link.start, link.end) > kFallenOffLink ||
                   Clock::Time() - route.CrossingSince() > patience;
  if (!isAcross && !hasFailed) return;
  route.EndCrossing();
  if (hasFailed) route.PlanAnew();
}

bool IsAtLink(const Route& route, const Vec3& position) {
  return route.NextLink() && !route.IsCrossing() &&
         glm::length(Flat(route.Corners().front() - position)) < kAtLink;
}

// A lasting empty pointer, so that the choice between it and a mesh's data stays a reference and
// copies nothing.
const std::shared_ptr<NavigationData>& NoData() {
  static const std::shared_ptr<NavigationData> none;
  return none;
}

}  // namespace

void NavigationWorld::Join(PathFollower& follower) { s_world->followers.push_back(&follower); }
void NavigationWorld::Join(CrowdAgent& agent) { s_world->agents.push_back(&agent); }
// Takes either kind, as ids are compared. Frame loops over these lists, so they must not change
// meanwhile.
void NavigationWorld::Leave(const Component& agent) {
  std::erase_if(s_world->followers, [&](auto& follower) { return follower.Id() == agent.Id(); });
  std::erase_if(s_world->agents, [&](auto& other) { return other.Id() == agent.Id(); });
}

void NavigationWorld::Frame() {
  if (Ref<NavigationMesh> mesh = NavigationMesh::Current()) mesh->Frame();
  int plansLeft = kPlansPerFrame;
  for (auto& follower : s_world->followers) Run(*follower, plansLeft);
  for (auto& agent : s_world->agents) Plan(*agent, plansLeft);
  for (auto& agent : s_world->agents) Steer(*agent, *s_world->avoidance);
}

void NavigationWorld::Run(PathFollower& follower, int& plansLeft) {
  Ref<NavigationMesh> mesh = NavigationMesh::Current();
  Route& route = *follower._route;
  Vec3 position = follower.GetTransform().Position();
  float step = glm::distance(position, follower._lastPosition);
  follower._lastPosition = position;
  WalkOverLink(route, position, follower._maxSpeed);
  route.Update(mesh ? mesh->_data : NoData(), position, plansLeft);
  // Zeroed before the returns below, so that a follower that has no way or has arrived stands
  // still.
  follower._desiredVelocity = {0, 0, 0};
  if (!route.HasWay()) return;
  if (IsAtLink(route, position)) route.Cross();

  // A runner that covers a whole metre per frame never stands exactly on the spot.
  float reach = std::max(kArrival, std::min(step, 1.0f) / 2);
  // With the step capped at 1, reach lies between 0.2 and 0.5. A reached goal stays reached until
  // more than 1 beyond that remains, so with a reach of 0.2 a push to 1.2 changes nothing.
  if (route.Remaining() <= reach)
    follower._reached = true;
  else if (route.Remaining() > reach + kPushedAway)
    follower._reached = false;
  if (follower._reached) return;
  Vec3 next = route.IsCrossing() ? route.NextLink()->end : route.Corners().front();
  follower._desiredVelocity = Towards(position, next, follower._maxSpeed);
  if (follower._movesObject) follower.Move(Clock::Delta());
}

void NavigationWorld::Plan(CrowdAgent& agent, int& plansLeft) {
  Ref<NavigationMesh> mesh = NavigationMesh::Current();
  Route& route = *agent._route;
  Vec3 position = agent.Position();
  if (!agent._traversingLink) WalkOverLink(route, position, agent._maxSpeed);
  route.Update(mesh ? mesh->_data : NoData(), position, plansLeft);
  agent._desiredVelocity = {0, 0, 0};
  if (!route.HasWay() || agent._traversingLink) return;

  if (IsAtLink(route, position)) {
    // Besides being handed over, _linkEnd is the target below while the agent walks across by
    // itself.
    agent._linkStart = route.NextLink()->start;
    agent._linkEnd = route.NextLink()->end;
    route.Cross();
    agent._traversingLink = agent._handsOverLinks && route.IsCrossing();
    if (agent._traversingLink) return;
  }

  float remaining = route.Remaining();
  // Arrival takes two frames: _arrived on the first, _stopped on the second. A stopped agent sets
  // off again only when more than 1.2 remains, instead of 0.2.
  if (remaining > kArrival + (agent._stopped ? kPushedAway : 0)) {
    agent._arrived = agent._stopped = false;
    Vec3 next = route.IsCrossing() ? agent._linkEnd : route.Corners().front();
    agent._desiredVelocity = Towards(position, next, agent._maxSpeed);
  } else if (agent._arrived) {
    agent._stopped = true;  // the arrival could be read for a whole frame
  } else {
    agent._arrived = true;
  }
}

void NavigationWorld::Steer(CrowdAgent& agent, DetourAvoidance& avoidance) {
  Vec3 wanted = agent._desiredVelocity;
  // On a link, avoiding others could push the agent off it.
  if (SquaredLength(Flat(wanted)) == 0 || agent._route->IsCrossing()) return;
  Vec3 position = agent.Position();
  dtObstacleAvoidanceQuery& query = *avoidance.query;
  query.reset();
  int others = 0;
  for (const auto& other : s_world->agents) {
    if (other->Id() == agent.Id() || others == DetourAvoidance::kMostOthers) continue;
    Vec3 place = other->Position();
    if (std::abs(place.y - position.y) > agent._height ||
        glm::length(Flat(place - position)) > kAvoidingRange)
      continue;
    // Detour reads three floats from each pointer and copies them, so a local will do.
    query.addCircle(&place.x, other->_radius, &other->_velocity.x, &other->_desiredVelocity.x);
    ++others;
  }
  if (others == 0) return;  // the way itself keeps clear of walls

  agent._route->AddWalls(avoidance.walls, kAvoidingRange);
  for (int i = 0; i < avoidance.walls.getSegmentCount(); ++i) {
    const float* ends = avoidance.walls.getSegment(i);
    if (dtTriArea2D(&position.x, ends, ends + 3) < 0) continue;  // seen from behind
    query.addSegment(ends, ends + 3);
  }
  // Filled by position, so the order must be that of the struct's fields.
  const dtObstacleAvoidanceParams params = {0.4f, 2, 0.75f, 0.75f, 2.5f, 2.5f, 33, 7, 2, 5};
  Vec3 bent = wanted;
  query.sampleVelocityAdaptive(&position.x, agent._radius, glm::length(wanted), &agent._velocity.x,
                               &wanted.x, &bent.x, &params);
  bent.y = 0;
  // A velocity bent almost to nothing would pass for standing still, so the agent creeps on at 0.2
  // in the direction it wanted, which isn't zero here.
  agent._desiredVelocity = glm::length(bent) < kSlowest ? Normalized(wanted) * kSlowest : bent;
}
