#pragma once

#include "base/core/data/data_value.h"
#include "engine/core/ref.h"

namespace Game {

class Character;
class Player;

// The player of the running game, and what many features ask about the game.
class GameStatic {
 public:
  static Ref<Game::Player> Player();
  static void SetPlayer(const Ref<Game::Player>& player);
  static Ref<Character> PlayersCharacter();  // none while nobody plays
  static void RevivePlayer();                // at the last checkpoint, when somebody plays

  static float RagdollDuration();  // seconds that a hit character lies
  static Parlex::DataValue<float>& AIAttackRangeMultiplier();
  static void Reset();  // restores the usual ragdoll time and attack range

  static bool IsSceneHome();
  static bool AnyResultPopupActive();  // one that offers a revival at a checkpoint
  static void Pause();
  static void Resume();
  static void OnPurchaseSuccess();
};

}  // namespace Game
