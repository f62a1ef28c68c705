#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/enum_names.h"
#include "engine/core/event.h"
#include "engine/text/graphic.h"

class Camera;

enum class CanvasMode { Overlay, World };
ENUM_NAMES(CanvasMode, Overlay, World)
enum class CanvasFit { Whole, Width };
ENUM_NAMES(CanvasFit, Whole, Width)

// Shows the graphics below it, later siblings on top: over the whole picture, where a world
// position is a pixel from the bottom left, or as a board in the 3D world.
class Canvas : public Component, public GraphicHost {
 public:
  Canvas();
  ~Canvas() override;

  CanvasMode Mode() const { return _mode; }
  void SetMode(CanvasMode mode);

  // Canvases with a higher order are drawn on top and hit first. A canvas below another one belongs
  // to it unless it overrides the order.
  int SortingOrder() const { return _sortingOrder; }
  void SetSortingOrder(int order);
  bool OverridesSorting() const { return _overridesSorting; }
  void SetOverridesSorting(bool overrides);

  // An overlay made for this size is scaled until it fits whole into the screen, or just by its
  // width. Zero: one unit is one pixel.
  const Vec2& ReferenceSize() const { return _referenceSize; }
  void SetReferenceSize(const Vec2& size, CanvasFit fit = CanvasFit::Whole);
  float ScaleFactor() const;  // pixels a unit
  Rect PixelRect() const;

  bool TakesPointer() const { return _takesPointer; }

  Ref<Canvas> Root() const;       // the topmost one above it, or itself
  Camera* PointerCamera() const;  // none for an overlay

  static std::vector<Ref<Canvas>> All();  // enabled ones, in tree order
  static Event<>& BeforeDraw();           // the last moment to place things for this frame
  static void LayOutAll();                // computes every layout that has changed, now

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  void GraphicsJoinedOrLeft() override;
  void GraphicChanged() override;
  void PreferredSizeChanged(Graphic& graphic) override;
  void GroupsChanged();  // a CanvasGroup or RectMask on it has
  static void GroupJoinedOrLeft(const Component& group);

 private:
  friend class CanvasPass;

  CanvasMode _mode = CanvasMode::Overlay;
  int _sortingOrder = 0;
  bool _overridesSorting = false;
  Vec2 _referenceSize{0, 0};
  CanvasFit _fit = CanvasFit::Whole;
  bool _takesPointer = true;

  std::unique_ptr<class CanvasContent> _content;
};

// The point of a rectangle's plane under a point of the screen, around the rectangle's pivot.
// Without a camera the rectangle is on an overlay. None when the camera looks past the plane.
std::optional<Vec2> ScreenToLocalPoint(const RectTransform& rect, const Vec2& screenPoint,
                                       const Camera* camera = nullptr);
// The same with the camera that shows the canvas of the rectangle.
std::optional<Vec2> PointerToLocalPoint(const RectTransform& rect, const Vec2& screenPoint);
// The box around a rectangle and all rectangles below it, seen from another one.
Bounds RelativeBounds(const RectTransform& seenFrom, const RectTransform& rect);
