/*
 * Lists the colours as an enum with fixed numbers and gives the same names to ENUM_NAMES.
 */
#pragma once

#include "engine/core/enum_names.h"

namespace Game {

// Colours a character can take on in the camouflage tower; only equality counts.
enum class MorphColor {
  // As 0 this is also what a value-initialized MorphColor holds.
  None = 0,
  // Each number is written out, so a new name between two others does not shift the values after
  // it.
  Blue_0 = 1,
  Blue_1 = 2,
  Blue_1_1 = 3,
  Blue_2 = 4,
  Die_1 = 5,
  Die_1_2 = 6,
  Die_1_3 = 7,
  Die_1_4 = 8,
  Die_1_5 = 9,
  Die_1_6 = 10,
  Gray_Dark_1_1 = 11,
  Gray_Dark_1_2 = 12,
  Gray_Dark_2 = 13,
  Green_1 = 14,
  Green_2 = 15,
  Green_2ECC40 = 16,
  Pink_1 = 17,
  Pink_1_1 = 18,
  Pink_1_3 = 19,
  Pink_1_4 = 20,
  Pink_2 = 21,
  Purple_1 = 22,
  Purple_1_1 = 23,
  Purple_1_2 = 24,
  Red_1 = 25,
  Red_1_2 = 26,
  Red_2 = 27,
  Red_3 = 28,
  Red_3_1 = 29,
  Red_3_2 = 30,
  Red_3_3 = 31,
  White_1 = 32,
  White_1_1 = 33,
  White_1_2 = 34,
  Yellow_1 = 35,
  Yellow_2 = 36,
  Pink_ECB2E8 = 37,
  Green_B0F285 = 38,
  Orange_F7904D = 39,
};
// Repeats the enum by hand, so a colour added above has to be added here too.
ENUM_NAMES(MorphColor, None, Blue_0, Blue_1, Blue_1_1, Blue_2, Die_1, Die_1_2, Die_1_3, Die_1_4,
           Die_1_5, Die_1_6, Gray_Dark_1_1, Gray_Dark_1_2, Gray_Dark_2, Green_1, Green_2,
           Green_2ECC40, Pink_1, Pink_1_1, Pink_1_3, Pink_1_4, Pink_2, Purple_1, Purple_1_1,
           Purple_1_2, Red_1, Red_1_2, Red_2, Red_3, Red_3_1, Red_3_2, Red_3_3, White_1, White_1_1,
           White_1_2, Yellow_1, Yellow_2, Pink_ECB2E8, Green_B0F285, Orange_F7904D)

}  // namespace Game
