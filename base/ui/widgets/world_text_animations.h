/*
 * Declares the animations a floating text can be given: a fade, two kinds of move and a scale. The
 * base class owns the timing and calls the virtual GetTween or GetTweenB, where a subclass builds
 * a tween of the length it is handed. Callers use Apply for a Sequence and ApplyB for a
 * TweenGroup. The objects hold settings only, and making a tween changes none of them.
 */
#pragma once

#include "base/core/components/ui_button_base.h"
#include "engine/tween/tween_handle.h"

namespace Parlex {

// Eases by number: what TweenHandle does not know becomes linear.
class EaseMapper {
 public:
  static Ease MapEase(Ease ease);
};

// One movement of a world text, timed in shares of the text's life.
class TextWorldCanvasAnimation : public Object {
 public:
  void Apply(UITextWorldCanvas& text, const Sequence& sequence);
  // Here each start counts from the end of what the group holds already.
  void ApplyB(UITextWorldCanvas& text, const TweenGroup& sequence);

  // The base makes an empty tween, so a subclass must override this to have an effect through
  // Apply.
  virtual Tween GetTween(UITextWorldCanvas&, float /*duration*/) { return {}; }
  // Hands on the tween of GetTween. Subclasses with an Ease override it to map that ease first.
  virtual TweenHandle GetTweenB(UITextWorldCanvas& text, float duration) {
    return GetTween(text, duration);
  }

  void Describe(Fields& fields) override { fields("_durationRage", _durationRage); }

 private:
  float Duration(const UITextWorldCanvas& text) const;
  // Shares of the live time, not seconds: {0.5, 1} on a text that lives 2 seconds starts after 1
  // second and lasts 1 second.
  Vec2 _durationRage{0, 1};  // start and end
};

// Overrides only GetTween: it has a curve and no ease to map, so both paths get the same tween.
class TextWorldCanvasAnimationFade : public TextWorldCanvasAnimation {
 public:
  Tween GetTween(UITextWorldCanvas& text, float duration) override;
  void Describe(Fields& fields) override;

 private:
  float _fadeStart = 0, _fadeEnd = 1;
  Curve _curve = Curve::Linear(0, 0, 1, 1);
};

// Moves between two points in the space of the target's parent, each of them fixed or drawn at
// random.
class TextWorldCanvasAnimationLocalMove : public TextWorldCanvasAnimation {
 public:
  enum class Point { Absolutely, Random };
  struct Config {
    Point type = Point::Absolutely;
    Vec3 absolutePoint{0, 0, 0};
    // Read only for Random, just as absolutePoint is read only for Absolutely.
    float randomRadius = 0;

    void Describe(Fields& fields);
  };

  Tween GetTween(UITextWorldCanvas& text, float duration) override;
  TweenHandle GetTweenB(UITextWorldCanvas& text, float duration) override;
  void Describe(Fields& fields) override;

 private:
  Tween Make(UITextWorldCanvas& text, float duration, Ease ease);
  Vec3 PointOf(const Config& config) const;

  Ref<Transform> _target;  // none: the text itself
  Config _startConfig, _endConfig;
  bool _is3D = false;
  Ease _ease = Ease::OutSine;
};
ENUM_NAMES_IN_CLASS(TextWorldCanvasAnimationLocalMove::Point, Absolutely, Random)

class TextWorldCanvasAnimationMove : public TextWorldCanvasAnimation {
 public:
  // Used at two levels: _type picks the kind of movement, while startType and endType pick a
  // random or a fixed point for each end.
  enum class MoveType { RandomInCircle, LocalMove };
  struct MoveLocalConfig {
    MoveType startType = MoveType::RandomInCircle;
    float startRadius = 0;
    Vec3 startPosition{0, 0, 0};
    MoveType endType = MoveType::LocalMove;
    float endRadius = 0;
    Vec3 endPosition{0, 0, 0};
    bool is3D = false;

    void Describe(Fields& fields);
  };

  Tween GetTween(UITextWorldCanvas& text, float duration) override;
  TweenHandle GetTweenB(UITextWorldCanvas& text, float duration) override;
  void Describe(Fields& fields) override;

 private:
  Tween MoveOut(Transform& moved, const Vec3& base, float duration, Ease ease) const;
  Vec3 Start() const;
  Vec3 End() const;

  Ref<Transform> _target;  // none: the text itself
  MoveType _type = MoveType::RandomInCircle;
  // Read only when _type is RandomInCircle, together with _is3D. LocalMove reads _localConfig with
  // its own is3D instead.
  float _radius = 1.25f;
  MoveLocalConfig _localConfig;
  bool _is3D = false;
  Ease _ease = Ease::OutSine;
};
ENUM_NAMES_IN_CLASS(TextWorldCanvasAnimationMove::MoveType, RandomInCircle, LocalMove)

class TextWorldCanvasAnimationScale : public TextWorldCanvasAnimation {
 public:
  Tween GetTween(UITextWorldCanvas& text, float duration) override;
  TweenHandle GetTweenB(UITextWorldCanvas& text, float duration) override;
  void Describe(Fields& fields) override;

 private:
  Tween Make(UITextWorldCanvas& text, float duration, Ease ease) const;

  Ref<Transform> _target;  // none: the text itself
  // Local scales, or factors of the current scale when _relative is set.
  float _scaleStart = 0.3f, _scaleEnd = 1;
  bool _relative = false;  // to the scale it has
  bool _useCurve = false;  // else the ease
  Ease _ease = Ease::OutBack;
  Curve _curve = Curve::Linear(0, 0, 1, 1);
};

}  // namespace Parlex
