/*
 * Builds a band of triangles along the points and adds it to a draw list as one patch. A first
 * pass measures the length and the middle; the second gives each point a row of three vertices
 * across the band and joins neighbouring rows with four triangles. Fewer than two points, or no
 * length at all, draw nothing.
 */
#include "engine/render/ribbon.h"

void Ribbon::Draw(const Renderer& renderer, DrawList& list) const {
  // A loop repeats its first point at the end: four points give five rows, 15 vertices and 48
  // indices. Two points stay an open line.
  size_t count = points.size() + (loop && points.size() > 2 ? 1 : 0);
  if (count < 2) return;
  auto at = [&](size_t i) { return points[i % points.size()]; };
  float length = 0;
  Vec3 middle(0, 0, 0);
  for (size_t i = 0; i < count; ++i) {
    if (i > 0) length += glm::length(at(i) - at(i - 1));
    middle += at(i) / static_cast<float>(count);
  }
  if (length <= 0) return;

  Vec3 viewer = list.GetView().position;
  bool flatView = list.GetView().fieldOfView <= 0;
  Vec3 lastSide = list.GetView().up;
  DrawList::Patch patch = list.AddPatch(renderer, renderer.SharedMaterial(), nullptr, middle,
                                        count * 3, (count - 1) * 12);
  float gone = 0;
  for (size_t i = 0; i < count; ++i) {
    if (i > 0) gone += glm::length(at(i) - at(i - 1));
    Vec3 before = i > 0 ? at(i - 1) : loop ? at(points.size() - 1) : at(0);
    size_t next = i + 1;
    while (next + 1 < count && at(next) == at(i)) ++next;  // two in one place have no direction
    Vec3 after = next < count ? at(next) : loop ? at(1) : at(count - 1);
    Vec3 facing = flat ? kUp : flatView ? -list.GetView().forward : viewer - at(i);
    Vec3 side = Normalized(glm::cross(after - before, facing));
    // Without a direction, or when the band runs straight at the viewer, the previous side is
    // kept; the first point falls back on the view's up.
    if (side == Vec3(0, 0, 0)) side = lastSide;
    lastSide = side;
    float share = i < shares.size() ? shares[i] : gone / length;
    float widthShare = widthCurve && !widthCurve->keys.empty() ? widthCurve->Evaluate(share) : 1;
    // With a length of 10 and a point of 2, the width at 9 metres is at most half, and 0 at the
    // end.
    if (point > 0) widthShare = std::min(widthShare, (length - gone) / point);
    float half = width * 0.5f * widthShare;
    // With near at 1 and 3, a place 2 metres from the viewer gets half its width.
    if (near.y > near.x && !flatView)
      half *= Clamp01((glm::distance(viewer, at(i)) - near.x) / (near.y - near.x));
    uint32_t color = PackColor(Lerp(startColor, endColor, share));
    float along = textureRepeat > 0 ? gone * textureRepeat : share;
    // Without a middle, stripes along it would zigzag wherever its width changes.
    patch.vertices[i * 3] = {at(i) - side * half, {along, 0}, color, {0, 0}};
    patch.vertices[i * 3 + 1] = {at(i), {along, 0.5f}, color, {0, 0}};
    patch.vertices[i * 3 + 2] = {at(i) + side * half, {along, 1}, color, {0, 0}};
    if (i + 1 == count) break;
    const uint32_t a = patch.firstVertex + static_cast<uint32_t>(i) * 3;
    const uint32_t corners[] = {a,     a + 1, a + 4, a,     a + 4, a + 3,
                                a + 1, a + 2, a + 5, a + 1, a + 5, a + 4};
    std::ranges::copy(corners, patch.indices.begin() + static_cast<std::ptrdiff_t>(i * 12));
  }
}
