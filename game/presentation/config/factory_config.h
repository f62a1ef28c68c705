#pragma once

#include "base/core/components/config_asset.h"
#include "engine/render/material.h"
#include "engine/scene/layers.h"

namespace Game {

// Numbers that many features share.
class Factory_Config : public Parlex::ConfigAssetSingleton<Factory_Config> {
 public:
  // How long a timed offer of a shop stand stays free, in seconds.
  static float ShopStandRefreshTimeInSeconds() { return Loaded()._shopStandRefreshTimeInSeconds; }
  // How much of its own speed a character is pushed by when it walks against a conveyor.
  static float PlatformConveyorMovingAgainstMultiplier() {
    return Loaded()._platformConveyorMovingAgainstMultiplier;
  }
  static float CameraLowEndFarMultiplier() {
    return std::clamp(Loaded()._cameraLowEndFarMultiplier, 0.1f, 1.0f);
  }
  static LayerMask LayerDefault() { return Loaded()._layerDefault; }  // ground and walls
  static LayerMask LayerAttackable() { return Loaded()._layerAttackable; }
  static Shared<Material> MaterialGrayScale() { return Loaded()._materialGrayScale; }
  static Shared<Material> MaterialGrayScaleSilhouette() {
    return Loaded()._materialGrayscaleSilhouette;
  }

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Config>;
  float _shopStandRefreshTimeInSeconds = 5;
  float _platformConveyorMovingAgainstMultiplier = 0.5f;
  float _cameraLowEndFarMultiplier = 0.5f;
  LayerMask _layerDefault, _layerAttackable;
  Shared<Material> _materialGrayScale, _materialGrayscaleSilhouette;
};

}  // namespace Game
