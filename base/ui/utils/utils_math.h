#pragma once

#include <vector>

// Arithmetic in double precision. Nothing is clamped unless it says so.
namespace UtilsMath {

double Lerp(double a, double b, double t);
double InverseLerp(double a, double b, double value);  // 0 for an empty range
double To01(double value, double max);                 // the share, clamped; 0 when max is 0
float To01F(double value, double max);
double Remap(double fromMin, double fromMax, double toMin, double toMax, double value);
double DivSafe(double a, double b, double fallback);  // the fallback when b is 0
double RoundTo(double value, int digits);             // ties to even; 0 to 15 decimals

// With min above max, values below min give min and all others max.
template <class T>
T Clamp(T value, T min, T max) {
  return value < min ? min : value > max ? max : value;
}

}  // namespace UtilsMath

namespace UtilsProbability {

// Picks an index at random: the larger its weight, the likelier. Returns 0 when all weights are 0.
int RandomWithProbability(const std::vector<double>& weights);
// The same from the engine's generator. Its range includes the end, so at the very end the last
// index may come even with weight 0.
int RandomWithProbably(const std::vector<float>& weights);

float RandomFloat(float from, float to);      // both ends included
bool IsOccurrence(float probabilityPercent);  // true in so many of 100 cases
int RandomInt(int from, int to);              // the end excluded
bool RandomBool();

}  // namespace UtilsProbability

enum class Direction2D { Left, Right };
enum class Direction4D { Left, Right, Forward, Backward };

namespace UtilsRandom {
Direction2D RandomDirection2D();
Direction4D RandomDirection4D();
}  // namespace UtilsRandom
