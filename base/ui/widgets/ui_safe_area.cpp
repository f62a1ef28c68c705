/*
 * Anchors a rectangle to the safe area, on enabling and, if asked, at every update. The last area,
 * screen size and orientation are remembered, so repeated calls cost little.
 */
#include "base/ui/widgets/ui_safe_area.h"

#include "engine/core/type_registry.h"
#include "engine/scene/device_info.h"

namespace Parlex {

REGISTER_TYPE(UISafeArea, "Parlex.Utilities.UI.UISafeArea");

void SafeAreaFit::Refresh(RectTransform& rect) {
  const DeviceFacts& device = DeviceInfo::Facts();
  Rect area = DeviceInfo::SafeArea();
  IVec2 screen(device.screenWidth, device.screenHeight);
  if (area == _lastSafeArea && screen == _lastScreenSize && device.orientation == _lastOrientation)
    return;
  _lastSafeArea = area;
  _lastScreenSize = screen;
  _lastOrientation = device.orientation;

  Vec2 size(screen);
  // Guards the divisions below.
  if (size.x <= 0 || size.y <= 0) return;
  if (!conformX) area.x = 0, area.width = size.x;
  if (!conformY) area.y = 0, area.height = size.y;
  // Anchors are fractions of the screen: an area from 60 to 960 on a side of 1000 gives 0.06 and
  // 0.96.
  Vec2 min = area.Min() / size, max = area.Max() / size;
  bool isSound = min.x >= 0 && min.y >= 0 && max.x >= 0 && max.y >= 0;  // false for NaN, too
  if (isSound) rect.SetAnchors(min, max);
}

void UISafeArea::Describe(Fields& fields) {
  fields("_conformX", _fit.conformX);
  fields("_conformY", _fit.conformY);
  fields("_refreshOnUpdate", _refreshOnUpdate);
}

void UISafeArea::OnUpdate() {
  if (_refreshOnUpdate) Refresh();
}

void UISafeArea::Refresh() {
  if (RectTransform* rect = GetRect()) _fit.Refresh(*rect);
}

}  // namespace Parlex
