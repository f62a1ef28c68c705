#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/maths.h"

// The Halton sequence in bases 2, 3 and 5: points that fill a unit box evenly, without clumps.
// Each step changes the point a little, so rounding adds up over millions of them.
class HaltonSequence {
 public:
  const Vec3& Point() const { return _point; }
  void SetPoint(const Vec3& point) { _point = point; }

  // Returns the number of steps so far. An axis that is left out keeps its coordinate, but its
  // counter still goes up by one, without a carry.
  int64_t Increment(bool useX = true, bool useY = true, bool useZ = true);

 private:
  Vec3 _point{0, 0, 0};
  // The number of steps: in binary, in base 3 with two bits per digit, in base 5 with three.
  int64_t _base2 = 0, _base3 = 0, _base5 = 0;
};

namespace Parlex::Utilities::Utils {

// Evenly spread points in a box. All callers share one sequence.
namespace UtilsHaltonBox {
void Reset(int startIndex);
int CurrentIndex();
float Halton(int index, int base);  // the base is 2 or more
Vec3 NextPosition(const Vec3& center, const Vec3& size);
Vec3 NextPosition(const Vec3& center, const Vec3& size, const Quat& rotation);
Vec3 NextPosition2D(const Vec3& center, const Vec2& sizeXZ, float y);
void FillBatch(const Vec3& center, const Vec3& size, std::vector<Vec3>& buffer);
}  // namespace UtilsHaltonBox

// One shared point of the sequence that moves on with every call.
namespace UtilsHaltonSequence {
Vec3 CurrentPosition();
void SetCurrentPosition(const Vec3& position);
int64_t Increment(bool useX, bool useY, bool useZ);
Vec3 Next01(bool useX, bool useY, bool useZ);
Vec3 NextCentered();
Vec3 NextInBox(const Vec3& center, const Vec3& size);
void Skip(int count);
void Reset();
}  // namespace UtilsHaltonSequence

}  // namespace Parlex::Utilities::Utils

namespace Game::UtilsHaltonDisk {
Vec3 NextInDisk(const Vec3& center, float radius);  // flat, at the center's height
}
