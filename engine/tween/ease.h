#pragma once

#include <memory>

#include "engine/core/curve.h"
#include "engine/core/enum_names.h"

// How a tween moves between its start and its end. Files contain these names.
enum class Ease {
  Unset = 0,  // moves like OutQuad
  Linear = 1,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce,
};
ENUM_NAMES(Ease, Unset, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic,
           OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint,
           InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic,
           InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce)

constexpr Ease kDefaultEase = Ease::OutQuad;

// From 0 at the share 0 to 1 at the share 1; some overshoot on the way. Unknown numbers are linear.
float Evaluate(Ease ease, float share);

// One of the named shapes, or a curve of one's own from time 0 to 1.
class EaseShape {
 public:
  EaseShape(Ease ease = kDefaultEase) : _ease(ease) {}
  EaseShape(Curve curve) : _curve(std::make_shared<const Curve>(std::move(curve))) {}

  float operator()(float share) const {
    return _curve ? _curve->Evaluate(share) : Evaluate(_ease, share);
  }

 private:
  Ease _ease = kDefaultEase;
  std::shared_ptr<const Curve> _curve;
};
