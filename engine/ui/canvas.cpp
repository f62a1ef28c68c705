/*
 * Keeps the list of enabled canvases and, once a frame, brings their contents up to date and hands
 * them over in drawing order. Canvases join and leave the list as they are enabled and disabled;
 * changes only set marks, and the sorting and rebuilding wait until the list is next needed or
 * drawn. A canvas inside another one is drawn as part of it unless it overrides sorting, so
 * structural changes are passed up through the canvases above. The end of the file converts
 * between screen points and rectangles.
 */
#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <tuple>

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas_content.h"
#include "engine/ui/layout_pass.h"

REGISTER_TYPE(Canvas, "Canvas");

namespace {

struct Canvases {
  std::vector<Canvas*> enabled;  // in tree order, as long as isOrdered
  std::vector<Canvas*> drawn;    // those of them that are no part of another one
  bool isOrdered = true;
  IVec2 screen{0, 0};
  Event<> beforeDraw;
};
RunStatic<Canvases> s_canvases;

// Where an object stands in the tree: its scene and the sibling places on the way down to it.
std::vector<int> PlaceOf(Transform& transform) {
  std::vector<int> place;
  for (Transform* at = &transform; at; at = at->Parent()) place.push_back(at->SiblingIndex());
  Ref<Scene> scene = transform.Root().Owner().GetScene();
  std::vector<Ref<Scene>> scenes = Scenes::Loaded();
  // A scene that isn't among the loaded ones gets the index past the last and so sorts behind
  // them.
  place.push_back(static_cast<int>(std::ranges::find(scenes, scene) - scenes.begin()));
  // Root first makes comparing two lists the same as comparing tree order. The third child of a
  // scene's second root gives {scene, 1, 2}, and its parent {scene, 1} is a prefix and sorts
  // before it.
  std::ranges::reverse(place);
  return place;
}

bool StartCanvases() {
  FrameLoop::Add(FrameSlot::BeforeCanvases, &CanvasPass::FitAllToScreen, -100);
  FrameLoop::Add(FrameSlot::BeforeCanvases, [] { s_canvases->beforeDraw.Raise(); });
  FrameLoop::Add(FrameSlot::Layout, &CanvasPass::Draw);
  return true;
}
EngineModule s_canvasModule(StartOrder::Canvases, "canvases", &StartCanvases, nullptr);

}  // namespace

// ---- CanvasPass

void CanvasPass::Join(Canvas& canvas) {
  s_canvases->enabled.push_back(&canvas);
  s_canvases->isOrdered = false;
}
// Taken out of both lists at once, since they hold plain pointers that must not outlast the
// canvas.
void CanvasPass::Leave(Canvas& canvas) {
  std::erase(s_canvases->enabled, &canvas);
  std::erase(s_canvases->drawn, &canvas);
  s_canvases->isOrdered = false;
}
void CanvasPass::OrderChanged() { s_canvases->isOrdered = false; }

const std::vector<Canvas*>& CanvasPass::InTreeOrder() {
  if (s_canvases->isOrdered) return s_canvases->enabled;
  // Set before the work, so that a change reported while it runs clears it again and leads to a
  // new sort at the next call.
  s_canvases->isOrdered = true;
  std::vector<std::pair<std::vector<int>, Canvas*>> placed;
  for (Canvas* canvas : s_canvases->enabled)
    placed.emplace_back(PlaceOf(canvas->GetTransform()), canvas);
  std::ranges::stable_sort(placed, {}, &std::pair<std::vector<int>, Canvas*>::first);
  for (size_t i = 0; i < placed.size(); ++i) s_canvases->enabled[i] = placed[i].second;
  s_canvases->drawn.clear();
  for (Canvas* canvas : s_canvases->enabled) {
    // A canvas that has become part of another one drops what it had built for itself.
    if (DrawsItself(*canvas))
      s_canvases->drawn.push_back(canvas);
    else if (CanvasContent* content = ContentOf(*canvas))
      content->Forget();
  }
  return s_canvases->enabled;
}

std::vector<Canvas*> CanvasPass::FromTop() {
  InTreeOrder();
  struct Placed {
    std::tuple<bool, float, int> height;
    Canvas* canvas;
  };
  std::vector<Placed> drawn;
  Ref<Camera> camera = Camera::Main();
  for (Canvas* canvas : s_canvases->drawn) {
    // Those in the world cover each other by their distance.
    bool isInWorld = ContentOf(*canvas) && ContentOf(*canvas)->IsInWorld();
    // The negated depth, so that nearer is greater: at depths 2 and 5, -2 beats -5.
    float nearness =
        isInWorld && camera ? -camera->WorldToViewport(canvas->GetTransform().Position()).z : 0;
    drawn.push_back({{!isInWorld, nearness, canvas->SortingOrder()}, canvas});
  }
  // Sorted from the bottom up: world canvases below all others, then by nearness, then by sorting
  // order. Overlay canvases all have nearness 0, so only the last counts among them. Reading it
  // backwards also puts the later one in the tree first among equals.
  std::ranges::stable_sort(drawn, {}, &Placed::height);
  std::vector<Canvas*> fromTop;
  for (auto placed = drawn.rbegin(); placed != drawn.rend(); ++placed)
    fromTop.push_back(placed->canvas);
  return fromTop;
}

bool CanvasPass::DrawsItself(const Canvas& canvas) {
  if (canvas.OverridesSorting()) return true;
  Transform* parent = canvas.GetTransform().Parent();
  return !parent || !parent->Owner().GetInParents<Canvas>(true);
}

void CanvasPass::FitToScreen(Canvas& canvas) {
  RectTransform* rect = canvas.GetRect();
  if (!rect || canvas.Mode() != CanvasMode::Overlay || canvas.Root() != &canvas) return;
  Vec2 screen(Window::Size());
  float scale = canvas.ScaleFactor();
  // Size times scale must give the window. With 1920 by 1080 pixels and a scale of 2 the rectangle
  // is 960 by 540 units. Placing its pivot at that share of the screen puts its corner at 0, so
  // world units are pixels.
  rect->SetAnchors(Vec2(0.5f), Vec2(0.5f));
  rect->SetSizeDelta(screen / scale);
  rect->SetLocalScale(Vec3(scale));
  rect->SetPositionAndRotation(Vec3(screen * rect->Pivot(), 0), Quat(1, 0, 0, 0));
}

void CanvasPass::FitAllToScreen() {
  if (s_canvases->screen == Window::Size()) return;
  s_canvases->screen = Window::Size();
  // Goes through a copy, as the list may change while rectangles are being set.
  for (Canvas* canvas : std::vector<Canvas*>(s_canvases->enabled)) FitToScreen(*canvas);
}

void CanvasPass::Draw() {
  // Comes first because layout can still change the contents that are updated below.
  LayoutPass::Run();
  int64_t place = 0;
  InTreeOrder();
  for (Canvas* canvas : s_canvases->drawn) {
    CanvasContent* content = ContentOf(*canvas);
    if (!content) continue;
    content->Update();
    content->Picture().SetShown(true);
    // The sorting order fills the upper bits and the place in the tree breaks ties: order 1 at
    // place 3 gives 1048576 + 3. It is widened before the shift so that large orders don't
    // overflow.
    content->Picture().SetOrder((static_cast<int64_t>(canvas->SortingOrder()) << 20) + ++place);
    if (content->IsInWorld()) content->Picture().SetLayer(canvas->Owner().Layer());
  }
}

// ---- Canvas

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::Describe(Fields& fields) {
  fields("mode", _mode);
  fields("sortingOrder", _sortingOrder);
  fields("overridesSorting", _overridesSorting);
  fields("referenceSize", _referenceSize);
  fields("fit", _fit);
  fields("takesPointer", _takesPointer);
}

void Canvas::OnCreate() {
  if (!GetRect()) Log::Error("a canvas needs an object with a rectangle", this);
  CanvasPass::FitToScreen(*this);
}

void Canvas::OnEnable() {
  // Must exist before the call at the end, which marks it for building. Whether it is in the world
  // is settled here, at construction.
  _content = std::make_unique<CanvasContent>(*this, Root()->Mode() == CanvasMode::World);
  CanvasPass::Join(*this);
  CanvasPass::FitToScreen(*this);
  GraphicsJoinedOrLeft();
}

void Canvas::OnDisable() {
  CanvasPass::Leave(*this);
  // Tells the canvases above as well, which may have been drawing this one's graphics.
  GraphicsJoinedOrLeft();
  if (_content) _content->Forget();
  _content.reset();
}

void Canvas::SetMode(CanvasMode mode) {
  if (_mode == mode) return;
  _mode = mode;
  if (!_content) return;
  // The content learned its mode when it was made, so it has to be made anew.
  OnDisable();
  OnEnable();
}

// Needs no mark, as each draw reads the order again.
void Canvas::SetSortingOrder(int order) { _sortingOrder = order; }

void Canvas::SetOverridesSorting(bool overrides) {
  if (_overridesSorting == overrides) return;
  _overridesSorting = overrides;
  if (_content) GraphicsJoinedOrLeft();
}

void Canvas::SetReferenceSize(const Vec2& size, CanvasFit fit) {
  _referenceSize = size;
  _fit = fit;
  if (_content) CanvasPass::FitToScreen(*this);
}

float Canvas::ScaleFactor() const {
  Ref<Canvas> root = Root();
  // Goes one step deep at most, since a root is its own root.
  if (root != this) return root->ScaleFactor();
  if (_mode == CanvasMode::World) return 1;
  Vec2 ratios = Vec2(Window::Size()) / _referenceSize;
  // For a window of 1920 by 1080 and a reference of 1280 by 960 the ratios are 1.5 and 1.125.
  // Width takes 1.5; otherwise the smaller one is used, with which the whole reference size fits.
  float scale = _fit == CanvasFit::Width ? ratios.x : std::min(ratios.x, ratios.y);
  // A reference size of 0 or a window without area would give infinity, NaN or 0, by which
  // FitToScreen would then divide.
  return std::isfinite(scale) && scale > 0 ? scale : 1;
}

Rect Canvas::PixelRect() const {
  Ref<Canvas> root = Root();
  Vec2 size = root->Mode() == CanvasMode::Overlay ? Vec2(Window::Size())
              : root->GetRect()                   ? root->GetRect()->Size()
                                                  : Vec2(0);
  return {0, 0, size.x, size.y};
}

Ref<Canvas> Canvas::Root() const {
  Ref<Canvas> root = const_cast<Canvas*>(this);
  // Doesn't stop at the first canvas found: the last one on the way up is the topmost.
  for (Transform* at = GetTransform().Parent(); at; at = at->Parent())
    if (Ref<Canvas> canvas = at->Owner().Get<Canvas>()) root = canvas;
  return root;
}

Camera* Canvas::PointerCamera() const {
  return Root()->Mode() == CanvasMode::World ? Camera::Main().Get() : nullptr;
}

std::vector<Ref<Canvas>> Canvas::All() {
  const std::vector<Canvas*>& canvases = CanvasPass::InTreeOrder();
  return {canvases.begin(), canvases.end()};
}

Event<>& Canvas::BeforeDraw() { return s_canvases->beforeDraw; }
void Canvas::LayOutAll() { LayoutPass::Run(); }

void Canvas::GraphicsJoinedOrLeft() {
  CanvasPass::OrderChanged();
  // Marks this canvas and each one above it, because an outer canvas may draw what is inside this
  // one.
  for (Canvas* at = this; at;) {
    if (at->_content) at->_content->MarkStructure();
    Transform* parent = at->GetTransform().Parent();
    at = parent ? parent->Owner().GetInParents<Canvas>(true).Get() : nullptr;
  }
}

void Canvas::GroupJoinedOrLeft(const Component& group) {
  if (Ref<Canvas> canvas = group.GetInParents<Canvas>(true)) canvas->GraphicsJoinedOrLeft();
}

void Canvas::GraphicChanged() {
  if (_content) _content->MarkChanged();
}

void Canvas::PreferredSizeChanged(Graphic& graphic) { LayoutPass::MarkAround(graphic); }

void Canvas::GroupsChanged() {
  for (Canvas* canvas : s_canvases->enabled)
    if (canvas->_content && canvas->GetTransform().Root().IsBelow(GetTransform().Root()))
      canvas->_content->MarkGroups();
}

// ---- Points and rectangles

std::optional<Vec2> ScreenToLocalPoint(const RectTransform& rect, const Vec2& screenPoint,
                                       const Camera* camera) {
  Mat4 toLocal = rect.InverseWorldMatrix();
  // Without a camera the screen point is itself a world point at depth 0, as overlay canvases are
  // laid out in pixels.
  if (!camera) return Vec2(toLocal * Vec4(screenPoint, 0, 1));
  Ray ray = camera->ScreenToRay(screenPoint);
  Vec3 origin(toLocal * Vec4(ray.origin, 1)), direction(toLocal * Vec4(ray.direction, 0));
  if (std::abs(direction.z) < 1e-7f) return std::nullopt;
  // In local space the rectangle lies in the plane z = 0. From z = -10 with a direction of 2 the
  // ray meets it at distance 5. A ray along the plane has no such point, and a negative distance
  // lies behind its origin.
  float distance = -origin.z / direction.z;
  if (distance < 0) return std::nullopt;
  return Vec2(origin + direction * distance);
}

std::optional<Vec2> PointerToLocalPoint(const RectTransform& rect, const Vec2& screenPoint) {
  Ref<Canvas> canvas = rect.GetInParents<Canvas>();
  return ScreenToLocalPoint(rect, screenPoint, canvas ? canvas->PointerCamera() : nullptr);
}

Bounds RelativeBounds(const RectTransform& seenFrom, const RectTransform& rect) {
  Mat4 toLocal = seenFrom.InverseWorldMatrix();
  std::optional<Bounds> bounds;
  // Takes itself as an argument because a lambda can't otherwise name itself to recurse.
  auto add = [&](auto& self, const Transform& transform) -> void {
    if (auto* here = dynamic_cast<const RectTransform*>(&transform)) {
      for (const Vec3& corner : here->WorldCorners()) {
        Vec3 point(toLocal * Vec4(corner, 1));
        // Starts from the first corner rather than from an empty box at 0, which would wrongly
        // pull the origin into the result.
        if (bounds)
          bounds->Encapsulate(point);
        else
          bounds = Bounds{point, Vec3(0)};
      }
    }
    for (int i = 0; i < transform.ChildCount(); ++i)
      if (transform.Child(i).Owner().ActiveSelf()) self(self, transform.Child(i));
  };
  add(add, rect);
  return bounds.value_or(Bounds());
}
