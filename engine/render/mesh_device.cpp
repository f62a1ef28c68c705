/*
 * Turns the arrays of a mesh into OpenGL buffers and keeps them current. Whoever draws asks
 * ArrayFor for a vertex array; it sends the mesh first when `changed` is set or nothing was sent
 * yet, and adds the array for outlines on demand. A send interleaves the channels through
 * VertexWriter, puts the triangles of all sub-meshes into one index list, welds equal vertices of
 * packed meshes and uploads both. The ranges in subMeshes point into that one list. Outline and
 * coarse forms derive from the same content, so a send discards them.
 */
#include "engine/render/mesh_device.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <map>
#include <memory>
#include <unordered_map>

#include "engine/render/mesh_data.h"

namespace {

// Collects the channels of a vertex side by side.
class VertexWriter {
 public:
  // Call Add for each channel, then Write, then Weld if wanted. What Add stores refers to this
  // object and to the arrays passed in, so none of them may move or go away before Write.
  explicit VertexWriter(int count) : _count(static_cast<size_t>(count)) {}

  // Makes room for a channel, unless it is empty. Its values stay where they are until Write.
  template <class T, class Pack = std::identity>
  void Add(unsigned place, int components, unsigned type, const std::vector<T>& values,
           Pack pack = {}) {
    if (values.empty()) return;
    const int offset = _stride;
    _attributes.push_back({place, components, type, offset});
    // Rounds up to four bytes, which keeps offsets aligned: two 16-bit shares take 4, a one-byte
    // part number also takes 4, three floats take 12.
    _stride += static_cast<int>(sizeof(pack(values[0])) + 3) / 4 * 4;
    _channels.push_back([this, offset, &values, pack] {
      uint8_t* to = _bytes.get() + offset;
      for (const T& value : values) {
        const auto packed = pack(value);
        std::memcpy(to, &packed, sizeof packed);
        // The offset was copied in Add, but the stride is read only now, when it has grown to the
        // whole vertex.
        to += _stride;
      }
    });
  }
  void Write() {
    _bytes = std::make_unique_for_overwrite<uint8_t[]>(Size());
    for (const auto& write : _channels) write();
  }

  // Merges corners that are equal in all channels and lie close together. Returns where each corner
  // has gone.
  std::vector<uint32_t> Weld() {
    // Each slot remembers the vertex last kept under its hash. A collision overwrites the slot, so
    // a distant duplicate may survive; that costs memory, not correctness.
    std::array<uint32_t, 1024> lately{};  // by their content
    std::vector<uint32_t> places(_count);
    auto stride = static_cast<size_t>(_stride);
    size_t kept = 0;
    for (size_t i = 0; i < _count; ++i) {
      const uint8_t* vertex = _bytes.get() + i * stride;
      std::string_view content(reinterpret_cast<const char*>(vertex), stride);
      uint32_t& place = lately[std::hash<std::string_view>()(content) % lately.size()];
      uint8_t* other = _bytes.get() + place * stride;
      // The first test is for the start, when nothing is kept and slot value 0 names no vertex. An
      // unused slot later still says 0 and is settled by comparing with vertex 0. Unless slots
      // collide, corners A B A C get places 0 1 0 2 and three are kept.
      if (place >= kept || std::memcmp(other, vertex, stride) != 0) {
        place = static_cast<uint32_t>(kept++);
        // Packing in place works because no more vertices are kept than were read, so the target
        // is never past the source. Both can be the same address, which memmove allows.
        std::memmove(_bytes.get() + place * stride, vertex, stride);
      }
      places[i] = place;
    }
    _count = kept;
    return places;
  }

  const std::vector<Mesh::Device::Attribute>& Attributes() const { return _attributes; }
  int Stride() const { return _stride; }
  size_t Size() const { return _count * static_cast<size_t>(_stride); }
  const uint8_t* Bytes() const { return _bytes.get(); }

 private:
  size_t _count;
  int _stride = 0;
  std::vector<Mesh::Device::Attribute> _attributes;
  std::vector<std::function<void()>> _channels;
  std::unique_ptr<uint8_t[]> _bytes;
};

// Faster than std::lround, which would be one function call for every number of a mesh.
int Rounded(float value) { return static_cast<int>(value + (value < 0 ? -0.5f : 0.5f)); }

// Scales to -511 to 511 and keeps the low ten bits of the two's complement: 1 becomes 511 and -1
// becomes 513. x takes the lowest bits, as GL_INT_2_10_10_10_REV expects, and the top two bits
// stay 0.
uint32_t PackDirection(const Vec3& direction) {
  auto part = [](float value) {
    return static_cast<uint32_t>(Rounded(std::clamp(value, -1.0f, 1.0f) * 511)) & 1023u;
  };
  return part(direction.x) | part(direction.y) << 10 | part(direction.z) << 20;
}

// Does not clamp, so callers check with IsShare first. 0.5 becomes 32768 and 1 becomes 65535.
uint16_t PackShare(float value) { return static_cast<uint16_t>(Rounded(value * 65535)); }
std::array<uint16_t, 2> PackShares(const Vec2& value) {
  return {PackShare(value.x), PackShare(value.y)};
}
std::array<uint16_t, 4> PackColorShares(const Color& color) {
  return {PackShare(color.r), PackShare(color.g), PackShare(color.b), PackShare(color.a)};
}

// Also false for NaN, so a channel that contains one stays in floats.
bool IsShare(float value) { return value >= 0 && value <= 1; }
bool AreShares(const Vec2& value) { return IsShare(value.x) && IsShare(value.y); }
bool AreColorShares(const Color& value) {
  return IsShare(value.r) && IsShare(value.g) && IsShare(value.b) && IsShare(value.a);
}
bool IsDirection(const Vec3& value) {
  return std::abs(value.x) <= 1 && std::abs(value.y) <= 1 && std::abs(value.z) <= 1;
}

// Each channel at the place where shaders read it, packed where that loses nothing.
void AddChannels(const Mesh::Data& data, bool packed, VertexWriter& writer) {
  // Places are 0 for positions, 1 for normals, 2 to 6 for coordinates and 7 for colours. Place 6
  // is shared by coordinate channel 4 and the part numbers.
  writer.Add(0, 3, GL_FLOAT, data.positions);
  if (packed)
    writer.Add(1, 4, GL_INT_2_10_10_10_REV, data.normals, PackDirection);
  else
    writer.Add(1, 3, GL_FLOAT, data.normals);
  for (size_t i = 0; i < Mesh::kCoordinateChannels; ++i) {
    if (i == 4 && !data.partOfVertex.empty()) continue;  // its place carries the part
    const unsigned place = 2 + static_cast<unsigned>(i);
    const auto& flat = data.coordinates[i];
    // The three-component form wins where a channel has both. A channel with neither passes the
    // check for shares, but Add then ignores it.
    const auto& deep = data.coordinates3[i];
    if (!deep.empty() && packed && std::ranges::all_of(deep, IsDirection))
      writer.Add(place, 4, GL_INT_2_10_10_10_REV, deep, PackDirection);
    else if (!deep.empty())
      writer.Add(place, 3, GL_FLOAT, deep);
    else if (packed && std::ranges::all_of(flat, AreShares))
      writer.Add(place, 2, GL_UNSIGNED_SHORT, flat, PackShares);
    else
      writer.Add(place, 2, GL_FLOAT, flat);
  }
  if (packed && std::ranges::all_of(data.colors, AreColorShares))
    writer.Add(7, 4, GL_UNSIGNED_SHORT, data.colors, PackColorShares);
  else
    writer.Add(7, 4, GL_FLOAT, data.colors);
  writer.Add(6, 1, GL_UNSIGNED_BYTE, data.partOfVertex);
}

constexpr float kPlaceSize = 24;  // metres
// Counted in indices, so this is 1000 triangles.
constexpr size_t kWorthSimplifying = 3000;
constexpr float kSimpleCell = 0.07f;  // times the mesh's radius: a pixel where it is used

// Height does not count: only an extent above 48 m along x or z makes scenery. A mesh with parts
// is left out because its vertices move.
bool IsScenery(const Mesh::Data& data, const Bounds& bounds) {
  return data.partOfVertex.empty() && std::max(bounds.extents.x, bounds.extents.z) > 2 * kPlaceSize;
}

// Appends the triangles place by place.
std::vector<Mesh::Device::Place> SortByPlace(const std::vector<Vec3>& positions,
                                             const std::vector<uint32_t>& triangles,
                                             std::vector<uint32_t>& indices) {
  // A triangle belongs to the square of its first corner, even if it reaches into the next.
  // Rounding down keeps squares equal in size across zero: x = -5, z = 30 falls into (-1, 1).
  std::map<std::pair<int, int>, std::vector<uint32_t>> byPlace;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vec3& corner = positions[triangles[i]];
    auto& place = byPlace[{ToInt(std::floor(corner.x / kPlaceSize)),
                           ToInt(std::floor(corner.z / kPlaceSize))}];
    place.insert(place.end(), &triangles[i], &triangles[i] + 3);
  }
  std::vector<Mesh::Device::Place> places;
  for (const auto& [number, part] : byPlace) {
    // Starts at a real corner, since bounds begun at the origin would always include it. They grow
    // by whole triangles and so cover those that cross the edge of the square.
    Bounds bounds{positions[part.front()], {0, 0, 0}};
    for (uint32_t index : part) bounds.Encapsulate(positions[index]);
    places.push_back({{static_cast<int>(indices.size()), static_cast<int>(part.size())}, bounds});
    indices.insert(indices.end(), part.begin(), part.end());
  }
  return places;
}

// Appends the triangles, those that face straight forward first, and returns how many indices these
// have. The rest keeps its order, in which few pixels are drawn twice.
int PutForwardFacesFirst(const std::vector<Vec3>& positions, const std::vector<uint32_t>& triangles,
                         std::vector<uint32_t>& indices) {
  std::vector<uint32_t> others;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vec3& corner = positions[triangles[i]];
    Vec3 normal =
        glm::cross(positions[triangles[i + 1]] - corner, positions[triangles[i + 2]] - corner);
    // Both sides grow with the triangle's area, so the normal needs no normalizing. Tilting up or
    // down by less than 45 degrees is allowed, turning sideways hardly at all. A triangle without
    // area fails the first test and goes to the others.
    bool isForward = normal.z > std::abs(normal.y) && std::abs(normal.x) < 0.01f * normal.z;
    auto& group = isForward ? indices : others;
    group.insert(group.end(), &triangles[i], &triangles[i] + 3);
  }
  indices.insert(indices.end(), others.begin(), others.end());
  return ToInt(triangles.size() - others.size());
}

// Corners of one part and colour that lie in the same cell become one; triangles that lose their
// area by that are left out.
Mesh::Device::Range Simplify(const Mesh::Data& data, const std::vector<uint32_t>& triangles,
                             float cell, std::vector<uint32_t>& indices) {
  // The key is the cell along three axes, the part and the colour without alpha. The first corner
  // found under a key stands for the later ones, so the simple form reuses existing vertices and
  // adds only indices.
  std::map<std::array<int, 7>, uint32_t> cornerIn;
  auto merged = [&](uint32_t corner) {
    Vec3 place = glm::floor(data.positions[corner] / cell);
    int part = data.partOfVertex.empty() ? 0 : data.partOfVertex[corner];
    Color color = data.colors.empty() ? Color::White : data.colors[corner];
    std::array<int, 7> key{
        ToInt(place.x),         ToInt(place.y),         ToInt(place.z),        part,
        Rounded(color.r * 255), Rounded(color.g * 255), Rounded(color.b * 255)};
    return cornerIn.try_emplace(key, corner).first->second;
  };
  Mesh::Device::Range range{static_cast<int>(indices.size()), 0};
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    uint32_t a = merged(triangles[i]), b = merged(triangles[i + 1]), c = merged(triangles[i + 2]);
    if (a != b && b != c && c != a) indices.insert(indices.end(), {a, b, c});
  }
  range.count = static_cast<int>(indices.size()) - range.first;
  return range;
}

// Outlines push every vertex outward by the same distance from all faces that meet in it: along
// the sum of their normals, and further the sharper the corner. So hard edges stay closed.
std::vector<Vec3> OutlinePushes(const Mesh::Data& data, float radius) {
  struct Hash {
    size_t operator()(const IVec3& place) const {
      size_t hash = 0;
      for (int i = 0; i < 3; ++i) hash = hash * 1000003 + static_cast<size_t>(place[i]);
      return hash;
    }
  };
  // Gathers by position because a hard edge has several vertices in one place, each with its own
  // normal. They must all get the same push, or the outline would tear there.
  std::unordered_map<IVec3, std::vector<Vec3>, Hash> facesAt;
  // The grid is 1/20000 of the radius: for a radius of 2 it has 10000 steps per unit. The lower
  // limit avoids dividing by zero for a mesh without extent.
  const float grid = 20000 / std::max(0.001f, radius);
  auto placeOf = [&](size_t vertex) { return IVec3(glm::round(data.positions[vertex] * grid)); };
  for (size_t i = 0; i < data.positions.size(); ++i) {
    auto& faces = facesAt[placeOf(i)];
    const Vec3& normal = data.normals[i];
    // Nearly equal normals count once, otherwise a face with more vertices in this corner would
    // pull the sum its way.
    if (std::ranges::none_of(faces,
                             [&](const Vec3& face) { return glm::dot(face, normal) > 0.999f; }))
      faces.push_back(normal);
  }
  std::vector<Vec3> pushes(data.positions.size());
  for (size_t i = 0; i < data.positions.size(); ++i) {
    const auto& faces = facesAt[placeOf(i)];
    Vec3 sum(0, 0, 0);
    for (const Vec3& face : faces) sum += face;
    sum = Normalized(sum);
    // At the corner of a cube the unit sum has a dot product of 0.577 with each of three faces, so
    // the push becomes (1, 1, 1), which is 1 along every normal. The limit of 0.4 keeps spikes to
    // 2.5 times the distance.
    float least = 1;
    for (const Vec3& face : faces) least = std::min(least, glm::dot(sum, face));
    pushes[i] = sum / std::max(least, 0.4f);
  }
  return pushes;
}

}  // namespace

unsigned Mesh::Device::ArrayFor(Mesh& mesh, bool outline) {
  if (!Gpu::IsThere()) return 0;
  if (changed || (!array && mesh.IsReadable())) Send(mesh);
  if (!outline) return array.Id();
  if (!outlineArray) SendOutline(mesh);
  // Falls back to the plain array where SendOutline made none, as for packed meshes or those
  // without normals.
  return outlineArray ? outlineArray.Id() : array.Id();
}

const std::vector<CoarseForm>& Mesh::Device::CoarseForms(Mesh& mesh) {
  ArrayFor(mesh, false);  // drops the old ones if the mesh has changed
  if (!_coarseForms) _coarseForms = CoarseForm::MakeAll(*mesh._data);
  return *_coarseForms;
}

// Puts the triangles of all sub-meshes into one list.
std::vector<uint32_t> Mesh::Device::ArrangeTriangles(const Data& data, const Bounds& bounds) {
  subMeshes.clear();
  std::vector<uint32_t> allIndices;
  bool isScenery = IsScenery(data, bounds);
  for (const auto& triangles : data.subMeshes) {
    // The start is taken before this sub-mesh appends anything, so it is an offset into the shared
    // list.
    SubMesh subMesh{{static_cast<int>(allIndices.size()), static_cast<int>(triangles.size())}};
    if (isScenery)
      subMesh.places = SortByPlace(data.positions, triangles, allIndices);
    else if (packed)
      subMesh.facingForward = PutForwardFacesFirst(data.positions, triangles, allIndices);
    else
      allIndices.insert(allIndices.end(), triangles.begin(), triangles.end());
    subMeshes.push_back(std::move(subMesh));
  }
  // Only models get a simpler form: neither scenery nor packed meshes, which are built at run time.
  if (!isScenery && !packed && allIndices.size() > kWorthSimplifying)
    for (size_t i = 0; i < subMeshes.size(); ++i)
      subMeshes[i].simple =
          Simplify(data, data.subMeshes[i], glm::length(bounds.extents) * kSimpleCell, allIndices);
  // Simple forms are appended after the full triangles of all sub-meshes, so they do not shift the
  // ranges recorded before.
  return allIndices;
}

void Mesh::Device::Send(Mesh& mesh) {
  const Data& data = *mesh._data;
  // Cleared even if the arrays were dropped: there is nothing to send then, and what the device
  // holds stays in use.
  changed = false;
  if (data.dropped) return;
  VertexWriter writer(data.vertexCount);
  AddChannels(data, packed, writer);
  writer.Write();
  _attributes = writer.Attributes();
  _stride = writer.Stride();
  // Has to come before Weld, because sorting and simplifying look up positions by the indices of
  // the unwelded mesh.
  std::vector<uint32_t> allIndices = ArrangeTriangles(data, mesh.LocalBounds());
  if (packed) {
    std::vector<uint32_t> places = writer.Weld();
    for (uint32_t& index : allIndices) index = places[index];
  }
  // Decided by the vertex count before welding, so a packed mesh may keep 32 bits although fewer
  // would do.
  longIndices = mesh.HasLongIndices();
  std::vector<uint16_t> shortIndices;
  if (!longIndices) shortIndices.assign(allIndices.begin(), allIndices.end());

  _coarseForms.reset();
  outlineArray.Free();
  outlineNormals.Free();
  // Later sends refill the same objects, so their ids stay as they are.
  if (!array) {
    array = GpuObject(GpuObject::Kind::VertexArray);
    vertices = GpuObject(GpuObject::Kind::Buffer);
    indices = GpuObject(GpuObject::Kind::Buffer);
  }
  // The vertex array records the index buffer and the attribute pointers bound below, so it has to
  // be bound first.
  glBindVertexArray(array.Id());
  glBindBuffer(GL_ARRAY_BUFFER, vertices.Id());
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(writer.Size()), writer.Bytes(),
               GL_STATIC_DRAW);
  vertices.SetBytes(static_cast<int64_t>(writer.Size()));
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.Id());
  auto indexBytes = static_cast<GLsizeiptr>(allIndices.size() * (longIndices ? 4 : 2));
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, indexBytes,
               longIndices ? static_cast<const void*>(allIndices.data()) : shortIndices.data(),
               GL_STATIC_DRAW);
  indices.SetBytes(indexBytes);
  DescribeVertices();
  glBindVertexArray(0);
}

void Mesh::Device::DescribeVertices() {
  // The array is reused, so a channel that was removed since the last send must be switched off
  // here.
  for (unsigned place = 0; place < 8; ++place) glDisableVertexAttribArray(place);
  for (const Attribute& attribute : _attributes) {
    glEnableVertexAttribArray(attribute.place);
    // Packed shares and directions reach the shader as 0 to 1 or -1 to 1. Part number 5 must
    // arrive as 5, not as 5/255. Floats ignore the flag.
    const bool isShare = attribute.type != GL_UNSIGNED_BYTE;  // which are the numbers of parts
    glVertexAttribPointer(attribute.place, attribute.components, attribute.type, isShare, _stride,
                          reinterpret_cast<const void*>(static_cast<intptr_t>(attribute.offset)));
  }
}

void Mesh::Device::SendOutline(Mesh& mesh) {
  const Data& data = *mesh._data;
  // Pushes are made one for each vertex in main memory. Welding renumbers the vertices of a packed
  // mesh, so they would not match its buffer.
  if (data.dropped || data.normals.empty() || packed || !array) return;
  const std::vector<Vec3> pushes = OutlinePushes(data, glm::length(mesh.LocalBounds().extents));
  outlineArray = GpuObject(GpuObject::Kind::VertexArray);
  outlineNormals = GpuObject(GpuObject::Kind::Buffer);
  glBindVertexArray(outlineArray.Id());
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.Id());
  glBindBuffer(GL_ARRAY_BUFFER, vertices.Id());
  // Uses the vertex buffer bound just above and sets all places as for normal drawing. Place 1 is
  // then pointed at the pushes, so this call has to come first.
  DescribeVertices();
  glBindBuffer(GL_ARRAY_BUFFER, outlineNormals.Id());
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(pushes.size() * sizeof(Vec3)),
               pushes.data(), GL_STATIC_DRAW);
  outlineNormals.SetBytes(static_cast<int64_t>(pushes.size() * sizeof(Vec3)));
  glEnableVertexAttribArray(1);
  glVertexAttribPointer(1, 3, GL_FLOAT, GL_FALSE, sizeof(Vec3), nullptr);
  glBindVertexArray(0);
}
