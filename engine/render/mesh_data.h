#pragma once

#include "engine/render/mesh.h"

// A mesh in main memory.
struct Mesh::Data {
  int vertexCount = 0;
  bool dropped = false;
  std::vector<Vec3> positions, normals;
  std::vector<Color> colors;
  std::array<std::vector<Vec2>, kCoordinateChannels> coordinates;
  std::array<std::vector<Vec3>, kCoordinateChannels> coordinates3;  // beside the two-part form
  std::vector<std::vector<uint32_t>> subMeshes;
  std::vector<Part> parts;
  std::vector<Mat4> fromRest;  // of each part
  std::vector<uint8_t> partOfVertex;
  Bounds bounds;
  bool hasBounds = false;
};
