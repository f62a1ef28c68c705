/*
 * Shows a native ad beside a popup by moving the popup's content into a wrapper that fills the
 * right half of its parent. OnCreate records the authored layout, from which both the move and its
 * undoing work. Show is the one place that decides between ad and banner; it is called on
 * enabling, by Retry until an ad appears, and by KeepPlace when the window's size changes.
 * Disabling stops the checks and the retries, while the layout is put back only on destruction or
 * when an ad fails to show.
 */
#include "game/shell/ads/popup_native.h"

#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/type_registry.h"
#include "engine/render/window.h"
#include "engine/scene/application.h"
#include "engine/ui/canvas.h"
#include "game/presentation/ui/ui_global_canvas.h"
#include "game/shell/ads/ads_helper.h"
#include "sdk/ads/native_ad_container.h"

namespace Game {

REGISTER_TYPE(PopupNative, "Game.PopupNative", Component);

// Lets notifications ask how much width the ad covers. The container is looked up at each call, as
// there may be none yet, which counts as 0.
static const StartHook s_answers(StartMoment::BeforeFirstScene, [] {
  Parlex::UINotificationText::CoveredWidth = [] {
    auto container = UIGlobalCanvas::NativeAdsContainer();
    return container ? container->CoveredWidth() : 0;
  };
});

void PopupNative::Describe(Fields& fields) {
  fields("_content", _content);
  fields("_rightHalfWrapperName", _rightHalfWrapperName);
  fields("_keepRatio", _keepRatio);
  fields("_paddingPercent", _paddingPercent);
  fields("_verticalPaddingPercent", _verticalPaddingPercent);
}

void PopupNative::OnCreate() {
  if (!_content) return;
  const RectTransform& rect = *_content->GetRect();
  // The values are given by position and must follow the order of Layout's fields; two Vec2 values
  // swapped by mistake would still compile.
  _original = {rect.Parent(),    rect.SiblingIndex(), rect.Pivot(),    rect.AnchoredPosition(),
               rect.AnchorMin(), rect.AnchorMax(),    rect.SizeDelta()};
}

void PopupNative::OnEnable() {
  if (!AdsHelper::IsNativeAdsEnabled()) return;
  Canvas::BeforeDraw().Add(this, &PopupNative::KeepPlace);
  Show();
  if (!_isNativeSuccess) Retry(_nativeRetryCts);
}

Task<> PopupNative::Retry(CancelToken token) {
  while (!_isNativeSuccess) {
    // Waits first, because OnEnable has just tried. Unscaled time keeps the retries going while
    // the game's time is paused.
    co_await WaitSeconds(_nativeRetryInterval, TaskClock::Unscaled, token);
    Show();
  }
}

void PopupNative::KeepPlace() {
  if (!_isNativeSuccess) return;
  // Show stores the new size in _window, so each change of size leads to one new placement, not
  // one per frame.
  if (_window != Window::Size()) Show();
  // Other code may bring the banner back while the ad is up, so this is checked before every draw.
  if (AdsHelper::IsBannerShowing()) AdsHelper::HideBanner();
}

void PopupNative::OnDisable() {
  Canvas::BeforeDraw().Remove(this, &PopupNative::KeepPlace);
  _nativeRetryCts.Cancel();
}

void PopupNative::OnDestroy() {
  RestoreContentTransform();
  if (auto container = UIGlobalCanvas::NativeAdsContainer()) container->HideNativeAd();
  if (Application::IsPlaying()) AdsHelper::ShowBanner();
}

void PopupNative::Show() {
  if (!_content) return AdsHelper::HideBanner();
  _window = Window::Size();
  auto container = UIGlobalCanvas::NativeAdsContainer();
  _isNativeSuccess = container && container->ShowNativeAd();
  // An ad may have been placed by an earlier call, so the layout is undone before the banner
  // returns.
  if (!_isNativeSuccess) {
    RestoreContentTransform();
    return AdsHelper::ShowBanner();
  }
  ApplyRightHalfLayout();
  AdsHelper::HideBanner();
}

// ---- The right half

void PopupNative::ApplyRightHalfLayout() {
  Ref<RectTransform> canvas = UIGlobalCanvas::CanvasRectTrans();
  if (!_content || !canvas) return;
  // Made once and then reused; restoring only deactivates it.
  if (!_rightHalfWrapper)
    _rightHalfWrapper = SceneObject::CreateRect(_rightHalfWrapperName)->GetRect();
  RectTransform& wrapper = *_rightHalfWrapper;
  wrapper.Owner().SetActive(true);
  wrapper.SetParent(_original.parent.Get(), false);
  wrapper.SetSiblingIndex(_original.siblingIndex);
  // With no extra size, these anchors cover the right half of the parent at its full height.
  wrapper.SetAnchors({0.5f, 0}, {1, 1});
  wrapper.SetPivot({0.5f, 0.5f});
  wrapper.SetAnchoredPosition({0, 0});
  wrapper.SetSizeDelta({0, 0});
  // An earlier call may have left a scale here, which must not affect the new measurement.
  wrapper.SetLocalScale(Vec3(1));

  RectTransform& rect = *_content->GetRect();
  rect.SetParent(&wrapper, false);
  rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  rect.SetPivot(_original.pivot);
  rect.SetAnchoredPosition(_original.anchoredPosition);
  rect.SetSizeDelta(_original.sizeDelta);
  // The content's size is read below, so the new parent and anchors must be laid out first.
  Canvas::LayOutAll();

  Vec2 size = canvas->Size();
  // With the default paddings, a canvas of 2000 by 1000 leaves 2000 * 0.44 = 880 by 1000 * 0.8 =
  // 800.
  Vec2 available(size.x * (0.5f - 2 * _paddingPercent / 100),
                 size.y * (1 - 2 * _verticalPaddingPercent / 100));
  // Large paddings could make this zero or negative, and so the scale too.
  available = glm::max(available, Vec2(1));
  bool hasSize = rect.Size().x > 0 && rect.Size().y > 0;
  float height = hasSize ? rect.Size().y : std::max(std::abs(_original.sizeDelta.y), 1.0f);
  float scale = ScaleFor(available, height);
  wrapper.SetLocalScale({scale, scale, 1});

  // Keeps the popup within the available height.
  float lowest = height * scale * _original.pivot.y - available.y / 2;
  // With a scaled height of 600, 800 available and a pivot of 0.5, the limits are -100 and 100.
  float highest = available.y / 2 - height * scale * (1 - _original.pivot.y);
  Vec2 place = rect.AnchoredPosition();
  // Content that is still too high has its lowest limit above its highest; the lowest then wins.
  rect.SetAnchoredPosition({place.x, std::max(lowest, std::min(place.y, highest))});
  _isUsingRightHalfWrapper = true;
}

// Fits the width unless that makes the content too high. For 880 by 800 available and content of
// 1100 by 800, the scales are 0.8 and 1; a height of 640 fits, so 0.8 is chosen. Content of 440 by
// 800 would be 1600 high at scale 2, so it gets 1. With _keepRatio the smaller scale is taken
// without looking at the measured height.
float PopupNative::ScaleFor(const Vec2& available, float height) const {
  Vec2 scale = available / _original.sizeDelta;
  bool isTooHigh = height * scale.x > available.y;
  float chosen = _keepRatio ? std::min(scale.x, scale.y) : isTooHigh ? scale.y : scale.x;
  return std::max(chosen, 0.01f);
}

void PopupNative::RestoreContentTransform() {
  // The flag makes repeated calls harmless, and it is set only after the wrapper has been made.
  if (!_content || !std::exchange(_isUsingRightHalfWrapper, false)) return;
  RectTransform& rect = *_content->GetRect();
  // The content must leave the wrapper before that is deactivated below, or it would vanish with
  // it.
  rect.SetParent(_original.parent.Get(), false);
  rect.SetSiblingIndex(_original.siblingIndex);
  rect.SetAnchors(_original.anchorMin, _original.anchorMax);
  rect.SetPivot(_original.pivot);
  rect.SetAnchoredPosition(_original.anchoredPosition);
  rect.SetSizeDelta(_original.sizeDelta);
  rect.SetLocalScale(Vec3(1));
  _rightHalfWrapper->SetLocalScale(Vec3(1));
  _rightHalfWrapper->Owner().SetActive(false);
}

}  // namespace Game
