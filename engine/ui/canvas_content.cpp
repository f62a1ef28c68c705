/*
 * Turns the components below a canvas into one picture of vertices, indices and batches, and finds
 * the graphics under a point. Update collects the elements again if the tree has changed, computes
 * mask clips and group alphas, refreshes each element, gives it a span of vertices, writes those
 * that need it and sorts the result into batches. The order matters, since each step reads what
 * earlier ones stored. FindHits walks the same elements backwards and leaves the picture alone.
 */
#include "engine/ui/canvas_content.h"

#include <algorithm>
#include <utility>

#include "engine/scene/scene_object.h"

namespace {

// Scales only the top byte, which holds the alpha, and rounds it: 255 at an alpha of 0.5 becomes
// 128.
uint32_t Faded(uint32_t color, float alpha) {
  if (alpha >= 1) return color;
  auto a = static_cast<uint32_t>(static_cast<float>(color >> 24) * alpha + 0.5f);
  return (color & 0xFFFFFFu) | a << 24;
}

// Rectangles that don't meet give an empty one instead of a negative size: 0 to 10 and 20 to 30
// give min 20 and max 10, and max is then raised to 20.
Rect Common(const Rect& a, const Rect& b) {
  Vec2 min = glm::max(a.Min(), b.Min()), max = glm::min(a.Max(), b.Max());
  return Rect::FromMinMax(min, glm::max(min, max));
}

}  // namespace

CanvasContent::CanvasContent(Canvas& canvas, bool isInWorld)
    : _canvas(canvas),
      _isInWorld(isInWorld),
      _picture(isInWorld ? CanvasPicture::Place::World : CanvasPicture::Place::Screen) {}

// Compares with the versions noted by Collect, so a change of children is noticed without a call
// to MarkStructure. A transform that is gone counts as a change too.
bool CanvasContent::HasOtherChildren() const {
  return std::ranges::any_of(_nodes, [](const Node& node) {
    Transform* transform = node.transform.Get();
    return !transform || transform->ChildrenVersion() != node.childrenVersion;
  });
}

void CanvasContent::Forget() {
  // Another canvas may have taken a graphic over by now, so only a link that still points here is
  // cleared.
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
  // The old elements wait in _before while the walk fills _elements anew. Swapping keeps the
  // memory of both lists.
  std::swap(_elements, _before);
  _elements.clear();
  Collect(_canvas.GetTransform(), -1, -1);

  // Graphics that were here before keep their finished shape.
  std::unordered_map<uint32_t, Element*> known;
  // The map points into _before, which must not change until the shapes have been moved out.
  for (Element& element : _before) known.emplace(element.reference.Id(), &element);
  for (Element& element : _elements) {
    auto before = known.find(element.reference.Id());
    if (before != known.end()) {
      // Only the shape and the matrix are carried over. The new element starts with isDrawn false,
      // so its vertices are written again even though Fill isn't called.
      element.mesh = std::move(before->second->mesh);
      element.matrix = before->second->matrix;
      known.erase(before);
    } else {
      element.graphic->_changed = true;
    }
    element.graphic->_moved = true;
    element.graphic->_host = &_canvas;
  }
  // What is still in the map was not met by the walk, so it has left this canvas.
  for (auto& [id, element] : known)
    if (Graphic* left = element->reference.Get(); left && left->_host == &_canvas)
      left->_host = nullptr;
  _before.clear();
}

// Goes depth first, a parent before its children, which gives the drawing order. The group and
// mask are indices, -1 for none, passed by value: what a node adds reaches its subtree but not its
// siblings. Parents therefore stand before their children in _groups and _masks.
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
  // Done after all components were seen, so a group or mask on the same object counts for the
  // graphic even if it comes later in the list.
  if (element.graphic) {
    element.reference = element.graphic;
    element.group = group;
    element.mask = mask;
    _elements.push_back(std::move(element));
  }
  for (int i = 0; i < transform.ChildCount(); ++i) {
    Transform& child = transform.Child(i);
    if (!child.Owner().ActiveSelf()) continue;
    // A disabled canvas hides its whole subtree, and one that draws itself is left out here. Any
    // other is walked as a part of this canvas.
    if (Ref<Canvas> canvas = child.Owner().Get<Canvas>())
      if (!canvas->IsEnabled() || CanvasPass::DrawsItself(*canvas)) continue;
    Collect(child, group, mask);
  }
}

// A mask that is turned against the canvas clips by the box around its corners, not by its own
// edges.
Rect CanvasContent::BoundsOf(const RectMask& mask) const {
  Area area;
  if (RectTransform* rect = mask.GetRect())
    for (const Vec3& corner : rect->WorldCorners()) area.Add(Vec2(_toCanvas * Vec4(corner, 1)));
  return Rect::FromMinMax(area.min, area.max);
}

void CanvasContent::UpdateMasks() {
  for (Mask& mask : _masks) {
    if (!mask.mask) continue;
    mask.clip = BoundsOf(*mask.mask);
    // The parent comes earlier in the list, so its clip is already final. A mask from 0 to 100 in
    // a parent from 50 to 200 keeps 50 to 100.
    if (mask.parent >= 0)
      mask.clip = Common(mask.clip, _masks[static_cast<size_t>(mask.parent)].clip);
  }
}

void CanvasContent::UpdateGroups() {
  if (!_groupsChanged) return;
  _groupsChanged = false;
  Transform* parent = _canvas.GetTransform().Parent();
  // Starts at the parent, since a group on the canvas's own object is already in _groups and would
  // count twice.
  _alphaAbove = parent ? CanvasGroup::AlphaOf(*parent) : 1;
  for (Group& group : _groups) {
    if (!group.group) continue;
    bool isAlone = group.group->IgnoresParents();
    float above =
        group.parent >= 0 ? _groups[static_cast<size_t>(group.parent)].alpha : _alphaAbove;
    // An alpha of 0.5 below a group of 0.5 gives 0.25, but stays 0.5 if the group ignores its
    // parents.
    group.alpha = group.group->Alpha() * (isAlone ? 1 : above);
  }
}

void CanvasContent::UpdateElements() {
  if (_structureChanged || HasOtherChildren()) {
    // FindHits can get here between two updates. The mark makes the next Update write the new
    // elements into the picture.
    _changed = true;
    Collect();
  }
}

void CanvasContent::Update() {
  UpdateElements();
  // Vertices are in the canvas's space, so a board that only moves needs a new matrix and nothing
  // else.
  if (_isInWorld) _picture.SetMatrix(_canvas.GetTransform().WorldMatrix());
  if (!_changed) return;
  _changed = false;
  _toCanvas = _isInWorld ? _canvas.GetTransform().InverseWorldMatrix() : Mat4(1.0f);
  UpdateMasks();
  UpdateGroups();
  for (Element& element : _elements) Refresh(element);
  // Has to follow Refresh, which settles the vertex counts, and precede Write, which needs the
  // places.
  PlaceVertices();
  for (Element& element : _elements)
    if (!element.isDrawn) Write(element);
  MakeBatches();
  _picture.Changed();
}

// Finds out what has changed about an element.
void CanvasContent::Refresh(Element& element) {
  Graphic& graphic = *element.graphic;
  float alpha =
      element.group >= 0 ? _groups[static_cast<size_t>(element.group)].alpha : _alphaAbove;
  // The alpha is worked into the vertex colours, so another alpha needs the vertices written
  // again.
  if (alpha != element.alpha) element.isDrawn = false;
  element.alpha = alpha;
  if (std::exchange(graphic._moved, false)) {
    Mat4 matrix = _isInWorld ? _toCanvas * graphic.GetTransform().WorldMatrix()
                             : graphic.GetTransform().WorldMatrix();
    // A graphic that was marked as moved but ended up where it was keeps its vertices.
    if (matrix != element.matrix) element.isDrawn = false;
    element.matrix = matrix;
  }
  if (std::exchange(graphic._changed, false)) {
    element.isDrawn = false;
    element.mesh.Clear();
    graphic.Fill(element.mesh);
  }
}

// Gives each element a place in the picture for as many vertices as it has now. Those that are
// drawn move there.
void CanvasContent::PlaceVertices() {
  size_t total = 0;
  bool fits = true;
  for (const Element& element : _elements) {
    const size_t count = element.mesh.vertices.size();
    fits &= element.firstVertex == total && element.vertexCount == count;
    total += count;
  }
  // If the first of three elements grows from 4 to 8 vertices, the other two must move by 4
  // although they haven't changed.
  if (fits && total == _picture.vertices.size()) return;
  std::vector<CanvasVertex> vertices(total);
  size_t next = 0;
  for (Element& element : _elements) {
    // A drawn element has as many vertices as when it was written, because Refresh clears isDrawn
    // whenever it fills the mesh. The old count therefore fits the new span.
    if (element.isDrawn)
      std::copy_n(_picture.vertices.begin() + static_cast<std::ptrdiff_t>(element.firstVertex),
                  element.vertexCount, vertices.begin() + static_cast<std::ptrdiff_t>(next));
    element.firstVertex = next;
    element.vertexCount = element.mesh.vertices.size();
    next += element.vertexCount;
  }
  _picture.vertices = std::move(vertices);
}

void CanvasContent::Write(Element& element) {
  element.isDrawn = true;
  element.area = {};
  CanvasVertex* to = _picture.vertices.data() + element.firstVertex;
  for (const CanvasVertex& vertex : element.mesh.vertices) {
    *to = vertex;
    to->position = Vec3(element.matrix * Vec4(vertex.position, 1));
    to->color = Faded(vertex.color, element.alpha);
    element.area.Add(Vec2(to->position));
    ++to;
  }
}

// A graphic joins an earlier batch of the same look as long as nothing drawn in between lies
// under it, so icons and labels of a whole list go out together.
class CanvasContent::Batching {
 public:
  void Add(const GraphicMesh::Part& part, size_t firstVertex, const Area& area, const Rect* clip) {
    if (part.vertexCount == 0) return;
    const size_t place = PlaceFor(part, area, clip);
    Open& open = _batches[place];
    open.area.Add(area.min);
    open.area.Add(area.max);
    // Each four vertices are a rectangle of two triangles: 8 vertices need 8 / 4 * 6 = 12 indices.
    open.batch.indexCount += part.vertexCount / 4 * 6;
    _pieces.push_back({place, firstVertex + static_cast<size_t>(part.firstVertex),
                       static_cast<size_t>(part.vertexCount)});
  }

  // The pieces of a batch may have come in between those of others, so indices are written only
  // once all sizes are known. Batches of 12 and 6 indices start at 0 and 12, and each piece goes
  // to the end of its own batch's run.
  void MoveTo(CanvasPicture& picture) {
    int indexCount = 0;
    for (Open& open : _batches) {
      open.batch.firstIndex = indexCount;
      indexCount += open.batch.indexCount;
    }
    picture.indices.resize(static_cast<size_t>(indexCount));
    // Taken after the resize, which can move the memory.
    for (Open& open : _batches) open.end = picture.indices.data() + open.batch.firstIndex;
    for (const auto& [place, firstVertex, count] : _pieces) {
      uint32_t*& end = _batches[place].end;
      end = WriteRectangles(end, static_cast<uint32_t>(firstVertex), count);
    }
    picture.batches.clear();
    for (Open& open : _batches) picture.batches.push_back(std::move(open.batch));
    _batches.clear();
    _pieces.clear();
  }

 private:
  struct Open {
    CanvasPicture::Batch batch;
    Area area;
    uint32_t* end = nullptr;  // of the indices written so far
  };
  struct Piece {
    size_t batch, firstVertex, vertexCount;
  };

  static bool LookAlike(const CanvasPicture::Batch& batch, const GraphicMesh::Part& part,
                        const Rect* clip) {
    return batch.texture == part.texture && batch.material == part.material &&
           batch.clipped == (clip != nullptr) && (!clip || batch.clip == *clip);
  }

  // Looks back over at most 16 batches. Passing one that overlaps would put the part beneath
  // something it has to cover, so the search ends there. Joining needs no such test, as pieces
  // keep their order within a batch. Two icons with a label each, lying side by side, make two
  // batches instead of four.
  size_t PlaceFor(const GraphicMesh::Part& part, const Area& area, const Rect* clip) {
    constexpr size_t kLookBack = 16;
    const size_t count = _batches.size();
    for (size_t i = count; i > 0 && i + kLookBack > count; --i) {
      const Open& open = _batches[i - 1];
      if (LookAlike(open.batch, part, clip)) return i - 1;
      if (open.area.Overlaps(area)) break;
    }
    Open& open = _batches.emplace_back();
    open.batch.texture = part.texture;
    open.batch.material = part.material;
    open.batch.clipped = clip != nullptr;
    if (clip) open.batch.clip = *clip;
    return count;
  }

  std::vector<Open> _batches;
  std::vector<Piece> _pieces;
};

void CanvasContent::MakeBatches() {
  static Batching batching;  // kept for its memory
  for (const Element& element : _elements) {
    // At 0.0019 even an opaque colour fades to nothing, as 255 * 0.0019 + 0.5 is below 1.
    if (element.vertexCount == 0 || element.alpha < 0.002f) continue;
    const Rect* clip =
        element.mask >= 0 ? &_masks[static_cast<size_t>(element.mask)].clip : nullptr;
    // Only the indices are left out. The vertices keep their place, so the element can return
    // without being written again.
    if (clip && !element.area.Overlaps({clip->Min(), clip->Max()})) continue;
    for (const GraphicMesh::Part& part : element.mesh.parts)
      batching.Add(part, element.firstVertex, element.area, clip);
  }
  batching.MoveTo(_picture);
}

// Goes from the innermost group outwards. The first that takes no hits decides, and one that
// ignores its parents ends the walk before the groups above the canvas are asked.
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
  // Update may have skipped this while nothing was marked as changed, so the matrix and the clips
  // are computed anew for the hit test.
  _toCanvas = _isInWorld ? _canvas.GetTransform().InverseWorldMatrix() : Mat4(1.0f);
  UpdateMasks();
  // The last element is drawn on top, so going backwards finds the topmost first.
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
    // Inverts the flat part of the matrix. With a scale of 2 and a position of (100, 50), the
    // point (110, 60) is (10, 10) away, the area is 4, and the result is (5, 5).
    Vec2 local((from.x * matrix[1][1] - from.y * matrix[1][0]) / area,
               (from.y * matrix[0][0] - from.x * matrix[0][1]) / area);
    if (graphic.IsHitAt(local) && !LetsHitsThrough(element)) hits.push_back(&graphic);
  }
}
