#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/maths.h"

class Material;
class Texture;
struct FontFace;

// A typeface with others that stand in for the characters it lacks. Glyphs are drawn as distance
// fields when a text first needs them, so one picture is crisp at every size.
// Resources::Load<Font>("fonts/<file>.ttf") gives it with the stand-ins that fonts/fonts.json
// names.
class Font : public Asset {
 public:
  Font();
  ~Font() override;

  static Shared<Font> Default();

  bool HasCharacter(char32_t character) const;  // in one of its stand-ins counts too
  const Shared<Material>& GetMaterial();        // the plain look of its texts

  // The shaping side.
  const std::vector<std::shared_ptr<FontFace>>& Faces();  // its own first, then the stand-ins

  std::vector<std::string> fallbacks;  // paths of other fonts
  std::vector<std::shared_ptr<FontFace>> faces;

 private:
  Shared<Material> _material;
  bool _resolved = false;
};
