/*
 * Draws collider shapes near the main camera as flat lines into an ImGui list. The collision world
 * hands over the shapes in a box round the camera, and one LinePen breaks each into edges or rings
 * and projects their ends. The pen lasts for one call, so its limit on lines holds for all shapes
 * together.
 */
#include "engine/ui/collider_lines.h"

#include <imgui.h>

#include "engine/physics/collision_world.h"
#include "engine/render/camera.h"
#include "engine/render/window.h"

namespace {

constexpr float kLineReach = 30;    // metres round the camera
constexpr int kMostLines = 12'000;  // the panel's indices have 16 bits
constexpr int kRingParts = 16;

class LinePen {
 public:
  LinePen(ImDrawList& list, const Camera& camera) : _list(list), _camera(camera) {}

  void Draw(const ColliderShape& shape) {
    // Being a trigger comes first, so a carried trigger has the trigger colour.
    _color = shape.isTrigger                                ? IM_COL32(255, 210, 60, 160)
             : shape.place == ColliderShape::Place::Carried ? IM_COL32(90, 200, 255, 220)
                                                            : IM_COL32(120, 255, 140, 160);
    if (shape.kind == ColliderShape::Kind::Round)
      DrawCapsule(shape.a, shape.b, shape.radius);
    else if (shape.kind == ColliderShape::Kind::Box)
      DrawBox(shape.box);
    else if (shape.mesh)
      for (const Triangle& face : shape.mesh->triangles) {
        auto place = [&](const Vec3& point) { return shape.box.center + shape.box.axes * point; };
        const Vec3 a = place(face.a), b = place(face.b), c = place(face.c);
        Line(a, b), Line(b, c), Line(c, a);
      }
  }

 private:
  void Line(const Vec3& from, const Vec3& to) {
    const Vec3 a = _camera.WorldToScreen(from), b = _camera.WorldToScreen(to);
    // A line with either end at a depth of 0 or less is left out whole, not cut.
    if (a.z <= 0 || b.z <= 0 || _drawn == kMostLines) return;
    ++_drawn;
    // ImGui counts rows from the top: a y of 100 in a window 720 high becomes 620.
    const auto top = static_cast<float>(Window::Height());
    _list.AddLine({a.x, top - a.y}, {b.x, top - b.y}, _color);
  }

  void DrawBox(const BoxCore& box) {
    auto corner = [&](int i) {
      const Vec3 signs(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
      return box.center + box.axes * (signs * box.half);
    };
    // The three bits of a corner's number pick its side on each axis. Going only from a clear bit
    // to a set one draws each of the 12 edges once: corner 0 leads to 1, 2 and 4.
    for (int i = 0; i < 8; ++i)
      for (int bit : {1, 2, 4})
        if (!(i & bit)) Line(corner(i), corner(i | bit));
  }

  void DrawCapsule(const Vec3& low, const Vec3& high, float radius) {
    // A sphere has both ends in one place, which gives no direction to normalise.
    const Vec3 up = low == high ? kUp : Normalized(high - low);
    // The cross product of parallel vectors is zero, so an axis close to x is crossed with another
    // one.
    const Vec3 side = Normalized(glm::cross(up, std::abs(up.x) < 0.9f ? kRight : kForward));
    const Vec3 ahead = glm::cross(side, up);
    auto ring = [&](const Vec3& center, const Vec3& x, const Vec3& y) {
      for (int i = 0; i < kRingParts; ++i) {
        auto at = [&](int part) {
          const float angle = 2 * kPi * static_cast<float>(part) / kRingParts;
          return center + (x * std::cos(angle) + y * std::sin(angle)) * radius;
        };
        Line(at(i), at(i + 1));
      }
    };
    // With three rings at each end and four sides, a capsule takes 2 * 3 * 16 + 4 = 100 lines.
    for (const Vec3& end : {low, high}) {
      ring(end, side, ahead);
      ring(end, side, up);
      ring(end, ahead, up);
    }
    for (const Vec3& way : {side, -side, ahead, -ahead})
      Line(low + way * radius, high + way * radius);
  }

  ImDrawList& _list;
  const Camera& _camera;
  ImU32 _color = 0;
  int _drawn = 0;
};

}  // namespace

void DrawColliderLines(ImDrawList& list) {
  Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  LinePen pen(list, *camera);
  const Vec3 eye = camera->GetTransform().Position();
  CollisionWorld& world = CollisionWorld::Get();
  world.Flush();
  world.VisitAll(eye - kLineReach, eye + kLineReach,
                 [&](ColliderShape& shape) { pen.Draw(shape); });
}
