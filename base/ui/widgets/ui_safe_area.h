#pragma once

#include "engine/scene/component.h"
#include "engine/scene/rect_transform.h"

namespace Parlex {

// Fits a rectangle that fills the screen to the part that no notch or bar covers.
class SafeAreaFit {
 public:
  bool conformX = true, conformY = true;  // else the whole screen in this direction

  void Refresh(RectTransform& rect);  // does nothing while the screen has not changed

 private:
  Rect _lastSafeArea{0, 0, 0, 0};
  IVec2 _lastScreenSize{0, 0};
  int _lastOrientation = 5;
};

class UISafeArea : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnEnable() override { Refresh(); }
  void OnUpdate() override;

 private:
  void Refresh();
  SafeAreaFit _fit;
  bool _refreshOnUpdate = false;
};

}  // namespace Parlex
