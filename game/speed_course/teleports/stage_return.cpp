/*
 * Moves the player to a checkpoint by saving it and posting a revive event, after the popup has
 * finished closing if there is one.
 */
#include "game/speed_course/teleports/stage_return.h"

#include "base/ui/popup/popup.h"
#include "engine/scene/scenes.h"
#include "game/character/character_events.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

static void ReturnTo(int checkpoint) {
  Ref<Player> player = GameStatic::Player();
  if (!player || Scenes::IsTearingDown()) return;
  // Saved before the event, so its handlers already find the new checkpoint.
  Data_Checkpoint::Get().SetValue(checkpoint);
  Parlex::StaticBus<Event_Character_Revive_Checkpoint>::Post({.character = player->Character()});
}

void CloseAndReturnTo(const Ref<Parlex::Popup>& popup, int checkpoint) {
  if (!popup) return ReturnTo(checkpoint);
  // Added before Close, so the end of closing can't be missed.
  popup->OnCloseEnd.Add(popup.Get(), [checkpoint] { ReturnTo(checkpoint); });
  popup->Close();
}

}  // namespace Game
