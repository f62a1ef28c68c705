#pragma once

#include "game/character/character_component.h"
#include "game/character/skin/character_skin_asset.h"

namespace Game {

class Character_Skin;
struct Event_Character_Skin_Equip;

// Owns the figure that shows a character, and changes it when another skin is put on.
class Character_Renderer : public Character_Component {
 public:
  Event<Ref<Character_Skin>> EventSkinLoaded;
  Event<Ref<Character_Skin>> EventSkinBeforeReleased;

  // Whether the player looks like everybody else just now. Set by the speed course.
  static inline bool (*HidesSpecialSkins)() = [] { return false; };

  const Ref<Transform>& Renderer() const { return _renderer; }  // parent of the figure
  const Ref<Character_Skin>& Skin() const { return _skin; }
  const Shared<Character_Skin_Asset>& SkinAsset() const { return _skinAsset; }

  void LoadSkin(Shared<Character_Skin_Asset> config);
  void LoadEquipped();
  void LoadParkourRandom();
  void LoadTiny();
  void BindExistingSkin();  // adopts a figure that is already below it
  void TryAttachSkin();     // puts a fallen figure back on its character

  void SetColorOverride(const Color& color);
  void ClearColorOverride();

  void Describe(Fields& fields) override { fields("_renderer", _renderer); }
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void OnSkinEquip(const Event_Character_Skin_Equip* event);
  Shared<Character_Skin_Asset> GetRuntimeSkin(const Shared<Character_Skin_Asset>& config);
  bool TryApplyCachedSkin();
  void InstantiateSkin();
  void Bind(const Ref<Character_Skin>& skin);
  Ref<Transform> Root() { return _renderer ? _renderer : Ref<Transform>(&GetTransform()); }

  Ref<Transform> _renderer;
  Ref<Character_Skin> _skin;
  Shared<Character_Skin_Asset> _skinAsset;
  std::optional<Color> _colorOverride;
};

}  // namespace Game
