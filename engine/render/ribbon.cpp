#include "engine/render/ribbon.h"

void Ribbon::Draw(const Renderer& renderer, DrawList& list) const {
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
                                        count * 2, (count - 1) * 6);
  float gone = 0;
  for (size_t i = 0; i < count; ++i) {
    if (i > 0) gone += glm::length(at(i) - at(i - 1));
    Vec3 before = i > 0 ? at(i - 1) : loop ? at(points.size() - 1) : at(0);
    size_t next = i + 1;
    while (next + 1 < count && at(next) == at(i)) ++next;  // two in one place have no direction
    Vec3 after = next < count ? at(next) : loop ? at(1) : at(count - 1);
    Vec3 facing = flat ? kUp : flatView ? -list.GetView().forward : viewer - at(i);
    Vec3 side = Normalized(glm::cross(after - before, facing));
    if (side == Vec3(0, 0, 0)) side = lastSide;
    lastSide = side;
    float share = i < shares.size() ? shares[i] : gone / length;
    float half =
        width * 0.5f * (widthCurve && !widthCurve->keys.empty() ? widthCurve->Evaluate(share) : 1);
    if (near.y > near.x && !flatView)
      half *= Clamp01((glm::distance(viewer, at(i)) - near.x) / (near.y - near.x));
    uint32_t color = PackColor(Lerp(startColor, endColor, share));
    float along = textureRepeat > 0 ? gone * textureRepeat : share;
    patch.vertices[i * 2] = {at(i) - side * half, {along, 0}, color, {0, 0}};
    patch.vertices[i * 2 + 1] = {at(i) + side * half, {along, 1}, color, {0, 0}};
    if (i + 1 == count) break;
    uint32_t first = patch.firstVertex + static_cast<uint32_t>(i) * 2;
    const uint32_t corners[] = {first, first + 1, first + 3, first, first + 3, first + 2};
    std::ranges::copy(corners, patch.indices.begin() + static_cast<std::ptrdiff_t>(i * 6));
  }
}
