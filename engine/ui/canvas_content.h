#pragma once

#include <unordered_map>
#include <vector>

#include "engine/text/graphic_mesh.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_mask.h"

// What one canvas shows: its graphics in drawing order with their finished shapes, and the
// picture made of them. Each part is computed again only when it has changed.
class CanvasContent {
 public:
  CanvasContent(Canvas& canvas, bool isInWorld);

  bool IsInWorld() const { return _isInWorld; }

  void MarkStructure() { _structureChanged = _changed = true; }
  void MarkChanged() { _changed = true; }
  void MarkGroups() { _groupsChanged = _changed = true; }

  void Update();          // brings the picture up to date
  void UpdateElements();  // only which graphics there are and where
  void Forget();          // when the canvas is disabled

  CanvasPicture& Picture() { return _picture; }

  // The graphics under a point of the canvas's space that take hits, the topmost first.
  void FindHits(const Vec2& point, std::vector<Graphic*>& hits);

 private:
  class Batching;
  struct Area {
    Vec2 min{1e9f, 1e9f}, max{-1e9f, -1e9f};
    void Add(const Vec2& point) {
      min = glm::min(min, point);
      max = glm::max(max, point);
    }
    bool Overlaps(const Area& other) const {
      return min.x < other.max.x && other.min.x < max.x && min.y < other.max.y &&
             other.min.y < max.y;
    }
  };
  struct Group {
    Ref<CanvasGroup> group;
    int parent = -1;
    float alpha = 1;
  };
  struct Mask {
    Ref<RectMask> mask;
    int parent = -1;
    Rect clip;
  };
  struct Element {
    Graphic* graphic = nullptr;  // valid until the structure changes
    Ref<Graphic> reference;
    int group = -1, mask = -1;
    GraphicMesh mesh;
    Mat4 matrix{1.0f};
    float alpha = 1;
    bool isDrawn = false;  // its vertices are in the picture
    size_t firstVertex = 0, vertexCount = 0;
    Area area;  // in the canvas's space
  };
  struct Node {
    Ref<Transform> transform;
    uint32_t childrenVersion;
  };

  void Collect();
  void Collect(Transform& transform, int group, int mask);
  bool HasOtherChildren() const;
  Rect BoundsOf(const RectMask& mask) const;
  void UpdateMasks();
  void UpdateGroups();
  void Refresh(Element& element);
  void PlaceVertices();
  void Write(Element& element);
  void MakeBatches();
  bool LetsHitsThrough(const Element& element) const;

  Canvas& _canvas;
  bool _isInWorld;
  CanvasPicture _picture;
  Mat4 _toCanvas{1.0f};
  std::vector<Element> _elements, _before;
  std::vector<Group> _groups;
  std::vector<Mask> _masks;
  std::vector<Node> _nodes;
  float _alphaAbove = 1;
  bool _structureChanged = true, _changed = true, _groupsChanged = true;
};

// The work that canvases share in a frame.
class CanvasPass {
 public:
  static void Join(Canvas& canvas);
  static void Leave(Canvas& canvas);
  static void OrderChanged();
  static const std::vector<Canvas*>& InTreeOrder();
  static std::vector<Canvas*> FromTop();  // those that draw themselves, as hits meet them
  static CanvasContent* ContentOf(Canvas& canvas) { return canvas._content.get(); }
  static bool DrawsItself(const Canvas& canvas);  // else it is a part of the one above
  static void FitToScreen(Canvas& canvas);
  static void FitAllToScreen();
  static void Draw();
};
