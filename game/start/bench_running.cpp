// For comparison: before the motor ignored rotations that differ only by rounding, ten minutes had
// up to 260 uneven frames and 2.2 times the top speed.
#include <cstdio>
#include <cstdlib>

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/testing/course_run.h"
#include "game/testing/help.h"

namespace Game {
namespace {

constexpr char kHelp[] = R"(bench_running [SCENE [LEVEL [MINUTES]]]

Races, turns and jumps about in a scene, and counts the uneven frames: those that move the player at
least a tenth more or less than the frames before and after, which agree with each other. Players see
that as a stutter. A few are normal, where the runner brushes walls and edges. The top speed should
never be exceeded.

  SCENE    World1 unless given
  LEVEL    the player's level, which decides the top speed, 60 unless given
  MINUTES  in the game, 10 unless given
)";

constexpr double kFrame = 1.0 / 60;

// Keeps the horizontal ways of the last three frames, oldest first, and judges the middle one by
// its neighbours. A frame is therefore judged one frame late.
struct Watched {
  int frames = 0, uneven = 0;
  float fastest = 0;  // times the top speed
  Vec3 ways[3] = {};

  // After this, two more frames must pass before one can count as uneven: while ways[0] is zero,
  // the neighbours can't agree.
  void Forget() { ways[0] = ways[1] = ways[2] = Vec3(0); }
  void Add(const Vec3& way) {
    ways[0] = ways[1];
    ways[1] = ways[2];
    ways[2] = {way.x, 0, way.z};
    const float top = Road::Runner()->Controller()->StableMoveSpeedMax();
    ++frames;
    // The top speed times the frame's length is the farthest a frame should go: at 30 a second
    // that is 0.5, so a way of 0.55 gives 1.1.
    fastest = std::max(fastest, glm::length(ways[2]) / (top * static_cast<float>(kFrame)));
    // Ways of 0.50, 0.40 and 0.50 in one direction: the usual way is 0.50, the neighbours differ
    // by 0, less than 0.025, and the middle is off by 0.10, more than 0.05, so it is uneven. Since
    // vectors are compared, a sideways jerk counts as well.
    const Vec3 usual = (ways[0] + ways[2]) * 0.5f;
    const float length = glm::length(usual);
    if (length > 0.01f && glm::distance(ways[0], ways[2]) < length / 20 &&
        glm::distance(ways[1], usual) > length / 10)
      ++uneven;
  }
};

// Turns and jumps at random, and now and then runs on along the course.
class Restless {
 public:
  // Keeps one decision for 0.2 to 1.5 seconds of game time. While it races, the course run steers,
  // and the direction and jump drawn here go unused.
  void Step() {
    if (Clock::Time() >= _until) {
      _until = Clock::Time() + static_cast<double>(_random.Range(0.2f, 1.5f));
      _races = _isCourse && _random.Range(0, 2) == 0;
      const float angle = _random.Range(-kPi, kPi);
      _way = {std::sin(angle), 0, std::cos(angle)};
      _jumps = _random.Range(0, 2) == 0;
    }
    _races ? _run.Step() : Road::Steer(_way, _jumps);
  }
  // Until this is called, Step never races and only steers at random.
  void Plan() {
    _run.Plan();
    _isCourse = true;
  }

 private:
  Random _random{1};
  CourseRun _run{1};
  bool _isCourse = false, _races = false, _jumps = false;
  Vec3 _way{0, 0, 1};
  double _until = 0;
};

int Run(const std::string& scene, int level, double minutes) {
  Road game("scenes/" + scene + ".scene.json");
  game.Seconds(5);
  Data_Zoomtile::Level().SetValue(level);
  Restless person;
  if (scene.starts_with("World")) person.Plan();
  Watched watched;
  while (Clock::Time() < minutes * 60) {
    if (Road::Runner()->IsDead()) GameStatic::Player()->Revive();
    // Closing one popup can bring up another, so this repeats until none is on top. Steering is
    // released first, or the runner would keep his last input during the second of waiting.
    while (Ref<Parlex::Popup> popup = Parlex::PopupManager::Top()) {
      Road::Steer({}, false);
      popup->Close();
      game.Seconds(1);
    }
    // Taken after reviving and popups, so that what they move isn't part of this frame's way.
    const Vec3 before = Road::RunnersPlace();
    person.Step();
    game.Frame(kFrame);
    const Vec3 way = Road::RunnersPlace() - before;
    // A runner who lies on the ground or is teleported doesn't count.
    const bool runs = glm::length(way) < 5 && Road::Runner()->State() == Character_State::Alive;
    // The window is emptied rather than the frame just skipped, so that ways from before and after
    // a gap are never compared. The limit of 5 in a frame equals 300 a second.
    runs ? watched.Add(way) : watched.Forget();
  }
  std::printf("%s at level %d: %d of %d frames are uneven, at most %.3f times the top speed\n",
              scene.c_str(), level, watched.uneven, watched.frames,
              static_cast<double>(watched.fastest));
  return 0;
}

}  // namespace
}  // namespace Game

int main(int count, char** arguments) {
  if (Game::PrintsHelp(count, arguments, Game::kHelp)) return 0;
  return Game::Run(count > 1 ? arguments[1] : "World1", count > 2 ? std::atoi(arguments[2]) : 60,
                   count > 3 ? std::atof(arguments[3]) : 10);
}
