#pragma once

#include "base/core/components/config_asset.h"
#include "engine/scene/scene_object.h"

namespace Game {

class Character_Skin_Asset;
class Item_Info;
class Result_Revive_Killed;

// The popups after a fall or a death. One that is open already is not opened again.
class Factory_Result : public Parlex::ConfigAssetSingleton<Factory_Result> {
 public:
  static void ShowReviveCheckpoint();  // the speed course asks for its stage instead
  static void ShowReviveStage();
  static Ref<Result_Revive_Killed> ShowReviveCheckpointWithKiller(
      const Shared<Character_Skin_Asset>& skin, const Shared<Item_Info>& killerWeapon);
  static void ShowReviveSkipCheckpoint();

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Result>;
  Ref<SceneObject> _reviveCheckpoint, _reviveCheckpointWithKiller, _reviveStage,
      _reviveSkipCheckpoint;
};

}  // namespace Game
