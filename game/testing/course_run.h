#pragma once

#include <array>
#include <cmath>
#include <map>

#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "game/key_field/keyboard.h"
#include "game/speed_course/racers/boss_zone.h"
#include "game/testing/road.h"

namespace Game {

// Runs a world of the speed course by the keys: from field to field, round its bosses, with jumps
// over gaps. Like a person it sometimes jumps late or stops for a moment.
class CourseRun {
 public:
  explicit CourseRun(uint64_t seed) : _random(seed) {}
  ~CourseRun() { Stop(); }

  // Finds the way. To be called in each new world.
  void Plan() {
    _here = nullptr;
    _fields.clear();
    _zones = Scenes::FindAll<ZTL_AI_Boss_Zone>();
    for (const Ref<Keyboard>& field : Scenes::FindAll<Keyboard>())
      _fields.push_back({field->GetTransform().Position()});
    std::ranges::sort(_fields, {}, [](const Field& field) { return -field.middle.z; });
    const float end = _fields.front().middle.z;
    for (size_t i = 0; i < _fields.size(); ++i) {
      Field& field = _fields[i];
      field.cost = end - field.middle.z < 1 ? 0 : kNever;
      for (size_t k = 0; k < i; ++k) {
        const float cost = _fields[k].cost + Effort(field.middle, _fields[k].middle);
        if (cost >= field.cost) continue;
        field.cost = cost;
        field.next = static_cast<int>(k);
      }
    }
  }

  // Presses the keys for the next frame.
  void Step() {
    const Vec3 place = Road::RunnersPlace();
    _pause -= Clock::Delta();
    if (_pause > 0) return Road::Steer({}, false);
    if (_random.Range(0.0f, 1.0f) < Clock::Delta() / kSecondsBetweenStops) _pause = 1;
    const Vec3 way = Goal(place) - place;
    const Vec3 ahead = glm::normalize(Vec3(way.x, 0, way.z));
    const float speed = std::max(4.0f, Road::Runner()->Controller()->StableMoveSpeedMax());
    if (!Road::Runner()->IsGrounded()) return Run(Nearest(ahead), true);

    // The straightest way that has ground, or land within a jump.
    std::array<Vec3, 8> ways = Directions();
    const Vec3 wanted = ahead + 0.4f * _last;  // stay on one side when going round something
    std::ranges::sort(ways, {}, [&](const Vec3& one) { return -glm::dot(one, wanted); });
    for (const Vec3& one : ways) {
      if (IsBlocked(place, one, speed)) continue;
      _last = one;
      if (HasGround(place + one * std::max(0.6f, speed * 0.13f))) return Run(one, false);
      for (float time = 0.2f; time < 0.8f; time += 0.1f)
        if (HasGround(place + one * (speed * time))) return Jump(one);
    }
    Run(ways[0], true);
  }

  void Stop() { Road::Steer({}, false); }

 private:
  static constexpr float kHalf = 7.2f;  // half the width of a field
  static constexpr float kNever = 1e9f;
  static constexpr float kSecondsBetweenStops = 60;
  static constexpr float kLate = 0.25f;  // seconds

  struct Field {
    Vec3 middle;
    float cost = kNever;  // from here to the end
    int next = -1;
  };

  static float Gap(float distance) { return std::max(0.0f, std::abs(distance) - 2 * kHalf); }

  float Effort(const Vec3& from, const Vec3& to) const {
    const float gap = std::hypot(Gap(to.x - from.x), Gap(to.z - from.z));
    if (gap > 12 || to.z - from.z < 1) return kNever;
    const bool isGuarded = std::ranges::any_of(
        _zones, [&](const auto& zone) { return zone && zone->IsInsideHorizontalFast(to); });
    return glm::distance(from, to) + 4 * gap * gap + (isGuarded ? 10000.0f : 0.0f);
  }

  // The near side of the next field, with as little turning as possible. Who is already that far
  // goes on to its middle, or he would turn about there.
  Vec3 Goal(const Vec3& place) {
    // In the air the next field stays the one that the jump was meant for, until he is past its
    // middle.
    if (Road::Runner()->IsGrounded())
      _here = NearestField(place);
    else if (_here && _here->next >= 0 && place.z > At(_here->next).middle.z)
      _here = &At(_here->next);
    if (!_here || _here->next < 0) return place + Vec3(0, 0, 10);
    const Vec3 next = At(_here->next).middle;
    return {std::clamp(place.x, next.x - 4.5f, next.x + 4.5f), next.y,
            std::clamp(place.z + 1, next.z - 4.5f, next.z)};
  }

  const Field& At(int place) const { return _fields[static_cast<size_t>(place)]; }

  const Field* NearestField(const Vec3& place) const {
    const Field* nearest = nullptr;
    float least = kNever;
    for (const Field& field : _fields) {
      const float distance =
          std::max(std::abs(field.middle.x - place.x), std::abs(field.middle.z - place.z)) +
          0.2f * std::abs(field.middle.y - place.y);
      if (distance >= least) continue;
      least = distance;
      nearest = &field;
    }
    return nearest;
  }

  // The eight directions that the keys can give, seen from the camera.
  static std::array<Vec3, 8> Directions() {
    const Vec3 view = Camera::Main()->GetTransform().Forward();
    const float start = std::atan2(view.x, view.z);
    std::array<Vec3, 8> all;
    for (size_t i = 0; i < all.size(); ++i) {
      const float angle = start + static_cast<float>(i) * kPi / 4;
      all[i] = {std::sin(angle), 0, std::cos(angle)};
    }
    return all;
  }
  static Vec3 Nearest(const Vec3& ahead) {
    return std::ranges::max(Directions(), {},
                            [&](const Vec3& one) { return glm::dot(one, ahead); });
  }

  static bool HasGround(const Vec3& place) {
    return Physics::Raycast(place + 2.5f * kUp, -kUp, 5).has_value();
  }
  bool IsBlocked(const Vec3& place, const Vec3& way, float speed) const {
    const Vec3 soon = place + way * std::max(1.5f, speed * 0.15f);
    for (const auto& zone : _zones)
      if (zone && zone->IsInsideHorizontalFast(soon) && !zone->IsInsideHorizontalFast(place))
        return true;
    const auto hit =
        Physics::SphereCast(place + 1.1f * kUp, 0.35f, way, std::max(1.2f, speed * 0.12f));
    return hit && hit->normal.y < 0.6f;  // slopes don't count
  }

  void Jump(const Vec3& way) {
    if (!std::exchange(_isJumpPlanned, true)) _late = _random.Range(0, 25) == 0 ? kLate : 0;
    _late -= Clock::Delta();
    if (_late > 0) return Run(way, false);
    _isJumpPlanned = false;
    Run(way, true);
  }

  // No person turns in every frame.
  void Run(const Vec3& way, bool jumps) {
    constexpr double kShortest = 0.1;  // seconds
    if (way != _way && Clock::Time() >= _turnedAt + kShortest) {
      _way = way;
      _turnedAt = Clock::Time();
    }
    Road::Steer(_way, jumps);
  }

  Random _random;
  std::vector<Field> _fields;    // the last of the course first
  const Field* _here = nullptr;  // where it last stood
  std::vector<Ref<ZTL_AI_Boss_Zone>> _zones;
  Vec3 _last{0, 0, 1}, _way{0, 0, 1};
  double _turnedAt = 0;
  float _pause = 0, _late = 0;  // seconds
  bool _isJumpPlanned = false;
};

}  // namespace Game
