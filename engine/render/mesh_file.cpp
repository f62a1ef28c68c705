#include "engine/render/mesh_file.h"

#include <algorithm>
#include <cstring>
#include <map>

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

// Numbers of an accessor, whatever their size; false when they are not all in the file.
bool ReadNumbers(const tinygltf::Model& model, int index, int components,
                 std::vector<float>& numbers) {
  if (index < 0 || static_cast<size_t>(index) >= model.accessors.size()) return false;
  const tinygltf::Accessor& accessor = model.accessors[static_cast<size_t>(index)];
  if (accessor.bufferView < 0 || accessor.sparse.isSparse ||
      static_cast<size_t>(accessor.bufferView) >= model.bufferViews.size())
    return false;
  const tinygltf::BufferView& view = model.bufferViews[static_cast<size_t>(accessor.bufferView)];
  if (view.buffer < 0 || static_cast<size_t>(view.buffer) >= model.buffers.size()) return false;
  const std::vector<unsigned char>& bytes = model.buffers[static_cast<size_t>(view.buffer)].data;
  int has = tinygltf::GetNumComponentsInType(static_cast<uint32_t>(accessor.type));
  int size = tinygltf::GetComponentSizeInBytes(static_cast<uint32_t>(accessor.componentType));
  int stride = accessor.ByteStride(view);
  if (has < 1 || size < 1 || stride < has * size) return false;
  size_t begin = view.byteOffset + accessor.byteOffset;
  if (accessor.count == 0 || accessor.count > bytes.size() || begin > bytes.size() ||
      (accessor.count - 1) * static_cast<size_t>(stride) + static_cast<size_t>(has * size) >
          bytes.size() - begin)
    return false;

  numbers.assign(accessor.count * static_cast<size_t>(components), 0);
  for (size_t i = 0; i < accessor.count; ++i)
    for (int k = 0; k < std::min(components, has); ++k) {
      const unsigned char* from =
          bytes.data() + begin + i * static_cast<size_t>(stride) + static_cast<size_t>(k * size);
      auto read = [&]<class T>(T) {
        T value;
        std::memcpy(&value, from, sizeof value);
        if constexpr (std::is_floating_point_v<T>)
          return static_cast<float>(value);
        else
          return accessor.normalized
                     ? std::max(static_cast<float>(value) /
                                    static_cast<float>(std::numeric_limits<T>::max()),
                                -1.0f)
                     : static_cast<float>(value);
      };
      float& number = numbers[i * static_cast<size_t>(components) + static_cast<size_t>(k)];
      switch (accessor.componentType) {
        case TINYGLTF_COMPONENT_TYPE_FLOAT: number = read(float()); break;
        case TINYGLTF_COMPONENT_TYPE_BYTE: number = read(int8_t()); break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: number = read(uint8_t()); break;
        case TINYGLTF_COMPONENT_TYPE_SHORT: number = read(int16_t()); break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: number = read(uint16_t()); break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: number = read(uint32_t()); break;
        default: return false;
      }
    }
  return true;
}

Mat4 LocalMatrix(const tinygltf::Node& node) {
  auto number = [](const std::vector<double>& values, size_t i) {
    return static_cast<float>(values[i]);
  };
  Mat4 matrix(1.0f);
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
  if (const auto& r = node.rotation; r.size() == 4)
    rotation = Quat(number(r, 3), number(r, 0), number(r, 1), number(r, 2));
  return ToMatrix(GltfSpace::Point(position), GltfSpace::Rotation(rotation), scale);
}

struct Gathering {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> coordinates;
  std::vector<Color> colors;
  std::vector<uint8_t> partOfVertex;
  std::vector<std::vector<uint32_t>> subMeshes;
  bool hasColors = false, lacksNormals = false;

  bool Finish(Mesh& mesh, std::vector<Mesh::Part> parts) {
    if (positions.empty()) {
      Log::Error("the model has no triangles", &mesh);
      return false;
    }
    bool done = mesh.SetPositions(std::move(positions)) && mesh.SetNormals(std::move(normals)) &&
                mesh.SetCoordinates(0, std::move(coordinates));
    if (hasColors) done = done && mesh.SetColors(std::move(colors));
    for (size_t i = 0; i < subMeshes.size(); ++i)
      done = done && mesh.SetTriangles(std::move(subMeshes[i]), static_cast<int>(i));
    if (lacksNormals) mesh.RecalculateNormals();
    if (parts.size() > 1) done = done && mesh.SetParts(std::move(parts), std::move(partOfVertex));
    mesh.RecalculateBounds();
    return done;
  }
};

// Adds a primitive as it stands in the model.
bool AddPrimitive(const tinygltf::Model& model, const tinygltf::Primitive& primitive,
                  const tinygltf::Skin* skin, const std::vector<Mesh::Part>& parts, int node,
                  Gathering& gathering) {
  if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1) return true;
  auto find = [&](const char* name) {
    auto found = primitive.attributes.find(name);
    return found == primitive.attributes.end() ? -1 : found->second;
  };
  std::vector<float> positions, normals, uvs, colors, joints, weights, indices;
  if (!ReadNumbers(model, find("POSITION"), 3, positions)) return false;
  size_t count = positions.size() / 3;
  auto optional = [&](const char* name, int components, std::vector<float>& numbers) {
    if (!ReadNumbers(model, find(name), components, numbers) ||
        numbers.size() != count * static_cast<size_t>(components))
      numbers.clear();
  };
  optional("NORMAL", 3, normals);
  optional("TEXCOORD_0", 2, uvs);
  optional("COLOR_0", 4, colors);
  if (skin) {
    optional("JOINTS_0", 4, joints);
    optional("WEIGHTS_0", 4, weights);
  }
  bool isSkinned = !joints.empty() && !weights.empty();
  bool colorsHaveAlpha =
      !colors.empty() &&
      model.accessors[static_cast<size_t>(find("COLOR_0"))].type == TINYGLTF_TYPE_VEC4;

  const Mat4& place = parts[static_cast<size_t>(node)].rest;
  glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
  auto first = static_cast<uint32_t>(gathering.positions.size());
  for (size_t i = 0; i < count; ++i) {
    Vec3 position =
        GltfSpace::Point({positions[i * 3], positions[i * 3 + 1], positions[i * 3 + 2]});
    Vec3 normal = normals.empty()
                      ? kUp
                      : GltfSpace::Point({normals[i * 3], normals[i * 3 + 1], normals[i * 3 + 2]});
    gathering.positions.push_back(isSkinned ? position : Vec3(place * Vec4(position, 1)));
    gathering.normals.push_back(Normalized(isSkinned ? normal : turn * normal));
    gathering.coordinates.push_back(uvs.empty() ? Vec2(0, 0)
                                                : Vec2(uvs[i * 2], 1 - uvs[i * 2 + 1]));
    gathering.colors.push_back(colors.empty()
                                   ? Color::White
                                   : Color{colors[i * 4], colors[i * 4 + 1], colors[i * 4 + 2],
                                           colorsHaveAlpha ? colors[i * 4 + 3] : 1});
    size_t part = static_cast<size_t>(node);
    if (isSkinned) {
      size_t strongest = 0;
      for (size_t k = 1; k < 4; ++k)
        if (weights[i * 4 + k] > weights[i * 4 + strongest]) strongest = k;
      auto joint = static_cast<size_t>(std::max(0.0f, joints[i * 4 + strongest]));
      if (joint < skin->joints.size()) part = static_cast<size_t>(skin->joints[joint]);
    }
    gathering.partOfVertex.push_back(static_cast<uint8_t>(std::min<size_t>(part, 63)));
  }
  gathering.hasColors |= !colors.empty();
  gathering.lacksNormals |= normals.empty();

  if (primitive.indices >= 0) {
    if (!ReadNumbers(model, primitive.indices, 1, indices)) return false;
  } else {
    for (size_t i = 0; i < count; ++i) indices.push_back(static_cast<float>(i));
  }
  auto subMesh = static_cast<size_t>(std::max(0, primitive.material));
  if (gathering.subMeshes.size() <= subMesh) gathering.subMeshes.resize(subMesh + 1);
  bool mirrored = !isSkinned && glm::determinant(glm::mat3(place)) < 0;
  for (size_t i = 0; i + 2 < indices.size(); i += 3)
    for (size_t k : {size_t{0}, size_t{mirrored ? 1u : 2u}, size_t{mirrored ? 2u : 1u}}) {
      if (indices[i + k] >= static_cast<float>(count)) return false;
      gathering.subMeshes[subMesh].push_back(first + static_cast<uint32_t>(indices[i + k]));
    }
  return true;
}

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

}  // namespace

bool MeshFile::ReadGlb(Mesh& mesh, const std::vector<uint8_t>& file) {
  tinygltf::Model model;
  tinygltf::TinyGLTF reader;
  reader.SetImageLoader([](tinygltf::Image*, int, std::string*, std::string*, int, int,
                           const unsigned char*, int, void*) { return true; },
                        nullptr);
  std::string error, warning;
  if (file.size() > UINT32_MAX ||
      !reader.LoadBinaryFromMemory(&model, &error, &warning, file.data(),
                                   static_cast<unsigned>(file.size()))) {
    Log::Error("the model cannot be read: " + error.substr(0, error.find('\n')), &mesh);
    return false;
  }
  std::vector<int> parents(model.nodes.size(), -1);
  for (size_t i = 0; i < model.nodes.size(); ++i)
    for (int child : model.nodes[i].children)
      if (child >= 0 && static_cast<size_t>(child) < parents.size())
        parents[static_cast<size_t>(child)] = static_cast<int>(i);
  std::vector<Mesh::Part> parts;
  for (size_t i = 0; i < model.nodes.size(); ++i) {
    Mat4 rest(1.0f);
    int steps = 0;
    for (int node = static_cast<int>(i); node >= 0 && steps < 256;
         node = parents[static_cast<size_t>(node)], ++steps)
      rest = LocalMatrix(model.nodes[static_cast<size_t>(node)]) * rest;
    parts.push_back({model.nodes[i].name, rest, parents[i]});
  }
  Gathering gathering;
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
  if (parts.size() > 64) {
    Log::Warning("the model has more than 64 nodes and stays in one piece", &mesh);
    parts.clear();
  }
  return gathering.Finish(mesh, std::move(parts));
}

bool MeshFile::ReadRecipe(Mesh& mesh, const std::vector<uint8_t>& file) {
  Recipe recipe;
  auto problems = JsonFields::ReadText({reinterpret_cast<const char*>(file.data()), file.size()},
                                       JsonFields::Describing(recipe), JsonFields::Unknown::Report);
  for (const auto& problem : problems)
    Log::Error((problem.field.empty() ? "" : problem.field + " ") + problem.message, &mesh);

  std::vector<Mesh::Part> parts;
  auto findPart = [&](const std::string& name) {
    for (size_t i = 0; i < parts.size(); ++i)
      if (parts[i].name == name) return static_cast<int>(i);
    if (!name.empty()) Log::Error("there is no part " + name + " before this place", &mesh);
    return -1;
  };
  for (const RecipePart& part : recipe.parts) {
    int parent = findPart(part.parent);
    Mat4 rest = ToMatrix(part.position, part.rotation, {1, 1, 1});
    if (parent >= 0) rest = parts[static_cast<size_t>(parent)].rest * rest;
    parts.push_back({part.name, rest, parent});
  }

  Gathering gathering;
  gathering.hasColors = true;
  for (const RecipePiece& piece : recipe.pieces) {
    bool hasSize = piece.size != Vec3(0, 0, 0);
    Shared<Mesh> shape = hasSize ? Mesh::MakeRoundedBox(piece.size, piece.radius, piece.segments)
                                 : Mesh::Builtin(piece.shape);
    if (!shape) {
      Log::Error("there is no built-in shape " + piece.shape, &mesh);
      continue;
    }
    int part = std::max(0, findPart(piece.part));
    Mat4 place = ToMatrix(piece.position, piece.rotation, piece.scale);
    if (!parts.empty()) place = parts[static_cast<size_t>(part)].rest * place;
    Mesh placed;
    placed.Combine({{shape, 0, place}});
    auto first = static_cast<uint32_t>(gathering.positions.size());
    auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
    append(gathering.positions, placed.Positions());
    append(gathering.normals, placed.Normals());
    append(gathering.coordinates, placed.Coordinates());
    auto count = static_cast<size_t>(placed.VertexCount());
    Color light{ToLight(piece.color.r), ToLight(piece.color.g), ToLight(piece.color.b),
                piece.color.a};
    gathering.colors.insert(gathering.colors.end(), count, light);
    gathering.partOfVertex.insert(gathering.partOfVertex.end(), count, static_cast<uint8_t>(part));
    auto subMesh = static_cast<size_t>(std::clamp(piece.material, 0, 15));
    if (gathering.subMeshes.size() <= subMesh) gathering.subMeshes.resize(subMesh + 1);
    for (uint32_t index : placed.Triangles()) gathering.subMeshes[subMesh].push_back(first + index);
  }
  return gathering.Finish(mesh, std::move(parts));
}
