#include "engine/render/draw_list.h"

#include <algorithm>
#include <bit>

#include "engine/core/run_static.h"
#include "engine/render/blending.h"

namespace {

constexpr size_t kInstanceVectors = 8;  // three rows of the matrix, five values
constexpr size_t kBodyVectors = 192;    // 64 parts of three rows

const PropertyBlock kNoBlock;

struct Standards {
  Shared<Material> depth, image, sprite;
};
RunStatic<Standards> s_standards;

const Material& DepthLook() {
  if (!s_standards->depth) s_standards->depth = Material::Make("Depth");
  return *s_standards->depth;
}
const Material& ImageLook() {
  if (!s_standards->image) s_standards->image = Material::Make("UI/Image");
  return *s_standards->image;
}
const Material& SpriteLook() {
  if (!s_standards->sprite) s_standards->sprite = Material::Make("Sprite");
  return *s_standards->sprite;
}

std::array<Vec4, 3> RowsOf(const Mat4& m) {
  return {Vec4(m[0][0], m[1][0], m[2][0], m[3][0]), Vec4(m[0][1], m[1][1], m[2][1], m[3][1]),
          Vec4(m[0][2], m[1][2], m[2][2], m[3][2])};
}

bool IsMirrored(const std::array<Vec4, 3>& rows) {
  return glm::dot(glm::cross(Vec3(rows[0]), Vec3(rows[1])), Vec3(rows[2])) < 0;
}

// Grows with the value, below zero too.
uint32_t Ascending(float value) {
  auto bits = std::bit_cast<uint32_t>(value);
  return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

unsigned DeviceFactor(int factor) {
  switch (factor) {
    case BlendFactor::Zero: return GL_ZERO;
    case BlendFactor::SourceAlpha: return GL_SRC_ALPHA;
    case BlendFactor::OneMinusSourceAlpha: return GL_ONE_MINUS_SRC_ALPHA;
    default: return GL_ONE;
  }
}

struct Mixing {
  int source = BlendFactor::One, target = BlendFactor::Zero;
  bool IsOn() const { return source != BlendFactor::One || target != BlendFactor::Zero; }
};

Mixing MixingOf(const Shader::Code::Pass& pass, const Material::Prepared& material) {
  switch (pass.blend) {
    case Blend::Off: return {};
    case Blend::Alpha: return {BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha};
    case Blend::Add: return {BlendFactor::SourceAlpha, BlendFactor::One};
    case Blend::Premultiplied: return {BlendFactor::One, BlendFactor::OneMinusSourceAlpha};
    case Blend::ByMaterial: return {material.sourceBlend, material.targetBlend};
  }
  return {};
}

uint64_t QueueBits(int queue) { return static_cast<uint64_t>(std::clamp(queue, 0, 8191)); }

// What is drawn from back to front. From the highest bit down:
//   13 queue | 12 sorting order | 32 depth, the furthest first
uint64_t KeyFromBack(int queue, int sortingOrder, float depth) {
  auto order = static_cast<uint64_t>(std::clamp(sortingOrder + 2048, 0, 4095));
  return QueueBits(queue) << 44 | order << 32 | (UINT32_MAX - Ascending(depth));
}

// All else, so that the device changes as little as possible. From the highest bit down:
//   13 queue | 10 program | 16 look | 13 mesh | 4 part of the mesh | 8 depth, the nearest first
uint64_t KeyByLook(int queue, uint32_t program, uint64_t kin, uint32_t mesh, int subMesh,
                   float depth) {
  auto near = static_cast<uint64_t>(std::clamp(depth * 0.5f, 0.0f, 255.0f));
  return QueueBits(queue) << 51 | (program & 0x3FFull) << 41 | (kin & 0xFFFFull) << 25 |
         (mesh & 0x1FFFull) << 12 | (static_cast<uint64_t>(subMesh) & 0xF) << 8 | near;
}

// Whether renderers that differ by these values can still go out in one call.
bool TravelsWithInstances(const PropertyBlock& block, const Shader& shader) {
  return std::ranges::all_of(block.Entries(), [&](const PropertyBlock::Entry& entry) {
    const Shader::Property* property = shader.FindProperty(entry.id);
    return !property || property->perInstance;
  });
}

const Texture& DefaultTexture(const Shader::Property& property) {
  if (property.texture == "black") return *Texture::Black();
  return property.texture == "checkered" ? *Texture::Checkered() : *Texture::White();
}

void Fill(GpuObject& buffer, unsigned kind, const void* data, size_t bytes) {
  if (!buffer) buffer = GpuObject(GpuObject::Kind::Buffer);
  glBindBuffer(kind, buffer.Id());
  glBufferData(kind, static_cast<GLsizeiptr>(bytes), data, GL_STREAM_DRAW);
}

}  // namespace

GpuObject MakeCanvasArray(const GpuObject& vertices, const GpuObject& indices) {
  GpuObject array(GpuObject::Kind::VertexArray);
  glBindVertexArray(array.Id());
  glBindBuffer(GL_ARRAY_BUFFER, vertices.Id());
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.Id());
  auto describe = [](unsigned place, int count, unsigned type, bool normalized, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, normalized, sizeof(CanvasVertex),
                          reinterpret_cast<const void*>(offset));
  };
  describe(0, 3, GL_FLOAT, false, offsetof(CanvasVertex, position));
  describe(2, 2, GL_FLOAT, false, offsetof(CanvasVertex, uv));
  describe(3, 2, GL_FLOAT, false, offsetof(CanvasVertex, extra));
  describe(7, 4, GL_UNSIGNED_BYTE, true, offsetof(CanvasVertex, color));
  glBindVertexArray(0);
  return array;
}

Bounds Moved(const Bounds& bounds, const Mat4& matrix) {
  Vec3 extents = glm::abs(Vec3(matrix[0])) * bounds.extents.x +
                 glm::abs(Vec3(matrix[1])) * bounds.extents.y +
                 glm::abs(Vec3(matrix[2])) * bounds.extents.z;
  return {Vec3(matrix * Vec4(bounds.center, 1)), extents};
}

void View::Finish() {
  viewProjection = projection * view;
  Mat4 place = glm::inverse(view);
  position = Vec3(place[3]);
  right = Normalized(Vec3(place[0]));
  up = Normalized(Vec3(place[1]));
  forward = Normalized(Vec3(place[2]));
  Mat4 across = glm::transpose(viewProjection);
  for (size_t i = 0; i < 3; ++i) {
    planes[i * 2] = across[3] - across[static_cast<int>(i)];
    planes[i * 2 + 1] = across[3] + across[static_cast<int>(i)];  // the nearest plane comes last
  }
}

bool View::Surrounds(const Vec3& center, const Vec3& extents) const {
  constexpr float kMargin = 0.05f;  // where shadows are read beyond their own place
  return std::all_of(planes.begin(), planes.begin() + 4, [&](const Vec4& plane) {
    return glm::dot(Vec3(plane), center) + plane.w - glm::dot(glm::abs(Vec3(plane)), extents) >
           kMargin;
  });
}

void DrawList::Begin(const View& view, Purpose purpose, uint32_t shadowForm) {
  _view = view;
  _purpose = purpose;
  _shadowForm = shadowForm;
  _marksPictures = false;
  _items.clear();
  _opaque.clear();
  _transparent.clear();
  _instances.clear();
  _bodies.clear();
  _patchVertices.clear();
  _patchIndices.clear();
}

void DrawList::Add(const Item& described, const Look& look) {
  const Material* material = look.material;
  if (!material) material = Material::Default().Get();
  if (!material->GetShader() || material->GetShader()->GetCode().broken)
    material = Material::StandIn().Get();
  const Material::Prepared* prepared = &material->Prepare();
  float opacity = prepared->Opacity(*look.block);
  const PropertyBlock* block = look.block;
  uint32_t form = look.form;
  if (_purpose == Purpose::Shadows) {
    if (prepared->queue >= kFirstBlendingQueue || opacity < 0.5f) return;
    material = &DepthLook();
    prepared = &material->Prepare();
    block = &kNoBlock;
    form &= Shader::Code::Body;
  } else if (!(form & Shader::Code::NoShadows)) {
    form |= _shadowForm;
  }

  if (described.texture && described.texture->IsPremultiplied()) form |= Shader::Code::FromTarget;

  Shader& shader = *material->GetShader();
  Shader::Code& code = shader.GetCode();
  for (size_t i = 0; i < code.passes.size(); ++i) {
    if (i >= prepared->passes.size() || !prepared->passes[i]) continue;
    Shader::Code::Pass& pass = code.passes[i];
    Item item = described;
    item.kin = prepared->kin;
    int queue = prepared->queue;
    item.depthWrite = pass.depthWrite;
    if (pass.blend == Blend::ByMaterial) item.depthWrite = item.depthWrite && prepared->depthWrite;
    Mixing mixing = MixingOf(pass, *prepared);
    if (code.solid && opacity < 0.999f) {
      if (i > 0) continue;  // outlines would show through
      if (!mixing.IsOn()) {
        mixing = {BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha};
        queue = std::max(queue, Material::kTransparentQueue);
      }
      if (opacity <= 0 && mixing.target == BlendFactor::OneMinusSourceAlpha) continue;
    }
    if (mixing.IsOn() && code.solid) item.flags |= kPrepass;

    item.program = code.Find(shader, pass, prepared->keywords, form);
    if (!item.program) continue;
    item.pass = &pass;
    item.material = material;
    item.block = block;
    item.sourceBlend = static_cast<uint8_t>(mixing.source);
    item.targetBlend = static_cast<uint8_t>(mixing.target);
    if (pass.outline && item.mesh)
      item.array =
          const_cast<Mesh*>(item.mesh)->OnDevice().ArrayFor(const_cast<Mesh&>(*item.mesh), true);
    if (IsMirrored(item.rows)) item.flags |= kMirrored;
    if (item.mesh && item.body < 0 && TravelsWithInstances(*block, shader) &&
        material->Instancing() && !(item.flags & kPrepass))
      item.flags |= kMergeable;
    Queue(item, queue, look);
  }
}

void DrawList::Queue(const Item& item, int queue, const Look& look) {
  float depth = glm::dot(look.center - _view.position, _view.forward);
  auto place = static_cast<uint32_t>(_items.size());
  if (queue >= kFirstBlendingQueue || _purpose == Purpose::Screen)
    _transparent.push_back({KeyFromBack(queue, look.sortingOrder, depth), place});
  else
    _opaque.push_back({KeyByLook(queue, item.program->object.Id(), item.kin,
                                 item.mesh ? item.mesh->Id() : 0, item.subMesh, depth),
                       place});
  _items.push_back(item);
}

// Whether nobody sees the difference to a simpler form: in the coarse part of the shadow map and
// far away.
bool DrawList::IsSmall(const Renderer& renderer) const {
  constexpr float kFar = 30;  // times its own radius
  if (IsForShadows()) return _view.inner != nullptr;
  Bounds bounds = renderer.WorldBounds();
  return _view.fieldOfView > 0 &&
         glm::distance(bounds.center, _view.position) > kFar * glm::length(bounds.extents);
}

// Whether nobody sees what faces straight forward: the viewer is behind it, and not so high that
// leaning faces show.
bool DrawList::IsBehind(const Mesh& mesh, const Mat4& matrix) const {
  const Bounds& bounds = mesh.LocalBounds();
  Vec3 viewer = Vec3(glm::inverse(matrix) * Vec4(_view.position, 1)) - bounds.center;
  return _view.fieldOfView > 0 &&
         -viewer.z - bounds.extents.z > std::abs(viewer.y) + bounds.extents.y;
}

// Of merged scenery only the places in view, neighbours in one piece.
void DrawList::AddSubMesh(Item& item, const Mesh::Device::SubMesh& part, bool isSmall,
                          const Mat4& matrix, const Look& look) {
  const Mesh::Device::Range& range = isSmall && part.simple.count > 0 ? part.simple : part;
  item.firstIndex = range.first;
  item.indexCount = range.count;
  if (part.facingForward > 0 && IsBehind(*item.mesh, matrix)) {
    item.firstIndex += part.facingForward;
    item.indexCount -= part.facingForward;
  }
  if (part.places.empty()) return Add(item, look);
  item.indexCount = 0;
  for (const Mesh::Device::Place& place : part.places) {
    Bounds bounds = Moved(place.bounds, matrix);
    if (_view.Sees(bounds.center, bounds.extents)) {
      if (item.indexCount == 0) item.firstIndex = place.range.first;
      item.indexCount += place.range.count;
    } else if (item.indexCount > 0) {
      Add(item, look);
      item.indexCount = 0;
    }
  }
  if (item.indexCount > 0) Add(item, look);
}

DrawList::Item DrawList::ItemOf(Mesh& mesh, const Mat4& matrix, bool isOutline) {
  Item item;
  item.array = mesh.OnDevice().ArrayFor(mesh, isOutline);
  item.mesh = &mesh;
  item.longIndices = mesh.OnDevice().longIndices;
  item.rows = RowsOf(matrix);
  return item;
}

int DrawList::AddBodyRows(std::span<const Mat4> parts) {
  size_t begin = _bodies.size();
  _bodies.resize(begin + kBodyVectors);
  for (size_t i = 0; i < parts.size() && i < 64; ++i) {
    auto rows = RowsOf(parts[i]);
    std::ranges::copy(rows, _bodies.begin() + static_cast<std::ptrdiff_t>(begin + i * 3));
  }
  return static_cast<int>(begin / kBodyVectors);
}

void DrawList::AddMesh(const Renderer& renderer, Mesh& mesh, const Mat4& matrix,
                       std::span<const Mat4> parts) {
  Item item = ItemOf(mesh, matrix);
  if (!item.array) return;
  if (!parts.empty()) item.body = AddBodyRows(parts);
  uint32_t form = parts.empty() ? 0 : Shader::Code::Body;
  if (!renderer.ReceivesShadow()) form |= Shader::Code::NoShadows;
  const Vec3 center = renderer.WorldBounds().center;
  const auto& materials = renderer.SharedMaterials();
  const auto& subMeshes = mesh.OnDevice().subMeshes;
  const bool isSmall = IsSmall(renderer);
  for (size_t i = 0; i < subMeshes.size(); ++i) {
    if (subMeshes[i].count == 0) continue;
    item.subMesh = static_cast<int>(i);
    const Material* material =
        materials.empty() ? nullptr : materials[std::min(i, materials.size() - 1)].Get();
    AddSubMesh(item, subMeshes[i], isSmall, matrix,
               {material, &renderer.Block(), center, renderer.SortingOrder(), form});
  }
}

void DrawList::AddBatch(const MeshBatch& batch) {
  if (!batch.mesh || batch.count <= 0 || !batch.matrices) return;
  Item item = ItemOf(*batch.mesh, Mat4(1.0f));
  const auto& subMeshes = batch.mesh->OnDevice().subMeshes;
  if (!item.array || batch.subMesh < 0 || static_cast<size_t>(batch.subMesh) >= subMeshes.size())
    return;
  item.subMesh = batch.subMesh;
  item.firstIndex = subMeshes[static_cast<size_t>(batch.subMesh)].first;
  item.indexCount = subMeshes[static_cast<size_t>(batch.subMesh)].count;
  item.matrices = batch.matrices;
  item.matrixCount = batch.count;
  uint32_t form = batch.receivesShadow ? 0 : Shader::Code::NoShadows;
  Add(item, {batch.material.Get(), &kNoBlock, Vec3(batch.matrices[0][3]), 0, form});
}

void DrawList::AddOutline(Mesh& mesh, const Mat4& matrix, std::span<const Mat4> parts,
                          const Material& material) {
  Item item = ItemOf(mesh, matrix, true);
  if (!item.array) return;
  if (!parts.empty()) item.body = AddBodyRows(parts);
  const auto& subMeshes = mesh.OnDevice().subMeshes;
  for (size_t i = 0; i < subMeshes.size(); ++i) {
    item.subMesh = static_cast<int>(i);
    item.firstIndex = subMeshes[i].first;
    item.indexCount = subMeshes[i].count;
    Add(item, {&material, &kNoBlock, Vec3(matrix[3]), 0, parts.empty() ? 0 : Shader::Code::Body});
  }
}

DrawList::Patch DrawList::AddPatch(const Renderer& renderer, const Shared<Material>& material,
                                   Texture* texture, const Vec3& center, size_t vertexCount,
                                   size_t indexCount) {
  size_t firstVertex = _patchVertices.size(), firstIndex = _patchIndices.size();
  _patchVertices.resize(firstVertex + vertexCount);
  _patchIndices.resize(firstIndex + indexCount);
  Item item;
  item.firstIndex = static_cast<int>(firstIndex);
  item.indexCount = static_cast<int>(indexCount);
  item.texture = texture;
  item.rows = RowsOf(Mat4(1.0f));
  Add(item, {material ? material.Get() : &SpriteLook(), &renderer.Block(), center,
             renderer.SortingOrder(), Shader::Code::NoShadows});
  return {{_patchVertices.data() + firstVertex, vertexCount},
          {_patchIndices.data() + firstIndex, indexCount},
          static_cast<uint32_t>(firstVertex)};
}

void DrawList::AddPicture(CanvasPicture& picture) {
  unsigned array = picture.ArrayOnDevice();
  if (!array) return;
  bool onScreen = _purpose == Purpose::Screen;
  Mat4 matrix = picture._matrix;
  Vec3 center(matrix * Vec4(picture._bounds.center, 1));
  if (picture._billboard) {
    // Turned with the camera around its own middle, its size kept.
    Vec3 scale(glm::length(Vec3(matrix[0])), glm::length(Vec3(matrix[1])),
               glm::length(Vec3(matrix[2])));
    Vec3 middle = picture._bounds.center;
    matrix[0] = Vec4(_view.right * scale.x, 0);
    matrix[1] = Vec4(_view.up * scale.y, 0);
    matrix[2] = Vec4(_view.forward * scale.z, 0);
    matrix[3] = Vec4(center - Vec3(matrix[0]) * middle.x - Vec3(matrix[1]) * middle.y -
                         Vec3(matrix[2]) * middle.z,
                     1);
  }
  size_t firstVertex = _patchVertices.size();
  if (!onScreen)
    for (const CanvasVertex& vertex : picture.vertices)
      _patchVertices.emplace_back(vertex).position = Vec3(matrix * Vec4(vertex.position, 1));
  for (const CanvasPicture::Batch& batch : picture.batches) {
    if (batch.indexCount <= 0 || batch.firstIndex < 0 ||
        static_cast<size_t>(batch.firstIndex + batch.indexCount) > picture.indices.size())
      continue;
    Item item;
    item.firstIndex = batch.firstIndex;
    item.indexCount = batch.indexCount;
    item.batch = &batch;
    item.canvasAlpha = picture._alpha;
    item.texture = batch.texture.Get();
    if (onScreen || batch.clipped) {
      item.array = array;
      item.rows = RowsOf(matrix);
    } else {
      item.firstIndex = ToInt(_patchIndices.size());
      item.rows = RowsOf(Mat4(1.0f));
      for (int i = 0; i < batch.indexCount; ++i)
        _patchIndices.push_back(static_cast<uint32_t>(firstVertex) +
                                picture.indices[static_cast<size_t>(batch.firstIndex + i)]);
    }
    Look look{batch.material ? batch.material.Get() : &ImageLook(), &kNoBlock, center, 0,
              Shader::Code::NoShadows | (onScreen ? Shader::Code::OnScreen : 0)};
    size_t before = _transparent.size();
    Add(item, look);
    for (size_t i = before; i < _transparent.size(); ++i) {
      if (onScreen)
        _transparent[i].key = 0;  // as they come
      else
        _transparent[i].key = (_transparent[i].key & 0xFFFFFFFFFFFull) |
                              static_cast<uint64_t>(std::clamp(picture._queue, 0, 8191)) << 44;
    }
  }
}

void DrawList::Sort() {
  auto before = [](const Order& a, const Order& b) {
    return a.key != b.key ? a.key < b.key : a.item < b.item;
  };
  std::ranges::sort(_opaque, before);
  std::ranges::sort(_transparent, before);
}

void DrawList::AppendInstances(Item& item) {
  item.firstInstance = static_cast<int>(_instances.size() / kInstanceVectors);
  const Material::Prepared& prepared = item.material->Prepare();
  std::array<Vec4, 5> values = prepared.instanceValues;
  if (!item.block->IsEmpty()) {
    const Shader& shader = *item.material->GetShader();
    const Shader::Code& code = item.material->GetShader()->GetCode();
    for (const Shader::Code::InstanceValue& value : code.instanceValues) {
      const Shader::Property& property = shader.Properties()[static_cast<size_t>(value.property)];
      const PropertyBlock::Entry* entry = item.block->Find(property.id);
      if (!entry) continue;
      Vec4 number = ForShader(property, entry);
      Vec4& slot = values[static_cast<size_t>(value.slot)];
      if (property.kind == PropertyKind::Float)
        slot[value.component] = number.x;
      else
        slot = number;
    }
  }
  for (int i = 0; i < InstancesOf(item); ++i) {
    size_t begin = _instances.size();
    _instances.resize(begin + kInstanceVectors);
    auto rows = item.matrices ? RowsOf(item.matrices[i]) : item.rows;
    std::copy(rows.begin(), rows.end(), &_instances[begin]);
    std::copy(values.begin(), values.end(), &_instances[begin + 3]);
  }
}

bool DrawList::IsOnePatch(const Item& a, const Item& b) {
  return a.program == b.program && a.material == b.material && a.texture == b.texture &&
         a.canvasAlpha == b.canvasAlpha && a.flags == b.flags && !a.batch == !b.batch &&
         a.block->IsEmpty() && b.block->IsEmpty();
}

// Patches that follow one another and look alike become one.
void DrawList::JoinPatches() {
  _joinedIndices.clear();
  for (auto* orders : {&_opaque, &_transparent}) {
    size_t kept = 0;
    Item* last = nullptr;
    for (const Order& order : *orders) {
      Item& item = _items[order.item];
      const bool isPatch = !item.mesh && !item.array;
      if (isPatch) {
        auto begin = _patchIndices.begin() + item.firstIndex;
        item.firstIndex = ToInt(_joinedIndices.size());
        _joinedIndices.insert(_joinedIndices.end(), begin, begin + item.indexCount);
        if (last && IsOnePatch(*last, item)) {
          last->indexCount += item.indexCount;
          continue;
        }
      }
      last = isPatch ? &item : nullptr;
      (*orders)[kept++] = order;
    }
    orders->resize(kept);
  }
  std::swap(_patchIndices, _joinedIndices);
}

void DrawList::SendToDevice() {
  JoinPatches();
  for (const auto* orders : {&_opaque, &_transparent})
    for (const Order& order : *orders) AppendInstances(_items[order.item]);
  if (_instances.empty()) return;
  Fill(_instanceBuffer, GL_ARRAY_BUFFER, _instances.data(), _instances.size() * sizeof(Vec4));
  if (!_bodies.empty())
    Fill(_bodyBuffer, GL_UNIFORM_BUFFER, _bodies.data(), _bodies.size() * sizeof(Vec4));
  if (_patchIndices.empty()) return;
  glBindVertexArray(0);
  Fill(_patchVertexBuffer, GL_ARRAY_BUFFER, _patchVertices.data(),
       _patchVertices.size() * sizeof(CanvasVertex));
  Fill(_patchIndexBuffer, GL_ELEMENT_ARRAY_BUFFER, _patchIndices.data(),
       _patchIndices.size() * sizeof(uint32_t));
  if (!_patchArray) _patchArray = MakeCanvasArray(_patchVertexBuffer, _patchIndexBuffer);
}

void DrawList::DrawOpaque() { Draw(_opaque); }
void DrawList::DrawTransparent() { Draw(_transparent); }

size_t DrawList::RunLength(const std::vector<Order>& orders, size_t from) const {
  const Item& first = _items[orders[from].item];
  size_t end = from + 1;
  if (!(first.flags & kMergeable)) return 1;
  for (; end < orders.size(); ++end) {
    const Item& item = _items[orders[end].item];
    if (item.mesh != first.mesh || item.firstIndex != first.firstIndex ||
        item.indexCount != first.indexCount || item.kin != first.kin ||
        item.program != first.program || item.flags != first.flags)
      break;
  }
  return end - from;
}

void DrawList::SetBlend(int source, int target, bool isMarked) {
  if (_told.source == source && _told.target == target && _told.marked == isMarked) return;
  _told.marked = isMarked;
  _told.source = source;
  _told.target = target;
  if (!Mixing{source, target}.IsOn()) {
    glDisable(GL_BLEND);
    return;
  }
  glEnable(GL_BLEND);
  // The target's own alpha tells how much of it is covered, for pictures without a background.
  glBlendFuncSeparate(DeviceFactor(source), DeviceFactor(target),
                      target == BlendFactor::One || isMarked ? GL_ZERO : GL_ONE,
                      target == BlendFactor::One ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

void DrawList::SetDepth(bool test, bool write) {
  if (_told.depthTest != test) {
    _told.depthTest = test;
    test ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
  }
  if (_told.depthWrite != write) {
    _told.depthWrite = write;
    glDepthMask(write);
  }
}

void DrawList::SetUniforms(const Item& item) {
  Shader::Code::Program& program = *item.program;
  const Shader& shader = *item.material->GetShader();
  bool own = !(item.flags & kMergeable) && !item.block->IsEmpty();
  if (program.materialId == item.material->Id() &&
      program.materialVersion == item.material->Version() && !own)
    return;
  program.materialId = own ? 0 : item.material->Id();
  program.materialVersion = item.material->Version();
  bool asSeen = _purpose == Purpose::Screen;
  const auto& properties = shader.Properties();
  for (size_t i = 0; i < properties.size(); ++i) {
    const Shader::Property& property = properties[i];
    auto find = [&](int id) {
      const PropertyBlock::Entry* entry = own ? item.block->Find(id) : nullptr;
      return entry ? entry : item.material->Values().Find(id);
    };
    if (property.kind == PropertyKind::Texture) {
      if (program.offsets[i] < 0) continue;
      const PropertyBlock::Entry* entry = find(property.placeId);
      Vec4 place = entry ? entry->value : Vec4(1, 1, 0, 0);
      glUniform4f(program.offsets[i], place.x, place.y, place.z, place.w);
      continue;
    }
    if (program.places[i] < 0) continue;
    const PropertyBlock::Entry* entry = find(property.id);
    Vec4 value = asSeen ? (entry ? entry->value : property.value) : ForShader(property, entry);
    if (property.kind == PropertyKind::Float)
      glUniform1f(program.places[i], value.x);
    else
      glUniform4f(program.places[i], value.x, value.y, value.z, value.w);
  }
}

void DrawList::BindTextures(const Item& item) {
  static const int kMainTexture = ShaderProperty::Id("_MainTex");
  const auto& properties = item.material->GetShader()->Properties();
  size_t unit = 0;
  for (size_t i = 0; i < properties.size(); ++i) {
    if (properties[i].kind != PropertyKind::Texture || item.program->places[i] < 0) continue;
    const Texture* texture = properties[i].id == kMainTexture ? item.texture : nullptr;
    if (!texture && !(item.flags & kMergeable))
      if (const auto* entry = item.block->Find(properties[i].id)) texture = entry->texture.Get();
    if (!texture)
      if (const auto* entry = item.material->Values().Find(properties[i].id))
        texture = entry->texture.Get();
    if (!texture || !texture->Handle()) texture = &DefaultTexture(properties[i]);
    if (_told.textures[unit] != texture) {
      _told.textures[unit] = texture;
      const_cast<Texture*>(texture)->BindTo(
          static_cast<int>(unit), _purpose == Purpose::Screen && !texture->IsPremultiplied());
    }
    ++unit;
  }
}

void DrawList::Apply(const Item& item) {
  unsigned program = item.program->object.Id();
  if (_told.program != program) {
    _told.program = program;
    glUseProgram(program);
  }
  SetUniforms(item);
  BindTextures(item);
  if (item.program->canvasAlpha >= 0) glUniform1f(item.program->canvasAlpha, item.canvasAlpha);
  if (item.program->clip >= 0) {
    constexpr float kFar = 1e30f;
    bool clipped = item.batch && item.batch->clipped;
    Rect clip = clipped ? item.batch->clip : Rect{};
    if (clipped)
      glUniform4f(item.program->clip, clip.x, clip.y, clip.x + clip.width, clip.y + clip.height);
    else
      glUniform4f(item.program->clip, -kFar, -kFar, kFar, kFar);
  }
  SetFaces(*item.pass, item.flags & kMirrored);
  if (item.body >= 0 && _told.body != item.body) {
    _told.body = item.body;
    constexpr auto kBytes = static_cast<GLsizeiptr>(kBodyVectors * sizeof(Vec4));
    glBindBufferRange(GL_UNIFORM_BUFFER, 1, _bodyBuffer.Id(), item.body * kBytes, kBytes);
  }
  unsigned array = item.array ? item.array : _patchArray.Id();
  if (_told.array != array) {
    _told.array = array;
    glBindVertexArray(array);
  }
  ReadInstancesFrom(item.firstInstance, item.material->GetShader()->GetCode().slots);
}

void DrawList::SetFaces(const Shader::Code::Pass& pass, int mirrored) {
  int cull = static_cast<int>(pass.cull);
  if (_told.cull != cull) {
    _told.cull = cull;
    if (pass.cull == Cull::Off) {
      glDisable(GL_CULL_FACE);
    } else {
      glEnable(GL_CULL_FACE);
      glCullFace(pass.cull == Cull::Back ? GL_BACK : GL_FRONT);
    }
  }
  if (_told.mirrored != mirrored) {
    _told.mirrored = mirrored;
    glFrontFace(mirrored ? GL_CCW : GL_CW);
  }
}

// Three rows of the matrix, then the values that each instance has for itself.
void DrawList::ReadInstancesFrom(int first, int valueSlots) {
  glBindBuffer(GL_ARRAY_BUFFER, _instanceBuffer.Id());
  constexpr size_t kStride = kInstanceVectors * sizeof(Vec4);
  const size_t begin = static_cast<size_t>(first) * kStride;
  for (unsigned i = 0; i < static_cast<unsigned>(3 + valueSlots); ++i) {
    glEnableVertexAttribArray(8 + i);
    glVertexAttribDivisor(8 + i, 1);
    glVertexAttribPointer(8 + i, 4, GL_FLOAT, GL_FALSE, kStride,
                          reinterpret_cast<const void*>(begin + i * sizeof(Vec4)));
  }
}

bool DrawList::IsSameThing(const Item& a, const Item& b) {
  return a.mesh && a.mesh == b.mesh && a.body == b.body && a.rows == b.rows &&
         (a.flags & b.flags & kPrepass);
}

void DrawList::Send(const Item& item, int instances) {
  unsigned type = item.longIndices ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT;
  auto offset = static_cast<size_t>(item.firstIndex) * (item.longIndices ? 4 : 2);
  glDrawElementsInstanced(GL_TRIANGLES, item.indexCount, type,
                          reinterpret_cast<const void*>(offset), instances);
  DrawStatistics& statistics = Gpu::Counting();
  ++(_purpose == Purpose::Shadows  ? statistics.shadowCalls
     : _purpose == Purpose::Screen ? statistics.canvasCalls
                                   : statistics.drawCalls);
  int vertices = item.indexCount * instances;
  statistics.vertices += vertices;
  // Mesa hands over pixels when a picture is done or when it is told to. Told now and then, its
  // workers fill them while this thread goes on with the next vertices.
  constexpr int kWorthFilling = 60000;
  _verticesHeldBack += vertices;
  if (_verticesHeldBack < kWorthFilling || !Gpu::Can().isSoftware) return;
  _verticesHeldBack = 0;
  glFlush();
}

void DrawList::Draw(const std::vector<Order>& orders) {
  if (orders.empty()) return;
  _told = {};
  glVertexAttrib4f(7, 1, 1, 1, 1);  // meshes without colours are white
  auto itemAt = [&](size_t i) -> const Item& { return _items[orders[i].item]; };
  auto tests = [&](const Item& item) {
    return item.pass->depthTest && _purpose != Purpose::Screen;
  };
  for (size_t i = 0; i < orders.size();) {
    const Item& item = itemAt(i);
    size_t end = i + RunLength(orders, i);
    if (!(item.flags & kPrepass)) {
      int instances = 0;
      for (; i < end; ++i) instances += InstancesOf(itemAt(i));
      Apply(item);
      SetDepth(tests(item), item.depthWrite);
      SetBlend(item.sourceBlend, item.targetBlend, _marksPictures && item.batch);
      Send(item, instances);
      continue;
    }
    // The depth of all pieces of a thing comes first, so that none shows through another.
    while (end < orders.size() && IsSameThing(item, itemAt(end))) ++end;
    SetBlend(1, 0);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    for (size_t piece = i; piece < end; ++piece) {
      Apply(itemAt(piece));
      SetDepth(tests(itemAt(piece)), true);
      Send(itemAt(piece), InstancesOf(itemAt(piece)));
    }
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    for (; i < end; ++i) {
      Apply(itemAt(i));
      SetDepth(tests(itemAt(i)), false);
      SetBlend(itemAt(i).sourceBlend, itemAt(i).targetBlend);
      Send(itemAt(i), InstancesOf(itemAt(i)));
    }
  }
  glBindVertexArray(0);
}
