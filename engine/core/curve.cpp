/*
 * Builds curves of one or two keys and evaluates them as cubic Hermite pieces, which needs keys
 * sorted by time.
 */
#include "engine/core/curve.h"

#include <algorithm>
#include <cmath>

Curve Curve::Constant(float startTime, float endTime, float value) {
  return Linear(startTime, value, endTime, value);
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
  // Avoids dividing by zero; the end value is dropped.
  if (startTime == endTime) return Curve({{startTime, startValue, 0, 0}});
  float slope = (endValue - startValue) / (endTime - startTime);
  return Curve({{startTime, startValue, 0, slope}, {endTime, endValue, slope, 0}});
}

Curve Curve::EaseInOut(float startTime, float startValue, float endTime, float endValue) {
  if (startTime == endTime) return Curve({{startTime, startValue, 0, 0}});
  return Curve({{startTime, startValue, 0, 0}, {endTime, endValue, 0, 0}});
}

float Curve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  // The first key later than time, so a time exactly on a key starts the piece after it.
  auto next = std::upper_bound(keys.begin(), keys.end(), time,
                               [](float wanted, const Key& key) { return wanted < key.time; });
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const Key &a = *(next - 1), &b = *next;
  if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;

  // Slopes are per unit of time, so they are scaled by length. Easing from 0 to 10 gives 1.5625 at
  // t = 0.25.
  float length = b.time - a.time;
  float t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.outTangent +
         (3 * t2 - 2 * t3) * b.value + (t3 - t2) * length * b.inTangent;
}
