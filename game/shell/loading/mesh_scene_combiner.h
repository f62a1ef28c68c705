#pragma once

#include <functional>
#include <optional>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "engine/core/task.h"
#include "game/presentation/render/mesh_combine_helper.h"

namespace Game {

// Keeps an object and all below it out of the merge: what scripts hide, recolour or move, and
// floors that should show shadows, since merged scenery receives none.
class Tag_SkipMeshSceneCombiner : public Component {};

// Merges the static scenery of its scene by material, behind the loading screen if that is shown,
// else a little in each frame. It recognises moving things by their components: their kinds, their
// names and the types of their fields.
class MeshSceneCombiner : public Component {
 public:
  using Progress = std::function<void(float)>;  // 0 to 1

  // A budget in milliseconds for each frame, `_budgetMs` unless given; 0 means all at once.
  Task<> CombineAsync(Progress report = {}, std::optional<float> budgetMs = {});
  void Combine() { CombineAsync({}, 0.0f); }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  // Starts after Material_Instancing_Unifier, which makes similar materials the same.
  int ExecutionOrder() const override { return UpdateOrder::AfterUsual; }

  // Renderers that were chosen when the scene was built; with these the scene isn't searched.
  struct BakedRendererGroup {
    Shared<Material> material;
    std::vector<Ref<MeshRenderer>> renderers;
    void Describe(Fields& fields);
  };

 private:
  // Static, so that it belongs to its caller: the loading screen's task then ends properly even if
  // the scene goes away.
  static Task<> Run(Ref<MeshSceneCombiner> self, Progress report, float budgetMs);
  MeshGroups CollectScene();
  MeshGroups BakedGroups() const;
  void Merge(MeshGroup& group);
  bool StaysOut(const SceneObject& object);
  bool KeepsOut(Component& component);
  bool IsMovingKind(Component& script) const;

  std::vector<Ref<Transform>> _excludeRoots;
  std::vector<std::string> _dynamicKeywords{"AnimationSequence", "Move",   "Rotate",
                                            "Tsunami",           "Ladder", "Treadmill"};
  TaskPoint _yieldTiming = TaskPoint::FrameEnd;
  float _budgetMs = 6;
  float _budgetMsViaLoader = 200;
  std::vector<BakedRendererGroup> _bakedGroups;

  std::unordered_map<std::type_index, bool> _dynamicTypeCache;  // of every kind met
  bool _registeredToLoader = false;
};

}  // namespace Game
