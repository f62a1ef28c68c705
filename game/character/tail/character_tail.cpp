/*
 * Builds a chain of pooled segments and keeps it as long as _config says. Each new segment gets
 * the one before it as its target, the first one the head, and from then on moves itself; the code
 * here places segments only when they are laid out at once. Events of the character above pass
 * ground contact and scale on to the segments, start the falling apart on death and the regrowth
 * on revival. _config._segmentCount is the wanted length and _segments the present one, and the
 * two differ while the tail falls apart.
 */
#include "game/character/tail/character_tail.h"

#include "base/core/pool/pool_prefab_shared.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(CharacterTail, "Game.CharacterTail", MonoCached);

void CharacterTail::Describe(Fields& fields) {
  fields("_targetTransform", _targetTransform);
  fields("_config", _config);
  fields("_destroyEffectPrefab", _destroyEffectPrefab);
}

// ---- Life

void CharacterTail::OnStart() {
  MonoCached::OnStart();
  _host = GetInParents<ICharacterEventSource>(true);
  if (_host) {
    _host->EventGroundedChanged().Add(this, &CharacterTail::SetSegmentGravity);
    _host->EventScaleChanged().Add(this, &CharacterTail::SetSegmentScaleMultiplier);
    _host->EventDead().Add(this, &CharacterTail::OnDead);
    _host->EventRevive().Add(this, &CharacterTail::OnRevive);
    // Read before UpdateTail, because AddSegment scales new segments with this value.
    _segmentScaleMultiplier = std::max(_host->CurrentScale(), 0.0f);
  }
  UpdateTail();
  // Laid out straight: until the first step all of them would be one ball.
  SnapSegmentsSineWave(0, 0, _config._followDistance * _segmentScaleMultiplier);
  // Has to follow UpdateTail, since SetSegmentGravity reaches only segments that are already in
  // the list.
  if (_host) SetSegmentGravity(_host->IsGrounded());
}

void CharacterTail::OnEnable() {
  MonoCached::OnEnable();
  SetSegmentsActive(true);
}
void CharacterTail::OnDisable() {
  MonoCached::OnDisable();
  SetSegmentsActive(false);
}

// ---- Its length

void CharacterTail::SetSegmentCount(int count) {
  // Storing the wanted length first lets UpdateTail do the work from either direction. The event
  // is raised even if the count stays the same.
  _config._segmentCount = count;
  UpdateTail();
  SetSegmentScaleMultiplier(_segmentScaleMultiplier);
  EventSegmentCountChanged.Raise();
}

// Adds or removes at the end only, so the remaining segments keep their targets. The clamp to 0
// matters for a negative count: with -1 an empty tail would still count as too long, and
// RemoveLastSegment does nothing on an empty list, so the loop would never end.
void CharacterTail::UpdateTail() {
  while (CurrentSegmentCount() < _config._segmentCount) AddSegment();
  while (CurrentSegmentCount() > std::max(_config._segmentCount, 0)) RemoveLastSegment();
}

void CharacterTail::AddSegment() {
  const Ref<Transform> before =
      _segments.empty() ? _targetTransform : Ref<Transform>(&_segments.back()->GetTransform());
  Ref<SceneObject> object =
      PoolPrefabShared::Get(_config._segmentPrefab, before->Position(), {1, 0, 0, 0});
  // An object from the pool may already carry the component from an earlier use.
  auto segment = object->Get<CharacterTailSegment>();
  if (!segment) segment = object->Add<CharacterTailSegment>();
  segment->SetEnabled(true);
  // The segment keeps a pointer to this tail's _config, so later changes to distances or speeds
  // act on it at once. Construct also sets up the gravity component that SetGroundCheck relies on.
  segment->Construct(_config, before);
  Scale(*segment);
  if (_config._applyBodyColor) segment->SetColor(_config._bodyColor);
  // Being active also marks the segment as in use: Release ignores inactive ones.
  object->SetActive(true);
  _segments.push_back(segment);
}

// One that is switched off is back in its pool already.
void CharacterTail::Release(const Ref<CharacterTailSegment>& segment) {
  if (!segment || !segment->Owner().ActiveSelf()) return;
  // Switched off before it is handed back, so that a second Release of the same segment returns
  // early.
  segment->Owner().SetActive(false);
  PoolPrefabShared::Release(&segment->Owner());
}

void CharacterTail::RemoveLastSegment() {
  if (_segments.empty()) return;
  Release(_segments.back());
  _segments.pop_back();
}

// Keeps the segments before the index: of 20 segments, index 14 removes 6 and leaves 14. An index
// outside the tail removes nothing and raises no event. The wanted length is lowered too, or the
// next UpdateTail would grow the tail back.
int CharacterTail::RemoveSegmentsFrom(int index) {
  const int count = CurrentSegmentCount();
  if (index < 0 || index >= count) return 0;
  while (CurrentSegmentCount() > index) RemoveLastSegment();
  _config._segmentCount = index;
  EventSegmentCountChanged.Raise();
  return count - index;
}

void CharacterTail::DestroySegments() {
  // OnDisable switches the segments off, and Release would take those for returned ones. Without
  // this they would leave the list but never reach the pool.
  SetSegmentsActive(true);
  while (!_segments.empty()) RemoveLastSegment();
}

// ---- Its segments

int CharacterTail::GetSegmentIndex(const Ref<CharacterTailSegment>& segment) const {
  auto found = std::ranges::find(_segments, segment);
  return found == _segments.end() ? -1 : static_cast<int>(found - _segments.begin());
}

std::vector<Vec3> CharacterTail::GetSegmentPositions(int fromIndex) const {
  std::vector<Vec3> positions;
  // Clamped before the cast, as -1 would turn into a huge index. A start past the end gives an
  // empty result.
  for (size_t i = static_cast<size_t>(std::max(fromIndex, 0)); i < _segments.size(); ++i)
    if (_segments[i]) positions.push_back(_segments[i]->GetTransform().Position());
  return positions;
}

void CharacterTail::SetSegmentGravity(bool on) {
  for (const Ref<CharacterTailSegment>& segment : _segments)
    if (segment) segment->SetGroundCheck(on);
}

void CharacterTail::Scale(CharacterTailSegment& segment) {
  // Size takes both factors, spacing only the character's: at a multiplier of 2 and a
  // _segmentScale of 0.75 a ball is 1.5 times its base size, and a _followDistance of 0.8 becomes
  // 1.6.
  segment.SetScale(_segmentScaleMultiplier * _config._segmentScale, _segmentScaleMultiplier);
}
void CharacterTail::SetSegmentScaleMultiplier(float multiplier) {
  _segmentScaleMultiplier = std::max(multiplier, 0.0f);
  for (const Ref<CharacterTailSegment>& segment : _segments)
    if (segment) Scale(*segment);
}

void CharacterTail::SetSegmentsActive(bool active) {
  for (const Ref<CharacterTailSegment>& segment : _segments)
    if (segment) segment->Owner().SetActive(active);
}

// ---- Laid out behind the head

Vec3 CharacterTail::FlatBackward() const {
  const Vec3 forward = _targetTransform->Forward() * Vec3(1, 0, 1);
  // A head that looks straight up or down has almost no level direction, and normalizing that
  // would divide by nearly zero, so the world's forward axis stands in.
  return SquaredLength(forward) < 1e-4f ? -kForward : -glm::normalize(forward);
}

void CharacterTail::SnapSegmentsToHead() {
  const Vec3 back = FlatBackward();
  for (size_t i = 0; i < _segments.size(); ++i)
    if (_segments[i])
      _segments[i]->SnapBehind(_targetTransform->Position() + back * static_cast<float>(i + 1),
                               LookRotation(back));
}

void CharacterTail::SnapSegmentsSineWave(float amplitude, float frequency,
                                         float spacingMultiplier) {
  // The backward direction is level, so its cross product with up can't vanish.
  const Vec3 back = FlatBackward(), side = glm::normalize(glm::cross(back, kUp));
  const auto count = static_cast<float>(_segments.size());
  for (size_t i = 0; i < _segments.size(); ++i) {
    if (!_segments[i]) continue;
    const auto number = static_cast<float>(i + 1);
    // The swing grows with the square of the place in the tail: four segments get 1/16, 1/4, 9/16
    // and all of the amplitude, so the part near the head stays almost straight. An amplitude of
    // 0, as in OnStart, gives a straight line.
    const float width = amplitude * (number / count) * (number / count),
                angle = -frequency * number;
    // The slope of the wave at this segment, with the width taken as constant. It points towards
    // the tail's end, so its negative turns the segment along the wave towards the head. Without
    // spacing and swing it is zero and gives no direction, hence the fallback below.
    const Vec3 curve = back * spacingMultiplier - side * (width * frequency * std::cos(angle));
    _segments[i]->SnapBehind(_targetTransform->Position() + back * (number * spacingMultiplier) +
                                 side * (width * std::sin(angle)),
                             LookRotation(SquaredLength(curve) <= 1e-4f ? back : -curve));
  }
}

void CharacterTail::AlignSegmentsStraightBehindPlayer() {
  const Vec3 forward = _targetTransform->Forward();
  for (size_t i = 0; i < _segments.size(); ++i)
    if (_segments[i])
      _segments[i]->SnapBehind(
          _targetTransform->Position() -
              forward * Vec3(1, 0, 1) * (FOLLOW_DISTANCE * static_cast<float>(i + 1)),
          LookRotation(-forward));
}

void CharacterTail::PlayWaveAnimationAll(float amplitude, float frequency) {
  // Comes first because PlayWaveAnimation takes the segment's current place as the middle of its
  // motion.
  AlignSegmentsStraightBehindPlayer();
  for (size_t i = 0; i < _segments.size(); ++i)
    if (_segments[i])
      _segments[i]->PlayWaveAnimation(amplitude, frequency,
                                      static_cast<float>(i) * glm::pi<float>() / 6);
}
void CharacterTail::StopWaveAnimationAll() {
  for (const Ref<CharacterTailSegment>& segment : _segments)
    if (segment) segment->StopWaveAnimation();
}

// ---- Falling apart

void CharacterTail::OnDead() {
  // Saved now, since the last step of the sequence sets the configured count to 0.
  _segmentCountBeforeDeath = _config._segmentCount;
  DestroyTailSequential(0.1f, 1.5f);
}

void CharacterTail::OnRevive() {
  // A sequence still running would go on breaking the regrown segments and end by setting the
  // count to 0.
  _sequenceTailDestroy.Kill();
  if (_segmentCountBeforeDeath <= 0) return;
  // Leftovers go as well, so that the chain is linked anew from the head instead of from segments
  // that have already broken off.
  DestroySegments();
  SetSegmentCount(_segmentCountBeforeDeath);
}

void CharacterTail::DestroyTailSequential(float delay, float duration) {
  DestroyInOrder(_segments, delay, duration);
}

// Starts at the centre and goes on to both sides in turn.
void CharacterTail::DestroyTailSequentialFromIndex(int centre, float delay, float duration) {
  const int count = CurrentSegmentCount();
  if (count == 0) return;
  centre = std::clamp(centre, 0, count - 1);
  Segments order{_segments[static_cast<size_t>(centre)]};
  // Five segments with centre 1 go in the order 1, 0, 2, 3, 4. Counting up to count - 1 reaches
  // the far end from any centre; indices outside the tail are skipped.
  for (int away = 1; away < count; ++away)
    for (int index : {centre - away, centre + away})
      if (index >= 0 && index < count) order.push_back(_segments[static_cast<size_t>(index)]);
  DestroyInOrder(order, delay, duration);
}
void CharacterTail::DestroyTailSequentialFromSegment(const Ref<CharacterTailSegment>& segment,
                                                     float delay, float duration) {
  const int index = GetSegmentIndex(segment);
  if (index >= 0) DestroyTailSequentialFromIndex(index, delay, duration);
}

void CharacterTail::DestroyInOrder(const Segments& order, float delay, float duration) {
  // A second call while the tail is falling apart is ignored, so two sequences never compete for
  // the same segments.
  if (_segments.empty() || _sequenceTailDestroy.IsPlaying()) return;
  _sequenceTailDestroy = Sequence::Make(this);
  float passed = 0;
  // Single steps start only before the duration is over: a delay of 0.1 and a duration of 0.55
  // allow six, at 0 to 0.5. The callback holds its own reference to the segment, because the list
  // shrinks while the sequence plays.
  for (size_t i = 0; i < order.size() && passed < duration; ++i, passed += delay)
    _sequenceTailDestroy.AppendCallback([this, segment = order[i]] { Break(segment); })
        .AppendInterval(delay);
  // Takes whatever is left at once, and only now sets the count and raises the event, so listeners
  // hear of the whole collapse once.
  _sequenceTailDestroy.AppendCallback([this] {
    while (!_segments.empty()) Break(_segments.back());
    _config._segmentCount = 0;
    EventSegmentCountChanged.Raise();
  });
}

void CharacterTail::Break(const Ref<CharacterTailSegment>& segment) {
  const Ref<CharacterTailSegment> gone = segment;  // `segment` may refer into the list
  // Erased even if null: a null entry left at the back would keep the closing loop of
  // DestroyInOrder from ending.
  std::erase(_segments, gone);
  if (!gone) return;
  SpawnDestroyEffect(gone->GetTransform().Position());
  Release(gone);
}

void CharacterTail::SpawnDestroyEffect(const Vec3& position) {
  if (_destroyEffectPrefab)
    PoolPrefabShared::Get(_destroyEffectPrefab, position, {1, 0, 0, 0})->SetActive(true);
}

}  // namespace Game
