/*
 * Runs the developers' room with its real content and checks it from outside. The first test taps
 * through pooling, lamps, volume and clearing of data in one continuous session, so each step
 * starts from the state the previous one left. The second test walks through the audio folder and
 * the mixer's groups.
 */
#include <gtest/gtest.h>

#include "base/core/audio/audio_mixer_factory.h"
#include "base/core/data/data_settings.h"
#include "base/core/pool/pool_prefab.h"
#include "engine/core/files.h"
#include "engine/core/resources.h"
#include "engine/render/renderer.h"
#include "engine/testing/test_game.h"

namespace {

using namespace Parlex;

TEST(BaseCheckTest, TheDevelopersRoomReactsToInput) {
  TestGame game({.gameContent = true,
                 .scene = "scenes/dev_base.scene.json",
                 .drawsOnlyKept = true,
                 .developer = true});
  game.Frames(3);
  Ref<Renderer> left = game.Get<Renderer>("Left lamp"), right = game.Get<Renderer>("Right lamp");
  EXPECT_EQ(left->SharedMaterial()->Name(), "lit.material");
  EXPECT_EQ(right->SharedMaterial()->Name(), "lit.material");
  EXPECT_EQ(Audio::AudioManager::ActiveCount(), 1);  // the track

  game.Tap("Canvas/Key E", 0.2);
  game.Keep("base_burst");
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 1);
  game.Seconds(1);
  // The burst has to go back to the pool by itself, since nothing here releases it.
  EXPECT_EQ(PoolPrefabGlobal::ActiveCount(), 0);
  // It was lit after three frames, so the change to dark has to come from the ball leaving:
  // OnBall(false).
  EXPECT_EQ(left->SharedMaterial()->Name(), "dark.material");

  game.Tap("Canvas/Music", 0.2);
  EXPECT_EQ(Settings::DataSettings::MusicVolume().Value(), 0);
  EXPECT_FALSE(game.Find("Canvas/Music/On")->ActiveSelf());
  game.Tap("Canvas/Developer/Hide interface", 0.05);
  game.Keep("base_settings");
  game.Tap("Canvas/Developer/Clear data and quit", 0.05);
  EXPECT_TRUE(Application::IsQuitting());
  game.Restart();
  // The tap above had set it to 0. Reading 1 shows that the data was cleared and that quitting did
  // not write the old value back.
  EXPECT_EQ(Settings::DataSettings::MusicVolume().Value(), 1);
}

TEST(AudioContentTest, EverySoundOfTheGameCanBePlayed) {
  TestGame game({.gameContent = true, .scene = "scenes/dev_base.scene.json"});
  game.Frames(3);  // what the scene plays may begin again
  // The names come from the folder, so a new sound is tested without a change here.
  for (const std::string& file : Files::List(Files::ContentPath("audio")))
    EXPECT_TRUE(Audio::AudioManager::Play(Resources::Load<Audio::AudioConfig>("audio/" + file)))
        << file;
  for (auto bus : {Audio::AudioBus::Music, Audio::AudioBus::UI, Audio::AudioBus::Sound,
                   Audio::AudioBus::Voice, Audio::AudioBus::Ambience})
    EXPECT_EQ(Audio::AudioMixerFactory::GetGroup(bus)->Name(), EnumText(bus));
}

}  // namespace
