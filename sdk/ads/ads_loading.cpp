/*
 * Shows one overlay, small or full, for a set time before running the caller's callback. The first
 * overlay created stays across scenes and serves all calls to Show.
 */
#include "sdk/ads/ads_loading.h"

#include "base/ui/popup/back_key.h"
#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "sdk/services/remote_config.h"

namespace Welkor {

REGISTER_TYPE(AdsLoading, "Welkor.AdsLoading", Component);

static RunStatic<Ref<AdsLoading>> s_adsLoading;

void AdsLoading::Describe(Fields& fields) {
  fields("displayDuration", _displayDuration);
  fields("fullRect", _fullRect);
  fields("smallRect", _smallRect);
}

void AdsLoading::OnCreate() {
  // A later copy removes its whole scene object, so the first one stays in charge.
  if (*s_adsLoading) return Destroy(Ref<SceneObject>(&Owner()));
  *s_adsLoading = this;
  Owner().SurviveSceneChanges();
}

void AdsLoading::Show(std::function<void()> onComplete) {
  if (!*s_adsLoading) return onComplete();
  (*s_adsLoading)->Run(std::move(onComplete));
}

namespace {

// Pauses the game, because the player can't steer behind the overlay.
struct Rest {
  Rest() { Clock::SetTimeScale(0); }
  ~Rest() { Clock::SetTimeScale(1); }
  Rest(const Rest&) = delete;
  Rest& operator=(const Rest&) = delete;
};

}  // namespace

Task<> AdsLoading::Run(std::function<void()> onComplete) {
  bool isSmall = RemoteConfig::CONFIG()->IsAdsBreakSmallRect();
  _smallRect->SetActive(isSmall);
  _fullRect->SetActive(!isSmall);
  Parlex::BackKey::Take(*this);
  {
    // The inner block ends the pause before onComplete runs. The wait uses unscaled time, since
    // the time scale is 0 and a scaled wait would never end.
    Rest rest;
    co_await WaitSeconds(static_cast<double>(_displayDuration), TaskClock::Unscaled);
  }
  _smallRect->SetActive(false);
  _fullRect->SetActive(false);
  Parlex::BackKey::Leave(*this);
  onComplete();
}

}  // namespace Welkor
