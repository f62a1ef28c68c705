/*
 * Registers the tier looks as an asset and copies the loaded list into a map for lookup by tier.
 */
#include "game/economy/factory_ranking.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Ranking, "Game.Factory_Ranking", Asset);

void Ranking_Asset::Describe(Fields& fields) {
  fields("Type", Type);
  fields("Frame", Frame);
  fields("FrameLarge", FrameLarge);
  fields("ColorText", ColorText);
}

void Factory_Ranking::OnInitialize() {
  ConfigAssetSingleton::OnInitialize();
  // Emptied first, so that no tier from an earlier load lingers. If two configs share a type, the
  // later one wins.
  _cache.clear();
  for (const Ranking_Asset& config : _configs) _cache[config.Type] = config;
}

Ranking_Asset Factory_Ranking::Get(Ranking_Type type) const {
  auto found = _cache.find(type);
  return found == _cache.end() ? Ranking_Asset{} : found->second;
}

}  // namespace Game
