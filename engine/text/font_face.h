#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/maths.h"

struct FT_FaceRec_;
struct hb_font_t;
class Texture;

// In pixels: the font size in which letters are drawn, and how far their distance fields reach to
// either side of an edge.
constexpr float kGlyphPixels = 56, kGlyphSpread = 8;

// One drawn letter. The picture lies in one of the pages that all fonts share.
struct GlyphImage {
  Shared<Texture> page;  // none: nothing to see, as in a space
  Rect uv;
  Rect box;  // around the pen's place, in shares of the font size, y up
};

// One font file, without fallbacks.
struct FontFace {
  static std::shared_ptr<FontFace> Open(std::vector<uint8_t> bytes);  // none when it is no font
  ~FontFace();

  bool Has(char32_t character) const;
  const GlyphImage& Glyph(uint32_t index);

  hb_font_t* shaper = nullptr;
  float unitsPerEm = 1000;
  float ascent = 0.95f, descent = 0.25f;  // in shares of the font size

 private:
  FontFace() = default;
  std::vector<uint8_t> _bytes;
  FT_FaceRec_* _face = nullptr;
  std::unordered_map<uint32_t, GlyphImage> _glyphs;
  mutable std::unordered_map<char32_t, bool> _has;
};

// The pages of letters. They grow as texts need them and end with the run.
class GlyphAtlas {
 public:
  static GlyphImage Add(int width, int height, const uint8_t* rowsFromTop, int pitch, Vec2 corner);
  static const GlyphImage& MissingBox();  // for a character that no font has
};
