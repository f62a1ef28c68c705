#include "engine/audio/audio_output.h"

#include "engine/audio/audio_decoder.h"
#include "engine/audio/audio_voices.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

namespace {

using Decode = bool (*)(const std::vector<uint8_t>&, AudioClip&, std::string&);

void AddKind(const char* ending, Decode decode) {
  Resources::AddKind(ending, {[] { return Shared<AudioClip>::Make(); },
                              [decode](Asset& asset, const std::vector<uint8_t>& bytes) {
                                std::string error;
                                if (decode(bytes, static_cast<AudioClip&>(asset), error))
                                  return true;
                                Log::Error(asset.Path() + ": " + error);
                                return false;
                              }});
}

void Frame() {
  AudioVoices& voices = AudioVoices::Get();
  voices.HoldAll(FrameLoop::IsSuspended());
  voices.Frame();
}

void OnPause(bool paused) {
  AudioVoices::Get().HoldAll(paused);
  AudioVoices::Get().SkipTime();
}

bool Start() {
  AddKind(".wav", &AudioDecoder::ReadWav);
  AddKind(".ogg", &AudioDecoder::ReadOgg);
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
