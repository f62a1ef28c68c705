/*
 * A touch or a call to TryFade runs one cycle: fade out, switch the body off in OnGone, wait, then
 * switch it on and fade in through Appear. The two tween handles hold the state, as a live one
 * means that a cycle is under way. With the default times a cycle takes 0.75 + 2 + 0.75 = 3.5
 * seconds. Rebind has to find a material before anything can fade, and OnStart calls it with the
 * authored or the first child renderer.
 */
#include "game/obstacles/platform/platform_fade.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "game/character/player/popup_shelter.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/config/factory_material.h"

namespace Game {

REGISTER_TYPE(PlatformFade, "Game.PlatformFade", MonoCached);

namespace {

const int kAlpha = ShaderProperty::Id("_Alpha");
const int kBaseColor = ShaderProperty::Id("_BaseColor");
const int kColor = ShaderProperty::Id("_Color");
// One counter serves all platforms, so neighbours that go one after another play different sounds
// from a list of several.
RunStatic<size_t> s_nextSound;  // the platforms take turns

}  // namespace

void PlatformFade::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_renderer", _renderer);
  fields("_fadeOutDuration", _fadeOutDuration);
  fields("_appearDelay", _appearDelay);
  fields("_fadeInDuration", _fadeInDuration);
  fields("_isAutoRestore", _isAutoRestore);
  fields("_allowCollisionFade", _allowCollisionFade);
}

void PlatformFade::OnStart() { Rebind(_renderer ? _renderer : GetInChildren<MeshRenderer>(true)); }

void PlatformFade::OnDestroy() { StopTweens(); }

// Both have to stop together, since either could still change the alpha or switch the body on
// later.
void PlatformFade::StopTweens() {
  _fade.Stop();
  _reactivate.Stop();
}

void PlatformFade::OnCollisionEnterFunc(Ref<Character>) {
  if (_allowCollisionFade) TryFade();
}

void PlatformFade::SetFadeRedirect(std::function<void(float, float, float)> redirect) {
  _redirect = std::move(redirect);
}

// Automatic return, sounds and renderer are left as they are; only the times and the reaction to
// touch are taken over.
void PlatformFade::CopyConfigFrom(const PlatformFade& source) {
  _fadeOutDuration = source._fadeOutDuration;
  _appearDelay = source._appearDelay;
  _fadeInDuration = source._fadeInDuration;
  _allowCollisionFade = source._allowCollisionFade;
}

void PlatformFade::Rebind(const Ref<MeshRenderer>& renderer) {
  // A running fade would otherwise go on and write its alpha into the new material.
  StopTweens();
  _material = nullptr;
  _renderer = renderer;
  if (!_renderer) return;
  Shared<Material> source = _renderer->SharedMaterial();
  if (!source) source = Factory_Material::PlatformFade();
  if (!source) {
    Log::Warning(
        "PlatformFade is missing both original material and Factory_Material.PlatformFade.", this);
    return;
  }
  _material = Material::Copy(source);
  _renderer->SetSharedMaterial(_material);
  SetAlpha(1);
}

// A shader with its own alpha property gets the value there. For others it goes into the alpha of
// the base colour, or of the plain colour if there is no base colour, and the rest of the colour
// stays.
void PlatformFade::SetAlpha(float alpha) {
  if (!_material) return;
  if (_material->Has(kAlpha)) return _material->SetFloat(kAlpha, alpha);
  int color = _material->Has(kBaseColor) ? kBaseColor : kColor;
  _material->SetColor(color, _material->GetColor(color).WithAlpha(alpha));
}

void PlatformFade::RunFade(float from, float to, float duration, std::function<void()> onEnd) {
  _fade = TweenHandle::Value(this, from, to, std::max(duration, 0.0f),
                             [this](float alpha) { SetAlpha(alpha); });
  if (onEnd) _fade.OnComplete(std::move(onEnd));
}

bool PlatformFade::TryFade(float fadeDuration, float appearDelay, float fadeInDuration) {
  // A redirect comes before all checks, so the call counts as a success even without a renderer,
  // and times below 0 are handed on unchanged.
  if (_redirect) {
    _redirect(fadeDuration, appearDelay, fadeInDuration);
    return true;
  }
  // Fading in uses the same handle as fading out, so a platform that is just coming back refuses
  // as well.
  if (!_renderer || !_material || _fade.IsAlive() || _reactivate.IsAlive()) return false;
  // First, because the event comes back from platforms that are linked both ways.
  RunFade(1, 0, fadeDuration >= 0 ? fadeDuration : _fadeOutDuration,
          [this, appearDelay, fadeInDuration] { OnGone(appearDelay, fadeInDuration); });
  OnFadeStarted.Raise();
  Body().SetActive(true);
  SetAlpha(1);
  PlaySound();
  return true;
}

void PlatformFade::PlaySound() {
  const Factory_Audio::Sounds& sounds =
      _sfxTrigger.empty() ? Factory_Audio::SfxFades() : _sfxTrigger;
  if (!sounds.empty())
    Parlex::Audio::AudioManager::Play(sounds[*s_nextSound % sounds.size()],
                                      GetTransform().Position());
  // The counter moves on even if there was nothing to play. With three sounds the turns are 0, 1,
  // 2 and 0 again.
  ++*s_nextSound;
}

// The times are still as the caller gave them, and those below 0 are replaced here. A fade
// repeated because of a popup takes the platform's own fade-out time but keeps the other two for
// the next call.
void PlatformFade::OnGone(float appearDelay, float fadeInDuration) {
  if (!_renderer) return;
  // A player can't leave the platform while a popup is open, so the fade starts again.
  if (PopupShelter::IsOn())
    return RunFade(1, 0, _fadeOutDuration,
                   [this, appearDelay, fadeInDuration] { OnGone(appearDelay, fadeInDuration); });
  Body().SetActive(false);
  if (!_isAutoRestore) return;
  float wait = std::max(appearDelay >= 0 ? appearDelay : _appearDelay, 0.0f);
  float fadeIn = fadeInDuration >= 0 ? fadeInDuration : _fadeInDuration;
  _reactivate = TweenHandle::Delay(this, wait, [this, fadeIn] { Appear(fadeIn); });
}

void PlatformFade::Appear(float fadeInDuration) {
  if (!_renderer || !_isAutoRestore) return;
  Body().SetActive(true);
  // Without a fade-in the platform must be opaque at once, as no tween will raise its alpha.
  SetAlpha(fadeInDuration > 0 ? 0.0f : 1.0f);
  if (fadeInDuration > 0) RunFade(0, 1, fadeInDuration, {});
}

void PlatformFade::SetAutoRestore(bool on) {
  _isAutoRestore = on;
  // Switching off cancels a waiting return but lets a running fade finish; OnGone then leaves the
  // body off. Switching on brings the platform back immediately.
  on ? Restore() : _reactivate.Stop();
}

void PlatformFade::Restore() {
  if (!_renderer) return;
  // A platform that is at rest and active is left alone, including an alpha set from outside.
  if (!_fade.IsAlive() && !_reactivate.IsAlive() && Body().ActiveSelf()) return;
  StopTweens();
  Body().SetActive(true);
  SetAlpha(1);
}

}  // namespace Game
