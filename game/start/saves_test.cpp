/*
 * Starts the game on a set of stored save blocks, then restarts it to see that what lies on disk
 * still holds all of them. Each block becomes a file of its own, placed by the block's name. The
 * first restart writes the files and the second compares them, with a visit home in between. The
 * comparison goes one way: fields that the game adds are fine, but a lost or changed one fails.
 */
#include <nlohmann/json.hpp>

#include "engine/core/files.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// Save blocks as players have them on disk. If a block, field or enumerator gets another name,
// players lose what is stored under the old one.
constexpr char kSaves[] = R"({
  "Game.Data_Currency": {
    "_money": {"PaintKeyboard": 70.5}, "_gem": 30.5, "_entrophy": {"Zoomtile": 27.5},
    "_entrophyDefaultGranted": {"Zoomtile": true}, "_gemWorldCollectedFirstTime": {"gem": true}},
  "Game.Data_Checkpoint": {
    "_data": {"CamoTower": 2, "MonsterTower": 3, "SnakeTower": 4}, "_camoTowerHasLane": true},
  "Game.ObbyDataBlock": {"_obbyEasy": {"_checkpointIndex": 3, "_isCompleted": true}},
  "Game.Data_Character": {
    "_skins": {"frog": {"_isUnlocked": true}}, "_equipped": "frog", "_lastNormalEquipped": "frog"},
  "Game.Data_Item": {"_data": {"Light Cape": {"_isUnlocked": true}}, "_equipped": "Light Cape"},
  "Game.Data_Wing": {
    "_data": {"Wing_Feather": {"_isUnlocked": true}}, "_equipped": "Wing_Feather"},
  "Game.Data_Shop": {
    "_purchasedBoosts": [{"_UUID": "a", "_boostID": "cookie"}], "_equippedBoosts": ["a"]},
  "Game.Data_Jackpot": {"_debugFreeSpinBonus": 2, "_hasUnlockedOriginalRates": true},
  "Game.Data_DailyLogin": {"_status": {"1": true}},
  "Game.Data_Zoomtile": {
    "_level": 7, "_levelPoint": 1.5, "_speedLogic": 90.5, "_rebirthLevel": 2,
    "_rebirthPoorCount": 1, "_trail": {"mint_ribbon": {"_isUnlocked": true}},
    "_trailEquipped": "mint_ribbon", "_key": {"Candy": true}, "_keyEquipped": "Candy",
    "_treadmillUnlocked": {"Candy": true}, "_teleport": {"1": 4}, "_world": {"2": true},
    "_lastWorldID": 2, "_isTutorialCompleted": true},
  "Game.Data_PaintKeyboard": {
    "_fieldUnlocked": {"field": true}, "_inkUnlocked": {"mint": true}, "_inkEquipped": "mint",
    "_itemUnlocked": {"keycap": true}, "_itemCount": {"keycap": 2}, "_canLevel": 2,
    "_tankCapacityLevel": 3, "_tankRegenLevel": 4, "_walkSpeedLevel": 5, "_workerSpeedLevel": 6,
    "_rollSizeLevel": 1, "_workerPurchaseCount": 2, "_rebirthLevel": 3, "_rollLuck": 1.5,
    "_rollSpeedLevel": 2, "_isTutorialCompleted": true},
  "Parlex.Settings.DataSettings": {
    "_soundVolume": 0.5, "_musicVolume": 0.25, "_vibration": false}
})";

TEST(SavesTest, WhatPlayersHaveIsKept) {
  const nlohmann::json saves = nlohmann::json::parse(kSaves);
  const auto path = [](const std::string& block) {
    return Parlex::DataFileHandler::GetDevicePath(block);
  };
  Road road;
  road.Restart([&] {
    for (const auto& [block, saved] : saves.items()) Files::Write(path(block), saved.dump());
  });
  ASSERT_TRUE(road.GoHome());
  // Money is stored by game, here 70.5 under PaintKeyboard, so the game has to be chosen before
  // its money is read. 70.5 is exact in binary, which allows plain equality.
  Minigame_Static::Type().SetValue(Minigame_Type::PaintKeyboard);
  EXPECT_EQ(Data_Currency::Get(Currency_Type::Money).Value(), 70.5) << "each game has its own";
  road.Restart([&] {
    for (const auto& [block, saved] : saves.items()) {
      const auto kept = nlohmann::json::parse(Files::ReadText(path(block)).value());
      nlohmann::json whole = kept;
      // The patch lays the saved values over the kept ones and changes nothing if they are all
      // there. Without _musicVolume, for example, it would add 0.25 and the texts would differ.
      // Arrays are replaced whole, so _purchasedBoosts must match entry for entry.
      whole.merge_patch(saved);
      // As text, 7 and 7.0 differ, so the kind of number counts too.
      EXPECT_EQ(kept.dump(2), whole.dump(2)) << block;
    }
  });
}

}  // namespace
}  // namespace Game
