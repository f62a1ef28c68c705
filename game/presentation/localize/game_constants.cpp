/*
 * Gives the game its shared layer numbers and its messages in the player's language. Layers are
 * looked up by name when first asked for, and the number is then kept in s_layers. Messages are
 * not kept: they are fetched from Factory_Localize at the time of the call, so a text that a
 * caller holds on to stays in the old language after a change. Values go along as a list, in the
 * order that the translations count on.
 */
#include "game/presentation/localize/game_constants.h"

#include "engine/core/run_static.h"
#include "engine/core/utf8.h"
#include "engine/scene/layers.h"
#include "game/presentation/localize/localize_key.h"

namespace Game {

namespace {

// A layer's number. As long as the project lacks the layer, it is looked up again.
struct KnownLayer {
  // Any negative number means not found so far, since 0 is a valid layer.
  int number = -1;

  // The name is tried first, and other just when that fails. A fallback number of 0 or more is
  // kept as well, and from then on the name is not looked up again.
  int Find(const char* name, int (*other)() = nullptr) {
    if (number < 0) number = Layers::Find(name);
    if (number < 0 && other) number = other();
    return number;
  }
};
// One entry per layer, because an entry that has its number returns it whatever name it is given.
struct KnownLayers {
  KnownLayer standard, character, characterInvisible, gacha, raycast, decoration, ignoreWall;
};
RunStatic<KnownLayers> s_layers;

}  // namespace

// Has no fallback, as it is itself the fallback of LayerDecoration and IgnoreWall. If it gives -1,
// those two stay at -1 as well and try again at their next call.
int GameConstants::LayerDefault() { return s_layers->standard.Find("Default"); }
// Check for -1 before shifting by this number to make a layer mask: a shift by a negative count is
// undefined in C++.
int GameConstants::LayerCharacter() { return s_layers->character.Find("Character"); }
int GameConstants::LayerCharacterInvisible() {
  return s_layers->characterInvisible.Find("Character_Invisible");
}
int GameConstants::LayerGacha() { return s_layers->gacha.Find("Gacha"); }
int GameConstants::LayerRaycast() { return s_layers->raycast.Find("Raycast"); }
// If the project lacks Decoration and Default is layer 0, this gives 0 and keeps it.
int GameConstants::LayerDecoration() {
  return s_layers->decoration.Find("Decoration", &LayerDefault);
}
// The space belongs to the name that is looked up, while Character_Invisible is written with an
// underscore.
int GameConstants::IgnoreWall() { return s_layers->ignoreWall.Find("Ignore Wall", &LayerDefault); }

// The key is "RANKING_" and the enum's text in capitals, so a new ranking needs a table entry of
// that form. A value without a text gives an empty string, so the bare "RANKING_" is not shown as
// if it were a message.
std::string GameConstants::MsgRankingName(Ranking_Type ranking) {
  std::string_view name = EnumText(ranking);
  return name.empty() ? "" : Factory_Localize::Get("RANKING_" + Utf8::ToUpper(name));
}

// A misspelled LocalizeKey constant does not compile, whereas a wrong key written as a literal
// would first be noticed on the screen.
std::string GameConstants::MsgReviveCheckpoint() {
  return Factory_Localize::Get(LocalizeKey::ReviveCheckpoint);
}
std::string GameConstants::MsgReviveSkipCheckpoint() {
  return Factory_Localize::Get(LocalizeKey::SkipCheckpoint);
}
std::string GameConstants::MsgWatchAdsFail() {
  return Factory_Localize::Get(LocalizeKey::AdsWatchFail);
}
std::string GameConstants::MsgWatchAdsSuccess() {
  return Factory_Localize::Get(LocalizeKey::AdsWatchSuccess);
}
// The English sentence is itself the key, so it is what the player reads when the table has no
// entry. Changing a single character here makes it another key and cuts it off from its
// translations.
std::string GameConstants::MsgWeaponElsewhere() {
  return Factory_Localize::Get("Yours in the snake and camouflage towers");
}
// The sentence is the key here too, with its apostrophe and question mark.
std::string GameConstants::MsgNothingIsSaved() {
  return Factory_Localize::Get("Your progress can't be saved. Is the disk full?");
}
std::string GameConstants::MsgNotEnoughGem() {
  return Factory_Localize::Get(LocalizeKey::NotEnoughGem);
}
// Takes the trophy text, as do the two receive messages for Entrophy below.
std::string GameConstants::MsgNotEnoughEntrophy() {
  return Factory_Localize::Get(LocalizeKey::NotEnoughTrophy);
}
std::string GameConstants::MsgNotEnoughMoneyToBuy() {
  return Factory_Localize::Get(LocalizeKey::NotEnoughMoney);
}
// The time is not formatted here, so it has to come in the form that the player should read.
std::string GameConstants::MsgShopBoostRestockTimer(Value time) {
  return Factory_Localize::Get(LocalizeKey::ShopBoostRestockTimer, {time});
}
std::string GameConstants::MsgButtonRestock() {
  return Factory_Localize::Get(LocalizeKey::ButtonRestock);
}
std::string GameConstants::MsgOutOfStock() {
  return Factory_Localize::Get(LocalizeKey::ShopOutOfStock);
}
// Shows the BagFull text. The treadmill has a key of its own below, so the two can be worded
// differently.
std::string GameConstants::MsgNoAvailableSlot() {
  return Factory_Localize::Get(LocalizeKey::BagFull);
}
std::string GameConstants::MsgTreadmillNoSlot() {
  return Factory_Localize::Get(LocalizeKey::TreadmillNoSlot);
}
std::string GameConstants::MsgReceiveGem(Value amount) {
  return Factory_Localize::Get(LocalizeKey::ReceiveGem, {amount});
}
std::string GameConstants::MsgReceiveEntrophy(Value amount) {
  return Factory_Localize::Get(LocalizeKey::ReceiveTrophy, {amount});
}
// Nothing is doubled here: if 5 became 10 and the text should say 10, the caller passes 10.
std::string GameConstants::MsgReceiveEntrophyX2(Value amount) {
  return Factory_Localize::Get(LocalizeKey::ReceiveTrophyX2, {amount});
}
// The name is inserted as it comes, so it has to be translated before the call.
std::string GameConstants::MsgReceiveWeapon(Value weaponName) {
  return Factory_Localize::Get(LocalizeKey::ReceiveWeapon, {weaponName});
}
// Fills the ReceiveSkin text, so the argument is the name of a skin.
std::string GameConstants::MsgReceiveBuff(Value skinName) {
  return Factory_Localize::Get(LocalizeKey::ReceiveSkin, {skinName});
}
std::string GameConstants::MsgReceiveOwned(Value name) {
  return Factory_Localize::Get(LocalizeKey::ReceiveOwned, {name});
}
std::string GameConstants::MsgPurchaseSuccess() {
  return Factory_Localize::Get(LocalizeKey::PurchaseSuccess);
}
std::string GameConstants::MsgZtlBossDefeated() {
  return Factory_Localize::Get(LocalizeKey::ZtlBossDefeated);
}
std::string GameConstants::MsgNoInternetTitle() {
  return Factory_Localize::Get(LocalizeKey::NoInternetTitle);
}
std::string GameConstants::MsgNoInternetMessage() {
  return Factory_Localize::Get(LocalizeKey::NoInternetMessage);
}
std::string GameConstants::MsgNoInternetTryAgain() {
  return Factory_Localize::Get(LocalizeKey::NoInternetTryAgain);
}
std::string GameConstants::MsgNoInternetReconnecting() {
  return Factory_Localize::Get(LocalizeKey::NoInternetReconnecting);
}
std::string GameConstants::MsgShopOpening() {
  return Factory_Localize::Get(LocalizeKey::ShopAlreadyOpen);
}
// Both arguments have the same type, so the compiler does not notice when name and minutes are
// swapped.
std::string GameConstants::MsgEventTreadmillSpawn(Value name, Value minutes) {
  return Factory_Localize::Get(LocalizeKey::EventTreadmillSpawn, {name, minutes});
}
// Nothing is converted: for ten minutes, a caller that counts in seconds passes 10 and not 600.
std::string GameConstants::MsgEventExpActive(Value multiplier, Value minutes) {
  return Factory_Localize::Get(LocalizeKey::EventExpActive, {multiplier, minutes});
}
std::string GameConstants::MsgRebirthSuccess(Value multiplier) {
  return Factory_Localize::Get(LocalizeKey::RebirthSuccess, {multiplier});
}
std::string GameConstants::MsgWorldLevelRequired(Value level) {
  return Factory_Localize::Get(LocalizeKey::WorldLevelRequired, {level});
}
std::string GameConstants::MsgTutorialComplete() {
  return Factory_Localize::Get(LocalizeKey::TutorialComplete);
}
std::string GameConstants::MsgShopCupLeftToday(Value left, Value max) {
  return Factory_Localize::Get(LocalizeKey::ShopCupLeftToday, {left, max});
}
// No "x" or percent sign is added here; it has to be in the translation or in the argument.
std::string GameConstants::MsgTrailSpeedBoost(Value multiplier) {
  return Factory_Localize::Get(LocalizeKey::TrailSpeedBoost, {multiplier});
}
std::string GameConstants::MsgPaintInkMoneyPerStep(Value money) {
  return Factory_Localize::Get(LocalizeKey::PaintInkMoneyPerStep, {money});
}
// The same key serves every count, so no singular or plural is chosen here.
std::string GameConstants::MsgAddWorker(Value count) {
  return Factory_Localize::Get(LocalizeKey::AddWorker, {count});
}
std::string GameConstants::MsgWorkerFullNeedRebirth() {
  return Factory_Localize::Get(LocalizeKey::WorkerFullNeedRebirth);
}
std::string GameConstants::MsgWorkerCount(Value owned, Value limit) {
  return Factory_Localize::Get(LocalizeKey::WorkerCount, {owned, limit});
}
// current is not capped at target: 12 of 10 would be passed on just so.
std::string GameConstants::MsgPkbTutorialPaintProgress(Value current, Value target) {
  return Factory_Localize::Get(LocalizeKey::PkbTutorialPaintProgress, {current, target});
}
std::string GameConstants::MsgPkbTutorialBuyPaint() {
  return Factory_Localize::Get(LocalizeKey::PkbTutorialBuyPaint);
}
std::string GameConstants::MsgPkbTutorialRefillPaint() {
  return Factory_Localize::Get(LocalizeKey::PkbTutorialRefillPaint);
}
std::string GameConstants::MsgPkbTutorialBuyWorker() {
  return Factory_Localize::Get(LocalizeKey::PkbTutorialBuyWorker);
}
std::string GameConstants::MsgPkbTutorialBuyLand() {
  return Factory_Localize::Get(LocalizeKey::PkbTutorialBuyLand);
}
std::string GameConstants::MsgPkbTutorialBuyUpgrade() {
  return Factory_Localize::Get(LocalizeKey::PkbTutorialBuyUpgrade);
}
std::string GameConstants::MsgPaintRebirthMoneyMultiplier(Value multiplier) {
  return Factory_Localize::Get(LocalizeKey::PaintRebirthMoneyMultiplier, {multiplier});
}
std::string GameConstants::MsgPaintRebirthProgress(Value current, Value required) {
  return Factory_Localize::Get(LocalizeKey::PaintRebirthProgress, {current, required});
}
// Needs the worker bonus as a second argument, unlike MsgRebirthSuccess, which takes the
// multiplier alone.
std::string GameConstants::MsgPaintRebirthSuccess(Value multiplier, Value workerBonus) {
  return Factory_Localize::Get(LocalizeKey::PaintRebirthSuccess, {multiplier, workerBonus});
}
std::string GameConstants::MsgZtlLevel(Value level) {
  return Factory_Localize::Get(LocalizeKey::ZtlLevel, {level});
}
// lostBonus is not worked out from the other two, so the caller has to supply all three in step
// with each other.
std::string GameConstants::MsgZtlStepBonusLowered(Value bonus, Value cups, Value lostBonus) {
  return Factory_Localize::Get(LocalizeKey::ZtlStepBonusLowered, {bonus, cups, lostBonus});
}
std::string GameConstants::MsgZtlMaxSpeed(Value value) {
  return Factory_Localize::Get(LocalizeKey::ZtlMaxSpeed, {value});
}
std::string GameConstants::MsgZtlRebirthMax() {
  return Factory_Localize::Get(LocalizeKey::ZtlRebirthMax);
}
std::string GameConstants::MsgDailyLoginJackpotSpin(Value count) {
  return Factory_Localize::Get(LocalizeKey::DailyLoginJackpotSpin, {count});
}
// Has a key apart from TrailSpeedBoost, so a change to one text leaves the other as it is.
std::string GameConstants::MsgZtlSpeedBoost(Value multiplier) {
  return Factory_Localize::Get(LocalizeKey::ZtlSpeedBoost, {multiplier});
}
std::string GameConstants::MsgZtlRun() { return Factory_Localize::Get(LocalizeKey::ZtlRun); }
// The string holds the time of this one call, so a running countdown has to fetch it again for
// each new value.
std::string GameConstants::MsgZtlRemain(Value time) {
  return Factory_Localize::Get(LocalizeKey::ZtlRemain, {time});
}
std::string GameConstants::MsgZtlEventActive(Value label, Value time) {
  return Factory_Localize::Get(LocalizeKey::ZtlEventActive, {label, time});
}
std::string GameConstants::MsgZtlMinigameEventAppeared(Value modeName) {
  return Factory_Localize::Get(LocalizeKey::ZtlMinigameEventAppeared, {modeName});
}
// The mode's name comes first in the event messages that take one, and the time follows it.
std::string GameConstants::MsgZtlMinigameEventStartingIn(Value modeName, Value time) {
  return Factory_Localize::Get(LocalizeKey::ZtlMinigameEventStartingIn, {modeName, time});
}
std::string GameConstants::MsgZtlMinigameEventOpenCountdown(Value modeName, Value time) {
  return Factory_Localize::Get(LocalizeKey::ZtlMinigameEventOpenCountdown, {modeName, time});
}
std::string GameConstants::MsgZtlMinigameEventTotalCollected(Value amount) {
  return Factory_Localize::Get(LocalizeKey::ZtlMinigameEventTotalCollected, {amount});
}
std::string GameConstants::MsgButtonContinue() {
  return Factory_Localize::Get(LocalizeKey::ButtonContinue);
}
std::string GameConstants::MsgZtlRebirthProgress(Value level, Value levelRequired) {
  return Factory_Localize::Get(LocalizeKey::ZtlRebirthProgress, {level, levelRequired});
}
// The stage is shown as passed, so a caller that counts from 0 adds 1 first.
std::string GameConstants::MsgResultReviveStageQuestion(Value stage) {
  return Factory_Localize::Get(LocalizeKey::ResultReviveStageQuestion, {stage});
}
std::string GameConstants::MsgResultReviveStageNotification(Value stage) {
  return Factory_Localize::Get(LocalizeKey::ResultReviveStageNotification, {stage});
}
std::string GameConstants::MsgShopCupValue(Value value) {
  return Factory_Localize::Get(LocalizeKey::ShopCupValue, {value});
}
std::string GameConstants::MsgShopBoostOwnedTitle(Value count) {
  return Factory_Localize::Get(LocalizeKey::ShopBoostOwnedTitle, {count});
}
std::string GameConstants::MsgShopBoostEquippedTitle(Value equipped, Value capacity) {
  return Factory_Localize::Get(LocalizeKey::ShopBoostEquippedTitle, {equipped, capacity});
}
std::string GameConstants::MsgShopBoostValue(Value value) {
  return Factory_Localize::Get(LocalizeKey::ShopBoostValue, {value});
}
std::string GameConstants::MsgZtlWorldTitle(Value world) {
  return Factory_Localize::Get(LocalizeKey::ZtlWorldTitle, {world});
}
// Takes a level where MsgZtlWorldTitle takes a world. The compiler can't tell the two apart.
std::string GameConstants::MsgZtlWorldRequired(Value level) {
  return Factory_Localize::Get(LocalizeKey::ZtlWorldRequired, {level});
}
std::string GameConstants::MsgLevelShort(Value level) {
  return Factory_Localize::Get(LocalizeKey::LevelShort, {level});
}
std::string GameConstants::MsgZtlWorldTeleportTitle() {
  return Factory_Localize::Get(LocalizeKey::ZtlWorldTeleportTitle);
}

}  // namespace Game
