/*
 * Provides arithmetic that gives a defined result for empty ranges and zero divisors, and random
 * choices built on a draw from a range. The weighted picks add up the weights, draw a number up to
 * that sum and let IndexAt find the weight it falls on. Two generators are in use: a private one
 * with a strong seed, and the engine's global one, whose sequence other users of it share and can
 * reset.
 */
#include "base/ui/utils/utils_math.h"

#include <cmath>
#include <numeric>
#include <stdexcept>

#include "engine/core/random.h"
#include "engine/core/run_static.h"

namespace UtilsMath {

double Lerp(double a, double b, double t) { return a + (b - a) * t; }

double InverseLerp(double a, double b, double value) {
  return b - a == 0 ? 0 : (value - a) / (b - a);
}

double To01(double value, double max) { return max == 0 ? 0 : Clamp(value / max, 0.0, 1.0); }

float To01F(double value, double max) { return static_cast<float>(To01(value, max)); }

double Remap(double fromMin, double fromMax, double toMin, double toMax, double value) {
  return toMin + (toMax - toMin) * InverseLerp(fromMin, fromMax, value);
}

double DivSafe(double a, double b, double fallback) { return b == 0 ? fallback : a / b; }

double RoundTo(double value, int digits) {
  if (digits < 0 || digits > 15) throw std::out_of_range("a number is rounded to 0 to 15 decimals");
  // Doubles this large are at least 2 apart. Returning early also keeps the multiplication below
  // from overflowing, and the negated comparison lets NaN through unchanged.
  if (!(std::abs(value) < 1e16)) return value;  // has no decimals
  double power = std::pow(10.0, digits);
  // In the default rounding mode ties go to the even neighbour: 0.125 to 2 decimals is 12.5, then
  // 12, then 0.12.
  return std::nearbyint(value * power) / power;
}

}  // namespace UtilsMath

namespace UtilsProbability {
namespace {

RunStatic<Random> s_random{[] { return Random(StrongRandomSeed()); }};

// Walks the running sum until it passes the draw. With weights 1, 0, 3 a draw of 0.5 gives index 0
// and a draw of 1 gives index 2: a weight of 0 does not raise the sum, so the strict comparison
// passes over it.
template <class T>
int IndexAt(const std::vector<T>& weights, T draw) {
  T reached = 0;
  for (size_t i = 0; i < weights.size(); ++i) {
    reached += weights[i];
    if (draw < reached) return static_cast<int>(i);
  }
  // Reached when the draw equals the whole sum, which a range with its end included allows.
  return static_cast<int>(weights.size()) - 1;
}

}  // namespace

int RandomWithProbability(const std::vector<double>& weights) {
  double sum = std::accumulate(weights.begin(), weights.end(), 0.0);
  // The test for a positive sum also covers an empty list, for which IndexAt would return -1.
  return sum > 0 ? IndexAt(weights, sum * s_random->Unit()) : 0;
}

int RandomWithProbably(const std::vector<float>& weights) {
  float sum = std::accumulate(weights.begin(), weights.end(), 0.0f);
  return sum > 0 ? IndexAt(weights, Random::Global().Range(0.0f, sum)) : 0;
}

float RandomFloat(float from, float to) { return Random::Global().Range(from, to); }

bool IsOccurrence(float probabilityPercent) {
  return Random::Global().Range(0.0f, 100.0f) < probabilityPercent;
}

int RandomInt(int from, int to) {
  if (from > to) throw std::out_of_range("the range ends before it starts");
  return s_random->Range(from, to);
}

bool RandomBool() { return Random::Global().Value() > 0.5f; }

}  // namespace UtilsProbability

namespace UtilsRandom {

// The bounds are the numbers of enumerators, whose values count up from 0. A new direction needs a
// larger bound here.
Direction2D RandomDirection2D() { return static_cast<Direction2D>(Random::Global().Range(0, 2)); }
Direction4D RandomDirection4D() { return static_cast<Direction4D>(Random::Global().Range(0, 4)); }

}  // namespace UtilsRandom
