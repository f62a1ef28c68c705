/*
 * Plays sounds through the real mixer without a window, where the frames drive the mixing and the
 * output can be captured. Most tests play a clip of one constant level, let the game run, and
 * compare the last mixed samples or the source's time with a worked-out value. They cover gains,
 * distance, direction, holding and stopping, giving up voices, pausing, and the loading and
 * repeated decoding of clips.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <cmath>

#include "engine/audio/audio_mixer.h"
#include "engine/audio/audio_output.h"
#include "engine/audio/audio_source.h"
#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/scene/frame_loop.h"
#include "engine/testing/test_game.h"

namespace {

// A clip that is one unchanging level, so that gains can be read off the output.
Shared<AudioClip> Level(float level, float seconds, int channels = 1) {
  auto clip = Shared<AudioClip>::Make();
  // Half a second in stereo is 24000 * 2 = 48000 values. A level of 0.8 is stored as 26213, which
  // is 0.79996 of 32768, so rounding stays far below the tolerances used here.
  auto count = static_cast<size_t>(seconds * 48000) * static_cast<size_t>(channels);
  clip->SetSamples(std::vector<int16_t>(count, static_cast<int16_t>(level * 32767)), channels,
                   48000);
  return clip;
}

Ref<AudioSource> MakeSource(Shared<AudioClip> clip, Vec3 position = {0, 0, 0}) {
  Ref<SceneObject> object = SceneObject::Create("Source");
  object->GetTransform().SetPosition(position);
  Ref<AudioSource> source = object->Add<AudioSource>();
  source->SetClip(std::move(clip));
  return source;
}

// Both channels together, once gains have settled.
float Heard(TestGame& game) {
  // The frames before the capture let a change of gain fade out of the result. The last left and
  // right samples are averaged, and -1 stands for no output at all, which a test must not take for
  // silence.
  game.Frames(4);
  AudioOutput::BeginCapture();
  game.Frame();
  std::vector<float> samples = AudioOutput::TakeCaptured();
  if (samples.size() < 2) return -1;
  return (samples[samples.size() - 2] + samples[samples.size() - 1]) / 2;
}

}  // namespace

TEST(Audio, VolumeGroupAndMasterGainMultiply) {
  TestGame game;
  Ref<AudioSource> source = MakeSource(Level(0.8f, 1));
  auto group = Shared<AudioMixerGroup>::Make();
  source->SetLoop(true);
  source->Play();
  EXPECT_NEAR(Heard(game), 0.8f, 1e-3f);
  source->SetVolume(0.5f);
  source->SetGroup(group);
  group->SetLevel(0.5f);
  // 0.8 * 0.5 for the source * 0.5 for the group is 0.2; the master gain below halves it once more
  // to 0.1.
  EXPECT_NEAR(Heard(game), 0.2f, 1e-3f);
  AudioOutput::SetMasterGain(0.5f);
  EXPECT_NEAR(Heard(game), 0.1f, 1e-3f);
  source->SetMute(true);
  EXPECT_EQ(Heard(game), 0);
}

TEST(Audio, DistanceFollowsTheMinimumAndStopsAtTheMaximum) {
  TestGame game;
  Ref<AudioSource> source = MakeSource(Level(0.5f, 1));
  source->SetPlaced(true);
  source->SetLoop(true);
  source->SetMaximumDistance(10);
  source->Play();
  auto at = [&](float distance) {
    source->GetTransform().SetPosition({0, 0, distance});
    return Heard(game);
  };
  // Placing a sound between two ears changes its level as well, so the distances are compared as
  // shares of the level at the minimum distance, which is 1 by default.
  float full = at(1);
  // Without this a silent output would make the divisions below meaningless.
  EXPECT_GT(full, 0.1f);
  // Closer than the minimum it gets no louder. Beyond it the share is 1 / distance: 0.5 at 2 and
  // 0.1 at 10. At 20 the maximum of 10 still counts, so the share stays 0.1.
  EXPECT_NEAR(at(0.5f) / full, 1, 0.01f);
  EXPECT_NEAR(at(2) / full, 0.5f, 0.01f);
  EXPECT_NEAR(at(10) / full, 0.1f, 0.01f);
  EXPECT_NEAR(at(20) / full, 0.1f, 0.01f);
}

TEST(Audio, ThingsAtTheRightAreHeardAtTheRight) {
  TestGame game;
  // SetListener takes plain function pointers, so its lambda cannot capture the ears and needs a
  // static to reach them.
  static RunStatic<Ref<Transform>> s_ears;
  Ref<SceneObject> ears = SceneObject::Create("Ears");
  *s_ears = &ears->GetTransform();
  AudioOutput::SetListener([] { return *s_ears; });
  Ref<AudioSource> source = MakeSource(Level(0.5f, 1), {5, 0, 0});
  source->SetPlaced(true);
  source->SetLoop(true);
  source->Play();
  auto rightIsLouder = [&] {
    game.Frames(4);
    AudioOutput::BeginCapture();
    game.Frame();
    std::vector<float> samples = AudioOutput::TakeCaptured();
    // Samples come in pairs, so the last one is the right ear and the one before it the left.
    return samples.at(samples.size() - 1) > 1.5f * samples.at(samples.size() - 2);
  };
  EXPECT_TRUE(rightIsLouder());
  // After half a turn about the upright axis, the source at x = 5 is at the left.
  ears->GetTransform().SetEulerAngles({0, 180, 0});
  EXPECT_FALSE(rightIsLouder());
}

TEST(Audio, AClipEndsByItselfWithoutADevice) {
  TestGame game;
  // The clip and the flag have to be set before the source is enabled, since OnEnable is what
  // reads playOnStart. The flag has no setter and comes in as JSON.
  Ref<AudioSource> source = SceneObject::Create("Hum")->Add<AudioSource>([](AudioSource& made) {
    made.SetClip(Level(0.5f, 2));
    JsonFields::ReadText(R"({"playOnStart": true})", JsonFields::Describing(made),
                         JsonFields::Unknown::Report);
  });
  game.Seconds(1.95);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_NEAR(source->Time(), 1.95f, 0.02f);
  // Now 2.05 seconds have gone by, and the clip lasts 2.
  game.Seconds(0.1);
  EXPECT_FALSE(source->IsPlaying());
}

TEST(Audio, ADisabledSourceGoesOnAndADeactivatedOneStops) {
  TestGame game;
  Ref<AudioSource> source = MakeSource(Level(0.5f, 10));
  source->Play();
  game.Seconds(1);
  source->SetEnabled(false);
  EXPECT_EQ(Heard(game), 0);
  EXPECT_FALSE(source->IsPlaying());
  // This second, like the frames that Heard ran, must not move the held place in the clip.
  game.Seconds(1);
  source->SetEnabled(true);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_NEAR(source->Time(), 1, 0.03f);
  EXPECT_NEAR(Heard(game), 0.5f, 1e-3f);
  source->Owner().SetActive(false);
  // Deactivating gave the voice back, and playOnStart is off, so activating the object starts
  // nothing.
  source->Owner().SetActive(true);
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_EQ(Heard(game), 0);
}

TEST(Audio, TheQuietestOneShotGivesWay) {
  TestGame game;
  // The loop is quieter than all the others, so it survives only because loops are passed over
  // when a voice is taken away.
  Ref<AudioSource> loop = MakeSource(Level(0.001f, 5));
  loop->SetLoop(true);
  loop->SetVolume(0.001f);
  loop->Play();
  std::vector<Ref<AudioSource>> sources;
  Shared<AudioClip> clip = Level(0.001f, 5);
  for (int i = 0; i < 300; ++i) {
    sources.push_back(MakeSource(clip));
    // Each source is louder than those before it. Once the voices run out, a new one takes the
    // place of the quietest, which is the oldest that still plays.
    sources.back()->SetVolume(static_cast<float>(i + 1) / 300);
    sources.back()->Play();
  }
  game.Frame();
  EXPECT_TRUE(loop->IsPlaying());
  EXPECT_FALSE(sources.front()->IsPlaying());
  EXPECT_TRUE(sources.back()->IsPlaying());
  auto playing = std::ranges::count_if(sources, [](auto& source) { return source->IsPlaying(); });
  // There are 256 voices, and the loop keeps one of them.
  EXPECT_EQ(playing, 255);
}

TEST(Audio, ASuspendedOrPausedGameIsSilentAndGoesOn) {
  TestGame game;
  Ref<AudioSource> source = MakeSource(Level(0.5f, 10));
  source->Play();
  game.Seconds(1);
  FrameLoop::Suspend(SceneObject::Create("Overlay"));
  AudioOutput::BeginCapture();
  game.Seconds(2);
  std::vector<float> samples = AudioOutput::TakeCaptured();
  // Two seconds of two channels at 48000 are 192000 values. A suspended game still mixes, so the
  // output keeps its length and is filled with zeros.
  EXPECT_NEAR(static_cast<double>(samples.size()), 2 * 2 * 48000, 4);
  EXPECT_TRUE(std::ranges::all_of(samples, [](float sample) { return sample == 0; }));
  FrameLoop::Resume();
  EXPECT_NEAR(source->Time(), 1, 0.03f);
  EXPECT_NEAR(Heard(game), 0.5f, 1e-3f);
  const float heard = source->Time();
  AudioOutput::BeginCapture();
  MainThread::Post([] { Application::SetPaused(true); });  // within a frame, as a window does
  game.Seconds(2);
  samples = AudioOutput::TakeCaptured();
  // The frame that pauses still reaches the mixer, which is held by then, so there are samples and
  // the last of them is zero.
  ASSERT_FALSE(samples.empty());
  EXPECT_EQ(samples.back(), 0);
  Application::SetPaused(false);
  game.Frame();
  EXPECT_NEAR(source->Time(), heard, 0.03f);
}

TEST(Audio, MixerGroupsAreFoundByExactName) {
  TestGame game({.files = {{"mixer/Music.json", R"({"type": "AudioMixerGroup", "level": 0.25})"},
                           {"mixer/UI.json", R"({"type": "AudioMixerGroup"})"},
                           {"mixer.json", R"({"type": "AudioMixer",
                             "groups": ["mixer/Music.json", "mixer/UI.json"]})"}}});
  auto mixer = Resources::Load<AudioMixer>("mixer");
  ASSERT_TRUE(mixer);
  ASSERT_TRUE(mixer->Find("Music"));
  EXPECT_EQ(mixer->Find("Music")->Level(), 0.25f);
  // Differs from an existing name only in its capital letter.
  EXPECT_FALSE(mixer->Find("music"));
  EXPECT_FALSE(mixer->Find("Voice"));
}

TEST(Audio, AFileThatIsNoSoundIsRefused) {
  // So short a file is decoded while it loads, so the load itself can fail.
  TestGame game({.files = {{"not.ogg", "no sound at all"}}});
  game.ExpectError("not.ogg");
  EXPECT_FALSE(Resources::Load<AudioClip>("not.ogg"));
}

TEST(Audio, MusicIsKeptWhileItPlaysAndDecodedAgainForTheNextTime) {
  TestGame game;
  auto clip = Shared<AudioClip>::Make();
  // Counted on another thread while the test reads it.
  std::atomic<int> decoded = 0;
  clip->SetSamplesLater([&] {
    ++decoded;
    // The defaults are one channel and 44100 a second, so this lasts one second. 16000 of 32768 is
    // 0.488, the level expected below.
    return AudioSamples{std::vector<int16_t>(44100, 16000)};
  });
  Ref<AudioSource> source = MakeSource(clip);
  source->SetLoop(true);
  for (int times = 1; times <= 2; ++times) {
    source->Play();
    game.Seconds(1.2);  // longer than the clip
    EXPECT_NEAR(Heard(game), 0.49f, 0.01f);
    // Playing again between two frames finds the buffer still there, so nothing is decoded. Length
    // works from the count of the freed samples.
    source->Play();  // it never ended
    EXPECT_EQ(clip->Length(), 1);
    EXPECT_EQ(decoded, times);
    source->Stop();
    // The frame after the stop drops the buffer of music that no voice uses, so the next round has
    // to decode again.
    game.Frame();
  }
  clip->Prepare();
  // The second call must not start another decoding; the count of 3 below shows that.
  clip->Prepare();
  EXPECT_EQ(clip->Samples().size(), 44100u);
  source->Play();
  EXPECT_EQ(decoded, 3);
  source->SetClip(Level(0.5f, 1));
  EXPECT_EQ(Heard(game), 0) << "another track waits for its start";
}

TEST(Audio, EverySoundOfTheGameCanBePlayed) {
  std::string folder = TestGame::ProjectFolder() + "/content/sounds";
  std::map<std::string, std::string> files;
  for (const std::string& name : Files::List(folder))
    if (name.ends_with(".ogg")) files[name] = Files::ReadText(folder + "/" + name).value_or("");
  ASSERT_FALSE(files.empty());
  TestGame game({.files = files});
  for (const auto& [name, bytes] : files) {
    auto clip = Resources::Load<AudioClip>(name);
    ASSERT_TRUE(clip) << name;
    // A long file that cannot be decoded still loads, but as an empty clip, so loading alone
    // proves too little.
    EXPECT_GT(clip->Length(), 0.01f) << name;
    EXPECT_TRUE(std::ranges::any_of(clip->Samples(), [](int sample) { return sample > 1000; }))
        << name;
  }
}
