/*
 * Shows and hides sprites and texts by their distance from the main camera.
 * FetchRenderersFromPrefabs fills three lists from the target objects, and Describe exposes the
 * same lists as fields, so a scene can also bring them along. OnStart joins them into _covered and
 * gives a CullingGroup one place per entry; its change events then reach OnStateChanged. An event
 * carries only an index into _covered, so that vector must keep its order and length after
 * OnStart, and lists changed later have no effect on it.
 */
#include "game/presentation/render/distance_cull_manager.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"

namespace Game {

REGISTER_TYPE(DistanceCullManager, "Game.DistanceCullManager", Component)
    .Callable("FetchRenderersFromPrefabs", &DistanceCullManager::FetchRenderersFromPrefabs)
    .Callable("ClearAllLists", &DistanceCullManager::ClearAllLists);

static constexpr float kNearest = 3;  // metres; a nearer label would fill the screen

void DistanceCullManager::Describe(Fields& fields) {
  fields("targetPrefabs", _targetPrefabs);
  fields("spriteRenderers", _spriteRenderers);
  fields("worldTexts", _worldTexts);
  // Scene data knows this list as legacyTexts, not by the member's name, so the string has to
  // stay.
  fields("legacyTexts", _canvasTexts);
}

void DistanceCullManager::FetchRenderersFromPrefabs() {
  // Emptying first means that a second call replaces the lists and does not append the same
  // entries again.
  ClearLists();
  if (_targetPrefabs.empty())
    return Log::Warning(
        "[CullManager] Hãy kéo template hoặc đối tượng trong scene vào danh sách trước! "
        "(Put templates or objects of the scene into the list first.)",
        this);
  for (const Ref<SceneObject>& root : _targetPrefabs) {
    if (!root) continue;
    for (const auto& sprite : root->GetAllInChildren<SpriteRenderer>(true))
      _spriteRenderers.push_back(sprite);
    // Countdowns show and hide their own numbers.
    for (const auto& text : root->GetAllInChildren<WorldText>(true))
      if (!text->GetInParents<IShowsOwnText>(true)) _worldTexts.push_back(text);
    for (const auto& text : root->GetAllInChildren<Label>(true)) _canvasTexts.push_back(text);
  }
  Log::Info(
      "<color=green>[CullManager] Đã nạp thành công!</color> (Loaded.)\n"
      "<b>Sprite: " +
          std::to_string(_spriteRenderers.size()) + "</b>\n" +
          "<b>WorldText: " + std::to_string(_worldTexts.size()) + "</b>\n" +
          "<b>Label: " + std::to_string(_canvasTexts.size()) + "</b>",
      this);
}

void DistanceCullManager::ClearAllLists() {
  ClearLists();
  Log::Info("[CullManager] Đã xóa toàn bộ danh sách Renderer! (All lists are empty.)", this);
}

void DistanceCullManager::ClearLists() {
  _spriteRenderers.clear();
  _worldTexts.clear();
  _canvasTexts.clear();
}

void DistanceCullManager::OnStart() {
  _covered.assign(_spriteRenderers.begin(), _spriteRenderers.end());
  _covered.insert(_covered.end(), _worldTexts.begin(), _worldTexts.end());
  _covered.insert(_covered.end(), _canvasTexts.begin(), _canvasTexts.end());
  if (_covered.empty())
    return Log::Warning(
        "[CullManager] Không có Renderer nào được gán để Culling. (There is nothing to cull.)",
        this);

  std::vector<Vec3> places;
  // An empty reference still gets a place, since leaving it out would shift the index of each
  // later entry.
  for (const Ref<Component>& one : _covered)
    places.push_back(one ? one->GetTransform().Position() : Vec3(0));
  _cullingGroup = std::make_unique<CullingGroup>();
  _cullingGroup->SetPlaces(std::move(places));
  // Two limits make three bands: 0 is nearer than 3, 1 lies between 3 and 85, and 2 is farther.
  // Something 80 away is in band 1, something 90 away in band 2.
  _cullingGroup->SetDistances({kNearest, CULLING_DISTANCE});
  if (Ref<Camera> camera = Camera::Main()) _cullingGroup->SetReference(&camera->GetTransform());
  // The group starts with everything in the nearest band, so its first update hides what is far.
  _cullingGroup->changed.Add(this, &DistanceCullManager::OnStateChanged);
}

void DistanceCullManager::OnStateChanged(const CullingGroup::Change& change) {
  // The slot of a destroyed component stays in the list, but its reference is then empty and the
  // event is dropped.
  if (const Ref<Component>& one = _covered[static_cast<size_t>(change.index)])
    one->SetEnabled(change.band == 1);
}

void DistanceCullManager::OnDestroy() { _cullingGroup.reset(); }

}  // namespace Game
