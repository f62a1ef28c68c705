/*
 * Draws a random target in a box from a generator seeded with the start and the clock; the
 * coroutine finishes without waiting for anything.
 */
#include "game/npc/ai_static.h"

#include <bit>
#include <stdexcept>

#include "engine/core/clock.h"
#include "engine/core/random.h"

namespace Game {

static uint64_t SeedOf(const Vec3& place) {
  auto bits = [](float value) { return static_cast<uint64_t>(std::bit_cast<uint32_t>(value)); };
  // The shifts come before the XOR, so equal coordinates don't simply cancel out. The same place
  // within the same millisecond gives the same seed.
  return static_cast<uint64_t>(Clock::Time() * 1000) ^ bits(place.x) ^ bits(place.y) << 2 ^
         bits(place.z) >> 2;
}

Task<RandomPathInBoundsResult> AI_Static::FindRandomPathInBoundsAsync(Vec3 startPosition,
                                                                      Bounds bounds,
                                                                      float expandMultiplier,
                                                                      CancelToken token) {
  if (token.IsCancelled()) throw std::runtime_error("the search for a way was cancelled");
  Random random(SeedOf(startPosition));
  auto draw = [&random] { return static_cast<float>(random.Unit()); };
  const Vec3 extents = bounds.extents * Vec3(expandMultiplier, 1, expandMultiplier);
  const float x = draw(), z = draw(), y = draw();
  RandomPathInBoundsResult result;
  // Maps a draw from 0 to 1 onto -1 to 1: 0.75 becomes 0.5, half an extent from the centre.
  result.Target = bounds.center + extents * (2.0f * Vec3(x, y, z) - 1.0f);
  co_return result;
}

}  // namespace Game
