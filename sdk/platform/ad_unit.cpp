/*
 * Plays the part of an ad network: loading is a half-second wait that ends in loaded or
 * loadFailed, and showing clones a test ad and raises paid. A full-screen ad suspends the frame
 * loop until its screen reports that it was closed. A board remembers its place, so Load and Show
 * may come in either order.
 */
#include "sdk/platform/ad_unit.h"

#include "engine/core/run_static.h"
#include "engine/scene/device_info.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/template.h"
#include "sdk/platform/test_ad.h"

namespace Welkor {

static constexpr double kSecondsToLoad = 0.5;
static constexpr double kFullScreenRevenue = 0.01, kBoardRevenue = 0.001;  // US dollars

static RunStatic<bool> s_hasAds{[] { return true; }};

AdUnit::AdUnit(std::string id, std::string networkName)
    : _id(std::move(id)), _networkName(std::move(networkName)) {}

void AdUnit::SetHasAds(bool hasAds) { *s_hasAds = hasAds; }

// Gives up an ad that was ready. A call during a running fetch starts no second one, so one result
// answers both.
void AdUnit::Load() {
  _isReady = false;
  if (!_id.empty() && !_isLoading) Fetch();
}

Task<> AdUnit::Fetch() {
  _isLoading = true;
  co_await WaitSeconds(kSecondsToLoad, TaskClock::Real);
  _isLoading = false;
  // Read after the wait, so the state at the end of loading decides.
  _isReady = *s_hasAds && DeviceInfo::Facts().isNetworkReachable;
  (_isReady ? loaded : loadFailed).Raise();
}

void AdUnit::Pay(double revenue) { paid.Raise({_id, _networkName, "", "USD", revenue}); }

// ---- Full-screen ads

FullScreenAd::FullScreenAd(std::string id, std::string networkName, Kind kind)
    : AdUnit(std::move(id), std::move(networkName)), _kind(kind) {}

void FullScreenAd::Show() {
  if (!IsReady() || FrameLoop::IsSuspended()) return displayFailed.Raise();
  // An ad is good for one showing; the next needs another Load.
  _isReady = false;
  _screen = Clone(Template::Load("sdk/test_ad.template.json"));
  _screen->SurviveSceneChanges();
  Ref<TestAd> ad = _screen->Get<TestAd>();
  // Connected before Begin, which starts the countdown.
  ad->seen.Add(this, [this] { rewarded.Raise(); });
  ad->closed.Add(this, [this] { Close(); });
  ad->Begin(_kind == Kind::Rewarded);
  FrameLoop::Suspend(_screen);
  Pay(kFullScreenRevenue);
}

void FullScreenAd::Close() {
  FrameLoop::Resume();
  Destroy(_screen);
  hidden.Raise();
}

// ---- Ads over a part of the screen

BoardAd::BoardAd(std::string id, std::string networkName)
    : AdUnit(std::move(id), std::move(networkName)) {
  loaded.Add(this, [this] { Present(); });
}

void BoardAd::Load() {
  Destroy(_board);
  _hasPaid = false;
  AdUnit::Load();
}

void BoardAd::Show(const AdPlace& place) {
  _place = place;
  Present();
}

void BoardAd::Hide() {
  _place.reset();
  Destroy(_board);
  _board = nullptr;
}

void BoardAd::Present() {
  if (!_place || !IsReady()) return;
  Destroy(_board);
  _board = Clone(Template::Load("sdk/test_board.template.json"));
  _board->SurviveSceneChanges();
  _board->Get<TestBoard>()->Begin(*_place);
  // Hiding and showing the same ad pays once; only Load clears the mark.
  if (!std::exchange(_hasPaid, true)) Pay(kBoardRevenue);
}

}  // namespace Welkor
