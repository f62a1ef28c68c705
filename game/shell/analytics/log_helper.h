#pragma once

#include <string>

#include "game/shell/minigame/minigame_type.h"

namespace Game {

// The events that the game reports. Other systems read the names and keys, so these never change.
class LogHelper {
 public:
  static void EnterMiniGame(Minigame_Type type);
  static void FirstEnterMiniGame(Minigame_Type type);
  static void ExitMiniGame(Minigame_Type type);
  static void WinMiniGame(Minigame_Type type);
  static void LogCheckpoint(int index);  // reported only when it is a new highest one
  static void LogTutorialStep(int step);
  static void LogTutorialCompleted();

  static void LogShopStandPurchaseItem(const std::string& id);
  static void LogShopStandPurchaseSkin(const std::string& id);
  static void LogShopStandFreeItem(const std::string& id);
  static void LogBoxGacha(const std::string& boxName);
  static void LogSkinPurchase(const std::string& skinName);
  static void ZoomtileTrailPurchased(const std::string& trailName);
  static void ZoomtileKeyPurchased(const std::string& keyName);
};

}  // namespace Game
