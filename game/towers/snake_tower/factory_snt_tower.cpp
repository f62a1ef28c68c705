/*
 * Registers the snake tower's settings asset and ties its fields to the names under which their
 * values are stored.
 */
#include "game/towers/snake_tower/factory_snt_tower.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_SNTTower, "Game.Factory_SNTTower", Asset);

// The strings are keys of their own: a member can be renamed freely, but a changed string no
// longer matches the values in existing assets.
void Factory_SNTTower::Describe(Fields& fields) {
  fields("_snakeSpawnEverySeconds", _snakeSpawnEverySeconds);
  fields("_snakeLivesTimeInSeconds", _snakeLivesTimeInSeconds);
  fields("_snakeHeadDetectorRadius", _snakeHeadDetectorRadius);
  fields("_snakeMoveSpeed", _snakeMoveSpeed);
  fields("_snakeSpeedBoostWhenChasing", _snakeSpeedBoostWhenChasing);
  fields("_snakeReturnToPitDuration", _snakeReturnToPitDuration);
  fields("_snakePrefab", _snakePrefab);
  fields("_playerJumpScareDistance", _playerJumpScareDistance);
  fields("_playerJumpScareShakeAmplitude", _playerJumpScareShakeAmplitude);
  fields("_playerJumpScareShakeFrequency", _playerJumpScareShakeFrequency);
  fields("_playerJumpScareColor", _playerJumpScareColor);
  fields("_AIHideToSafeZoneRate", _AIHideToSafeZoneRate);
}

}  // namespace Game
