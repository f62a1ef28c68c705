/*
 * Moves a vortex in a straight line over the ground, growing at first and fading at the end, then
 * hands it back. Play starts Travel, which calls Return when its time is up. Both coroutines wait
 * on _playCts, so a new Play, a Return or a disable cancels whichever is pending. _isPlaying tells
 * OnDisable whether the vortex was stopped in the middle of a run.
 */
#include "game/character/item/fx_tornado.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"

namespace Game {

REGISTER_TYPE(Fx_Tornado, "Game.Fx_Tornado", Component);

namespace {

// Lower limit for the active and the growing time; it keeps the division in Travel away from zero.
constexpr float kShortest = 0.01f;  // seconds

// Compares the squared length, so a way must be longer than 0.01 to be normalized.
bool IsUsable(const Vec3& way) { return glm::dot(way, way) > 0.0001f; }

}  // namespace

void Fx_Tornado::Describe(Fields& fields) {
  fields("_tornado", _tornado);
  fields("_particle", _particle);
  fields("_pool", _pool);
  fields("_defaultMoveSpeed", _defaultMoveSpeed);
  fields("_scaleUpDurationPercent", _scaleUpDurationPercent);
}

void Fx_Tornado::SetOwner(const Ref<Character>& owner) {
  if (_tornado) _tornado->SetOwner(owner);
}

void Fx_Tornado::Play(const Vec3& start, const Vec3& direction, float activeDuration,
                      float fadeDuration, float scale, float moveSpeed) {
  CancelPlay();
  _isPlaying = true;
  _targetScale = scale;

  Transform& place = GetTransform();
  Vec3 way = ProjectOnPlane(direction, kUp);
  // A direction straight up or down leaves nothing on the plane. Then the object's own forward is
  // tried, and the world's forward if that is vertical as well.
  if (!IsUsable(way)) way = ProjectOnPlane(place.Forward(), kUp);
  if (!IsUsable(way)) way = kForward;
  way = glm::normalize(way);
  place.SetPositionAndRotation(start, LookRotation(way));
  place.SetLocalScale({0, 0, 0});

  if (_particle) {
    // An earlier run leaves emission switched off and perhaps some particles behind, so both are
    // reset before playing.
    _particle->Clear();
    _particle->SetEmissionOn(true);
    _particle->Play();
  }
  Travel(way * (moveSpeed >= 0 ? moveSpeed : _defaultMoveSpeed),
         std::max(kShortest, activeDuration), std::max(0.0f, fadeDuration), _playCts);
}

Task<> Fx_Tornado::Travel(Vec3 velocity, float activeDuration, float fadeDuration,
                          CancelToken token) {
  Transform& place = GetTransform();
  auto move = [&place, velocity] {
    place.SetPosition(place.Position() + velocity * Clock::Delta());
  };

  // With the default 0.3, a vortex active for 2 s reaches full size after 0.6 s and keeps it.
  float growing = std::max(kShortest, activeDuration * _scaleUpDurationPercent);
  for (float elapsed = 0; elapsed < activeDuration;) {
    elapsed += Clock::Delta();
    move();
    place.SetLocalScale(Vec3(_targetScale * std::clamp(elapsed / growing, 0.0f, 1.0f)));
    co_await WaitNextFrame(token);
  }
  // During the fade no new particles appear, while the vortex moves on at the same speed and
  // scale.
  if (_particle) _particle->SetEmissionOn(false);
  for (float elapsed = 0; elapsed < fadeDuration;) {
    elapsed += Clock::Delta();
    move();
    co_await WaitNextFrame(token);
  }
  Return();
}

void Fx_Tornado::Return() {
  // Cleared first, because hiding the object leads to OnDisable, which would otherwise schedule a
  // second return.
  _isPlaying = false;
  CancelPlay();
  if (_pool)
    Parlex::PoolPrefabGlobal::Release(_pool, &Owner());
  else
    Owner().SetActive(false);
}

// It also has to go back to its pool when something else has disabled it.
void Fx_Tornado::OnDisable() {
  CancelPlay();
  if (std::exchange(_isPlaying, false) && _pool) ReturnWhenFrameEnds(_playCts);
}

// Waits for the end of the frame and returns the object only if it is still inactive; a Play in
// between cancels the wait.
Task<> Fx_Tornado::ReturnWhenFrameEnds(CancelToken token) {
  co_await WaitFrameEnd(token);
  if (!Owner().ActiveInHierarchy()) Return();
}

}  // namespace Game
