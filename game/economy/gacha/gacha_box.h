#pragma once

#include <functional>

#include "base/core/audio/audio_manager.h"
#include "engine/animation/animator.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "engine/render/renderer.h"
#include "engine/tween/tween.h"

namespace Game {

// Lets the model of a box fly in front of the camera and burst. Lengths in metres, times in
// seconds.
class Gacha_Box : public Component {
 public:
  enum class SpawnMode { Falldown = 0, Recall = 1 };

  // Without a camera the main one is used. Returns false when it cannot play; then neither function
  // is called.
  bool Play(const Ref<Camera>& targetCamera, std::function<void()> onOpen,
            std::function<void()> onComplete);

  // Plays a new box and returns it, or none without a template.
  static Ref<Gacha_Box> SpawnAndPlay(const Ref<Gacha_Box>& boxTemplate,
                                     const Ref<Camera>& targetCamera, const Ref<Transform>& parent,
                                     std::function<void()> onOpen,
                                     std::function<void()> onComplete);

  Ref<Camera> ActiveCamera() const { return _activeCamera ? _activeCamera : ResolveCamera({}); }
  Transform& RewardRoot() const { return _rewardRoot ? *_rewardRoot : GetTransform(); }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override;

 private:
  struct Pose {
    Vec3 position{0, 0, 0};
    Quat rotation{1, 0, 0, 0};
  };

  Ref<Camera> ResolveCamera(const Ref<Camera>& camera) const;
  float RestingDistance() const;
  void AppendDrop();
  void AppendRecall();
  Vec3 RecallStart() const;
  std::vector<Vec3> RecallPath(const Vec3& start) const;
  Quat GetRecallRotation(Vec3 direction, float progress) const;
  void TurnInFlight();
  void Arrive();
  void PlayExplosion();
  void Burst(const std::function<void()>& onOpen);

  Ref<Renderer> _renderer;
  Ref<Transform> _rewardRoot;
  SpawnMode _spawnMode = SpawnMode::Falldown;
  float _distanceFromCamera = 4;
  float _spawnHeight = 3.5f, _dropDuration = 0.75f;
  Ease _dropEase = Ease::OutBack;
  Vec3 _rotationOffset{0, 0, 0};  // degrees, after it has turned to the camera

  float _recallDuration = 1.25f;
  Ease _recallEase = Ease::Linear;
  float _recallStartSideDistance = 8, _recallStartBackDistance = 4, _recallStartHeightOffset = 1.2f;
  bool _recallStartUseSideOffset = false, _recallRandomSide = true, _recallFromLeft = true;
  float _recallViewportEdgeInset = 0.12f, _recallViewportY = 0.55f;  // shares of the view
  float _recallSnakeAmplitude = 0.65f;
  int _recallSnakeWaves = 2, _recallPathPointCount = 7;
  float _recallStartScale = 0.3f, _recallEndScale = 1;
  float _recallVerticalDiveDepth = 0.75f, _recallVerticalRiseHeight = 0.12f;
  float _recallDivePoint = 0.45f;  // share of the way
  float _recallFaceCameraDuration = 0.18f, _recallRotationSmoothness = 10, _recallOpenDelay = 0.5f;
  Ref<ParticleSystem> _fxRecallTrail;
  Ref<SceneObject> _fxRecallArrivePrefab;  // below the box

  Ref<::Animator> _animator;
  std::string _explosionState = "Explosion";
  float _explosionDuration = 0.6f;
  Shared<Parlex::Audio::AudioConfig> _sfxExplosion;
  Ref<SceneObject> _fxExplosionPrefab;
  Ref<Transform> _fxSpawnPoint;
  float _postExplosionDelay = 0.08f;
  Ref<Camera> _camera;

  Ref<Camera> _activeCamera;
  Pose _resting;  // in front of the camera, where the box bursts
  Vec3 _recallStartPosition{0, 0, 0}, _lastRecallPosition{0, 0, 0};
  Sequence _playSequence;
};
ENUM_NAMES(Gacha_Box::SpawnMode, Falldown, Recall)

}  // namespace Game
