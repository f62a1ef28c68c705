/*
 * Connects five buttons to the ad and rating calls for trying them by hand, and asks for a banner
 * in OnStart. OnCreate turns on the test mode of RemoteConfig first, so that clicks and the banner
 * request are already judged by it.
 */
#include "sdk/ads/test_scene.h"

#include "engine/core/type_registry.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_sdk.h"

namespace WelkorTest {

using namespace Welkor;

REGISTER_TYPE(TestScene, "WelkorTest.TestScene", Component);

void TestScene::Describe(Fields& fields) {
  fields("btnTestShowInterstitial", _btnTestShowInterstitial);
  fields("btnTestShowRewarded", _btnTestShowRewarded);
  fields("btnTestShowCollap", _btnTestShowCollap);
  fields("btnTestHideCollap", _btnTestHideCollap);
  fields("btnShowRate", _btnShowRate);
}

void TestScene::OnCreate() {
  RemoteConfig::SetTestMode();
  // The empty callback means that nothing here waits for the ad to close.
  _btnTestShowInterstitial->clicked.Add(
      this, [] { WelkorAdsSdk::ShowInterstitial({}, "Test Interstitial"); });
  _btnTestShowRewarded->clicked.Add(this, [] { WelkorAdsSdk::ShowRewarded({}, "Test Rewarded"); });
  _btnTestShowCollap->clicked.Add(&WelkorAdsSdk::ShowBannerCollapsible);
  _btnTestHideCollap->clicked.Add(&WelkorAdsSdk::HideBannerCollapsible);
  _btnShowRate->clicked.Add(&WelkorSdk::ShowRating);
}

void TestScene::OnStart() { WelkorAdsSdk::ShowBanner(); }

}  // namespace WelkorTest
