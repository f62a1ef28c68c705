/*
 * Keeps a rectangle on the canvas for a native ad and asks WelkorAdsSdk to fill it, measured in
 * screen pixels. StickToEdges lays the rectangle out when the component is enabled or its
 * rectangle changes; ShowNativeAd later has SizeInPixels turn that layout into whole pixels. Both
 * go through LeftShare, so the layout and the request agree on the clamped share.
 */
#include "sdk/ads/native_ad_container.h"

#include <cmath>

#include "engine/core/type_registry.h"
#include "engine/scene/device_info.h"
#include "engine/ui/canvas.h"
#include "sdk/ads/welkor_ads_sdk.h"

namespace Welkor {

REGISTER_TYPE(WelkorNativeAdContainer, "Welkor.WelkorNativeAdContainer", Component);

void WelkorNativeAdContainer::Describe(Fields& fields) {
  fields("position", _position);
  fields("_useLeftHalfScreen", _useLeftHalfScreen);
  fields("_leftScreenWidthPercent", _leftScreenWidthPercent);
}

bool WelkorNativeAdContainer::ShowNativeAd() {
  if (!WelkorAdsSdk::IsNativeReady()) return false;
  WelkorAdsSdk::ShowNative(SizeInPixels(), _position);
  return _isShown = true;
}

void WelkorNativeAdContainer::HideNativeAd() {
  _isShown = false;
  WelkorAdsSdk::HideNative();
}

float WelkorNativeAdContainer::LeftShare() const {
  return std::clamp(_leftScreenWidthPercent, 0.1f, 0.5f);
}

IVec2 WelkorNativeAdContainer::SizeInPixels() const {
  Ref<Canvas> canvas = GetInParents<Canvas>(true);
  // Canvas units times this factor give pixels; without a canvas one unit counts as one pixel.
  float scale = canvas ? std::max(canvas->ScaleFactor(), 0.0001f) : 1;
  Vec2 size = GetRect()->Size() * scale;
  if (_useLeftHalfScreen) {
    const DeviceFacts& device = DeviceInfo::Facts();
    Vec2 screen(device.screenWidth, device.screenHeight);
    auto* parent = dynamic_cast<RectTransform*>(GetTransform().Parent());
    Vec2 around = parent ? parent->Size() : Vec2(0, 0);
    for (int i = 0; i < 2; ++i)
      if (around[i] <= 0) around[i] = screen[i];
    size = {std::min(std::ceil(scale * around.x * LeftShare()), std::floor(LeftShare() * screen.x)),
            std::ceil(scale * around.y)};
  }
  auto whole = [](float length) {
    // Halves go to the even neighbour in the default rounding mode, so 200.5 gives 200 and 201.5
    // gives 202. An empty side still asks for 1 pixel.
    return std::max(1, std::abs(static_cast<int>(std::nearbyint(length))));
  };
  return {whole(size.x), whole(size.y)};
}

void WelkorNativeAdContainer::StickToEdges() {
  RectTransform& rect = *GetRect();
  Vec2 low = rect.OffsetMin(), high = rect.OffsetMax();
  if (_useLeftHalfScreen) {
    rect.SetAnchors({0, 0}, {LeftShare(), 1});
    low = high = {0, 0};
  } else {
    using enum AdPosition;
    rect.SetAnchors({0, 0}, {1, 1});
    bool isWide = _position == Top || _position == Bottom;
    // A zero offset pins an edge to the parent's. Bottom pins the left, right and lower edges but
    // leaves high.y alone, so the upper edge stays where it was.
    if (isWide || _position == TopLeft || _position == BottomLeft) low.x = 0;
    if (isWide || _position == TopRight || _position == BottomRight) high.x = 0;
    if (_position == Top || _position == TopLeft || _position == TopRight) high.y = 0;
    if (_position == Bottom || _position == BottomLeft || _position == BottomRight) low.y = 0;
  }
  rect.SetOffsetMin(low);
  rect.SetOffsetMax(high);
}

}  // namespace Welkor
