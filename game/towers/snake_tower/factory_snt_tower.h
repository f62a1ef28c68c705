/*
 * Holds the tuning values for the snake, the player's fright and the bots' hiding in one shared
 * asset. The static getters read from the instance that Loaded() gives, so callers need not hold
 * the asset themselves. The fields have no setters; Describe offers them to be filled, and the
 * initialisers below are the defaults.
 */
#pragma once

#include "base/core/components/config_asset.h"
#include "engine/scene/scene_object.h"

namespace Game {

// How often the snake comes, how fast it is and how much it frightens.
class Factory_SNTTower : public Parlex::ConfigAssetSingleton<Factory_SNTTower> {
 public:
  // ---- The snake; times in seconds, speeds in metres a second
  static float SnakeSpawnEverySeconds() { return Loaded()._snakeSpawnEverySeconds; }
  static float SnakeLivesTimeInSeconds() { return Loaded()._snakeLivesTimeInSeconds; }
  static float SnakeHeadDetectorRadius() { return Loaded()._snakeHeadDetectorRadius; }
  static float SnakeMoveSpeed() { return Loaded()._snakeMoveSpeed; }
  static float SnakeSpeedBoostWhenChasing() { return Loaded()._snakeSpeedBoostWhenChasing; }
  static float SnakeReturnToPitDuration() { return Loaded()._snakeReturnToPitDuration; }
  // Has no default, unlike the numbers, so it is null until a prefab is assigned.
  static Ref<SceneObject> SnakePrefab() { return Loaded()._snakePrefab; }

  // ---- The player near it
  static float PlayerJumpScareDistance() { return Loaded()._playerJumpScareDistance; }
  static float PlayerJumpScareShakeAmplitude() { return Loaded()._playerJumpScareShakeAmplitude; }
  static float PlayerJumpScareShakeFrequency() { return Loaded()._playerJumpScareShakeFrequency; }
  static const Color& PlayerJumpScareColor() { return Loaded()._playerJumpScareColor; }

  // Compared with a random number: at 0.5 about half the rolls pass, at 0 none does.
  static float AIHideToSafeZoneRate() { return Loaded()._AIHideToSafeZoneRate; }  // 0 to 1

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_SNTTower>;
  float _snakeSpawnEverySeconds = 25, _snakeLivesTimeInSeconds = 25;
  float _snakeHeadDetectorRadius = 4;
  float _snakeMoveSpeed = 3.5f, _snakeSpeedBoostWhenChasing = 0.1f;
  float _snakeReturnToPitDuration = 1;
  Ref<SceneObject> _snakePrefab;
  // The fright starts at this distance from the snake's head and is full at the head itself.
  float _playerJumpScareDistance = 10;
  float _playerJumpScareShakeAmplitude = 15, _playerJumpScareShakeFrequency = 5;
  Color _playerJumpScareColor{1, 0, 0, 1};
  float _AIHideToSafeZoneRate = 0.5f;
};

}  // namespace Game
