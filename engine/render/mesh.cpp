/*
 * Keeps the arrays of a mesh in _data and marks _device as changed when they are replaced, so that
 * the device's copy can follow. Positions set the vertex count, and the other channels and the
 * triangles are checked against it, so positions go in first. Upload can drop the arrays
 * afterwards; counts, bounds and parts then remain, the channel setters refuse, and SetPositions
 * or Clear starts the mesh afresh. Combine builds a new set of arrays from pieces of other meshes
 * through Joining.
 */
#include "engine/render/mesh.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/mesh_data.h"
#include "engine/render/mesh_device.h"

namespace {

// One counter for all meshes. Comparing it with a remembered number tells that bounds of some mesh
// have changed, but not of which.
RunStatic<uint32_t> s_boundsVersion;

// Getters return references, so an unknown channel or sub-mesh needs an empty array that outlives
// the call.
const std::vector<Vec2> kNoVec2;
const std::vector<uint32_t> kNoIndices;

// Turns normals as the matrix turns surfaces: its inverse transpose, up to a factor, without
// dividing. That factor is the determinant, so mirrored ones are turned back.
glm::mat3 ForNormals(const Mat4& matrix) {
  Vec3 x(matrix[0]), y(matrix[1]), z(matrix[2]);
  // For a scale of 2 along x, the columns become (1, 0, 0), (0, 2, 0) and (0, 0, 2). A normal
  // along (1, 1, 0) turns to (1, 2, 0), which leans away from the stretched axis as the surface
  // does.
  glm::mat3 turned(glm::cross(y, z), glm::cross(z, x), glm::cross(x, y));
  return glm::dot(x, turned[0]) < 0 ? -turned : turned;
}

// Joins pieces of meshes. A channel that one of them has is given to all.
class Joining {
 public:
  Mesh::Data made;

  // Has to see all pieces before the first Append. A channel discovered later would lack values
  // for the vertices already joined and be shorter than the positions.
  void Expect(const Mesh::Data& from) {
    // Only an estimate for reserving: a mesh with 300 vertices and 3 sub-meshes counts 100 for
    // each piece. The caller passes only meshes that have the wanted sub-mesh, so the divisor is
    // not zero.
    _total += from.positions.size() / from.subMeshes.size();
    _hasNormals |= !from.normals.empty();
    _hasColors |= !from.colors.empty();
    for (size_t channel = 0; channel < Mesh::kCoordinateChannels; ++channel) {
      _has2[channel] |= !from.coordinates[channel].empty();
      _has3[channel] |= !from.coordinates3[channel].empty();
    }
  }

  void Reserve() {
    made.positions.reserve(_total);
    if (_hasNormals) made.normals.reserve(_total);
    if (_hasColors) made.colors.reserve(_total);
    for (size_t channel = 0; channel < Mesh::kCoordinateChannels; ++channel) {
      if (_has2[channel]) made.coordinates[channel].reserve(_total);
      if (_has3[channel]) made.coordinates3[channel].reserve(_total);
    }
  }

  // Appends to the last sub-mesh.
  void Append(const Mesh::Data& from, size_t subMesh, const Mat4& matrix) {
    // Must run before positions are appended, because new indices count from the present number of
    // positions. The channels below then take the same _used list, which keeps them as long as the
    // positions.
    ChooseVertices(from, subMesh);
    AppendTriangles(from.subMeshes[subMesh], glm::determinant(glm::mat3(matrix)) < 0);
    for (uint32_t i : _used) made.positions.push_back(Vec3(matrix * Vec4(from.positions[i], 1)));
    const glm::mat3 forNormals = ForNormals(matrix);
    if (!from.normals.empty())
      for (uint32_t i : _used) made.normals.push_back(Normalized(forNormals * from.normals[i]));
    else if (_hasNormals)
      AppendValues(made.normals, from.normals, kUp);
    if (_hasColors) AppendValues(made.colors, from.colors, Color::White);
    for (size_t channel = 0; channel < Mesh::kCoordinateChannels; ++channel) {
      const auto& flat = from.coordinates[channel];
      const auto& deep = from.coordinates3[channel];
      if (_has2[channel]) AppendValues(made.coordinates[channel], flat, Vec2(0, 0));
      if (!_has3[channel]) continue;
      // Another piece has three coordinates here but this one has two, so (0.25, 0.5) becomes
      // (0.25, 0.5, 0) instead of being replaced by zeros.
      if (deep.empty() && !flat.empty())
        for (uint32_t i : _used) made.coordinates3[channel].emplace_back(flat[i], 0);
      else
        AppendValues(made.coordinates3[channel], deep, Vec3(0, 0, 0));
    }
  }

 private:
  // Takes only the vertices that this sub-mesh uses.
  void ChooseVertices(const Mesh::Data& from, size_t subMesh) {
    constexpr uint32_t kUnused = UINT32_MAX;
    // With a single sub-mesh all vertices are taken, even those without a triangle, and the
    // marking pass is skipped.
    const bool usesAll = from.subMeshes.size() == 1;
    _newIndex.assign(from.positions.size(), usesAll ? 0 : kUnused);
    if (!usesAll)
      for (uint32_t index : from.subMeshes[subMesh]) _newIndex[index] = 0;
    _used.clear();
    for (uint32_t i = 0; i < _newIndex.size(); ++i)
      if (_newIndex[i] != kUnused) {
        // The 0 so far was only a mark. If 24 vertices are already joined and this piece uses its
        // vertices 3 and 7, they become 24 and 25.
        _newIndex[i] = static_cast<uint32_t>(made.positions.size() + _used.size());
        _used.push_back(i);
      }
  }

  void AppendTriangles(const std::vector<uint32_t>& source, bool mirrored) {
    std::vector<uint32_t>& triangles = made.subMeshes.back();
    // The sub-mesh may already hold triangles of earlier pieces; only those from here on may be
    // flipped.
    size_t begin = triangles.size();
    for (uint32_t index : source) triangles.push_back(_newIndex[index]);
    // Mirroring reverses the order in which corners run around a triangle. Swapping the last two,
    // (0, 1, 2) to (0, 2, 1), makes it face outwards again.
    if (mirrored)
      for (size_t i = begin; i + 2 < triangles.size(); i += 3)
        std::swap(triangles[i + 1], triangles[i + 2]);
  }

  // Adds exactly one value per used vertex, either picked from the given array or, if that is
  // empty, the substitute.
  template <class T>
  void AppendValues(std::vector<T>& values, const std::vector<T>& given, const T& missing) {
    if (given.empty())
      values.resize(values.size() + _used.size(), missing);
    else
      for (uint32_t i : _used) values.push_back(given[i]);
  }

  size_t _total = 0;
  bool _hasNormals = false, _hasColors = false;
  std::array<bool, Mesh::kCoordinateChannels> _has2{}, _has3{};
  // Both are refilled for each piece: _newIndex has an entry per source vertex, _used lists the
  // chosen source vertices in rising order.
  std::vector<uint32_t> _newIndex, _used;
};

REGISTER_TYPE(Mesh, "Mesh", Asset);

}  // namespace

Mesh::Mesh() : _data(std::make_unique<Data>()), _device(std::make_unique<Device>()) {}
Mesh::~Mesh() = default;

bool Mesh::IsReadable() const { return !_data->dropped; }
// Stored apart from the positions, so it still holds after DropCopy, when Positions() is empty.
int Mesh::VertexCount() const { return _data->vertexCount; }
const std::vector<Vec3>& Mesh::Positions() const { return _data->positions; }
const std::vector<Vec3>& Mesh::Normals() const { return _data->normals; }

const std::vector<Vec2>& Mesh::Coordinates(int channel) const {
  return channel >= 0 && channel < kCoordinateChannels
             ? _data->coordinates[static_cast<size_t>(channel)]
             : kNoVec2;
}
int Mesh::SubMeshCount() const { return static_cast<int>(_data->subMeshes.size()); }
const std::vector<uint32_t>& Mesh::Triangles(int subMesh) const {
  return subMesh >= 0 && subMesh < SubMeshCount() ? _data->subMeshes[static_cast<size_t>(subMesh)]
                                                  : kNoIndices;
}

// A count of zero passes, which is how a caller removes a channel. Otherwise there must be one
// value per vertex.
bool Mesh::Fits(size_t count, const char* what) const {
  if (_data->dropped) {
    Log::Error(std::string("the mesh is no longer readable, its ") + what + " stay", this);
    return false;
  }
  if (count == 0 || count == static_cast<size_t>(_data->vertexCount)) return true;
  Log::Error("the mesh has " + std::to_string(_data->vertexCount) + " vertices and got " +
                 std::to_string(count) + " " + what,
             this);
  return false;
}

// With an unchanged count the other channels and triangles stay, which suits moving vertices. With
// another count the channels are emptied and have to be set again. Bounds that were already
// computed are not renewed here.
bool Mesh::SetPositions(std::vector<Vec3> positions) {
  if (_data->dropped) Clear();
  if (positions.size() != _data->positions.size()) {
    for (auto& triangles : _data->subMeshes)
      if (std::ranges::any_of(triangles,
                              [&](uint32_t index) { return index >= positions.size(); })) {
        // Going from 8 positions to 4 while a triangle uses vertex 5 is refused before anything is
        // replaced. Setting no positions at all is allowed and empties such triangles instead.
        if (!positions.empty()) {
          Log::Error("triangles need vertices that the new positions lack; the old ones stay",
                     this);
          return false;
        }
        triangles.clear();
      }
    // Channels of another length would no longer match.
    _data->normals.clear();
    _data->colors.clear();
    for (auto& channel : _data->coordinates) channel.clear();
    for (auto& channel : _data->coordinates3) channel.clear();
    _data->partOfVertex.clear();
  }
  _data->positions = std::move(positions);
  _data->vertexCount = static_cast<int>(_data->positions.size());
  _device->changed = true;
  return true;
}

bool Mesh::SetNormals(std::vector<Vec3> normals) {
  if (!Fits(normals.size(), "normals")) return false;
  _data->normals = std::move(normals);
  _device->changed = true;
  return true;
}

bool Mesh::SetColors(std::vector<Color> colors) {
  if (!Fits(colors.size(), "colours")) return false;
  _data->colors = std::move(colors);
  _device->changed = true;
  return true;
}

bool Mesh::SetCoordinates(int channel, std::vector<Vec2> coordinates) {
  if (channel < 0 || channel >= kCoordinateChannels || !Fits(coordinates.size(), "coordinates"))
    return false;
  _data->coordinates[static_cast<size_t>(channel)] = std::move(coordinates);
  // A channel holds one set of coordinates, so older ones with three parts must not outlive the
  // new flat ones.
  _data->coordinates3[static_cast<size_t>(channel)].clear();
  _device->changed = true;
  return true;
}

bool Mesh::SetCoordinates(int channel, std::vector<Vec3> coordinates) {
  if (channel < 0 || channel >= kCoordinateChannels || !Fits(coordinates.size(), "coordinates"))
    return false;
  // The first two parts are stored as well, so Coordinates() also works for such a channel. They
  // are taken before the source is moved away.
  std::vector<Vec2> flat(coordinates.begin(), coordinates.end());
  _data->coordinates[static_cast<size_t>(channel)] = std::move(flat);
  _data->coordinates3[static_cast<size_t>(channel)] = std::move(coordinates);
  _device->changed = true;
  return true;
}

// New sub-meshes start without triangles, and a smaller count discards the last ones. Negative
// counts become zero.
void Mesh::SetSubMeshCount(int count) {
  _data->subMeshes.resize(static_cast<size_t>(std::max(0, count)));
  _device->changed = true;
}

// Checks everything before changing anything, so a refused call leaves the old triangles. The
// positions must already be there, since indices are compared with the vertex count.
bool Mesh::SetTriangles(std::vector<uint32_t> indices, int subMesh) {
  if (_data->dropped || subMesh < 0) return false;
  if (indices.size() % 3 != 0) {
    Log::Error("triangles need three corners each, there are " + std::to_string(indices.size()),
               this);
    return false;
  }
  for (uint32_t index : indices)
    if (index >= static_cast<uint32_t>(_data->vertexCount)) {
      Log::Error("a triangle needs vertex " + std::to_string(index) + " of " +
                     std::to_string(_data->vertexCount),
                 this);
      return false;
    }
  // Setting sub-mesh 3 of a mesh that has one makes four, with 1 and 2 empty.
  if (subMesh >= SubMeshCount()) SetSubMeshCount(subMesh + 1);
  _data->subMeshes[static_cast<size_t>(subMesh)] = std::move(indices);
  _device->changed = true;
  return true;
}

// Also resets the dropped mark, so a mesh whose copy was given up can be filled again.
void Mesh::Clear() {
  *_data = Data();
  _device->changed = true;
}

// Sums the face normals of the triangles around each vertex, across all sub-meshes, and then
// normalizes. Triangles that share a vertex are shaded smoothly; a hard edge needs separate
// vertices at the same place.
void Mesh::RecalculateNormals() {
  if (_data->dropped) return;
  const auto& positions = _data->positions;
  std::vector<Vec3> normals(positions.size(), Vec3(0, 0, 0));
  for (const auto& triangles : _data->subMeshes)
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
      const Vec3& corner = positions[triangles[i]];
      // Larger triangles count more, so that slivers have little influence.
      Vec3 face =
          glm::cross(positions[triangles[i + 1]] - corner, positions[triangles[i + 2]] - corner);
      // The cross product is as long as twice the triangle's area: a right triangle with legs of 2
      // adds a vector of length 4, one with legs of 1 adds length 1.
      for (size_t k = 0; k < 3; ++k) normals[triangles[i + k]] += face;
    }
  for (Vec3& normal : normals) {
    float length = glm::length(normal);
    // The sum is zero for vertices without triangles or where faces cancel out; dividing would
    // give invalid numbers.
    normal = length > 0 ? normal / length : kUp;
  }
  SetNormals(std::move(normals));
}

void Mesh::RecalculateBounds() {
  if (_data->dropped) return;
  if (_data->positions.empty()) {
    // hasBounds is not set here, so a mesh asked for its bounds while empty computes them once it
    // has positions.
    _data->bounds = {};
    return;
  }
  Vec3 min = _data->positions[0], max = min;
  for (const Vec3& position : _data->positions) {
    min = glm::min(min, position);
    max = glm::max(max, position);
  }
  SetLocalBounds(Bounds::FromMinMax(min, max));
}

// Computes the bounds on first use and then keeps them. After moving vertices, call
// RecalculateBounds or SetLocalBounds to renew them.
const Bounds& Mesh::LocalBounds() const {
  if (!_data->hasBounds) const_cast<Mesh*>(this)->RecalculateBounds();
  return _data->bounds;
}
uint32_t Mesh::BoundsVersion() { return *s_boundsVersion; }
void Mesh::SetLocalBounds(const Bounds& bounds) {
  // Compares before storing, so setting equal bounds again does not make readers of the version
  // redo their work.
  if (bounds != _data->bounds) ++*s_boundsVersion;
  _data->bounds = bounds;
  _data->hasBounds = true;
}

void Mesh::SetPacked(bool packed) {
  _device->packed = packed;
  // Without the copy there is nothing left to build the arrays from again, so the new setting then
  // waits for new data.
  if (!_data->dropped) _device->changed = true;
}

void Mesh::Upload(bool dropCopy) {
  // Bounds come from the positions, so they have to be computed before the copy is dropped.
  LocalBounds();
  _device->ArrayFor(*this, false);
  if (dropCopy) DropCopy();
}

// Swaps the caller's arrays in, uploads them and hands them back, so the caller can refill the
// same memory next time. The mesh ends up without a readable copy.
void Mesh::UploadFrom(Data& arrays) {
  std::swap(*_data, arrays);
  _data->vertexCount = static_cast<int>(_data->positions.size());
  // Arrays handed back by an earlier call still carry hasBounds, so LocalBounds would return the
  // old bounds if they were not computed afresh here.
  RecalculateBounds();
  _device->changed = true;
  Upload();
  arrays = DropCopy();
}

// Returns the dropped copy.
Mesh::Data Mesh::DropCopy() {
  Data kept;
  kept.vertexCount = _data->vertexCount;
  kept.bounds = _data->bounds;
  kept.hasBounds = true;
  kept.dropped = true;
  // Keeps the number of sub-meshes, each without triangles, so SubMeshCount stays right.
  kept.subMeshes.resize(_data->subMeshes.size());
  // Parts stay with the mesh, so FindPart and FromRest work after the drop. The part number of
  // each vertex leaves with the other arrays.
  kept.parts = std::move(_data->parts);
  kept.fromRest = std::move(_data->fromRest);
  return std::exchange(*_data, std::move(kept));
}

const std::vector<Mesh::Part>& Mesh::Parts() const { return _data->parts; }
const std::vector<uint8_t>& Mesh::PartOfVertex() const { return _data->partOfVertex; }

bool Mesh::SetParts(std::vector<Part> parts, std::vector<uint8_t> partOfVertex) {
  if (!Fits(partOfVertex.size(), "part numbers")) return false;
  if (parts.size() > 64 ||
      std::ranges::any_of(partOfVertex, [&](uint8_t part) { return part >= parts.size(); })) {
    Log::Error("a mesh has at most 64 parts, and each vertex follows one of them", this);
    return false;
  }
  _data->parts = std::move(parts);
  _data->fromRest.clear();
  // Has the same index as its part. Multiplied with the part's rest matrix it gives the identity,
  // so a part in its rest pose leaves its vertices in place.
  for (const Part& part : _data->parts) _data->fromRest.push_back(glm::inverse(part.rest));
  _data->partOfVertex = std::move(partOfVertex);
  _device->changed = true;
  return true;
}

// Returns the first match if names repeat, and -1 if there is none.
int Mesh::FindPart(std::string_view name) const {
  for (size_t i = 0; i < _data->parts.size(); ++i)
    if (_data->parts[i].name == name) return static_cast<int>(i);
  return -1;
}

// Throws std::out_of_range for an unknown part, including the -1 of a failed FindPart, which
// becomes a huge index.
const Mat4& Mesh::FromRest(int part) const { return _data->fromRest.at(static_cast<size_t>(part)); }

Mesh::Device& Mesh::OnDevice() { return *_device; }

void Mesh::Combine(const std::vector<Piece>& pieces, Merge merge) {
  auto isUsable = [](const Piece& piece) {
    return piece.mesh && piece.mesh->IsReadable() && piece.subMesh >= 0 &&
           piece.subMesh < piece.mesh->SubMeshCount();
  };
  // The result is built apart and replaces _data only at the end, so this mesh may be one of its
  // own pieces. Its former parts are not carried over.
  Joining joining;
  for (const Piece& piece : pieces)
    if (isUsable(piece)) joining.Expect(*piece.mesh->_data);
  joining.Reserve();
  std::vector<std::vector<uint32_t>>& subMeshes = joining.made.subMeshes;
  for (const Piece& piece : pieces) {
    // Comes before the check, so an unusable piece leaves an empty sub-mesh and sub-mesh i still
    // belongs to piece i, which matters for materials given by index.
    if (merge == Merge::OneSubMeshEach) subMeshes.emplace_back();
    if (!isUsable(piece)) continue;
    if (subMeshes.empty()) subMeshes.emplace_back();
    joining.Append(*piece.mesh->_data, static_cast<size_t>(piece.subMesh), piece.matrix);
  }
  joining.made.vertexCount = static_cast<int>(joining.made.positions.size());
  *_data = std::move(joining.made);
  _device->changed = true;
  RecalculateBounds();
}
