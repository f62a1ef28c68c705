/*
 * Shapes the 32-bit draws of a PCG generator into fractions, ranges and points. The shaped draws
 * all go through Next, so the number and order of calls decide what a seed yields. Seeds for the
 * global generator and GUIDs come from OpenSSL instead.
 */
#include "engine/core/random.h"

#include <openssl/rand.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>

Random::Random(uint64_t seed) : _state(0) {
  Next();
  _state += seed;
  Next();
}

Random& Random::Global() {
  static Random global(StrongRandomSeed());
  return global;
}

void Random::ResetGlobal(uint64_t seed) { Global() = Random(seed); }

uint32_t Random::Next() {
  // PCG: a linear generator whose high bits choose how the output is rotated.
  uint64_t old = _state;
  _state = old * 6364136223846793005ull + 1442695040888963407ull;
  auto mixed = static_cast<uint32_t>(((old >> 18) ^ old) >> 27);
  auto turn = static_cast<uint32_t>(old >> 59);
  // With a turn of 0 this shifts left by 0; writing 32 - turn would shift by 32, which is
  // undefined.
  return (mixed >> turn) | (mixed << (-turn & 31));
}

double Random::Unit() {
  uint64_t high = Next();
  // Two draws make 64 bits; dropping 11 leaves the 53 that a double holds exactly, so the result
  // stays below 1.
  return static_cast<double>((high << 32 | Next()) >> 11) * 0x1.0p-53;
}

float Random::Range(float from, float to) { return std::lerp(from, to, Value()); }

int Random::Range(int from, int end) {
  if (end <= from) return from;
  // Unsigned, because the span from -2000000000 to 2000000000 doesn't fit an int.
  uint32_t count = static_cast<uint32_t>(end) - static_cast<uint32_t>(from);
  // The lowest draws would make some results likelier than others: draw again.
  uint32_t unfair = -count % count;
  // For a count of 3, unfair is 1: draw 0 is rejected and the 4294967295 others divide evenly by
  // 3.
  uint32_t draw;
  do draw = Next();
  while (draw < unfair);
  return static_cast<int>(static_cast<uint32_t>(from) + draw % count);
}

Vec2 Random::InsideUnitCircle() {
  // Area grows with the square of the radius; without the root, points would crowd at the centre.
  float angle = Value() * 2 * kPi, radius = std::sqrt(Value());
  return {radius * std::cos(angle), radius * std::sin(angle)};
}

Vec3 Random::InsideUnitSphere() {
  Vec3 direction = OnUnitSphere();
  return direction * std::cbrt(Value());
}

Vec3 Random::OnUnitSphere() {
  // Bands of equal height on a sphere have equal area, so an even z spreads the points evenly.
  float angle = Value() * 2 * kPi, z = Range(-1.0f, 1.0f);
  float radius = std::sqrt(std::max(0.0f, 1 - z * z));
  return {radius * std::cos(angle), radius * std::sin(angle), z};
}

std::vector<uint8_t> StrongRandomBytes(size_t count) {
  std::vector<uint8_t> bytes(count);
  if (RAND_bytes(bytes.data(), static_cast<int>(count)) != 1)
    throw std::runtime_error("the system gives no random bytes");
  return bytes;
}

uint64_t StrongRandomSeed() {
  uint64_t seed;
  std::memcpy(&seed, StrongRandomBytes(sizeof seed).data(), sizeof seed);
  return seed;
}

std::string NewGuid() {
  std::vector<uint8_t> bytes = StrongRandomBytes(16);
  bytes[6] = (bytes[6] & 0x0F) | 0x40;  // version 4: random
  bytes[8] = (bytes[8] & 0x3F) | 0x80;
  std::string text;
  for (size_t i = 0; i < bytes.size(); ++i) {
    if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
    text += "0123456789abcdef"[bytes[i] >> 4];
    text += "0123456789abcdef"[bytes[i] & 15];
  }
  return text;
}
