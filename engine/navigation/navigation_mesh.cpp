/*
 * Gathers the solid colliders and the links on the main thread, bakes them on a thread of its own
 * and swaps the result in. A request only sets a flag. Frame, which the navigation world calls,
 * first takes over a finished job and then starts the wanted one, so a single bake runs at a time
 * and queries use the old data meanwhile.
 */
#include "engine/navigation/navigation_mesh.h"

#include <atomic>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/navigation/collider_triangles.h"
#include "engine/navigation/navigation_data.h"
#include "engine/navigation/navigation_link.h"
#include "engine/physics/collider.h"
#include "engine/scene/scenes.h"

REGISTER_TYPE(NavigationMesh, "NavigationMesh", Component);
REGISTER_TYPE(NavigationLink, "NavigationLink", Component);

namespace {
RunStatic<Ref<NavigationMesh>> s_current;
}

// One bake on a thread of its own.
struct NavigationMesh::Job {
  explicit Job(NavigationSource source)
      : thread([this, own = std::move(source)]() mutable {
          data = NavigationData::Bake(std::move(own), cancelled);
          // Set after the data: Frame reads the data only once it sees this.
          isDone = true;
        }) {}
  ~Job() {
    cancelled = true;
    // The thread writes to this object, so it has to end first.
    thread.join();
  }

  std::atomic<bool> cancelled = false, isDone = false;
  std::shared_ptr<NavigationData> data;
  // Declared last, so that the flags and the data exist before the thread starts and uses them.
  std::thread thread;
};

void NavigationLink::Describe(Fields& fields) {
  fields("start", _start);
  fields("end", _end);
}

// Defined here, where Job is complete, as the unique_ptr must be able to delete it.
NavigationMesh::NavigationMesh() = default;
NavigationMesh::~NavigationMesh() = default;

void NavigationMesh::Describe(Fields& fields) {
  fields("layers", _layers);
  fields("radius", _radius);
  fields("height", _height);
  fields("slopeLimit", _slopeLimit);
  fields("stepHeight", _stepHeight);
  fields("cellSize", _cellSize);
}

void NavigationMesh::OnStart() {
  *s_current = this;
  Bake();
}

void NavigationMesh::OnDestroy() { _job.reset(); }

Ref<NavigationMesh> NavigationMesh::Current() { return *s_current; }

void NavigationMesh::Bake() { _wantsBake = true; }

void NavigationMesh::Frame() {
  if (_job && _job->isDone) {
    _data = std::move(_job->data);
    _job.reset();
    for (const std::string& link : _data->LinksLeftOut())
      Log::Write(LogLevel::Error, "left out: an end is more than 1 unit off the walkable ground",
                 link);
    if (!_data->HasGround()) Log::Error("there is no walkable ground", this);
    // Raised after the swap, so that a listener finds the new mesh.
    ready.Raise();
  }
  // A request made during a bake waits here, and several become one.
  if (_wantsBake && !_job) Begin();
}

void NavigationMesh::Begin() {
  _wantsBake = false;
  NavigationSource source;
  source.center = GetTransform().Position();
  source.radius = std::max(_radius, 0.01f);
  source.height = std::max(_height, 0.1f);
  source.slopeLimit = _slopeLimit;
  source.stepHeight = std::max(_stepHeight, 0.0f);
  // A cellSize of 0 becomes 0.03.
  source.cellSize = std::max(_cellSize, 0.03f);
  for (const Ref<Collider>& collider : Scenes::FindAll<Collider>())
    if (collider->IsEnabled() && !collider->IsTrigger() && !collider->Carrier() &&
        _layers.Has(collider->Owner().Layer()))
      AddTriangles(*collider, source.corners);
  for (const Ref<NavigationLink>& link : Scenes::FindAll<NavigationLink>()) {
    if (!link->IsEnabled()) continue;
    Transform& own = link->GetTransform();
    source.links.push_back({(link->Start() ? *link->Start() : own).Position(),
                            (link->End() ? *link->End() : own).Position(),
                            link->Owner().PathInScene()});
  }
  _job = std::make_unique<Job>(std::move(source));
}

std::optional<Vec3> NavigationMesh::Nearest(const Vec3& point, float radius) const {
  if (!_data) return std::nullopt;
  auto place = _data->Nearest(point, Vec3(radius));
  // The search box is a cube, whose corners lie 8.66 away for a radius of 5. This cuts it down to
  // a sphere.
  if (!place || glm::distance(place->position, point) > radius) return std::nullopt;
  return place->position;
}
