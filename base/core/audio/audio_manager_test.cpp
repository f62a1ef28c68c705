/*
 * Tests the players, volumes, mixer groups and button clicks inside small games whose files are
 * given in memory. The fixture makes its clips by hand and loads one config per case; the tests
 * start sounds, move time on and compare the counts of busy and waiting players or the state of a
 * source. Volumes and the manager belong to the run, which the last test checks by starting many
 * runs in a row.
 */
#include "base/core/audio/audio_manager.h"

#include <gtest/gtest.h>

#include "base/core/audio/audio_button_sfx.h"
#include "base/core/audio/audio_mixer_factory.h"
#include "engine/core/clock.h"
#include "engine/core/resources.h"
#include "engine/testing/test_game.h"
#include "engine/ui/canvas_group.h"

namespace Parlex::Audio {
namespace {

std::string Config(const std::string& fields) {
  return R"({"type": "Parlex.Audio.AudioConfig", )" + fields + "}";
}

// The configs differ in what they lack or add: "loud" is placed in space, "none" has a clip of
// length 0, "mute" has no clip, and "music" runs at half volume on its own bus.
struct AudioManagerTest : testing::Test {
  AudioManagerTest()
      : game(
            {.files = {
                 {"a.scene.json", R"({"objects": []})"},
                 {"sound.json", Config(R"("_clip": "beep")")},
                 {"loud.json", Config(R"("_clip": "beep", "_mode": "Mode3D")")},
                 {"none.json", Config(R"("_clip": "silence")")},
                 {"mute.json", Config(R"("_volume": 1)")},
                 {"music.json",
                  Config(R"("_clip": "beep", "_type": "Music", "_volume": 0.5, "_bus": "Music")")},
                 {"Music.json", R"({"type": "AudioMixerGroup"})"},
                 {"mixer.json", R"({"type": "AudioMixer", "groups": ["Music.json"]})"},
                 {"Parlex/ConfigAssets/Parlex.Audio.AudioMixerFactory.json",
                  R"({"type": "Parlex.Audio.AudioMixerFactory", "_sfxUIButtonClick": "sound"})"}}}) {
    // The clips must be there before the configs load, since these refer to them by name.
    Put("beep", 2);
    Put("silence", 0);
    for (const char* name : {"sound", "loud", "none", "mute", "music"})
      configs[name] = Resources::Load<AudioConfig>(name);
  }
  void Put(const char* name, int seconds) {
    Shared<AudioClip> clip = Shared<AudioClip>::Make();
    // 8000 samples a second: "beep" gets 16000 of them and lasts 2 s.
    clip->SetSamples(std::vector<int16_t>(static_cast<size_t>(8000 * seconds), 900), 1, 8000);
    Resources::Put(name, clip);
  }

  TestGame game;
  std::map<std::string, Shared<AudioConfig>> configs;
};

TEST_F(AudioManagerTest, PlayersComeBackInGameTime) {
  // The starts lie 10 m apart, beyond the 5 m within which a repeat is refused. 70 is more than
  // the 50 players the pool keeps.
  for (int i = 0; i < 70; ++i)
    EXPECT_TRUE(AudioManager::Play(configs["loud"], Vec3{10 * static_cast<float>(i), 0, 0}));
  EXPECT_FALSE(AudioManager::Play(configs["mute"]));
  EXPECT_FALSE(AudioManager::Play(nullptr));
  EXPECT_EQ(AudioManager::ActiveCount(), 70);
  game.Seconds(1.9);
  EXPECT_EQ(AudioManager::ActiveCount(), 70);
  Clock::SetTimeScale(0);
  // These 3 s do not count: in game time the clips stand at 1.9 s of 2 until the scale is back at
  // 1.
  game.Seconds(3);
  EXPECT_EQ(AudioManager::ActiveCount(), 70);
  Clock::SetTimeScale(1);
  game.Seconds(0.2);
  EXPECT_EQ(AudioManager::ActiveCount(), 0);
  EXPECT_EQ(AudioManager::WaitingCount(), 50);

  // A clip of length 0 still takes a player, which its timer returns within two frames.
  AudioManager::Play(configs["none"]);
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
  game.Frames(2);
  EXPECT_EQ(AudioManager::ActiveCount(), 0);
}

TEST_F(AudioManagerTest, ASoundDoesNotBeginTwiceAtOnce) {
  EXPECT_TRUE(AudioManager::Play(configs["sound"], Vec3{0, 0, 0}));
  EXPECT_FALSE(AudioManager::Play(configs["sound"], Vec3{9, 0, 0})) << "it is heard everywhere";
  EXPECT_TRUE(AudioManager::Play(configs["sound"], true)) << "who asks for a loop has to end it";
  EXPECT_TRUE(AudioManager::Play(configs["loud"], Vec3{0, 0, 0}));
  EXPECT_FALSE(AudioManager::Play(configs["loud"], Vec3{4, 0, 0}));
  // The refused start at 4 m left no player, so the nearest one is 9 m away.
  EXPECT_TRUE(AudioManager::Play(configs["loud"], Vec3{9, 0, 0}));
  game.Frame();
  EXPECT_FALSE(AudioManager::Play(configs["sound"]));
  game.Frame();
  EXPECT_TRUE(AudioManager::Play(configs["sound"]));
}

TEST_F(AudioManagerTest, MusicFollowsItsVolumeAndNoOther) {
  Ref<AudioScript> music = AudioManager::Play(configs["music"], true);
  Ref<AudioScript> sound = AudioManager::Play(configs["sound"]);
  Ref<AudioSource> source = music->AudioSource();
  EXPECT_EQ(source->Volume(), 0.5f);
  AudioManager::VolumnMusic().SetValue(0.2f);
  // Setting the value starts a glide; the source changes with later frames.
  EXPECT_EQ(source->Volume(), 0.5f);
  game.Seconds(0.05);
  EXPECT_GT(source->Volume(), 0.1f);
  game.Seconds(0.1);
  // 0.5 of the config times 0.2 for music; the 0.15 s that passed exceed the glide's 0.1 s.
  EXPECT_FLOAT_EQ(source->Volume(), 0.1f);
  music->SetFade(0.5f);
  EXPECT_FLOAT_EQ(source->Volume(), 0.05f);

  AudioManager::VolumeSound().SetValue(0);
  EXPECT_TRUE(sound->AudioSource()->Mute());
  EXPECT_FALSE(source->Mute());
  AudioManager::ForceStopAll(AudioType::Sound);
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
  EXPECT_TRUE(AudioExtensions::IsClip(music, configs["music"]));
  AudioExtensions::TryStop(music, configs["music"]);
  // The second call finds nothing playing, so the two players waiting are this one and the
  // sound's, each once.
  AudioExtensions::TryStop(music, configs["music"]);
  EXPECT_EQ(AudioManager::WaitingCount(), 2);
}

TEST_F(AudioManagerTest, MusicSwitchedOffAndOnWithinAFramePlaysOn) {
  Ref<AudioScript> music = AudioManager::Play(configs["music"], true);
  AudioManager::VolumnMusic().SetValue(0);
  AudioManager::VolumnMusic().SetValue(1);
  game.Seconds(0.3);
  EXPECT_EQ(music->AudioSource()->Volume(), 0.5f);
  EXPECT_FALSE(music->AudioSource()->Mute());
}

TEST_F(AudioManagerTest, APlayerStartsAfresh) {
  Ref<AudioScript> track = AudioManager::Play(configs["sound"], Vec3{5, 0, 0}, true);
  track->SetFade(0);
  track->SetHeld(true);
  track->Stop();
  Clock::SetTimeScale(0);
  Ref<AudioScript> click = AudioManager::Play(configs["loud"]);
  // The pool hands out the player just returned, which was held and faded to 0, so the checks
  // below show what a new start resets.
  EXPECT_EQ(click, track);
  EXPECT_TRUE(click->AudioSource()->IsEnabled());
  EXPECT_EQ(click->AudioSource()->Volume(), 1);
  EXPECT_EQ(click->GetTransform().Position(), Vec3(0, 0, 0));
  EXPECT_TRUE(click->AudioSource()->IsPlaced());
  EXPECT_EQ(click->AudioSource()->MaximumDistance(), 10);
}

TEST_F(AudioManagerTest, APlayerMutedForMusicIsHeardWithItsNextSound) {
  Ref<AudioScript> track = AudioManager::Play(configs["music"], true);
  // Mutes the player's source at once; the next start has to work it out again from the sound
  // volume, still 1.
  AudioManager::VolumnMusic().SetValue(0);
  track->Stop();
  Ref<AudioScript> click = AudioManager::Play(configs["sound"]);
  EXPECT_EQ(click, track);
  EXPECT_FALSE(click->AudioSource()->Mute());
}

TEST_F(AudioManagerTest, BusesPlayThroughTheGroupsOfTheirNames) {
  EXPECT_FALSE(AudioMixerFactory::GetGroup(AudioBus::Music));
  AudioMixerFactory::OverrideMixer(nullptr);
  AudioMixerFactory::OverrideMixer(Resources::Load<AudioMixer>("mixer"));
  EXPECT_EQ(AudioMixerFactory::GetGroup(AudioBus::Music)->Name(), "Music");
  EXPECT_FALSE(AudioMixerFactory::GetGroup(AudioBus::UI));
  EXPECT_EQ(AudioManager::Play(configs["music"])->AudioSource()->Group()->Name(), "Music");
}

TEST_F(AudioManagerTest, ButtonsClickUnlessTheyAreOff) {
  Ref<SceneObject> object = SceneObject::CreateRect("Button");
  Ref<AudioButtonSfx> sfx = object->Add<AudioButtonSfx>();
  sfx->OnPointerDown({});
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
  game.Seconds(0.1);  // or the next click would be left out as the same one
  // Added after the sfx, which found no button at its creation and looks again at the press.
  Ref<Button> button = object->Add<Button>();
  button->SetInteractable(false);
  sfx->OnPointerDown({});
  EXPECT_EQ(AudioManager::ActiveCount(), 1);
  button->SetInteractable(true);
  object->Add<CanvasGroup>()->SetInteractable(false);
  sfx->OnPointerDown({});
  EXPECT_EQ(AudioManager::ActiveCount(), 1) << "its popup is closing";
}

TEST(AudioRunTest, EveryRunBeginsAfresh) {
  for (int run = 0; run < 20; ++run) {
    TestGame game;
    EXPECT_EQ(AudioManager::VolumnMusic().Value(), 1);
    EXPECT_EQ(AudioManager::VolumnMusic().OnValueChanged.Count(), 0);
    EXPECT_FALSE(AudioManager::HasInstance());
    AudioManager::SafeInstance();
    // Leaves a listener behind, and the next line a volume of 0, neither of which the next run may
    // see.
    SceneObject::Create("Player")->Add<AudioScript>();
    AudioManager::VolumnMusic().SetValue(0);
  }
}

}  // namespace
}  // namespace Parlex::Audio
