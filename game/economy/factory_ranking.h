/*
 * Holds the frames and text colour of the ranking tiers. The list is the described data;
 * OnInitialize builds the map from it, and lookups read the map alone.
 */
#pragma once

#include <unordered_map>

#include "base/core/components/config_asset.h"
#include "engine/render/sprite.h"
#include "game/presentation/localize/ranking_type.h"

namespace Game {

// What a tier looks like.
struct Ranking_Asset {
  Ranking_Type Type = Ranking_Type::Common;
  Shared<Sprite> Frame, FrameLarge;
  Color ColorText{0, 0, 0, 0};

  void Describe(Fields& fields);
};

class Factory_Ranking : public Parlex::ConfigAssetSingleton<Factory_Ranking> {
 public:
  // Returns a copy, so changing the result doesn't alter the stored look.
  Ranking_Asset Get(Ranking_Type type) const;  // an empty one for an unknown tier
  static Ranking_Asset GetConfig(Ranking_Type type) { return Loaded().Get(type); }

  void Describe(Fields& fields) override { fields("_configs", _configs); }

 protected:
  void OnInitialize() override;

 private:
  std::vector<Ranking_Asset> _configs;
  // Holds copies: a change to _configs reaches Get only after OnInitialize has run again.
  std::unordered_map<Ranking_Type, Ranking_Asset> _cache;
};

}  // namespace Game
