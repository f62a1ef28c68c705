#include "engine/render/culling_group.h"

#include <algorithm>

#include "engine/render/render_world.h"

CullingGroup::CullingGroup() { RenderWorld::Join(RenderWorld::All().cullingGroups, this); }
CullingGroup::~CullingGroup() { RenderWorld::Leave(RenderWorld::All().cullingGroups, this); }

void CullingGroup::SetSpheres(std::vector<Sphere> spheres) {
  _spheres = std::move(spheres);
  _bands.assign(_spheres.size(), 0);
}

void CullingGroup::SetDistances(std::vector<float> ascending) { _distances = std::move(ascending); }
void CullingGroup::SetReference(Ref<Transform> reference) { _reference = std::move(reference); }

void CullingGroup::Evaluate() {
  if (!_reference) return;
  Vec3 reference = _reference->Position();
  for (size_t i = 0; i < _spheres.size(); ++i) {  // handlers may set other spheres
    float distance = glm::length(_spheres[i].center - reference);
    auto band =
        static_cast<int>(std::ranges::upper_bound(_distances, distance) - _distances.begin());
    if (band == _bands[i]) continue;
    Change change{static_cast<int>(i), _bands[i], band};
    _bands[i] = band;
    changed.Raise(change);
  }
}
