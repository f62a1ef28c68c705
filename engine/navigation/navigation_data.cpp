/*
 * Bakes triangles into a tiled Detour mesh and answers place and connection queries on it. A Baker
 * cuts the world into tiles, runs Recast on them and fills one dtNavMesh. Link ends can be snapped
 * only to a finished mesh, so tiles where links start are then built a second time. FindIslands
 * comes last because its numbers, which NearestReachable relies on, must also count the links. An
 * empty or cancelled bake gives data without a mesh.
 */
#include "engine/navigation/navigation_data.h"

#include <DetourCommon.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace {

// Cells along a tile's side without its border: at a cell size of 0.1 a tile is 25.6 wide.
constexpr int kTileCells = 256;
constexpr int kMostTiles = 1 << 12;
// With 32-bit references this leaves 10 bits for the salt, the fewest that dtNavMesh::init
// accepts.
constexpr int kPlaceBits = 22;  // of a polygon reference: which tile, and which polygon in it
constexpr int kMostNodes = 16384;
constexpr float kFarthestLinkEnd = 1;
constexpr unsigned short kWalkable = 1;

// Lets a unique_ptr free a Recast object with Recast's own function, so early returns leak
// nothing.
template <class T, void (*Free)(T*)>
struct Freed {
  void operator()(T* thing) const { Free(thing); }
};
template <class T, void (*Free)(T*)>
using Own = std::unique_ptr<T, Freed<T, Free>>;
using HeightField = Own<rcHeightfield, rcFreeHeightField>;
using CompactField = Own<rcCompactHeightfield, rcFreeCompactHeightfield>;
using Contours = Own<rcContourSet, rcFreeContourSet>;
using PolyMesh = Own<rcPolyMesh, rcFreePolyMesh>;
using DetailMesh = Own<rcPolyMeshDetail, rcFreePolyMeshDetail>;

// One square tile of the baked world.
struct Tile {
  int x = 0, z = 0;
  // Each entry is the index of a triangle's first corner in the source, so it is a multiple of 3.
  std::vector<int> triangles;
  // Null where there is nothing to walk on. Kept after Run, since AddLinks builds the tile's data
  // from it again.
  PolyMesh polygons;
  DetailMesh detail;
};

// Holds references to the source and the cancel flag, which must outlive it. Run must come before
// AddLinks, which needs the tiles and settings it leaves behind.
class Baker {
 public:
  Baker(const NavigationSource& source, const std::atomic<bool>& cancelled)
      : _source(source), _cancelled(cancelled) {}

  dtNavMesh* Run(Bounds& bounds) {
    SetUp(bounds);
    if (_tiles.empty()) return nullptr;
    for (Tile& tile : _tiles) {
      // Looked at between tiles only, so a cancelled bake still finishes the tile in work.
      if (_cancelled) return nullptr;
      Build(tile);
    }
    dtNavMeshParams params = {};
    rcVcopy(params.orig, _config.bmin);
    params.tileWidth = params.tileHeight = _tileWidth;
    // The fewest bits that can number all tiles; the polygons get the rest. Five tiles take 3
    // bits, which gives room for 8 tiles of 1 << 19 polygons.
    int tileBits = 0;
    while (size_t{1} << tileBits < _tiles.size()) ++tileBits;
    params.maxTiles = 1 << tileBits;
    params.maxPolys = 1 << (kPlaceBits - tileBits);
    dtNavMesh* mesh = dtAllocNavMesh();
    mesh->init(&params);
    for (Tile& tile : _tiles) Add(*mesh, tile, {{}, {}});
    return mesh;
  }

  // Adds the links whose ends stand on the mesh.
  void AddLinks(dtNavMesh& mesh, const std::vector<NavigationSource::Link>& snapped) {
    for (Tile& tile : _tiles) {
      std::vector<unsigned> own;
      // A link belongs to the tile its start stands in, as Detour stores a connection only there.
      for (unsigned i = 0; i < snapped.size(); ++i)
        if (TileAt(snapped[i].start.x, 0) == tile.x && TileAt(snapped[i].start.z, 2) == tile.z)
          own.push_back(i);
      if (own.empty()) continue;
      // Links can't be added to a finished tile, and addTile refuses a place that is taken, so the
      // old tile goes first.
      mesh.removeTile(mesh.getTileRefAt(tile.x, tile.z, 0), nullptr, nullptr);
      Add(mesh, tile, {snapped, own});
    }
  }

 private:
  struct Links {
    std::vector<NavigationSource::Link> all;
    std::vector<unsigned> own;
  };

  int TileAt(float value, int axis) const {
    // The cast alone would round towards zero and put a point just below the origin into tile 0
    // instead of -1.
    return static_cast<int>(std::floor((value - _config.bmin[axis]) / _tileWidth));
  }

  void SetUp(Bounds& bounds) {
    if (_source.corners.empty()) return;
    Vec3 low = _source.corners[0], high = low;
    for (const Vec3& corner : _source.corners) {
      low = glm::min(low, corner);
      high = glm::max(high, corner);
    }
    _tileWidth = _source.cellSize * kTileCells;
    // The side of a square of kMostTiles tiles: 64 * 25.6 = 1638.4 at a cell size of 0.1.
    float widest = _tileWidth * std::sqrt(static_cast<float>(kMostTiles));
    for (int axis : {0, 2}) {
      if (high[axis] - low[axis] < widest) continue;
      // Cuts a world that is too wide to a stretch around the source's center. From 0 to 5000 with
      // the center at 1000, it keeps 180.8 to 1819.2. With the center at 100 the low end stays 0
      // and the high end becomes 1638.4, so the full width is still used.
      low[axis] = std::max(low[axis], _source.center[axis] - widest / 2);
      high[axis] = std::min(high[axis], low[axis] + widest);
    }
    bounds = Bounds::FromMinMax(low, high);
    Configure(low, high);
    // TileAt reads the origin that Configure has just set, so this can't move up.
    SortIntoTiles(TileAt(high.x, 0) + 1, TileAt(high.z, 2) + 1);
  }

  void Configure(const Vec3& low, const Vec3& high) {
    float cell = _source.cellSize;
    _config.cs = cell;
    // Recast stores heights in a limited number of steps, so a very high world needs coarser ones
    // than a third of a cell. The 10 leaves room for what FindGround adds at the top and bottom.
    _config.ch = std::max(cell / 3, (high.y - low.y + 10) / RC_SPAN_MAX_HEIGHT);
    _config.walkableSlopeAngle = _source.slopeLimit;
    // Height and radius round up and the step rounds down, so the mesh doesn't promise more than
    // the agent can do. The 1e-3 absorbs float error: a quotient of 20.0001 stays 20 instead of
    // becoming 21.
    _config.walkableHeight = static_cast<int>(std::ceil(_source.height / _config.ch - 1e-3f));
    _config.walkableClimb = static_cast<int>(std::floor(_source.stepHeight / _config.ch + 1e-3f));
    _config.walkableRadius = static_cast<int>(std::ceil(_source.radius / cell - 1e-3f));
    // Zero leaves long border edges unsplit.
    _config.maxEdgeLen = 0;
    _config.maxSimplificationError = 1.3f;
    // Counted in cells, so a patch of 4 by 4.
    _config.minRegionArea = 16;
    _config.mergeRegionArea = 400;
    _config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    _config.tileSize = kTileCells;
    // The border shows a tile the ground and obstacles just beyond its edge. Without it, erosion
    // and contours would treat the edge as the end of the world, and neighbours wouldn't meet.
    _config.borderSize = _config.walkableRadius + 3;
    _config.width = _config.height = kTileCells + 2 * _config.borderSize;
    _config.detailSampleDist = 6 * cell;
    _config.detailSampleMaxError = _config.ch;
    rcVcopy(_config.bmin, &low.x);
    rcVcopy(_config.bmax, &high.x);
  }

  // Each tile gets the triangles that touch it or its border.
  void SortIntoTiles(int columns, int rows) {
    std::vector<Tile> tiles(static_cast<size_t>(columns) * static_cast<size_t>(rows));
    float border = static_cast<float>(_config.borderSize) * _config.cs;
    for (size_t i = 0; i + 2 < _source.corners.size(); i += 3) {
      const Vec3* corner = &_source.corners[i];
      // Tests the triangle's box, grown by the border. With tiles 25.6 wide and a border of 0.5, a
      // triangle from x = 25.3 to 25.5 reaches 26 and so goes to tiles 0 and 1.
      Vec3 from = glm::min(corner[0], glm::min(corner[1], corner[2])) - border;
      Vec3 to = glm::max(corner[0], glm::max(corner[1], corner[2])) + border;
      // Triangles may lie outside a world that was cut down. The limits keep the index in range,
      // and for one wholly outside the loops don't run.
      int lastX = std::min(TileAt(to.x, 0), columns - 1),
          lastZ = std::min(TileAt(to.z, 2), rows - 1);
      for (int z = std::max(TileAt(from.z, 2), 0); z <= lastZ; ++z)
        for (int x = std::max(TileAt(from.x, 0), 0); x <= lastX; ++x) {
          Tile& tile = tiles[static_cast<size_t>(z * columns + x)];
          tile.x = x;
          tile.z = z;
          tile.triangles.push_back(static_cast<int>(i));
        }
    }
    // Empty tiles are dropped, so a tile's index in _tiles says nothing about its place; x and z
    // do.
    for (Tile& tile : tiles)
      if (!tile.triangles.empty()) _tiles.push_back(std::move(tile));
  }

  // Leaves the tile without polygons where nothing can be walked on.
  void Build(Tile& tile) {
    CompactField ground = FindGround(tile);
    if (!ground) return;
    // Takes away the ground within the agent's radius of walls and edges, so its center may go
    // right up to the mesh's border.
    rcErodeWalkableArea(&_context, _config.walkableRadius, *ground);
    rcBuildLayerRegions(&_context, *ground, _config.borderSize, _config.minRegionArea);
    Contours contours(rcAllocContourSet());
    PolyMesh polygons(rcAllocPolyMesh());
    DetailMesh detail(rcAllocPolyMeshDetail());
    if (!rcBuildContours(&_context, *ground, _config.maxSimplificationError, _config.maxEdgeLen,
                         *contours) ||
        !rcBuildPolyMesh(&_context, *contours, _config.maxVertsPerPoly, *polygons) ||
        polygons->npolys == 0 ||
        !rcBuildPolyMeshDetail(&_context, *polygons, *ground, _config.detailSampleDist,
                               _config.detailSampleMaxError, *detail))
      return;
    // The query filter passes over polygons without a flag, and Recast leaves the flags at zero.
    for (int i = 0; i < polygons->npolys; ++i) polygons->flags[i] = kWalkable;
    // Handed over only once every step has succeeded, so a tile has both meshes or neither.
    // ParamsOf counts on that, as Add checks the polygons alone.
    tile.polygons = std::move(polygons);
    tile.detail = std::move(detail);
  }

  CompactField FindGround(const Tile& tile) {
    rcConfig config = _config;
    float border = static_cast<float>(config.borderSize) * config.cs;
    const int places[] = {tile.x, 0, tile.z};
    // Tile 2 of a world that begins at 0, with tiles 25.6 wide and a border of 0.5, spans 50.7 to
    // 77.3. That is 26.6, or the 266 cells of config.width.
    for (int axis : {0, 2}) {
      float start = _config.bmin[axis] + static_cast<float>(places[axis]) * _tileWidth;
      config.bmin[axis] = start - border;
      config.bmax[axis] = start + _tileWidth + border;
    }
    // Flat ground would otherwise get a box without any height.
    config.bmin[1] -= config.ch;
    config.bmax[1] += _source.height + config.ch;

    HeightField solid(rcAllocHeightfield());
    if (!rcCreateHeightfield(&_context, *solid, config.width, config.height, config.bmin,
                             config.bmax, config.cs, config.ch))
      return nullptr;
    const int order[] = {0, 1, 2};
    for (int first : tile.triangles) {
      const float* corners = &_source.corners[static_cast<size_t>(first)].x;
      // Starts as null for each triangle because rcMarkWalkableTriangles only sets the area of
      // those flat enough. Steep ones are drawn in as well, since they still block the way.
      unsigned char area = RC_NULL_AREA;
      rcMarkWalkableTriangles(&_context, config.walkableSlopeAngle, corners, 3, order, 1, &area);
      rcRasterizeTriangle(&_context, corners, corners + 3, corners + 6, area, *solid,
                          config.walkableClimb);
    }
    // Makes low obstacles within a step's height walkable. The next filter comes second so that
    // these, too, must have enough headroom.
    rcFilterLowHangingWalkableObstacles(&_context, config.walkableClimb, *solid);
    rcFilterWalkableLowHeightSpans(&_context, config.walkableHeight, *solid);

    CompactField ground(rcAllocCompactHeightfield());
    if (!rcBuildCompactHeightfield(&_context, config.walkableHeight, config.walkableClimb, *solid,
                                   *ground))
      return nullptr;
    return ground;
  }

  // Run passes no links, AddLinks those that start in this tile.
  void Add(dtNavMesh& mesh, const Tile& tile, const Links& links) {
    if (!tile.polygons) return;
    std::vector<Vec3> ends;
    for (unsigned link : links.own) {
      ends.push_back(links.all[link].start);
      ends.push_back(links.all[link].end);
    }
    std::vector<float> radii(links.own.size(), 2 * _config.cs);
    std::vector<unsigned short> flags(links.own.size(), kWalkable);
    std::vector<unsigned char> areas(links.own.size(), RC_WALKABLE_AREA);
    // Links can be crossed from either end.
    std::vector<unsigned char> directions(links.own.size(), DT_OFFMESH_CON_BIDIR);

    dtNavMeshCreateParams params = ParamsOf(tile);
    if (!ends.empty()) {
      params.offMeshConVerts = &ends[0].x;
      params.offMeshConRad = radii.data();
      params.offMeshConFlags = flags.data();
      params.offMeshConAreas = areas.data();
      params.offMeshConDir = directions.data();
      params.offMeshConUserID = links.own.data();
      // The arrays above need to last only until dtCreateNavMeshData has copied them.
      params.offMeshConCount = static_cast<int>(links.own.size());
    }
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&params, &data, &size)) return;
    // With this flag the mesh owns the data once it has accepted the tile. After a failure it
    // doesn't, so the data is freed here.
    if (dtStatusFailed(mesh.addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) dtFree(data);
  }

  // The result points into the tile's meshes and is good only while they live.
  dtNavMeshCreateParams ParamsOf(const Tile& tile) const {
    const rcPolyMesh& polygons = *tile.polygons;
    const rcPolyMeshDetail& detail = *tile.detail;
    dtNavMeshCreateParams params = {};
    params.verts = polygons.verts;
    params.vertCount = polygons.nverts;
    params.polys = polygons.polys;
    params.polyAreas = polygons.areas;
    params.polyFlags = polygons.flags;
    params.polyCount = polygons.npolys;
    params.nvp = polygons.nvp;
    params.detailMeshes = detail.meshes;
    params.detailVerts = detail.verts;
    params.detailVertsCount = detail.nverts;
    params.detailTris = detail.tris;
    params.detailTriCount = detail.ntris;
    params.walkableHeight = _source.height;
    params.walkableRadius = _source.radius;
    params.walkableClimb = _source.stepHeight;
    params.tileX = tile.x;
    // Detour's second tile coordinate runs along z.
    params.tileY = tile.z;
    rcVcopy(params.bmin, polygons.bmin);
    rcVcopy(params.bmax, polygons.bmax);
    params.cs = _config.cs;
    params.ch = _config.ch;
    params.buildBvTree = true;
    return params;
  }

  const NavigationSource& _source;
  const std::atomic<bool>& _cancelled;
  rcContext _context{false};
  rcConfig _config = {};
  float _tileWidth = 0;
  std::vector<Tile> _tiles;
};

}  // namespace

std::shared_ptr<NavigationData> NavigationData::Bake(NavigationSource source,
                                                     const std::atomic<bool>& cancelled) {
  std::shared_ptr<NavigationData> data(new NavigationData);
  Baker baker(source, cancelled);
  Bounds bounds;
  data->_mesh = baker.Run(bounds);
  // Without a query Nearest finds nothing, so callers can ask such data too.
  if (!data->_mesh) return data;
  // Longer than the world's diagonal; it tells the growing searches below when to give up.
  data->_reach = glm::length(bounds.Size()) + 1;
  data->_query = dtAllocNavMeshQuery();
  data->_query->init(data->_mesh, kMostNodes);

  std::vector<NavigationSource::Link> snapped;
  for (NavigationSource::Link& link : source.links) {
    auto start = data->Nearest(link.start, Vec3(kFarthestLinkEnd));
    auto end = data->Nearest(link.end, Vec3(kFarthestLinkEnd));
    // The search box reaches 1.73 into its corners, so the distance itself is checked as well.
    if (!start || !end || glm::distance(start->position, link.start) > kFarthestLinkEnd ||
        glm::distance(end->position, link.end) > kFarthestLinkEnd) {
      data->_linksLeftOut.push_back(link.name);
      continue;
    }
    // Both lists grow together, so an index into snapped, which the mesh keeps as the user ID,
    // also finds the link in _links. If the second of three links is left out, the third has index
    // 1 in both.
    snapped.push_back({start->position, end->position, {}});
    data->_links.push_back(std::move(link));
  }
  baker.AddLinks(*data->_mesh, snapped);
  data->FindIslands();
  return data;
}

NavigationData::~NavigationData() {
  dtFreeNavMeshQuery(_query);
  dtFreeNavMesh(_mesh);
}

// The polygon must be a link's own; for ordinary ground Detour returns no connection.
const NavigationSource::Link& NavigationData::LinkOf(dtPolyRef polygon) const {
  return _links.at(_mesh->getOffMeshConnectionByRef(polygon)->userId);
}

std::optional<NavigationData::Place> NavigationData::Nearest(const Vec3& point,
                                                             const Vec3& halfExtents) const {
  Place place;
  if (!_query) return std::nullopt;
  _query->findNearestPoly(&point.x, &halfExtents.x, &_filter, &place.polygon, &place.position.x);
  // Finding nothing is no failure to Detour; it then gives the reference 0.
  if (!place.polygon) return std::nullopt;
  return place;
}

std::optional<NavigationData::Place> NavigationData::Nearest(const Vec3& point) const {
  // Tries small boxes first to keep the usual case cheap. With a reach of 100 the half sizes are
  // 2, 8, 32 and 128.
  for (float size = 2; size < 2 * _reach; size *= 4)
    if (auto place = Nearest(point, Vec3(size))) return place;
  return std::nullopt;
}

// Gives the same number to polygons that are connected, also by links.
void NavigationData::FindIslands() {
  // Holds a parent for each polygon; a root is its own parent, and polygons with the same root are
  // connected.
  std::vector<int> joined;
  auto rootOf = [&](int place) {
    while (joined[static_cast<size_t>(place)] != place) {
      int& next = joined[static_cast<size_t>(place)];
      // Shortens the path on the way up by pointing each visited entry at its grandparent. In the
      // chain 3, 2, 1, entry 3 then points straight at 1.
      next = joined[static_cast<size_t>(next)];
      place = next;
    }
    return place;
  };
  const dtNavMesh& mesh = *_mesh;
  _islands.resize(static_cast<size_t>(mesh.getMaxTiles()));
  // Numbers all polygons before any are joined, because a polygon's links may lead into a tile
  // with a higher index.
  for (int t = 0; t < mesh.getMaxTiles(); ++t) {
    const dtMeshTile* tile = mesh.getTile(t);
    if (!tile->header) continue;
    auto& islands = _islands[static_cast<size_t>(t)];
    islands.resize(static_cast<size_t>(tile->header->polyCount));
    for (int& island : islands) {
      island = static_cast<int>(joined.size());
      joined.push_back(island);
    }
  }
  for (int t = 0; t < mesh.getMaxTiles(); ++t) {
    const dtMeshTile* tile = mesh.getTile(t);
    if (!tile->header) continue;
    for (int p = 0; p < tile->header->polyCount; ++p)
      for (unsigned link = tile->polys[p].firstLink; link != DT_NULL_LINK;
           link = tile->links[link].next) {
        int own = rootOf(_islands[static_cast<size_t>(t)][static_cast<size_t>(p)]);
        // Detour's links cover neighbours in the tile, neighbours across its edge and the link
        // polygons alike. The numbers may be out of date after earlier joins, hence rootOf on both
        // sides.
        int other = rootOf(IslandOf(tile->links[link].ref));
        joined[static_cast<size_t>(own)] = other;
      }
  }
  _hasGround = !joined.empty();
  // With the roots written back, AreJoined needs just one comparison.
  for (auto& islands : _islands)
    for (int& island : islands) island = rootOf(island);
}

// The reference must come from this mesh, as its parts are used directly as indices.
int NavigationData::IslandOf(dtPolyRef polygon) const {
  unsigned salt, tile, place;
  _mesh->decodePolyId(polygon, salt, tile, place);
  return _islands[tile][place];
}

bool NavigationData::AreJoined(dtPolyRef first, dtPolyRef second) const {
  return IslandOf(first) == IslandOf(second);
}

std::optional<NavigationData::Place> NavigationData::NearestReachable(const Vec3& point,
                                                                      dtPolyRef from) const {
  // Detour hands over the polygons in batches, so the best one so far is kept between the calls.
  struct Search : dtPolyQuery {
    const NavigationData& data;
    Vec3 point;
    dtPolyRef from;
    Place best;
    float distance = std::numeric_limits<float>::max();

    Search(const NavigationData& d, const Vec3& p, dtPolyRef f) : data(d), point(p), from(f) {}
    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
      for (int i = 0; i < count; ++i) {
        if (!data.AreJoined(polygons[i], from)) continue;
        Vec3 closest;
        if (dtStatusFailed(
                data._query->closestPointOnPoly(polygons[i], &point.x, &closest.x, nullptr)))
          continue;
        float own = glm::distance(closest, point);
        if (own >= distance) continue;
        distance = own;
        best = {polygons[i], closest};
      }
    }
  };
  // A find is final once it is no farther than the box's half size, for everything that near
  // touches the box. In a box of 4, one at (3.9, 0, 3.9) is 5.5 away and could lose to one 4.5
  // straight ahead, so 16 is tried next. From _reach on, the best find is taken as it is.
  for (float size = 4; size < 4 * _reach; size *= 4) {
    Search search(*this, point, from);
    Vec3 halfExtents(size);
    _query->queryPolygons(&point.x, &halfExtents.x, &_filter, &search);
    // A nearer one may still lie outside the box.
    if (search.best.polygon && (search.distance <= size || size >= _reach)) return search.best;
  }
  return std::nullopt;
}
