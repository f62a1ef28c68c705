/*
 * Drives the two test ads. The full-screen one counts down in real time and reports seen and
 * closed to the ad unit that cloned it; the board places and sizes itself from an AdPlace and fits
 * itself again when its rectangle changes.
 */
#include "sdk/platform/test_ad.h"

#include "base/ui/popup/back_key.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"

namespace Welkor {

REGISTER_TYPE(TestAd, "Welkor.TestAd", Component);
REGISTER_TYPE(TestBoard, "Welkor.TestBoard", Component);

void TestAd::Describe(Fields& fields) {
  fields("_seconds", _seconds);
  fields("_secondsToSkip", _secondsToSkip);
  fields("_wait", _wait);
  fields("_countdown", _countdown);
  fields("_close", _close);
  fields("_reward", _reward);
  fields("_earned", _earned);
}

void TestAd::Begin(bool pays) {
  _close->clicked.Add(this, [this] { closed.Raise(); });
  _reward->SetActive(pays);
  // The back key obeys the button, so it can't skip a countdown while the button is hidden.
  Parlex::BackKey::Take(*this, [this] {
    if (_close->CanBeClicked()) closed.Raise();
  });
  Count(pays);
}

Task<> TestAd::Count(bool pays) {
  _close->Owner().SetActive(pays);
  // Shows 5, 4, 3, 2, 1 for an ad that pays with the default length. A length of zero skips the
  // loop.
  for (int left = pays ? _seconds : _secondsToSkip; left > 0; --left) {
    _countdown->SetContent(std::to_string(left));
    co_await WaitSeconds(1, TaskClock::Real);
  }
  _wait->SetActive(false);
  _close->Owner().SetActive(true);
  if (!pays) co_return;
  _earned->SetActive(true);
  seen.Raise();
}

void TestBoard::Describe(Fields& fields) {
  fields("_board", _board);
  fields("_wide", _wide);
  fields("_tall", _tall);
  fields("_collapse", _collapse);
}

void TestBoard::Begin(const AdPlace& place) {
  _place = place;
  // In the order of AdPosition, in shares of the screen.
  constexpr Vec2 kAnchors[] = {{0.5f, 1}, {0.5f, 0}, {0, 1}, {1, 1}, {0, 0}, {1, 0}, {0.5f, 0.5f}};
  Vec2 anchor = kAnchors[static_cast<int>(place.position)];
  _board->SetAnchors(anchor, anchor);
  // With the same point as anchor and pivot, the board touches its edge or corner from inside.
  _board->SetPivot(anchor);
  _board->SetAnchoredPosition({0, 0});
  FitToScreen();
  // The default 0.512 by 0.08 is wide, because 0.08 is less than 0.256.
  bool isTall = place.size.y > place.size.x / 2;
  _wide->SetActive(!isTall);
  _tall->SetActive(isTall);
  _collapse->Owner().SetActive(place.collapsedHeight > 0);
  _collapse->clicked.Add(this, &TestBoard::Collapse);
}

void TestBoard::FitToScreen() {
  const Vec2 screen = GetRect()->Size();
  // On a 1920 by 1080 screen a height of 0.08 gives 86.4, taken from the 1080.
  _board->SetSizeDelta(_place.size * std::min(screen.x, screen.y));
}

void TestBoard::Collapse() {
  // Kept in the place, so a later resize doesn't bring the old height back.
  _place.size.y = _place.collapsedHeight;
  FitToScreen();
  _collapse->Owner().SetActive(false);
}

}  // namespace Welkor
