/*
 * Finds the two poses between which a won item travels: small inside its box, and large before the
 * camera. FitGachaReward scales the item by how much of the view it covers, shrinks it into the
 * box's meshes, then brings it forward, and reads its local position and scale after each stage.
 * The helpers try things out on the item itself, so each measurement depends on the pose that the
 * step before has left.
 */
#include "game/economy/gacha/gacha_reward_pose.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/render/renderer.h"

namespace Game {

namespace {

constexpr float kWantedSize = 0.6f * 1.12f;  // of the view
constexpr float kLargestSize = 0.552f;

// Each bit of i picks the side on one axis: 5 is binary 101, so +x, -y, +z.
std::array<Vec3, 8> Corners(const Bounds& bounds) {
  std::array<Vec3, 8> corners;
  for (size_t i = 0; i < 8; ++i)
    corners[i] =
        bounds.center + bounds.extents * Vec3{i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1};
  return corners;
}

// The longer side of the part of the view that it covers; 0 when it cannot be seen.
float SizeInView(const Transform& item, const Camera& camera) {
  std::optional<Bounds> seen;
  for (const Vec3& corner : Corners(ExtensionsGameObject::GetRendererBounds(item.Owner()))) {
    Vec3 point = camera.WorldToViewport(corner);
    // Points behind the camera would project mirrored and spoil the size.
    if (point.z <= 0) continue;
    if (!seen) seen = Bounds{point, Vec3(0)};
    seen->Encapsulate(point);
  }
  return seen ? std::max(seen->Size().x, seen->Size().y) : 0;
}

void ScaleToView(Transform& item, const Camera& camera, float size) {
  float now = SizeInView(item, camera);
  // Half the wanted size doubles the scale. An item that can't be seen keeps its scale, as there
  // is nothing to divide by.
  if (now > 1e-4f) item.SetLocalScale(item.LocalScale() * (size / now));
}

// Perspective makes the first try a bit too large or too small.
void ShrinkIntoView(Transform& item, const Camera& camera) {
  for (int i = 0; i < 3 && SizeInView(item, camera) > kLargestSize; ++i)
    ScaleToView(item, camera, kLargestSize);
}

Bounds InSpaceOf(const Transform& space, const Bounds& world) {
  Bounds local{space.PointToLocal(world.center), Vec3(0)};
  // All corners are needed, because the space may be turned against the world axes.
  for (const Vec3& corner : Corners(world)) local.Encapsulate(space.PointToLocal(corner));
  return local;
}

// The bounds of the box without its reward root.
std::optional<Bounds> BoxBounds(const SceneObject& box, const Transform& rewardRoot) {
  std::optional<Bounds> all;
  for (const Ref<Renderer>& renderer : box.GetAllInChildren<Renderer>(true)) {
    bool isMesh = renderer.As<MeshRenderer>() || renderer.As<BodyRenderer>();
    if (!isMesh || renderer->GetTransform().IsBelow(rewardRoot)) continue;
    if (!all) all = renderer->WorldBounds();
    all->Encapsulate(renderer->WorldBounds());
  }
  if (all) all = InSpaceOf(rewardRoot, *all);
  return all;
}

// Shrinks the item into the box and moves it to its middle.
void HideIn(const Bounds& box, Transform& item) {
  const Transform& root = *item.Parent();
  auto bounds = [&] {
    return InSpaceOf(root, ExtensionsGameObject::GetRendererBounds(item.Owner()));
  };
  // A 1.8 wide item in a 1 wide box gets 0.9 / 1.8 = 0.5; the tightest axis decides, and nothing
  // grows.
  Vec3 room = box.Size() * 0.9f / glm::max(bounds().Size(), Vec3(1e-4f));
  float fit = std::min({room.x, room.y, room.z, 1.0f});
  item.SetLocalScale(item.LocalScale() * std::max(fit, 0.01f));
  // Measured again, since scaling moves the middle of an item whose pivot is elsewhere.
  item.SetLocalPosition(item.LocalPosition() + box.center - bounds().center);
}

void BringBefore(const Camera& camera, Transform& item, float depthBoost) {
  for (int i = 0; i < 3; ++i) {
    Vec3 center = ExtensionsGameObject::GetRendererBounds(item.Owner()).center;
    float depth = camera.WorldToViewport(center).z;
    if (depth <= 0) return;
    // Each pass starts from the depth reached before: 5 with a boost of 0.5 becomes 4.5, 4, then
    // 3.5.
    Vec3 wanted = camera.ViewportToWorld({0.5f, 0.52f, std::max(depth - depthBoost, 0.1f)});
    item.SetPosition(item.Position() + wanted - center);
  }
}

}  // namespace

Gacha_Reward_Pose FitGachaReward(Transform& item, const SceneObject& box, const Camera& camera,
                                 float depthBoost) {
  Gacha_Reward_Pose pose;
  std::optional<Bounds> inside = BoxBounds(box, *item.Parent());
  if (inside) item.SetLocalPosition(inside->center);
  for (int i = 0; i < 2; ++i) ScaleToView(item, camera, kWantedSize);
  ShrinkIntoView(item, camera);
  Vec3 fitted = item.LocalScale();

  item.SetLocalScale(fitted * 0.25f);
  if (inside) HideIn(*inside, item);
  pose.hiddenPosition = item.LocalPosition();
  pose.hiddenScale = item.LocalScale();

  item.SetLocalScale(fitted);
  BringBefore(camera, item, depthBoost);
  // Nearer to the camera the same scale covers more of the view.
  ShrinkIntoView(item, camera);
  pose.shownPosition = item.LocalPosition();
  pose.shownScale = item.LocalScale();

  // The item is left in the hidden pose, ready to come out.
  item.SetLocalPosition(pose.hiddenPosition);
  item.SetLocalScale(pose.hiddenScale);
  return pose;
}

}  // namespace Game
