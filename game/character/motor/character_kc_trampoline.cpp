#include "engine/core/clock.h"
#include "game/character/character.h"
#include "game/character/character_events.h"
#include "game/character/motor/character_kc.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/motor/platform_trampoline.h"

// Trampolines: the character finds them below itself and throws itself up.
namespace Game {

namespace {

constexpr float kLaunchDelay = 0.05f;  // seconds from the touch to the throw
constexpr float kSamePlace = 2;        // metres; within them the next bounce is as high as the last
constexpr float kSameFall = 0.5f;      // metres; this close to the last throw, a fall comes from it
constexpr float kLeastRepeatedHeight = 5;

// The speed that is needed to rise this high, in spite of drag and the first step's gravity.
float SpeedToRise(float height) {
  const auto& tuning = Factory_CharacterKC::Get();
  const float gravity = glm::length(tuning.gravity), speed = std::sqrt(2 * gravity * height);
  return speed * (1 + tuning.airDrag * speed / (3 * gravity)) + gravity * Clock::StepLength() / 2;
}

}  // namespace

void CharacterKC::GroundHit(const MotorHit& hit) {
  TryLaunch(&hit.collider, hit.point.y);
  _leftGroundY = kNoHeight;
}

// Throws wait for the end of the last one, or they would add up.
bool CharacterKC::TryLaunch(const Ref<Collider>& collider, float height) {
  if (_flight != Flight::Own) return false;
  bool isThrown = false;
  Parlex::OptCollisionLookup::ForEach<ICharacterCollidable>(
      collider, [&](const Ref<ICharacterCollidable>& owner) {
        auto* trampoline = isThrown ? nullptr : dynamic_cast<Platform_Trampoline*>(owner.Get());
        if (!trampoline) return;
        std::optional<float> rise = LaunchHeight(*trampoline, height);
        if (rise) Launch(*trampoline, *rise);
        isThrown = rise.has_value();
      });
  return isThrown;
}

// Right after a landing, trampolines that the feet only come close to count as well.
bool CharacterKC::LaunchFromBelow() {
  if (!_motor) return false;
  Capsule capsule = CurrentCapsule();
  Vec3 up = _motor->Up(), center = _motor->TransientPosition() + up * capsule.centerHeight;
  Vec3 half = up * std::max(0.0f, capsule.height / 2 - capsule.radius);
  LayerMask layers{_motor->CollidableLayers().bits & _motor->StableGroundLayers().bits};
  std::array<Ref<Collider>, 16> buffer;
  std::span<Ref<Collider>> touched = Physics::OverlapCapsule(
      center - half, center + half, capsule.radius + 0.05f, buffer, layers, Triggers::Include);
  for (const Ref<Collider>& collider : touched)
    if (TryLaunch(collider, collider->ClosestPoint(_motor->TransientPosition()).y)) return true;
  return false;
}

// How high the trampoline throws; none if it doesn't.
std::optional<float> CharacterKC::LaunchHeight(const Platform_Trampoline& trampoline,
                                               float height) const {
  if (trampoline.Mode() == BounceMode::ExactHeight) return trampoline.ExactHeight();
  Vec3 way = _motor->TransientPosition() - _lastLaunchPlace;
  float from = _apexY != kNoHeight ? _apexY : _leftGroundY;
  // Bounces from edge to edge of one trampoline would add up.
  const bool isOwnThrow = std::abs(from - height - _lastLaunchHeight) < kSameFall;
  if (_lastTrampoline == &trampoline &&
      (isOwnThrow || SquaredLength(way) <= kSamePlace * kSamePlace))
    return std::max(_lastLaunchHeight, kLeastRepeatedHeight);
  if (from == kNoHeight || from - height < trampoline.MinFallToActivate()) return std::nullopt;
  return (from - height) * trampoline.Multiplier();
}

void CharacterKC::Launch(Platform_Trampoline& trampoline, float height) {
  const float speed = SpeedToRise(height);
  _flight = Flight::Launching;
  _lastTrampoline = &trampoline;
  _lastLaunchHeight = height;
  _lastLaunchPlace = _motor->TransientPosition();
  _motor->ForceUnground(0.25f);
  _launch.Stop();
  _launch = TweenHandle::Delay(this, kLaunchDelay, [this, speed] {
    _flight = Flight::Launched;
    _timeSinceLastAbleToJump = std::numeric_limits<float>::infinity();  // no jump at the top
    AddVelocity(Normalized(_motor->Up()) * speed);
  });
  trampoline.TriggerBounce(OwnerCharacter);
  Parlex::StaticBus<Event_Trampoline_Bounced>::Post(
      {.character = OwnerCharacter, .requiredVelocity = speed});
}

}  // namespace Game
