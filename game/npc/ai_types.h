#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// The role of an NPC, which decides which of its parts work.
enum class AI_Type {
  None = 0,
  Parkour = 1,
  Battle = 3,
  PatrolCarpet = 4,
  BattleRoyal = 11,
  PetHeist = 21,
  Zoomtile_Npc = 31,
  Boss = 999,
};
ENUM_NAMES(AI_Type, None, Parkour, Battle, PatrolCarpet, BattleRoyal, PetHeist, Zoomtile_Npc, Boss)

// What an NPC does at the moment. Every NPC knows the first ones; features add their own.
enum class AI_State {
  Stop = 0,
  Idle = 1,
  Chase = 2,
  Carpet = 3,
  Battle_MoveToArea = 10,
  Battle_Frenzy = 11,
  Battle_PatrolInsideArea = 12,
  HideToSafeZone = 101,
  Morph = 201,
  BattleRoyal_Ready = 301,
  BattleRoyal_Normal = 302,
  BattleRoyal_Medium = 303,
  BattleRoyal_Hard = 304,
  PetHeist_PurchasePet = 401,
  PetHeist_Steal = 402,
  PetHeist_Patrol = 403,
  PetHeist_Escape = 404,
  PetHeist_GoLockBase = 405,
  PetHeist_DefendBase = 406,
  ZTL_Boss_State_Patrol = 501,
  ZTL_Boss_State_Chasing = 502,
};
ENUM_NAMES(AI_State, Stop, Idle, Chase, Carpet, Battle_MoveToArea, Battle_Frenzy,
           Battle_PatrolInsideArea, HideToSafeZone, Morph, BattleRoyal_Ready, BattleRoyal_Normal,
           BattleRoyal_Medium, BattleRoyal_Hard, PetHeist_PurchasePet, PetHeist_Steal,
           PetHeist_Patrol, PetHeist_Escape, PetHeist_GoLockBase, PetHeist_DefendBase,
           ZTL_Boss_State_Patrol, ZTL_Boss_State_Chasing)

}  // namespace Game
