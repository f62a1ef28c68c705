/*
 * Brings a box before the camera, bursts it and tells the caller when it opens and when all is
 * over. Play fixes the camera and the resting pose, then builds one sequence: arrival by drop or
 * recall, explosion, burst, closing delay. The helpers read _activeCamera and _resting, so they
 * work only after Play has set both. The recall flight also keeps its start and last position,
 * from which TurnInFlight steers the box frame by frame.
 */
#include "game/economy/gacha/gacha_box.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Gacha_Box, "Game.Gacha_Box", Component);

void Gacha_Box::Describe(Fields& fields) {
  fields("_renderer", _renderer);
  fields("_rewardRoot", _rewardRoot);
  fields("_spawnMode", _spawnMode);
  fields("_distanceFromCamera", _distanceFromCamera);
  fields("_spawnHeight", _spawnHeight);
  fields("_dropDuration", _dropDuration);
  fields("_dropEase", _dropEase);
  fields("_rotationOffset", _rotationOffset);
  fields("_recallDuration", _recallDuration);
  fields("_recallEase", _recallEase);
  fields("_recallStartSideDistance", _recallStartSideDistance);
  fields("_recallStartBackDistance", _recallStartBackDistance);
  fields("_recallStartHeightOffset", _recallStartHeightOffset);
  fields("_recallStartUseSideOffset", _recallStartUseSideOffset);
  fields("_recallRandomSide", _recallRandomSide);
  fields("_recallFromLeft", _recallFromLeft);
  fields("_recallViewportEdgeInset", _recallViewportEdgeInset);
  fields("_recallViewportY", _recallViewportY);
  fields("_recallSnakeAmplitude", _recallSnakeAmplitude);
  fields("_recallSnakeWaves", _recallSnakeWaves);
  fields("_recallPathPointCount", _recallPathPointCount);
  fields("_recallStartScale", _recallStartScale);
  fields("_recallEndScale", _recallEndScale);
  fields("_recallVerticalDiveDepth", _recallVerticalDiveDepth);
  fields("_recallVerticalRiseHeight", _recallVerticalRiseHeight);
  fields("_recallDivePoint", _recallDivePoint);
  fields("_recallFaceCameraDuration", _recallFaceCameraDuration);
  fields("_recallRotationSmoothness", _recallRotationSmoothness);
  fields("_recallOpenDelay", _recallOpenDelay);
  fields("_fxRecallTrail", _fxRecallTrail);
  fields("_fxRecallArrivePrefab", _fxRecallArrivePrefab);
  fields("_animator", _animator);
  fields("_explosionState", _explosionState);
  fields("_explosionDuration", _explosionDuration);
  fields("_sfxExplosion", _sfxExplosion);
  fields("_fxExplosionPrefab", _fxExplosionPrefab);
  fields("_fxSpawnPoint", _fxSpawnPoint);
  fields("_postExplosionDelay", _postExplosionDelay);
  fields("_camera", _camera);
}

void Gacha_Box::OnCreate() {
  if (!_renderer) _renderer = GetInChildren<Renderer>(true);
}

void Gacha_Box::OnStart() {
  if (_fxRecallTrail) _fxRecallTrail->Owner().SetActive(true);
}

void Gacha_Box::OnDisable() {
  // The callbacks in the sequence use this box, so it must not run on once the box is disabled.
  _playSequence.Kill();
  if (_fxRecallTrail) _fxRecallTrail->Stop();
}

// The caller's camera comes first, then the one set on the box, then the main camera.
Ref<Camera> Gacha_Box::ResolveCamera(const Ref<Camera>& camera) const {
  if (camera) return camera;
  return _camera ? _camera : Camera::Main();
}

float Gacha_Box::RestingDistance() const {
  // Keeps the box beyond the near plane, where it would be cut off: with Near at 0.3 and a
  // distance of 0.2 it rests at 0.35.
  return std::max(_distanceFromCamera, _activeCamera->Near() + 0.05f);
}

// On false nothing has been scheduled, so neither onOpen nor onComplete will be called.
bool Gacha_Box::Play(const Ref<Camera>& targetCamera, std::function<void()> onOpen,
                     std::function<void()> onComplete) {
  _activeCamera = ResolveCamera(targetCamera);
  if (!_renderer) return false;
  if (!_activeCamera) {
    Log::Warning("Gacha_Box requires a camera to play preview.", this);
    return false;
  }
  // Burst hides the renderer, so a box that is played again must be shown first.
  _renderer->SetEnabled(true);
  const Transform& view = _activeCamera->GetTransform();
  // The middle of the screen, with the front turned back towards the camera. The pose is taken
  // once; a camera that moves later doesn't shift it.
  _resting = {.position = _activeCamera->ViewportToWorld({0.5f, 0.5f, RestingDistance()}),
              .rotation = LookRotation(-view.Forward(), view.Up()) * EulerDegrees(_rotationOffset)};
  GetTransform().SetRotation(_resting.rotation);
  GetTransform().SetLocalScale(Vec3(1));

  _playSequence.Kill();
  _playSequence = Sequence::Make(this);
  // Runs on unscaled time, so the box still opens while the game time is slowed or stopped.
  _playSequence.SetUnscaled();
  if (_spawnMode == SpawnMode::Recall)
    AppendRecall();
  else
    AppendDrop();
  _playSequence.AppendCallback([this] { PlayExplosion(); });
  // Lets the explosion animation play before Burst hides the box. Negative settings count as no
  // wait.
  _playSequence.AppendInterval(std::max(_explosionDuration, 0.0f));
  _playSequence.AppendCallback([this, onOpen = std::move(onOpen)] { Burst(onOpen); });
  _playSequence.AppendInterval(std::max(_postExplosionDelay, 0.0f));
  _playSequence.AppendCallback(std::move(onComplete));
  return true;
}

Ref<Gacha_Box> Gacha_Box::SpawnAndPlay(const Ref<Gacha_Box>& boxTemplate,
                                       const Ref<Camera>& targetCamera,
                                       const Ref<Transform>& parent, std::function<void()> onOpen,
                                       std::function<void()> onComplete) {
  if (!boxTemplate) return {};
  // Nothing here removes the clone after onComplete; the caller gets it back for that.
  Ref<Gacha_Box> box = Clone(boxTemplate, {.parent = parent.Get()});
  box->Play(targetCamera, std::move(onOpen), std::move(onComplete));
  return box;
}

// ---- Arriving from above

void Gacha_Box::AppendDrop() {
  // Up is the camera's, so the box falls down the screen even if the camera is tilted.
  GetTransform().SetPosition(_resting.position + _activeCamera->GetTransform().Up() * _spawnHeight);
  _playSequence.Append(
      Tween::Move(GetTransform(), _resting.position, _dropDuration).SetEase(_dropEase));
}

// ---- Arriving from afar, winding like a snake

void Gacha_Box::AppendRecall() {
  if (_fxRecallTrail) _fxRecallTrail->Play();
  Vec3 start = RecallStart();
  std::vector<Vec3> path = RecallPath(start);
  _recallStartPosition = _lastRecallPosition = start;
  GetTransform().SetPosition(start);
  GetTransform().SetLocalScale(Vec3(std::clamp(_recallStartScale, 0.1f, 1.0f)));
  // The path has at least three points, so path[1] exists. Facing along it from the start avoids a
  // visible turn in the first frame.
  GetTransform().SetRotation(GetRecallRotation(path[1] - path[0], 0));

  float duration = std::max(_recallDuration, 0.01f);
  // The tween sets out from where the box is, so the start would otherwise appear twice.
  path.erase(path.begin());  // its current place
  _playSequence.Append(Tween::Path(GetTransform(), PathType::CatmullRom, std::move(path), duration)
                           .SetEase(_recallEase)
                           .OnUpdate([this] { TurnInFlight(); }));
  // Joined, so the box grows or shrinks during the flight and not after it.
  _playSequence.Join(Tween::Scale(GetTransform(), std::clamp(_recallEndScale, 0.1f, 1.0f), duration)
                         .SetEase(Ease::OutCubic));
  _playSequence.AppendCallback([this] { Arrive(); });
  // The turning in flight is smoothed and may lag behind; this completes it before the box opens.
  _playSequence.Append(
      Tween::RotateTo(GetTransform(), _resting.rotation, std::max(_recallFaceCameraDuration, 0.01f))
          .SetEase(Ease::OutSine));
  _playSequence.AppendInterval(std::max(_recallOpenDelay, 0.0f));
}

void Gacha_Box::Arrive() {
  if (_fxRecallTrail) _fxRecallTrail->Stop();
  if (_fxRecallArrivePrefab) _fxRecallArrivePrefab->SetActive(true);
}

Vec3 Gacha_Box::RecallStart() const {
  bool isLeft = _recallRandomSide ? Random::Global().Value() > 0.5f : _recallFromLeft;
  // At least 0.01 behind the resting place, so the flight has some depth even with a zero setting.
  float depth = RestingDistance() + std::max(_recallStartBackDistance, 0.01f);
  // An inset of 0.1 starts at 0.1 of the screen's width on the left or at 0.9 on the right.
  float x = isLeft ? _recallViewportEdgeInset : 1 - _recallViewportEdgeInset;
  if (!_recallStartUseSideOffset) x = 0.5f;
  const Transform& view = _activeCamera->GetTransform();
  Vec3 start = _activeCamera->ViewportToWorld({Clamp01(x), Clamp01(_recallViewportY), depth}) +
               view.Up() * _recallStartHeightOffset;
  // Added in world units after the clamping to the screen, so the start can lie outside the view.
  if (_recallStartUseSideOffset)
    start += view.Right() * (isLeft ? -_recallStartSideDistance : _recallStartSideDistance);
  return start;
}

// The path swings from side to side, less and less. It dips below the straight line and ends with a
// small rise above it.
std::vector<Vec3> Gacha_Box::RecallPath(const Vec3& start) const {
  Vec3 way = _resting.position - start, up = _activeCamera->GetTransform().Up();
  Vec3 side = Normalized(glm::cross(up, way));
  // Flying straight along the camera's up leaves no sideways direction, so the world's x axis
  // stands in.
  if (side == Vec3(0)) side = {1, 0, 0};
  // Kept off 0 and 1, because both deepest and 1 - deepest are divisors below.
  float deepest = std::clamp(_recallDivePoint, 0.1f, 0.9f);
  float dive = std::max(_recallVerticalDiveDepth, 0.0f);
  float rise = std::max(_recallVerticalRiseHeight, 0.0f);

  // Three is the least: the start, one point between and the goal.
  int count = std::max(_recallPathPointCount, 3);
  std::vector<Vec3> path{start};
  for (int i = 1; i < count - 1; ++i) {
    float t = static_cast<float>(i) / static_cast<float>(count - 1);
    // With one wave, t = 0.25 is the peak of the sine, and the fading leaves about 0.84 of the
    // amplitude. At the goal the swing is 0.
    float swing = (1 - SmoothStep(0, 1, t)) * _recallSnakeAmplitude *
                  std::sin(t * static_cast<float>(_recallSnakeWaves) * glm::two_pi<float>());
    float height = -t / deepest * dive;
    if (t > deepest) {
      float after = (t - deepest) / (1 - deepest);
      // Starts at -dive and ends at 0, so it joins the first part without a jump. With dive and
      // rise 1 and deepest 0.5, t = 0.25 gives -0.5, t = 0.5 gives -1, t = 0.75 is back on the
      // line, and t = 0.875 lies about 0.08 above it.
      height = (after * (dive + rise) - dive) * (1 - SmoothStep(0, 1, after));
    }
    path.push_back(start + way * t + side * swing + up * height);
  }
  path.push_back(_resting.position);
  return path;
}

// At first the box faces the way it flies. From half way on it turns upright, then towards the
// camera.
Quat Gacha_Box::GetRecallRotation(Vec3 direction, float progress) const {
  const Transform& view = _activeCamera->GetTransform();
  // A box that hardly moves has no heading, so it faces the camera instead.
  if (SquaredLength(direction) <= 1e-6f) direction = -view.Forward();
  Quat ahead = LookRotation(direction, view.Up()) * EulerDegrees(_rotationOffset);
  // The roll levels out ahead of the turn: at progress 0.775 upright is 0.5, but facing only about
  // 0.16.
  float upright = SmoothStep(0, 1, (progress - 0.55f) / 0.45f);
  float facing = SmoothStep(0, 1, (progress - 0.7f) / 0.3f);
  Vec3 angles = ToEulerDegrees(Slerp(ahead, _resting.rotation, facing));
  // Only the roll is corrected here; pitch and yaw follow facing alone.
  angles.z = LerpAngle(angles.z, ToEulerDegrees(_resting.rotation).z, upright);
  return EulerDegrees(angles);
}

void Gacha_Box::TurnInFlight() {
  if (!_activeCamera) return;
  Transform& box = GetTransform();
  Vec3 moved = box.Position() - _lastRecallPosition, left = _resting.position - box.Position();
  float whole = glm::distance(_recallStartPosition, _resting.position);
  // Measured by the distance left and not by time: 1 left of 4 gives 0.75. The min keeps a detour
  // beyond the starting distance at 0, and a flight without length counts as finished.
  float progress = whole <= 1e-4f ? 1 : 1 - std::min(glm::length(left) / whole, 1.0f);
  // Without movement since the last frame, the way to the goal serves as the heading.
  Quat aim = GetRecallRotation(Normalized(SquaredLength(moved) <= 1e-6f ? left : moved), progress);
  float smoothness = std::max(_recallRotationSmoothness, 0.01f);
  // The exponent makes the turn independent of the frame rate: at smoothness 10, one frame of 0.1
  // s closes about 63% of the gap, as do two of 0.05 s. The delta is unscaled like the sequence.
  box.SetRotation(Slerp(box.Rotation(), aim, 1 - std::exp(-smoothness * Clock::UnscaledDelta())));
  _lastRecallPosition = box.Position();
}

// ---- The burst

void Gacha_Box::PlayExplosion() {
  // Sets the exact pose, whichever way the box arrived.
  GetTransform().SetPositionAndRotation(_resting.position, _resting.rotation);
  if (_animator && !_explosionState.empty()) _animator->Play(_explosionState);
}

void Gacha_Box::Burst(const std::function<void()>& onOpen) {
  if (_fxExplosionPrefab) {
    // Without a spawn point the effect appears at the box itself.
    const Transform& place = _fxSpawnPoint ? *_fxSpawnPoint : GetTransform();
    Transform& effect = CloneObject(_fxExplosionPrefab)->GetTransform();
    effect.SetPositionAndRotation(place.Position(), place.Rotation());
  }
  if (_fxRecallTrail) _fxRecallTrail->Owner().SetActive(false);
  Parlex::Audio::AudioManager::Play(_sfxExplosion);
  // Called while the box is still shown, so whatever the caller reveals is in place before the box
  // vanishes.
  onOpen();
  _renderer->SetEnabled(false);
}

}  // namespace Game
