/*
 * Plays a short run of key sounds by placing callbacks at even steps on a tween sequence. One
 * shared state holds the key, the sequence and the sounds already started, so that Stop can end
 * both what is still to come and what is still ringing.
 */
#include "game/economy/shop/key_sound_preview.h"

#include "engine/tween/tween.h"
#include "game/key_field/factory_keyboard.h"

namespace Game {

using Parlex::Audio::AudioManager;

namespace {

struct Typing {
  Shared<ZTL_Key_Asset> key;
  int lastSfx = -1;
  Sequence sequence;
  struct Click {
    Ref<Parlex::Audio::AudioScript> audio;
    ZTL_Key_Asset::Sound sound;
  };
  std::vector<Click> clicks;
};

RunStatic<Typing> s_typing;

void PlayOne() {
  ZTL_Key_Asset::Sound sound = s_typing->key->NextSfx(s_typing->lastSfx);
  if (auto audio = AudioManager::Play(sound)) s_typing->clicks.push_back({audio, sound});
}

}  // namespace

float ZTL_Key_SoundPreview::GetInterval() {
  return Factory_Keyboard::GetAudioInterval(PREVIEW_SPEED);
}

void ZTL_Key_SoundPreview::Play(const Shared<ZTL_Key_Asset>& config, float duration) {
  if (!config || config->Sfx().empty()) return;
  // Comes after the check, so a key without sounds leaves a running preview alone, and before the
  // state is filled, because Stop resets it.
  Stop();
  // The lower limit allows at most 20 sounds a second and keeps the division below away from zero.
  float step = std::max(GetInterval(), 0.05f);
  // Rounded up: one second in steps of 0.3 gives 4 sounds, at 0, 0.3, 0.6 and 0.9. A negative
  // duration means the default, and zero plays nothing.
  int count = static_cast<int>(std::ceil((duration < 0 ? DEFAULT_DURATION : duration) / step));
  s_typing->key = config;
  s_typing->sequence = Sequence::Make();
  for (int i = 0; i < count; ++i)
    s_typing->sequence.InsertCallback(static_cast<float>(i) * step, &PlayOne);
}

void ZTL_Key_SoundPreview::Stop() {
  // Killed before the state is cleared, since a callback that came later would find no key to
  // play.
  s_typing->sequence.Kill();
  for (const Typing::Click& click : s_typing->clicks)
    if (click.audio) click.audio->TryStop(click.sound);
  *s_typing = {};
}

}  // namespace Game
