/*
 * Names the keys under which the game looks up its texts and gathers them in one array for code
 * that has to walk through them. A key goes to Factory_Localize::Get, or into the _key field of a
 * text component, and is resolved there in the current language. Localize_Text::GetAllKeys copies
 * the array into a vector of strings, and the tests demand an English text for each entry. The
 * compiler checks the constant's name but not that a table has its string, and Get hands an
 * unknown key back unchanged, so a wrong string shows up on screen as itself.
 */
#pragma once

#include <array>

namespace Game {

// The keys of the game's texts.
struct LocalizeKey {
  // Each key is a char array with static storage and a terminating zero, so the pointer it turns
  // into stays valid for the whole run. Two keys compared with == compare addresses, not letters;
  // wrap one of them in a std::string_view for that. Static constexpr members are implicitly
  // inline, so sources can share this header without a separate definition.
  static constexpr char ReceiveTrophy[] = "RECEIVE_TROPHY";
  // The digit clings to the word before it, LEVEL5 and not LEVEL_5. The tests look for the string
  // in the table exactly as written, so a small difference like this one counts.
  static constexpr char Level5ChallengeHint[] = "LEVEL5_CHALLENGE_HINT";
  static constexpr char LevelRecommended[] = "LEVEL_RECOMMENDED";
  static constexpr char CameraZoomHint[] = "CAMERA_ZOOM_HINT";
  // A constant can be renamed with the compiler's help, its string can't. The string also stands
  // in the language tables and in the _key fields of text components, and a change has to reach
  // them together.
  static constexpr char ReviveCheckpoint[] = "REVIVE_CHECKPOINT";
  static constexpr char SkipCheckpoint[] = "SKIP_CHECKPOINT";
  static constexpr char AdsWatchFail[] = "ADS_WATCH_FAIL";
  static constexpr char AdsWatchSuccess[] = "ADS_WATCH_SUCCESS";
  static constexpr char NotEnoughGem[] = "NOT_ENOUGH_GEM";
  static constexpr char NotEnoughTrophy[] = "NOT_ENOUGH_TROPHY";
  static constexpr char NotEnoughMoney[] = "NOT_ENOUGH_MONEY";
  static constexpr char BuyPaint[] = "BUY_PAINT";
  static constexpr char PaintInkMoneyPerStep[] = "PAINT_INK_MONEY_PER_STEP";
  static constexpr char Workers[] = "WORKERS";
  static constexpr char AddWorker[] = "ADD_WORKER";
  static constexpr char WorkerFullNeedRebirth[] = "WORKER_FULL_NEED_REBIRTH";
  static constexpr char WorkerCount[] = "WORKER_COUNT";
  static constexpr char PkbTutorialPaintProgress[] = "PKB_TUTORIAL_PAINT_PROGRESS";
  static constexpr char PkbTutorialBuyPaint[] = "PKB_TUTORIAL_BUY_PAINT";
  static constexpr char PkbTutorialRefillPaint[] = "PKB_TUTORIAL_REFILL_PAINT";
  static constexpr char PkbTutorialBuyWorker[] = "PKB_TUTORIAL_BUY_WORKER";
  static constexpr char PkbTutorialBuyLand[] = "PKB_TUTORIAL_BUY_LAND";
  static constexpr char PkbTutorialBuyUpgrade[] = "PKB_TUTORIAL_BUY_UPGRADE";
  static constexpr char PaintRebirthMoneyMultiplier[] = "PAINT_REBIRTH_MONEY_MULTIPLIER";
  static constexpr char PaintRebirthProgress[] = "PAINT_REBIRTH_PROGRESS";
  static constexpr char PaintRebirthSuccess[] = "PAINT_REBIRTH_SUCCESS";
  static constexpr char PaintLessonBonus[] = "PAINT_LESSON_BONUS";
  static constexpr char BagFull[] = "BAG_FULL";
  static constexpr char TreadmillNoSlot[] = "TREADMILL_NO_SLOT";
  static constexpr char ReceiveGem[] = "RECEIVE_GEM";
  // This key and the next are two entries with their own texts, not two spellings of one. Mixing
  // them up compiles and shows the other text.
  static constexpr char ReceiveTrophyX2[] = "RECEIVE_TROPHY_X2";
  static constexpr char X2Trophy[] = "X2_TROPHY";
  static constexpr char ReceiveWeapon[] = "RECEIVE_WEAPON";
  static constexpr char ReceiveSkin[] = "RECEIVE_SKIN";
  static constexpr char ReceiveOwned[] = "RECEIVE_OWNED";
  static constexpr char PurchaseSuccess[] = "PURCHASE_SUCCESS";
  static constexpr char ShopAlreadyOpen[] = "SHOP_ALREADY_OPEN";
  static constexpr char EventTreadmillSpawn[] = "EVENT_TREADMILL_SPAWN";
  static constexpr char EventExpActive[] = "EVENT_EXP_ACTIVE";
  static constexpr char RebirthSuccess[] = "REBIRTH_SUCCESS";
  static constexpr char WorldLevelRequired[] = "WORLD_LEVEL_REQUIRED";
  static constexpr char SnakeAppearCountdown[] = "SNAKE_APPEAR_COUNTDOWN";
  static constexpr char SnakeDisappearCountdown[] = "SNAKE_DISAPPEAR_COUNTDOWN";
  static constexpr char SnakeElsewhereCountdown[] = "SNAKE_ELSEWHERE_COUNTDOWN";
  static constexpr char TutorialComplete[] = "TUTORIAL_COMPLETE";
  static constexpr char ShopCupLeftToday[] = "SHOP_CUP_LEFT_TODAY";
  static constexpr char TrailSpeedBoost[] = "TRAIL_SPEED_BOOST";
  // The constant's prefix isn't always part of its string: ButtonEquip is "EQUIP", while
  // ButtonContinue further down is "BUTTON_CONTINUE". Search the tables for the string, not for a
  // spelling derived from the name.
  static constexpr char ButtonEquip[] = "EQUIP";
  static constexpr char ButtonEquipped[] = "EQUIPPED";
  static constexpr char ButtonFree[] = "FREE";
  static constexpr char RateUsTitle[] = "RATE_US_TITLE";
  static constexpr char RateUsQuestion[] = "RATE_US_QUESTION";
  static constexpr char RateUsMessage[] = "RATE_US_MESSAGE";
  static constexpr char ZtlLevel[] = "ZTL_LEVEL";
  static constexpr char ZtlStepBonus[] = "ZTL_STEP_BONUS";
  static constexpr char ZtlTrophyRequired[] = "ZTL_TROPHY_REQUIRED";
  static constexpr char ZtlTrophyRequiredNone[] = "ZTL_TROPHY_REQUIRED_NONE";
  static constexpr char ZtlStepBonusLowered[] = "ZTL_STEP_BONUS_LOWERED";
  static constexpr char ZtlMaxSpeed[] = "ZTL_MAX_SPEED";
  static constexpr char ZtlSpeedBoost[] = "ZTL_SPEED_BOOST";
  static constexpr char ZtlRun[] = "ZTL_RUN";
  static constexpr char ZtlRemain[] = "ZTL_REMAIN";
  static constexpr char BoxEventRun[] = "BOX_EVENT_RUN";
  static constexpr char ZtlEventActive[] = "ZTL_EVENT_ACTIVE";
  static constexpr char ZtlMinigameEventAppeared[] = "ZTL_MINIGAME_EVENT_APPEARED";
  static constexpr char ZtlMinigameEventStartingIn[] = "ZTL_MINIGAME_EVENT_STARTING_IN";
  static constexpr char ZtlMinigameEventOpenCountdown[] = "ZTL_MINIGAME_EVENT_OPEN_COUNTDOWN";
  static constexpr char ZtlMinigameEventTotalCollected[] = "ZTL_MINIGAME_EVENT_TOTAL_COLLECTED";
  static constexpr char ButtonContinue[] = "BUTTON_CONTINUE";
  // Shares its plain string with whatever else asks for "REBIRTH", so a new wording appears in
  // those places too. RebirthSuccess and ZtlRebirthProgress are entries of their own and don't
  // follow it.
  static constexpr char ButtonRebirth[] = "REBIRTH";
  static constexpr char ButtonSkipRebirth[] = "SKIP_REBIRTH";
  // The English text is "Level {0}/{1}", so Get with the values 3 and 4 gives "Level 3/4".
  // Localize_Text_Format reads the values back out of a shown text by this English wording. If the
  // wording changes, texts written in the old one no longer match and stay untranslated.
  static constexpr char ZtlRebirthProgress[] = "ZTL_REBIRTH_PROGRESS";
  static constexpr char ZtlRebirthMax[] = "ZTL_REBIRTH_MAX";
  static constexpr char DailyLoginJackpotSpin[] = "DAILY_LOGIN_JACKPOT_SPIN";
  static constexpr char ButtonTeleport[] = "TELEPORT";
  static constexpr char ButtonSkip[] = "SKIP";
  // Here and in the next key BUTTON_ belongs to the string, unlike in the two above.
  static constexpr char ButtonOpen[] = "BUTTON_OPEN";
  static constexpr char ButtonRevive[] = "BUTTON_REVIVE";
  static constexpr char NoThanks[] = "NO_THANKS";
  static constexpr char ResultGoBack[] = "RESULT_GO_BACK";
  static constexpr char ResultYouWereKilled[] = "RESULT_YOU_WERE_KILLED";
  static constexpr char ResultReturnHighestSavePoint[] = "RESULT_RETURN_HIGHEST_SAVE_POINT";
  static constexpr char ResultReturnToAvenge[] = "RESULT_RETURN_TO_AVENGE";
  static constexpr char ResultSkipSavePointQuestion[] = "RESULT_SKIP_SAVE_POINT_QUESTION";
  static constexpr char ResultReviveStageQuestion[] = "RESULT_REVIVE_STAGE_QUESTION";
  static constexpr char ResultReviveStageNotification[] = "RESULT_REVIVE_STAGE_NOTIFICATION";
  static constexpr char LoadingProgress[] = "LOADING_PROGRESS";
  // This key and the settings keys below leave their group out of the string: SettingsMusic is
  // just "MUSIC". A language table is one flat map from key to text, so such a short word is taken
  // for the whole game. A second meaning that needs another translation needs another key.
  static constexpr char LanguageTitle[] = "LANGUAGE";
  static constexpr char SettingsTitle[] = "SETTINGS";
  static constexpr char SettingsMusic[] = "MUSIC";
  static constexpr char SettingsSound[] = "SOUND";
  static constexpr char SettingsVibration[] = "VIBRATION";
  static constexpr char ToggleOn[] = "TOGGLE_ON";
  static constexpr char ToggleOff[] = "TOGGLE_OFF";
  // The tests read this key from the game's own tables and expect "Inicio" for es-MX, so a change
  // to the key or to that translation has to be made there as well.
  static constexpr char ButtonHome[] = "HOME";
  static constexpr char Stage[] = "STAGE";
  static constexpr char SafeZone[] = "SAFE_ZONE";
  // The letters that shorten large amounts. The tests join "UNIT_" with K, M, B or T and expect
  // that text behind the number: 2e3 is 2 with UNIT_K, 2e6 with UNIT_M, 2e9 with UNIT_B and 2e12
  // with UNIT_T. Renaming one of these strings breaks that pattern. Larger amounts go on without a
  // key from this group, as 1e15 is written "1a".
  static constexpr char UnitK[] = "UNIT_K";
  static constexpr char UnitM[] = "UNIT_M";
  static constexpr char UnitB[] = "UNIT_B";
  static constexpr char UnitT[] = "UNIT_T";
  static constexpr char ShopCupValue[] = "SHOP_CUP_VALUE";
  static constexpr char Item[] = "ITEM";
  static constexpr char DailyLoginComeBackTomorrow[] = "DAILY_LOGIN_COME_BACK_TOMORROW";
  static constexpr char DailyLoginComeBackInDays[] = "DAILY_LOGIN_COME_BACK_IN_DAYS";
  static constexpr char DailyLoginRecoverySuccess[] = "DAILY_LOGIN_RECOVERY_SUCCESS";
  static constexpr char EquipNow[] = "EQUIP_NOW";
  static constexpr char Skins[] = "SKINS";
  static constexpr char ShopBoostOwnedTitle[] = "SHOP_BOOST_OWNED_TITLE";
  static constexpr char ShopBoostEquippedTitle[] = "SHOP_BOOST_EQUIPPED_TITLE";
  static constexpr char ShopBoostUnequipAll[] = "SHOP_BOOST_UNEQUIP_ALL";
  static constexpr char ShopBoostEquipBest[] = "SHOP_BOOST_EQUIP_BEST";
  static constexpr char ShopBoostValue[] = "SHOP_BOOST_VALUE";
  static constexpr char ShopBoostRestockTimer[] = "SHOP_BOOST_RESTOCK_TIMER";
  static constexpr char ButtonRestock[] = "BUTTON_RESTOCK";
  static constexpr char ShopOutOfStock[] = "SHOP_OUT_OF_STOCK";
  // The rank names are separate entries, so each language can word them freely. Show them through
  // GameConstants::MsgRankingName where a Ranking_Type is at hand: it gives "Ascended" for that
  // rank in English, and an empty text for the value 25, which is no rank.
  static constexpr char RankingCommon[] = "RANKING_COMMON";
  static constexpr char RankingUncommon[] = "RANKING_UNCOMMON";
  static constexpr char RankingRare[] = "RANKING_RARE";
  static constexpr char RankingEpic[] = "RANKING_EPIC";
  static constexpr char RankingLegendary[] = "RANKING_LEGENDARY";
  static constexpr char RankingMythical[] = "RANKING_MYTHICAL";
  static constexpr char RankingUnique[] = "RANKING_UNIQUE";
  static constexpr char RankingAscended[] = "RANKING_ASCENDED";
  static constexpr char ZtlWorldTitle[] = "ZTL_WORLD_TITLE";
  static constexpr char ZtlWorldRequired[] = "ZTL_WORLD_REQUIRED";
  static constexpr char LevelShort[] = "LEVEL_SHORT";
  static constexpr char GoTo[] = "GO_TO";
  static constexpr char PlatformWait[] = "PLATFORM_WAIT";
  // The English text is "The boss is after you in {0}s!". The unit is part of the wording, so pass
  // the bare number: 5 gives "in 5s!", while "5s" would give "in 5ss!".
  static constexpr char BossIncoming[] = "BOSS_INCOMING";
  static constexpr char ZtlBossDefeated[] = "ZTL_BOSS_DEFEATED";
  static constexpr char CurrencyMoreCupTitle[] = "CURRENCY_MORE_CUP_TITLE";
  static constexpr char PrisonPickupFull[] = "PRISON_PICKUP_FULL";
  static constexpr char PrisonPickupItem[] = "PRISON_PICKUP_ITEM";
  static constexpr char ZtlWorldTeleportTitle[] = "ZTL_WORLD_TELEPORT_TITLE";
  static constexpr char NoInternetTitle[] = "NO_INTERNET_TITLE";
  static constexpr char NoInternetMessage[] = "NO_INTERNET_MESSAGE";
  static constexpr char NoInternetTryAgain[] = "NO_INTERNET_TRY_AGAIN";
  // A new key must stand above the array, because the initializer can only use names already
  // declared, and it must be entered there by hand. Without the entry it still works with Get, but
  // GetAllKeys doesn't list it and the tests don't look for its English text. The array's size
  // follows from its entries. The element type is spelled out because keys of different lengths
  // are arrays of different types and need a common pointer type. A key entered twice compiles and
  // is listed twice.
  static constexpr char NoInternetReconnecting[] = "NO_INTERNET_RECONNECTING";

  // In the order above.
  static constexpr auto All = std::to_array<const char*>({
      ReceiveTrophy,
      Level5ChallengeHint,
      LevelRecommended,
      CameraZoomHint,
      ReviveCheckpoint,
      SkipCheckpoint,
      AdsWatchFail,
      AdsWatchSuccess,
      NotEnoughGem,
      NotEnoughTrophy,
      NotEnoughMoney,
      BuyPaint,
      PaintInkMoneyPerStep,
      Workers,
      AddWorker,
      WorkerFullNeedRebirth,
      WorkerCount,
      PkbTutorialPaintProgress,
      PkbTutorialBuyPaint,
      PkbTutorialRefillPaint,
      PkbTutorialBuyWorker,
      PkbTutorialBuyLand,
      PkbTutorialBuyUpgrade,
      PaintRebirthMoneyMultiplier,
      PaintRebirthProgress,
      PaintRebirthSuccess,
      PaintLessonBonus,
      BagFull,
      TreadmillNoSlot,
      ReceiveGem,
      ReceiveTrophyX2,
      X2Trophy,
      ReceiveWeapon,
      ReceiveSkin,
      ReceiveOwned,
      PurchaseSuccess,
      ShopAlreadyOpen,
      EventTreadmillSpawn,
      EventExpActive,
      RebirthSuccess,
      WorldLevelRequired,
      SnakeAppearCountdown,
      SnakeDisappearCountdown,
      SnakeElsewhereCountdown,
      TutorialComplete,
      ShopCupLeftToday,
      TrailSpeedBoost,
      ButtonEquip,
      ButtonEquipped,
      ButtonFree,
      RateUsTitle,
      RateUsQuestion,
      RateUsMessage,
      ZtlLevel,
      ZtlStepBonus,
      ZtlTrophyRequired,
      ZtlTrophyRequiredNone,
      ZtlStepBonusLowered,
      ZtlMaxSpeed,
      ZtlSpeedBoost,
      ZtlRun,
      ZtlRemain,
      BoxEventRun,
      ZtlEventActive,
      ZtlMinigameEventAppeared,
      ZtlMinigameEventStartingIn,
      ZtlMinigameEventOpenCountdown,
      ZtlMinigameEventTotalCollected,
      ButtonContinue,
      ButtonRebirth,
      ButtonSkipRebirth,
      ZtlRebirthProgress,
      ZtlRebirthMax,
      DailyLoginJackpotSpin,
      ButtonTeleport,
      ButtonSkip,
      ButtonOpen,
      ButtonRevive,
      NoThanks,
      ResultGoBack,
      ResultYouWereKilled,
      ResultReturnHighestSavePoint,
      ResultReturnToAvenge,
      ResultSkipSavePointQuestion,
      ResultReviveStageQuestion,
      ResultReviveStageNotification,
      LoadingProgress,
      LanguageTitle,
      SettingsTitle,
      SettingsMusic,
      SettingsSound,
      SettingsVibration,
      ToggleOn,
      ToggleOff,
      ButtonHome,
      Stage,
      SafeZone,
      UnitK,
      UnitM,
      UnitB,
      UnitT,
      ShopCupValue,
      Item,
      DailyLoginComeBackTomorrow,
      DailyLoginComeBackInDays,
      DailyLoginRecoverySuccess,
      EquipNow,
      Skins,
      ShopBoostOwnedTitle,
      ShopBoostEquippedTitle,
      ShopBoostUnequipAll,
      ShopBoostEquipBest,
      ShopBoostValue,
      ShopBoostRestockTimer,
      ButtonRestock,
      ShopOutOfStock,
      RankingCommon,
      RankingUncommon,
      RankingRare,
      RankingEpic,
      RankingLegendary,
      RankingMythical,
      RankingUnique,
      RankingAscended,
      ZtlWorldTitle,
      ZtlWorldRequired,
      LevelShort,
      GoTo,
      PlatformWait,
      BossIncoming,
      ZtlBossDefeated,
      CurrencyMoreCupTitle,
      PrisonPickupFull,
      PrisonPickupItem,
      ZtlWorldTeleportTitle,
      NoInternetTitle,
      NoInternetMessage,
      NoInternetTryAgain,
      NoInternetReconnecting,
  });
};

}  // namespace Game
