/*
 * Builds meshes from binary glTF files and from recipes that assemble built-in shapes. Both
 * readers first work out the parts with their rest poses, then add vertices, already moved to
 * their place in the model, to one Gathering. Its Finish hands the arrays to the mesh in the order
 * that the setters need. Damaged numbers in a glTF file end the reading before the mesh is
 * touched, while a recipe logs its problems and goes on with what remains.
 */
#include "engine/render/mesh_file.h"

#include <algorithm>
#include <cstring>
#include <numeric>
#include <optional>

#define TINYGLTF_NO_STB_IMAGE
#define TINYGLTF_NO_STB_IMAGE_WRITE
#define TINYGLTF_NO_INCLUDE_STB_IMAGE
#define TINYGLTF_NO_INCLUDE_STB_IMAGE_WRITE
#include <tiny_gltf.h>

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/render/gltf_space.h"
#include "engine/render/material_prepared.h"

namespace {

// Numbers in a file, whatever their size.
struct Numbers {
  // Points into the buffers of the model, which must outlive it. The stride is larger than one
  // element where channels are interleaved.
  const unsigned char* first;
  size_t count, stride;
  int components, type;
  bool areShares;  // whole numbers that stand for -1 to 1

  double At(size_t i, int component) const {
    const unsigned char* from = first + i * stride +
                                static_cast<size_t>(component * tinygltf::GetComponentSizeInBytes(
                                                                    static_cast<uint32_t>(type)));
    // The argument only tells the type; its value is overwritten. Copying the bytes avoids reading
    // a number from an address that is not aligned for it.
    auto read = [&]<class T>(T value) {
      std::memcpy(&value, from, sizeof value);
      const auto number = static_cast<double>(value);
      if (std::is_floating_point_v<T> || !areShares) return number;
      // As a share, an unsigned byte of 255 gives 1. A signed byte of -128 would give -1.008,
      // hence the limit.
      return std::max(number / static_cast<double>(std::numeric_limits<T>::max()), -1.0);
    };
    switch (type) {
      case TINYGLTF_COMPONENT_TYPE_BYTE: return read(int8_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return read(uint8_t());
      case TINYGLTF_COMPONENT_TYPE_SHORT: return read(int16_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return read(uint16_t());
      case TINYGLTF_COMPONENT_TYPE_INT: return read(int32_t());
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return read(uint32_t());
      case TINYGLTF_COMPONENT_TYPE_FLOAT: return read(float());
      case TINYGLTF_COMPONENT_TYPE_DOUBLE: return read(double());
      default: return 0;
    }
  }
};

// Returns none when they are not all in the file.
std::optional<Numbers> FindNumbers(const tinygltf::Model& model, int index) {
  // An index of -1 is normal here: it stands for an attribute that the primitive does not have.
  if (index < 0 || static_cast<size_t>(index) >= model.accessors.size()) return std::nullopt;
  const tinygltf::Accessor& accessor = model.accessors[static_cast<size_t>(index)];
  // Sparse accessors are refused, since their replaced values lie elsewhere and the plain ones
  // would be wrong.
  if (accessor.bufferView < 0 || accessor.sparse.isSparse ||
      static_cast<size_t>(accessor.bufferView) >= model.bufferViews.size())
    return std::nullopt;
  const tinygltf::BufferView& view = model.bufferViews[static_cast<size_t>(accessor.bufferView)];
  if (view.buffer < 0 || static_cast<size_t>(view.buffer) >= model.buffers.size())
    return std::nullopt;
  const std::vector<unsigned char>& bytes = model.buffers[static_cast<size_t>(view.buffer)].data;
  const int components = tinygltf::GetNumComponentsInType(static_cast<uint32_t>(accessor.type));
  const int size =
      components * tinygltf::GetComponentSizeInBytes(static_cast<uint32_t>(accessor.componentType));
  const int stride = accessor.ByteStride(view);
  const size_t begin = view.byteOffset + accessor.byteOffset;
  // The last element needs only its own size, not a full stride: three positions of 12 bytes at
  // stride 32 take 2 * 32 + 12 = 76 bytes. The start is compared before it is subtracted, because
  // the unsigned difference would wrap.
  if (components < 1 || size < 1 || stride < size || accessor.count == 0 ||
      accessor.count > bytes.size() || begin > bytes.size() ||
      (accessor.count - 1) * static_cast<size_t>(stride) + static_cast<size_t>(size) >
          bytes.size() - begin)
    return std::nullopt;
  return Numbers{bytes.data() + begin, accessor.count,         static_cast<size_t>(stride),
                 components,           accessor.componentType, accessor.normalized};
}

// Where the file has fewer components than the vector, the others are those of `missing`.
template <class Vector>
bool ReadVectors(const tinygltf::Model& model, int index, const Vector& missing,
                 std::vector<Vector>& vectors) {
  const std::optional<Numbers> numbers = FindNumbers(model, index);
  if (!numbers) return false;
  // Filling first and then overwriting leaves the defaults where the file has less: a colour of
  // three components keeps the alpha of `missing`. Components beyond the vector's length are
  // ignored.
  vectors.assign(numbers->count, missing);
  for (size_t i = 0; i < vectors.size(); ++i)
    for (int k = 0; k < std::min(Vector::length(), numbers->components); ++k)
      vectors[i][k] = static_cast<float>(numbers->At(i, k));
  return true;
}

// Returns none when a triangle needs a vertex that is not there.
std::optional<std::vector<uint32_t>> ReadCorners(const tinygltf::Model& model,
                                                 const tinygltf::Primitive& primitive,
                                                 size_t vertexCount) {
  // A primitive without indices uses its vertices in order, so this 0, 1, 2... is then the answer.
  std::vector<uint32_t> corners(vertexCount);
  std::iota(corners.begin(), corners.end(), 0u);
  if (primitive.indices < 0) return corners;
  const std::optional<Numbers> numbers = FindNumbers(model, primitive.indices);
  if (!numbers) return std::nullopt;
  corners.resize(numbers->count);
  for (size_t i = 0; i < corners.size(); ++i) {
    const double vertex = numbers->At(i, 0);
    // Written as a negation so that NaN, possible in a float accessor, is refused too. A double
    // holds every 32-bit index exactly.
    if (!(vertex >= 0 && vertex < static_cast<double>(vertexCount))) return std::nullopt;
    corners[i] = static_cast<uint32_t>(vertex);
  }
  return corners;
}

Mat4 LocalMatrix(const tinygltf::Node& node) {
  auto number = [](const std::vector<double>& values, size_t i) {
    return static_cast<float>(values[i]);
  };
  Mat4 matrix(1.0f);
  // glTF stores matrices column by column, and the first subscript here is the column: number 12
  // goes to column 3, row 0, the x of the translation.
  if (node.matrix.size() == 16) {
    for (size_t i = 0; i < 16; ++i)
      matrix[static_cast<int>(i / 4)][static_cast<int>(i % 4)] = number(node.matrix, i);
    return GltfSpace::Matrix(matrix);
  }
  Vec3 position(0, 0, 0), scale(1, 1, 1);
  Quat rotation(1, 0, 0, 0);
  if (const auto& t = node.translation; t.size() == 3)
    position = {number(t, 0), number(t, 1), number(t, 2)};
  if (const auto& s = node.scale; s.size() == 3) scale = {number(s, 0), number(s, 1), number(s, 2)};
  // The file has x, y, z, w, but the constructor takes w first. A field that is absent or has the
  // wrong length leaves the neutral value.
  if (const auto& r = node.rotation; r.size() == 4)
    rotation = Quat(number(r, 3), number(r, 0), number(r, 1), number(r, 2));
  return ToMatrix(GltfSpace::Point(position), GltfSpace::Rotation(rotation), scale);
}

// One part for each node.
std::vector<Mesh::Part> PartsOf(const tinygltf::Model& model) {
  // The file lists children, but the poses need the way up. Child numbers out of range are
  // ignored, and if two nodes claim the same child, the later one wins.
  std::vector<int> parents(model.nodes.size(), -1);
  for (size_t i = 0; i < model.nodes.size(); ++i)
    for (int child : model.nodes[i].children)
      if (child >= 0 && static_cast<size_t>(child) < parents.size())
        parents[static_cast<size_t>(child)] = static_cast<int>(i);
  std::vector<Mesh::Part> parts;
  for (size_t i = 0; i < model.nodes.size(); ++i) {
    Mat4 rest(1.0f);
    int steps = 0;
    // Climbs to the root and multiplies each ancestor from the left, so the node's own matrix acts
    // first. The limit on steps ends the loop if nodes form a circle.
    for (int node = static_cast<int>(i); node >= 0 && steps < 256;
         node = parents[static_cast<size_t>(node)], ++steps)
      rest = LocalMatrix(model.nodes[static_cast<size_t>(node)]) * rest;
    // Parts keep the numbers of the nodes, which AddPrimitive relies on when it looks up a pose by
    // node.
    parts.push_back({model.nodes[i].name, rest, parents[i]});
  }
  return parts;
}

// Collects the whole model before the mesh is changed. The arrays for vertices have to grow
// together, since an index means the same vertex in all of them.
struct Gathering {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> coordinates;
  std::vector<Color> colors;
  std::vector<uint8_t> partOfVertex;
  std::vector<std::vector<uint32_t>> subMeshes;
  bool hasColors = false, lacksNormals = false;

  // Material numbers become sub-mesh numbers: -1, for none, goes to 0, and 20 goes to 15. Material
  // 3 alone also creates empty lists 0 to 2. The reference holds only until the next call, which
  // may move the lists.
  std::vector<uint32_t>& SubMesh(int number) {
    constexpr int kMost = 16;
    const auto place = static_cast<size_t>(std::clamp(number, 0, kMost - 1));
    if (subMeshes.size() <= place) subMeshes.resize(place + 1);
    return subMeshes[place];
  }

  // Moves the arrays out, so it can be called once only.
  bool Finish(Mesh& mesh, std::vector<Mesh::Part> parts) {
    if (positions.empty()) {
      Log::Error("the model has no triangles", &mesh);
      return false;
    }
    // Positions go first because they set the count that the other arrays are checked against.
    // After a refusal the later setters are not called.
    bool done = mesh.SetPositions(std::move(positions)) && mesh.SetNormals(std::move(normals)) &&
                mesh.SetCoordinates(0, std::move(coordinates));
    if (hasColors) done = done && mesh.SetColors(std::move(colors));
    for (size_t i = 0; i < subMeshes.size(); ++i)
      done = done && mesh.SetTriangles(std::move(subMeshes[i]), static_cast<int>(i));
    // One primitive without normals is enough to recalculate them for the whole mesh. This needs
    // the triangles, so it comes after them.
    if (lacksNormals) mesh.RecalculateNormals();
    // With a single part, or none, there is nothing to move separately, and the mesh stays without
    // parts.
    if (parts.size() > 1) done = done && mesh.SetParts(std::move(parts), std::move(partOfVertex));
    mesh.RecalculateBounds();
    return done;
  }
};

// The node that a vertex follows: that of the joint with the largest weight.
int StrongestJoint(const tinygltf::Skin& skin, const Vec4& joints, const Vec4& weights, int node) {
  // Weights 0.2, 0.5, 0.3, 0 pick the second joint; of equal weights the first wins. The joint's
  // number counts within the skin and is translated to a node. If the skin has no such joint, the
  // primitive's own node is used.
  int strongest = 0;
  for (int i = 1; i < 4; ++i)
    if (weights[i] > weights[strongest]) strongest = i;
  const auto joint = static_cast<size_t>(std::max(0.0f, joints[strongest]));
  return joint < skin.joints.size() ? skin.joints[joint] : node;
}

// Adds a primitive, moved to the place of its node unless it is skinned.
bool AddPrimitive(const tinygltf::Model& model, const tinygltf::Primitive& primitive,
                  const tinygltf::Skin* skin, const std::vector<Mesh::Part>& parts, int node,
                  Gathering& gathering) {
  // Points, lines and strips are passed over without making the model fail. A mode of -1 means
  // that none was set.
  if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1) return true;
  auto find = [&](const char* name) {
    auto found = primitive.attributes.find(name);
    return found == primitive.attributes.end() ? -1 : found->second;
  };
  std::vector<Vec3> positions, normals;
  if (!ReadVectors(model, find("POSITION"), Vec3(0), positions)) return false;
  // For channels that a model can do without. One that is missing or has another length is filled
  // with the default, so the loop below can index all of them alike.
  auto read = [&](const char* name, const auto& missing, auto& vectors) {
    if (ReadVectors(model, find(name), missing, vectors) && vectors.size() == positions.size())
      return true;
    vectors.assign(positions.size(), missing);
    return false;
  };
  std::vector<Vec2> coordinates;
  std::vector<Vec4> colors, joints, weights;
  // The |= operator evaluates its right side each time, so the array is filled even if the flag
  // was already set.
  gathering.lacksNormals |= !read("NORMAL", kUp, normals);
  gathering.hasColors |= read("COLOR_0", Vec4(1), colors);
  // The default y of 1 becomes 0 when the loop below flips it.
  read("TEXCOORD_0", Vec2(0, 1), coordinates);
  // Here && does stop early and may leave joints and weights empty. They are read only when this
  // is true.
  const bool isSkinned =
      skin && read("JOINTS_0", Vec4(0), joints) && read("WEIGHTS_0", Vec4(0), weights);
  const std::optional<std::vector<uint32_t>> corners =
      ReadCorners(model, primitive, positions.size());
  if (!corners) return false;

  // glTF ignores the node's own transform for a skinned mesh, so applying it would move the
  // vertices twice.
  const Mat4 place = isSkinned ? Mat4(1.0f) : parts[static_cast<size_t>(node)].rest;
  // The inverse transpose keeps normals at right angles to their surface under uneven scale: with
  // x doubled, (1, 1, 0) turns to (0.5, 1, 0) before it is normalized.
  const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
  // Indices count from 0 within each primitive, so they are raised by the number of vertices
  // gathered before.
  const auto first = static_cast<uint32_t>(gathering.positions.size());
  for (size_t i = 0; i < positions.size(); ++i) {
    gathering.positions.emplace_back(place * Vec4(GltfSpace::Point(positions[i]), 1));
    gathering.normals.push_back(Normalized(turn * GltfSpace::Point(normals[i])));
    gathering.coordinates.emplace_back(coordinates[i].x, 1 - coordinates[i].y);
    gathering.colors.push_back({colors[i].x, colors[i].y, colors[i].z, colors[i].w});
    const int part = isSkinned ? StrongestJoint(*skin, joints[i], weights[i], node) : node;
    // A mesh has at most 64 parts. Where the model has more nodes, ReadGlb drops the parts, and
    // these numbers go unused.
    gathering.partOfVertex.push_back(static_cast<uint8_t>(std::clamp(part, 0, 63)));
  }
  std::vector<uint32_t>& triangles = gathering.SubMesh(primitive.material);
  // Normally the last two corners change places: with first = 100, the triangle 5, 6, 7 becomes
  // 105, 107, 106. A mirroring matrix turns triangles over once more, so there they keep the order
  // of the file.
  const bool mirrored = glm::determinant(glm::mat3(place)) < 0;
  for (size_t i = 0; i + 2 < corners->size(); i += 3)
    for (size_t k : {size_t{0}, size_t{mirrored ? 1u : 2u}, size_t{mirrored ? 2u : 1u}})
      triangles.push_back(first + (*corners)[i + k]);
  return true;
}

// Position and rotation are relative to the parent, which has to stand earlier in the list.
struct RecipePart {
  std::string name, parent;
  Vec3 position{0, 0, 0};
  Quat rotation{1, 0, 0, 0};
  void Describe(Fields& fields) {
    fields("name", name);
    fields("parent", parent);
    fields("position", position);
    fields("rotation", rotation);
  }
};
// The place is relative to the part. Radius and segments matter only when a size is given.
struct RecipePiece {
  std::string shape = "rounded_box", part;
  Vec3 position{0, 0, 0};
  Quat rotation{1, 0, 0, 0};
  Vec3 scale{1, 1, 1};
  Vec3 size{0, 0, 0};  // of a rounded box whose edges keep their radius
  float radius = 0.05f;
  int segments = 2;
  Color color = Color::White;
  int material = 0;
  void Describe(Fields& fields) {
    fields("shape", shape);
    fields("part", part);
    fields("position", position);
    fields("rotation", rotation);
    fields("scale", scale);
    fields("size", size);
    fields("radius", radius);
    fields("segments", segments);
    fields("color", color);
    fields("material", material);
  }
};
struct Recipe {
  std::vector<RecipePart> parts;
  std::vector<RecipePiece> pieces;
  void Describe(Fields& fields) {
    fields("parts", parts);
    fields("pieces", pieces);
  }
};

// Returns false when there is no such shape.
bool AddPiece(const RecipePiece& piece, int part, const Mat4& placeOfPart, Gathering& gathering) {
  // A size takes precedence, and the name of the shape is then not looked at. Stretching the
  // built-in box instead would stretch its rounded edges too.
  Shared<Mesh> shape = piece.size != Vec3(0, 0, 0)
                           ? Mesh::MakeRoundedBox(piece.size, piece.radius, piece.segments)
                           : Mesh::Builtin(piece.shape);
  if (!shape) return false;
  Mesh placed;
  // Combining a single piece applies the matrix and also takes care of normals under uneven scale
  // and of mirrored pieces. The scale acts on top of a given size.
  placed.Combine({{shape, 0, placeOfPart * ToMatrix(piece.position, piece.rotation, piece.scale)}});
  const auto first = static_cast<uint32_t>(gathering.positions.size());
  const auto count = static_cast<size_t>(placed.VertexCount());
  auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
  append(gathering.positions, placed.Positions());
  append(gathering.normals, placed.Normals());
  append(gathering.coordinates, placed.Coordinates());
  // Colours are converted to light before they are stored; alpha is not a colour and stays.
  const Color light{ToLight(piece.color.r), ToLight(piece.color.g), ToLight(piece.color.b),
                    piece.color.a};
  gathering.colors.insert(gathering.colors.end(), count, light);
  gathering.partOfVertex.insert(gathering.partOfVertex.end(), count, static_cast<uint8_t>(part));
  std::vector<uint32_t>& triangles = gathering.SubMesh(piece.material);
  for (uint32_t index : placed.Triangles()) triangles.push_back(first + index);
  return true;
}

}  // namespace

bool MeshFile::ReadGlb(Mesh& mesh, const std::vector<uint8_t>& file) {
  tinygltf::Model model;
  tinygltf::TinyGLTF reader;
  // Accepts each image without decoding it. tinygltf has no loader of its own with the stb parts
  // switched off, and a model with embedded images would fail to load.
  reader.SetImageLoader([](tinygltf::Image*, int, std::string*, std::string*, int, int,
                           const unsigned char*, int, void*) { return true; },
                        nullptr);
  std::string error, warning;
  // The reader takes the length as an unsigned int, so a longer file would be cut off.
  if (file.size() > UINT32_MAX ||
      !reader.LoadBinaryFromMemory(&model, &error, &warning, file.data(),
                                   static_cast<unsigned>(file.size()))) {
    Log::Error("the model cannot be read: " + error.substr(0, error.find('\n')), &mesh);
    return false;
  }
  std::vector<Mesh::Part> parts = PartsOf(model);
  Gathering gathering;
  // Goes by nodes rather than meshes, so a mesh that two nodes use is added twice, each time in
  // its own place.
  for (size_t i = 0; i < model.nodes.size(); ++i) {
    const tinygltf::Node& node = model.nodes[i];
    if (node.mesh < 0 || static_cast<size_t>(node.mesh) >= model.meshes.size()) continue;
    const tinygltf::Skin* skin =
        node.skin >= 0 && static_cast<size_t>(node.skin) < model.skins.size()
            ? &model.skins[static_cast<size_t>(node.skin)]
            : nullptr;
    for (const tinygltf::Primitive& primitive :
         model.meshes[static_cast<size_t>(node.mesh)].primitives)
      if (!AddPrimitive(model, primitive, skin, parts, static_cast<int>(i), gathering)) {
        Log::Error("the model's numbers are damaged", &mesh);
        return false;
      }
  }
  // Vertices already stand in their rest pose, so without parts the model looks the same but
  // cannot move.
  if (parts.size() > 64) {
    Log::Warning("the model has more than 64 nodes and stays in one piece", &mesh);
    parts.clear();
  }
  return gathering.Finish(mesh, std::move(parts));
}

bool MeshFile::ReadRecipe(Mesh& mesh, const std::vector<uint8_t>& file) {
  Recipe recipe;
  auto problems = JsonFields::ReadText(JsonFields::TextIn(file), JsonFields::Describing(recipe),
                                       JsonFields::Unknown::Report);
  // Problems are reported but do not stop the reading; the fields that could be read are still
  // used.
  for (const auto& problem : problems)
    Log::Error((problem.field.empty() ? "" : problem.field + " ") + problem.message, &mesh);

  std::vector<Mesh::Part> parts;
  // Searches only the parts added so far, which is why parents must come first and why no circle
  // can form. An empty name gives -1 without a message, and of equal names the first wins.
  auto findPart = [&](const std::string& name) {
    for (size_t i = 0; i < parts.size(); ++i)
      if (parts[i].name == name) return static_cast<int>(i);
    if (!name.empty()) Log::Error("there is no part " + name + " before this place", &mesh);
    return -1;
  };
  for (const RecipePart& part : recipe.parts) {
    int parent = findPart(part.parent);
    Mat4 rest = ToMatrix(part.position, part.rotation, {1, 1, 1});
    // The parent's pose is already relative to the whole mesh, so one product is enough: a part 2
    // above a parent at height 1 rests at height 3.
    if (parent >= 0) rest = parts[static_cast<size_t>(parent)].rest * rest;
    parts.push_back({part.name, rest, parent});
  }

  Gathering gathering;
  gathering.hasColors = true;
  for (const RecipePiece& piece : recipe.pieces) {
    // A piece with no part, or an unknown one, goes to part 0 and is placed relative to it. In a
    // recipe without parts it is placed in the mesh directly.
    const int part = std::max(0, findPart(piece.part));
    if (!AddPiece(piece, part, parts.empty() ? Mat4(1.0f) : parts[static_cast<size_t>(part)].rest,
                  gathering))
      Log::Error("there is no built-in shape " + piece.shape, &mesh);
  }
  // An unknown shape is logged and left out, which alone does not make this false unless no
  // vertices remain.
  return gathering.Finish(mesh, std::move(parts));
}
