/*
 * Drives the developers' popup over a running tower scene by raising the click events of its
 * buttons, then checks the stored data and the runner's place. All presses share one game and one
 * popup, so each expectation builds on the presses before it.
 */
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "game/presentation/config/factory_prefab.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/start/debug/data_debug.h"
#include "game/testing/road.h"

namespace Game {
namespace {

TEST(DebugPopupTest, GivesUnlocksAndLeadsFromCheckpointToCheckpoint) {
  Road game("scenes/SnakeTower.scene.json", true);
  game.Seconds(9);
  auto popup = Parlex::PopupManager::Create(Factory_Prefab::DebugPopup());
  const std::string board = popup->Owner().PathInScene() + "/Board/";
  game.Seconds(0.5);
  game.Keep("debug_popup");
  auto press = [&](const std::string& name) { game.Get<Button>(board + name)->clicked.Raise(); };
  press("Cups and money");
  EXPECT_GT(Road::Cups(), 9e92);
  press("All skins");
  EXPECT_TRUE(Data_Debug::UnlockAllSkin().Value());

  press("Next checkpoint");
  press("Next checkpoint");
  // Two steps on and one back: 0, 1, 2, 1.
  press("Previous checkpoint");
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 1);
  // A number beyond the end is brought down to the last checkpoint.
  game.Get<InputField>(board + "Go to/Number")->SetContent("99");
  press("Go to/Go");
  EXPECT_EQ(Data_Checkpoint::Get().Value(), 7);  // the last one
  game.Seconds(0.3);
  EXPECT_GT(Road::RunnersPlace().y, 20);
}

}  // namespace
}  // namespace Game
