/*
 * Moves and turns transforms along shapes that a plain blend between two values does not give:
 * turns by angles, paths, jumps, spirals and fading swings. Each Make function returns one action,
 * which a TweenNode drives in two phases: TakeStart fixes the resting place, then Apply writes the
 * place for an eased share of the way. Turns, paths and jumps read what SetStart and SetRelative
 * stored in TakeStart, so those calls come before it. Apply works from the stored start and not
 * from the step before, so shares may jump or run backwards.
 */
#include "engine/tween/tween_actions.h"

#include <algorithm>

namespace {

// _way begins as the angles asked for and, unless they are to be added, TakeStart replaces it by
// the difference from the start. A second call would subtract the start twice; TweenNode lets it
// run once.
class TurnAction : public TweenAction {
 public:
  TurnAction(ReadRotation read, WriteRotation write, const Vec3& angles, RotateMode mode)
      : _read(std::move(read)), _write(std::move(write)), _way(angles), _mode(mode) {}

  void TakeStart() override {
    if (_startGiven)
      _rest = EulerDegrees(_start);
    else
      _rest = _read(), _start = ToEulerDegrees(_rest);
    // Added and relative angles are already a way to go, so nothing is subtracted from them.
    if (Adds() || _relative) return;
    // Fast takes DeltaAngle on each axis. Otherwise the plain difference counts: from 350 to 10
    // degrees it turns back through 340.
    for (int axis = 0; axis < 3; ++axis)
      _way[axis] = _mode == RotateMode::Fast ? DeltaAngle(_start[axis], _way[axis])
                                             : _way[axis] - _start[axis];
  }
  void Apply(float share, float rounds) override {
    // Rounds add whole ways for loops that build on each other. When the sum is exactly zero, the
    // absolute modes write _rest itself, because going through Euler angles and back can give a
    // slightly different quaternion.
    Vec3 turned = _way * (share + rounds);
    // Multiplying on the left turns about the outer axes, on the right about the axes of the
    // resting rotation.
    if (_mode == RotateMode::WorldAxisAdd)
      _write(EulerDegrees(turned) * _rest);
    else if (_mode == RotateMode::LocalAxisAdd)
      _write(_rest * EulerDegrees(turned));
    else
      _write(share + rounds == 0 ? _rest : EulerDegrees(_start + turned));
  }
  void SetStart(const TweenValue& start) override {
    if (const Quat* rotation = std::get_if<Quat>(&start))
      _start = ToEulerDegrees(*rotation);
    else
      _start = tween_details::ConvertTo<Vec3>(start);
    _startGiven = true;
  }
  void SetRelative() override { _relative = true; }

 private:
  bool Adds() const {
    return _mode == RotateMode::WorldAxisAdd || _mode == RotateMode::LocalAxisAdd;
  }

  ReadRotation _read;
  WriteRotation _write;
  Vec3 _way;  // the angles wanted, from the start on the way to them
  RotateMode _mode;
  Vec3 _start{0, 0, 0};
  Quat _rest{1, 0, 0, 0};
  bool _startGiven = false, _relative = false;
};

// Beyond both ends the line is continued straight, so that it leaves and arrives straight.
Vec3 CatmullRom(const std::vector<Vec3>& points, size_t segment, float t) {
  // Needs segment + 1 to be a valid index. The result is b at t = 0 and c at t = 1, while a and d
  // shape the bend between. With b = 0 and c = 1 at the first segment, a becomes -1.
  const Vec3 &b = points[segment], &c = points[segment + 1];
  Vec3 a = segment > 0 ? points[segment - 1] : b * 2.0f - c;
  Vec3 d = segment + 2 < points.size() ? points[segment + 2] : c * 2.0f - b;
  return 0.5f * (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * (t * t) +
                 (3.0f * b - a - 3.0f * c + d) * (t * t * t));
}

// The curve starts at a for t = 0 and ends at d for t = 1; b and c pull it towards them.
Vec3 Bezier(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, float t) {
  float u = 1 - t;
  return a * (u * u * u) + b * (3 * u * u * t) + c * (3 * u * t * t) + d * (t * t * t);
}

// Follows a line from the start along the given points at an even pace. TakeStart builds _points
// and has Measure fill _lengths, and PointAt needs both. The transform is held by reference, so it
// has to outlive the action.
class PathAction : public TweenAction {
 public:
  PathAction(Transform& target, PathType type, std::vector<Vec3> points, const PathOptions& options)
      : _target(target), _type(type), _given(std::move(points)), _options(options) {}

  void TakeStart() override {
    Vec3 start = _startGiven      ? _start
                 : _options.local ? _target.LocalPosition()
                                  : _target.Position();
    _points.assign(1, start);
    // Relative points count from the start, not from the point before them.
    for (const Vec3& point : _given) _points.push_back(_relative ? start + point : point);
    // A cubic segment uses up three given points; one or two left over make no segment.
    _segments = _type == PathType::CubicBezier ? _given.size() / 3 : _given.size();
    Measure();
  }

  void Apply(float share, float rounds) override {
    // Without segments _lengths has a single entry, and PointAt would have no piece to search.
    if (_segments == 0) return;
    // Each round moves on by the vector from start to end, which is zero on a closed path.
    Vec3 shift = (PointAt(1) - _points[0]) * rounds;
    Vec3 here = PointAt(share);
    if (_options.local)
      _target.SetLocalPosition(here + shift);
    else
      _target.SetPosition(here + shift);
    if (_options.lookAhead <= 0) return;
    // Both points would get the same shift, so the direction is taken without it. Near the end the
    // point ahead stays at the end.
    Vec3 ahead = PointAt(std::min(share + _options.lookAhead, 1.0f)) - here;
    if (SquaredLength(ahead) < 1e-12f) return;  // arrived: keeps looking as it flew
    if (_options.local)
      _target.SetLocalRotation(LookRotation(glm::normalize(ahead)));
    else
      _target.SetRotation(LookRotation(glm::normalize(ahead)));
  }

  void SetStart(const TweenValue& start) override {
    _start = tween_details::ConvertTo<Vec3>(start);
    _startGiven = true;
  }
  void SetRelative() override { _relative = true; }

 private:
  Vec3 OnSegment(size_t segment, float t) const {
    if (_type == PathType::CatmullRom) return CatmullRom(_points, segment, t);
    if (_type == PathType::Linear)
      return _points[segment] + (_points[segment + 1] - _points[segment]) * t;
    // Three points are stored as end, first control, second control, so part[-3] is the end of the
    // segment before: segment 1 runs from _points[1] to _points[4].
    const Vec3* part = &_points[segment * 3 + 1];
    return Bezier(segment == 0 ? _points[0] : part[-3], part[1], part[2], part[0], t);
  }

  // Cuts the segments into straight pieces and adds up their lengths: two segments of 10 pieces
  // give 21 entries, beginning with 0. A higher resolution evens out the pace on curves and makes
  // TakeStart do more work.
  void Measure() {
    int pieces = _type == PathType::Linear ? 1 : std::max(_options.resolution, 1);
    _lengths.assign(1, 0);
    for (size_t segment = 0; segment < _segments; ++segment)
      for (int i = 0; i < pieces; ++i) {
        Vec3 from = OnSegment(segment, static_cast<float>(i) / static_cast<float>(pieces));
        Vec3 to = OnSegment(segment, static_cast<float>(i + 1) / static_cast<float>(pieces));
        _lengths.push_back(_lengths.back() + glm::length(to - from));
      }
    _pieces = static_cast<size_t>(pieces);
  }

  // By the share of the way, so that the pace is even.
  Vec3 PointAt(float share) const {
    float wanted = Clamp01(share) * _lengths.back();
    // The last entry is left out of the search, so that a share of 1 still finds a piece and not
    // the end of the vector. With lengths 0, 1, 4 and a share of 0.5, wanted is 2, which lies a
    // third of the way into piece 1.
    auto next = std::upper_bound(_lengths.begin() + 1, _lengths.end() - 1, wanted);
    auto piece = static_cast<size_t>(next - _lengths.begin()) - 1;
    float length = *next - _lengths[piece];
    // A piece without length counts as done, which avoids dividing by zero.
    float inPiece = length > 0 ? Clamp01((wanted - _lengths[piece]) / length) : 1;
    float t = (static_cast<float>(piece % _pieces) + inPiece) / static_cast<float>(_pieces);
    return OnSegment(piece / _pieces, t);
  }

  Transform& _target;
  PathType _type;
  std::vector<Vec3> _given, _points;
  PathOptions _options;
  Vec3 _start{0, 0, 0};
  bool _startGiven = false, _relative = false;
  size_t _segments = 0, _pieces = 1;
  std::vector<float> _lengths;  // from the start to the end of each piece
};

class JumpAction : public TweenAction {
 public:
  JumpAction(ReadPoint read, WritePoint write, const Vec3& end, float height, int jumps)
      : _read(std::move(read)),
        _write(std::move(write)),
        _end(end),
        _height(height),
        _jumps(static_cast<float>(std::max(jumps, 1))) {}

  void TakeStart() override {
    if (!_startGiven) _start = _read();
    if (_relative) _end += _start;
    // The end is absolute from here on; clearing the flag keeps a second call from adding the
    // start again.
    _relative = false;
  }
  void Apply(float share, float rounds) override {
    // At a share of 0.25 with two jumps this is 0.5, the top of the first arc, where 4 * 0.5 * 0.5
    // gives the full height. At a share of 1 it is 0, so the last jump has landed.
    float inJump = share * _jumps - std::floor(share * _jumps);
    // The end is written as it was given, free of the rounding in start plus difference.
    Vec3 point = share == 1 && rounds == 0 ? _end : _start + (_end - _start) * (share + rounds);
    _write(point + kUp * (4 * _height * inJump * (1 - inJump)));
  }
  void SetStart(const TweenValue& start) override {
    _start = tween_details::ConvertTo<Vec3>(start);
    _startGiven = true;
  }
  void SetRelative() override { _relative = true; }

 private:
  ReadPoint _read;
  WritePoint _write;
  Vec3 _end;
  float _height, _jumps;
  Vec3 _start{0, 0, 0};
  bool _startGiven = false, _relative = false;
};

// Winds outwards around the axis while moving along it by _depth. Rounds are not used, so a
// repeated cycle draws the same spiral again.
class SpiralAction : public TweenAction {
 public:
  SpiralAction(Transform& target, const Vec3& axis, float turns, float winding, float depth)
      : _target(target), _turns(turns), _winding(winding), _depth(depth) {
    // A zero axis gives no direction, so the frame stays unturned and the depth runs along z.
    if (SquaredLength(axis) > 0) _frame = LookRotation(axis);
  }
  void TakeStart() override { _start = _target.Position(); }
  void Apply(float share, float) override {
    float angle = _turns * share;
    // The radius grows with the angle, and a larger _winding draws the coils closer together. At
    // zero or less the movement stays on the axis.
    float radius = _winding > 0 ? angle / _winding : 0;
    _target.SetPosition(
        _start + _frame * Vec3(radius * std::cos(angle), radius * std::sin(angle), _depth * share));
  }

 private:
  Transform& _target;
  // _turns is the whole angle in radians.
  float _turns, _winding, _depth;
  Quat _frame{1, 0, 0, 0};
  Vec3 _start{0, 0, 0};
};

// Serves points and rotations alike: T decides whether the offset is added or applied as a turn
// about the resting axes.
template <class T>
class SwingAction : public TweenAction {
 public:
  SwingAction(std::function<T()> read, std::function<void(const T&)> write, const Swing& swing)
      : _read(std::move(read)), _write(std::move(write)), _swing(swing) {}

  void TakeStart() override { _rest = _read(); }
  void Apply(float share, float) override {
    auto count = static_cast<float>(std::max(_swing.count, 1));
    float swings = Clamp01(share) * count;
    float number = std::floor(swings);
    // Each swing is half a sine wave. With a count of 4 and an elasticity of 1 the peaks are 1,
    // -0.75, 0.5 and -0.25 of the strength; an elasticity of 0 leaves out the swings to the other
    // side.
    float strength = std::sin((swings - number) * kPi) * (1 - number / count);
    if (std::fmod(number, 2.0f) == 1) strength *= -_swing.elasticity;
    // The offset is set to zero outright at the end, so that no rounding stays in the target.
    Vec3 offset = share >= 1 ? Vec3(0) : _swing.strength * strength;
    if constexpr (std::is_same_v<T, Quat>)
      _write(offset == Vec3(0) ? _rest : _rest * EulerDegrees(offset));
    else
      _write(_rest + offset);
  }

 private:
  std::function<T()> _read;
  std::function<void(const T&)> _write;
  Swing _swing;
  T _rest{};
};

}  // namespace

std::unique_ptr<TweenAction> MakeTurn(ReadRotation read, WriteRotation write, const Vec3& angles,
                                      RotateMode mode) {
  return std::make_unique<TurnAction>(std::move(read), std::move(write), angles, mode);
}

std::unique_ptr<TweenAction> MakePath(Transform& target, PathType type, std::vector<Vec3> points,
                                      const PathOptions& options) {
  return std::make_unique<PathAction>(target, type, std::move(points), options);
}

std::unique_ptr<TweenAction> MakeJump(ReadPoint read, WritePoint write, const Vec3& end,
                                      float height, int jumps) {
  return std::make_unique<JumpAction>(std::move(read), std::move(write), end, height, jumps);
}

std::unique_ptr<TweenAction> MakeSpiral(Transform& target, const Vec3& axis, float duration,
                                        float speed, float frequency, float depth) {
  // At speed 0.5 for 2 seconds the spiral turns through 10 radians, and a frequency of 10 then
  // gives it a final radius of 1.
  constexpr float kRadiansPerSecond = 10;  // at speed 1
  return std::make_unique<SpiralAction>(target, axis, kRadiansPerSecond * speed * duration,
                                        frequency, depth);
}

std::unique_ptr<TweenAction> MakeSwing(ReadPoint read, WritePoint write, const Swing& swing) {
  return std::make_unique<SwingAction<Vec3>>(std::move(read), std::move(write), swing);
}

std::unique_ptr<TweenAction> MakeRotationSwing(ReadRotation read, WriteRotation write,
                                               const Swing& swing) {
  return std::make_unique<SwingAction<Quat>>(std::move(read), std::move(write), swing);
}
