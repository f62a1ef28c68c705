/*
 * Merges the meshes of a scene's renderers group by group, so that fewer have to be drawn. If a
 * loading screen is busy, OnCreate hands it the work as a load task; otherwise OnStart begins it.
 * Both ways lead to Run, which takes the baked groups if there are any and else collects from the
 * scene's roots, then passes each group to Merge and waits for a frame whenever its time budget is
 * used up.
 */
#include "game/shell/loading/mesh_scene_combiner.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "engine/scene/scenes.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/loading/loading_screen.h"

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
  // Keeps OnStart, which comes later, from merging a second time. The task holds a Ref instead of
  // this, as the component may be gone when its turn comes.
  _registeredToLoader = true;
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

// Static with a Ref of its own, because the coroutine can outlive the component: after each wait
// it asks whether self still exists before it touches a member.
Task<> MeshSceneCombiner::Run(Ref<MeshSceneCombiner> self, Progress report, float budgetMs) {
  if (!self) co_return;
  Stopwatch slice;
  MeshGroups groups = self->_bakedGroups.empty() ? self->CollectScene() : self->BakedGroups();
  for (size_t i = 0; i < groups.size(); ++i) {
    self->Merge(groups[i]);
    if (report) report(static_cast<float>(i + 1) / static_cast<float>(groups.size()));
    // A budget of 0 or less never waits, so everything is merged in one go. Time is checked only
    // after a whole group, so a slice can run over: with 4 ms and groups of 3 and 2 ms, the wait
    // comes after 5 ms. Collecting counts towards the first slice.
    if (budgetMs <= 0 || slice.Milliseconds() < static_cast<double>(budgetMs)) continue;
    co_await WaitNextFrame().At(self->_yieldTiming);
    if (!self) co_return;
    slice.Restart();
  }
  // Without any groups the loop reports nothing, so this completes the task's share of the bar.
  if (report) report(1);
}

MeshGroups MeshSceneCombiner::CollectScene() {
  MeshGroups groups;
  int decoration = GameConstants::LayerDecoration();
  auto staysOut = [&](const SceneObject& object) {
    return object.Layer() == decoration || StaysOut(object);
  };
  for (const Ref<SceneObject>& root : Owner().GetScene()->Roots())
    MeshCombineHelper::CollectBelow(root->GetTransform(), staysOut, groups);
  return groups;
}

// The listed renderers are taken as they are, without the checks for layer and StaysOut that
// CollectScene makes. Left out are only those that are gone, disabled or without a readable mesh,
// and entries without a material.
MeshGroups MeshSceneCombiner::BakedGroups() const {
  MeshGroups all;
  for (const BakedRendererGroup& baked : _bakedGroups) {
    if (!baked.material) continue;
    MeshGroups groups;  // one, unless their colours differ
    for (const Ref<MeshRenderer>& renderer : baked.renderers) {
      if (!renderer || !renderer->IsEnabled() || !renderer->GetMesh()) continue;
      if (renderer->GetMesh()->IsReadable())
        MeshCombineHelper::AddTo(groups, baked.material, renderer);
      else
        Log::Warning("its mesh cannot be read any more, so it is drawn separately", renderer.Get());
    }
    std::ranges::move(groups, std::back_inserter(all));
  }
  return all;
}

void MeshSceneCombiner::Merge(MeshGroup& group) {
  // Frames may have passed since the group was filled.
  std::erase_if(group.renderers, [&](const Ref<MeshRenderer>& one) {
    // The group has one block for all its renderers, so one whose block has changed since then no
    // longer fits.
    return !one || !one->IsEnabled() || !one->GetMesh() || !(one->Block() == group.block);
  });
  // A single renderer gains nothing from being replaced.
  if (group.renderers.size() < 2) return;
  try {
    MeshCombineHelper::ReplaceByCombined(group);
  } catch (const std::exception& error) {
    // One failure stops neither the other groups nor a loading screen that waits for them.
    Log::Error("meshes with " + group.material->Name() + " can't be merged: " + error.what(), this);
  }
}

bool MeshSceneCombiner::StaysOut(const SceneObject& object) {
  return std::ranges::find(_excludeRoots, &object.GetTransform()) != _excludeRoots.end() ||
         std::ranges::any_of(object.Components(),
                             [this](const auto& one) { return KeepsOut(*one); });
}

bool MeshSceneCombiner::KeepsOut(Component& component) {
  // The first component of a type decides for all later ones of that type, so the checks below
  // must depend on the type alone and not on a component's state. The false only holds the place
  // until the answer is known.
  auto [known, isNew] = _dynamicTypeCache.try_emplace(typeid(component), false);
  if (isNew)
    known->second = dynamic_cast<Tag_SkipMeshSceneCombiner*>(&component) ||
                    MeshCombineHelper::IsUnsupportedKind(component) || IsMovingKind(component);
  return known->second;
}

static bool Contains(const std::string& text, std::string_view part) {
  return Utf8::ToLower(text).find(Utf8::ToLower(part)) != std::string::npos;
}

// Passes the script's own Describe a visitor that notes the type names of its fields and leaves
// their values alone. The script's short type name joins the list, and a keyword matches if it is
// part of any name, whatever the case: "tween" would find a field of a type called TweenPlayer.
bool MeshSceneCombiner::IsMovingKind(Component& script) const {
  struct TypeNames : Fields {
    std::vector<std::string> names;
    void Visit(std::string_view, const FieldType& type, void*) override {
      names.push_back(type.typeName);
    }
  } types;
  script.Describe(types);
  if (const TypeInfo* kind = TypeRegistry::Of(script)) {
    types.names.emplace_back(kind->ShortName());
    // The name just added is the last one, so "Fade" counts only in the script's own name and not
    // in its fields' types.
    if (Contains(types.names.back(), "Fade")) return true;
  }
  // An empty keyword would be found in every name and keep out all scripts that have one, hence
  // the check for it.
  for (const std::string& keyword : _dynamicKeywords)
    for (const std::string& name : types.names)
      if (!keyword.empty() && Contains(name, keyword)) return true;
  return false;
}

}  // namespace Game
