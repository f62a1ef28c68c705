#pragma once

#include <memory>
#include <vector>

#include "engine/render/culling_group.h"
#include "engine/render/sprite.h"
#include "engine/text/text.h"

namespace Game {

// For components that show and hide their text themselves.
class IShowsOwnText {
 public:
  virtual ~IShowsOwnText() = default;
};

// Switches signs and labels of the world off while they are far from the main camera, or right
// before it. They must not move: their places are read once, at the start.
class DistanceCullManager : public Component {
 public:
  static constexpr float CULLING_DISTANCE = 85;

  // For scene authors: lists all sprites and texts below `targetPrefabs`.
  void FetchRenderersFromPrefabs();
  void ClearAllLists();
  void SetTargetPrefabs(std::vector<Ref<SceneObject>> roots) { _targetPrefabs = std::move(roots); }

  const std::vector<Ref<SpriteRenderer>>& SpriteRenderers() const { return _spriteRenderers; }
  const std::vector<Ref<WorldText>>& WorldTexts() const { return _worldTexts; }
  const std::vector<Ref<Label>>& CanvasTexts() const { return _canvasTexts; }

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void ClearLists();
  void OnStateChanged(const CullingGroup::Change& change);

  std::vector<Ref<SceneObject>> _targetPrefabs;
  std::vector<Ref<SpriteRenderer>> _spriteRenderers;
  std::vector<Ref<WorldText>> _worldTexts;
  std::vector<Ref<Label>> _canvasTexts;

  std::vector<Ref<Component>> _covered;  // all three lists in a row
  std::unique_ptr<CullingGroup> _cullingGroup;
};

}  // namespace Game
