#pragma once

#include "game/character/character_component.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

class Character_Skin;

// Owns the figure that shows a character.
class Character_Renderer : public Character_Component {
 public:
  Event<Ref<Character_Skin>> EventSkinLoaded;

  const Ref<Transform>& Renderer() const { return _renderer; }  // the figure stands below it
  const Ref<Character_Skin>& Skin() const { return _skin; }
  const Shared<Character_Skin_Asset>& SkinAsset() const { return _skinAsset; }

  void LoadSkin(const Shared<Character_Skin_Asset>& config);
  void TryAttachSkin();  // after its fall

  void Describe(Fields& fields) override { fields("_renderer", _renderer); }

 private:
  Ref<Transform> _renderer;
  Ref<Character_Skin> _skin;
  Shared<Character_Skin_Asset> _skinAsset;
};

}  // namespace Game
