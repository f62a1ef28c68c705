#pragma once

#include "engine/scene/component.h"
#include "sdk/platform/ad_unit.h"

namespace Welkor {

// The place on a canvas for an ad in the game's own look.
class WelkorNativeAdContainer : public Component {
 public:
  bool ShowNativeAd();  // false when none is loaded
  void HideNativeAd();
  float CoveredWidth() const { return _isShown && _useLeftHalfScreen ? LeftShare() : 0; }

  void Describe(Fields& fields) override;
  void OnEnable() override { StickToEdges(); }
  void OnRectChanged() override { StickToEdges(); }

 private:
  IVec2 SizeInPixels() const;
  float LeftShare() const;
  void StickToEdges();

  AdPosition _position = AdPosition::Bottom;
  bool _useLeftHalfScreen = false;  // its size is a share of the parent's, not its own
  float _leftScreenWidthPercent = 0.4f;
  bool _isShown = false;
};

}  // namespace Welkor
