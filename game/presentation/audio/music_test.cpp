/*
 * Tests the background music: fades, turns between the place's track and another, stopping, pitch,
 * volume and what scenes start. MusicTest supplies small JSON assets and scenes together with
 * clips made in code, while the last test runs on the game's own tracks. Tests let time pass with
 * game.Seconds or game.UntilReal and then read from the audio sources what can be heard.
 */
#include <gtest/gtest.h>

#include "base/core/data/data_settings.h"
#include "engine/core/clock.h"
#include "engine/core/resources.h"
#include "game/presentation/audio/bgm_helper.h"
#include "game/testing/own_content.h"
#include "game/testing/road.h"

namespace Game {
namespace {

using Parlex::Audio::AudioConfig;
using Parlex::Audio::AudioManager;

// How loud a track is heard; -1 when it does not play.
float Level(const Shared<AudioConfig>& track) {
  // Only sources that play are considered, so a paused track gives -1 just as an ended one does.
  for (const Ref<AudioSource>& source : Scenes::FindAll<AudioSource>())
    if (source->IsPlaying() && source->Clip() == track->Clip()) return source->Volume();
  return -1;
}

struct MusicTest : testing::Test {
  MusicTest() : game(OwnContent(Files())) {
    for (const char* name : {"a", "b", "c"}) {
      Shared<AudioClip> clip = Shared<AudioClip>::Make();
      // 16000 samples at 8000 a second are two seconds of sound, longer than the positions checked
      // below.
      clip->SetSamples(std::vector<int16_t>(16000, 900), 1, 8000);
      Resources::Put(std::string(name) + "_clip", clip);
    }
    a = Resources::Load<AudioConfig>("a");
    b = Resources::Load<AudioConfig>("b");
    c = Resources::Load<AudioConfig>("c");
    none = Resources::Load<AudioConfig>("none");
    // With game time standing still, a fade can only go on if it uses unscaled time.
    Clock::SetTimeScale(0);
  }
  static std::map<std::string, std::string> Files() {
    std::map<std::string, std::string> files{
        {"music.scene.json",
         R"({"objects": [{"name": "Music", "components": [{"type": "Game.BGMKickOff", "_bgm": "b"}]}]})"},
        {"silent.scene.json",
         R"({"objects": [{"name": "Music", "components": [{"type": "Game.BGMNoFallback"}]}]})"},
        {"source.scene.json",
         R"({"objects": [{"name": "Fan", "components": [
               {"type": "AudioSource", "volume": 0.6},
               {"type": "Game.Audio_Volume", "_audioSource": "."}]}]})"},
        {"none.json", R"({"type": "Parlex.Audio.AudioConfig", "_type": "Music"})"}};
    for (std::string name : {"a", "b", "c"})
      files[name + ".json"] =
          R"({"type": "Parlex.Audio.AudioConfig", "_type": "Music", "_clip": ")" + name +
          R"(_clip"})";
    return files;
  }

  TestGame game;
  Shared<AudioConfig> a, b, c, none;
};

constexpr float kFrame = 0.04f;  // a little more than one frame of a one-second fade

TEST_F(MusicTest, FadesFromTrackToTrackWhileTimeStandsStill) {
  // A fade of zero seconds is over before Play returns, so the level can be checked at once.
  BGMHelper::Play(a, 0);
  EXPECT_EQ(Level(a), 1);
  BGMHelper::Play(b, 1);
  BGMHelper::Play(b, 0);  // requested already
  BGMHelper::SetPitch(0.5f);
  for (const Ref<AudioSource>& source : Scenes::FindAll<AudioSource>())
    EXPECT_EQ(source->Pitch(), 0.5f) << "both tracks";
  game.Seconds(0.5);
  EXPECT_NEAR(Level(a), 0.5f, kFrame);
  EXPECT_NEAR(Level(b), 0.5f, kFrame);
  // Together 1.05 seconds, just past the end of the fade. Track a has then ended, and its player
  // is the one that waits.
  game.Seconds(0.55);
  EXPECT_EQ(Level(a), -1);
  EXPECT_EQ(Level(b), 1);
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
  EXPECT_EQ(AudioManager::WaitingCount(), 1);
}

TEST_F(MusicTest, AThirdTrackTakesOverFromAFade) {
  BGMHelper::Play(a, 0);
  BGMHelper::Play(b, 1);
  game.Seconds(0.5);
  // b is still fading in and is cut off, while a goes on down from the 0.5 it had reached: half of
  // the new fade later it is at 0.25.
  BGMHelper::Play(c, 1);
  EXPECT_EQ(Level(b), -1);
  EXPECT_NEAR(Level(a), 0.5f, kFrame);
  game.Seconds(0.5);
  EXPECT_NEAR(Level(a), 0.25f, kFrame);
  EXPECT_NEAR(Level(c), 0.5f, kFrame);
  game.Seconds(0.55);
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
}

TEST_F(MusicTest, StopEndsATrackThatIsStillFadingIn) {
  BGMHelper::Play(a, 1);
  game.Seconds(0.5);
  // Without a default track Fallback stops the music. Nothing has become current yet, so Stop has
  // to take the track that is entering.
  BGMHelper::Fallback();
  EXPECT_EQ(AudioManager::ActiveCount(), 0);

  BGMHelper::Play(a, 1);
  game.Seconds(0.5);
  BGMHelper::Stop(1);
  game.Seconds(0.5);
  EXPECT_NEAR(Level(a), 0.25f, kFrame);
  BGMHelper::Play(a, 0);  // a stopped track starts again
  EXPECT_EQ(Level(a), 1);
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
}

TEST_F(MusicTest, PlaceAndEventTakeTurnsAndGoOnWhereTheyStopped) {
  auto time = [](const Shared<AudioConfig>& track) {
    for (const Ref<AudioSource>& source : Scenes::FindAll<AudioSource>())
      if (source->IsPlaying() && source->Clip() == track->Clip()) return source->Time();
    return -1.0f;
  };
  BGMHelper::SetDefaultBGM(a);
  game.Seconds(0.5);
  BGMHelper::Play(b, 0.1f);
  game.Seconds(0.7);
  EXPECT_EQ(Level(a), -1);
  BGMHelper::Fallback();
  EXPECT_EQ(Level(a), 1);
  EXPECT_EQ(Level(b), -1);
  // a played 0.5 seconds alone and 0.1 more while it faded out, then stood still at 0.6.
  EXPECT_NEAR(time(a), 0.6f, kFrame);
  game.Seconds(0.3);
  BGMHelper::Play(b, 0);
  // b was paused at 0.7 and did not move during the 0.3 seconds of a.
  EXPECT_NEAR(time(b), 0.7f, kFrame);

  BGMHelper::SetDefaultBGM(c);
  EXPECT_EQ(AudioManager::ActiveCount(), 1) << "another place, other music";
  BGMHelper::Play(b, 0);
  // Track c is paused as the default at this point and has to end too.
  BGMHelper::StopImmediately();
  EXPECT_EQ(AudioManager::ActiveCount(), 0);
}

TEST_F(MusicTest, ATrackWithoutSoundDoesNotReplaceTheOldOne) {
  BGMHelper::SetDefaultBGM(a);
  BGMHelper::Play(none, 1);
  game.Seconds(0.2);
  EXPECT_EQ(Level(a), 1);
  BGMHelper::Play(b, 0);
  BGMHelper::Fallback();
  EXPECT_EQ(Level(a), 1);
}

TEST_F(MusicTest, ReturnedAudioPlayersAreNotTouchedAgain) {
  BGMHelper::Play(a, 0);
  BGMHelper::SetPitch(2);
  AudioManager::ForceStopAll(Parlex::Audio::AudioType::Music);
  // This track may get the player that a had. The play number then tells the helper that its turn
  // is over, so neither the volume nor the stop reaches c.
  AudioManager::Play(c, true);
  BGMHelper::SetVolume(0.2f);
  BGMHelper::StopImmediately();
  EXPECT_EQ(Level(c), 1);
  EXPECT_EQ(Scenes::FindFirst<AudioSource>()->Pitch(), 1);
  BGMHelper::Play(a, 0);
  EXPECT_FLOAT_EQ(Level(a), 0.2f);
  BGMHelper::SetVolume(1.7f);
  EXPECT_EQ(Level(a), 1);
}

TEST_F(MusicTest, ScenesBringTheirOwnTrackOrSilence) {
  Clock::SetTimeScale(1);
  BGMHelper::Play(a, 0);
  Scenes::Load("music.scene.json");
  ASSERT_TRUE(game.UntilReal([&] { return Level(b) == 1; }));
  EXPECT_EQ(Level(a), -1);
  Scenes::Load("silent.scene.json");
  ASSERT_TRUE(game.UntilReal([&] { return Level(b) == -1; }));
  BGMHelper::Fallback();
  EXPECT_EQ(AudioManager::ActiveCount(), 0);
}

TEST_F(MusicTest, SourcesOfASceneFollowTheSoundVolume) {
  using Parlex::Settings::DataSettings;
  Scenes::Load("source.scene.json");
  ASSERT_TRUE(game.UntilReal([&] { return static_cast<bool>(game.Find("Fan")); }));
  Ref<AudioSource> source = game.Get<AudioSource>("Fan");
  // Starting from 0 shows that the authored 0.6 is remembered: 0.5 times 0.6 gives 0.3, whereas
  // scaling the current volume would stay at 0.
  for (auto [stored, heard] :
       {std::pair(0.0f, 0.0f), std::pair(0.5f, 0.3f), std::pair(1.0f, 0.6f)}) {
    DataSettings::SoundVolume().SetValue(stored);
    EXPECT_FLOAT_EQ(source->Volume(), heard);
  }
}

TEST(MusicOfTheGameTest, EachPlaceHasItsTrack) {
  Road game;
  ASSERT_TRUE(game.GoHome());
  Shared<AudioConfig> home = Resources::Load<AudioConfig>("audio/music_home");
  Shared<AudioConfig> course = Resources::Load<AudioConfig>("audio/music_course");
  // Once faded in, a track is heard at the volume set in its own config.
  EXPECT_FLOAT_EQ(Level(home), home->Volume());
  ASSERT_TRUE(game.GoToCourse());
  game.Seconds(1.5);
  EXPECT_EQ(Level(home), -1);
  EXPECT_FLOAT_EQ(Level(course), course->Volume());
}

}  // namespace
}  // namespace Game
