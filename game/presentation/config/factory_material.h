/*
 * Lets any feature fetch common materials and textures from one loaded asset through static
 * getters.
 */
#pragma once

#include "base/core/components/config_asset.h"
#include "engine/render/material.h"

namespace Game {

// Materials and textures that many things share.
class Factory_Material : public Parlex::ConfigAssetSingleton<Factory_Material> {
 public:
  // The handle is shared, not a copy of the material, so a change made through it is seen by
  // everyone who uses it.
  static Shared<Material> PlatformFade() { return Loaded()._platformFade; }
  static Shared<Material> MaterialFreeze() { return Loaded()._materialFreeze; }
  static Shared<Material> AutoTiling() { return Loaded()._autoTiling; }
  static Shared<Texture> TexBrick() { return Loaded()._texBrick; }
  static Shared<Texture> TexBrickNormal() { return Loaded()._texBrickNormal; }

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Material>;
  Shared<Material> _platformFade, _materialFreeze, _autoTiling;
  Shared<Texture> _texBrick, _texBrickNormal;
};

}  // namespace Game
