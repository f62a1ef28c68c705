#pragma once

#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/ranking_type.h"

namespace Game {

// Messages, scene names and layers that the whole game shares.
class GameConstants {
  using Value = const TextArgument&;

 public:
  static constexpr char SCENE_HOME[] = "Home";
  static constexpr char TAG_DECORATION[] = "Decoration";

  // Layer numbers, -1 for a layer that the project does not have.
  static int LayerDefault();
  static int LayerCharacter();
  static int LayerCharacterInvisible();
  static int LayerGacha();
  static int LayerRaycast();
  static int LayerDecoration();  // these two fall back to the default layer
  static int IgnoreWall();

  static std::string MsgRankingName(Ranking_Type ranking);

  static std::string MsgReviveCheckpoint() { return Factory_Localize::Get("REVIVE_CHECKPOINT"); }
  static std::string MsgReviveSkipCheckpoint() { return Factory_Localize::Get("SKIP_CHECKPOINT"); }
  static std::string MsgWatchAdsFail() { return Factory_Localize::Get("ADS_WATCH_FAIL"); }
  static std::string MsgWatchAdsSuccess() { return Factory_Localize::Get("ADS_WATCH_SUCCESS"); }
  static std::string MsgNotEnoughGem() { return Factory_Localize::Get("NOT_ENOUGH_GEM"); }
  static std::string MsgNotEnoughEntrophy() { return Factory_Localize::Get("NOT_ENOUGH_TROPHY"); }
  static std::string MsgNotEnoughMoneyToBuy() { return Factory_Localize::Get("NOT_ENOUGH_MONEY"); }
  static std::string MsgShopBoostRestockTimer(Value time) {
    return Factory_Localize::Get("SHOP_BOOST_RESTOCK_TIMER", {time});
  }
  static std::string MsgButtonRestock() { return Factory_Localize::Get("BUTTON_RESTOCK"); }
  static std::string MsgOutOfStock() { return Factory_Localize::Get("SHOP_OUT_OF_STOCK"); }
  static std::string MsgNoAvailableSlot() { return Factory_Localize::Get("BAG_FULL"); }
  static std::string MsgTreadmillNoSlot() { return Factory_Localize::Get("TREADMILL_NO_SLOT"); }
  static std::string MsgReceiveGem(Value amount) {
    return Factory_Localize::Get("RECEIVE_GEM", {amount});
  }
  static std::string MsgReceiveEntrophy(Value amount) {
    return Factory_Localize::Get("RECEIVE_TROPHY", {amount});
  }
  static std::string MsgReceiveEntrophyX2(Value amount) {
    return Factory_Localize::Get("RECEIVE_TROPHY_X2", {amount});
  }
  static std::string MsgReceiveWeapon(Value weaponName) {
    return Factory_Localize::Get("RECEIVE_WEAPON", {weaponName});
  }
  static std::string MsgReceiveBuff(Value skinName) {
    return Factory_Localize::Get("RECEIVE_SKIN", {skinName});
  }
  static std::string MsgPurchaseSuccess() { return Factory_Localize::Get("PURCHASE_SUCCESS"); }
  static std::string MsgZtlBossDefeated() { return Factory_Localize::Get("ZTL_BOSS_DEFEATED"); }
  static std::string MsgNoInternetTitle() { return Factory_Localize::Get("NO_INTERNET_TITLE"); }
  static std::string MsgNoInternetMessage() { return Factory_Localize::Get("NO_INTERNET_MESSAGE"); }
  static std::string MsgNoInternetTryAgain() {
    return Factory_Localize::Get("NO_INTERNET_TRY_AGAIN");
  }
  static std::string MsgNoInternetReconnecting() {
    return Factory_Localize::Get("NO_INTERNET_RECONNECTING");
  }
  static std::string MsgShopOpening() { return Factory_Localize::Get("SHOP_ALREADY_OPEN"); }
  static std::string MsgEventTreadmillSpawn(Value name, Value minutes) {
    return Factory_Localize::Get("EVENT_TREADMILL_SPAWN", {name, minutes});
  }
  static std::string MsgEventExpActive(Value multiplier, Value minutes) {
    return Factory_Localize::Get("EVENT_EXP_ACTIVE", {multiplier, minutes});
  }
  static std::string MsgRebirthSuccess(Value multiplier) {
    return Factory_Localize::Get("REBIRTH_SUCCESS", {multiplier});
  }
  static std::string MsgWorldLevelRequired(Value level) {
    return Factory_Localize::Get("WORLD_LEVEL_REQUIRED", {level});
  }
  static std::string MsgTutorialComplete() { return Factory_Localize::Get("TUTORIAL_COMPLETE"); }
  static std::string MsgShopCupLeftToday(Value left, Value max) {
    return Factory_Localize::Get("SHOP_CUP_LEFT_TODAY", {left, max});
  }
  static std::string MsgTrailSpeedBoost(Value multiplier) {
    return Factory_Localize::Get("TRAIL_SPEED_BOOST", {multiplier});
  }
  static std::string MsgPaintInkMoneyPerStep(Value money) {
    return Factory_Localize::Get("PAINT_INK_MONEY_PER_STEP", {money});
  }
  static std::string MsgAddWorker(Value count) {
    return Factory_Localize::Get("ADD_WORKER", {count});
  }
  static std::string MsgWorkerFullNeedRebirth() {
    return Factory_Localize::Get("WORKER_FULL_NEED_REBIRTH");
  }
  static std::string MsgWorkerCount(Value owned, Value limit) {
    return Factory_Localize::Get("WORKER_COUNT", {owned, limit});
  }
  static std::string MsgPkbTutorialPaintProgress(Value current, Value target) {
    return Factory_Localize::Get("PKB_TUTORIAL_PAINT_PROGRESS", {current, target});
  }
  static std::string MsgPkbTutorialBuyPaint() {
    return Factory_Localize::Get("PKB_TUTORIAL_BUY_PAINT");
  }
  static std::string MsgPkbTutorialRefillPaint() {
    return Factory_Localize::Get("PKB_TUTORIAL_REFILL_PAINT");
  }
  static std::string MsgPkbTutorialBuyWorker() {
    return Factory_Localize::Get("PKB_TUTORIAL_BUY_WORKER");
  }
  static std::string MsgPkbTutorialBuyLand() {
    return Factory_Localize::Get("PKB_TUTORIAL_BUY_LAND");
  }
  static std::string MsgPkbTutorialBuyUpgrade() {
    return Factory_Localize::Get("PKB_TUTORIAL_BUY_UPGRADE");
  }
  static std::string MsgPaintRebirthMoneyMultiplier(Value multiplier) {
    return Factory_Localize::Get("PAINT_REBIRTH_MONEY_MULTIPLIER", {multiplier});
  }
  static std::string MsgPaintRebirthProgress(Value current, Value required) {
    return Factory_Localize::Get("PAINT_REBIRTH_PROGRESS", {current, required});
  }
  static std::string MsgPaintRebirthSuccess(Value multiplier, Value workerBonus) {
    return Factory_Localize::Get("PAINT_REBIRTH_SUCCESS", {multiplier, workerBonus});
  }
  static std::string MsgZtlLevel(Value level) {
    return Factory_Localize::Get("ZTL_LEVEL", {level});
  }
  static std::string MsgZtlMaxSpeed(Value value) {
    return Factory_Localize::Get("ZTL_MAX_SPEED", {value});
  }
  static std::string MsgZtlRebirthMax() { return Factory_Localize::Get("ZTL_REBIRTH_MAX"); }
  static std::string MsgDailyLoginJackpotSpin(Value count) {
    return Factory_Localize::Get("DAILY_LOGIN_JACKPOT_SPIN", {count});
  }
  static std::string MsgZtlSpeedBoost(Value multiplier) {
    return Factory_Localize::Get("ZTL_SPEED_BOOST", {multiplier});
  }
  static std::string MsgZtlRun() { return Factory_Localize::Get("ZTL_RUN"); }
  static std::string MsgZtlRemain(Value time) {
    return Factory_Localize::Get("ZTL_REMAIN", {time});
  }
  static std::string MsgZtlEventActive(Value label, Value time) {
    return Factory_Localize::Get("ZTL_EVENT_ACTIVE", {label, time});
  }
  static std::string MsgZtlMinigameEventAppeared(Value modeName) {
    return Factory_Localize::Get("ZTL_MINIGAME_EVENT_APPEARED", {modeName});
  }
  static std::string MsgZtlMinigameEventStartingIn(Value modeName, Value time) {
    return Factory_Localize::Get("ZTL_MINIGAME_EVENT_STARTING_IN", {modeName, time});
  }
  static std::string MsgZtlMinigameEventOpenCountdown(Value modeName, Value time) {
    return Factory_Localize::Get("ZTL_MINIGAME_EVENT_OPEN_COUNTDOWN", {modeName, time});
  }
  static std::string MsgZtlMinigameEventTotalCollected(Value amount) {
    return Factory_Localize::Get("ZTL_MINIGAME_EVENT_TOTAL_COLLECTED", {amount});
  }
  static std::string MsgButtonContinue() { return Factory_Localize::Get("BUTTON_CONTINUE"); }
  static std::string MsgZtlRebirthProgress(Value level, Value levelRequired) {
    return Factory_Localize::Get("ZTL_REBIRTH_PROGRESS", {level, levelRequired});
  }
  static std::string MsgResultReviveStageQuestion(Value stage) {
    return Factory_Localize::Get("RESULT_REVIVE_STAGE_QUESTION", {stage});
  }
  static std::string MsgResultReviveStageNotification(Value stage) {
    return Factory_Localize::Get("RESULT_REVIVE_STAGE_NOTIFICATION", {stage});
  }
  static std::string MsgShopCupValue(Value value) {
    return Factory_Localize::Get("SHOP_CUP_VALUE", {value});
  }
  static std::string MsgShopBoostOwnedTitle(Value count) {
    return Factory_Localize::Get("SHOP_BOOST_OWNED_TITLE", {count});
  }
  static std::string MsgShopBoostEquippedTitle(Value equipped, Value capacity) {
    return Factory_Localize::Get("SHOP_BOOST_EQUIPPED_TITLE", {equipped, capacity});
  }
  static std::string MsgShopBoostValue(Value value) {
    return Factory_Localize::Get("SHOP_BOOST_VALUE", {value});
  }
  static std::string MsgZtlWorldTitle(Value world) {
    return Factory_Localize::Get("ZTL_WORLD_TITLE", {world});
  }
  static std::string MsgZtlWorldRequired(Value level) {
    return Factory_Localize::Get("ZTL_WORLD_REQUIRED", {level});
  }
  static std::string MsgLevelShort(Value level) {
    return Factory_Localize::Get("LEVEL_SHORT", {level});
  }
  static std::string MsgZtlWorldTeleportTitle() {
    return Factory_Localize::Get("ZTL_WORLD_TELEPORT_TITLE");
  }
};

}  // namespace Game
