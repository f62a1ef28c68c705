/*
 * Gives a text the font and, if wanted, the material of the selected locale, both at its creation
 * and when the locale changes. The authored material is remembered first, because ApplyFont may
 * replace the one on the text. A locale's own material is preferred; otherwise a copy of the
 * authored one is fitted to the new font. The copies are kept in a cache, so texts with the same
 * pair of materials share one.
 */
#include "game/presentation/localize/localize_font.h"

#include <map>

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_font.h"

namespace Game {

REGISTER_TYPE(Localize_Font, "Game.Localize_Font", Component);

namespace {

// The defaulted comparison gives the order that std::map needs, by sourceId and then by
// fontMaterialId.
struct MaterialCacheKey {
  uint32_t sourceId = 0, fontMaterialId = 0;
  auto operator<=>(const MaterialCacheKey&) const = default;
};
RunStatic<std::map<MaterialCacheKey, Shared<Material>>> s_billboardMaterialCache;

}  // namespace

void Localize_Font::Describe(Fields& fields) {
  Localize_Component::Describe(fields);
  fields("_swapMaterialByLocale", _swapMaterialByLocale);
}

void Localize_Font::OnCreate() {
  // Has to come before ApplyFont, or a later change of language would build on a material that was
  // already replaced.
  if (Ref<::Text> text = Text()) _authoredMaterial = text->GetTextMaterial();
  ApplyFont();
  Locales::SelectedChanged().Add(this, &Localize_Font::ApplyFont);
}

void Localize_Font::ApplyFont() {
  ApplyCurrentLocaleFont(Text(), _authoredMaterial, _swapMaterialByLocale);
}

void Localize_Font::ApplyCurrentLocaleFont(const Ref<::Text>& text,
                                           const Shared<Material>& authoredMaterial,
                                           bool swapMaterial) {
  if (!text) return;
  const std::string code = Factory_Localize::CurrentLocaleCode();
  // Set before the material, since the copy below is made for the font that the text now has.
  text->SetFont(Factory_Localize_Font::GetFont(code));
  if (swapMaterial) {
    const Shared<Material> authored = authoredMaterial ? authoredMaterial : text->GetTextMaterial();
    if (Shared<Material> material = Factory_Localize_Font::GetMaterial(code))
      text->SetMaterial(material);
    else if (authored)
      text->SetMaterial(GetRuntimeMaterialForFont(authored, text->GetFont()));
  }
  text->Rebuild();
}

Shared<Material> Localize_Font::GetRuntimeMaterialForFont(const Shared<Material>& source,
                                                          const Shared<Font>& font) {
  // Without a font material there are no atlas values to take over, so the source itself is
  // returned and not a copy.
  if (!source || !font || !font->GetMaterial()) return source;
  const Shared<Material>& fontMaterial = font->GetMaterial();
  // A new pair gets an empty entry, and the reference lets the copy be stored in it. Ids 10 and 20
  // make the key {10, 20}.
  Shared<Material>& copy = (*s_billboardMaterialCache)[{source->Id(), fontMaterial->Id()}];
  if (copy) return copy;
  copy = Material::Copy(source);
  copy->SetName(source->Name() + "_" + font->Name() + "_SharedRuntime");
  // The look stays that of the source, but the glyphs have to be read from the new font's atlas.
  CopyFontAtlasProperties(*fontMaterial, *copy);
  return copy;
}

void Localize_Font::CopyFontAtlasProperties(const Material& fontMaterial, Material& target) {
  CopyTexture(fontMaterial, target, "_MainTex");
  for (const char* property : {"_TextureWidth", "_TextureHeight", "_GradientScale", "_ScaleX",
                               "_ScaleY", "_PerspectiveFilter"})
    CopyFloat(fontMaterial, target, property);
}

void Localize_Font::CopyTexture(const Material& source, Material& target,
                                std::string_view property) {
  int id = ShaderProperty::Id(property);
  // If either material lacks the property, the target stays as it is.
  if (source.Has(id) && target.Has(id)) target.SetTexture(id, source.GetTexture(id));
}

void Localize_Font::CopyFloat(const Material& source, Material& target, std::string_view property) {
  int id = ShaderProperty::Id(property);
  if (source.Has(id) && target.Has(id)) target.SetFloat(id, source.GetFloat(id));
}

// A null material or one without the property gives false. The switch is a float, so 0 is off and
// 1 is on.
bool Localize_Font::IsBillboardMaterial(const Shared<Material>& material) {
  return material && material->Has("_Billboard") &&
         material->GetFloat(ShaderProperty::Id("_Billboard")) > 0.5f;
}

}  // namespace Game
