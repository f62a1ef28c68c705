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
  // Scales the range of the bots' weapons: 0.5, but 1 before the first game of a run.
  static Parlex::DataValue<float>& AIAttackRangeMultiplier();
  static void Reset();  // sets the usual ragdoll time and the bots' usual range

  static bool IsSceneHome();
  static bool AnyResultPopupActive();  // one that offers a revival at a checkpoint
  static void Pause();
  static void Resume();
  static void OnPurchaseSuccess();
};

}  // namespace Game
