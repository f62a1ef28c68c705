#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/maths.h"

class Material;
struct FontFace;

// A typeface with fallbacks for the characters it lacks. Glyphs are drawn as distance
// fields when a text first needs them, so one picture is crisp at every size.
// Resources::Load<Font>("fonts/<file>.ttf") gives it with the fallbacks that fonts/fonts.json
// names.
class Font : public Asset {
 public:
  Font();
  ~Font() override;

  static Shared<Font> Load(const std::string& path);  // the default font when it cannot be read
  static const Shared<Font>& Default();

  const Shared<Material>& GetMaterial();  // the plain look of its texts

  // For shaping: its own face, then those of its fallbacks.
  const std::vector<std::shared_ptr<FontFace>>& Faces();
  std::vector<std::shared_ptr<FontFace>> faces;

 private:
  bool _resolved = false;
};
