#pragma once

#include "base/core/components/config_asset.h"

namespace Game {

// Height and radius of the lowest orbit at the beginning of a change to or from the carpet mode.
class Factory_Camera : public Parlex::ConfigAssetSingleton<Factory_Camera> {
 public:
  static const Vec2& BottomRigCarpet() { return Loaded()._bottomRigCarpet; }
  static const Vec2& BottomRigNormal() { return Loaded()._bottomRigNormal; }

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Camera>;
  Vec2 _bottomRigCarpet{-5, 3}, _bottomRigNormal{-5, 1};
};

}  // namespace Game
