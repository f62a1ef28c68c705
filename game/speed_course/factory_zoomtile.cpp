/*
 * Answers questions about the speed course from its settings and the saved progress: which worlds
 * and trails are open, what a level costs and how much a rebirth multiplies. Initialization turns
 * the serialized lists into lookup tables, which the static queries then read. A start hook
 * listens to the saved level and opens worlds as it rises. An open world is recorded in the save,
 * and nothing here closes it again.
 */
#include "game/speed_course/factory_zoomtile.h"

#include <cmath>

#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "game/presentation/fx/text_spread.h"
#include "game/shell/save/data_zoomtile.h"

namespace Game {

REGISTER_TYPE(Factory_Zoomtile, "Game.Factory_Zoomtile", Asset);

static const StartHook s_bootstrap(StartMoment::AfterFirstScene, &Factory_Zoomtile::Bootstrap);

void Factory_Zoomtile::LevelPointCurve::Describe(Fields& fields) {
  fields("StartLevel", startLevel);
  fields("Multiplier", multiplier);
}

void Factory_Zoomtile::Describe(Fields& fields) {
  fields("_levelBasePoint", _levelBasePoint);
  fields("_levelPointMultiplier", _levelPointMultiplier);
  fields("_levelPointCurves", _levelPointCurves);
  fields("_levelNeededToBeAllowedRebirth", _levelNeededToBeAllowedRebirth);
  fields("_speedEarnInMovingEverySeconds", _speedEarnInMovingEverySeconds);
  fields("_speedEarnInTreadmillEverySeconds", _speedEarnInTreadmillEverySeconds);
  fields("_speedText", _speedText);
  fields("_worlds", _worlds);
  fields("_teleportPopup", _teleportPopup);
  fields("_worldPopup", _worldPopup);
  fields("_fxLevelUp", _fxLevelUp);
  fields("_sfxLevelUp", _sfxLevelUp);
  fields("_rebirthMultiplierSteps", _rebirthMultiplierSteps);
  fields("_lockedColor", _lockedColor);
  fields("_equippedColor", _equippedColor);
  fields("_availableColor", _availableColor);
}

// Clears the tables first, so that a repeated call doesn't add the trails twice. Empty entries are
// skipped. If two worlds share an ID or two trails a name, lookups find the first one, while the
// list of all trails keeps both.
void Factory_Zoomtile::OnInitialize() {
  _worldDict.clear();
  _trailDict.clear();
  _allTrails.clear();
  for (const auto& world : _worlds) {
    if (!world) continue;
    _worldDict.try_emplace(world->WorldID(), world);
    for (const auto& trail : world->Trails()) {
      if (!trail) continue;
      _trailDict.try_emplace(trail->Name(), trail);
      _allTrails.push_back(trail);
    }
    // Stage IDs come from the position in the list and start at 2, so the third teleport gets 4.
    // An empty entry still uses up its number. The saved progress is compared with these IDs, so
    // reordering the list changes what a saved number means.
    for (size_t i = 0; i < world->Teleports().size(); ++i)
      if (world->Teleports()[i]) world->Teleports()[i]->SetID(static_cast<int>(i) + 2);
  }
}

// ---- Worlds

Shared<ZTL_World_Asset> Factory_Zoomtile::GetWorld(int worldID) {
  const auto& worlds = Loaded()._worldDict;
  auto found = worlds.find(worldID);
  // The fallback is the world with ID 1, wherever it stands in the list. If that is missing too,
  // the result is null, so callers have to check it.
  if (found == worlds.end()) found = worlds.find(1);
  return found == worlds.end() ? nullptr : found->second;
}

bool Factory_Zoomtile::IsWorldUnlocked(int worldID) {
  const auto& worlds = Worlds();
  // The first world in the list is open whatever the save says, so it needs no entry there.
  if (!worlds.empty() && worlds.front() && worlds.front()->WorldID() == worldID) return true;
  return Data_Zoomtile::GetWorldUnlocked(worldID).Value();
}

// Only ever sets the flag to true. A rebirth that puts the level back to 1 therefore leaves the
// opened worlds open.
void Factory_Zoomtile::TryUnlockWorldsByLevel() {
  for (const auto& world : Worlds())
    if (world && !IsWorldUnlocked(world->WorldID()) &&
        world->LevelRequired() <= Data_Zoomtile::Level().Value())
      Data_Zoomtile::GetWorldUnlocked(world->WorldID()).SetValue(true);
}

void Factory_Zoomtile::Bootstrap() {
  Data_Zoomtile::Level().OnValueChanged.Add([](const int&) { TryUnlockWorldsByLevel(); });
  // The listener hears later changes only; this call covers the level that the player already has
  // at the start.
  TryUnlockWorldsByLevel();
}

int Factory_Zoomtile::GetHighestUnlockedWorldID() {
  int highest = 1;
  for (const auto& world : Worlds())
    if (world && IsWorldUnlocked(world->WorldID())) highest = std::max(highest, world->WorldID());
  return highest;
}

float Factory_Zoomtile::GetCharacterSpeedAdditivePerLevel(int worldID) {
  Shared<ZTL_World_Asset> world = GetWorld(worldID);
  return world ? world->CharacterSpeedAdditivePerLevel() : 0.4f;
}

// Ratio of world 1's speed gain per level to this world's. If world 1 adds 0.4 and this one 0.8,
// the result is 0.5. A gain of 0 or less gives 1 instead of a division by zero.
float Factory_Zoomtile::GetNpcLevelScaleForWorld(int worldID) {
  float own = GetCharacterSpeedAdditivePerLevel(worldID);
  return own > 0 ? GetCharacterSpeedAdditivePerLevel(1) / own : 1;
}

const Factory_Zoomtile::List<ZTL_Teleport_Asset>* Factory_Zoomtile::GetTeleports(int worldID) {
  Shared<ZTL_World_Asset> world = GetWorld(worldID);
  return world ? &world->Teleports() : nullptr;  // the settings keep it loaded
}

// Takes the highest price among the stages reached in open worlds, which need not be the last
// stage, and returns half of it. A best price of 50 gives 25; with nothing reached the result is
// 1.
double Factory_Zoomtile::GetHighestUnlockedWorldDeepestStageTrophy() {
  double price = 0;
  for (const auto& world : Worlds()) {
    if (!world || !IsWorldUnlocked(world->WorldID())) continue;
    int reached = Data_Zoomtile::GetTeleport(world->WorldID()).Value();
    for (const auto& stage : world->Teleports())
      if (stage && stage->ID() <= reached) price = std::max(price, stage->Price());
  }
  return std::max(1.0, 0.5 * price);
}

// ---- Speed

float Factory_Zoomtile::GetMaxDisplaySpeed(int worldID) {
  Shared<ZTL_World_Asset> world = GetWorld(worldID);
  return world ? world->MaxWorldSpeed() : 0;
}

const std::vector<int>& Factory_Zoomtile::GetAdsSpeedMultiplierSteps(int worldID) {
  // Allocated once and never destroyed, so the returned reference stays valid even while the
  // program shuts down.
  static const std::vector<int>& usual = *new std::vector<int>{4, 8, 16, 32, 64};
  Shared<ZTL_World_Asset> world = GetWorld(worldID);
  return world && !world->AdsSpeedMultiplierSteps().empty() ? world->AdsSpeedMultiplierSteps()
                                                            : usual;
}

int Factory_Zoomtile::GetAdsSpeedMultiplierAtStep(int worldID, int step) {
  const std::vector<int>& steps = GetAdsSpeedMultiplierSteps(worldID);
  // Steps outside the list use its nearest end: with the usual list, -1 gives 4 and 9 gives 64.
  // The list is never empty here, because an empty one is replaced by the usual steps.
  return steps[static_cast<size_t>(std::clamp(step, 0, static_cast<int>(steps.size()) - 1))];
}

bool Factory_Zoomtile::IsMaxAdsSpeedStep(int worldID, int step) {
  return step >= static_cast<int>(GetAdsSpeedMultiplierSteps(worldID).size()) - 1;
}

// ---- Levels

static double GrowthOf(float factor) { return std::max(1.000001, static_cast<double>(factor)); }

int Factory_Zoomtile::LevelBasePoint() { return std::max(1, Loaded()._levelBasePoint); }
double Factory_Zoomtile::LevelPointMultiplier() { return GrowthOf(Loaded()._levelPointMultiplier); }

double Factory_Zoomtile::GetPointToNextLevel(int level) {
  int target = std::max(0, level), covered = 0;
  double cost = LevelBasePoint(), factor = LevelPointMultiplier();
  for (const LevelPointCurve& curve : Loaded()._levelPointCurves) {
    int start = std::max(covered + 1, curve.startLevel);
    if (start > target) break;
    cost *= std::pow(factor, start - 1 - covered);
    factor = GrowthOf(curve.multiplier);
    covered = start - 1;
  }
  return cost * std::pow(factor, target - covered);
}

// Pays for one level after another, each at its own cost. With the default settings, level 1 and
// 300 points pay about 115 and 132, which gives level 3 with about 53 points left.
std::pair<int, double> Factory_Zoomtile::RaiseLevel(int level, double points) {
  constexpr int kMostAtOnce = 10'000'000;
  // Infinite or undefined points would never fall below a cost, and the loop would run up to its
  // limit.
  if (!std::isfinite(points)) points = 0;
  for (int i = 0; i < kMostAtOnce; ++i) {
    const double cost = GetPointToNextLevel(level);
    if (points < cost) break;
    points -= cost;
    ++level;
  }
  return {level, points};
}

// The list holds the multipliers for the first rebirths; beyond it each rebirth adds 1. With the
// default 2, 3, 4, no rebirth gives 1, the third gives 4 and the fifth gives 4 + 5 - 3 = 6.
int Factory_Zoomtile::GetRebirthMultiplierAtLevel(int rebirths) {
  const std::vector<int>& steps = Loaded()._rebirthMultiplierSteps;
  int known = static_cast<int>(steps.size());
  if (rebirths < 1) return 1;
  if (known == 0) return rebirths + 1;
  if (rebirths <= known) return steps[static_cast<size_t>(rebirths - 1)];
  return steps.back() + rebirths - known;
}

// ---- Trails

Factory_Zoomtile::List<ZTL_Trail_Asset> Factory_Zoomtile::GetUnlockedTrails() {
  List<ZTL_Trail_Asset> trails;
  for (const auto& world : Worlds()) {
    if (!world) continue;
    bool isOpen = IsWorldUnlocked(world->WorldID());
    // An open world brings all its trails; from a closed one only those that are unlocked
    // themselves are taken.
    std::ranges::copy_if(world->Trails(), std::back_inserter(trails), [isOpen](const auto& trail) {
      return trail && (isOpen || trail->IsUnlocked());
    });
  }
  return trails;
}

Shared<ZTL_Trail_Asset> Factory_Zoomtile::GetTrail(const std::string& name) {
  const auto& trails = Loaded()._trailDict;
  auto found = trails.find(name);
  return found == trails.end() ? nullptr : found->second;
}

Shared<ZTL_Trail_Asset> Factory_Zoomtile::GetEquippedTrail() {
  return GetTrail(Data_Zoomtile::TrailEquipped().Value());
}

// ---- Popups and texts

void Factory_Zoomtile::ShowTeleportPopup() {
  if (Loaded()._teleportPopup) Parlex::PopupManager::Create(Loaded()._teleportPopup);
}
void Factory_Zoomtile::ShowWorldPopup() {
  if (Loaded()._worldPopup) Parlex::PopupManager::Create(Loaded()._worldPopup);
}

Ref<Text_Spread> Factory_Zoomtile::CreateSpeedText() {
  return Parlex::PoolPrefabGlobal::Get<Text_Spread>(Loaded()._speedText);
}

}  // namespace Game
