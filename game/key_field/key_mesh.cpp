/*
 * Turns the body of one key prefab into vertex lists and copies them, key by key, into the arrays
 * of one big mesh. Keyboard_Key_Source reads the body once from a temporary clone and caches it.
 * BuildGridKeyTemplate unrolls it into three separate corners per triangle, and
 * BuildFarKeyTemplate boils that list down to a simple block. AppendKeyFromTemplate then adds one
 * key at a time to a Keyboard_Mesh_Buffers, which needs Begin before the first key and MakeMesh
 * after the last.
 */
#include "game/key_field/key_mesh.h"

#include "engine/core/run_static.h"
#include "engine/render/material_prepared.h"
#include "engine/scene/scene_object.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/keyboard_layout.h"

namespace Game {
namespace {

// Both sources belong to the prefab stored beside them. Each is filled on its first request, so
// the high quality one costs nothing until it is asked for.
struct Cache {
  Ref<ZTL_Key> prefab;
  std::optional<Keyboard_Key_Source> usual, highQuality;
};
RunStatic<Cache> s_keySources;

// Colours of vertices are not converted on their way to the shader.
Color ToLinearLight(const Color& seen) {
  return {ToLight(seen.r), ToLight(seen.g), ToLight(seen.b), seen.a};
}

// The 1 in the fourth place lets the matrix move the point as well as turn and scale it.
Vec3 Transformed(const Mat4& matrix, const Vec3& point) { return Vec3(matrix * Vec4(point, 1)); }

}  // namespace

// The pointer leads into the cache, so it holds only until a call finds another prefab. A failed
// build is not remembered: the optional stays empty and the next call tries again.
const Keyboard_Key_Source* Keyboard_Key_Source::Get(bool highQuality) {
  Cache& cache = *s_keySources;
  Ref<ZTL_Key> prefab = Factory_Keyboard::KeyPrefab();
  // Both variants go at once, because a changed prefab makes either of them stale.
  if (cache.prefab != prefab) cache = {prefab, {}, {}};
  std::optional<Keyboard_Key_Source>& source = highQuality ? cache.highQuality : cache.usual;
  if (!source) source = TryBuild(highQuality);
  return source ? &*source : nullptr;
}

// Prefers the renderer that the key names itself. Otherwise takes the first usable child whose
// shader name lacks "Alphabet", which is how the letter is told apart from the body.
Ref<MeshRenderer> Keyboard_Key_Source::TryGetBaseRenderer(ZTL_Key& key) {
  auto isUsable = [](const Ref<MeshRenderer>& renderer) {
    return renderer && renderer->IsActiveAndEnabled();
  };
  if (isUsable(key.BaseRenderer())) return key.BaseRenderer();
  for (const Ref<MeshRenderer>& renderer : key.Owner().GetAllInChildren<MeshRenderer>(true)) {
    Shared<Material> material = renderer->SharedMaterial();
    if (isUsable(renderer) && material &&
        material->ShaderName().find("Alphabet") == std::string::npos)
      return renderer;
  }
  return {};
}

std::optional<Keyboard_Key_Source> Keyboard_Key_Source::TryBuild(bool highQuality) {
  Ref<ZTL_Key> prefab = Factory_Keyboard::KeyPrefab();
  if (!prefab) return std::nullopt;
  // Destroys the clone on every way out of the function, including the early return for a key
  // without a body.
  struct Copy {
    Ref<ZTL_Key> key;
    ~Copy() {
      if (key) Destroy(Ref<SceneObject>(&key->Owner()));
    }
  } copy{Clone(prefab)};
  Ref<MeshRenderer> body = TryGetBaseRenderer(*copy.key);
  if (!body || !body->GetMesh() || !body->SharedMaterial()) return std::nullopt;
  Shared<Mesh> mesh = body->GetMesh();
  // Only the geometry is swapped. Matrix and material still come from the body, so this mesh must
  // be modelled in the same local space as the one it replaces.
  if (highQuality && Factory_Keyboard::KeyHighQualityMesh())
    mesh = Factory_Keyboard::KeyHighQualityMesh();

  Keyboard_Key_Source source;
  source.positions = mesh->Positions();
  source.normals = mesh->Normals();
  source.coordinates = mesh->Coordinates();
  source.triangles = Keyboard_Mesh_Math::AllTriangles(*mesh);
  // Goes from the mesh to the world and back into the key. The key's own scale cancels out on the
  // way, which is why it is kept apart in keyLocalScale and multiplied in again by whoever places
  // the key.
  source.baseLocalFromKey =
      copy.key->GetTransform().InverseWorldMatrix() * body->GetTransform().WorldMatrix();
  source.keyLocalScale = copy.key->GetTransform().LocalScale();
  source.material = body->SharedMaterial();
  source.MeasureHeight();
  return source;
}

// Without positions topHeight keeps USUAL_TOP_HEIGHT.
void Keyboard_Key_Source::MeasureHeight() {
  if (positions.empty()) return;
  Mat4 matrix = ToMatrix({0, 0, 0}, {1, 0, 0, 0}, keyLocalScale) * baseLocalFromKey;
  // Starts at the lowest float instead of 0, so that a body lying wholly below its centre gets its
  // true negative height.
  topHeight = std::numeric_limits<float>::lowest();
  for (const Vec3& position : positions)
    topHeight = std::max(topHeight, Transformed(matrix, position).y);
}

void Keyboard_Mesh_Buffers::Begin(size_t vertexCount) {
  auto begin = [&](auto&... channels) { ((channels.clear(), channels.reserve(vertexCount)), ...); };
  auto& flat = arrays.coordinates;
  arrays.subMeshes.resize(1);
  // These are the channels that AppendKeyFromTemplate fills, one entry per corner. A channel added
  // there has to be cleared here too, or a second use of the buffers would leave it longer than
  // the others. The indices get the same room, since corners are not shared.
  begin(arrays.positions, arrays.normals, arrays.colors, flat[0], flat[1], flat[2],
        arrays.coordinates3[3], flat[4], arrays.subMeshes[0]);
}

Shared<Mesh> Keyboard_Mesh_Buffers::MakeMesh() {
  Shared<Mesh> mesh = Shared<Mesh>::Make();
  mesh->SetName("Keyboard_Baked_Mesh");
  mesh->SetPacked(true);
  mesh->UploadFrom(arrays);
  return mesh;
}

namespace Keyboard_Mesh_Math {
namespace {

// The two directions that a face's places are counted along.
std::pair<Vec3, Vec3> FaceAxes(Face face, const Axes& axes) {
  // Face::Other has no axes of its own and would end up with the last pair, so callers sort it out
  // first.
  if (face == Face::Top) return {axes.right, axes.forward};
  if (face == Face::Right) return {axes.forward, axes.up};
  return {axes.right, axes.up};
}

}  // namespace

// Indices are copied unchanged, so those of all submeshes must count from the start of the same
// position list.
std::vector<uint32_t> AllTriangles(const Mesh& mesh) {
  std::vector<uint32_t> all;
  for (int i = 0; i < mesh.SubMeshCount(); ++i) {
    const auto& triangles = mesh.Triangles(i);
    all.insert(all.end(), triangles.begin(), triangles.end());
  }
  return all;
}

// The top is tested first and with its sign, so undersides become Other, while left and right, or
// front and back, share a kind. Order matters on slanted rims: at 45 degrees both up and right
// give 0.71, above the threshold of 0.65, and the triangle counts as Top.
Face Classify(const Vec3& p0, const Vec3& p1, const Vec3& p2, const Axes& axes) {
  Vec3 normal = Normalized(glm::cross(p1 - p0, p2 - p0));
  if (glm::dot(normal, axes.up) >= TOP_FACE_NORMAL_THRESHOLD) return Face::Top;
  if (std::abs(glm::dot(normal, axes.right)) >= TOP_FACE_NORMAL_THRESHOLD) return Face::Right;
  if (std::abs(glm::dot(normal, axes.forward)) >= TOP_FACE_NORMAL_THRESHOLD) return Face::Forward;
  return Face::Other;
}

FaceBounds CalculateFaceBounds(const Keyboard_Key_Source& source, const Mat4& matrix,
                               const Axes& axes) {
  FaceBounds bounds;
  bool found[3] = {};
  for (size_t i = 0; i + 2 < source.triangles.size(); i += 3) {
    Vec3 corners[3];
    for (size_t k = 0; k < 3; ++k)
      corners[k] = Transformed(matrix, source.positions[source.triangles[i + k]]);
    Face face = Classify(corners[0], corners[1], corners[2], axes);
    // Must come before the index is used: Other has the value 3, one past the end of the arrays.
    if (face == Face::Other) continue;
    auto index = static_cast<size_t>(face);
    auto [uAxis, vAxis] = FaceAxes(face, axes);
    for (const Vec3& corner : corners) {
      Vec2 place(glm::dot(corner, uAxis), glm::dot(corner, vAxis));
      // The first corner of a kind sets both limits, so no starting value can widen the bounds.
      bounds.min[index] = found[index] ? glm::min(bounds.min[index], place) : place;
      bounds.max[index] = found[index] ? glm::max(bounds.max[index], place) : place;
      found[index] = true;
    }
  }
  for (size_t face = 0; face < 3; ++face)
    if (!found[face]) bounds.max[face] = Vec2(1);
  return bounds;
}

// Gives the place as a share of the bounds along each axis, limited to 0 to 1. Between -0.2 and
// 0.2, a place of 0.1 becomes 0.3 / 0.4 = 0.75. An axis without extent stays 0 instead of dividing
// by zero.
Vec2 CalculateTopLocalUvRaw(const Vec3& local, const Vec2& uvMin, const Vec2& uvMax,
                            const Vec3& uAxis, const Vec3& vAxis) {
  Vec2 place(glm::dot(local, uAxis), glm::dot(local, vAxis)), raw(0);
  for (int i = 0; i < 2; ++i)
    if (uvMin[i] != uvMax[i]) raw[i] = Clamp01((place[i] - uvMin[i]) / (uvMax[i] - uvMin[i]));
  return raw;
}

Vec2 CalculateAtlasUv(int letter, const Vec2& rawUv) {
  constexpr int kColumns = Keyboard_Static::ALPHABET_ATLAS_COLUMNS,
                kRows = Keyboard_Static::ALPHABET_ATLAS_ROWS;
  constexpr float kPadding = Keyboard_Static::ALPHABET_ATLAS_UV_PADDING;
  letter = std::clamp(letter, 0, kColumns * kRows - 1);
  // Letters run from the top row down while v grows upwards. In an atlas of 8 columns and 4 rows,
  // letter 10 would lie in column 2 and row 4 - 1 - 1 = 2 from the bottom.
  Vec2 cell(letter % kColumns, kRows - 1 - letter / kColumns);
  Vec2 inCell = Vec2(kPadding) + (1 - 2 * kPadding) * glm::max(rawUv, Vec2(0));
  return (inCell + cell) / Vec2(kColumns, kRows);
}

std::vector<GridKeyVertex> BuildGridKeyTemplate(const Keyboard_Key_Source& source,
                                                const Mat4& matrix, const Axes& axes) {
  const FaceBounds bounds = CalculateFaceBounds(source, matrix, axes);
  // The transposed inverse keeps normals at right angles to their faces when the scale differs by
  // axis. It needs a matrix that can be inverted, so no scale may be 0.
  const Mat4 normalMatrix = glm::transpose(glm::inverse(matrix));
  std::vector<GridKeyVertex> key;
  key.reserve(source.triangles.size());
  for (size_t i = 0; i + 2 < source.triangles.size(); i += 3) {
    Vec3 corners[3];
    for (size_t k = 0; k < 3; ++k)
      corners[k] = Transformed(matrix, source.positions[source.triangles[i + k]]);
    Face face = Classify(corners[0], corners[1], corners[2], axes);
    for (size_t k = 0; k < 3; ++k) {
      uint32_t vertex = source.triangles[i + k];
      // Stands as it is where the mesh has fewer normals or coordinates than positions: the normal
      // points up and the coordinates are 0.
      GridKeyVertex corner{corners[k], kUp, Vec2(0), Vec2(0), face == Face::Top};
      if (vertex < source.normals.size())
        corner.normal = Normalized(Vec3(normalMatrix * Vec4(source.normals[vertex], 0)));
      if (vertex < source.coordinates.size()) corner.uv0 = source.coordinates[vertex];
      if (face != Face::Other) {
        auto index = static_cast<size_t>(face);
        auto [uAxis, vAxis] = FaceAxes(face, axes);
        corner.rawUv =
            CalculateTopLocalUvRaw(corners[k], bounds.min[index], bounds.max[index], uAxis, vAxis);
      }
      key.push_back(corner);
    }
  }
  return key;
}

// The foot spans the whole key and the top only its top faces, so the sides lean inwards as on the
// key. There is no underside: five faces of six corners make 30. At least one corner must be a top
// one, since only those pull the top's limits in from their extremes.
std::vector<GridKeyVertex> BuildFarKeyTemplate(const std::vector<GridKeyVertex>& key) {
  constexpr float kMost = std::numeric_limits<float>::max();
  Vec3 lowest(kMost), highest(-kMost);        // of the whole key
  Vec3 topLowest(kMost), topHighest(-kMost);  // of its top
  for (const GridKeyVertex& corner : key) {
    lowest = glm::min(lowest, corner.position);
    highest = glm::max(highest, corner.position);
    if (!corner.isTopFace) continue;
    topLowest = glm::min(topLowest, corner.position);
    topHighest = glm::max(topHighest, corner.position);
  }
  // This order round the block makes the cross product in addFace point upwards for the top.
  constexpr std::array<Vec2, 4> kAround{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}};
  std::array<Vec3, 4> foot, top;
  for (size_t i = 0; i < 4; ++i) {
    Vec3 place(kAround[i].x, 0, kAround[i].y);
    foot[i] = glm::mix(lowest, highest, place);
    top[i] = glm::mix(topLowest, topHighest, place + kUp);
  }
  std::vector<GridKeyVertex> block;
  auto addFace = [&](const std::array<Vec3, 4>& corners, bool isTop) {
    const Vec3 normal = Normalized(glm::cross(corners[1] - corners[0], corners[2] - corners[0]));
    // Lit like the key, which is round at its corners and its upper rim: hard edges look dark from
    // afar and glitter in the gaps between keys.
    const float roundness = isTop ? 0 : 0.7f;
    const Vec3 aside = Normalized(corners[3] - corners[0]) * roundness, up = kUp * roundness;
    // Tilts each corner's normal outwards and, at the upper rim, upwards. A side facing (-1, 0, 0)
    // gets about (-0.71, 0.5, -0.5) at its upper corner towards -z. With a roundness of 0 the top
    // stays flat.
    const std::array<Vec3, 4> bends{-aside, up - aside, up + aside, aside};
    for (size_t i : {0, 1, 2, 0, 2, 3})
      block.push_back({corners[i], Normalized(normal + bends[i]), kAround[i], kAround[i], isTop});
  };
  addFace(top, true);
  // Foot, top, top, foot keeps the normals of the sides pointing outwards and lets v run from 0 at
  // the foot to 1 at the top. The last side wraps round to corner 0.
  for (size_t i = 0, next = 1; i < 4; ++i, next = (i + 1) % 4)
    addFace({foot[next], top[next], top[i], foot[i]}, false);
  return block;
}

void AppendKeyFromTemplate(const std::vector<GridKeyVertex>& key, const Vec3& translation,
                           const KeyLook& look, Keyboard_Mesh_Buffers& buffers) {
  const Color color = ToLinearLight(look.color);
  Mesh::Data& to = buffers.arrays;
  // Indices simply count on from the corners already there: after a first key of 300 corners, the
  // second uses 300 to 599.
  auto base = static_cast<uint32_t>(to.positions.size());
  for (const GridKeyVertex& corner : key) {
    to.positions.push_back(corner.position + translation);
    to.normals.push_back(corner.normal);
    to.coordinates[0].push_back(corner.uv0);
    to.coordinates[1].push_back(corner.isTopFace ? CalculateAtlasUv(look.letter, corner.rawUv)
                                                 : Vec2(0));
    to.coordinates[2].emplace_back(look.keyNorm, 0);
    to.coordinates3[3].push_back(look.pressDirection);
    to.coordinates[4].push_back(corner.rawUv);
    to.colors.push_back(color);
    to.subMeshes[0].push_back(base++);
  }
}

}  // namespace Keyboard_Mesh_Math

}  // namespace Game
