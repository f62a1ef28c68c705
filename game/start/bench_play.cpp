/*
 * Plays the game unattended in one named style for a given number of game hours. Main looks the
 * name up in three tables, and the table that holds it decides who plays: Racer, Painter or
 * Climber, on one shared Road. The help text is built from the same tables, so a style added to
 * one of them can be chosen and is listed too.
 */
#include "game/testing/climber.h"
#include "game/testing/help.h"
#include "game/testing/painter.h"
#include "game/testing/racer.h"

namespace Game {
namespace {

constexpr Style kRaces[] = {
    {.name = "only_runs", .meaning = "races and buys nothing", .buys = false},
    {.name = "no_ads", .meaning = "races, and buys what helps"},
    {.name = "explores", .meaning = "the same, and joins the events", .seeksEvents = true},
    {.name = "every_ad", .meaning = "races, buys and watches every ad", .watchesAds = true}};
constexpr Style kPaints[] = {
    {.name = "paints", .meaning = "paints, and buys what helps"},
    {.name = "paints_every_ad", .meaning = "the same with every ad", .watchesAds = true},
    {.name = "paints_little", .meaning = "paints a third of the time", .share = 0.3}};
constexpr Style kClimbs[] = {
    {.name = "climbs", .meaning = "climbs the towers, then runs the obstacle course"},
    {.name = "climbs_every_ad", .meaning = "the same with every ad", .watchesAds = true}};

constexpr char kHelp[] = R"(bench_play [STYLE [HOURS [SEED]]]

Plays hours of the game by itself in a few minutes. Prints what was reached when, the longest waits
for something new, how often things happened, and deaths.

  HOURS  in the game, 0.5 unless given
  SEED   another number plays another game, 1 unless given
  STYLE  how to play, explores unless given:
)";

std::string Help() {
  std::string text = kHelp;
  for (std::span<const Style> styles :
       std::initializer_list<std::span<const Style>>{kRaces, kPaints, kClimbs})
    for (const Style& style : styles) {
      std::string name = style.name;
      // Pads the name so that the meanings line up. A name over 16 characters would be cut here;
      // the longest now, paints_every_ad, has 15.
      name.resize(16, ' ');
      text += "    " + name + " " + style.meaning + "\n";
    }
  return text;
}

// The pointer leads into one of the constant tables, so it stays valid. Null means that this table
// lacks the name.
const Style* Find(std::span<const Style> styles, std::string_view name) {
  const auto found = std::ranges::find(styles, name, &Style::name);
  return found == styles.end() ? nullptr : &*found;
}

int Main(int count, char** words) {
  if (PrintsHelp(count, words, Help().c_str())) return 0;
  const std::string_view wanted = count > 1 ? words[1] : "explores";
  const double minutes = 60 * (count > 2 ? std::atof(words[2]) : 0.5);
  const uint64_t seed = count > 3 ? std::strtoull(words[3], nullptr, 10) : 1;
  const Style *races = Find(kRaces, wanted), *paints = Find(kPaints, wanted),
              *climbs = Find(kClimbs, wanted);
  // A name must be unique across the tables, or several players would run in turn on the same
  // game. Hours that aren't a number become 0 through atof and end here too.
  if ((!races && !paints && !climbs) || minutes <= 0) {
    std::fputs(Help().c_str(), stderr);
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
