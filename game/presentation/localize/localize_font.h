#pragma once

#include "engine/render/material.h"
#include "game/presentation/localize/localize_component.h"

namespace Game {

// Gives a text the font of the player's language, and if wanted a material that fits it.
class Localize_Font : public Localize_Component {
 public:
  void ApplyFont();

  // Without an authored material, the one that the text has now is taken for it.
  static void ApplyCurrentLocaleFont(const Ref<::Text>& text,
                                     const Shared<Material>& authoredMaterial = nullptr,
                                     bool swapMaterial = false);
  // Returns the source material with the font's letters; texts with the same pair share one copy.
  static Shared<Material> GetRuntimeMaterialForFont(const Shared<Material>& source,
                                                    const Shared<Font>& font);
  static bool IsBillboardMaterial(const Shared<Material>& material);

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  static void CopyFontAtlasProperties(const Material& fontMaterial, Material& target);
  static void CopyTexture(const Material& source, Material& target, std::string_view property);
  static void CopyFloat(const Material& source, Material& target, std::string_view property);

  bool _swapMaterialByLocale = false;
  Shared<Material> _authoredMaterial;
};

}  // namespace Game
