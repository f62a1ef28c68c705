/*
 * Pairs a shared catalogue of wings with a trigger zone that lends them. The static functions read
 * the one loaded asset, and lookups by id depend on OnInitialize having filled its map.
 */
#pragma once

#include "base/core/components/config_asset.h"
#include "engine/physics/contact.h"
#include "game/character/wing/wing_asset.h"

namespace Game {

class Character;
class Character_Skin_Asset;

// All wings.
class Factory_Wing : public Parlex::ConfigAssetSingleton<Factory_Wing> {
 public:
  // Holds the list as configured, including entries without an id, which Get can't find.
  static const std::vector<Shared<Wing_Asset>>& Wings() { return Loaded()._wingAssets; }
  static Shared<Wing_Asset> Get(const std::string& id);
  static Shared<Wing_Asset> GetWingSocola();  // lent by zones that name no other
  // False for a null skin.
  static bool HasBuiltInWing(const Shared<Character_Skin_Asset>& skin);

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Wing>;
  std::vector<Shared<Wing_Asset>> _wingAssets;
  std::vector<Shared<Character_Skin_Asset>> _skinsWithBuiltInWing;
  std::map<std::string, Shared<Wing_Asset>> _byId;
};

// Lends wings to the characters inside.
class Wing_Zone : public Component, public IContactReceiver {
 public:
  void Describe(Fields& fields) override { fields("_wingAsset", _wingAsset); }
  void OnTriggerEnter(const Contact& contact) override;
  void OnTriggerExit(const Contact& contact) override;

 private:
  // May be unset; the zone then lends the one from GetWingSocola.
  Shared<Wing_Asset> _wingAsset;
  // Lets the exit name the same wing as the entry.
  std::map<uint32_t, Shared<Wing_Asset>> _lent;  // by character
};

}  // namespace Game
