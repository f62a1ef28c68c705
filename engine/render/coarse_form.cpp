/*
 * Makes simpler versions of a model by letting meshoptimizer remove triangles within growing
 * limits of error. MakeAll first joins corners with Joined, then simplifies the joined triangles
 * once for each limit and keeps a result only if it saves enough. MeshOf builds a mesh from each
 * kept list of indices, with normals from NormalsOf; the joined corners themselves stay the same
 * for all of them.
 */
#include "engine/render/coarse_form.h"

#include <meshoptimizer.h>

#include <algorithm>
#include <numeric>

namespace {

constexpr float kErrors[] = {0.01f, 0.016f, 0.025f, 0.04f, 0.06f, 0.1f, 0.15f};  // metres

// Joins corners that differ only in their normals, since the library never moves an edge where
// corners differ, and leaves out those that no triangle needs.
Mesh::Data Joined(const Mesh::Data& model) {
  const std::vector<uint32_t>& triangles = model.subMeshes[0];
  const std::vector<Vec3>& positions = model.positions;
  const std::vector<Color>& colors = model.colors;
  const std::vector<Vec2>& coordinates = model.coordinates[0];
  // Only what is a stream here counts in the comparison: corners at one position with different
  // colours or coordinates stay apart, which keeps seams intact.
  std::vector<meshopt_Stream> streams{{positions.data(), sizeof(Vec3), sizeof(Vec3)}};
  if (!colors.empty()) streams.push_back({colors.data(), sizeof(Color), sizeof(Color)});
  if (!coordinates.empty()) streams.push_back({coordinates.data(), sizeof(Vec2), sizeof(Vec2)});
  std::vector<uint32_t> places(positions.size());
  const size_t count =
      meshopt_generateVertexRemapMulti(places.data(), triangles.data(), triangles.size(),
                                       positions.size(), streams.data(), streams.size());
  Mesh::Data joined;
  auto move = [&]<class T>(const std::vector<T>& from, std::vector<T>& to) {
    if (from.empty()) return;
    to.resize(count);
    // A corner that no triangle uses has a place beyond count and is skipped. Corners that share a
    // place have equal values, so it does not matter which is written last.
    for (size_t i = 0; i < places.size(); ++i)
      if (places[i] < count) to[places[i]] = from[i];
  };
  move(positions, joined.positions);
  move(colors, joined.colors);
  move(coordinates, joined.coordinates[0]);
  joined.subMeshes.resize(1);
  for (uint32_t corner : triangles) joined.subMeshes[0].push_back(places[corner]);
  return joined;
}

// One normal for each corner of each triangle: smooth, except over sharp edges.
std::vector<Vec3> NormalsOf(const std::vector<Vec3>& positions,
                            const std::vector<uint32_t>& triangles) {
  constexpr float kSharp = 0.6f;                             // cosine of the angle
  std::vector<std::vector<Vec3>> facesAt(positions.size());  // longer for larger triangles
  for (size_t i = 0; i < triangles.size(); i += 3) {
    const Vec3& corner = positions[triangles[i]];
    const Vec3 face =
        glm::cross(positions[triangles[i + 1]] - corner, positions[triangles[i + 2]] - corner);
    for (size_t k = 0; k < 3; ++k) facesAt[triangles[i + k]].push_back(face);
  }
  std::vector<Vec3> normals;
  for (size_t i = 0; i < triangles.size(); ++i) {
    // i / 3 * 3 is the first corner of the triangle that i belongs to: 7 gives 6.
    const Vec3& corner = positions[triangles[i / 3 * 3]];
    const Vec3 own = Normalized(glm::cross(positions[triangles[i / 3 * 3 + 1]] - corner,
                                           positions[triangles[i / 3 * 3 + 2]] - corner));
    Vec3 sum = own * 1e-6f;
    // The limit is about 53 degrees: a face tilted by 45 (cosine 0.71) is smoothed in, one tilted
    // by 60 (0.5) leaves an edge. Multiplying by the length spares normalizing each face.
    for (const Vec3& face : facesAt[triangles[i]])
      if (glm::dot(face, own) > kSharp * glm::length(face)) sum += face;
    normals.push_back(Normalized(sum));
  }
  return normals;
}

Shared<Mesh> MeshOf(const Mesh::Data& joined, const std::vector<uint32_t>& triangles) {
  auto corners = [&]<class T>(const std::vector<T>& values) {
    std::vector<T> all;
    if (!values.empty())
      for (uint32_t corner : triangles) all.push_back(values[corner]);
    return all;
  };
  // Each triangle corner gets a vertex of its own, because its normal may differ from its
  // neighbours', so the indices just count up. All the lists below must keep this order.
  std::vector<uint32_t> inTurn(triangles.size());
  std::iota(inTurn.begin(), inTurn.end(), 0u);
  auto mesh = Shared<Mesh>::Make();
  mesh->SetPositions(corners(joined.positions));
  mesh->SetNormals(NormalsOf(joined.positions, triangles));
  mesh->SetColors(corners(joined.colors));
  mesh->SetCoordinates(0, corners(joined.coordinates[0]));
  mesh->SetTriangles(std::move(inTurn));
  mesh->SetPacked(true);  // which also joins equal corners again
  return mesh;
}

}  // namespace

std::vector<CoarseForm> CoarseForm::MakeAll(const Mesh::Data& model) {
  std::vector<CoarseForm> forms;
  if (model.subMeshes.empty() || model.subMeshes[0].empty()) return forms;
  const Mesh::Data joined = Joined(model);
  const std::vector<Vec3>& positions = joined.positions;
  const std::vector<uint32_t>& triangles = joined.subMeshes[0];
  // The library measures errors relative to this scale: at 2, the limit of 0.01 metres goes in as
  // 0.005, and an error of 0.004 comes back as 0.008 metres.
  const float size = meshopt_simplifyScale(&positions[0].x, positions.size(), sizeof(Vec3));
  size_t count = triangles.size();
  for (float most : kErrors) {
    float error = 0;
    // The library needs room for as many indices as it is given. Each round starts from the full
    // triangles, so errors do not add up, and with a wanted count of 0 only the limit of error
    // holds it back.
    std::vector<uint32_t> fewer(triangles.size());
    fewer.resize(meshopt_simplify(fewer.data(), triangles.data(), triangles.size(), &positions[0].x,
                                  positions.size(), sizeof(Vec3), 0, most / size, 0, &error));
    // Measured against the last form kept: from 3000 indices, 2800 is skipped, 2700 is kept, and
    // the next needs 2430 or fewer.
    if (fewer.empty() || fewer.size() > count * 9 / 10) continue;  // not worth it
    count = fewer.size();
    // From close by, even the smallest change of normals would show.
    forms.push_back({MeshOf(joined, fewer), std::max(error * size, kErrors[0])});
  }
  return forms;
}
