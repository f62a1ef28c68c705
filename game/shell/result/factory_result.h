#pragma once

#include "engine/core/asset.h"

namespace Game {

class Character_Skin_Asset;
class Item_Info;

// stand-in: popups after a death; each ends as if nobody had touched it
class Factory_Result {
 public:
  static void ShowReviveStage() { ReviveAtStart(); }
  static void ShowReviveCheckpoint() { ReviveAtStart(); }
  static void ShowReviveCheckpointWithKiller(const Shared<Character_Skin_Asset>&,
                                             const Shared<Item_Info>&) {
    ReviveAtStart();
  }

 private:
  static void ReviveAtStart();
};

}  // namespace Game
