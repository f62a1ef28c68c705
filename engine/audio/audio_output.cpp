/*
 * Connects sound to the rest of the engine. Starting the module registers the reader for Ogg
 * files, opens the device when there is a window, and hooks into pausing and the end of each
 * frame. Files become clips either at once or in the background, depending on their size. The
 * public functions only pass on to the one AudioVoices object, which holds all the state.
 */
#include "engine/audio/audio_output.h"

#include "engine/audio/audio_decoder.h"
#include "engine/audio/audio_voices.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

namespace {

constexpr size_t kLong = 100000;  // bytes; music takes as long to decode as several frames last

bool DecodeOrSay(const std::string& path, const std::vector<uint8_t>& bytes, AudioSamples& sound) {
  std::string error;
  if (AudioDecoder::Read(bytes, sound, error)) return true;
  Log::Error(path + ": " + error);
  return false;
}

bool ReadClip(Asset& asset, const std::vector<uint8_t>& bytes) {
  auto& clip = static_cast<AudioClip&>(asset);
  if (bytes.size() > kLong) {
    // The task gets its own copies of the path and the bytes, because it may still run after this
    // function has returned. Success is reported before the decoding, so a long broken file loads
    // as a clip without samples and its error is logged later.
    clip.SetSamplesLater([path = asset.Path(), bytes] {
      AudioSamples sound;
      DecodeOrSay(path, bytes, sound);
      return sound;
    });
    return true;
  }
  AudioSamples sound;
  if (!DecodeOrSay(asset.Path(), bytes, sound)) return false;
  clip.SetSamples(std::move(sound.values), sound.channels, sound.perSecond);
  return true;
}

// While the game is paused no frame runs, but the frame in which the pause began still ends here.
void Frame() {
  AudioVoices& voices = AudioVoices::Get();
  // Holding comes first, so that the frame in which a pause begins is already mixed as silence.
  voices.HoldAll(Application::IsPaused() || FrameLoop::IsSuspended());
  voices.Frame();
}

void OnPause(bool paused) {
  if (!paused) AudioVoices::Get().SkipTime();
}

bool Start() {
  Resources::AddKind(".ogg", {[] { return Shared<AudioClip>::Make(); }, &ReadClip});
  // Without a window nothing is opened here; the first source that plays opens a mixer without a
  // device.
  if (Application::Options().screen == ScreenMode::Window) AudioVoices::Get().Open(true);
  Application::PausedEvent().Add(&OnPause);
  FrameLoop::Add(FrameSlot::AfterDraw, &Frame);
  return true;
}

void Stop() { AudioVoices::Get().Close(); }

const EngineModule s_module(StartOrder::Audio, "audio", &Start, &Stop);

}  // namespace

float AudioOutput::MasterGain() { return AudioVoices::Get().masterGain; }
void AudioOutput::SetMasterGain(float gain) { AudioVoices::Get().SetMasterGain(gain); }
void AudioOutput::SetListener(Ref<Transform> (*find)(), Ref<Transform> (*findPlace)()) {
  AudioVoices::Get().findListener = find;
  AudioVoices::Get().findListenerPlace = findPlace;
}

void AudioOutput::BeginCapture() {
  AudioVoices::Get().captures = true;
  AudioVoices::Get().captured.clear();
}
std::vector<float> AudioOutput::TakeCaptured() { return std::move(AudioVoices::Get().captured); }
