#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/tween/tween.h"
#include "game/character/i_character_event_source.h"
#include "game/character/tail/character_tail_segment.h"

namespace Game {

// A chain of balls that winds behind a character like the body of a snake. It falls apart when the
// character dies and is back when the character revives. Without a character above it, it only
// follows.
class CharacterTail : public MonoCached {
 public:
  static constexpr float FOLLOW_DISTANCE = 1;  // between segments that are laid out

  Event<> EventSegmentCountChanged;

  // ---- Its length
  int CurrentSegmentCount() const { return static_cast<int>(_segments.size()); }
  void SetSegmentCount(int count);
  void UpdateTail();  // brings it to its configured length
  virtual void AddSegment();
  void RemoveLastSegment();
  int RemoveSegmentsFrom(int index);  // returns how many were removed
  virtual void DestroySegments();

  // ---- Its segments
  int GetSegmentIndex(const Ref<CharacterTailSegment>& segment) const;  // -1: not of this tail
  std::vector<Vec3> GetSegmentPositions(int fromIndex) const;
  void SetSegmentGravity(bool on);
  void SetSegmentScaleMultiplier(float multiplier);
  void SetSegmentsActive(bool active);

  // ---- Laid out behind the head
  void SnapSegmentsToHead();
  void SnapSegmentsSineWave(float amplitude, float frequency, float spacingMultiplier);
  void AlignSegmentsStraightBehindPlayer();
  void PlayWaveAnimationAll(float amplitude, float frequency);
  void StopWaveAnimationAll();

  // ---- Falling apart: one after another, and after the duration all that are left
  void DestroyTailSequential(float delay, float duration);
  void DestroyTailSequentialFromIndex(int centre, float delay, float duration);
  void DestroyTailSequentialFromSegment(const Ref<CharacterTailSegment>& segment, float delay,
                                        float duration);
  void SpawnDestroyEffect(const Vec3& position);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override { DestroySegments(); }

 private:
  using Segments = std::vector<Ref<CharacterTailSegment>>;

  static void Release(const Ref<CharacterTailSegment>& segment);
  void Scale(CharacterTailSegment& segment);
  Vec3 FlatBackward() const;
  void Break(const Ref<CharacterTailSegment>& segment);
  void DestroyInOrder(const Segments& order, float delay, float duration);

  void OnDead();
  void OnRevive();

  Ref<Transform> _targetTransform;  // the head
  SegmentConfig _config;
  Ref<SceneObject> _destroyEffectPrefab;  // a template
  Ref<ICharacterEventSource> _host;

  Segments _segments;  // from the head backwards
  float _segmentScaleMultiplier = 1;
  int _segmentCountBeforeDeath = 0;
  Sequence _sequenceTailDestroy;
};

}  // namespace Game
