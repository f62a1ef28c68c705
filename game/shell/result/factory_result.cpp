/*
 * Sets the checkpoint back to 0, with or without a player, then revives the player if there is
 * one.
 */
#include "game/shell/result/factory_result.h"

#include "game/character/player/player.h"
#include "game/shell/game_static.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

void Factory_Result::ReviveAtStart() {
  Data_Checkpoint::Get().SetValue(0);
  if (GameStatic::Player()) GameStatic::Player()->Revive();
}

}  // namespace Game
