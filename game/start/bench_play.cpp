// Plays the game like a person, for hours in minutes, and reports what a player feels: how long it
// takes to reach something new, what was earned, and what kills.
//   bench_play STYLE [HOURS] [SEED]
#include "game/testing/climber.h"
#include "game/testing/painter.h"
#include "game/testing/racer.h"

namespace Game {
namespace {

constexpr Style kRaces[] = {{.name = "only_runs", .buys = false},
                            {.name = "no_ads"},
                            {.name = "explores", .seeksEvents = true},
                            {.name = "every_ad", .watchesAds = true}};
constexpr Style kPaints[] = {{.name = "paints"},
                             {.name = "paints_every_ad", .watchesAds = true},
                             {.name = "paints_little", .share = 0.3}};
constexpr Style kClimbs[] = {{.name = "climbs"}, {.name = "climbs_every_ad", .watchesAds = true}};

const Style* Find(std::span<const Style> styles, std::string_view name) {
  const auto found = std::ranges::find(styles, name, &Style::name);
  return found == styles.end() ? nullptr : &*found;
}

int Main(int count, char** words) {
  const std::string_view wanted = count > 1 ? words[1] : "explores";
  const double minutes = 60 * (count > 2 ? std::atof(words[2]) : 0.5);
  const uint64_t seed = count > 3 ? std::strtoull(words[3], nullptr, 10) : 1;
  const Style *races = Find(kRaces, wanted), *paints = Find(kPaints, wanted),
              *climbs = Find(kClimbs, wanted);
  if ((!races && !paints && !climbs) || minutes <= 0) {
    std::fputs("bench_play STYLE [HOURS] [SEED], where STYLE is one of", stderr);
    for (std::span<const Style> styles :
         std::initializer_list<std::span<const Style>>{kRaces, kPaints, kClimbs})
      for (const Style& known : styles) std::fprintf(stderr, " %s", known.name);
    std::fputs("\n", stderr);
    return 2;
  }
  Road game({}, false, seed);
  if (races) Racer(game, *races, seed).Play(minutes);
  if (paints) Painter(game, *paints).Play(minutes);
  if (climbs) Climber(game, *climbs).Play(minutes);
  return 0;
}

}  // namespace
}  // namespace Game

int main(int count, char** words) { return Game::Main(count, words); }
