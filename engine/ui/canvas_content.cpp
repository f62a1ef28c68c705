#include "engine/ui/canvas_content.h"

#include <algorithm>
#include <cstring>

#include "engine/scene/scene_object.h"

namespace {

constexpr int kLookBack = 16;  // batches that a graphic can still join

struct Open {  // a batch that is being filled
  CanvasPicture::Batch batch;
  Vec2 min, max;
};
struct Piece {
  int batch, firstVertex, vertexCount;
};

bool Overlap(const Vec2& min, const Vec2& max, const Open& batch) {
  return min.x < batch.max.x && batch.min.x < max.x && min.y < batch.max.y && batch.min.y < max.y;
}

uint32_t Faded(uint32_t color, float alpha) {
  if (alpha >= 1) return color;
  auto a = static_cast<uint32_t>(static_cast<float>(color >> 24) * alpha + 0.5f);
  return (color & 0xFFFFFFu) | a << 24;
}

Rect Common(const Rect& a, const Rect& b) {
  Vec2 min = glm::max(a.Min(), b.Min()), max = glm::min(a.Max(), b.Max());
  return Rect::FromMinMax(min, glm::max(min, max));
}

}  // namespace

CanvasContent::CanvasContent(Canvas& canvas, bool isInWorld)
    : _canvas(canvas),
      _isInWorld(isInWorld),
      _picture(isInWorld ? CanvasPicture::Place::World : CanvasPicture::Place::Screen) {}

bool CanvasContent::HasOtherChildren() const {
  return std::ranges::any_of(_nodes, [](const Node& node) {
    Transform* transform = node.transform.Get();
    return !transform || transform->ChildrenVersion() != node.childrenVersion;
  });
}

void CanvasContent::Forget() {
  for (Element& element : _elements)
    if (Graphic* graphic = element.reference.Get(); graphic && graphic->_host == &_canvas)
      graphic->_host = nullptr;
  _elements.clear();
  _picture.SetShown(false);
  MarkStructure();
}

void CanvasContent::Collect() {
  _structureChanged = false;
  _groupsChanged = true;
  CanvasPass::OrderChanged();
  _groups.clear();
  _masks.clear();
  _nodes.clear();
  std::swap(_elements, _before);
  _elements.clear();
  Transform& transform = _canvas.GetTransform();
  _alphaAbove = transform.Parent() ? CanvasGroup::AlphaOf(*transform.Parent()) : 1;
  Collect(transform, -1, -1);

  // Graphics that were here before keep their finished shape.
  std::unordered_map<uint32_t, Element*> known;
  for (Element& element : _before) known.emplace(element.reference.Id(), &element);
  for (Element& element : _elements) {
    auto before = known.find(element.reference.Id());
    if (before != known.end()) {
      element.mesh = std::move(before->second->mesh);
      element.matrix = before->second->matrix;
      known.erase(before);
    } else {
      element.graphic->_changed = true;
    }
    element.graphic->_moved = true;
    element.graphic->_host = &_canvas;
  }
  for (auto& [id, element] : known)
    if (Graphic* left = element->reference.Get(); left && left->_host == &_canvas)
      left->_host = nullptr;
  _before.clear();
}

void CanvasContent::Collect(Transform& transform, int group, int mask) {
  _nodes.push_back({&transform, transform.ChildrenVersion()});
  Element element;
  for (const auto& component : transform.Owner().Components()) {
    if (!component->IsEnabled()) continue;
    if (auto* graphic = dynamic_cast<Graphic*>(component.get())) {
      if (graphic->IsOnCanvas()) element.graphic = graphic;
    } else if (auto* nextGroup = dynamic_cast<CanvasGroup*>(component.get())) {
      _groups.push_back({nextGroup, group});
      group = static_cast<int>(_groups.size()) - 1;
    } else if (auto* nextMask = dynamic_cast<RectMask*>(component.get())) {
      _masks.push_back({nextMask, mask, {}});
      mask = static_cast<int>(_masks.size()) - 1;
    }
  }
  if (element.graphic) {
    element.reference = element.graphic;
    element.group = group;
    element.mask = mask;
    _elements.push_back(std::move(element));
  }
  for (int i = 0; i < transform.ChildCount(); ++i) {
    Transform& child = transform.Child(i);
    if (!child.Owner().ActiveSelf()) continue;
    if (Ref<Canvas> canvas = child.Owner().Get<Canvas>())
      if (!canvas->IsEnabled() || CanvasPass::DrawsItself(*canvas)) continue;
    Collect(child, group, mask);
  }
}

Rect CanvasContent::BoundsOf(const RectMask& mask) const {
  Vec2 min(1e9f), max(-1e9f);
  if (RectTransform* rect = mask.GetRect()) {
    for (const Vec3& corner : rect->WorldCorners()) {
      Vec2 point(_toCanvas * Vec4(corner, 1));
      min = glm::min(min, point);
      max = glm::max(max, point);
    }
  }
  return Rect::FromMinMax(min, max);
}

void CanvasContent::UpdateMasks() {
  for (Mask& mask : _masks) {
    if (!mask.mask) continue;
    mask.clip = BoundsOf(*mask.mask);
    if (mask.parent >= 0)
      mask.clip = Common(mask.clip, _masks[static_cast<size_t>(mask.parent)].clip);
  }
}

void CanvasContent::UpdateGroups() {
  if (!_groupsChanged) return;
  _groupsChanged = false;
  Transform* parent = _canvas.GetTransform().Parent();
  _alphaAbove = parent ? CanvasGroup::AlphaOf(*parent) : 1;
  for (Group& group : _groups) {
    if (!group.group) continue;
    bool isAlone = group.group->IgnoresParents();
    float above =
        group.parent >= 0 ? _groups[static_cast<size_t>(group.parent)].alpha : _alphaAbove;
    group.alpha = group.group->Alpha() * (isAlone ? 1 : above);
  }
}

void CanvasContent::UpdateElements() {
  if (_structureChanged || HasOtherChildren()) {
    _changed = true;
    Collect();
  }
}

void CanvasContent::Update() {
  UpdateElements();
  if (_isInWorld) {
    const Mat4& matrix = _canvas.GetTransform().WorldMatrix();
    _picture.SetMatrix(matrix);
  }
  if (!_changed) return;
  _changed = false;
  _toCanvas = _isInWorld ? _canvas.GetTransform().InverseWorldMatrix() : Mat4(1.0f);
  UpdateMasks();
  UpdateGroups();

  bool sameCounts = true;
  int total = 0;
  for (Element& element : _elements) {
    Graphic& graphic = *element.graphic;
    float alpha =
        element.group >= 0 ? _groups[static_cast<size_t>(element.group)].alpha : _alphaAbove;
    if (alpha != element.alpha) element.isDrawn = false;
    element.alpha = alpha;
    if (graphic._moved) {
      graphic._moved = false;
      Mat4 matrix = _isInWorld ? _toCanvas * graphic.GetTransform().WorldMatrix()
                               : graphic.GetTransform().WorldMatrix();
      if (matrix != element.matrix) element.isDrawn = false;
      element.matrix = matrix;
    }
    if (graphic._changed) {
      graphic._changed = false;
      element.isDrawn = false;
      element.mesh.Clear();
      graphic.Fill(element.mesh);
    }
    int count = static_cast<int>(element.mesh.vertices.size());
    if (count != element.vertexCount || total != element.firstVertex) sameCounts = false;
    total += count;
  }
  if (!sameCounts || static_cast<size_t>(total) != _picture.vertices.size()) {
    std::vector<CanvasVertex> vertices(static_cast<size_t>(total));
    int next = 0;
    for (Element& element : _elements) {
      int count = static_cast<int>(element.mesh.vertices.size());
      if (element.isDrawn && count > 0)
        std::memcpy(static_cast<void*>(&vertices[static_cast<size_t>(next)]),
                    &_picture.vertices[static_cast<size_t>(element.firstVertex)],
                    sizeof(CanvasVertex) * static_cast<size_t>(count));
      element.firstVertex = next;
      element.vertexCount = count;
      next += count;
    }
    _picture.vertices = std::move(vertices);
  }
  for (Element& element : _elements)
    if (!element.isDrawn) Write(element, _picture.vertices.data() + element.firstVertex);
  MakeBatches();
  _picture.Changed();
}

void CanvasContent::Write(Element& element, CanvasVertex* to) {
  element.isDrawn = true;
  element.min = Vec2(1e9f);
  element.max = Vec2(-1e9f);
  for (const CanvasVertex& vertex : element.mesh.vertices) {
    *to = vertex;
    to->position = Vec3(element.matrix * Vec4(vertex.position, 1));
    to->color = Faded(vertex.color, element.alpha);
    element.min = glm::min(element.min, Vec2(to->position));
    element.max = glm::max(element.max, Vec2(to->position));
    ++to;
  }
}

// A graphic joins an earlier batch of the same look as long as nothing drawn in between lies
// under it, so icons and labels of a whole list go out together.
void CanvasContent::MakeBatches() {
  static std::vector<Open> batches;
  static std::vector<Piece> pieces;
  batches.clear();
  pieces.clear();
  for (const Element& element : _elements) {
    if (element.vertexCount == 0 || element.alpha < 0.002f) continue;
    bool clipped = element.mask >= 0;
    Rect clip = clipped ? _masks[static_cast<size_t>(element.mask)].clip : Rect();
    if (clipped && (element.max.x <= clip.x || element.min.x >= clip.x + clip.width ||
                    element.max.y <= clip.y || element.min.y >= clip.y + clip.height))
      continue;
    for (const GraphicMesh::Part& part : element.mesh.parts) {
      if (part.vertexCount == 0) continue;
      int found = -1;
      int last = static_cast<int>(batches.size()) - 1;
      for (int i = last; i >= 0 && i > last - kLookBack; --i) {
        Open& open = batches[static_cast<size_t>(i)];
        if (open.batch.texture == part.texture && open.batch.material == part.material &&
            open.batch.clipped == clipped && (!clipped || open.batch.clip == clip)) {
          found = i;
          break;
        }
        if (Overlap(element.min, element.max, open)) break;
      }
      if (found < 0) {
        Open open{{}, element.min, element.max};
        open.batch.texture = part.texture;
        open.batch.material = part.material;
        open.batch.clipped = clipped;
        open.batch.clip = clip;
        found = static_cast<int>(batches.size());
        batches.push_back(std::move(open));
      }
      Open& open = batches[static_cast<size_t>(found)];
      open.min = glm::min(open.min, element.min);
      open.max = glm::max(open.max, element.max);
      open.batch.indexCount += part.vertexCount / 4 * 6;
      pieces.push_back({found, element.firstVertex + part.firstVertex, part.vertexCount});
    }
  }

  int indexCount = 0;
  for (Open& open : batches) {
    open.batch.firstIndex = indexCount;
    indexCount += open.batch.indexCount;
    open.batch.indexCount = 0;
  }
  _picture.indices.resize(static_cast<size_t>(indexCount));
  for (const Piece& piece : pieces) {
    CanvasPicture::Batch& batch = batches[static_cast<size_t>(piece.batch)].batch;
    uint32_t* to = _picture.indices.data() + batch.firstIndex + batch.indexCount;
    for (int i = 0; i < piece.vertexCount; i += 4) {
      auto first = static_cast<uint32_t>(piece.firstVertex + i);
      const uint32_t corners[] = {first, first + 1, first + 2, first, first + 2, first + 3};
      to = std::copy(std::begin(corners), std::end(corners), to);
    }
    batch.indexCount += piece.vertexCount / 4 * 6;
  }
  _picture.batches.clear();
  for (Open& open : batches) _picture.batches.push_back(std::move(open.batch));
  batches.clear();  // gives back its shares of textures and materials
}

bool CanvasContent::LetsHitsThrough(const Element& element) const {
  for (int i = element.group; i >= 0; i = _groups[static_cast<size_t>(i)].parent) {
    const Ref<CanvasGroup>& group = _groups[static_cast<size_t>(i)].group;
    if (!group) continue;
    if (!group->TakesHits()) return true;
    if (group->IgnoresParents()) return false;
  }
  Transform* parent = _canvas.GetTransform().Parent();
  return parent && !CanvasGroup::TakesHits(*parent);
}

void CanvasContent::FindHits(const Vec2& point, std::vector<Graphic*>& hits) {
  UpdateElements();
  _toCanvas = _isInWorld ? _canvas.GetTransform().InverseWorldMatrix() : Mat4(1.0f);
  UpdateMasks();
  for (size_t i = _elements.size(); i-- > 0;) {
    const Element& element = _elements[i];
    Graphic& graphic = *element.graphic;
    if (!graphic.TakesHits()) continue;
    if (element.mask >= 0 && !_masks[static_cast<size_t>(element.mask)].clip.Contains(point))
      continue;
    Mat4 matrix = _toCanvas * graphic.GetTransform().WorldMatrix();
    // A rectangle without height or width cannot be hit, nor divided by.
    float area = matrix[0][0] * matrix[1][1] - matrix[0][1] * matrix[1][0];
    if (std::abs(area) < 1e-12f) continue;
    Vec2 from = point - Vec2(matrix[3]);
    Vec2 local((from.x * matrix[1][1] - from.y * matrix[1][0]) / area,
               (from.y * matrix[0][0] - from.x * matrix[0][1]) / area);
    if (graphic.IsHitAt(local) && !LetsHitsThrough(element)) hits.push_back(&graphic);
  }
}
