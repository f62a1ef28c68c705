#pragma once

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/maths.h"

// What a navigation mesh is made from: triangles, wound so that the ground faces up.
struct NavigationSource {
  struct Link {
    Vec3 start, end;
    std::string name;  // of its object, for messages
  };
  std::vector<Vec3> corners;  // three for each triangle
  std::vector<Link> links;
  Vec3 center{0, 0, 0};  // what is too far from here is left out of an endless world

  float radius = 0.3f, height = 1.7f, slopeLimit = 60, stepHeight = 0.3f, cellSize = 0.15f;
};

// A baked mesh. It is made on a thread of its own, never changes after that, and is read by the
// main thread.
class NavigationData {
 public:
  static std::shared_ptr<NavigationData> Bake(NavigationSource source,
                                              const std::atomic<bool>& cancelled);
  ~NavigationData();

  struct Place {
    dtPolyRef polygon = 0;
    Vec3 position{0, 0, 0};
  };
  std::optional<Place> Nearest(const Vec3& point, const Vec3& halfExtents) const;
  // The nearest place on the mesh, however far away it is.
  std::optional<Place> Nearest(const Vec3& point) const;
  // The nearest place that can be reached from this polygon.
  std::optional<Place> NearestReachable(const Vec3& point, dtPolyRef from) const;
  bool AreJoined(dtPolyRef first, dtPolyRef second) const;

  const dtNavMesh& Mesh() const { return *_mesh; }
  dtNavMeshQuery& Query() const { return *_query; }
  const dtQueryFilter& Filter() const { return _filter; }
  const NavigationSource::Link& LinkOf(dtPolyRef polygon) const;

  bool HasGround() const { return _hasGround; }
  const std::vector<std::string>& LinksLeftOut() const { return _linksLeftOut; }

 private:
  NavigationData() = default;
  void FindIslands();
  int IslandOf(dtPolyRef polygon) const;

  dtNavMesh* _mesh = nullptr;
  dtNavMeshQuery* _query = nullptr;
  dtQueryFilter _filter;
  std::vector<NavigationSource::Link> _links;
  std::vector<std::string> _linksLeftOut;
  std::vector<std::vector<int>> _islands;  // by tile and polygon
  bool _hasGround = false;
  float _reach = 0;  // no two points of the mesh are further apart
};
