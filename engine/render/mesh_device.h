#pragma once

#include <optional>

#include "engine/render/coarse_form.h"
#include "engine/render/gpu.h"
#include "engine/render/mesh.h"

// A mesh as the graphics device holds it.
struct Mesh::Device {
  GpuObject vertices, indices, array;
  GpuObject outlineNormals, outlineArray;  // made when an outline is first drawn
  struct Range {
    int first = 0, count = 0;  // indices
  };
  struct Place {
    Range range;
    Bounds bounds;
  };
  struct SubMesh : Range {
    Range simple;               // fewer triangles, for where it is small; may be empty
    std::vector<Place> places;  // of merged scenery, so that only those in view are drawn
    // For a packed mesh: this many indices at the start belong to triangles that face straight
    // forward. They are skipped when the viewer is behind them, as the camera is on key fields.
    int facingForward = 0;
  };
  struct Attribute {
    unsigned place;  // in shaders
    int components;
    unsigned type;
    int offset;  // in a vertex
  };
  std::vector<SubMesh> subMeshes;
  bool changed = true;
  bool longIndices = false;
  bool packed = false;

  // The vertex array to draw with, everything sent; 0 when there is nothing to draw.
  unsigned ArrayFor(Mesh& mesh, bool outline);
  // For meshes that are drawn by the hundred. Made when first asked for.
  const std::vector<CoarseForm>& CoarseForms(Mesh& mesh);

 private:
  void Send(Mesh& mesh);
  std::vector<uint32_t> ArrangeTriangles(const Data& data, const Bounds& bounds);
  void SendOutline(Mesh& mesh);
  void DescribeVertices();

  std::optional<std::vector<CoarseForm>> _coarseForms;
  std::vector<Attribute> _attributes;
  int _stride = 0;
};
