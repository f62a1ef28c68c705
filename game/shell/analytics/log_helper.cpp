/*
 * Turns moments of the game into named events with key and value pairs, which all leave through
 * Send. Checkpoints first pass a filter against the highest index logged so far, kept per world in
 * Zoomtile and per minigame elsewhere. Tutorial events carry the title of the minigame being
 * played, while the trail and key purchases always carry Zoomtile's.
 */
#include "game/shell/analytics/log_helper.h"

#include "game/shell/ads/minigame_helper.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_zoomtile.h"
#include "sdk/services/welkor_sdk.h"

namespace Game {

namespace {

using Pairs = Welkor::LogPairs;

void Send(const std::string& name, const Pairs& pairs) { Welkor::WelkorSdk::LogEvent(name, pairs); }

// A list with a single pair: it can be sent as it is, or its front can be put into a longer list.
Pairs Title(Minigame_Type type) { return {{"minigame_title", std::string(EnumText(type))}}; }
Pairs OfTheCourse(const std::string& key, const std::string& value) {
  return {{key, value}, Title(Minigame_Type::Zoomtile).front()};
}
Minigame_Type Current() { return Minigame_Static::Type().Value(); }

// Returns true for a new highest checkpoint, and remembers it.
bool IsNewHighest(Parlex::DataValue<int>& logged, int index) {
  // An equal index counts as logged. After 3, another 3 is refused, 5 is accepted and stored, and
  // a later 4 is refused.
  if (logged.Value() >= index) return false;
  logged.SetValue(index);
  return true;
}

}  // namespace

void LogHelper::EnterMiniGame(Minigame_Type type) { Send("enter_minigame", Title(type)); }
void LogHelper::FirstEnterMiniGame(Minigame_Type type) { Send("firstenter_minigame", Title(type)); }
void LogHelper::ExitMiniGame(Minigame_Type type) { Send("exit_minigame", Title(type)); }
void LogHelper::WinMiniGame(Minigame_Type type) { Send("win_minigame", Title(type)); }

void LogHelper::LogCheckpoint(int index) {
  const Pairs checkpoint = {{"Checkpoint_Index", index}};
  if (Current() != Minigame_Type::Zoomtile) {
    // The check also stores the index, so it must run only when the event will be sent.
    if (IsNewHighest(Data_Checkpoint::GetMaxCheckpointLogged(Current()), index))
      Send(Minigame_Helper::ToCheckpoint(Current()), checkpoint);
    return;
  }
  // Each world has its own highest index, so checkpoint 1 of world 2 is reported even after
  // checkpoint 10 of world 1.
  int world = Data_Zoomtile::LastWorldID().Value();
  if (!IsNewHighest(Data_Zoomtile::GetMaxCheckpointLogged(world), index)) return;
  // World 2 gives "Zoomtile_2_Checkpoint". The world is in the name as well as in the pairs.
  Send("Zoomtile_" + std::to_string(world) + "_Checkpoint",
       {checkpoint.front(), {"world", world}, Title(Current()).front()});
}

void LogHelper::LogTutorialStep(int step) {
  Send("tutorial_step", {{"step_index", step}, Title(Current()).front()});
}
void LogHelper::LogTutorialCompleted() { Send("tutorial_complete", Title(Current())); }

void LogHelper::LogShopStandPurchaseItem(const std::string& id) {
  Send("stand_purchase", {{"item_id", id}});
}
void LogHelper::LogShopStandPurchaseSkin(const std::string& id) {
  // Items and skins share the event name; only the key tells them apart.
  Send("stand_purchase", {{"skin_id", id}});
}
void LogHelper::LogShopStandFreeItem(const std::string& id) {
  Send("stand_free", {{"item_id", id}});
}
void LogHelper::LogBoxGacha(const std::string& boxName) {
  Send("box_gacha", {{"box_name", boxName}});
}
void LogHelper::LogSkinPurchase(const std::string& skinName) {
  Send("skin_purchase", {{"skin_id", skinName}});
}
void LogHelper::ZoomtileTrailPurchased(const std::string& trailName) {
  Send("zoomtile_trail_purchase", OfTheCourse("trail_name", trailName));
}
void LogHelper::ZoomtileKeyPurchased(const std::string& keyName) {
  Send("zoomtile_key_purchase", OfTheCourse("key_name", keyName));
}

}  // namespace Game
