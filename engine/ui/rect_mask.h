#pragma once

#include "engine/scene/component.h"

// Clips what is drawn and hit below it to its own rectangle.
class RectMask : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override;
};
