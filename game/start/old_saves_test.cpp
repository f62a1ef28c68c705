/*
 * Lets the game read saves in their old form and write them again, then checks that each old value
 * is still there. The order matters: the files are put in place during a restart, every block is
 * loaded, the files are deleted, and only then is everything written anew and compared.
 */
#include <nlohmann/json.hpp>

#include "base/core/data/data_block.h"
#include "engine/core/files.h"
#include "engine/testing/test_game.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_currency.h"
#include "gtest/gtest.h"

namespace Game {
namespace {

// What players have saved with earlier versions. If a class, a field or a value in there gets
// another name, they lose it.
constexpr char kOldSaves[] = R"({
  "Game.Data_Character": {"_skins": {"frog": {"_isUnlocked": true}}, "_equipped": "frog"},
  "Game.Data_Checkpoint": {"_data": {"CamoTower": 4, "MonsterTower": 2, "SnakeTower": 3},
    "_camoTowerHasLane": true},
  "Game.Data_Currency": {"_gem": 12, "_money": {"PaintKeyboard": 67},
    "_entrophy": {"Zoomtile": 345}, "_entrophyDefaultGranted": {"Zoomtile": true}},
  "Game.Data_DailyLogin": {"_startUtcDay": 20000, "_status": {"1": true}},
  "Game.Data_Item": {"_data": {"Light Cape": {"_isUnlocked": true}}, "_equipped": "Light Cape"},
  "Game.Data_Jackpot": {"_debugFreeSpinBonus": 2, "_owedSymbol": "gem", "_owedTimes": 3},
  "Game.Data_Localize": {"_localeCode": "de"},
  "Game.Data_PaintKeyboard": {"_fieldUnlocked": {"2": true}, "_inkUnlocked": {"mint": true},
    "_inkEquipped": "mint", "_itemUnlocked": {"crown": true}, "_itemCount": {"crown": 3},
    "_canLevel": 2, "_tankCapacityLevel": 3, "_tankRegenLevel": 4, "_walkSpeedLevel": 5,
    "_workerSpeedLevel": 6, "_rollSizeLevel": 1, "_rollSpeedLevel": 2, "_rollLuck": 3,
    "_workerPurchaseCount": 2, "_rebirthLevel": 1, "_isTutorialCompleted": true},
  "Game.Data_Shop": {"_purchasedBoosts": [{"_UUID": "1", "_boostID": "banana"}],
    "_equippedBoosts": ["1"]},
  "Game.Data_Wing": {"_data": {"Wing_Feather": {"_isUnlocked": true}}, "_equipped": "Wing_Feather"},
  "Game.Data_Zoomtile": {"_level": 7, "_speedLogic": 250, "_rebirthLevel": 2,
    "_trail": {"mint_ribbon": {"_isUnlocked": true}}, "_trailEquipped": "mint_ribbon",
    "_key": {"Clacky": true}, "_keyEquipped": "Clacky", "_treadmillUnlocked": {"Candy": true},
    "_world": {"2": true}, "_teleport": {"2": 4}, "_isTutorialCompleted": true},
  "Game.ObbyDataBlock": {"_obbyEasy": {"_checkpointIndex": 9}},
  "Parlex.Settings.DataSettings": {"_musicVolume": 0.25, "_soundVolume": 0.5, "_vibration": false}
})";

TEST(OldSavesTest, NothingInThemIsLost) {
  using Json = nlohmann::json;
  using Parlex::DataFileHandler;
  const Json old = Json::parse(kOldSaves);
  TestGame game({.gameContent = true});
  game.Restart([&old] {
    // Each name at the top of the JSON is a data block with a file of its own.
    for (const auto& [block, saved] : old.items())
      Files::Write(DataFileHandler::GetDevicePath(block), saved.dump());
  });
  // Loads every registered block, even one that nothing in this run would ask for, so that all of
  // them are written again below.
  for (const auto* type = Parlex::DataBlockType::first; type; type = type->next) type->load();
  // Money is kept for each minigame, so the type has to be set before the 67 of PaintKeyboard can
  // be read.
  Minigame_Static::Type().SetValue(Minigame_Type::PaintKeyboard);
  EXPECT_EQ(Data_Currency::Get(Currency_Type::Money).Value(), 67);
  // Without this, an old file that the game never wrote again would be compared with itself and
  // pass.
  Commit::DeleteAllIn("Parlex.Data");
  Commit::Finish();  // writes anew what the game has read
  for (const auto& [block, saved] : old.items()) {
    const auto text = Files::ReadText(DataFileHandler::GetDevicePath(block));
    // A block that wasn't written counts as empty, so all its old values are reported as lost.
    const Json now = Json::parse(text.value_or("{}"));
    Json whole = now;
    // Lays the old values over the new ones. If that changes nothing, all are still there: {"a":
    // 1, "b": 2} stays the same under {"a": 1}. A renamed field would be added and appear in the
    // diff. New fields do no harm, but lists are replaced whole, so they must match exactly.
    whole.merge_patch(saved);
    EXPECT_EQ(Json::diff(now, whole), Json::array()) << "lost from " << block;
  }
}

}  // namespace
}  // namespace Game
