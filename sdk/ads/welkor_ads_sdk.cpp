/*
 * Decides whether an ad may come now, passes permitted requests to the IAdsManager and reports
 * their course. The calls share s_ads: isScreenTaken keeps full-screen ads from overlapping,
 * lastTimeShowInter spaces them out, and freeAds stops every format. Interstitials, rewarded ads
 * and app open ads start with Begin, and the manager's callbacks later release the screen. Until
 * InitAds or SetManager has supplied a manager, requests are refused and their callbacks run at
 * once.
 */
#include "sdk/ads/welkor_ads_sdk.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/preferences.h"
#include "engine/core/run_static.h"
#include "sdk/ads/ads_loading.h"
#include "sdk/ads/ads_mediation.h"
#include "sdk/ads/app_open_manager.h"
#include "sdk/services/app_utils.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {

namespace {

constexpr char kFreeAds[] = "DevFreeAds";
constexpr char kAppOpen[] = "AppOpen";
constexpr double kAppOpenGap = 30;           // seconds after another full-screen ad
constexpr double kAppOpenIgnoresUntil = 15;  // ads shown before this time of the game don't count

using Type = GameLoggerAdsType;
using State = GameLoggerAdsState;

struct Ads {
  std::unique_ptr<IAdsManager> manager;
  bool isScreenTaken = false;  // by an ad or the break before it: no second one may come
  // Game time.
  double lastTimeShowInter = 0;  // any full-screen ad was shown or closed
  // Starts at 0, so the first collapsible banner also waits a full gap from game time 0.
  double lastTimeShowBannerCollapsible = 0;
  bool freeAds = false;
  // Kept until TakePlacement reads and empties it.
  std::string placementTemp;
  Event<> interstitialComplete;
};
RunStatic<Ads> s_ads;

Shared<RemoteConfig> Config() { return RemoteConfig::CONFIG(); }

// Subtracts first and narrows afterwards: a float holds whole seconds exactly up to 16,777,216,
// about 194 days.
float SinceFirstOpen() {
  return static_cast<float>(AppUtils::CurrentTimeSeconds() - WelkorSdk::TimeFirstOpen());
}

void LogRefusal(const char* reason, double seconds) {
  Log::Info(reason + (" " + NumberText::WithDecimals(seconds, 2)) + "s");
}

// Called when a full-screen ad begins and again when it has closed, so the time spent watching
// does not use up the gap.
void StampInterstitial() { s_ads->lastTimeShowInter = Clock::Time(); }

void Run(const std::function<void()>& callback) {
  if (callback) callback();
}

// A full-screen ad begins.
void Begin(Type type, const std::string& placement, const LogPairs& parameters) {
  // Has to be set before the manager is called. A manager may answer within that very call, and
  // setting the flag afterwards would leave the screen taken for good.
  s_ads->isScreenTaken = true;
  WelkorSdk::LogAds(type, State::SHOW, placement, parameters);
  s_ads->placementTemp = placement;
  Log::Info("WelkorAdsSdk.placementTemp=" + placement);
  StampInterstitial();
}

bool IsBannerOKToShow() {
  return s_ads->manager && !s_ads->freeAds && !Config()->IsUpAppVersion() &&
         SinceFirstOpen() >= Config()->GetTimeStartToShowBanner();
}

}  // namespace

void WelkorAdsSdk::InitAds() {
  s_ads->lastTimeShowInter = 0;
  SetManager(std::make_unique<AdsMediation>());
  SceneObject::Create("WelkorAppOpen")->Add<WelkorAppOpenManager>();
  s_ads->freeAds = Preferences::GetInt(kFreeAds) == 1;
}

void WelkorAdsSdk::SetManager(std::unique_ptr<IAdsManager> manager) {
  // Takes ownership; a manager set earlier is destroyed here.
  s_ads->manager = std::move(manager);
}

std::string WelkorAdsSdk::TakePlacement() { return std::exchange(s_ads->placementTemp, {}); }

// ---- Interstitials

Event<>& WelkorAdsSdk::OnInterstitialComplete() { return s_ads->interstitialComplete; }

// Judges only the settings and the times. Whether an ad is loaded, the screen is free or freeAds
// is on is left to CheckShowInterstitialAble.
bool WelkorAdsSdk::IsInterstitialOKToShow(const std::string& placement) {
  Shared<RemoteConfig> config = Config();
  if (config->IsBlockInterstitial(placement) || config->IsUpAppVersion() ||
      !config->CheckInterstitialAvaiableInThisSession(placement) ||
      SinceFirstOpen() < config->GetTimeStartToShowInterstitial(placement))
    return false;
  double passed = Clock::Time() - s_ads->lastTimeShowInter;
  // With a gap of 30 seconds, 29.9 is refused and 30 is enough.
  if (passed >= static_cast<double>(config->GetTimeBetweenShowInterstitial(placement))) return true;
  LogRefusal("Interstitial not show: Time diff to last interstitial show time is not enough",
             passed);
  return false;
}

bool WelkorAdsSdk::IsInterstitialReady() {
  return s_ads->manager && s_ads->manager->IsInterstitialReady();
}

bool WelkorAdsSdk::CheckShowInterstitialAble(const std::string& placement) {
  // The flags are tested before the time rule, so a request during another ad writes no log line
  // about the gap.
  return !s_ads->freeAds && !s_ads->isScreenTaken && IsInterstitialOKToShow(placement) &&
         IsInterstitialReady();
}

bool WelkorAdsSdk::ShowInterstitial(OnClosed onClosed, const std::string& placement,
                                    const LogPairs& parameters) {
  if (!CheckShowInterstitialAble(placement)) {
    Run(onClosed);
    // With freeAds the caller is told true, as if the ad had come, though nothing was shown.
    return s_ads->freeAds;
  }
  Begin(Type::INTERSTITIAL, placement, parameters);
  Log::Info("Show Interstitial");
  // Holds copies of its values because AdsLoading may run it after this method has returned.
  auto start = [onClosed, placement, parameters] {
    s_ads->manager->ShowInterstitial([onClosed, placement, parameters](bool wasShown) {
      // Released before the callback, so that onClosed can open another full-screen ad.
      s_ads->isScreenTaken = false;
      Run(onClosed);
      WelkorSdk::LogAds(Type::INTERSTITIAL, wasShown ? State::COMPLETE : State::FAIL, placement,
                        parameters);
      // A failed show neither renews the stamp nor raises the event; the gap then counts from
      // Begin.
      if (!wasShown) return;
      StampInterstitial();
      s_ads->interstitialComplete.Raise();
    });
  };
  if (Config()->IsAdsBreakEnable(placement))
    AdsLoading::Show(start);
  else
    start();
  // Says that a show was started; its outcome arrives in the manager's callback.
  return true;
}

// ---- Other full-screen ads

bool WelkorAdsSdk::IsRewardedReady() { return s_ads->manager && s_ads->manager->IsRewardedReady(); }

void WelkorAdsSdk::ShowRewarded(std::function<void(bool)> onReward, const std::string& placement,
                                const LogPairs& parameters) {
  auto answer = [onReward](bool isEarned) {
    if (onReward) onReward(isEarned);
  };
  // A refusal is answered at once: true with freeAds, which grants the reward, and otherwise
  // false.
  if (s_ads->freeAds || s_ads->isScreenTaken || !IsRewardedReady()) return answer(s_ads->freeAds);
  Begin(Type::REWARDED, placement, parameters);
  Log::Info("Show Rewarded");
  // Reward and closing are reported separately. The screen stays taken until the second callback,
  // whatever the first one said.
  s_ads->manager->ShowRewarded(
      [answer, placement, parameters](bool isEarned) {
        WelkorSdk::LogAds(Type::REWARDED, isEarned ? State::COMPLETE : State::FAIL, placement,
                          parameters);
        answer(isEarned);
      },
      [] {
        s_ads->isScreenTaken = false;
        StampInterstitial();
      });
}

void WelkorAdsSdk::ShowAppOpen(OnClosed actionComplete) {
  if (SinceFirstOpen() < Config()->GetTimeStartToShowAppOpen() || Config()->IsUpAppVersion() ||
      s_ads->freeAds || s_ads->isScreenTaken || !s_ads->manager)
    return Run(actionComplete);
  double passed = Clock::Time() - s_ads->lastTimeShowInter;
  // An ad stamped at 10 seconds of game time does not delay an app open ad, while one stamped at
  // 20 holds it back until 50.
  if (s_ads->lastTimeShowInter > kAppOpenIgnoresUntil && passed < kAppOpenGap) {
    LogRefusal("AppOpen not show: Time diff to last interstitial show time is not enough", passed);
    return Run(actionComplete);
  }
  if (!s_ads->manager->IsAppOpenReady()) {
    // This request is given up rather than kept waiting; the load serves a later one.
    s_ads->manager->LoadAppOpen();
    return Run(actionComplete);
  }
  Begin(Type::OPEN_ADS, kAppOpen, {});
  s_ads->manager->ShowAppOpen([actionComplete](bool wasShown) {
    s_ads->isScreenTaken = false;
    WelkorSdk::LogAds(Type::OPEN_ADS, wasShown ? State::COMPLETE : State::FAIL, kAppOpen);
    Run(actionComplete);
    if (wasShown) StampInterstitial();
  });
}

// ---- Banners

void WelkorAdsSdk::ShowBanner() {
  if (!IsBannerOKToShow()) return;
  Log::Info("Show Banner");
  s_ads->manager->ShowBanner();
}
void WelkorAdsSdk::HideBanner() {
  if (s_ads->manager) s_ads->manager->HideBanner();
}
void WelkorAdsSdk::ReloadBanner() {
  if (s_ads->manager) s_ads->manager->ReloadBanner();
}

void WelkorAdsSdk::ShowBannerCollapsible() {
  if (!IsBannerOKToShow()) return;
  double passed = Clock::Time() - s_ads->lastTimeShowBannerCollapsible;
  if (passed < static_cast<double>(Config()->GetTimeBetweenShowBannerCollapsible()))
    return LogRefusal(
        "Banner Collap not show: Time diff to last banner collap show time is not enough", passed);
  Log::Info("Show Banner Collap");
  s_ads->manager->ShowBannerCollapsible();
  // A time of its own, so collapsible banners and full-screen ads do not delay each other.
  s_ads->lastTimeShowBannerCollapsible = Clock::Time();
}
void WelkorAdsSdk::HideBannerCollapsible() {
  if (s_ads->manager) s_ads->manager->HideBannerCollapsible();
}
void WelkorAdsSdk::ReloadBannerCollapsible() {
  if (s_ads->manager) s_ads->manager->ReloadBannerCollapsible();
}

// Unlike the banners, this format is not held back by IsUpAppVersion.
bool WelkorAdsSdk::ShowMREC(AdPosition position) {
  if (!s_ads->manager || s_ads->freeAds || SinceFirstOpen() < Config()->GetTimeStartToShowMREC())
    return false;
  s_ads->manager->ShowMREC(position);
  return true;
}
void WelkorAdsSdk::HideMREC() {
  if (s_ads->manager) s_ads->manager->HideMREC();
}

// ---- Native ads, in the game's own look

bool WelkorAdsSdk::IsNativeReady() {
  if (!s_ads->manager || Config()->IsUpAppVersion()) return false;
  if (SinceFirstOpen() >= Config()->GetTimeStartToShowNative())
    return s_ads->manager->IsNativeReady();
  LogRefusal("Native not ready: Time since first open is not enough",
             static_cast<double>(SinceFirstOpen()));
  return false;
}

// Does not repeat the time and version rules, so callers ask IsNativeReady first.
void WelkorAdsSdk::ShowNative(const IVec2& pixels, AdPosition position) {
  if (!s_ads->manager || s_ads->freeAds) return;
  Log::Info("Show Native");
  s_ads->manager->ShowNative(pixels, position);
}
void WelkorAdsSdk::HideNative() {
  if (s_ads->manager) s_ads->manager->HideNative();
}

void WelkorAdsSdk::ShowNativeFullScreen(const std::string& placement, OnClosed onClosed) {
  // Tested here only for the log line; the refusal itself comes from IsNativeReady below.
  if (SinceFirstOpen() < Config()->GetTimeStartToShowNative())
    Log::Info("NativeFullScreen not show: time start not reached");
  if (s_ads->freeAds || s_ads->isScreenTaken || !IsNativeReady()) return Run(onClosed);
  // Set here because this show does not go through Begin, which also means that it leaves the
  // interstitial stamp alone.
  s_ads->isScreenTaken = true;
  WelkorSdk::LogAds(Type::INTERSTITIAL, State::SHOW, placement);
  s_ads->manager->ShowNativeFullScreen(placement, [onClosed = std::move(onClosed)] {
    s_ads->isScreenTaken = false;
    Run(onClosed);
  });
}

// ---- For developers

bool WelkorAdsSdk::FreeAds() { return s_ads->freeAds; }

void WelkorAdsSdk::SetFreeAds(bool value) {
  s_ads->freeAds = value;
  Preferences::SetInt(kFreeAds, value ? 1 : 0);
  // Written out at once, so that InitAds finds the choice at the next start.
  Preferences::Flush();
  if (!value) return;
  // Refusing new requests does not remove what is already on the screen. Switching the mode off
  // brings nothing back by itself.
  HideBanner();
  HideNative();
}

}  // namespace Welkor
