#include "engine/tween/ease.h"

#include <cmath>

#include "engine/core/maths.h"

namespace {

constexpr float kOvershoot = 1.70158f;
constexpr float kInOutOvershoot = kOvershoot * 1.525f;
constexpr float kPeriod = 0.3f;
constexpr float kInOutPeriod = kPeriod * 1.5f;

float Elastic(float from, float period, float t) {  // dies out as from falls
  return from * std::sin((t - period / 4) * 2 * kPi / period);
}

// Falls, hits the floor at 1 and springs back three times, lower each time.
float Bounce(float t) {
  constexpr float kGravity = 7.5625f, kPart = 1 / 2.75f;
  if (t < kPart) return kGravity * t * t;
  if (t < 2 * kPart) return t -= 1.5f * kPart, kGravity * t * t + 0.75f;
  if (t < 2.5f * kPart) return t -= 2.25f * kPart, kGravity * t * t + 0.9375f;
  return t -= 2.625f * kPart, kGravity * t * t + 0.984375f;
}

// The ease-in form of each family; the other two forms mirror it.
float In(Ease family, float t) {
  switch (family) {
    case Ease::InSine: return 1 - std::cos(t * kPi / 2);
    case Ease::InQuad: return t * t;
    case Ease::InCubic: return t * t * t;
    case Ease::InQuart: return t * t * t * t;
    case Ease::InQuint: return t * t * t * t * t;
    case Ease::InExpo: return std::exp2(10 * (t - 1));
    case Ease::InCirc: return 1 - std::sqrt(1 - t * t);
    case Ease::InElastic: return -Elastic(std::exp2(10 * (t - 1)), kPeriod, t - 1);
    case Ease::InBack: return t * t * ((kOvershoot + 1) * t - kOvershoot);
    case Ease::InBounce: return 1 - Bounce(1 - t);
    default: return t;
  }
}

// The first half of the in-out form of families whose parameters differ there.
float FirstHalf(Ease family, float doubled) {
  if (family == Ease::InBack)
    return doubled * doubled * ((kInOutOvershoot + 1) * doubled - kInOutOvershoot);
  if (family == Ease::InElastic)
    return -Elastic(std::exp2(10 * (doubled - 1)), kInOutPeriod, doubled - 1);
  return In(family, doubled);
}

}  // namespace

float Evaluate(Ease ease, float share) {
  if (ease == Ease::Unset) ease = kDefaultEase;
  int number = static_cast<int>(ease);
  if (number <= 1 || number > static_cast<int>(Ease::InOutBounce)) return share;
  if (share <= 0) return 0;
  if (share >= 1) return 1;
  int form = (number - 2) % 3;
  Ease family = static_cast<Ease>(number - form);
  if (form == 0) return In(family, share);
  if (form == 1) return 1 - In(family, 1 - share);
  if (share < 0.5f) return FirstHalf(family, share * 2) / 2;
  return 1 - FirstHalf(family, 2 - share * 2) / 2;
}
