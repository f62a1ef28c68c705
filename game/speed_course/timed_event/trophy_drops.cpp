/*
 * Drops waves of cups over an area and runs each cup until it is collected, its time is up or the
 * event ends. OnEventStart stores the config and the area, then starts a loop that waits and
 * spawns. SpawnWave takes orbs from a pool and hands each its value, lifetime and ground height
 * through Init. After that the orb falls and bounces by itself in OnUpdate. A touch or the end of
 * the event only marks it, and the next OnUpdate releases it.
 */
#include "game/speed_course/timed_event/trophy_drops.h"

#include "base/core/optimize/script_lookup.h"
#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/cup_reward.h"
#include "game/speed_course/effect_copy.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/timed_event/event_zone.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_TrophySpawner, "Game.ZTL_MinigameEvent_TrophySpawner", Component);
REGISTER_TYPE(ZTL_MinigameEvent_TrophyOrb, "Game.ZTL_MinigameEvent_TrophyOrb", Component);

// ---- The rain of cups

void ZTL_MinigameEvent_TrophySpawner::Describe(Fields& fields) {
  fields("_trophyOrbPool", _trophyOrbPool);
  fields("_spawnZone", _spawnZone);
}

void ZTL_MinigameEvent_TrophySpawner::OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) {
  // A second start while the loop runs is ignored, so the first config and area stay in force and
  // waves do not double.
  if (_loop.IsRunning()) return;
  _config = config;
  _bounds = WorldBox(_spawnZone, GetTransform().Position());
  _loop = SpawnLoop();
}

Task<> ZTL_MinigameEvent_TrophySpawner::SpawnLoop() {
  // The wait comes first, so even the first wave is delayed by one drawn interval.
  for (;;) {
    co_await WaitSeconds(
        static_cast<double>(ExtensionsVector2::RandomWithin(_config->TrophyDropInterval)));
    SpawnWave();
  }
}

void ZTL_MinigameEvent_TrophySpawner::SpawnWave() {
  Random& random = Random::Global();
  const double smallest = _config->TrophyRewardMinValue;
  // Keeps the range from turning around: with a minimum of 5 and a product of 2, both ends are 5
  // and every orb is worth 5.
  const double largest = std::max(smallest, ZTL_Static::Now().MinigameEventBaseTrophy.Value() *
                                                _config->TrophyRewardCoefficient);
  // Drawn once, so all orbs of a wave share the same lifetime.
  const float lifetime = ExtensionsVector2::RandomWithin(_config->TrophyDropLifetime);
  for (int i = random.Range(_config->TrophyDropCountMin, _config->TrophyDropCountMax + 1); i > 0;
       --i) {
    auto orb = Parlex::PoolPrefabGlobal::Get<ZTL_MinigameEvent_TrophyOrb>(_trophyOrbPool);
    // A failed request costs one orb of the wave; the others are still tried.
    if (!orb) continue;
    const Vec3 place = RandomPointIn(_bounds);
    const float value = random.Range(static_cast<float>(smallest), static_cast<float>(largest));
    // The orb starts above the chosen place, whose own height becomes the ground where it lands.
    orb->GetTransform().SetPosition(place + kUp * _config->TrophyDropHeight);
    orb->Init(_trophyOrbPool, {.value = static_cast<double>(RoundToEven(value)),
                               .smallest = smallest,
                               .largest = largest,
                               .lifetime = lifetime,
                               .groundY = place.y});
  }
}

// ---- One cup

void ZTL_MinigameEvent_TrophyOrb::Describe(Fields& fields) {
  fields("_fallSpeed", _fallSpeed);
  fields("_effectCollect", _effectCollect);
  fields("_effectDestroy", _effectDestroy);
  fields("_audioCollect", _audioCollect);
  fields("_centerModel", _centerModel);
  fields("_bounceCount", _bounceCount);
  fields("_bounceHeightRatio", _bounceHeightRatio);
}

void ZTL_MinigameEvent_TrophyOrb::OnEnable() {
  Parlex::StaticBus<Event_ZTL_MinigameEvent_End>::Subscribe(
      this, &ZTL_MinigameEvent_TrophyOrb::OnEventEnd);
}
void ZTL_MinigameEvent_TrophyOrb::OnDisable() {
  Parlex::StaticBus<Event_ZTL_MinigameEvent_End>::Unsubscribe(
      this, &ZTL_MinigameEvent_TrophyOrb::OnEventEnd);
}

void ZTL_MinigameEvent_TrophyOrb::Init(const Shared<Parlex::PoolPrefabConfig>& pool,
                                       const Drop& drop) {
  _pool = pool;
  _drop = drop;
  _elapsed = 0;
  _collected = _landed = _pendingRelease = false;
  _bouncesRemaining = _bounceCount;
  _velocityY = -_fallSpeed;
  _scale = 1;
  // The size grows from 1 to 2 with the value: between 10 and 30, a value of 20 gives 1.5. Equal
  // ends would divide by zero and keep size 1. The value was rounded after it was drawn and may
  // lie just outside the range, so the share is clamped.
  if (drop.smallest < drop.largest)
    _scale +=
        Clamp01(static_cast<float>((drop.value - drop.smallest) / (drop.largest - drop.smallest)));
  GetTransform().SetLocalScale(Vec3(_scale));
}

void ZTL_MinigameEvent_TrophyOrb::OnUpdate() {
  // Must come before the test of _collected: a collected orb has both flags set and would
  // otherwise never be released.
  if (_pendingRelease) return Release();
  if (_collected) return;
  if (!_landed) Fall();
  // The time in the air counts too, so a short lifetime can end before the orb lands.
  _elapsed += Clock::Delta();
  if (_elapsed >= _drop.lifetime) Release();
}

void ZTL_MinigameEvent_TrophyOrb::OnLateUpdate() {
  static const int kAlpha = ShaderProperty::Id("_Alpha");
  const Ref<MeshRenderer> model = _centerModel ? _centerModel->Get<MeshRenderer>() : nullptr;
  if (!model) return;
  // The block is read, changed and written back, so the model's other properties keep their
  // values.
  PropertyBlock look = model->Block();
  look.SetFloat(kAlpha, CameraManager::ShareShown(model->WorldBounds()));
  model->SetBlock(look);
}

void ZTL_MinigameEvent_TrophyOrb::Fall() {
  const float gravity = 2.5f * _fallSpeed;
  Vec3 place = GetTransform().Position();
  _velocityY -= gravity * Clock::Delta();
  place.y += _velocityY * Clock::Delta();
  if (place.y <= _drop.groundY) {
    place.y = _drop.groundY;
    // The count is compared before it drops: with 2 bounces, the first two touches rebound and the
    // third lands.
    _landed = _bouncesRemaining-- == 0;
    // The ratio acts on speed, so 0.5 sends the orb back up to about a quarter of the height.
    _velocityY = std::abs(_velocityY) * _bounceHeightRatio;
  }
  GetTransform().SetPosition(place);
}

void ZTL_MinigameEvent_TrophyOrb::OnTriggerEnter(const Contact& contact) {
  auto character = Parlex::OptScriptLookup::TryFindFirst<Character>(contact.other);
  // The orb stays in the scene until its next update, so _collected keeps a second contact from
  // paying again.
  if (_collected || !character || !character->IsPlayer()) return;
  _collected = _pendingRelease = true;
  CupReward::GrantInEvent(_drop.value);
  const Vec3 middle = (_centerModel ? *_centerModel : GetTransform()).Position();
  PlayEffect(_effectCollect, middle, 3, _scale);
  Parlex::Audio::AudioManager::Play(_audioCollect, middle);
}

void ZTL_MinigameEvent_TrophyOrb::OnEventEnd(const Event_ZTL_MinigameEvent_End*) {
  PlayEffect(_effectDestroy, GetTransform().Position(), 3, _scale);
  // Releasing here could run OnDisable, which unsubscribes from the bus that is making this call,
  // so the release waits for OnUpdate.
  _pendingRelease = true;
}

void ZTL_MinigameEvent_TrophyOrb::Release() {
  // An inactive orb has already been given back; releasing it twice could hand the same object out
  // for two drops.
  if (!Owner().ActiveSelf()) return;
  if (_pool)
    Parlex::PoolPrefabGlobal::Release(_pool, Ref<SceneObject>(&Owner()));
  else
    Destroy(Ref<SceneObject>(&Owner()));
}

}  // namespace Game
