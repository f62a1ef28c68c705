#pragma once

#include "base/core/components/config_asset.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"
#include "game/shell/minigame/minigame_type.h"

namespace Obby {

struct GameConstants {
  static constexpr char TagKill[] = "Kill";  // on deadly ground, which bots jump over
};

// How large the characters of the course may be, and what that does to them. Factors of their
// usual speeds at both ends.
class Factory_Character_Obby : public Parlex::ConfigAssetSingleton<Factory_Character_Obby> {
 public:
  static float ScaleMin() { return Loaded()._scaleMin; }
  static float ScaleMax() { return Loaded()._scaleMax; }
  static float ScaleAnimatorSpeedMin() { return Loaded()._scaleAnimatorSpeedMin; }
  static float ScaleAnimatorSpeedMax() { return Loaded()._scaleAnimatorSpeedMax; }
  static float ScaleMovementMin() { return Loaded()._scaleMovementMin; }
  static float ScaleMovementMax() { return Loaded()._scaleMovementMax; }
  static float ScaleJumpMin() { return Loaded()._scaleJumpMin; }
  static float ScaleJumpMax() { return Loaded()._scaleJumpMax; }

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Character_Obby>;
  float _scaleMin = 0.5f, _scaleMax = 2;
  float _scaleAnimatorSpeedMin = 2, _scaleAnimatorSpeedMax = 0.5f;
  float _scaleMovementMin = 1, _scaleMovementMax = 2;
  float _scaleJumpMin = 0.5f, _scaleJumpMax = 2;
};

// The rules of the course that its authors may change.
class Factory_Config_Obby : public Parlex::ConfigAssetSingleton<Factory_Config_Obby> {
 public:
  static float ControlLookSensity() { return Loaded()._controlLookSensity; }
  static void SetControlLookSensity(float sensity) { Instance()->_controlLookSensity = sensity; }
  static int CheckpointSkipDeathCount() { return Loaded()._checkpointSkipDeathCount; }
  static LayerMask LayerMaskDefault() { return Loaded()._layerMaskDefault; }  // ground and walls

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Config_Obby>;
  float _controlLookSensity = 0.06f;
  int _checkpointSkipDeathCount = 3;  // deaths on one stage until the next checkpoint is offered
  LayerMask _layerMaskDefault;
};

// How many checkpoints a course has. Its last one ends it, whatever else stands in the scene.
class ObbySos : public Parlex::ConfigAssetSingleton<ObbySos> {
 public:
  static int GetCheckpointCount(Game::Minigame_Type type);
  static void SetCheckpointCount(Game::Minigame_Type type, int count);

  void Describe(Fields& fields) override { fields("_checkpointCountEasy", _checkpointCountEasy); }

 private:
  friend class Parlex::ConfigAssetSingleton<ObbySos>;
  int _checkpointCountEasy = 0;
};

}  // namespace Obby
