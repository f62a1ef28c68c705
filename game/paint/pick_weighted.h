#pragma once

#include <vector>

#include "engine/core/random.h"

namespace Game {

// Draws one entry of a list, each as likely as its weight. Entries without a weight are never
// drawn; returns none when there are no others.
template <class T, class Weight>
const T* PickWeighted(const std::vector<T>& list, Weight&& weight) {
  double total = 0;
  for (const T& each : list) total += weight(each);
  const double pick = total * Random::Global().Value();
  const T* picked = nullptr;
  double sum = 0;
  for (const T& each : list) {
    if (weight(each) <= 0) continue;
    picked = &each;
    sum += weight(each);
    if (sum >= pick) break;
  }
  return picked;
}

}  // namespace Game
