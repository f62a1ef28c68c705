/*
 * Reads and writes parts of a transform and runs operations over its children. The setters for
 * single components go through a few private helpers that read the whole vector, replace or add to
 * the wanted parts and write it back in the same space, world or local. Scale is handled in local
 * space only, so a parent's scale still applies on top. The child operations either take the
 * direct children or, in RecursiveAction, walk down the whole tree.
 */
#include "base/ui/extensions/extensions_transform.h"

#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/utf8.h"

namespace ExtensionsTransform {
namespace {

// Writes the components that are given and leaves the others.
void Replace(Vec3& vector, std::optional<float> x, std::optional<float> y, std::optional<float> z) {
  // Asks whether a value was given, not whether it differs from 0, so SetX(t, 0) does move the
  // object to 0.
  if (x) vector.x = *x;
  if (y) vector.y = *y;
  if (z) vector.z = *z;
}

using Part = std::optional<float>;
// Marks a component to leave alone. No number could do this, since each one is a value a caller
// may want to set.
constexpr std::nullopt_t kKeep = std::nullopt;

void SetPosition(Transform& transform, Part x, Part y, Part z) {
  Vec3 position = transform.Position();
  Replace(position, x, y, z);
  transform.SetPosition(position);
}

void SetLocalPosition(Transform& transform, Part x, Part y, Part z) {
  Vec3 position = transform.LocalPosition();
  Replace(position, x, y, z);
  transform.SetLocalPosition(position);
}

void SetLocalScale(Transform& transform, Part x, Part y, Part z) {
  Vec3 scale = transform.LocalScale();
  Replace(scale, x, y, z);
  transform.SetLocalScale(scale);
}

// The rotation is taken apart into three angles and built again from them. One rotation can be
// written with different sets of angles, so the two that stay are those EulerAngles reports at
// this moment, not necessarily those set earlier.
void SetAngles(Transform& transform, Part x, Part y, Part z) {
  Vec3 angles = transform.EulerAngles();
  Replace(angles, x, y, z);
  transform.SetEulerAngles(angles);
}

void SetLocalAngles(Transform& transform, Part x, Part y, Part z) {
  Vec3 angles = transform.LocalEulerAngles();
  Replace(angles, x, y, z);
  transform.SetLocalEulerAngles(angles);
}

// The way is measured along the world's axes, whatever the rotation or scale of the object and its
// parents.
void Move(Transform& transform, const Vec3& way) {
  transform.SetPosition(transform.Position() + way);
}
// The way counts in the parent's space: below a parent with scale 2, a local step of 1 is 2 m in
// the world. The object's own rotation does not turn it.
void MoveLocal(Transform& transform, const Vec3& way) {
  transform.SetLocalPosition(transform.LocalPosition() + way);
}
// Multiplies component by component, so 1 is the factor that changes nothing, where Move uses 0.
void Scale(Transform& transform, const Vec3& factors) {
  transform.SetLocalScale(transform.LocalScale() * factors);
}

}  // namespace

void SetX(Transform& t, float x) { SetPosition(t, x, kKeep, kKeep); }
void SetY(Transform& t, float y) { SetPosition(t, kKeep, y, kKeep); }
void SetZ(Transform& t, float z) { SetPosition(t, kKeep, kKeep, z); }
void SetXY(Transform& t, float x, float y) { SetPosition(t, x, y, kKeep); }
void SetXZ(Transform& t, float x, float z) { SetPosition(t, x, kKeep, z); }
void SetYZ(Transform& t, float y, float z) { SetPosition(t, kKeep, y, z); }
// All three components are given, so there is nothing to read first.
void SetXYZ(Transform& t, float x, float y, float z) { t.SetPosition({x, y, z}); }

void SetLocalX(Transform& t, float x) { SetLocalPosition(t, x, kKeep, kKeep); }
void SetLocalY(Transform& t, float y) { SetLocalPosition(t, kKeep, y, kKeep); }
void SetLocalZ(Transform& t, float z) { SetLocalPosition(t, kKeep, kKeep, z); }
void SetLocalXY(Transform& t, float x, float y) { SetLocalPosition(t, x, y, kKeep); }
void SetLocalXZ(Transform& t, float x, float z) { SetLocalPosition(t, x, kKeep, z); }
void SetLocalYZ(Transform& t, float y, float z) { SetLocalPosition(t, kKeep, y, z); }
void SetLocalXYZ(Transform& t, float x, float y, float z) { t.SetLocalPosition({x, y, z}); }

void TranslateX(Transform& t, float x) { Move(t, {x, 0, 0}); }
void TranslateY(Transform& t, float y) { Move(t, {0, y, 0}); }
void TranslateZ(Transform& t, float z) { Move(t, {0, 0, z}); }
void TranslateXY(Transform& t, float x, float y) { Move(t, {x, y, 0}); }
void TranslateXZ(Transform& t, float x, float z) { Move(t, {x, 0, z}); }
void TranslateYZ(Transform& t, float y, float z) { Move(t, {0, y, z}); }
void TranslateXYZ(Transform& t, float x, float y, float z) { Move(t, {x, y, z}); }

void TranslateLocalX(Transform& t, float x) { MoveLocal(t, {x, 0, 0}); }
void TranslateLocalY(Transform& t, float y) { MoveLocal(t, {0, y, 0}); }
void TranslateLocalZ(Transform& t, float z) { MoveLocal(t, {0, 0, z}); }
void TranslateLocalXY(Transform& t, float x, float y) { MoveLocal(t, {x, y, 0}); }
void TranslateLocalXZ(Transform& t, float x, float z) { MoveLocal(t, {x, 0, z}); }
void TranslateLocalYZ(Transform& t, float y, float z) { MoveLocal(t, {0, y, z}); }
void TranslateLocalXYZ(Transform& t, float x, float y, float z) { MoveLocal(t, {x, y, z}); }

Vec3 XY(const Transform& t) { return ExtensionsVector3::XY(t.Position()); }
Vec3 XZ(const Transform& t) { return ExtensionsVector3::XZ(t.Position()); }
Vec3 YZ(const Transform& t) { return ExtensionsVector3::YZ(t.Position()); }

void SetScaleX(Transform& t, float x) { SetLocalScale(t, x, kKeep, kKeep); }
void SetScaleY(Transform& t, float y) { SetLocalScale(t, kKeep, y, kKeep); }
void SetScaleZ(Transform& t, float z) { SetLocalScale(t, kKeep, kKeep, z); }
void SetScaleXY(Transform& t, float x, float y) { SetLocalScale(t, x, y, kKeep); }
void SetScaleXY(Transform& t, float xy) { SetLocalScale(t, xy, xy, kKeep); }
void SetScaleXZ(Transform& t, float x, float z) { SetLocalScale(t, x, kKeep, z); }
void SetScaleYZ(Transform& t, float y, float z) { SetLocalScale(t, kKeep, y, z); }
void SetScale(Transform& t, float x, float y, float z) { t.SetLocalScale({x, y, z}); }
void SetScale(Transform& t, float scale) { t.SetLocalScale(Vec3(scale)); }

void ScaleByX(Transform& t, float x) { Scale(t, {x, 1, 1}); }
void ScaleByY(Transform& t, float y) { Scale(t, {1, y, 1}); }
void ScaleByZ(Transform& t, float z) { Scale(t, {1, 1, z}); }
void ScaleByXY(Transform& t, float x, float y) { Scale(t, {x, y, 1}); }
void ScaleByXZ(Transform& t, float x, float z) { Scale(t, {x, 1, z}); }
void ScaleByYZ(Transform& t, float y, float z) { Scale(t, {1, y, z}); }
void ScaleByXY(Transform& t, float r) { Scale(t, {r, r, 1}); }
void ScaleByXZ(Transform& t, float r) { Scale(t, {r, 1, r}); }
void ScaleByYZ(Transform& t, float r) { Scale(t, {1, r, r}); }
// Calling this twice with 2 leaves a scale of 2, while ScaleByX twice with 2 turns an x of 1 into
// 4.
void ScaleByXYZ(Transform& t, float x, float y, float z) { t.SetLocalScale({x, y, z}); }
void ScaleByXYZ(Transform& t, float r) { t.SetLocalScale(Vec3(r)); }

// These three add to the present rotation: two calls with 30 turn the object by 60 degrees. The
// SetRotation functions below give the same result however often they are called with one angle.
void RotateAroundX(Transform& t, float angle) { t.Rotate({angle, 0, 0}); }
void RotateAroundY(Transform& t, float angle) { t.Rotate({0, angle, 0}); }
void RotateAroundZ(Transform& t, float angle) { t.Rotate({0, 0, angle}); }
void SetRotationX(Transform& t, float angle) { SetAngles(t, angle, kKeep, kKeep); }
void SetRotationY(Transform& t, float angle) { SetAngles(t, kKeep, angle, kKeep); }
void SetRotationZ(Transform& t, float angle) { SetAngles(t, kKeep, kKeep, angle); }
void SetLocalRotationX(Transform& t, float angle) { SetLocalAngles(t, angle, kKeep, kKeep); }
void SetLocalRotationY(Transform& t, float angle) { SetLocalAngles(t, kKeep, angle, kKeep); }
void SetLocalRotationZ(Transform& t, float angle) { SetLocalAngles(t, kKeep, kKeep, angle); }
float EulersAngleX(const Transform& t) { return NormalizeAngle(t.EulerAngles().x); }
float EulersAngleY(const Transform& t) { return NormalizeAngle(t.EulerAngles().y); }
float EulersAngleZ(const Transform& t) { return NormalizeAngle(t.EulerAngles().z); }
// Adds one full turn at most: -90 becomes 270, while 0, 360 and 400 stay as they are. A value
// below -360 would still be negative afterwards, so callers pass angles within one turn.
float NormalizeAngle(float value) { return value < 0 ? value + 360 : value; }

std::vector<Ref<Transform>> GetChildren(const Transform& transform) { return transform.Children(); }

// The key is the name in lower case, so "beta", "Alpha", "alpha" become "Alpha", "alpha", "beta";
// the two equal keys keep their order. Only the direct children are moved.
void SortAlphabetically(Transform& transform) {
  // Does not depend on the player's language: the order must be the same on every machine.
  Sort(transform, [](Transform& child) { return Utf8::ToLower(child.Owner().Name()); });
}

// Walks over a copy of the list, so changes to the children cannot disturb the loop, and skips
// references that are empty by the time their turn comes. The children go only at the end of the
// frame, so code that runs before then must not count on their being gone.
void DestroyChildren(Transform& transform) {
  std::vector<Ref<Transform>> children = transform.Children();
  for (auto child = children.rbegin(); child != children.rend(); ++child)
    if (*child) Destroy(Ref<SceneObject>(&(*child)->Owner()));
}

// Here the copy is essential: each child is destroyed during the loop, while the transform's own
// list is changing.
void DestroyChildrenImmediate(Transform& transform) {
  std::vector<Ref<Transform>> children = transform.Children();
  for (auto child = children.rbegin(); child != children.rend(); ++child)
    if (*child) DestroyNow(Ref<SceneObject>(&(*child)->Owner()));
}

// Switches the direct children one by one; the object of the transform itself keeps its state.
void SetActiveChildren(Transform& transform, bool isActive) {
  for (const Ref<Transform>& child : transform.Children())
    if (child) child->Owner().SetActive(isActive);
}

void RecursiveAction(Transform& transform, const std::function<void(Transform&)>& action) {
  // The action may add children, which are visited too, or destroy the object.
  Ref<Transform> alive = &transform;
  // The object comes before its children, so children that the action adds here are part of the
  // walk.
  action(transform);
  // The reference is tested first, because the transform may not be touched once the action has
  // destroyed it. The count is read anew in each round to take in children added meanwhile.
  for (int i = 0; alive && i < transform.ChildCount(); ++i)
    RecursiveAction(transform.Child(i), action);
}

// Position and rotation match in the world, but the scale is copied as a local one. A target with
// scale 1 below a parent of scale 2 looks twice as large as a clone without a parent.
void Clone(Transform& transform, const Transform& target) {
  transform.SetPositionAndRotation(target.Position(), target.Rotation());
  transform.SetLocalScale(target.LocalScale());
}

// Rotation and scale stay; the parents of the two may differ, as the position is the one in the
// world.
void ClonePosition(Transform& transform, const Transform& target) {
  transform.SetPosition(target.Position());
}

}  // namespace ExtensionsTransform
