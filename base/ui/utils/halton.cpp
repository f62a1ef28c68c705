/*
 * Makes evenly spread points in two ways. HaltonSequence keeps a running point and changes only
 * the digits that flip at each step, while UtilsHaltonBox computes each point afresh from an
 * index. Each way has its own shared state, s_sequence and s_index, so stepping one doesn't move
 * the other. The disk at the end draws from the shared sequence.
 */
#include "base/ui/utils/halton.h"

#include <climits>
#include <stdexcept>

#include "engine/core/run_static.h"

int64_t HaltonSequence::Increment(bool useX, bool useY, bool useZ) {
  int64_t old = _base2++;
  if (useX) {
    // Each bit that flips to 0 loses its weight; the one that flips to 1 adds it.
    float weight = 0.5f;
    // The changed bits are the trailing ones and the zero above them. From 1 to 2 the point goes
    // 0.5 - 0.5 + 0.25 = 0.25.
    for (int64_t changed = old ^ _base2; changed > 0; changed >>= 1, old >>= 1, weight *= 0.5f)
      _point.x += old & 1 ? -weight : weight;
  }

  ++_base3;
  if (useY) {
    constexpr float kThird = 1.0f / 3;
    float weight = kThird;
    int64_t mask = 3, carry = 1;
    // A digit of 3 is a carry: adding 1 to its two bits clears them and raises the next digit. At
    // step 3, y goes 2/3 - 2/3 + 1/9.
    for (; (_base3 & mask) == mask; mask <<= 2, carry <<= 2, weight *= kThird) {
      _base3 += carry;
      _point.y -= 2 * weight;
    }
    _point.y += weight;
  }

  ++_base5;
  if (useZ) {
    float weight = 0.2f;
    int64_t mask = 7, five = 5, carry = 3;
    // A digit of 5 needs 3 more to overflow its three bits: 5 + 3 = 8, which is digit 0 with 1
    // carried.
    for (; (_base5 & mask) == five; mask <<= 3, five <<= 3, carry <<= 3, weight *= 0.2f) {
      _base5 += carry;
      _point.z -= 4 * weight;
    }
    _point.z += weight;
  }
  return _base2;
}

namespace Parlex::Utilities::Utils {

namespace UtilsHaltonBox {
namespace {

RunStatic<int> s_index;

// Mirrors the digits of the index behind the point: 6 is 110 in base 2 and gives 0.011, which is
// 0.375. Index 0 gives 0.
float RadicalInverse(int index, int base) {
  float weight = 1, sum = 0;
  for (; index > 0; index /= base) {
    weight /= static_cast<float>(base);
    sum += weight * static_cast<float>(index % base);
  }
  return sum;
}

int TakeIndex() {
  // The index wraps to 0 after INT_MAX, since signed overflow is undefined.
  int index = *s_index;
  *s_index = index == INT_MAX ? 0 : index + 1;
  return index;
}

}  // namespace

void Reset(int startIndex) { *s_index = startIndex < 0 ? 0 : startIndex; }
int CurrentIndex() { return *s_index; }

float Halton(int index, int base) {
  // With base 1 the division would never bring the index to 0, and base 0 would divide by zero.
  if (base < 2) throw std::invalid_argument("a Halton base is 2 or more");
  return RadicalInverse(index, base);
}

// Index 0 gives the share 0 on each axis, so the first point after Reset(0) is the corner center -
// size / 2.
Vec3 NextPosition(const Vec3& center, const Vec3& size) {
  int i = TakeIndex();
  Vec3 share{RadicalInverse(i, 2), RadicalInverse(i, 3), RadicalInverse(i, 5)};
  return center + size * (share - 0.5f);
}

Vec3 NextPosition(const Vec3& center, const Vec3& size, const Quat& rotation) {
  return center + rotation * NextPosition(Vec3(0), size);
}

Vec3 NextPosition2D(const Vec3& center, const Vec2& sizeXZ, float y) {
  int i = TakeIndex();
  return {center.x + sizeXZ.x * (RadicalInverse(i, 2) - 0.5f), center.y + y,
          center.z + sizeXZ.y * (RadicalInverse(i, 3) - 0.5f)};
}

void FillBatch(const Vec3& center, const Vec3& size, std::vector<Vec3>& buffer) {
  for (Vec3& point : buffer) point = NextPosition(center, size);
}

}  // namespace UtilsHaltonBox

namespace UtilsHaltonSequence {
namespace {
RunStatic<HaltonSequence> s_sequence;
}

Vec3 CurrentPosition() { return s_sequence->Point(); }
// The counters stay as they are, so later steps add their usual changes to the new point.
void SetCurrentPosition(const Vec3& position) { s_sequence->SetPoint(position); }

int64_t Increment(bool useX, bool useY, bool useZ) {
  return s_sequence->Increment(useX, useY, useZ);
}

// Steps before it reads, so the first point after Reset() is {1/2, 1/3, 1/5}, not the origin.
Vec3 Next01(bool useX, bool useY, bool useZ) {
  Increment(useX, useY, useZ);
  return CurrentPosition();
}

Vec3 NextCentered() { return Next01(true, true, true) - 0.5f; }
Vec3 NextInBox(const Vec3& center, const Vec3& size) { return center + size * NextCentered(); }

void Skip(int count) {
  for (int i = 0; i < count; ++i) Increment(true, true, true);
}

void Reset() { *s_sequence = HaltonSequence(); }

}  // namespace UtilsHaltonSequence

}  // namespace Parlex::Utilities::Utils

// x sets the distance and y the angle; z is stepped but not used. The point {1/2, 1/3, 1/5} lands
// at 120 degrees and 0.707 of the radius.
Vec3 Game::UtilsHaltonDisk::NextInDisk(const Vec3& center, float radius) {
  Vec3 point = Parlex::Utilities::Utils::UtilsHaltonSequence::Next01(true, true, true);
  float angle = point.y * kPi * 2;
  float distance = std::sqrt(point.x) * radius;  // the root spreads them evenly over the area
  return {center.x + distance * std::cos(angle), center.y, center.z + distance * std::sin(angle)};
}
