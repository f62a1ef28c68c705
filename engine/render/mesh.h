#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/maths.h"

// Triangles to draw. Seen from outside, their corners go clockwise: cross(p1 - p0, p2 - p0)
// points outward. Meshes come from .glb files, from .mesh.json files that put built-in shapes
// together, from code, or by name:
//   builtin/rounded_box  1 x 1 x 1        builtin/plane   1 x 1, looks up
//   builtin/box          1 x 1 x 1        builtin/quad    1 x 1, looks along -z
//   builtin/sphere       diameter 1       builtin/capsule diameter 1, height 2
//   builtin/cylinder     diameter 1, height 1             builtin/cone as the cylinder
//   builtin/ring         diameter 1, lies flat            builtin/keycap 1 x 0.5 x 1, on its foot
class Mesh : public Asset {
 public:
  static constexpr int kCoordinateChannels = 5;

  Mesh();
  ~Mesh() override;
  static Shared<Mesh> Builtin(std::string_view name);  // "rounded_box"; none for unknown ones
  static const std::vector<Shared<Mesh>>& AllBuiltin();
  static Shared<Mesh> StandIn();  // a gaudy box, for a model that is missing
  // A box with edges rounded by this radius, every side of its own size.
  static Shared<Mesh> MakeRoundedBox(const Vec3& size, float radius, int segments = 3);

  // False once the copy in main memory was dropped: everything below then reads as empty.
  bool IsReadable() const;
  int VertexCount() const;  // also when not readable
  const std::vector<Vec3>& Positions() const;
  const std::vector<Vec3>& Normals() const;
  // Channel 0 to 4. Of a channel that was set with three components these are the first two.
  const std::vector<Vec2>& Coordinates(int channel = 0) const;
  int SubMeshCount() const;
  const std::vector<uint32_t>& Triangles(int subMesh = 0) const;

  // Positions come first and set the vertex count. An array of another length is refused and
  // logged, and the old one stays; an empty one removes the channel.
  bool SetPositions(std::vector<Vec3> positions);
  bool SetNormals(std::vector<Vec3> normals);
  bool SetColors(std::vector<Color> colors);
  bool SetCoordinates(int channel, std::vector<Vec2> coordinates);
  bool SetCoordinates(int channel, std::vector<Vec3> coordinates);
  void SetSubMeshCount(int count);
  // A list with an index past the last vertex is refused.
  bool SetTriangles(std::vector<uint32_t> indices, int subMesh = 0);
  void Clear();

  void RecalculateNormals();
  void RecalculateBounds();
  const Bounds& LocalBounds() const;
  void SetLocalBounds(const Bounds& bounds);
  static uint32_t BoundsVersion();  // grows whenever any mesh gets other bounds
  // 16 bits a number up to 65,535 vertices, else 32.
  bool HasLongIndices() const { return VertexCount() > 65535; }

  // Smaller on the graphics device: coordinates within 0 to 1 take 16 bits, normals 10, and equal
  // vertices are kept once. Has no outlines.
  void SetPacked(bool packed);
  // Sends it to the graphics device now instead of when it is first drawn. Dropping the copy in
  // main memory saves much for large meshes.
  void Upload(bool dropCopy = false);
  struct Data;  // the arrays
  // Replaces the mesh by these arrays, on the graphics device only. Code that makes many meshes
  // should fill the same arrays again, which costs far less than new memory for each.
  void UploadFrom(Data& arrays);

  // Rigid parts that follow transforms, for BodyRenderer. Each vertex follows one of them.
  struct Part {
    std::string name;
    Mat4 rest{1.0f};  // its pose in the mesh as modelled
    int parent = -1;
  };
  const std::vector<Part>& Parts() const;
  const std::vector<uint8_t>& PartOfVertex() const;
  bool SetParts(std::vector<Part> parts, std::vector<uint8_t> partOfVertex);  // at most 64
  int FindPart(std::string_view name) const;  // -1 for an unknown one
  const Mat4& FromRest(int part) const;       // undoes its rest pose

  // ---- Combining
  struct Piece {
    Shared<Mesh> mesh;
    int subMesh = 0;
    Mat4 matrix{1.0f};
  };
  enum class Merge { IntoOne, OneSubMeshEach };
  // Replaces the content. Keeps every channel that any piece has. Normals stay right under uneven
  // scale, and mirrored pieces still face outwards. Pieces that cannot be read are left out.
  void Combine(const std::vector<Piece>& pieces, Merge merge = Merge::IntoOne);

  struct Device;  // what the graphics device holds
  Device& OnDevice();

 private:
  bool Fits(size_t count, const char* what) const;
  Data DropCopy();

  std::unique_ptr<Data> _data;
  std::unique_ptr<Device> _device;
};
