/*
 * Small components that exercise audio settings, the prefab pool and collision lookup in a scene.
 * Scene data reaches them through the names bound in Describe, and each class is registered under
 * its own name so that a scene can ask for it. BallCheck and LampCheck form a pair: the sensor and
 * the register share IBallTouch as their template argument, so the ball reports entering and
 * leaving through that interface without knowing what reacts.
 */
#include "base/core/audio/audio_manager.h"
#include "base/core/components/ui_button_base.h"
#include "base/core/data/data_settings.h"
#include "base/core/optimize/collision_lookup.h"
#include "base/core/pool/pool_prefab.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/render/renderer.h"

// The parts of a developers' room that tries out the base library.
namespace {

// Plays a track and follows the stored volumes.
class TrackCheck : public Parlex::MonoBase {
 public:
  void Describe(Fields& fields) override { fields("track", _track); }

  void OnStart() override {
    MonoBase::OnStart();
    using Parlex::Settings::DataSettings;
    DataSettings::MusicVolume().OnValueChanged.Add(this, &TrackCheck::OnMusic);
    DataSettings::SoundVolume().OnValueChanged.Add(this, &TrackCheck::OnSound);
    // Called by hand with the current values, and before Play, so that the track starts at the
    // stored volumes instead of waiting for the first change.
    OnMusic(DataSettings::MusicVolume().Value());
    OnSound(DataSettings::SoundVolume().Value());
    Parlex::Audio::AudioManager::Play(_track, true);
  }

 private:
  void OnMusic(const float& volume) { Parlex::Audio::AudioManager::VolumnMusic().SetValue(volume); }
  void OnSound(const float& volume) { Parlex::Audio::AudioManager::VolumeSound().SetValue(volume); }

  Shared<Parlex::Audio::AudioConfig> _track;
};
REGISTER_TYPE(TrackCheck, "TrackCheck", Parlex::MonoBase);

// Takes a burst from its pool at every click.
class BurstCheck : public Parlex::UIButtonBase {
 public:
  void Describe(Fields& fields) override {
    UIButtonBase::Describe(fields);
    fields("burst", _burst);
    fields("place", _place);
  }

 protected:
  void Button_OnClick() override {
    UIButtonBase::Button_OnClick();
    // Get may yield nothing, and then the click simply shows no burst.
    if (auto burst = Parlex::PoolPrefabGlobal::Get(_burst))
      burst->GetTransform().SetPosition(_place);
  }

 private:
  Shared<Parlex::PoolPrefabConfig> _burst;
  Vec3 _place{0, 0, 0};
};
REGISTER_TYPE(BurstCheck, "BurstCheck", Parlex::UIButtonBase);

class IBallTouch {
 public:
  virtual ~IBallTouch() = default;
  virtual void OnBall(bool isOnIt) = 0;
};

// Lights its lamp while the ball is on the plate.
class LampCheck : public Parlex::OptCollisionRegister<IBallTouch> {
 public:
  void Describe(Fields& fields) override {
    OptCollisionRegister::Describe(fields);
    fields("lamp", _lamp);
    fields("lit", _lit);
    fields("dark", _dark);
  }
  // The lamp is used unchecked, so the scene has to supply it.
  void OnBall(bool isOnIt) override { _lamp->SetSharedMaterial(isOnIt ? _lit : _dark); }

 private:
  Ref<Renderer> _lamp;
  Shared<Material> _lit, _dark;
};
REGISTER_TYPE(LampCheck, "LampCheck", Component);

// Rolls back and forth.
class BallCheck : public Parlex::OptCollisionSensor<IBallTouch> {
 public:
  void OnFixedUpdate() override {
    Vec3 place = GetTransform().Position();
    // Set from the clock rather than added up, so x swings between -3 and 3 without drifting,
    // while y and z stay as placed.
    place.x = 3 * std::sin(static_cast<float>(Clock::StepTime()));
    GetTransform().SetPosition(place);
    // Rolling without slipping: the angle is the distance divided by a radius of 0.5, turned from
    // radians into degrees. At x = 3 that is 6 radians, or about -344 degrees; the sign makes the
    // ball turn the way it moves.
    GetTransform().SetEulerAngles({0, 0, -place.x / 0.5f * 57.3f});
  }

 protected:
  void OnTriggerEnterFunc(Ref<IBallTouch> owner) override { owner->OnBall(true); }
  void OnTriggerExitFunc(Ref<IBallTouch> owner) override { owner->OnBall(false); }
};
REGISTER_TYPE(BallCheck, "BallCheck", Component);

}  // namespace
