/*
 * Sorts places into distance bands and reports those whose band has changed since the last
 * Evaluate. _bands runs parallel to _places, so SetPlaces replaces both together.
 */
#include "engine/render/culling_group.h"

#include <algorithm>

#include "engine/render/render_world.h"

CullingGroup::CullingGroup() { RenderWorld::Join(RenderWorld::All().cullingGroups, this); }
CullingGroup::~CullingGroup() { RenderWorld::Leave(RenderWorld::All().cullingGroups, this); }

void CullingGroup::SetPlaces(std::vector<Vec3> places) {
  _places = std::move(places);
  _bands.assign(_places.size(), 0);
}

void CullingGroup::SetDistances(std::vector<float> ascending) { _distances = std::move(ascending); }
void CullingGroup::SetReference(Ref<Transform> reference) { _reference = std::move(reference); }

void CullingGroup::Evaluate() {
  if (!_reference) return;
  Vec3 reference = _reference->Position();
  for (size_t i = 0; i < _places.size(); ++i) {  // handlers may set other places
    float distance = glm::length(_places[i] - reference);
    // Counts the distances that are not above this one: with 10 and 50, 7 gives band 0, 10 gives 1
    // and 60 gives 2.
    auto band =
        static_cast<int>(std::ranges::upper_bound(_distances, distance) - _distances.begin());
    if (band == _bands[i]) continue;
    // Stored before the event, since a handler may replace _bands.
    _bands[i] = band;
    changed.Raise({static_cast<int>(i), band});
  }
}
