#pragma once

#include <utility>
#include <vector>

// A smooth line through keys, flat before the first and after the last.
class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    float inTangent = 0, outTangent = 0;  // slopes; infinite: holds its value up to the next key
    bool operator==(const Key&) const = default;
  };

  Curve() = default;
  explicit Curve(std::vector<Key> sortedKeys) : keys(std::move(sortedKeys)) {}

  static Curve Constant(float startTime, float endTime, float value);
  static Curve Linear(float startTime, float startValue, float endTime, float endValue);
  static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue);

  float Evaluate(float time) const;  // 0 without keys

  bool operator==(const Curve&) const = default;

  std::vector<Key> keys;  // by time
};
