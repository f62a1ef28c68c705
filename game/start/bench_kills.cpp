/*
 * Checks that a game killed at any moment leaves saves that match a state of an undisturbed game.
 * Killer first has PlayInPeace run all of kSteps in a child process, which copies the saves before
 * the first step and after each one. Each PlayAndKill then forks a game that runs PlayOn, compares
 * the saves after its start with those copies, sends it the step to go on from and kills it after
 * a given time. The reports that the game sends through a pipe bound the steps its saves may hold,
 * and the start of the next game checks them.
 */
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <nlohmann/json.hpp>
#include <random>

#include "base/core/data/data_master.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/random.h"
#include "engine/scene/template.h"
#include "game/economy/daily/daily_login.h"
#include "game/economy/daily/factory_daily_login.h"
#include "game/economy/gacha/gacha_box_information.h"
#include "game/economy/gacha/gacha_box_popup.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/economy/jackpot/jackpot_spin_ui.h"
#include "game/economy/shop/boost_shop.h"
#include "game/economy/shop/key_sound_shop.h"
#include "game/economy/shop/shop_all.h"
#include "game/economy/shop/shop_stand_ui.h"
#include "game/economy/shop/trail_shop.h"
#include "game/paint/data_paint_keyboard.h"
#include "game/paint/paint_upgrade.h"
#include "game/shell/loading/scene_loader_plus.h"
#include "game/shell/save/data_daily_login.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/testing/help.h"
#include "game/testing/road.h"

namespace Game {
namespace {

namespace fs = std::filesystem;
using Parlex::PopupManager;

constexpr char kHelp[] = R"(bench_kills [KILLS [SEED]]

Plays the game, kills it at random moments and starts it again with the same saves. A simulated
player buys, wins and claims one thing after another. After each kill the saves must be the same as
after one of these steps in a game that nobody kills. Only the step of the last second may be lost.

First it prints every step with what it changes in the saves, then every kill with the last step
that was saved. A fault is a crash, or saves that fit no step; the differences are printed.

  KILLS  how often the game is killed, 200 unless given
  SEED   another number kills at other moments, 1 unless given
)";

constexpr double kMoney = 1e9;
constexpr double kEarned = 450;  // at most, by painting on after a step

// Each Buyer is one start of the game on the given saves. The peaceful and the killed games both
// play through this class, so that their saves can be compared.
class Buyer : public Road {
 public:
  Buyer(const std::string& saves, uint64_t seed) : Road({}, false, seed, saves), _seed(seed) {
    GoHome();
  }

  // Sets up a rich player who began six days ago and has seen all scenes and the sounds in the
  // shop, where free ones become owned when they are seen.
  void Begin() {
    // Six days after the start is the seventh day, so ClaimDay finds today's gift at index 6 and a
    // missed one at index 2.
    Data_DailyLogin::StartUtcDay().SetValue(Clock::UtcDay() - 6);
    Parlex::Data::DataMaster::AdsRewardSkip().SetValue(true);
    Data_Currency::Cup().SetValue(1e9);
    Data_Currency::Gem().SetValue(1e5);
    Data_Zoomtile::Level().SetValue(100);
    Data_Zoomtile::TutorialPhase().SetValue(100);
    Data_Zoomtile::IsTutorialCompleted().SetValue(true);
    Data_PaintKeyboard::IsTutorialCompleted().SetValue(true);
    Data_Jackpot::GrantFreeSpins(3);
    Tap("Interface/Menu/Shop");
    Tap(&In<Shop_All>("Board/Tab_Sound"));
    CloseAll();
    for (const char* scene : {"World1", "Paint"}) GoTo(scene);
  }

  void GoTo(const std::string& scene) {
    if (IsIn(scene)) return;
    SceneLoaderPlus::Load(scene);
    Reaches([&] { return IsIn(scene) && !LoadingScreen::IsBusy() && !SceneLoaderPlus::IsBusy(); });
    Seconds(0.6);
  }
  // Puts the player in front of a thing, then onto it, so that its popup opens.
  void Open(const std::string& thing, const Vec3& from = {0, 0.3f, 0}) {
    const Vec3 place = Find(thing)->GetTransform().Position() + from;
    // The first position is three units back along z and moved by from.x once more. For a thing at
    // x = 10 and from.x = 1.3 the player stands at 12.6 first, then at 11.3.
    for (const Vec3& at : {place + Vec3(from.x, 0, -3), place}) {
      Road::Runner()->Teleport(at, {1, 0, 0, 0});
      Seconds(0.8);
    }
  }
  void CloseAll() {
    // The limit ends the loop even if popups keep appearing or one stays open.
    for (int i = 0; i < 10 && PopupManager::Top(); ++i) {
      PopupManager::Top()->CloseForced(false);
      Seconds(0.3);
    }
  }

  template <class Root>
  SceneObject& In(std::string_view path) const {
    // The Root must exist in the scene and have something at this path, as both results are
    // dereferenced.
    return Scenes::FindFirst<Root>()->GetTransform().Find(path)->Owner();
  }
  // Presses with the same random numbers each time, whatever else has happened.
  void Press(const SceneObject& button) {
    // A killed game arrives at a step after other random draws than the peaceful one. Without this
    // reset a box or spin could give something else, and correct saves would look wrong.
    Random::ResetGlobal(_seed);
    button.Get<Button>()->clicked.Raise();
  }
  void PayAt(const std::string& station, const char* button = "Buy") {
    Open("Stations/" + station);
    // Set after the walk and right before paying, so that the money left over depends on the price
    // and not on what was earned earlier.
    PKB_Upgrade::Money().SetValue(kMoney);
    TapInPopup(button, 0.1);
  }

 private:
  uint64_t _seed;
};

struct Step {
  const char* name;
  const char* scene;
  // A plain function pointer, so the lambdas in kSteps can't capture anything.
  void (*act)(Buyer&);
  double show = 0.5;   // seconds of what is seen afterwards
  bool earns = false;  // whether money also comes in by itself
};

void Spin(Buyer& buyer) {
  buyer.Tap("Interface/Menu/Jackpot");
  buyer.Press(buyer.In<Jackpot_Spin_UI>("Machine/Spin"));
}
void BuyBox(Buyer& buyer, const char* stand) {
  buyer.Open(stand, {1.3f, 0.3f, 0});
  buyer.Press(buyer.In<Gacha_Box_Popup>("Board/Open"));
}
void ClaimDay(Buyer& buyer, size_t day) {
  Factory_DailyLogin::ShowPopup();
  buyer.Seconds(1.2);
  auto days = Scenes::FindFirst<Daily_Login>()->Owner().GetAllInChildren<Daily_Login_Item>();
  buyer.Press(days[day]->GetInChildren<Button>(true)->Owner());
}
template <class Row>
void BuyRow(Buyer& buyer, const char* tab, size_t row) {
  buyer.Tap("Interface/Menu/Shop");
  buyer.Tap(&buyer.In<Shop_All>(tab));
  buyer.Press(Scenes::FindAll<Row>()[row]->GetTransform().Find("Unlock")->Owner());
}
void BuyBoost(Buyer& buyer, size_t offer) {
  buyer.Open("Shops/Market/Boosts", {-2, 0.3f, 0});
  auto offers = Scenes::FindAll<Shop_Boost_UI_Purchase_Item>();
  buyer.Press(offers[offer]->GetInChildren<Button>()->Owner());
}

// Entry i leads from copy i of the saves to copy i + 1, so there is one copy more than steps. The
// order is part of the test, because each step builds on the saves of those before it. Neighbours
// in the same scene spare a scene change.
const Step kSteps[] = {
    {"welcome gift", "Home",
     [](Buyer& b) {
       b.Tap("Interface/Menu/Gifts");
       b.TapInPopup("Day 1", 0.1);
     }},
    {"today's gift", "Home", [](Buyer& b) { ClaimDay(b, 6); }},
    {"missed gift", "Home", [](Buyer& b) { ClaimDay(b, 2); }},
    {"spin", "Home", &Spin, 12},
    {"another spin", "Home", &Spin, 12},
    {"cups for an ad", "Home",
     [](Buyer& b) {
       b.Tap("Interface/Menu/Shop");
       b.Press(b.In<Shop_All>("Board/Cups panel/Content/Card/Get"));
     }},
    {"key sound", "Home", [](Buyer& b) { BuyRow<Shop_Sound_Item>(b, "Board/Tab_Sound", 1); }},
    {"trail", "Home", [](Buyer& b) { BuyRow<Shop_Trail_Item>(b, "Board/Tab_Trail", 0); }},
    {"rebirth on the course", "World1",
     [](Buyer& b) {
       Ref<Parlex::Popup> offer =
           PopupManager::Create(Template::Load("course/rebirth.template.json"));
       b.Seconds(0.5);
       b.Press(offer->GetTransform().Find("Board/Rebirth")->Owner());
     }},
    {"lucky box", "World1", [](Buyer& b) { BuyBox(b, "Shops/Treasury/Lucky box"); }, 5},
    {"royal box", "World1", [](Buyer& b) { BuyBox(b, "Shops/Treasury/Royal box"); }, 5},
    {"skin", "World1",
     [](Buyer& b) {
       b.Open("Shops/Market/Wizard", {-1.3f, 0.3f, 0});
       b.Press(b.In<Shop_Stand_UI>("Board/Buy"));
     }},
    {"boost", "World1", [](Buyer& b) { BuyBoost(b, 0); }},
    {"another boost", "World1", [](Buyer& b) { BuyBoost(b, 1); }},
    {"ink", "Paint", [](Buyer& b) { b.PayAt("Inks"); }},
    {"upgrade", "Paint", [](Buyer& b) { b.PayAt("Upgrades"); }},
    {"land", "Paint",
     [](Buyer& b) {
       b.Open("Fields/Field 1/Open/Land 2");
       PKB_Upgrade::Money().SetValue(kMoney);
       b.Press(*b.Find("Expand button/Button"));
     },
     0.5, true},  // the way there leads over keys
    {"painting", "Paint",
     [](Buyer& b) {
       b.Open("Stations/Lever", {0, 0.3f, 8});
       InputScript::Press(KeyCode::W);
       b.Seconds(1);
       InputScript::Release(KeyCode::W);
     },
     0.5, true},
    {"worker", "Paint", [](Buyer& b) { b.PayAt("Workers"); }, 0.5, true},
    {"rebirth", "Paint", [](Buyer& b) { b.PayAt("Rebirth", "Rebirth"); }, 0.5, true},
};

// Runs after the step has been reported as done, so a kill during the show finds a finished step
// that may not be saved yet.
void WatchTheShow(Buyer& buyer, size_t number) {
  buyer.Seconds(kSteps[number].show);
  if (Gacha_Box_UI_Information::IsShowing())
    buyer.Press(*buyer.Find("Shops/Box result/Panel/No thanks"));
  buyer.CloseAll();
}

// ---- What the saves hold

using Saves = std::map<std::string, nlohmann::json>;  // by file and place in it

// Ignores values that differ from run to run, equipment, and values that equal a missing entry.
bool IsWorthNothing(const std::string& place, const nlohmann::json& value) {
  // The last name lacks its first letter so that it matches both Equipped and equipped.
  for (const char* name : {"UUID", "pref_session", "LastClaimTime", "quipped"})
    if (place.find(name) != std::string::npos) return true;
  // Empty lists and objects are dropped here too, since flatten turns them into null.
  return value.is_null() || value == false || value == 0 || value == "";
}

Saves Read(const std::string& folder) {
  Saves saves;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    const auto text = Files::ReadText(entry.path());
    // With exceptions off, broken text gives a discarded value instead of ending the whole run.
    const auto places = nlohmann::json::parse(*text, nullptr, false).flatten();
    // The key is the file's name followed by the path in it, so equal paths in files with
    // different names stay apart.
    for (const auto& [place, value] : places.items())
      if (!IsWorthNothing(place, value)) saves[entry.path().filename().string() + place] = value;
  }
  return saves;
}

// One line for each difference. More money is no difference if the game earns it by itself.
std::string Difference(const Saves& wanted, const Saves& found, bool earns = false) {
  std::string lines;
  auto compare = [&](const std::string& place, const nlohmann::json& one,
                     const nlohmann::json& other) {
    if (one == other) return;
    // Read drops money of 0, so a money entry may be missing on one side and then counts as 0
    // below. Other entries are compared as numbers only if both sides have one.
    if (place.find("_money") != std::string::npos || (one.is_number() && other.is_number())) {
      const double more =
          (other.is_null() ? 0 : other.get<double>()) - (one.is_null() ? 0 : one.get<double>());
      // If 1000 is wanted and earns is set, 1300 passes, but 1500 is too much and 900 too little.
      // The allowance holds for any number compared here, not just for money.
      if (std::abs(more) < 1e-6 || (earns && more > 0 && more < kEarned)) return;
    }
    lines += "  " + place + " " + one.dump() + " -> " + other.dump() + "\n";
  };
  for (const auto& [place, value] : wanted)
    compare(place, value, found.contains(place) ? found.at(place) : nlohmann::json());
  // Places in both maps were compared above; this finds the ones that should not be there.
  for (const auto& [place, value] : found)
    if (!wanted.contains(place)) compare(place, {}, value);
  return lines;
}

// ---- Playing without a kill

// The folder with the saves after this many steps.
std::string After(const std::string& folder, size_t steps) {
  return folder + "/" + std::to_string(steps);
}

void PlayInPeace(const std::string& folder, uint64_t seed) {
  const std::string saves = folder + "/saves";
  {
    // The setup gets a game of its own, so that copy 0 is taken after a normal start on finished
    // saves, as in a killed game.
    Buyer buyer(saves, seed);
    buyer.Begin();
  }
  {
    Buyer buyer(saves, seed);
    for (size_t i = 0;; ++i) {
      // Waits for pending writes; otherwise the copy could miss the result of the step before.
      Commit::Finish();
      fs::copy(saves, After(folder, i), fs::copy_options::recursive);
      // Leaves only after copying, because the state after the last step is needed as well.
      if (i == std::size(kSteps)) break;
      buyer.GoTo(kSteps[i].scene);
      kSteps[i].act(buyer);
      WatchTheShow(buyer, i);
    }
  }
  // Starts the game once on each of them, because the saves of a killed game are read after a
  // start, too.
  for (size_t i = 0; i <= std::size(kSteps); ++i) Buyer(After(folder, i), seed);
}

// ---- Killing it

using SteadyClock = std::chrono::steady_clock;

constexpr std::chrono::milliseconds kPatience{60'000};  // the longest wait for a start

// Goes through the pipe as raw bytes between two processes of the same program, so it must stay
// trivially copyable.
struct Report {
  size_t begun = 0, done = 0;  // steps
  SteadyClock::time_point time;
};

void PlayOn(const std::string& saves, uint64_t seed, int reports, int orders) {
  Buyer buyer(saves, seed);
  // The start itself may change the saves. They have to be complete before the report below, which
  // makes the killer read them.
  Commit::Finish();
  auto tell = [reports](size_t begun, size_t done) {
    const Report report{begun, done, SteadyClock::now()};
    if (::write(reports, &report, sizeof report) < 0) ::_exit(1);
  };
  // A report with begun at 0 means that the game has started. It then waits for its order, so the
  // saves hold still while the killer compares them.
  tell(0, 0);
  size_t next = 0;
  if (::read(orders, &next, sizeof next) <= 0) ::_exit(1);
  for (; next < std::size(kSteps); ++next) {
    buyer.GoTo(kSteps[next].scene);
    // Sent before the step acts, so that a kill in the middle of it still counts the step as
    // possibly saved.
    tell(next + 1, next);
    kSteps[next].act(buyer);
    tell(next + 1, next + 1);
    WatchTheShow(buyer, next);
  }
}

// Plays in a process of its own.
template <class Play>
pid_t Start(Play&& play) {
  // Output still in the buffer would be copied by the fork and could be printed twice.
  std::fflush(stdout);
  const pid_t child = ::fork();
  if (child != 0) return child;
  play();
  ::_exit(0);
}

class Killer {
 public:
  // The peaceful game runs in a child, too. This process never starts a game itself, so each fork
  // begins without the state of an earlier one.
  Killer(std::string folder, uint64_t seed) : _folder(std::move(folder)), _seed(seed) {
    ::waitpid(Start([&] { PlayInPeace(_folder, seed); }), nullptr, 0);
    for (size_t i = 0; i <= std::size(kSteps); ++i) _wanted.push_back(Read(After(_folder, i)));
    for (size_t i = 0; i < std::size(kSteps); ++i)
      std::printf("%s\n%s", kSteps[i].name, Difference(_wanted[i], _wanted[i + 1]).c_str());
    StartOver();
  }

  // Lets the game play for this long after the player has reached the place of the next step, then
  // kills it. Returns false when the saves match none of the possible steps, or when the game
  // crashed.
  bool PlayAndKill(double seconds) {
    // All steps are done, or FindStep has failed; either way there is nothing to go on from.
    if (_least == std::size(kSteps)) StartOver();
    int reports[2], orders[2];
    if (::pipe(reports) != 0 || ::pipe(orders) != 0) std::abort();
    const pid_t game = Start([&] { PlayOn(_saves, _seed, reports[1], orders[0]); });
    ::close(reports[1]);
    ::close(orders[0]);

    bool isGood = true;
    // No end is known until the first step is reported; until then only kPatience limits each
    // wait.
    auto end = SteadyClock::time_point::max();
    std::vector<Report> all;
    while (true) {
      // Rounded up, so that the last fraction of a millisecond is still waited for. The cap also
      // keeps the value within the int that poll takes.
      const auto left =
          std::min(std::chrono::ceil<std::chrono::milliseconds>(end - SteadyClock::now()),
                   kPatience)
              .count();
      pollfd told{reports[0], POLLIN, 0};
      Report report;
      if (left <= 0 || ::poll(&told, 1, static_cast<int>(left)) <= 0 ||
          ::read(reports[0], &report, sizeof report) <= 0)
        break;
      if (report.begun > 0) {
        all.push_back(report);
        // Reports come in order of time, so the first one sets the end and later ones can't move
        // it back.
        end = std::min(end, report.time + std::chrono::milliseconds(std::lround(seconds * 1000)));
        continue;
      }
      // After a failure _least is the number of steps. The game then has nothing left to play and
      // exits, which ends this loop through the closed pipe.
      isGood = FindStep();
      if (::write(orders[1], &_least, sizeof _least) < 0) std::abort();
    }
    ::kill(game, SIGKILL);
    const auto killed = SteadyClock::now();
    int how = 0;
    ::waitpid(game, &how, 0);
    // SIGKILL is the expected end, and a normal exit means that all steps were played; any other
    // signal came from the game itself.
    if (WIFSIGNALED(how) && WTERMSIG(how) != SIGKILL) {
      std::printf("the game crashed with signal %d\n", WTERMSIG(how));
      isGood = false;
    }
    // Picks up reports that were sent but not read before the kill. The loop ends because the game
    // is gone and this process has closed its own writing end.
    for (Report report; ::read(reports[0], &report, sizeof report) > 0;) all.push_back(report);
    for (const Report& report : all) {
      // A step done more than a second before the kill must be saved, while a step merely begun
      // may be. From step 4, reports of 5 begun, 5 done and 6 begun within the last second leave
      // _least at 4 and raise _most to 6, so the next start accepts the copies 4, 5 and 6.
      if (killed - report.time > std::chrono::seconds(1)) _least = std::max(_least, report.done);
      _most = std::max(_most, report.begun);
    }
    ::close(reports[0]);
    ::close(orders[1]);
    return isGood;
  }

  size_t Step() const { return _least; }

 private:
  void StartOver() {
    // Files from later steps must go first: they would distort the comparison, and the copy fails
    // on files that already exist.
    fs::remove_all(_saves);
    fs::copy(After(_folder, 0), _saves, fs::copy_options::recursive);
    _least = _most = 0;
  }

  // Finds the step whose results the saves hold.
  bool FindStep() {
    const Saves now = Read(_saves);
    std::string differences;
    // Tries the earliest step first, so if two copies fit, the game goes on from the earlier one
    // and repeats a step.
    for (size_t step = _least; step <= _most; ++step) {
      // Money can come from the step before, which may have gone on earning after its copy, or
      // from the next one, which may have begun without being saved.
      const bool earns =
          (step > 0 && kSteps[step - 1].earns) || (step < std::size(kSteps) && kSteps[step].earns);
      const std::string difference = Difference(_wanted[step], now, earns);
      if (difference.empty()) {
        _least = _most = step;
        return true;
      }
      differences += "not after step " + std::to_string(step) + ":\n" + difference;
    }
    std::fputs(differences.c_str(), stdout);
    _least = _most = std::size(kSteps);  // the next game starts over
    return false;
  }

  // _saves is built from _folder and therefore has to be declared after it.
  const std::string _folder, _saves = _folder + "/saves";
  const uint64_t _seed;
  std::vector<Saves> _wanted;    // the right saves after each step
  size_t _least = 0, _most = 0;  // steps that the saves may hold
};

int Main(int count, char** words) {
  if (PrintsHelp(count, words, kHelp)) return 0;
  const int kills = count > 1 ? std::atoi(words[1]) : 200;
  const uint64_t seed = count > 2 ? std::strtoull(words[2], nullptr, 10) : 1;
  std::string folder = fs::temp_directory_path() / "keyfield_kills-XXXXXX";
  // Replaces the X's in the string itself, so folder holds the real name from here on.
  if (!::mkdtemp(folder.data())) return 1;
  ::setenv("TMPDIR", folder.c_str(), 1);  // killed games leave something behind
  Killer killer(folder, seed);
  // Seeded apart from the game, so a seed always gives the same waiting times, though the game may
  // be at another point when they end.
  std::mt19937_64 chance(seed);
  int faults = 0;
  for (int i = 0; i < kills; ++i) {
    // At most about as long as all steps in one scene and the way to the next one take.
    const double seconds = std::uniform_real_distribution(0.0, 0.6)(chance);
    // Saves are checked when the next game starts, so a fault counted here can stem from the kill
    // before, while a crash belongs to this game.
    faults += !killer.PlayAndKill(seconds);
    std::printf("%3d killed after %.2f s, step %zu\n", i + 1, seconds, killer.Step());
    std::fflush(stdout);
  }
  std::printf("%d faults\n", faults);
  fs::remove_all(folder);
  // The exit code is 1 after any fault, so that scripts can tell.
  return faults != 0;
}

}  // namespace
}  // namespace Game

int main(int count, char** words) { return Game::Main(count, words); }
