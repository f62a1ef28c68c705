#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/maths.h"

// Draws random numbers. The same seed gives the same sequence on every machine.
class Random {
 public:
  explicit Random(uint64_t seed);

  // Shared by the whole game. Code that needs a sequence of its own makes its own Random, so that
  // it never disturbs other draws.
  static Random& Global();
  static void ResetGlobal(uint64_t seed);

  uint32_t Next();
  float Value() { return static_cast<float>(Next() >> 8) / 0xFFFFFF; }  // 0 to 1, both included
  double Unit();                      // from 0 up to but excluding 1
  float Range(float from, float to);  // both ends included
  int Range(int from, int end);       // the end excluded; an empty range gives its start
  Vec2 InsideUnitCircle();
  Vec3 InsideUnitSphere();
  Vec3 OnUnitSphere();

  // For std::shuffle and the like.
  using result_type = uint32_t;
  static constexpr uint32_t min() { return 0; }
  static constexpr uint32_t max() { return UINT32_MAX; }
  uint32_t operator()() { return Next(); }

 private:
  uint64_t _state;
};

// From the system, impossible to guess: keys, identifiers, seeds.
std::vector<uint8_t> StrongRandomBytes(size_t count);
uint64_t StrongRandomSeed();
std::string NewGuid();  // "1b4e28ba-2fa1-4d3c-883f-b9a761bde3fb"
