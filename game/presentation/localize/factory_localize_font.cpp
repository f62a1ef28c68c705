/*
 * Looks up the font and the material for a locale code in one shared config asset. A font falls
 * back to a common one, while a missing material gives null and leaves the choice to the caller.
 */
#include "game/presentation/localize/factory_localize_font.h"

#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Factory_Localize_Font, "Game.Factory_Localize_Font", Asset);

void Factory_Localize_Font::Describe(Fields& fields) {
  fields("_fontByLocale", _fontByLocale);
  fields("_materialByLocale", _materialByLocale);
  fields("_fallbackFont", _fallbackFont);
}

Shared<Font> Factory_Localize_Font::GetFont(const std::string& code) {
  const auto& fonts = Loaded()._fontByLocale;
  auto font = fonts.find(code);
  // An entry with a null font counts as missing.
  return font != fonts.end() && font->second ? font->second : FallbackFont();
}

Shared<Material> Factory_Localize_Font::GetMaterial(const std::string& code) {
  const auto& materials = Loaded()._materialByLocale;
  auto material = materials.find(code);
  return material != materials.end() ? material->second : nullptr;
}

}  // namespace Game
