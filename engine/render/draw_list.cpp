/*
 * Turns renderers, batches, outlines, patches and canvas pictures into DrawItems, and sorts those
 * for the device. Begin empties the content for a new picture, and the adding methods then build
 * an item and a Look and pass both to Add. From there SurfaceOf picks the material for this
 * purpose, AddPass makes one item for each pass that has a program, and Order gives it a key in
 * the opaque or the transparent list. SendToDevice sorts both lists, joins neighbouring patches
 * and hands the content to DrawCalls, so it has to come after all adding and before any drawing.
 * Items point at materials, property blocks and canvas batches without owning them, so those must
 * outlive the drawing.
 */
#include "engine/render/draw_list.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/core/run_static.h"

namespace {

// Items keep a pointer to their block until they are drawn, so the empty one has to outlive every
// list.
const PropertyBlock kNoBlock;

// Materials for what comes without one of its own, and the one that all shadow casters share. Each
// is made when it is first asked for.
struct Standards {
  Shared<Material> depth, image, sprite;
};
RunStatic<Standards> s_standards;

const Material* Standard(Shared<Material> Standards::*which, const char* shader) {
  Shared<Material>& material = *s_standards.*which;
  if (!material) material = Material::Make(shader);
  return material.Get();
}

// The triple product is the determinant of the upper 3x3 part. It is negative when the matrix
// turns left into right, which also reverses the winding of the triangles: a scale of (-1, 1, 1)
// gives -1, while (-1, -1, 1) gives 1 and counts as not mirrored.
bool IsMirrored(const std::array<Vec4, 3>& rows) {
  return glm::dot(glm::cross(Vec3(rows[0]), Vec3(rows[1])), Vec3(rows[2])) < 0;
}

// One and Zero replace the target with the source, so this pair counts as no mixing at all.
struct Mixing {
  int source = BlendFactor::One, target = BlendFactor::Zero;
  bool IsOn() const { return source != BlendFactor::One || target != BlendFactor::Zero; }
};

// With ByMaterial the material brings the factors, and may well bring One and Zero: such a pass
// counts as unmixed in AddPass.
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

// ---- Keys

// A number that sorts like the value, below zero too.
uint32_t Ascending(float value) {
  // The bits of positive floats already rise with the value, so setting the top bit lifts them
  // above all negative ones. Those of negative floats rise the wrong way, so they are flipped: -2
  // becomes 0x3FFFFFFF, -1 becomes 0x407FFFFF and 1 becomes 0xBF800000.
  auto bits = std::bit_cast<uint32_t>(value);
  return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

// Clamped to 13 bits instead of masked: a queue that is out of range stays at its end of the order
// and can't spill into or wrap around the other fields.
uint64_t QueueBits(int queue) { return static_cast<uint64_t>(std::clamp(queue, 0, 8191)); }

// What is drawn from back to front. From the highest bit down:
//   13 queue | 12 sorting order | 32 depth, the furthest first
uint64_t KeyFromBack(int queue, int sortingOrder, float depth) {
  // Sorting orders from -2048 to 2047 become 0 to 4095; those beyond share the nearest end. Taking
  // the depth from UINT32_MAX turns its order round, so that something at depth 10 gets a lower
  // key than something at depth 5.
  auto order = static_cast<uint64_t>(std::clamp(sortingOrder + 2048, 0, 4095));
  return QueueBits(queue) << 44 | order << 32 | (UINT32_MAX - Ascending(depth));
}

// All else, so that the device changes as little as possible. From the highest bit down:
//   13 queue | 10 program | 16 look | 13 mesh | 4 part of the mesh | 8 depth, the nearest first
uint64_t KeyByLook(int queue, uint32_t program, uint64_t kin, uint32_t mesh, int subMesh,
                   float depth) {
  // Steps of two units: depth 7 falls into step 3, anything behind the viewer into 0 and anything
  // from 510 on into 255.
  auto near = static_cast<uint64_t>(std::clamp(depth * 0.5f, 0.0f, 255.0f));
  // The numbers are masked to their fields, so different ones can share a value: programs 1 and
  // 1025 both give 1. Equal bits are therefore no proof of an equal look.
  return QueueBits(queue) << 51 | (program & 0x3FFull) << 41 | (kin & 0xFFFFull) << 25 |
         (mesh & 0x1FFFull) << 12 | (static_cast<uint64_t>(subMesh) & 0xF) << 8 | near;
}

// Whether renderers that differ by these values can still go out in one call.
bool TravelsWithInstances(const PropertyBlock& block, const Shader& shader) {
  // Values the shader doesn't know can't change the picture and are no obstacle. An empty block
  // passes as well.
  return std::ranges::all_of(block.Entries(), [&](const PropertyBlock::Entry& entry) {
    const Shader::Property* property = shader.FindProperty(entry.id);
    return !property || property->perInstance;
  });
}

// Patches that follow one another and look alike can be merged.
bool IsOnePatch(const DrawItem& a, const DrawItem& b) {
  // Blocks are not compared by value; both have to be empty. The matrices need no comparison,
  // since patches are in world space and all have the identity. Of the batches it matters only
  // whether there is one.
  return a.program == b.program && a.material == b.material && a.texture == b.texture &&
         a.flags == b.flags && !a.batch == !b.batch && a.block->IsEmpty() && b.block->IsEmpty();
}

}  // namespace

// Clearing the vectors keeps their memory for the next picture. Pointers and spans into the
// previous content are no longer valid after this.
void DrawList::Begin(const View& view, Purpose purpose, uint32_t shadowForm) {
  _view = view;
  _shadowForm = shadowForm;
  _content.purpose = purpose;
  _content.marksPictures = false;
  _content.items.clear();
  _content.opaque.clear();
  _content.transparent.clear();
  _content.bodies.clear();
  _content.matrices.clear();
  _content.patchVertices.clear();
  _content.patchIndices.clear();
}

// ---- Whatever is added

void DrawList::Add(const DrawItem& item, const Look& look) {
  std::optional<Surface> surface = SurfaceOf(look);
  if (!surface) return;
  // Comes after SurfaceOf, which for shadow maps keeps nothing but the Body bit of the form.
  if (item.texture && item.texture->IsPremultiplied()) surface->form |= Shader::Code::FromTarget;
  const auto& passes = surface->prepared->passes;
  // The index has to be kept when a pass is skipped, as AddPass uses the same number to look into
  // the passes of the shader's code.
  for (size_t i = 0; i < passes.size(); ++i)
    if (passes[i]) AddPass(item, *surface, i, look);
}

// Returns none when it casts no shadow.
std::optional<DrawList::Surface> DrawList::SurfaceOf(const Look& look) const {
  const Material* material = look.material ? look.material : Material::Default().Get();
  if (!material->GetShader() || material->GetShader()->GetCode().broken)
    material = Material::StandIn().Get();
  const Material::Prepared& prepared = material->Prepare();
  // Read before the material is exchanged for the depth one: whether something casts a shadow
  // depends on its own opacity, including what its block changes.
  const float opacity = prepared.Opacity(*look.block);
  if (!IsForShadows()) {
    const bool isShaded = !(look.form & Shader::Code::NoShadows);
    return Surface{material, &prepared, look.block, look.form | (isShaded ? _shadowForm : 0),
                   opacity};
  }
  // A shadow map holds depth and no half tones, so this is a yes or no: at an opacity of 0.6 the
  // shadow is cast, at 0.4 it is not.
  if (prepared.queue >= kFirstBlendingQueue || opacity < 0.5f) return std::nullopt;
  // One material and the empty block for all casters, so that far more of them look alike and can
  // share calls. Of the form only Body is kept, since it decides where the vertices are.
  material = Standard(&Standards::depth, "Depth");
  return Surface{material, &material->Prepare(), &kNoBlock, look.form & Shader::Code::Body,
                 opacity};
}

void DrawList::AddPass(const DrawItem& described, const Surface& surface, size_t number,
                       const Look& look) {
  const Material::Prepared& prepared = *surface.prepared;
  Shader& shader = *surface.material->GetShader();
  Shader::Code& code = shader.GetCode();
  Shader::Code::Pass& pass = code.passes[number];
  Mixing mixing = MixingOf(pass, prepared);
  int queue = prepared.queue;
  // A solid shader that is faded, say to 0.5, is turned into a transparent one here, without a
  // material of its own for that.
  if (code.solid && surface.opacity < 0.999f) {
    if (number > 0) return;  // outlines would show through
    if (!mixing.IsOn()) {
      mixing = {BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha};
      // A queue that is already later is kept.
      queue = std::max(queue, Material::kTransparentQueue);
    }
    // With a source alpha of zero this target factor leaves the picture as it is, so the item
    // would cost a call for nothing.
    if (surface.opacity <= 0 && mixing.target == BlendFactor::OneMinusSourceAlpha) return;
  }
  Shader::Code::Program* program = code.Find(shader, pass, prepared.keywords, surface.form);
  if (!program) return;

  // The description is copied, so callers can change theirs and add it again. The reference holds
  // until the next item is added, which may move the vector.
  DrawItem& item = _content.items.emplace_back(described);
  item.material = surface.material;
  item.kin = prepared.kin;
  item.block = surface.block;
  item.pass = &pass;
  item.program = program;
  item.sourceBlend = static_cast<uint8_t>(mixing.source);
  item.targetBlend = static_cast<uint8_t>(mixing.target);
  // The pass has the first word: a material can switch off depth writing where the pass leaves
  // blending to it, but can't switch it on against the pass.
  item.depthWrite = pass.depthWrite && (pass.blend != Blend::ByMaterial || prepared.depthWrite);
  // Outline passes read the mesh through a vertex array of their own, so the one from ItemOf is
  // replaced.
  if (pass.outline && item.mesh) item.array = item.mesh->OnDevice().ArrayFor(*item.mesh, true);
  if (IsMirrored(item.rows)) item.flags |= DrawItem::Mirrored;
  // The two flags exclude each other. Items with body parts are not mergeable, and neither is
  // anything without a mesh: patches are joined in JoinPatches instead.
  if (mixing.IsOn() && code.solid)
    item.flags |= DrawItem::Prepass;
  else if (item.mesh && item.body < 0 && TravelsWithInstances(*item.block, shader) &&
           item.material->Instancing())
    item.flags |= DrawItem::Mergeable;
  // A queue in the Look wins over the material's and over the one raised above for fading.
  Order(item, look.queue.value_or(queue), look);
}

void DrawList::Order(const DrawItem& item, int queue, const Look& look) {
  // Takes for granted that the item is the last one in the list, so nothing may be added between
  // its creation in AddPass and this call.
  const auto place = static_cast<uint32_t>(_content.items.size() - 1);
  // All keys are equal here, and the sorting falls back on the item number, which keeps the order
  // of adding.
  if (_content.purpose == Purpose::Screen)
    return _content.transparent.push_back({0, place});  // as they come
  // Measured along the view direction, not as a distance, so things side by side on a plane facing
  // the viewer have the same depth.
  const float depth = glm::dot(look.center - _view.position, _view.forward);
  if (queue >= kFirstBlendingQueue)
    _content.transparent.push_back({KeyFromBack(queue, look.sortingOrder, depth), place});
  else
    _content.opaque.push_back({KeyByLook(queue, item.program->object.Id(), item.kin,
                                         item.mesh ? item.mesh->Id() : 0, item.subMesh, depth),
                               place});
}

// ---- Meshes

// Whether a simpler form would look the same: far away, or in the coarse part of the shadow map.
bool DrawList::IsSmall(const Renderer& renderer) const {
  // The radius is half the diagonal of the bounds: with 2 units, the simpler form is taken beyond
  // 60 units. Views without a field of view have no such distance and keep the full form.
  constexpr float kFar = 30;  // times its own radius
  if (IsForShadows()) return _view.inner != nullptr;
  Bounds bounds = renderer.WorldBounds();
  return _view.fieldOfView > 0 &&
         glm::distance(bounds.center, _view.position) > kFar * glm::length(bounds.extents);
}

// Whether faces that look straight forward can't be seen: the viewer is behind the mesh, and not so
// high that sloping faces show.
bool DrawList::IsBehind(const Mesh& mesh, const Mat4& matrix) const {
  const Bounds& bounds = mesh.LocalBounds();
  // Into the space of the mesh, where forward is +z, so that the mesh may be turned in any way.
  // With extents of 2 in y and 1 in z, a viewer at z = -10 and y = 3 passes, as 9 > 5; at y = 8 he
  // doesn't, as 9 < 10.
  Vec3 viewer = Vec3(glm::inverse(matrix) * Vec4(_view.position, 1)) - bounds.center;
  return _view.fieldOfView > 0 &&
         -viewer.z - bounds.extents.z > std::abs(viewer.y) + bounds.extents.y;
}

// Draws only the visible places of merged scenery, neighbours in one piece.
void DrawList::AddSubMesh(DrawItem& item, const Mesh::Device::SubMesh& part, bool isSmall,
                          const Mat4& matrix, const Look& look) {
  // A sub-mesh without a simpler form has a count of 0 there and keeps its full range.
  const Mesh::Device::Range& range = isSmall && part.simple.count > 0 ? part.simple : part;
  item.firstIndex = range.first;
  item.indexCount = range.count;
  // Forward faces stand at the start of the range, so moving the start past them is enough to
  // leave them out.
  if (part.facingForward > 0 && IsBehind(*item.mesh, matrix)) {
    item.firstIndex += part.facingForward;
    item.indexCount -= part.facingForward;
  }
  if (part.places.empty()) return Add(item, look);
  // With places, the range set above no longer counts: it is built anew from those in view. This
  // relies on neighbouring places following one another in the index buffer. Of four places with
  // 30 indices each, the third hidden, one item with 60 indices and one with 30 remain.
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
  // The last run has no hidden place after it that would have added it.
  if (item.indexCount > 0) Add(item, look);
}

// An array of 0 means that the mesh has nothing to draw from. Callers check this and leave, since
// 0 in an item stands for the array of the patches.
DrawItem DrawList::ItemOf(Mesh& mesh, const Mat4& matrix, bool isOutline) {
  DrawItem item;
  item.array = mesh.OnDevice().ArrayFor(mesh, isOutline);
  item.mesh = &mesh;
  item.longIndices = mesh.OnDevice().longIndices;
  item.rows = RowsOf(matrix);
  return item;
}

// Each body takes a full block, however few parts it has, so that its number is enough to find it:
// the second one starts at vector 192 and gets number 1. Parts after the 64th are left out.
int DrawList::AddBodyRows(std::span<const Mat4> parts) {
  size_t begin = _content.bodies.size();
  _content.bodies.resize(begin + DrawContent::kBodyVectors);
  for (size_t i = 0; i < parts.size() && i < 64; ++i) {
    auto rows = RowsOf(parts[i]);
    std::ranges::copy(rows, _content.bodies.begin() + static_cast<std::ptrdiff_t>(begin + i * 3));
  }
  return static_cast<int>(begin / DrawContent::kBodyVectors);
}

void DrawList::AddMesh(const Renderer& renderer, Mesh& mesh, const Mat4& matrix,
                       std::span<const Mat4> parts) {
  DrawItem item = ItemOf(mesh, matrix);
  if (!item.array) return;
  // Stored once, before the loop: the items of all sub-meshes refer to the same rows.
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
    // When there are fewer materials than sub-meshes, the last one serves the rest: with two
    // materials, sub-meshes 1, 2 and 3 all take the second. With none, SurfaceOf falls back on the
    // default.
    const Material* material =
        materials.empty() ? nullptr : materials[std::min(i, materials.size() - 1)].Get();
    AddSubMesh(item, subMeshes[i], isSmall, matrix,
               {material, &renderer.Block(), center, renderer.SortingOrder(), form});
  }
}

// Each matrix by itself: those out of view are left out, and far ones take a coarser form.
void DrawList::AddBatch(const MeshBatch& batch) {
  if (!batch.mesh) return;
  // Share of the picture's height that an error may take: 1.6 pixels of 720. With half of that, the
  // painting room's keycaps take twice the vertices.
  constexpr float kUnseen = 0.0022f;
  // The error allowed at distance 1, in world units, as 2 * tan(half the angle) is the picture's
  // height there. At 60 degrees this is 0.0022 * 1.155, about 0.0025, and so 0.025 at a distance
  // of 10.
  const float unseen = kUnseen * 2 * std::tan(_view.fieldOfView * kDegreesToRadians / 2);
  const std::vector<CoarseForm>& forms = batch.mesh->OnDevice().CoarseForms(*batch.mesh);
  // Slot 0 is for the mesh itself and slot i for forms[i - 1]. The slots are never made fewer, so
  // a batch with few forms doesn't throw away the memory of others.
  _byForm.resize(std::max(_byForm.size(), forms.size() + 1));
  for (const Mat4& matrix : batch.matrices) {
    const Bounds bounds = Moved(batch.mesh->LocalBounds(), matrix);
    if (!_view.Sees(bounds.center, bounds.extents)) continue;
    // Divided by the scale to get into the units of the mesh, in which the forms give their
    // errors. The first axis stands for all three, and the lower limit avoids a division by zero.
    const float error = unseen * glm::distance(bounds.center, _view.position) /
                        std::max(0.001f, glm::length(Vec3(matrix[0])));
    // Needs the forms sorted by rising error. The position found is the number of forms that are
    // good enough, and thereby the slot of the coarsest of them: with errors of 0.01, 0.02 and
    // 0.05 and 0.025 allowed, it is 2, which means forms[1].
    const auto tooCoarse = std::ranges::upper_bound(forms, error, {}, &CoarseForm::error);
    _byForm[static_cast<size_t>(tooCoarse - forms.begin())].push_back(matrix);
  }
  for (size_t i = 0; i <= forms.size(); ++i) {
    AddCopies(i == 0 ? *batch.mesh : *forms[i - 1].mesh, _byForm[i], batch.material.Get(),
              batch.receivesShadow);
    // AddCopies has copied the matrices by now, and the next batch must find the slot empty.
    _byForm[i].clear();
  }
}

void DrawList::AddCopies(Mesh& mesh, std::span<const Mat4> matrices, const Material* material,
                         bool receivesShadow) {
  if (matrices.empty()) return;
  // The item's own matrix is the identity; the real ones are in the content, found by firstMatrix
  // and matrixCount. A position is stored and not a pointer, because the vector may move as it
  // grows.
  DrawItem item = ItemOf(mesh, Mat4(1.0f));
  if (!item.array || mesh.OnDevice().subMeshes.empty()) return;
  const Mesh::Device::SubMesh& part = mesh.OnDevice().subMeshes[0];
  item.firstIndex = part.first;
  item.indexCount = part.count;
  item.firstMatrix = ToInt(_content.matrices.size());
  item.matrixCount = ToInt(matrices.size());
  _content.matrices.insert(_content.matrices.end(), matrices.begin(), matrices.end());
  // The whole group gets one place in the order, that of its first matrix.
  Add(item,
      {material, &kNoBlock, Vec3(matrices[0][3]), 0, receivesShadow ? 0 : Shader::Code::NoShadows});
}

// All sub-meshes get the same material and an empty block, and nothing is tested against the view.
void DrawList::AddOutline(Mesh& mesh, const Mat4& matrix, std::span<const Mat4> parts,
                          const Material& material) {
  DrawItem item = ItemOf(mesh, matrix, true);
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

// ---- Patches and canvases

DrawList::Patch DrawList::AddPatch(const Renderer& renderer, const Shared<Material>& material,
                                   Texture* texture, const Vec3& center, size_t vertexCount,
                                   size_t indexCount) {
  std::vector<CanvasVertex>& vertices = _content.patchVertices;
  std::vector<uint32_t>& indices = _content.patchIndices;
  // Taken before the vectors grow: this is where the new part begins.
  const size_t firstVertex = vertices.size(), firstIndex = indices.size();
  vertices.resize(firstVertex + vertexCount);
  indices.resize(firstIndex + indexCount);
  DrawItem item;
  item.firstIndex = static_cast<int>(firstIndex);
  item.indexCount = static_cast<int>(indexCount);
  item.texture = texture;
  item.rows = RowsOf(Mat4(1.0f));
  // Can come before the patch is filled, since the item holds a range of indices and no content.
  // When no item comes of it, the caller still gets room to write to, which no item then refers
  // to.
  Add(item, {material ? material.Get() : Standard(&Standards::sprite, "Sprite"), &renderer.Block(),
             center, renderer.SortingOrder(), Shader::Code::NoShadows});
  return {{vertices.data() + firstVertex, vertexCount},
          {indices.data() + firstIndex, indexCount},
          static_cast<uint32_t>(firstVertex)};
}

std::span<CanvasVertex> DrawList::AddRectangles(const Renderer& renderer,
                                                const Shared<Material>& material, Texture* texture,
                                                const Vec3& center, size_t count) {
  // Four corners and two triangles each: 10 rectangles take 40 vertices and 60 indices. The
  // indices are written here, so the caller is left with the corners.
  const Patch patch = AddPatch(renderer, material, texture, center, count * 4, count * 6);
  WriteRectangles(patch.indices.data(), patch.firstVertex, count * 4);
  return patch.vertices;
}

// Turned around its own middle, its size kept.
Mat4 DrawList::FacingTheCamera(const Mat4& matrix, const Vec3& middle) const {
  Mat4 turned;
  turned[0] = Vec4(_view.right * glm::length(Vec3(matrix[0])), 0);
  turned[1] = Vec4(_view.up * glm::length(Vec3(matrix[1])), 0);
  turned[2] = Vec4(_view.forward * glm::length(Vec3(matrix[2])), 0);
  // Chosen so that the middle lands where the original matrix puts it. With a scale of 2, middle
  // (1, 0, 0) lies at (2, 0, 0); if right is (0, 0, 1), the shift becomes (2, 0, -2), and adding
  // the turned middle (0, 0, 2) gives (2, 0, 0) again.
  turned[3] = Vec4(Vec3(matrix * Vec4(middle, 1)) - Vec3(turned[0]) * middle.x -
                       Vec3(turned[1]) * middle.y - Vec3(turned[2]) * middle.z,
                   1);
  return turned;
}

// A picture that is on the screen or clipped is drawn from its own vertices. All others join the
// patches, so that many of them are drawn in one call.
void DrawList::AddPicture(CanvasPicture& picture) {
  const unsigned array = picture.ArrayOnDevice();
  if (!array) return;
  const bool onScreen = _content.purpose == Purpose::Screen;
  const Vec3 middle = picture._bounds.center, center(picture._matrix * Vec4(middle, 1));
  const Mat4 matrix =
      picture._billboard ? FacingTheCamera(picture._matrix, middle) : picture._matrix;
  std::vector<CanvasVertex>& vertices = _content.patchVertices;
  std::vector<uint32_t>& indices = _content.patchIndices;
  // Where this picture's vertices begin among the patches; its indices are moved on by this much
  // below.
  const auto firstVertex = static_cast<uint32_t>(vertices.size());
  if (!onScreen)
    for (const CanvasVertex& vertex : picture.vertices)
      vertices.emplace_back(vertex).position = Vec3(matrix * Vec4(vertex.position, 1));

  for (const CanvasPicture::Batch& batch : picture.batches) {
    // Ranges that are empty or reach beyond the picture's indices are skipped, as copying them
    // would read outside the vector.
    if (batch.indexCount <= 0 || batch.firstIndex < 0 ||
        static_cast<size_t>(batch.firstIndex + batch.indexCount) > picture.indices.size())
      continue;
    DrawItem item;
    item.firstIndex = batch.firstIndex;
    item.indexCount = batch.indexCount;
    item.batch = &batch;
    item.texture = batch.texture.Get();
    // Here the indices stay those of the picture's own buffer, and the matrix does what was done
    // to the vertices above for the others.
    if (onScreen || batch.clipped) {
      item.array = array;
      item.rows = RowsOf(matrix);
    } else {
      // The vertices are in world space already, so the matrix must be the identity or they would
      // be moved twice. If the picture's vertices start at 100, its index 2 becomes 102.
      item.firstIndex = ToInt(indices.size());
      item.rows = RowsOf(Mat4(1.0f));
      for (int i = 0; i < batch.indexCount; ++i)
        indices.push_back(firstVertex + picture.indices[static_cast<size_t>(batch.firstIndex + i)]);
    }
    // All batches share one centre, sorting order and queue, hence one key, so they are drawn in
    // the order in which the picture lists them.
    Add(item,
        {batch.material ? batch.material.Get() : Standard(&Standards::image, "UI/Image"), &kNoBlock,
         center, 0, Shader::Code::NoShadows | (onScreen ? Shader::Code::OnScreen : 0),
         Material::kTransparentQueue});
  }
}

// ---- In order

void DrawList::SendToDevice() {
  // Equal keys are settled by the item number because the sort isn't stable: things on the screen
  // and the batches of one picture depend on their order.
  auto before = [](const DrawOrder& a, const DrawOrder& b) {
    return a.key != b.key ? a.key < b.key : a.item < b.item;
  };
  std::ranges::sort(_content.opaque, before);
  std::ranges::sort(_content.transparent, before);
  // Has to follow the sorting, as it joins what is drawn in succession, and precede Send, as it
  // rewrites the indices that are sent.
  JoinPatches();
  _calls.Send(_content);
}

// Copies the indices of all patches into a new list in drawing order, so that patches drawn one
// after another also lie one after another. Joining two is then a matter of a larger count: with 6
// and 12 indices, the first starts at 0, the second at 6, and the first ends up with 18.
void DrawList::JoinPatches() {
  std::vector<uint32_t>& indices = _content.patchIndices;
  _joinedIndices.clear();
  for (auto* orders : {&_content.opaque, &_content.transparent}) {
    size_t kept = 0;
    // Starts anew for each list, so nothing is joined across opaque and transparent.
    DrawItem* last = nullptr;
    for (const DrawOrder& order : *orders) {
      DrawItem& item = _content.items[order.item];
      const bool isPatch = !item.mesh && !item.array;
      if (isPatch) {
        // Found through the old firstIndex, which the next line overwrites with the place in the
        // new list.
        auto begin = indices.begin() + item.firstIndex;
        item.firstIndex = ToInt(_joinedIndices.size());
        _joinedIndices.insert(_joinedIndices.end(), begin, begin + item.indexCount);
        if (last && IsOnePatch(*last, item)) {
          last->indexCount += item.indexCount;
          // The order entry is dropped but the item stays in the list, so the numbers in all other
          // entries remain right.
          continue;
        }
      }
      // Anything else drawn in between ends the run, since joining across it would change what
      // covers what.
      last = isPatch ? &item : nullptr;
      (*orders)[kept++] = order;
    }
    orders->resize(kept);
  }
  // Exchanged instead of copied, so both vectors keep their memory for the next picture.
  std::swap(indices, _joinedIndices);
}
