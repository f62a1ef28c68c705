#pragma once

#include <functional>
#include <type_traits>
#include <variant>

#include "engine/core/maths.h"

using TweenValue = std::variant<int, float, double, Vec2, Vec3, Vec4, Color, Quat>;

// What a tween does to its target. Most code uses the makers of Tween instead.
class TweenAction {
 public:
  virtual ~TweenAction() = default;

  // Reads where the target stands, before the first step and unless a start was given.
  virtual void TakeStart() = 0;
  // Shows the tween at a share of its way, 0 for the start and 1 for the end. `rounds` counts the
  // incremental cycles before this one, each of which adds the whole way once more.
  virtual void Apply(float share, float rounds) = 0;

  virtual void SetStart(const TweenValue&) {}
  virtual void SetRelative() {}  // the end counts from the start
  virtual void SetSnapping() {}  // to whole units
};

namespace tween_details {

template <class T, class Given>
T Convert(const Given& given) {
  if constexpr (std::is_arithmetic_v<Given> && std::is_arithmetic_v<T>)
    return static_cast<T>(given);
  else if constexpr (std::is_same_v<Given, T>)
    return given;
  else if constexpr (std::is_arithmetic_v<Given> && std::is_same_v<T, Vec3>)
    return Vec3(static_cast<float>(given));
  else if constexpr (std::is_same_v<Given, Vec2> && std::is_same_v<T, Vec3>)
    return Vec3(given, 0);
  else if constexpr (std::is_same_v<Given, Vec3> && std::is_same_v<T, Vec2>)
    return Vec2(given);
  else
    return T{};
}

template <class T>
T ConvertTo(const TweenValue& value) {
  return std::visit([](const auto& given) { return Convert<T>(given); }, value);
}

template <class T>
T Blend(const T& from, const T& to, float share, float rounds) {
  if constexpr (std::is_integral_v<T>)
    return static_cast<T>(std::nearbyint(static_cast<double>(from) +
                                         (static_cast<double>(to) - static_cast<double>(from)) *
                                             static_cast<double>(share + rounds)));
  else if constexpr (std::is_same_v<T, double>)
    return from + (to - from) * static_cast<double>(share + rounds);
  else if constexpr (std::is_same_v<T, Quat>)
    return glm::slerp(from, to, share);  // share may overshoot; rotations do not add up
  else
    return share == 1 && rounds == 0 ? to : from + (to - from) * (share + rounds);
}

template <class T>
T Snapped(const T& value) {
  if constexpr (std::is_floating_point_v<T>)
    return RoundToEven(value);
  else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3>)
    return glm::roundEven(value);
  else
    return value;
}

}  // namespace tween_details

// Moves one value. Without a reader the start must be given.
template <class T>
class ValueAction : public TweenAction {
 public:
  using Read = std::function<T()>;
  using Write = std::function<void(const T&)>;

  ValueAction(Read read, Write write, T end)
      : _read(std::move(read)), _write(std::move(write)), _start(end), _end(end) {}

  void TakeStart() override {
    if (!_startGiven && _read) _start = _read();
    if constexpr (!std::is_same_v<T, Quat>) {
      if (_relative) _end = _start + _end;
    } else if (_relative) {
      _end = _start * _end;
    }
    _relative = false;
  }
  void Apply(float share, float rounds) override {
    T value = tween_details::Blend(_start, _end, share, rounds);
    _write(_snapping ? tween_details::Snapped(value) : value);
  }
  void SetStart(const TweenValue& start) override {
    _start = tween_details::ConvertTo<T>(start);
    _startGiven = true;
  }
  void SetRelative() override { _relative = true; }
  void SetSnapping() override { _snapping = true; }

 private:
  Read _read;
  Write _write;
  T _start, _end;
  bool _startGiven = false, _relative = false, _snapping = false;
};
