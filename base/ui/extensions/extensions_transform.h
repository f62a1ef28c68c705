#pragma once

#include <algorithm>
#include <functional>
#include <numeric>
#include <vector>

#include "engine/scene/scene_object.h"

// Changes single components of a position, rotation or scale, and works on children.
namespace ExtensionsTransform {

// The named components of the world position; the others stay.
void SetX(Transform& transform, float x);
void SetY(Transform& transform, float y);
void SetZ(Transform& transform, float z);
void SetXY(Transform& transform, float x, float y);
void SetXZ(Transform& transform, float x, float z);
void SetYZ(Transform& transform, float y, float z);
void SetXYZ(Transform& transform, float x, float y, float z);

void SetLocalX(Transform& transform, float x);
void SetLocalY(Transform& transform, float y);
void SetLocalZ(Transform& transform, float z);
void SetLocalXY(Transform& transform, float x, float y);
void SetLocalXZ(Transform& transform, float x, float z);
void SetLocalYZ(Transform& transform, float y, float z);
void SetLocalXYZ(Transform& transform, float x, float y, float z);

// Along the world's axes.
void TranslateX(Transform& transform, float x);
void TranslateY(Transform& transform, float y);
void TranslateZ(Transform& transform, float z);
void TranslateXY(Transform& transform, float x, float y);
void TranslateXZ(Transform& transform, float x, float z);
void TranslateYZ(Transform& transform, float y, float z);
void TranslateXYZ(Transform& transform, float x, float y, float z);

void TranslateLocalX(Transform& transform, float x);
void TranslateLocalY(Transform& transform, float y);
void TranslateLocalZ(Transform& transform, float z);
void TranslateLocalXY(Transform& transform, float x, float y);
void TranslateLocalXZ(Transform& transform, float x, float z);
void TranslateLocalYZ(Transform& transform, float y, float z);
void TranslateLocalXYZ(Transform& transform, float x, float y, float z);

// The world position with the missing component 0.
Vec3 XY(const Transform& transform);
Vec3 XZ(const Transform& transform);
Vec3 YZ(const Transform& transform);

void SetScaleX(Transform& transform, float x);
void SetScaleY(Transform& transform, float y);
void SetScaleZ(Transform& transform, float z);
void SetScaleXY(Transform& transform, float x, float y);
void SetScaleXY(Transform& transform, float xy);
void SetScaleXZ(Transform& transform, float x, float z);
void SetScaleYZ(Transform& transform, float y, float z);
void SetScale(Transform& transform, float x, float y, float z);
void SetScale(Transform& transform, float scale);

void ScaleByX(Transform& transform, float x);
void ScaleByY(Transform& transform, float y);
void ScaleByZ(Transform& transform, float z);
void ScaleByXY(Transform& transform, float x, float y);
void ScaleByXZ(Transform& transform, float x, float z);
void ScaleByYZ(Transform& transform, float y, float z);
void ScaleByXY(Transform& transform, float r);
void ScaleByXZ(Transform& transform, float r);
void ScaleByYZ(Transform& transform, float r);
// Unlike the others, these replace the scale instead of multiplying it.
void ScaleByXYZ(Transform& transform, float x, float y, float z);
void ScaleByXYZ(Transform& transform, float r);

// About the object's own axis, in degrees.
void RotateAroundX(Transform& transform, float angle);
void RotateAroundY(Transform& transform, float angle);
void RotateAroundZ(Transform& transform, float angle);
// One angle of the rotation; the other two stay.
void SetRotationX(Transform& transform, float angle);
void SetRotationY(Transform& transform, float angle);
void SetRotationZ(Transform& transform, float angle);
void SetLocalRotationX(Transform& transform, float angle);
void SetLocalRotationY(Transform& transform, float angle);
void SetLocalRotationZ(Transform& transform, float angle);
float EulersAngleX(const Transform& transform);  // never negative
float EulersAngleY(const Transform& transform);
float EulersAngleZ(const Transform& transform);
float NormalizeAngle(float value);  // adds 360 to a negative angle

std::vector<Ref<Transform>> GetChildren(const Transform& transform);
void SortAlphabetically(Transform& transform);        // by name, upper and lower case alike
void DestroyChildren(Transform& transform);           // last child first, at the end of the frame
void DestroyChildrenImmediate(Transform& transform);  // at once
void SetActiveChildren(Transform& transform, bool isActive);  // first to last

// Orders the direct children by a key; equal ones keep their order.
template <class KeyOf>
void Sort(Transform& transform, KeyOf keyOf) {
  using Key = std::remove_cvref_t<std::invoke_result_t<KeyOf&, Transform&>>;
  std::vector<std::pair<Key, Ref<Transform>>> children;
  for (const Ref<Transform>& child : transform.Children())
    children.emplace_back(keyOf(*child), child);
  std::stable_sort(children.begin(), children.end(),
                   [](const auto& a, const auto& b) { return a.first < b.first; });
  int place = 0;
  for (auto& [key, child] : children) child->SetSiblingIndex(place++);
}

// The transform, then each child with everything below it.
void RecursiveAction(Transform& transform, const std::function<void(Transform&)>& action);
// The same walk, but only over objects with this component.
template <class T>
void RecursiveAction(Transform& transform, const std::function<void(T&)>& action) {
  RecursiveAction(transform, [&](Transform& at) {
    if (Ref<T> component = at.Get<T>()) action(*component);
  });
}

// World position, rotation and local scale of the target.
void Clone(Transform& transform, const Transform& target);
void ClonePosition(Transform& transform, const Transform& target);

}  // namespace ExtensionsTransform
