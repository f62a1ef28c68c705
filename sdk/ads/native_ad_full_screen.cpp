/*
 * Covers the screen with a native ad that can be skipped after a countdown, and offers a separate
 * view whose button closes a native ad. Show makes one object on first use, and its OnCreate
 * builds the canvas and the skip button in code. ShowAd then switches the object on, requests the
 * ad and starts Countdown; OnSkip undoes all this and runs the caller's callback. NativeAdsView
 * registers itself in s_view when created and stays hidden until asked for.
 */
#include "sdk/ads/native_ad_full_screen.h"

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/device_info.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "sdk/ads/welkor_ads_sdk.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {

REGISTER_TYPE(NativeAdsView, "Welkor.NativeAdsView", Component);

static constexpr Color k_skipBgDisabled{0.2f, 0.2f, 0.2f, 0.85f},
    k_skipBgActive{0.15f, 0.55f, 1, 1};
static constexpr Color k_textDisabled{0.55f, 0.55f, 0.55f, 1}, k_textActive{1, 1, 1, 1};

void WelkorNativeAdFullScreen::Show(const std::string& placement, std::function<void()> onClosed,
                                    int countdown) {
  // The same object serves later calls too, which is why OnCreate makes it outlive scene changes
  // and leaves it switched off.
  static RunStatic<Ref<WelkorNativeAdFullScreen>> s_instance;
  if (!*s_instance)
    *s_instance = SceneObject::CreateRect("[NativeAdFullScreen]")->Add<WelkorNativeAdFullScreen>();
  (*s_instance)->ShowAd(placement, countdown, std::move(onClosed));
}

// ---- Its parts

static Ref<SceneObject> Stretched(const char* name, Transform& parent) {
  // Anchors in the parent's corners and no extra size make the object fill its parent and follow
  // its size.
  Ref<SceneObject> object = SceneObject::CreateRect(name, &parent);
  object->GetRect()->SetAnchors({0, 0}, {1, 1});
  object->GetRect()->SetSizeDelta({0, 0});
  return object;
}

void WelkorNativeAdFullScreen::OnCreate() {
  Owner().SurviveSceneChanges();
  Owner().Add<Canvas>([](Canvas& canvas) {
    canvas.SetSortingOrder(9998);
    canvas.SetOverridesSorting(true);
    canvas.SetReferenceSize({1080, 1920}, CanvasFit::Width);
  });
  Stretched("Blocker", GetTransform())->Add<Image>()->SetColor({0, 0, 0, 0.01f});

  Ref<SceneObject> skip = SceneObject::CreateRect("SkipBtn", &GetTransform());
  RectTransform& rect = *skip->GetRect();
  // Anchor and pivot are both the upper right corner, so the position below puts the button 24
  // units left of it and 40 down.
  rect.SetAnchors({1, 1}, {1, 1});
  rect.SetPivot({1, 1});
  rect.SetSizeDelta({180, 64});
  rect.SetAnchoredPosition({-24, -40});
  _skipBtnImg = skip->Add<Image>();
  _skipButton = skip->Add<Button>();
  _skipButton->clicked.Add(this, &WelkorNativeAdFullScreen::OnSkip);
  _skipBtnText = Stretched("Label", skip->GetTransform())->Add<Label>([](Label& label) {
    label.SetFontSize(34);
    label.SetAlignment(TextAlignment::Center);
    label.SetBold(true);
  });
  // Needs the button, its image and its label, so it comes after all three are made.
  SetSkippable(false);
  Owner().SetActive(false);
}

void WelkorNativeAdFullScreen::SetSkippable(bool skippable) {
  _skipButton->SetInteractable(skippable);
  _skipBtnImg->SetColor(skippable ? k_skipBgActive : k_skipBgDisabled);
  _skipBtnText->SetColor(skippable ? k_textActive : k_textDisabled);
}

// ---- A show

void WelkorNativeAdFullScreen::ShowAd(const std::string& placement, int countdown,
                                      std::function<void()> onClosed) {
  if (!WelkorAdsSdk::IsNativeReady()) {
    // A refused show still runs the callback, so the caller's flow goes on.
    if (onClosed) onClosed();
    return;
  }
  _placement = placement;
  _countdownSeconds = countdown;
  _onClosed = std::move(onClosed);
  Owner().SetActive(true);
  const DeviceFacts& device = DeviceInfo::Facts();
  WelkorAdsSdk::ShowNative({device.screenWidth, device.screenHeight}, AdPosition::Center);
  // Ends a countdown left from an earlier call; two loops would otherwise write to the same label.
  _countdownRoutine.Cancel();
  Countdown(_countdownRoutine);
}

Task<> WelkorNativeAdFullScreen::Countdown(CancelToken token) {
  SetSkippable(false);
  // A count of 3 shows 3, 2 and 1 for a second each and then SKIP. With 0 or less the button can
  // be used at once.
  for (int left = _countdownSeconds; left > 0; --left) {
    _skipBtnText->SetContent(std::to_string(left));
    co_await WaitSeconds(1, TaskClock::Real, token);
  }
  _skipBtnText->SetContent("SKIP");
  SetSkippable(true);
}

void WelkorNativeAdFullScreen::OnSkip() {
  _countdownRoutine.Cancel();
  WelkorAdsSdk::HideNative();
  Owner().SetActive(false);
  WelkorSdk::LogAds(GameLoggerAdsType::NATIVE, GameLoggerAdsState::COMPLETE,
                    std::exchange(_placement, {}));
  // The callback is taken out of the field before it runs, so it may start another show without
  // its new callback being wiped. It comes last for the same reason: the old show is over by then.
  if (auto closed = std::exchange(_onClosed, nullptr)) closed();
}

// ---- The view with a close button

static RunStatic<Ref<NativeAdsView>> s_view;

// Empty until a NativeAdsView has been created.
Ref<NativeAdsView> NativeAdsView::Instance() { return *s_view; }

void NativeAdsView::OnCreate() {
  *s_view = this;
  _btnClose->clicked.Add(this, &NativeAdsView::Close);
  Owner().SurviveSceneChanges();
  Owner().SetActive(false);
}

// Only reveals the view; the ad itself has to be requested elsewhere.
void NativeAdsView::ShowNativeAd() { Owner().SetActive(true); }

void NativeAdsView::Close() {
  Owner().SetActive(false);
  WelkorAdsSdk::HideNative();
}

}  // namespace Welkor
