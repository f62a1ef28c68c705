#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/mesh.h"

// Reads meshes from files. Both functions log what is wrong and return whether the mesh is usable.
class MeshFile {
 public:
  // Binary glTF. Its nodes become the parts, its materials the sub-meshes. A vertex bound to
  // several joints follows the strongest.
  static bool ReadGlb(Mesh& mesh, const std::vector<uint8_t>& file);

  // Built-in shapes put together, for toys and figures that a person can edit:
  //   { "parts":  [ { "name": "Body", "position": [0, 0.8, 0] },
  //                 { "name": "Head", "parent": "Body", "position": [0, 0.5, 0] } ],
  //     "pieces": [ { "shape": "capsule", "part": "Body", "scale": [0.4, 0.3, 0.4],
  //                   "color": "#FF8A5C" },
  //                 { "shape": "rounded_box", "size": [0.5, 0.4, 0.5], "radius": 0.15,
  //                   "part": "Head" } ] }
  // Positions count from the parent part. A piece with "material": 1 goes to sub-mesh 1.
  static bool ReadRecipe(Mesh& mesh, const std::vector<uint8_t>& file);
};
