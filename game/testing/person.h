/*
 * Simulates somebody at the game and measures what they live through. Time moves on through
 * Person::Frame, which advances the game and the diary by the same step, so the diary's minutes
 * are game time and not real time. Waiting, clicking, watching ads and answering popups are built
 * on it, and a derived class decides what to play and what a printed row holds. Diary::Print
 * closes the open stretches of waiting and saving, so it belongs at the end of a run.
 */
#pragma once

#include <cstdio>
#include <map>
#include <set>

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/number_text.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/template.h"
#include "game/paint/ads_break.h"
#include "game/shell/ads/more_cup.h"
#include "game/testing/road.h"
#include "sdk/ads/welkor_ads_sdk.h"

namespace Game {

// What happened when, and how long it took to reach something new.
class Diary {
 public:
  void Turn(double seconds) { _minute += seconds / 60; }
  double Minute() const { return _minute; }

  void New(const std::string& what) {
    // A repeated name leaves the clock of waits alone. First news at minutes 2 and 7 gives the
    // second a wait of 5.
    if (!_known.insert(what).second) return;
    _waits.push_back({_minute - _lastNew, _minute, what});
    _lastNew = _minute;
  }
  void Bought() {
    // exchange hands back the previous purchase's minute while storing the present one, so one
    // statement both measures and restarts the stretch.
    _longestSaving = std::max(_longestSaving, _minute - std::exchange(_lastBought, _minute));
  }
  double MinutesOfSaving() const { return _minute - _lastBought; }
  void Count(const std::string& what) { ++_counts[what]; }
  void Most(const std::string& what, double amount) {
    double& most = _most[what];
    most = std::max(most, amount);
  }
  int Counted(const std::string& what) const {
    auto found = _counts.find(what);
    return found == _counts.end() ? 0 : found->second;
  }

  void Print() {
    std::puts("\nnew");
    for (const Wait& wait : _waits) std::printf("%6.1f %s\n", wait.at, wait.what.c_str());
    // Added after the list above, so that it counts as a wait without appearing as news. The sort
    // below then gives up the order in time.
    New("the end");
    std::ranges::sort(_waits, std::greater(), &Wait::minutes);
    std::puts("\nlongest waits");
    for (size_t i = 0; i < std::min<size_t>(_waits.size(), 8); ++i)
      std::printf("%6.1f minutes, until %s at %.1f\n", _waits[i].minutes, _waits[i].what.c_str(),
                  _waits[i].at);
    Bought();
    std::printf("%6.1f minutes at most without a purchase\n", _longestSaving);
    std::puts("\ncounted, and how often a minute");
    for (const auto& [what, count] : _counts)
      std::printf("%6d %5.2f %s\n", count, count / _minute, what.c_str());
    for (const auto& [what, amount] : _most)
      std::printf("%6.1f %s at most\n", amount, what.c_str());
  }

 private:
  struct Wait {
    double minutes, at;
    std::string what;
  };
  double _minute = 0, _lastNew = 0;
  std::set<std::string> _known;
  std::vector<Wait> _waits;
  std::map<std::string, int> _counts;
  std::map<std::string, double> _most;
  double _lastBought = 0, _longestSaving = 0;  // minutes
};

// How somebody likes to play.
struct Style {
  const char* name;
  const char* meaning;  // for --help
  bool buys = true, watchesAds = false;
  bool seeksEvents = false;  // plays the course's events: the gate's and the boxes'
  double share = 1;          // of the time that is spent painting, not watching
};

// A simulated player: looks at what comes up before going on, and keeps a diary.
class Person {
 public:
  // The road and the style are kept as references, so both must outlive the person.
  Person(Road& road, const Style& likes) : game(road), style(likes) {
    Welkor::AdUnit::SetHasAds(true);
    Welkor::WelkorAdsSdk::OnInterstitialComplete().Add(&ears,
                                                       [this] { diary.Count("forced ads"); });
  }
  virtual ~Person() = default;

 protected:
  static constexpr double kFrame = 1.0 / 30;
  static constexpr double kMinutesPerRow = 5;

  virtual void PrintRow() = 0;

  void Frame() {
    game.Frame(kFrame);
    diary.Turn(kFrame);
    // Rows are due by game time: five minutes are 300 seconds, or about 9000 frames.
    if (diary.Minute() < _nextRow) return;
    _nextRow += kMinutesPerRow;
    PrintRow();
    std::fflush(stdout);
  }
  void Wait(double seconds) {
    // Rounds up to whole frames: 0.05 seconds take two. Zero or less takes none.
    for (double left = seconds; left > 0; left -= kFrame) Frame();
  }
  void Click(const SceneObject& button) {
    const RectTransform& rect = *button.GetRect();
    InputScript::Click(Vec2(rect.PointToWorld(Vec3(rect.LocalRect().Center(), 0))));
    Wait(0.6);
  }

  bool SeeAd() {
    if (!FrameLoop::IsSuspended()) return false;
    diary.Count("ads");
    // Lets go of the keys first, or the runner would go on with them held once the ad is over.
    Road::Steer({}, false);
    Wait(5.3);
    game.ClickAdsClose();
    Wait(0.5);
    return true;
  }
  // Sees an ad to its end, or answers the open popup. Returns false when there is neither.
  bool Answer() {
    // An ad goes before a popup, since the game is suspended while it shows.
    if (SeeAd()) return true;
    Ref<Parlex::Popup> popup = Parlex::PopupManager::Top();
    if (!popup) return false;
    diary.Count("popups");
    if (popup->GetInChildren<Currency_MoreCup>() || popup->GetInChildren<PKB_AdsBreak_MoreLuck>())
      diary.Count("break offers");
    Road::Steer({}, false);
    Wait(0.8);
    // The popup may have gone during the wait, hence the second check.
    const Ref<Transform> board = popup ? BoardOf(*popup) : nullptr;
    // The order is the preference: the first button that exists and is active gets the click.
    // Someone who watches ads tries Revive, Get, Continue, Close; others try Give up, Close,
    // Continue.
    for (const char* answer : {style.watchesAds ? "Revive" : "Give up",
                               style.watchesAds ? "Get" : "Close", "Continue", "Close"})
      if (Ref<Transform> button = board ? board->Find(answer) : nullptr;
          button && button->Owner().ActiveInHierarchy()) {
        Click(button->Owner());
        break;
      }
    return true;
  }

  // An ad beside the popup moves its board to another parent.
  static Ref<Transform> BoardOf(const Parlex::Popup& popup) {
    Ref<Transform> board = popup.GetTransform().Find("Board");
    return board ? board : popup.GetTransform().Find("NativeRight/Board");
  }

  void AnswerAll() {
    // One answer can bring up the next thing, such as an ad after Get, so this repeats until
    // neither an ad nor a popup is left.
    while (Answer()) {
    }
  }

  // Opens a popup, presses one of its buttons if that is shown, and closes it.
  void PressIn(const char* popupTemplate, const char* button) {
    Road::Steer({}, false);
    Ref<Parlex::Popup> popup = Parlex::PopupManager::Create(Template::Load(popupTemplate));
    Wait(0.8);
    // The path starts at the popup's root, as in "Board/Rebirth", and has to exist there even if
    // the button is hidden.
    const SceneObject& pressed = popup->GetTransform().Find(button)->Owner();
    if (pressed.ActiveInHierarchy()) Click(pressed);
    SeeAd();
    // The click or the ad may have closed the popup already.
    if (popup) popup->Close();
    Wait(0.5);
  }

  static std::string Short(double amount) {
    constexpr const char* kUnits[] = {"", "K", "M", "B", "T"};
    size_t unit = 0;
    // Shortens from five digits on: 9999 stays as it is, 12000 becomes 12K, and 5000000 becomes
    // 5000K. T is the last unit, however large the rest.
    for (; amount >= 10000 && unit < 4; ++unit) amount /= 1000;
    return NumberText::WithDecimals(amount, 0) + kUnits[unit];
  }

  Road& game;
  const Style& style;
  Diary diary;
  Object ears;  // the owner of its event handlers

 private:
  double _nextRow = kMinutesPerRow;
};

}  // namespace Game
