/*
 * Turns sorted draw items into instanced calls to OpenGL. Send has to come first: it lays out the
 * matrices and values of all instances in one buffer, in drawing order, and notes in each item
 * where its own begin. Draw then walks through a list of orders, takes as many neighbours as
 * belong together, and draws them either as one call or, for items with a prepass, as pieces in
 * two rounds. Apply sets up program, uniforms, textures, array and instance pointers before each
 * Call, with DeviceState leaving out what is already set.
 */
#include "engine/render/draw_calls.h"

#include <algorithm>

namespace {

constexpr size_t kInstanceVectors = 8;  // three rows of the matrix, five values

Texture& DefaultTexture(const Shader::Property& property) {
  if (property.texture == "black") return *Texture::Black();
  return property.texture == "checkered" ? *Texture::Checkered() : *Texture::White();
}

template <class T>
void Fill(GpuObject& buffer, unsigned kind, const std::vector<T>& content) {
  if (!buffer) buffer = GpuObject(GpuObject::Kind::Buffer);
  glBindBuffer(kind, buffer.Id());
  glBufferData(kind, static_cast<GLsizeiptr>(content.size() * sizeof(T)), content.data(),
               GL_STREAM_DRAW);
}

}  // namespace

GpuObject MakeCanvasArray(const GpuObject& vertices, const GpuObject& indices) {
  GpuObject array(GpuObject::Kind::VertexArray);
  glBindVertexArray(array.Id());
  glBindBuffer(GL_ARRAY_BUFFER, vertices.Id());
  // The array remembers this binding, so it must be made while the array is bound and the array
  // must be let go before other index buffers are bound.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.Id());
  auto describe = [](unsigned place, int count, unsigned type, bool normalized, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, normalized, sizeof(CanvasVertex),
                          reinterpret_cast<const void*>(offset));
  };
  describe(0, 3, GL_FLOAT, false, offsetof(CanvasVertex, position));
  describe(2, 2, GL_FLOAT, false, offsetof(CanvasVertex, uv));
  describe(3, 2, GL_FLOAT, false, offsetof(CanvasVertex, extra));
  // Normalized bytes arrive as 0 to 1, so 0xFFFFFFFF becomes four ones.
  describe(7, 4, GL_UNSIGNED_BYTE, true, offsetof(CanvasVertex, color));
  glBindVertexArray(0);
  return array;
}

// ---- Handing over

void DrawCalls::Send(DrawContent& content) {
  _instances.clear();
  // The instances are laid out in the very order of the lists. Neighbours in a list are therefore
  // neighbours in the buffer, which lets DrawAlike cover several items with one call that starts
  // at the first one's instances.
  for (const auto* orders : {&content.opaque, &content.transparent})
    for (const DrawOrder& order : *orders)
      AppendInstances(content.items[order.item], content.matrices);
  if (_instances.empty()) return;
  Fill(_instanceBuffer, GL_ARRAY_BUFFER, _instances);
  if (!content.bodies.empty()) Fill(_bodyBuffer, GL_UNIFORM_BUFFER, content.bodies);
  if (content.patchIndices.empty()) return;
  // Filling the patch indices binds an index buffer, which would otherwise replace that of a bound
  // array.
  glBindVertexArray(0);
  Fill(_patchVertices, GL_ARRAY_BUFFER, content.patchVertices);
  Fill(_patchIndices, GL_ELEMENT_ARRAY_BUFFER, content.patchIndices);
  // Made once: Fill keeps the same buffer objects and renews only their content, so the array
  // stays valid.
  if (!_patchArray) _patchArray = MakeCanvasArray(_patchVertices, _patchIndices);
}

void DrawCalls::AppendInstances(DrawItem& item, const std::vector<Mat4>& matrices) {
  // Counted in instances, not in vectors: 24 vectors already there make this 3.
  item.firstInstance = static_cast<int>(_instances.size() / kInstanceVectors);
  // Starts with a copy of the material's values, so that what the item's block replaces below
  // stays with this item.
  std::array<Vec4, 5> values = item.material->Prepare().instanceValues;
  if (!item.block->IsEmpty()) {
    Shader& shader = *item.material->GetShader();
    for (const auto& value : shader.GetCode().instanceValues) {
      const Shader::Property& property = shader.Properties()[static_cast<size_t>(value.property)];
      const PropertyBlock::Entry* entry = item.block->Find(property.id);
      if (!entry) continue;
      Vec4 number = ForShader(property, entry);
      Vec4& slot = values[static_cast<size_t>(value.slot)];
      // A float fills one component and leaves the rest of its slot to other properties; any other
      // kind takes the whole slot.
      if (property.kind == PropertyKind::Float)
        slot[value.component] = number.x;
      else
        slot = number;
    }
  }
  for (int i = 0; i < item.Instances(); ++i) {
    size_t begin = _instances.size();
    _instances.resize(begin + kInstanceVectors);
    // An item with a range in the shared matrices takes one for each instance; otherwise its own
    // rows serve.
    auto rows = item.matrixCount > 0 ? RowsOf(matrices[static_cast<size_t>(item.firstMatrix + i)])
                                     : item.rows;
    std::copy(rows.begin(), rows.end(), &_instances[begin]);
    std::copy(values.begin(), values.end(), &_instances[begin + 3]);
  }
}

// ---- Drawing

void DrawCalls::Draw(const DrawContent& content, const std::vector<DrawOrder>& orders) {
  if (orders.empty()) return;
  _content = &content;
  // Forgets what an earlier list has set, so the first item sets its state anew.
  _device = {};
  glVertexAttrib4f(7, 1, 1, 1, 1);  // meshes without colours are white
  for (Orders left = orders; !left.empty();) {
    const bool isInPieces = ItemOf(left[0]).Is(DrawItem::Prepass);
    // Both counts are at least 1, so the loop comes to an end.
    const size_t count = isInPieces ? PiecesOfTheFirst(left) : LikeTheFirst(left);
    if (isInPieces)
      DrawPieces(left.first(count));
    else
      DrawAlike(left.first(count));
    left = left.subspan(count);
  }
  glBindVertexArray(0);
}

// Only neighbours are merged, so the sorted order is kept: items alike as A A B A make three
// calls, not two.
size_t DrawCalls::LikeTheFirst(Orders orders) const {
  const DrawItem& first = ItemOf(orders[0]);
  size_t count = 1;
  if (!first.Is(DrawItem::Mergeable)) return count;
  for (; count < orders.size(); ++count) {
    const DrawItem& item = ItemOf(orders[count]);
    if (item.mesh != first.mesh || item.firstIndex != first.firstIndex ||
        item.indexCount != first.indexCount || item.kin != first.kin ||
        item.program != first.program || item.flags != first.flags)
      break;
  }
  return count;
}

size_t DrawCalls::PiecesOfTheFirst(Orders orders) const {
  const DrawItem& first = ItemOf(orders[0]);
  size_t count = 1;
  for (; count < orders.size(); ++count) {
    const DrawItem& item = ItemOf(orders[count]);
    // Pieces belong together if they share mesh, body and matrix. Items without a mesh cannot be
    // matched and stay alone.
    if (!first.mesh || item.mesh != first.mesh || item.body != first.body ||
        item.rows != first.rows || !item.Is(DrawItem::Prepass))
      break;
  }
  return count;
}

void DrawCalls::DrawAlike(Orders orders) {
  // The first item speaks for the whole run, which LikeTheFirst has made sure of; only the
  // instances are summed up.
  const DrawItem& item = ItemOf(orders[0]);
  int instances = 0;
  for (const DrawOrder& order : orders) instances += ItemOf(order).Instances();
  Apply(item);
  SetDepth(item, item.depthWrite);
  _device.SetBlend(item.sourceBlend, item.targetBlend, _content->marksPictures && item.batch);
  Call(item, instances);
}

// All pieces write their depth before the first one is blended, so where the pass tests depth, a
// piece can also be hidden by one that comes later in the list. The second round writes no depth,
// as it is already there.
void DrawCalls::DrawPieces(Orders orders) {
  _device.SetBlend(BlendFactor::One, BlendFactor::Zero);
  glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
  for (const DrawOrder& order : orders) {
    const DrawItem& item = ItemOf(order);
    Apply(item);
    SetDepth(item, true);
    Call(item, item.Instances());
  }
  // DeviceState does not remember the colour mask, so it has to be opened again here, or nothing
  // drawn afterwards would leave any colour.
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  for (const DrawOrder& order : orders) {
    const DrawItem& item = ItemOf(order);
    Apply(item);
    SetDepth(item, false);
    _device.SetBlend(item.sourceBlend, item.targetBlend);
    Call(item, item.Instances());
  }
}

void DrawCalls::SetDepth(const DrawItem& item, bool writes) {
  // On the screen the order of the list alone decides what covers what. With the test off, OpenGL
  // writes no depth either, whatever writes says.
  _device.SetDepth(item.pass->depthTest && _content->purpose != DrawPurpose::Screen, writes);
}

// The order matters: uniforms go to the program in use, and instance pointers are recorded in the
// bound array.
void DrawCalls::Apply(const DrawItem& item) {
  _device.UseProgram(item.program->object.Id());
  SetUniforms(item);
  UseTextures(item);
  _device.SetFaces(item.pass->cull, item.Is(DrawItem::Mirrored));
  if (item.body >= 0) _device.UseBody(_bodyBuffer.Id(), item.body);
  _device.UseArray(item.array ? item.array : _patchArray.Id());
  ReadInstancesFrom(item.firstInstance, item.material->GetShader()->GetCode().slots);
}

void DrawCalls::SetUniforms(const DrawItem& item) {
  Shader::Code::Program& program = *item.program;
  // Sent for each item, since the clip belongs to the batch and the check by material below would
  // miss it. The shader gets two corners: a rectangle at 10, 20 of size 100 by 50 becomes 10, 20,
  // 110, 70.
  if (program.clip >= 0) {
    constexpr float kFar = 1e30f;
    const Rect clip = item.batch && item.batch->clipped ? item.batch->clip
                                                        : Rect{-kFar, -kFar, 2 * kFar, 2 * kFar};
    glUniform4f(program.clip, clip.x, clip.y, clip.x + clip.width, clip.y + clip.height);
  }

  const Material& material = *item.material;
  const bool hasOwn = !item.Is(DrawItem::Mergeable) && !item.block->IsEmpty();
  // Uniforms stay in the program between calls, so an unchanged material needs no sending. Values
  // from an item's own block rule that out, and storing 0 as the id afterwards keeps them from
  // being taken for the material's.
  if (program.materialId == material.Id() && program.materialVersion == material.Version() &&
      !hasOwn)
    return;
  program.materialId = hasOwn ? 0 : material.Id();
  program.materialVersion = material.Version();
  // The item's block comes before the material; null leaves the caller to use the default.
  auto find = [&](int id) {
    const PropertyBlock::Entry* entry = hasOwn ? item.block->Find(id) : nullptr;
    return entry ? entry : material.Values().Find(id);
  };
  const auto& properties = material.GetShader()->Properties();
  for (size_t i = 0; i < properties.size(); ++i) {
    const Shader::Property& property = properties[i];
    // Only scale and offset of a texture are sent here, with 1, 1, 0, 0 if nobody set them; the
    // texture itself is bound in UseTextures.
    if (property.kind == PropertyKind::Texture) {
      if (program.offsets[i] < 0) continue;
      const PropertyBlock::Entry* entry = find(property.placeId);
      const Vec4 place = entry ? entry->value : Vec4(1, 1, 0, 0);
      glUniform4f(program.offsets[i], place.x, place.y, place.z, place.w);
      continue;
    }
    if (program.places[i] < 0) continue;
    const PropertyBlock::Entry* entry = find(property.id);
    const bool asSeen = _content->purpose == DrawPurpose::Screen;
    const Vec4 value =
        asSeen ? (entry ? entry->value : property.value) : ForShader(property, entry);
    if (property.kind == PropertyKind::Float)
      glUniform1f(program.places[i], value.x);
    else
      glUniform4f(program.places[i], value.x, value.y, value.z, value.w);
  }
}

void DrawCalls::UseTextures(const DrawItem& item) {
  static const int kMainTexture = ShaderProperty::Id("_MainTex");
  const auto& properties = item.material->GetShader()->Properties();
  // Units go in turn to the textures that the program has a place for: if it uses the first and
  // third of three, they get units 0 and 1.
  size_t unit = 0;
  for (size_t i = 0; i < properties.size(); ++i) {
    const int id = properties[i].id;
    if (properties[i].kind != PropertyKind::Texture || item.program->places[i] < 0) continue;
    // The item's texture counts for "_MainTex" only. After it come the block, the material and
    // finally the property's default, which also steps in for a texture without a handle.
    Texture* texture = id == kMainTexture ? item.texture : nullptr;
    if (!texture && !item.Is(DrawItem::Mergeable))
      if (const auto* entry = item.block->Find(id)) texture = entry->texture.Get();
    if (!texture)
      if (const auto* entry = item.material->Values().Find(id)) texture = entry->texture.Get();
    if (!texture || !texture->Handle()) texture = &DefaultTexture(properties[i]);
    const bool asSeen = _content->purpose == DrawPurpose::Screen && !texture->IsPremultiplied();
    _device.UseTexture(unit++, *texture, asSeen);
  }
}

// Three rows of the matrix, then the values that differ by instance.
void DrawCalls::ReadInstancesFrom(int first, int valueSlots) {
  glBindBuffer(GL_ARRAY_BUFFER, _instanceBuffer.Id());
  constexpr size_t kStride = kInstanceVectors * sizeof(Vec4);
  // The start is moved by way of the pointers: first 2 begins at byte 2 * 8 * 16 = 256. They
  // therefore have to be set again for each call, even if the array is the same.
  const size_t begin = static_cast<size_t>(first) * kStride;
  for (unsigned i = 0; i < static_cast<unsigned>(3 + valueSlots); ++i) {
    glEnableVertexAttribArray(8 + i);
    // Moves on once per instance instead of once per vertex.
    glVertexAttribDivisor(8 + i, 1);
    glVertexAttribPointer(8 + i, 4, GL_FLOAT, GL_FALSE, kStride,
                          reinterpret_cast<const void*>(begin + i * sizeof(Vec4)));
  }
}

void DrawCalls::Call(const DrawItem& item, int instances) {
  const unsigned type = item.longIndices ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT;
  // OpenGL wants bytes: index 6 lies at byte 12 with short indices and at 24 with long ones.
  const auto offset = static_cast<size_t>(item.firstIndex) * (item.longIndices ? 4 : 2);
  glDrawElementsInstanced(GL_TRIANGLES, item.indexCount, type,
                          reinterpret_cast<const void*>(offset), instances);
  DrawStatistics& statistics = Gpu::Counting();
  switch (_content->purpose) {
    case DrawPurpose::Picture: ++statistics.drawCalls; break;
    case DrawPurpose::Shadows: ++statistics.shadowCalls; break;
    case DrawPurpose::Screen: ++statistics.canvasCalls; break;
  }
  const int vertices = item.indexCount * instances;
  statistics.vertices += vertices;
  // Mesa starts filling pixels when a picture is done or when it is asked to. Asked now and then,
  // its workers fill them while this thread goes on with the next vertices.
  constexpr int kWorthFilling = 60000;
  // Adds up over several calls: with 25000 vertices each, the third reaches 75000 and asks for the
  // filling, after which the count starts again.
  _verticesHeldBack += vertices;
  if (_verticesHeldBack < kWorthFilling || !Gpu::Can().isSoftware) return;
  _verticesHeldBack = 0;
  glFlush();
}
