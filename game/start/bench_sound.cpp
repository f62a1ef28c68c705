/*
 * Measures loudness from the sound that the game itself puts out. Without arguments it plays the
 * music alone and then each key's sounds alone; with a scene it moves a player about there and
 * also notes which sounds begin. Both ways start the capture, run frames on a Road and hand the
 * captured samples to a Level, which filters them and sums their energy. In a scene, the samples
 * are taken after every frame, so that a new peak can be matched with the sounds playing just
 * then.
 */
#include <cstdio>
#include <map>

#include "base/core/audio/audio_manager.h"
#include "engine/audio/audio_output.h"
#include "engine/audio/audio_source.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/scene/frame_loop.h"
#include "game/key_field/factory_keyboard.h"
#include "game/speed_course/return_stage/return_stage.h"
#include "game/speed_course/timed_event/mini_boss.h"
#include "game/speed_course/timed_event/trophy_drops.h"
#include "game/testing/course_run.h"
#include "game/testing/help.h"

namespace Game {
namespace {

constexpr char kHelp[] = R"(bench_sound
  measures how loud each key sound is at a fast run, compared with the music

bench_sound SCENE [SECONDS]
  runs about in a scene, for 60 seconds unless given, and measures how loud it is. Then it lists how
  often each sound began and how far away it was on average. In a world the player runs the course,
  in KeyKing he fights for cups.

Loudness is in LUFS: 10 more sound twice as loud. "highest" is the highest sample; from 1 on sound is
distorted, and "at the limit" counts the samples that come close.
)";

using Parlex::Audio::AudioManager;

// A filter of second order.
class Filter {
 public:
  // The factors are scaled so that the one for the current output is 1, which is why it isn't
  // passed.
  Filter(double b0, double b1, double b2, double a1, double a2)
      : _b0(b0), _b1(b1), _b2(b2), _a1(a1), _a2(a2) {}
  // Two stored values stand for the earlier inputs and outputs. _first must be updated before
  // _second, because it needs the old _second. Samples have to come in order and from one channel
  // only.
  double Pass(double value) {
    const double out = _b0 * value + _first;
    _first = _b1 * value - _a1 * out + _second;
    _second = _b2 * value - _a2 * out;
    return out;
  }

 private:
  double _b0, _b1, _b2, _a1, _a2, _first = 0, _second = 0;
};

// As loud as an ear finds it (BS.1770, without gates), at 48000 samples a second.
class Level {
 public:
  // Returns true when it was louder than ever before.
  bool Add(const std::vector<float>& samples) {
    const float before = _highest;
    for (size_t i = 0; i < samples.size(); ++i) {
      // Left and right samples alternate, and each side has filters of its own, since a filter
      // remembers what it heard. Every call must therefore bring whole pairs.
      const double heard = _low[i % 2].Pass(_head[i % 2].Pass(static_cast<double>(samples[i])));
      _sum += heard * heard;
      // The peak comes from the unfiltered sample, as that is what the device gets.
      _highest = std::max(_highest, std::abs(samples[i]));
      _limited += std::abs(samples[i]) > 0.99f;
    }
    // Counts pairs, so that Lufs adds the mean energies of both sides instead of averaging them.
    _count += samples.size() / 2;
    return _highest > before;
  }
  // A mean energy of 1 gives -0.7 and one of 0.1 gives -10.7. Pure silence gives minus infinity.
  double Lufs() const { return -0.691 + 10 * std::log10(_sum / static_cast<double>(_count)); }
  void Print(const char* name) const {
    std::printf("%-24s %6.1f LUFS  highest %5.2f  at the limit %d\n", name, Lufs(),
                static_cast<double>(_highest), _limited);
  }

 private:
  // Leaves low tones as they are and lifts the highest about 1.58 times, or 4 dB. The factors hold
  // for 48000 samples a second only.
  static Filter Head() {
    return {1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241,
            0.73248077421585};
  }
  // The first three factors add up to 0, so a constant offset fades out and doesn't count as
  // loudness.
  static Filter Low() { return {1, -2, 1, -1.99004745483398, 0.99007225036621}; }

  Filter _head[2] = {Head(), Head()}, _low[2] = {Low(), Low()};
  double _sum = 0;
  size_t _count = 0;
  float _highest = 0;
  int _limited = 0;  // samples that were too loud for any device
};

// ---- Keys beside the music

void MeasureKeys() {
  constexpr int kClicksASecond = 11;  // as at a fast run
  constexpr double kSeconds = 10;
  Road game;
  game.GoHome();
  // Sounds are muted for the music's turn, and below the music for the keys' turn, so that neither
  // adds to the other's figure.
  AudioManager::VolumeSound().SetValue(0);
  AudioOutput::BeginCapture();
  Level music;
  game.Seconds(20);
  music.Add(AudioOutput::TakeCaptured());
  music.Print("music");
  AudioManager::VolumnMusic().SetValue(0);
  AudioManager::VolumeSound().SetValue(1);
  game.Seconds(1);
  for (const Shared<ZTL_Key_Asset>& key : Factory_Keyboard::Keys()) {
    // Throws away what was captured before this key's turn, such as the second in which the
    // volumes changed.
    AudioOutput::TakeCaptured();
    Level level;
    int last = -1;
    for (int frame = 0; frame < kSeconds * 60; ++frame) {
      // True in 11 of every 60 frames, spread evenly: frames 0, 6, 11, 17, 22 and so on.
      if (frame * kClicksASecond % 60 < kClicksASecond) AudioManager::Play(key->NextSfx(last));
      game.Frame();
    }
    level.Add(AudioOutput::TakeCaptured());
    level.Print(key->KeyName().c_str());
  }
}

// ---- A scene

// Every sound that has begun since the last look.
class Listener {
 public:
  // Compares each source's position in its clip with the one at the last look. From 0.30 to 0.32
  // the sound goes on; from 0.30 to 0.02 it has begun again, unless it loops. A source that wasn't
  // playing at the last look counts as begun.
  void Look() {
    std::map<uint32_t, float> times;
    _playing.clear();
    for (const Ref<AudioSource>& source : Scenes::FindAll<AudioSource>()) {
      if (!source->IsPlaying()) continue;
      _playing += " " + source->Clip()->Name();
      const float time = times[source.Id()] = source->Time();
      auto before = _times.find(source.Id());
      if (before != _times.end() && (before->second < time || source->Loop())) continue;
      Heard& heard = _heard[source->Clip()->Name()];
      ++heard.times;
      if (source->IsPlaced())
        heard.distance += glm::distance(source->GetTransform().Position(),
                                        Camera::Main()->GetTransform().Position());
    }
    // Replaces the old positions altogether, so a source that stopped is forgotten and counts anew
    // when it plays again.
    _times = std::move(times);
  }
  const std::string& Playing() const { return _playing; }
  // An entry is made only when a sound begins, so the division is never by zero. Sounds without a
  // place add no distance.
  void Print() const {
    for (const auto& [name, heard] : _heard)
      std::printf("%6d %-20s %5.1f m away\n", heard.times, name.c_str(),
                  static_cast<double>(heard.distance / static_cast<float>(heard.times)));
  }

 private:
  struct Heard {
    int times = 0;
    float distance = 0;  // metres, summed over all `times`
  };
  std::string _playing;
  std::map<uint32_t, float> _times;  // position in the clip, by source
  std::map<std::string, Heard> _heard;
};

template <class T>
Vec3 WayToTheNearest() {
  // Zero stands for "none found", and callers test for it. Height is left out of the ways.
  Vec3 nearest{0, 0, 0};
  for (const Ref<T>& one : Scenes::FindAll<T>()) {
    const Vec3 way = (one->GetTransform().Position() - Road::RunnersPlace()) * Vec3(1, 0, 1);
    if (nearest == Vec3(0) || glm::length(way) < glm::length(nearest)) nearest = way;
  }
  return nearest;
}

// Where the player goes in the event: to a mini-boss nearby, else to the nearest cup. None
// elsewhere.
Vec3 Fight() {
  const Vec3 bot = WayToTheNearest<ZTL_MinigameEvent_MiniBoss>();
  // A mini-boss 10 away is ignored in favour of a cup, one 5 away is approached, and at 1.5 the
  // key is tapped as well.
  if (bot == Vec3(0) || glm::length(bot) > 8) return WayToTheNearest<ZTL_MinigameEvent_TrophyOrb>();
  if (glm::length(bot) < 2) InputScript::Tap(KeyCode::F);
  return bot;
}

void MeasureScene(const std::string& scene, double seconds) {
  Road game(scene);
  // The scene must be fully there before the search for a return stage below, which decides
  // between course and free running.
  game.Reaches([&] { return game.IsIn(scene) && !LoadingScreen::IsBusy(); });
  Random random(1);
  CourseRun run(1);
  const bool isCourse = static_cast<bool>(Scenes::FindFirst<ZTL_Return_Stage>());
  if (isCourse) run.Plan();
  AudioOutput::BeginCapture();
  Level level;
  Listener listener;
  std::string loudest;
  Vec3 way;
  for (int frame = 0; frame < seconds * 60; ++frame) {
    // A new direction every 1.5 seconds, the first in frame 0, so that it is set before use. It
    // serves only when there is nothing to fight for.
    if (frame % 90 == 0) {
      const float angle = random.Range(0.0f, 2 * kPi);
      way = {std::sin(angle), 0, std::cos(angle)};
    }
    const Vec3 aim = Normalized(Fight());
    if (isCourse)
      run.Step();
    else
      Road::Steer(aim == Vec3(0) ? way : aim, frame % 120 < 5);
    game.Frame();
    // Looks before the samples are added, so that Playing() holds this frame's sounds if they set
    // a new peak.
    listener.Look();
    if (level.Add(AudioOutput::TakeCaptured())) loudest = listener.Playing();
  }
  level.Print(scene.c_str());
  std::printf("loudest with%s\n", loudest.c_str());
  listener.Print();
}

}  // namespace
}  // namespace Game

int main(int count, char** arguments) {
  if (Game::PrintsHelp(count, arguments, Game::kHelp)) return 0;
  if (count < 2)
    Game::MeasureKeys();
  else
    Game::MeasureScene(arguments[1], count > 2 ? std::atof(arguments[2]) : 60);
  return 0;
}
