#pragma once

#include <vector>

#include "engine/render/mesh_data.h"

// A model with fewer triangles, to be drawn where nobody sees the difference.
struct CoarseForm {
  Shared<Mesh> mesh;
  float error;  // how far its surface may be from the model's, in metres

  // Of a mesh's first sub-mesh, the finest first. Normals are new; there are no parts.
  static std::vector<CoarseForm> MakeAll(const Mesh::Data& model);
};
