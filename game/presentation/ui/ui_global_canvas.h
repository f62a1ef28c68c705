#pragma once

#include <optional>

#include "base/core/components/mono_singleton.h"
#include "engine/scene/rect_transform.h"

class Canvas;

namespace Welkor {
class WelkorNativeAdContainer;
}

namespace Game {

// The canvas that outlives the scenes: tutorials point at things on it, and buttons over places in
// the world are placed by it. Without it these functions return none.
class UIGlobalCanvas : public Parlex::MonoSingleton<UIGlobalCanvas> {
 public:
  static Ref<::Canvas> Canvas();
  static Ref<RectTransform> CanvasRectTrans();
  static Ref<RectTransform> ContainerOverlay();
  static Ref<Welkor::WelkorNativeAdContainer> NativeAdsContainer();

  // Where the main camera shows a point of the world; none when that lies behind it.
  static std::optional<Vec2> PointOf(const Vec3& worldPoint);

  bool PersistAcrossScenes() const override { return true; }
  void Describe(Fields& fields) override;

 private:
  Ref<::Canvas> _canvas;
  Ref<RectTransform> _containerOverlay;  // else the whole canvas
  Ref<Welkor::WelkorNativeAdContainer> _nativeAdsContainer;
};

// The same on any canvas, from its middle.
std::optional<Vec2> WorldToCanvas(const Canvas& canvas, const Vec3& worldPoint);

}  // namespace Game
