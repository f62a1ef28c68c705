/*
 * Moves the segments of all tails from a single late-update subscription, in the order in which
 * they were created. For an active segment, gravity acts first, then the pull towards its target,
 * then the wave if one is playing; each step starts from the position the former left. Segments
 * stay registered from creation to destruction, even while they wait in a pool, and are skipped
 * while inactive. Construct has to run before a segment can move, as it supplies the settings, the
 * target and the gravity component.
 */
#include "game/character/tail/character_tail_segment.h"

#include "base/core/components/mono_callback.h"
#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/physics/physics.h"

namespace Game {

REGISTER_TYPE(CharacterTailSegment, "Game.CharacterTailSegment", Component);
REGISTER_TYPE(CharacterTailSegmentGravity, "Game.CharacterTailSegmentGravity", Component);

// Compared with a length when Follow picks a position, but with a squared length when it turns, so
// turning already stops within 0.01 of the target.
constexpr float kNoWay = 1e-4f;

void SegmentConfig::Describe(Fields& fields) {
  fields("_segmentPrefab", _segmentPrefab);
  fields("_segmentCount", _segmentCount);
  fields("_segmentScale", _segmentScale);
  fields("_applyBodyColor", _applyBodyColor);
  fields("_bodyColor", _bodyColor);
  fields("_followDistance", _followDistance);
  fields("_followSpeed", _followSpeed);
  fields("_rotateSpeed", _rotateSpeed);
  fields("_gravity", _gravity);
  fields("_gravityVelocityMax", _gravityVelocityMax);
  fields("_groundOffset", _groundOffset);
  fields("_groundLayerMask", _groundLayerMask);
}

// ---- Sinking

float CharacterTailSegmentGravity::GetGroundY() const {
  const Vec3 place = GetTransform().Position();
  // The ray starts above the segment by the ground offset, so ground is still found when the
  // centre has dipped slightly below it.
  std::optional<RayHit> hit = Physics::Raycast(place + kUp * _segmentConfig->_groundOffset, -kUp,
                                               RaycastDistance, _segmentConfig->_groundLayerMask);
  // With nothing in reach the ground counts as far below, so the segment keeps sinking.
  return hit ? hit->point.y : place.y - RaycastDistance;
}

void CharacterTailSegmentGravity::UpdateGravity() {
  if (!_groundCheck) return;
  const Vec3 place = GetTransform().Position();
  // Rest height is the ground plus the offset: over ground at 0 with an offset of 0.5, sinking
  // ends at 0.5. The check then switches itself off, which saves the raycast until SetGroundCheck
  // turns it on again.
  if (place.y <= GetGroundY() + _segmentConfig->_groundOffset) {
    _groundCheck = false;
    return;
  }
  // Downward speed is negative and capped: with the default values it reaches its limit of 5 after
  // about half a second.
  _verticalVelocity = std::clamp(_verticalVelocity - _segmentConfig->_gravity * Clock::Delta(),
                                 -_segmentConfig->_gravityVelocityMax, 0.0f);
  GetTransform().SetPosition(place + kUp * (_verticalVelocity * Clock::Delta()));
}

// ---- One segment

void CharacterTailSegment::OnCreate() {
  // Taken once, so that SetScale multiplies the original size and repeated calls don't add up.
  _baseLocalScale = GetTransform().LocalScale();
  CharacterTail_Static::Register(this);
}
void CharacterTailSegment::OnDestroy() { CharacterTail_Static::Unregister(this); }

// Runs again when a pooled segment is reused, so motion and wave from its earlier use are cleared.
void CharacterTailSegment::Construct(const SegmentConfig& config, const Ref<Transform>& target) {
  _segmentConfig = &config;
  _targetTransform = target;
  // A target that isn't a segment itself must be the head, and only then does Follow add _offset.
  _targetIsHead = target && !target->Owner().Get<CharacterTailSegment>();
  _velocity = {0, 0, 0};
  _wave.reset();
  _gravity = Get<CharacterTailSegmentGravity>();
  if (!_gravity) _gravity = Owner().Add<CharacterTailSegmentGravity>();
  _gravity->Construct(config);
}

void CharacterTailSegment::SetScale(float scaleMultiplier, float followDistanceMultiplier) {
  GetTransform().SetLocalScale(_baseLocalScale * std::max(scaleMultiplier, 0.0f));
  _followDistanceMultiplier = std::max(followDistanceMultiplier, 0.0f);
}

void CharacterTailSegment::SetColor(const Color& color) {
  static const int kBaseColor = ShaderProperty::Id("_BaseColor"),
                   kColor = ShaderProperty::Id("_Color");
  for (const Ref<Renderer>& renderer : Owner().GetAllInChildren<Renderer>(true)) {
    // Starting from the renderer's present block keeps its other properties. Both names are set
    // because shaders differ in what they call their main colour.
    PropertyBlock look = renderer->Block();
    look.SetColor(kBaseColor, color);
    look.SetColor(kColor, color);
    renderer->SetBlock(look);
  }
}

void CharacterTailSegment::SnapBehind(const Vec3& position, const Quat& rotation) {
  GetTransform().SetPositionAndRotation(position, rotation);
  // Otherwise the smoothing would carry the old motion on from the new place.
  _velocity = {0, 0, 0};
}

void CharacterTailSegment::PlayWaveAnimation(float amplitude, float frequency, float phaseOffset) {
  _wave = {amplitude, frequency, phaseOffset, GetTransform().LocalPosition()};
}

void CharacterTailSegment::StopWaveAnimation() {
  if (!_wave) return;
  // Only x and z return to the middle; the height may have changed through sinking or following.
  GetTransform().SetLocalPosition(
      {_wave->middle.x, GetTransform().LocalPosition().y, _wave->middle.z});
  _wave.reset();
}

void CharacterTailSegment::UpdateSegmentLate() {
  // Also covers a segment that was never constructed and so has no _gravity.
  if (!_targetTransform) return;
  _gravity->UpdateGravity();
  Follow();
  // Has to come last: it overwrites x and z, so during a wave only the height from the steps
  // before remains.
  if (_wave) Sway();
}

void CharacterTailSegment::Follow() {
  Transform& place = GetTransform();
  const Vec3 target = _targetTransform->Position() + (_targetIsHead ? _offset : Vec3(0));
  const Vec3 way = target - place.Position();
  const float length = glm::length(way);
  const float gap = _segmentConfig->_followDistance * _followDistanceMultiplier;
  // The goal lies on the line to the target, short of it by the gap: from 2 away with a gap of 0.8
  // the segment moves 1.2 closer, from 0.5 away it backs off by 0.3. If both coincide there is no
  // direction to divide out.
  const Vec3 wanted = length > kNoWay ? target - way / length * gap : target;
  // The smoothing time is the frame time times _followSpeed: 20 at 60 frames a second gives a
  // third of a second.
  place.SetPosition(SmoothDamp(place.Position(), wanted, _velocity,
                               Clock::Delta() * _segmentConfig->_followSpeed, Clock::Delta()));
  if (SquaredLength(way) > kNoWay)
    place.SetRotation(Slerp(place.Rotation(), LookRotation(way),
                            Clamp01(Clock::Delta() * _segmentConfig->_rotateSpeed)));
}

void CharacterTailSegment::Sway() {
  // Sine on x and cosine on z make a circle around the middle with the amplitude as its radius.
  const float angle = static_cast<float>(Clock::Time()) * _wave->frequency + _wave->phase;
  GetTransform().SetLocalPosition({_wave->middle.x + _wave->amplitude * std::sin(angle),
                                   GetTransform().LocalPosition().y,
                                   _wave->middle.z + _wave->amplitude * std::cos(angle)});
}

// ---- All of them

struct Tails {
  std::vector<Ref<CharacterTailSegment>> segments;
  bool isSubscribed = false;
};
static RunStatic<Tails> s_tails;

void CharacterTail_Static::Register(const Ref<CharacterTailSegment>& segment) {
  s_tails->segments.push_back(segment);
  Ref<Parlex::MonoCallback> callback = Parlex::MonoCallback::Instance();
  // One subscription serves all segments. If the callback doesn't exist yet, the segment is listed
  // anyway and the next one to register tries again.
  if (s_tails->isSubscribed || !callback) return;
  callback->EventLateUpdate.Add(&CharacterTail_Static::UpdateSegments);
  s_tails->isSubscribed = true;
}

void CharacterTail_Static::Unregister(const Ref<CharacterTailSegment>& segment) {
  std::erase(s_tails->segments, segment);
}

void CharacterTail_Static::UpdateSegments() {
  // An index and a copied reference stay valid if the list grows during the loop, which iterators
  // wouldn't.
  for (size_t i = 0; i < s_tails->segments.size(); ++i)
    if (Ref<CharacterTailSegment> segment = s_tails->segments[i];
        segment && segment->IsActiveAndEnabled())
      segment->UpdateSegmentLate();
}

}  // namespace Game
