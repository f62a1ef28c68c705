#pragma once

#include <functional>

#include "base/core/audio/audio_manager.h"
#include "base/core/optimize/collision_lookup.h"
#include "engine/render/renderer.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"

namespace Game {

// A floor that fades away under the character that touches it, and comes back after a while. It
// fades a copy of its material, so others with the same one stay.
class PlatformFade : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  Event<> OnFadeStarted;

  // Times below 0 mean the platform's own. False while it is fading or away, or has nothing to
  // fade.
  bool TryFade(float fadeDuration = -1, float appearDelay = -1, float fadeInDuration = -1);
  // From now on fades only call this function, with their three times.
  void SetFadeRedirect(std::function<void(float, float, float)> redirect);

  bool AllowCollisionFade() const { return _allowCollisionFade; }
  void SetCollisionFadeEnabled(bool on) { _allowCollisionFade = on; }
  void SetAutoRestore(bool on);  // off: once away it stays away
  void Restore();                // at once, also in the middle of a fade

  void CopyConfigFrom(const PlatformFade& source);
  void Rebind(const Ref<MeshRenderer>& renderer);  // fades this one, or none, from now on
  void SetAlpha(float alpha);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;
  void OnCollisionEnterFunc(Ref<Character>) override;

 protected:
  virtual SceneObject& Body() { return _renderer->Owner(); }  // inactive while it is away

  Ref<MeshRenderer> _renderer;  // the first one below when none is authored
  float _fadeOutDuration = 0.75f, _appearDelay = 2, _fadeInDuration = 0.75f;  // seconds
  std::vector<Shared<Parlex::Audio::AudioConfig>> _sfxTrigger;  // none: the usual sounds of a fade

 private:
  void StopTweens();
  void PlaySound();
  void OnGone(float appearDelay, float fadeInDuration);
  void Appear(float fadeInDuration);
  void RunFade(float from, float to, float duration, std::function<void()> onEnd);

  bool _isAutoRestore = true;
  bool _allowCollisionFade = true;

  Shared<Material> _material;  // its own
  TweenHandle _fade, _reactivate;
  std::function<void(float, float, float)> _redirect;
};

}  // namespace Game
