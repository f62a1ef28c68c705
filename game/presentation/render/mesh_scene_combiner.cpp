/*
 * Merges the look-alike static renderers of a whole scene, spread over several frames. The work
 * starts either as a task of a busy loading screen, registered in OnCreate, or from OnStart, and
 * both ways lead to Run. Run takes the baked groups if there are some and otherwise searches the
 * scene with StaysOut as filter, then passes each group to Merge. Between groups it may wait for a
 * later frame, so the component and the renderers can be gone or changed when it goes on, and both
 * are checked again.
 */
#include "game/presentation/render/mesh_scene_combiner.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "engine/scene/scenes.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/loading/loading_screen.h"
#include "game/side/tower/morph_platform.h"

ENUM_NAMES(TaskPoint, Update, PhysicsStep, BeforeUpdate, LateUpdate, FrameEnd)

namespace Game {

REGISTER_TYPE(Tag_SkipMeshSceneCombiner, "Game.Tag_SkipMeshSceneCombiner", Component);
REGISTER_TYPE(MeshSceneCombiner, "Game.MeshSceneCombiner", Component)
    .Callable("Combine", &MeshSceneCombiner::Combine);

void MeshSceneCombiner::BakedRendererGroup::Describe(Fields& fields) {
  fields("material", material);
  fields("renderers", renderers);
}

void MeshSceneCombiner::Describe(Fields& fields) {
  fields("_excludeRoots", _excludeRoots);
  fields("_dynamicKeywords", _dynamicKeywords);
  fields("_yieldTiming", _yieldTiming);
  fields("_budgetMs", _budgetMs);
  fields("_budgetMsViaLoader", _budgetMsViaLoader);
  fields("_bakedGroups", _bakedGroups);
}

void MeshSceneCombiner::OnCreate() {
  if (!LoadingScreen::IsBusy()) return;
  _registeredToLoader = true;
  // The task holds a reference and not a bare pointer, so Run can tell when the component was
  // destroyed before its turn. The budget is copied now, so later changes to the field do not
  // reach it.
  LoadingScreen::RegisterLoadTask([self = Ref(this), budget = _budgetMsViaLoader](Progress report) {
    return Run(self, std::move(report), budget);
  });
}

void MeshSceneCombiner::OnStart() {
  if (!_registeredToLoader) CombineAsync();
}

Task<> MeshSceneCombiner::CombineAsync(Progress report, std::optional<float> budgetMs) {
  return Run(this, std::move(report), budgetMs.value_or(_budgetMs));
}

Task<> MeshSceneCombiner::Run(Ref<MeshSceneCombiner> self, Progress report, float budgetMs) {
  if (!self) co_return;
  // The clock starts before the collecting, so the search counts towards the first slice.
  Stopwatch slice;
  MeshGroups groups = self->_bakedGroups.empty() ? self->CollectScene() : self->BakedGroups();
  for (size_t i = 0; i < groups.size(); ++i) {
    self->Merge(groups[i]);
    if (report) report(static_cast<float>(i + 1) / static_cast<float>(groups.size()));
    // The time is checked only after a merge, so each slice handles at least one group and can
    // overrun. With a budget of 4 ms and merges of 3 ms, the wait comes after the second, at 6 ms.
    // A budget of zero or less does everything in one go.
    if (budgetMs <= 0 || slice.Milliseconds() < static_cast<double>(budgetMs)) continue;
    co_await WaitNextFrame().At(self->_yieldTiming);
    // The component may have been destroyed during the wait, and everything below uses it.
    if (!self) co_return;
    slice.Restart();
  }
  // Without groups the loop reports nothing, so this call is what tells the listener that the work
  // is done.
  if (report) report(1);
}

MeshGroups MeshSceneCombiner::CollectScene() {
  MeshGroups groups;
  auto staysOut = [this](const SceneObject& object) { return StaysOut(object); };
  for (const Ref<SceneObject>& root : Owner().GetScene()->Roots())
    MeshCombineHelper::CollectBelow(root->GetTransform(), staysOut, groups);
  return groups;
}

MeshGroups MeshSceneCombiner::BakedGroups() const {
  MeshGroups all;
  // Baked entries do not pass through StaysOut, so excluded roots and keywords have no effect on
  // them. Each entry is grouped by itself: two entries with the same material give separate
  // meshes.
  for (const BakedRendererGroup& baked : _bakedGroups) {
    if (!baked.material) continue;
    MeshGroups groups;  // one, unless their colours differ
    for (const Ref<MeshRenderer>& renderer : baked.renderers) {
      if (!renderer || !renderer->IsEnabled() || !renderer->GetMesh()) continue;
      if (renderer->GetMesh()->IsReadable())
        MeshCombineHelper::AddTo(groups, baked.material, renderer);
      else
        Log::Warning("its mesh cannot be read any more, so it is drawn by itself", renderer.Get());
    }
    std::ranges::move(groups, std::back_inserter(all));
  }
  return all;
}

void MeshSceneCombiner::Merge(MeshGroup& group) {
  // Frames may have passed since it was filled.
  std::erase_if(group.renderers, [&](const Ref<MeshRenderer>& one) {
    // The merged object gets the group's block, so a renderer recoloured in the meantime would
    // lose its new values and is left out.
    return !one || !one->IsEnabled() || !one->GetMesh() || !(one->Block() == group.block);
  });
  if (group.renderers.size() < 2) return;
  try {
    MeshCombineHelper::ReplaceByCombined(group);
  } catch (const std::exception& error) {
    // The others are merged all the same, and a loading screen that waits for them goes on.
    Log::Error("what shows " + group.material->Name() + " cannot be merged: " + error.what(), this);
  }
}

bool MeshSceneCombiner::StaysOut(const SceneObject& object) {
  if (std::ranges::find(_excludeRoots, &object.GetTransform()) != _excludeRoots.end() ||
      object.Layer() == GameConstants::LayerDecoration() ||
      MeshCombineHelper::IsUnsupported(object))
    return true;
  return std::ranges::any_of(object.Components(), [this](const std::unique_ptr<Component>& one) {
    return dynamic_cast<Tag_SkipMeshSceneCombiner*>(one.get()) ||
           dynamic_cast<MorphPlatform*>(one.get()) || IsMovingKind(*one);
  });
}

bool MeshSceneCombiner::IsMovingKind(Component& script) {
  // The answer is kept for each concrete class, so the first instance decides for all later ones,
  // and keywords changed afterwards do not affect classes already seen.
  auto [known, isNew] = _dynamicTypeCache.try_emplace(typeid(script), false);
  if (!isNew) return known->second;

  // Describe is used here to learn the types of the script's fields, not their values. A script is
  // thus also matched by what it holds, not just by its own name.
  struct TypeNames : Fields {
    std::vector<std::string> names;
    void Visit(std::string_view, const FieldType& type, void*) override {
      names.push_back(Utf8::ToLower(type.typeName));
    }
  } types;
  const TypeInfo* kind = TypeRegistry::Of(script);
  // An unregistered class gets an empty name, which no keyword can match, but its field types
  // still count.
  std::string name = kind ? Utf8::ToLower(kind->ShortName()) : "";
  script.Describe(types);
  types.names.push_back(name);
  // Only the class name is tested for "fade", while keywords are also looked for in field types.
  // The short name Platform_Fade_Countdown is lowered to platform_fade_countdown and matches.
  return known->second =
             name.find("fade") != std::string::npos ||
             std::ranges::any_of(_dynamicKeywords, [&](const std::string& keyword) {
               std::string wanted = Utf8::ToLower(keyword);
               // An empty keyword is skipped, because it would be found in every name and keep all
               // scripted objects out.
               return !wanted.empty() && std::ranges::any_of(types.names, [&](const auto& one) {
                 return one.find(wanted) != std::string::npos;
               });
             });
}

}  // namespace Game
