/*
 * Gives each place in the game that can ask for an ad a number and a name. AdsHelper takes a value
 * and passes its name to the ad SDK through EnumText, which relies on the name list below the
 * enum.
 */
#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// Where the game asks for an ad. The ad service gets the name, so names never change.
enum class AdsPlacement {
  Unset = 0,
  // The numbers run in groups by the start of the name, such as 101 to 103 for Result_Revive, with
  // gaps between the groups. A group can grow without renumbering the next one.
  Result_Revive_Checkpoint_Reward = 101,
  Result_Revive_Popup_Close = 102,
  Result_Revive_Checkpoint_Skip = 103,
  Shop_Stand_Item_Unlock = 301,
  Shop_Stand_Skin_Unlock = 302,
  Shop_Boost_Restock_Rewarded = 303,
  Shop_Skin_Item_Unlock = 401,
  Shop_All_Cups_FreeCupToday_Reward = 501,
  Shop_Currency_MoreCup = 601,
  Shop_Currency_MoreCup_BreakAds = 602,
  BattleRoyale_ButtonLobby = 701,
  LuckyBox_SkipRollCooldown = 801,
  PetHeist_BuyPet_Rewarded = 901,
  PetHeist_GoldLock_Rewarded = 902,
  PetHeist_Character_Revive = 903,
  // This name and the same one with _Refuse are separate placements, so their ads are reported
  // under different names.
  PetHeist_MoneyCollect_SpecialOffer = 904,
  PetHeist_MoneyCollect_SpecialOffer_Refuse = 905,
  PetHeist_GoldLock_Refuse_UseFreeVersion = 906,
  PetHeist_HireGuardProtect_Rewarded = 907,
  // From here on the groups start at four-digit numbers, with the same two digits for the place
  // within a group.
  Zoomtile_Treadmill_VIP_Rewarded = 1001,
  Zoomtile_EntrophyX2_Rewarded = 1002,
  Zoomtile_ButtonSpeedMultiplier_Rewarded = 1003,
  Zoomtile_Rebirth_Skip_Reward = 1004,
  Zoomtile_Teleport_Rewarded = 1005,
  Zoomtile_Teleport_Close = 1006,
  PaintKeyboard_Rebirth_Skip_Reward = 1101,
  PaintKeyboard_Worker_Buy_Rewarded = 1102,
  PaintKeyboard_RollLuck_Upgrade_Rewarded = 1103,
  PaintKeyboard_MoneyX2_Rewarded = 1104,
  PaintKeyboard_AdsBreak_MoreLuck = 1105,
  DailyLogin_MissedDay_Rewarded = 1201,
};
// A new value has to be added here as well as in the enum, since the names come from this list.
// The spelling here is what the ad service receives.
ENUM_NAMES(AdsPlacement, Unset, Result_Revive_Checkpoint_Reward, Result_Revive_Popup_Close,
           Result_Revive_Checkpoint_Skip, Shop_Stand_Item_Unlock, Shop_Stand_Skin_Unlock,
           Shop_Boost_Restock_Rewarded, Shop_Skin_Item_Unlock, Shop_All_Cups_FreeCupToday_Reward,
           Shop_Currency_MoreCup, Shop_Currency_MoreCup_BreakAds, BattleRoyale_ButtonLobby,
           LuckyBox_SkipRollCooldown, PetHeist_BuyPet_Rewarded, PetHeist_GoldLock_Rewarded,
           PetHeist_Character_Revive, PetHeist_MoneyCollect_SpecialOffer,
           PetHeist_MoneyCollect_SpecialOffer_Refuse, PetHeist_GoldLock_Refuse_UseFreeVersion,
           PetHeist_HireGuardProtect_Rewarded, Zoomtile_Treadmill_VIP_Rewarded,
           Zoomtile_EntrophyX2_Rewarded, Zoomtile_ButtonSpeedMultiplier_Rewarded,
           Zoomtile_Rebirth_Skip_Reward, Zoomtile_Teleport_Rewarded, Zoomtile_Teleport_Close,
           PaintKeyboard_Rebirth_Skip_Reward, PaintKeyboard_Worker_Buy_Rewarded,
           PaintKeyboard_RollLuck_Upgrade_Rewarded, PaintKeyboard_MoneyX2_Rewarded,
           PaintKeyboard_AdsBreak_MoreLuck, DailyLogin_MissedDay_Rewarded)

}  // namespace Game
