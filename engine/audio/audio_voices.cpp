/*
 * Plays sources through OpenAL voices, of which there are at most 256. Play takes a voice, links
 * it with its source in both directions and gives it the clip's buffer, uploaded on first use.
 * Frame then copies the source's settings to its voice, gives back voices that have ended and
 * drops the buffers of unused music. With a sound device OpenAL mixes by itself; otherwise Mix
 * renders as many samples as the time since the last frame asks for. Holding one source keeps its
 * voice, while holding all stops the mixing and leaves the voices as they are.
 */
#include "engine/audio/audio_voices.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/audio_output.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/scene/scene_object.h"

namespace {

constexpr size_t kMostVoices = 256;
constexpr float kFastestDoppler = 100;  // metres a second; faster is a teleport
constexpr double kLongestMix = 10;      // seconds in one frame

RunStatic<AudioVoices> s_voices;

// The mixer's space is right-handed.
void Set(ALuint voice, ALenum what, const Vec3& value) {
  // Turning z round changes the handedness: (1, 2, 3) becomes (1, 2, -3). Positions and velocities
  // both have to pass through here, or the Doppler effect would go the wrong way.
  alSource3f(voice, what, value.x, value.y, -value.z);
}

// Turns negative, infinite and NaN settings into 0, so that OpenAL does not get values it refuses.
float Positive(float value) { return std::isfinite(value) && value > 0 ? value : 0; }

}  // namespace

AudioVoices& AudioVoices::Get() { return *s_voices; }
bool AudioVoices::Exist() { return s_voices.IsTouched(); }

void AudioVoices::Open(bool withDevice) {
  if (withDevice) {
    _device = alcOpenDevice(nullptr);
    if (!_device) Log::Warning("no sound device: the game is silent");
  }
  // When a whole crowd screams at once, the output is turned down for a moment instead of clipping.
  const ALCint deviceWishes[] = {ALC_FREQUENCY, AudioOutput::kSamplesPerSecond,
                                 ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
  const ALCint* wishes = deviceWishes;
  // The format has to match Mix, which gives the renderer room for two floats per sample.
  const ALCint loopbackWishes[] = {ALC_FREQUENCY,
                                   AudioOutput::kSamplesPerSecond,
                                   ALC_FORMAT_CHANNELS_SOFT,
                                   ALC_STEREO_SOFT,
                                   ALC_FORMAT_TYPE_SOFT,
                                   ALC_FLOAT_SOFT,
                                   ALC_HRTF_SOFT,
                                   ALC_FALSE,
                                   ALC_OUTPUT_LIMITER_SOFT,
                                   ALC_TRUE,
                                   0};
  if (!_device) {
    auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(
        alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
    _device = open ? open(nullptr) : nullptr;
    _isLoopback = true;
    wishes = loopbackWishes;
  }
  _context = _device ? alcCreateContext(_device, wishes) : nullptr;
  if (!_context || !alcMakeContextCurrent(_context)) {
    Log::Warning("sound cannot be mixed");
    Close();
    // Keeps OpenIfNeeded from trying again, with another warning, at each Play.
    _failed = true;
    return;
  }
  alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
  alListenerf(AL_GAIN, masterGain);
  // HoldAll acts only on a change, so a hold that began before the opening has to be passed on
  // here.
  if (_held) PauseDevice();
}

bool AudioVoices::OpenIfNeeded() {
  if (!_context && !_failed) Open(false);
  return _context != nullptr;
}

void AudioVoices::Close() {
  // The order matters: OpenAL does not delete a buffer that a source still uses, deleting needs
  // the current context, and the context has to go before its device.
  for (Voice& voice : _voices) {
    Free(voice);
    alDeleteSources(1, &voice.handle);
  }
  _voices.clear();
  for (auto& [clip, buffers] : _buffers) {
    if (buffers.flat) alDeleteBuffers(1, &buffers.flat);
    if (buffers.placed) alDeleteBuffers(1, &buffers.placed);
  }
  _buffers.clear();
  if (_context) {
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(_context);
  }
  if (_device) alcCloseDevice(_device);
  _context = nullptr;
  _device = nullptr;
}

// A flat sound keeps its two channels as they are; one that comes from a place has a single one.
uint32_t AudioVoices::BufferOf(AudioClip& clip, bool placed) {
  // One clip can have both buffers at once, since a flat and a placed source may share it. Each is
  // uploaded once and then reused until the clip is forgotten.
  Buffers& buffers = _buffers[clip.Id()];
  uint32_t& buffer = placed ? buffers.placed : buffers.flat;
  if (buffer) return buffer;
  buffers.isMusic = clip.CanDecodeAgain();
  int wanted = placed ? 1 : 2;
  // For a clip whose samples were freed this decodes again, and for one still being decoded it
  // waits.
  std::span<const int16_t> samples = clip.Samples();
  std::vector<int16_t> converted;
  if (wanted != clip.Channels()) {
    if (placed) {
      converted.resize(samples.size() / 2);
      for (size_t i = 0; i < converted.size(); ++i)
        converted[i] = static_cast<int16_t>((samples[2 * i] + samples[2 * i + 1]) / 2);
    } else {
      converted.resize(samples.size() * 2);
      // Each sample goes to both ears: values 0 and 1 come from sample 0, values 2 and 3 from
      // sample 1.
      for (size_t i = 0; i < converted.size(); ++i) converted[i] = samples[i / 2];
    }
    samples = converted;
  }
  alGenBuffers(1, &buffer);
  alBufferData(buffer, placed ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
               static_cast<ALsizei>(samples.size_bytes()), clip.SamplesPerSecond());
  // OpenAL has copied the samples by now. Clips that cannot be decoded again keep theirs.
  clip.FreeSamples();
  return buffer;
}

void AudioVoices::Forget(uint32_t clip) {
  auto found = _buffers.find(clip);
  if (found == _buffers.end()) return;
  if (found->second.flat) alDeleteBuffers(1, &found->second.flat);
  if (found->second.placed) alDeleteBuffers(1, &found->second.placed);
  _buffers.erase(found);
}

void AudioVoices::ForgetMusicThatEnded() {
  // Collected first, because Forget erases from the map that is being walked. A held voice still
  // has its clip, so its music stays.
  std::vector<uint32_t> ended;
  for (const auto& [clip, buffers] : _buffers)
    if (buffers.isMusic && std::ranges::none_of(_voices, [id = clip](const Voice& voice) {
          return voice.clip && voice.clip->Id() == id;
        }))
      ended.push_back(clip);
  for (uint32_t clip : ended) Forget(clip);
}

AudioVoices::Voice* AudioVoices::Of(const AudioSource& source) {
  if (source._voice < 0) return nullptr;
  Voice& voice = _voices[static_cast<size_t>(source._voice)];
  // An index counts only if the voice points back at the same source.
  return voice.source == &source ? &voice : nullptr;
}
const AudioVoices::Voice* AudioVoices::Of(const AudioSource& source) const {
  return const_cast<AudioVoices*>(this)->Of(source);
}

// Estimates what OpenAL will make of the source, to compare voices with each other; the master
// gain is left out as it is the same for all. With a minimum of 1 and a maximum of 10, a source 20
// away counts as 10 away and has a tenth of its level.
float AudioVoices::LoudnessOf(const Voice& voice) const {
  const AudioSource& source = *voice.source;
  if (source.Mute()) return 0;
  float level = source.Volume() * (source.Group() ? source.Group()->Level() : 1);
  if (!source.IsPlaced()) return level;
  float distance = glm::distance(voice.position, _ears);
  distance = std::min(distance, source.MaximumDistance());
  return distance > source.MinimumDistance() ? level * source.MinimumDistance() / distance : level;
}

// Takes an unused voice, else makes a new one, else takes the quietest that does not loop away
// from its source. The result is -1 when all of them loop.
int AudioVoices::FreeVoice() {
  for (size_t i = 0; i < _voices.size(); ++i) {
    if (_voices[i].source) continue;
    Free(_voices[i]);  // its source may have died while it played
    return static_cast<int>(i);
  }
  if (_voices.size() < kMostVoices) {
    Voice voice;
    // Clears any older error, so that the check below is about this voice alone. A device may
    // offer fewer than the limit.
    alGetError();
    alGenSources(1, &voice.handle);
    if (alGetError() == AL_NO_ERROR) {
      _voices.push_back(voice);
      return static_cast<int>(_voices.size()) - 1;
    }
  }
  int quietest = -1;
  float loudness = 0;
  for (size_t i = 0; i < _voices.size(); ++i) {
    // Each voice has a living source here, or the first loop would have returned it.
    if (_voices[i].source->Loop()) continue;
    float own = LoudnessOf(_voices[i]);
    if (quietest >= 0 && own >= loudness) continue;
    quietest = static_cast<int>(i);
    loudness = own;
  }
  if (quietest >= 0) Free(_voices[static_cast<size_t>(quietest)]);
  return quietest;
}

void AudioVoices::Free(Voice& voice) {
  // A buffer can be detached only from a stopped source. It has to be detached before the clip is
  // let go, since the clip may be destroyed then and its destructor deletes the buffers. The
  // handle stays for the next user, so the indices of other sources remain right.
  alSourceStop(voice.handle);
  alSourcei(voice.handle, AL_BUFFER, 0);
  if (AudioSource* source = voice.source.Get()) source->_voice = -1;
  voice.source = nullptr;
  voice.clip.Reset();
  voice.held = false;
}

void AudioVoices::Play(AudioSource& source) {
  // Gives back the old voice, so playing again begins at the start. Asking for the length waits
  // for a decoding in the background, and an empty clip takes no voice.
  Stop(source);
  if (!source.Clip() || source.Clip()->Length() == 0 || !OpenIfNeeded()) return;
  int place = FreeVoice();
  if (place < 0) return;
  Voice& voice = _voices[static_cast<size_t>(place)];
  // Begin reads the settings through the voice, so the link to the source has to be there first.
  voice.source = &source;
  voice.clip = source.Clip();
  voice.position = source.GetTransform().Position();
  source._voice = place;
  Begin(voice, 0);
  // A disabled source gets its voice ready but silent; enabling it later starts it through GoOn.
  voice.held = !source.IsEnabled();
  if (!voice.held) alSourcePlay(voice.handle);
}

// The voice must not be playing, because its buffer is changed. The offset comes after the buffer
// it refers to, and the caller starts the voice.
void AudioVoices::Begin(Voice& voice, float second) {
  voice.placed = voice.source->IsPlaced();
  alSourcei(voice.handle, AL_BUFFER, static_cast<ALint>(BufferOf(*voice.clip, voice.placed)));
  // Flat sounds skip OpenAL's filter for headphones. When it is off there is nothing to skip, and
  // the same setting would silence them on a device with a single speaker.
  ALCint filtersForHeadphones = ALC_FALSE;
  alcGetIntegerv(_device, ALC_HRTF_SOFT, 1, &filtersForHeadphones);
  alSourcei(voice.handle, AL_DIRECT_CHANNELS_SOFT, voice.placed ? AL_FALSE : filtersForHeadphones);
  // A flat sound sits at the listener's own position and moves along with it, so neither distance
  // nor direction changes it.
  alSourcei(voice.handle, AL_SOURCE_RELATIVE, voice.placed ? AL_FALSE : AL_TRUE);
  if (!voice.placed) Set(voice.handle, AL_POSITION, {0, 0, 0});
  alSourcef(voice.handle, AL_SEC_OFFSET, second);
  // With no time gone by there is no velocity. The voice already matches the source's placing, so
  // this does not lead back into Begin.
  Update(voice, 0);
}

void AudioVoices::Update(Voice& voice, float seconds) {
  AudioSource& source = *voice.source;
  // Flat and placed sounds use different buffers, so a change means stopping, and beginning again
  // at the same second.
  if (voice.placed != source.IsPlaced()) {
    float second = 0;
    alGetSourcef(voice.handle, AL_SEC_OFFSET, &second);
    alSourceStop(voice.handle);
    Begin(voice, second);
    if (!voice.held) alSourcePlay(voice.handle);
    return;
  }
  // Muting only takes the gain to 0; the clip runs on unheard.
  float level = source.Mute() ? 0 : Positive(source.Volume());
  if (source.Group()) level *= Positive(source.Group()->Level());
  alSourcef(voice.handle, AL_GAIN, level);
  // OpenAL needs a pitch above zero: 0 or less becomes 0.01, and 100 becomes 16.
  alSourcef(voice.handle, AL_PITCH, std::clamp(Positive(source.Pitch()), 0.01f, 16.0f));
  alSourcei(voice.handle, AL_LOOPING, source.Loop() ? AL_TRUE : AL_FALSE);
  if (!voice.placed) return;
  Vec3 position = source.GetTransform().Position();
  alSourcef(voice.handle, AL_REFERENCE_DISTANCE, Positive(source.MinimumDistance()));
  alSourcef(voice.handle, AL_MAX_DISTANCE, Positive(source.MaximumDistance()));
  Set(voice.handle, AL_POSITION, position);
  // At 60 frames a second, a step of 0.5 metres is 30 metres a second and is heard as Doppler; a
  // step of 3 metres is 180, above the limit, and counts as standing still.
  Vec3 velocity = seconds > 0 ? (position - voice.position) / seconds : Vec3(0, 0, 0);
  if (glm::length(velocity) > kFastestDoppler) velocity = {0, 0, 0};
  // Scaling the velocity scales the effect: a share of 0.5 sounds like half the speed.
  Set(voice.handle, AL_VELOCITY, velocity * Positive(source.Doppler()));
  voice.position = position;
}

void AudioVoices::Stop(AudioSource& source) {
  if (Voice* voice = Of(source)) Free(*voice);
}

void AudioVoices::Hold(AudioSource& source) {
  Voice* voice = Of(source);
  if (!voice || voice->held) return;
  voice->held = true;
  alSourcePause(voice->handle);
}

void AudioVoices::GoOn(AudioSource& source) {
  Voice* voice = Of(source);
  if (!voice || !voice->held) return;
  voice->held = false;
  alSourcePlay(voice->handle);
}

bool AudioVoices::IsHeld(const AudioSource& source) const {
  const Voice* voice = Of(source);
  return voice && voice->held;
}

// Says false for a voice held on its own, but stays true while everything is held, since that does
// not touch the state of the voices.
bool AudioVoices::IsPlaying(const AudioSource& source) const {
  const Voice* voice = Of(source);
  if (!voice || voice->held) return false;
  ALint state = AL_STOPPED;
  alGetSourcei(voice->handle, AL_SOURCE_STATE, &state);
  return state == AL_PLAYING;
}

// A held voice still tells its place; without a voice the time is 0.
float AudioVoices::Time(const AudioSource& source) const {
  float second = 0;
  if (const Voice* voice = Of(source)) alGetSourcef(voice->handle, AL_SEC_OFFSET, &second);
  return second;
}

void AudioVoices::SetMasterGain(float gain) {
  // Kept even when nothing is open yet; Open applies it.
  masterGain = Positive(gain);
  if (_context) alListenerf(AL_GAIN, masterGain);
}

void AudioVoices::HoldAll(bool hold) {
  if (_held == hold) return;
  _held = hold;
  PauseDevice();
}

void AudioVoices::PauseDevice() {
  // Without a device there is nothing to pause: Mix stops rendering while held, and so the voices
  // stand still.
  if (!_device || _isLoopback) return;
  auto change = reinterpret_cast<LPALCDEVICEPAUSESOFT>(
      alcGetProcAddress(_device, _held ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT"));
  if (change) change(_device);
}

void AudioVoices::Listen() {
  Ref<Transform> listener = findListener ? findListener() : nullptr;
  if (!listener) return;
  Ref<Transform> place = findListenerPlace ? findListenerPlace() : nullptr;
  // The ears may be apart from the listener, but the direction always comes from the listener.
  // With no listener this frame, the last place and direction stay.
  _ears = (place ? place : listener)->Position();
  Vec3 forward = listener->Forward(), up = listener->Up();
  const float orientation[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
  alListener3f(AL_POSITION, _ears.x, _ears.y, -_ears.z);
  alListenerfv(AL_ORIENTATION, orientation);
}

void AudioVoices::Frame() {
  double now = Clock::RealTime();
  // The first frame has nothing to measure from and counts as 0 seconds. After a gap of 15 seconds
  // only 10 are mixed, which bounds the memory for one frame.
  double seconds = _mixedUntil < 0 ? 0 : std::clamp(now - _mixedUntil, 0.0, kLongestMix);
  _mixedUntil = now;
  if (_context && !_held) {
    Listen();
    for (Voice& voice : _voices) {
      AudioSource* source = voice.source.Get();
      if (!source) {
        // The source was destroyed while it played. Freeing clears the clip, so this happens once.
        if (voice.clip) Free(voice);
        continue;
      }
      ALint state = AL_STOPPED;
      alGetSourcei(voice.handle, AL_SOURCE_STATE, &state);
      bool hasEnded = !voice.held && state == AL_STOPPED;
      if (hasEnded || !source->Owner().ActiveInHierarchy())
        Free(voice);
      else
        Update(voice, static_cast<float>(seconds));
    }
    // Comes after the loop, so music that ended in this frame is already without a voice.
    ForgetMusicThatEnded();
  }
  if (_isLoopback || !_context) Mix(seconds);
}

void AudioVoices::Mix(double seconds) {
  // Fractions are carried over. At 144 frames a second each frame owes 333.33 samples, so two
  // frames mix 333 and the third 334. The small addition keeps a rounding error such as 333.9999
  // from losing a sample for that frame.
  _owedSamples += seconds * AudioOutput::kSamplesPerSecond;
  auto count = static_cast<size_t>(std::floor(_owedSamples + 1e-3));
  _owedSamples -= static_cast<double>(count);
  if (count == 0 || (!_context && !captures)) return;
  // Starts as zeros, so a held or missing mixer yields silence of the right length.
  std::vector<float> mixed(count * 2);
  if (_context && !_held) {
    // A context at this point belongs to the loopback device, which was opened through the same
    // extension, so the function is there.
    static const auto render = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(
        alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    render(_device, mixed.data(), static_cast<ALCsizei>(count));
  }
  if (captures) captured.insert(captured.end(), mixed.begin(), mixed.end());
}
