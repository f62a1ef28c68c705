#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/render/renderer.h"
#include "engine/scene/layers.h"

namespace Game {

// What all segments of a tail have in common.
struct SegmentConfig {
  Ref<SceneObject> _segmentPrefab;  // a template
  int _segmentCount = 5;
  float _segmentScale = 0.75f;  // of the character's
  bool _applyBodyColor = true;
  Color _bodyColor = Color::White;
  float _followDistance = 0.8f;
  float _followSpeed = 20;  // a larger value makes segments slower
  float _rotateSpeed = 20;
  float _gravity = 9.81f, _gravityVelocityMax = 5;
  float _groundOffset = 0.5f;
  LayerMask _groundLayerMask;

  void Describe(Fields& fields);
};

// Lets a segment sink until it lies on the ground.
class CharacterTailSegmentGravity : public Component {
 public:
  static constexpr float RaycastDistance = 5;

  void Construct(const SegmentConfig& config) { _segmentConfig = &config; }
  void SetGroundCheck(bool on) { _groundCheck = on; }
  void UpdateGravity();
  float GetGroundY() const;

 private:
  const SegmentConfig* _segmentConfig = nullptr;  // its tail's
  bool _groundCheck = false;
  float _verticalVelocity = 0;
};

// One ball of a tail. It follows the one before it, the first one the character's head.
class CharacterTailSegment : public Component {
 public:
  void Construct(const SegmentConfig& config, const Ref<Transform>& target);
  void SetScale(float scaleMultiplier, float followDistanceMultiplier);
  void SetColor(const Color& color);
  void SetGroundCheck(bool on) { _gravity->SetGroundCheck(on); }
  void SnapBehind(const Vec3& position, const Quat& rotation);
  void PlayWaveAnimation(float amplitude, float frequency, float phaseOffset);
  void StopWaveAnimation();
  void UpdateSegmentLate();

  void Describe(Fields& fields) override { fields("_offset", _offset); }
  void OnCreate() override;
  void OnDestroy() override;

 private:
  struct Wave {
    float amplitude, frequency, phase;
    Vec3 middle;
  };
  void Follow();
  void Sway();

  Vec3 _offset{0, 0.5f, 0};  // from the head
  Ref<Transform> _targetTransform;
  bool _targetIsHead = false;
  const SegmentConfig* _segmentConfig = nullptr;
  Ref<CharacterTailSegmentGravity> _gravity;
  Vec3 _velocity{0, 0, 0}, _baseLocalScale{1, 1, 1};
  float _followDistanceMultiplier = 1;
  std::optional<Wave> _wave;
};

// Moves the segments of all tails after each frame.
class CharacterTail_Static {
 public:
  static void Register(const Ref<CharacterTailSegment>& segment);
  static void Unregister(const Ref<CharacterTailSegment>& segment);
  static void UpdateSegments();
};

}  // namespace Game
