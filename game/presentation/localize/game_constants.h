/*
 * Offers shared names, layer numbers and messages as static members, so no object is needed.
 * Callers ask for a layer or a message at the moment they use it: the layer is found by its name
 * and the text is fetched in the current language. Arguments are passed as references to
 * TextArgument, and since they all have one type, their order is what gives them their meaning.
 */
#pragma once

#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/ranking_type.h"

namespace Game {

// Messages, scene names and layers that the whole game shares.
class GameConstants {
  using Value = const TextArgument&;

 public:
  // Has to match the scene's name letter for letter; the compiler can't notice when the scene is
  // renamed.
  static constexpr char SCENE_HOME[] = "Home";
  // A tag and not the layer: LayerDecoration has its own literal with the same word, so changing
  // this one does not affect it.
  static constexpr char TAG_DECORATION[] = "Decoration";

  // Layer numbers, -1 for a layer that the project does not have.
  static int LayerDefault();
  // Once found, the number is kept, so frequent calls don't repeat the search by name.
  static int LayerCharacter();
  static int LayerCharacterInvisible();
  static int LayerGacha();
  static int LayerRaycast();
  // After a fallback, a test for this layer also matches everything on the default layer.
  static int LayerDecoration();  // these two fall back to the default layer
  static int IgnoreWall();

  // Gives an empty string for a value without a text, whereas the messages below fall back to
  // their key.
  static std::string MsgRankingName(Ranking_Type ranking);

  static std::string MsgReviveCheckpoint();
  static std::string MsgReviveSkipCheckpoint();
  static std::string MsgWatchAdsFail();
  static std::string MsgWatchAdsSuccess();
  static std::string MsgWeaponElsewhere();
  static std::string MsgNothingIsSaved();
  static std::string MsgNotEnoughGem();
  static std::string MsgNotEnoughEntrophy();
  static std::string MsgNotEnoughMoneyToBuy();
  // A temporary argument is fine here, as it lives until the call is over.
  static std::string MsgShopBoostRestockTimer(Value time);
  static std::string MsgButtonRestock();
  static std::string MsgOutOfStock();
  static std::string MsgNoAvailableSlot();
  static std::string MsgTreadmillNoSlot();
  static std::string MsgReceiveGem(Value amount);
  static std::string MsgReceiveEntrophy(Value amount);
  static std::string MsgReceiveEntrophyX2(Value amount);
  static std::string MsgReceiveWeapon(Value weaponName);
  static std::string MsgReceiveBuff(Value skinName);
  static std::string MsgReceiveOwned(Value name);
  static std::string MsgPurchaseSuccess();
  static std::string MsgZtlBossDefeated();
  static std::string MsgNoInternetTitle();
  static std::string MsgNoInternetMessage();
  static std::string MsgNoInternetTryAgain();
  static std::string MsgNoInternetReconnecting();
  static std::string MsgShopOpening();
  static std::string MsgEventTreadmillSpawn(Value name, Value minutes);
  static std::string MsgEventExpActive(Value multiplier, Value minutes);
  static std::string MsgRebirthSuccess(Value multiplier);
  static std::string MsgWorldLevelRequired(Value level);
  static std::string MsgTutorialComplete();
  // The first number is what is left and not what was used: after 2 of 5, pass 3 and 5.
  static std::string MsgShopCupLeftToday(Value left, Value max);
  static std::string MsgTrailSpeedBoost(Value multiplier);
  static std::string MsgPaintInkMoneyPerStep(Value money);
  static std::string MsgAddWorker(Value count);
  static std::string MsgWorkerFullNeedRebirth();
  // Starts with what is owned, while MsgShopCupLeftToday starts with what is left.
  static std::string MsgWorkerCount(Value owned, Value limit);
  // The value reached comes before the goal, as it does in MsgPaintRebirthProgress and
  // MsgZtlRebirthProgress.
  static std::string MsgPkbTutorialPaintProgress(Value current, Value target);
  static std::string MsgPkbTutorialBuyPaint();
  static std::string MsgPkbTutorialRefillPaint();
  static std::string MsgPkbTutorialBuyWorker();
  static std::string MsgPkbTutorialBuyLand();
  static std::string MsgPkbTutorialBuyUpgrade();
  static std::string MsgPaintRebirthMoneyMultiplier(Value multiplier);
  static std::string MsgPaintRebirthProgress(Value current, Value required);
  static std::string MsgPaintRebirthSuccess(Value multiplier, Value workerBonus);
  static std::string MsgZtlLevel(Value level);
  static std::string MsgZtlStepBonusLowered(Value bonus, Value cups, Value lostBonus);
  static std::string MsgZtlMaxSpeed(Value value);
  static std::string MsgZtlRebirthMax();
  static std::string MsgDailyLoginJackpotSpin(Value count);
  static std::string MsgZtlSpeedBoost(Value multiplier);
  static std::string MsgZtlRun();
  static std::string MsgZtlRemain(Value time);
  static std::string MsgZtlEventActive(Value label, Value time);
  static std::string MsgZtlMinigameEventAppeared(Value modeName);
  static std::string MsgZtlMinigameEventStartingIn(Value modeName, Value time);
  static std::string MsgZtlMinigameEventOpenCountdown(Value modeName, Value time);
  static std::string MsgZtlMinigameEventTotalCollected(Value amount);
  static std::string MsgButtonContinue();
  static std::string MsgZtlRebirthProgress(Value level, Value levelRequired);
  static std::string MsgResultReviveStageQuestion(Value stage);
  static std::string MsgResultReviveStageNotification(Value stage);
  static std::string MsgShopCupValue(Value value);
  static std::string MsgShopBoostOwnedTitle(Value count);
  // With 2 of 4 places in use, pass 2 and then 4.
  static std::string MsgShopBoostEquippedTitle(Value equipped, Value capacity);
  static std::string MsgShopBoostValue(Value value);
  static std::string MsgZtlWorldTitle(Value world);
  static std::string MsgZtlWorldRequired(Value level);
  static std::string MsgLevelShort(Value level);
  static std::string MsgZtlWorldTeleportTitle();
};

}  // namespace Game
