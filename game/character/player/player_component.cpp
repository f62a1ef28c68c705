/*
 * Looks for the player below itself first, then above, and keeps what it finds for later calls.
 */
#include "game/character/player/player_component.h"

#include "game/character/player/player.h"

namespace Game {

Ref<Game::Player> Player_Component::Player() {
  if (!_player) _player = GetInChildren<Game::Player>(true);
  if (!_player) _player = GetInParents<Game::Player>(true);
  return _player;
}

}  // namespace Game
