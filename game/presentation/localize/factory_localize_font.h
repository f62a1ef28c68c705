#pragma once

#include <unordered_map>

#include "base/core/components/config_asset.h"
#include "engine/render/material.h"
#include "engine/text/font.h"

namespace Game {

// Which font, and if wanted which material, the texts of a language have.
class Factory_Localize_Font : public Parlex::SerializedConfigAssetSingleton<Factory_Localize_Font> {
 public:
  static Shared<Font> FallbackFont() { return Loaded()._fallbackFont; }
  static Shared<Font> GetFont(const std::string& code);          // else the fallback font
  static Shared<Material> GetMaterial(const std::string& code);  // else none

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Localize_Font>;
  std::unordered_map<std::string, Shared<Font>> _fontByLocale;
  std::unordered_map<std::string, Shared<Material>> _materialByLocale;
  Shared<Font> _fallbackFont;
};

}  // namespace Game
