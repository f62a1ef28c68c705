#pragma once

#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/localize_key.h"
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

  static std::string MsgReviveCheckpoint() {
    return Factory_Localize::Get(LocalizeKey::ReviveCheckpoint);
  }
  static std::string MsgReviveSkipCheckpoint() {
    return Factory_Localize::Get(LocalizeKey::SkipCheckpoint);
  }
  static std::string MsgWatchAdsFail() { return Factory_Localize::Get(LocalizeKey::AdsWatchFail); }
  static std::string MsgWatchAdsSuccess() {
    return Factory_Localize::Get(LocalizeKey::AdsWatchSuccess);
  }
  static std::string MsgWeaponElsewhere() {
    return Factory_Localize::Get("Yours in the snake and camouflage towers");
  }
  static std::string MsgNothingIsSaved() {
    return Factory_Localize::Get("Your progress can't be saved. Is the disk full?");
  }
  static std::string MsgNotEnoughGem() { return Factory_Localize::Get(LocalizeKey::NotEnoughGem); }
  static std::string MsgNotEnoughEntrophy() {
    return Factory_Localize::Get(LocalizeKey::NotEnoughTrophy);
  }
  static std::string MsgNotEnoughMoneyToBuy() {
    return Factory_Localize::Get(LocalizeKey::NotEnoughMoney);
  }
  static std::string MsgShopBoostRestockTimer(Value time) {
    return Factory_Localize::Get(LocalizeKey::ShopBoostRestockTimer, {time});
  }
  static std::string MsgButtonRestock() {
    return Factory_Localize::Get(LocalizeKey::ButtonRestock);
  }
  static std::string MsgOutOfStock() { return Factory_Localize::Get(LocalizeKey::ShopOutOfStock); }
  static std::string MsgNoAvailableSlot() { return Factory_Localize::Get(LocalizeKey::BagFull); }
  static std::string MsgTreadmillNoSlot() {
    return Factory_Localize::Get(LocalizeKey::TreadmillNoSlot);
  }
  static std::string MsgReceiveGem(Value amount) {
    return Factory_Localize::Get(LocalizeKey::ReceiveGem, {amount});
  }
  static std::string MsgReceiveEntrophy(Value amount) {
    return Factory_Localize::Get(LocalizeKey::ReceiveTrophy, {amount});
  }
  static std::string MsgReceiveEntrophyX2(Value amount) {
    return Factory_Localize::Get(LocalizeKey::ReceiveTrophyX2, {amount});
  }
  static std::string MsgReceiveWeapon(Value weaponName) {
    return Factory_Localize::Get(LocalizeKey::ReceiveWeapon, {weaponName});
  }
  static std::string MsgReceiveBuff(Value skinName) {
    return Factory_Localize::Get(LocalizeKey::ReceiveSkin, {skinName});
  }
  static std::string MsgReceiveOwned(Value name) {
    return Factory_Localize::Get(LocalizeKey::ReceiveOwned, {name});
  }
  static std::string MsgPurchaseSuccess() {
    return Factory_Localize::Get(LocalizeKey::PurchaseSuccess);
  }
  static std::string MsgZtlBossDefeated() {
    return Factory_Localize::Get(LocalizeKey::ZtlBossDefeated);
  }
  static std::string MsgNoInternetTitle() {
    return Factory_Localize::Get(LocalizeKey::NoInternetTitle);
  }
  static std::string MsgNoInternetMessage() {
    return Factory_Localize::Get(LocalizeKey::NoInternetMessage);
  }
  static std::string MsgNoInternetTryAgain() {
    return Factory_Localize::Get(LocalizeKey::NoInternetTryAgain);
  }
  static std::string MsgNoInternetReconnecting() {
    return Factory_Localize::Get(LocalizeKey::NoInternetReconnecting);
  }
  static std::string MsgShopOpening() {
    return Factory_Localize::Get(LocalizeKey::ShopAlreadyOpen);
  }
  static std::string MsgEventTreadmillSpawn(Value name, Value minutes) {
    return Factory_Localize::Get(LocalizeKey::EventTreadmillSpawn, {name, minutes});
  }
  static std::string MsgEventExpActive(Value multiplier, Value minutes) {
    return Factory_Localize::Get(LocalizeKey::EventExpActive, {multiplier, minutes});
  }
  static std::string MsgRebirthSuccess(Value multiplier) {
    return Factory_Localize::Get(LocalizeKey::RebirthSuccess, {multiplier});
  }
  static std::string MsgWorldLevelRequired(Value level) {
    return Factory_Localize::Get(LocalizeKey::WorldLevelRequired, {level});
  }
  static std::string MsgTutorialComplete() {
    return Factory_Localize::Get(LocalizeKey::TutorialComplete);
  }
  static std::string MsgShopCupLeftToday(Value left, Value max) {
    return Factory_Localize::Get(LocalizeKey::ShopCupLeftToday, {left, max});
  }
  static std::string MsgTrailSpeedBoost(Value multiplier) {
    return Factory_Localize::Get(LocalizeKey::TrailSpeedBoost, {multiplier});
  }
  static std::string MsgPaintInkMoneyPerStep(Value money) {
    return Factory_Localize::Get(LocalizeKey::PaintInkMoneyPerStep, {money});
  }
  static std::string MsgAddWorker(Value count) {
    return Factory_Localize::Get(LocalizeKey::AddWorker, {count});
  }
  static std::string MsgWorkerFullNeedRebirth() {
    return Factory_Localize::Get(LocalizeKey::WorkerFullNeedRebirth);
  }
  static std::string MsgWorkerCount(Value owned, Value limit) {
    return Factory_Localize::Get(LocalizeKey::WorkerCount, {owned, limit});
  }
  static std::string MsgPkbTutorialPaintProgress(Value current, Value target) {
    return Factory_Localize::Get(LocalizeKey::PkbTutorialPaintProgress, {current, target});
  }
  static std::string MsgPkbTutorialBuyPaint() {
    return Factory_Localize::Get(LocalizeKey::PkbTutorialBuyPaint);
  }
  static std::string MsgPkbTutorialRefillPaint() {
    return Factory_Localize::Get(LocalizeKey::PkbTutorialRefillPaint);
  }
  static std::string MsgPkbTutorialBuyWorker() {
    return Factory_Localize::Get(LocalizeKey::PkbTutorialBuyWorker);
  }
  static std::string MsgPkbTutorialBuyLand() {
    return Factory_Localize::Get(LocalizeKey::PkbTutorialBuyLand);
  }
  static std::string MsgPkbTutorialBuyUpgrade() {
    return Factory_Localize::Get(LocalizeKey::PkbTutorialBuyUpgrade);
  }
  static std::string MsgPaintRebirthMoneyMultiplier(Value multiplier) {
    return Factory_Localize::Get(LocalizeKey::PaintRebirthMoneyMultiplier, {multiplier});
  }
  static std::string MsgPaintRebirthProgress(Value current, Value required) {
    return Factory_Localize::Get(LocalizeKey::PaintRebirthProgress, {current, required});
  }
  static std::string MsgPaintRebirthSuccess(Value multiplier, Value workerBonus) {
    return Factory_Localize::Get(LocalizeKey::PaintRebirthSuccess, {multiplier, workerBonus});
  }
  static std::string MsgZtlLevel(Value level) {
    return Factory_Localize::Get(LocalizeKey::ZtlLevel, {level});
  }
  static std::string MsgZtlStepBonusLowered(Value bonus, Value cups, Value lostBonus) {
    return Factory_Localize::Get(LocalizeKey::ZtlStepBonusLowered, {bonus, cups, lostBonus});
  }
  static std::string MsgZtlMaxSpeed(Value value) {
    return Factory_Localize::Get(LocalizeKey::ZtlMaxSpeed, {value});
  }
  static std::string MsgZtlRebirthMax() {
    return Factory_Localize::Get(LocalizeKey::ZtlRebirthMax);
  }
  static std::string MsgDailyLoginJackpotSpin(Value count) {
    return Factory_Localize::Get(LocalizeKey::DailyLoginJackpotSpin, {count});
  }
  static std::string MsgZtlSpeedBoost(Value multiplier) {
    return Factory_Localize::Get(LocalizeKey::ZtlSpeedBoost, {multiplier});
  }
  static std::string MsgZtlRun() { return Factory_Localize::Get(LocalizeKey::ZtlRun); }
  static std::string MsgZtlRemain(Value time) {
    return Factory_Localize::Get(LocalizeKey::ZtlRemain, {time});
  }
  static std::string MsgZtlEventActive(Value label, Value time) {
    return Factory_Localize::Get(LocalizeKey::ZtlEventActive, {label, time});
  }
  static std::string MsgZtlMinigameEventAppeared(Value modeName) {
    return Factory_Localize::Get(LocalizeKey::ZtlMinigameEventAppeared, {modeName});
  }
  static std::string MsgZtlMinigameEventStartingIn(Value modeName, Value time) {
    return Factory_Localize::Get(LocalizeKey::ZtlMinigameEventStartingIn, {modeName, time});
  }
  static std::string MsgZtlMinigameEventOpenCountdown(Value modeName, Value time) {
    return Factory_Localize::Get(LocalizeKey::ZtlMinigameEventOpenCountdown, {modeName, time});
  }
  static std::string MsgZtlMinigameEventTotalCollected(Value amount) {
    return Factory_Localize::Get(LocalizeKey::ZtlMinigameEventTotalCollected, {amount});
  }
  static std::string MsgButtonContinue() {
    return Factory_Localize::Get(LocalizeKey::ButtonContinue);
  }
  static std::string MsgZtlRebirthProgress(Value level, Value levelRequired) {
    return Factory_Localize::Get(LocalizeKey::ZtlRebirthProgress, {level, levelRequired});
  }
  static std::string MsgResultReviveStageQuestion(Value stage) {
    return Factory_Localize::Get(LocalizeKey::ResultReviveStageQuestion, {stage});
  }
  static std::string MsgResultReviveStageNotification(Value stage) {
    return Factory_Localize::Get(LocalizeKey::ResultReviveStageNotification, {stage});
  }
  static std::string MsgShopCupValue(Value value) {
    return Factory_Localize::Get(LocalizeKey::ShopCupValue, {value});
  }
  static std::string MsgShopBoostOwnedTitle(Value count) {
    return Factory_Localize::Get(LocalizeKey::ShopBoostOwnedTitle, {count});
  }
  static std::string MsgShopBoostEquippedTitle(Value equipped, Value capacity) {
    return Factory_Localize::Get(LocalizeKey::ShopBoostEquippedTitle, {equipped, capacity});
  }
  static std::string MsgShopBoostValue(Value value) {
    return Factory_Localize::Get(LocalizeKey::ShopBoostValue, {value});
  }
  static std::string MsgZtlWorldTitle(Value world) {
    return Factory_Localize::Get(LocalizeKey::ZtlWorldTitle, {world});
  }
  static std::string MsgZtlWorldRequired(Value level) {
    return Factory_Localize::Get(LocalizeKey::ZtlWorldRequired, {level});
  }
  static std::string MsgLevelShort(Value level) {
    return Factory_Localize::Get(LocalizeKey::LevelShort, {level});
  }
  static std::string MsgZtlWorldTeleportTitle() {
    return Factory_Localize::Get(LocalizeKey::ZtlWorldTeleportTitle);
  }
};

}  // namespace Game
