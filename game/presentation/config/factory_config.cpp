/*
 * Ties the shared numbers, layers and materials to the names used in the asset's data.
 */
#include "game/presentation/config/factory_config.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Config, "Game.Factory_Config", Asset);

void Factory_Config::Describe(Fields& fields) {
  fields("_shopStandRefreshTimeInSeconds", _shopStandRefreshTimeInSeconds);
  fields("_platformConveyorMovingAgainstMultiplier", _platformConveyorMovingAgainstMultiplier);
  // Stored as authored; the getter limits it to 0.1 to 1, so a 3 acts as 1.
  fields("_cameraLowEndFarMultiplier", _cameraLowEndFarMultiplier);
  fields("_layerDefault", _layerDefault);
  fields("_layerAttackable", _layerAttackable);
  fields("_materialGrayScale", _materialGrayScale);
  // The getter writes GrayScale, but the field and this name have Grayscale.
  fields("_materialGrayscaleSilhouette", _materialGrayscaleSilhouette);
}

}  // namespace Game
