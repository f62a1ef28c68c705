/*
 * Opens fonts for FreeType and HarfBuzz and turns their glyphs into distance fields on shared
 * texture pages. Open sets up both libraries on the same bytes. Glyph renders a glyph when it is
 * first asked for and hands it to GlyphAtlas::Add, which copies it to a page and returns its place
 * there and its box in ems. Each face remembers its glyphs, while the pages serve all faces.
 */
#include "engine/text/font_face.h"

#include <algorithm>

#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include FT_OUTLINE_H

#include "engine/core/run_static.h"
#include "engine/render/texture.h"

namespace {

constexpr int kPageSize = 2048;

// FreeType is started at the first font and stays for the process.
FT_Library Library() {
  // Made once, even if several threads come first together. A failure stays as null, and Open then
  // returns null for every font.
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) != 0) return FT_Library(nullptr);
    FT_Int spread = static_cast<FT_Int>(kGlyphSpread);
    // FreeType has one renderer for outlines and one for bitmaps; both get the same spread, which
    // MissingBox uses too.
    FT_Property_Set(made, "sdf", "spread", &spread);
    FT_Property_Set(made, "bsdf", "spread", &spread);
    return made;
  }();
  return library;
}

// Rows are filled from below, each as high as its highest letter.
struct Page {
  Shared<Texture> texture;
  int x = 0, y = 0, rowHeight = 0;
};
struct Atlas {
  std::vector<Page> pages;
  GlyphImage missing;
};
RunStatic<Atlas> s_atlas;

// Looks only at the last page. At x = 2000 a width of 60 would reach 2060, past 2048, so a new row
// starts above the highest letter of the old one. When the height does not fit either, a new page
// follows.
Page& PageFor(int width, int height) {
  if (!s_atlas->pages.empty()) {
    Page& page = s_atlas->pages.back();
    if (page.x + width > kPageSize) {
      page.x = 0;
      page.y += page.rowHeight;
      page.rowHeight = 0;
    }
    if (page.y + height <= kPageSize) return page;
  }
  Texture::Options options;
  options.isColor = false;
  options.mips = false;
  options.wrap = TextureWrap::Clamp;
  Page page{Shared<Texture>::Make()};
  // Zero means far outside a letter, so unused places stay blank.
  std::vector<uint8_t> empty(static_cast<size_t>(kPageSize) * kPageSize);
  page.texture->SetBytes(kPageSize, kPageSize, empty, options);
  page.texture->SetName("letters");
  s_atlas->pages.push_back(std::move(page));
  return s_atlas->pages.back();
}

}  // namespace

GlyphImage GlyphAtlas::Add(int width, int height, const uint8_t* rowsFromTop, int pitch,
                           Vec2 corner) {
  // One texel of gap is added below, so the longest side that fits is 2047. The empty result has
  // no page.
  if (width <= 0 || height <= 0 || width >= kPageSize || height >= kPageSize) return {};
  // The extra column and row keep texture filtering from mixing in the neighbour.
  Page& page = PageFor(width + 1, height + 1);
  std::vector<uint8_t> texels(static_cast<size_t>(width) * static_cast<size_t>(height));
  // Turns the picture over, as the texture's rows count from below: with 3 rows, row 0 takes
  // source row 2. The pitch may be larger than the width.
  for (int row = 0; row < height; ++row)
    std::copy_n(rowsFromTop + static_cast<ptrdiff_t>(height - 1 - row) * pitch, width,
                texels.begin() + static_cast<ptrdiff_t>(row) * width);
  page.texture->SetBlock(page.x, page.y, width, height, texels);

  GlyphImage image;
  image.page = page.texture;
  constexpr float texel = 1.0f / kPageSize;
  image.uv = {static_cast<float>(page.x) * texel, static_cast<float>(page.y) * texel,
              static_cast<float>(width) * texel, static_cast<float>(height) * texel};
  // The corner is in pixels at the size kGlyphPixels, so the division gives ems that fit every
  // text size.
  image.box = {corner.x / kGlyphPixels, corner.y / kGlyphPixels,
               static_cast<float>(width) / kGlyphPixels, static_cast<float>(height) / kGlyphPixels};
  page.x += width + 1;
  page.rowHeight = std::max(page.rowHeight, height + 1);
  return image;
}

const GlyphImage& GlyphAtlas::MissingBox() {
  GlyphImage& box = s_atlas->missing;
  if (box.page) return box;
  // The middle of the frame's line lies 22 - 8 - 2.5 = 11.5 pixels from the centre sideways and 29
  // - 8 - 2.5 = 18.5 upwards.
  constexpr int width = 44, height = 58, margin = 8;
  constexpr float line = 2.5f;  // half the thickness of the frame
  std::vector<uint8_t> texels(width * height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      Vec2 fromMiddle(
          std::abs(static_cast<float>(x) + 0.5f - width / 2.0f) - (width / 2.0f - margin - line),
          std::abs(static_cast<float>(y) + 0.5f - height / 2.0f) - (height / 2.0f - margin - line));
      // Distance to the rectangle along the middle of the line, for points outside it. The next
      // step adds the negative part for points within, and taking the absolute value less half the
      // thickness turns the rectangle into a frame.
      float outside = glm::length(glm::max(fromMiddle, Vec2(0)));
      float toFrame =
          std::abs(outside + std::min(std::max(fromMiddle.x, fromMiddle.y), 0.0f)) - line;
      // The edge is 128, with higher values on the line and 0 from kGlyphSpread pixels outside,
      // the same scale as for rendered glyphs.
      texels[static_cast<size_t>(y * width + x)] =
          static_cast<uint8_t>(std::clamp(128 - toFrame * 128 / kGlyphSpread, 0.0f, 255.0f));
    }
  }
  // The margin of 8 puts the frame's lower edge on the baseline and its left edge 4 pixels in.
  box = Add(width, height, texels.data(), width, {-4, -8});
  return box;
}

std::shared_ptr<FontFace> FontFace::Open(std::vector<uint8_t> bytes) {
  std::shared_ptr<FontFace> face(new FontFace);
  // Moved in first, because both libraries read this memory without copying it; it must stay
  // unchanged as long as the face lives.
  face->_bytes = std::move(bytes);
  if (!Library() ||
      FT_New_Memory_Face(Library(), face->_bytes.data(), static_cast<FT_Long>(face->_bytes.size()),
                         0, &face->_face) != 0)
    return nullptr;
  if (!FT_IS_SCALABLE(face->_face)) return nullptr;
  // A width of 0 means the same as the height.
  FT_Set_Pixel_Sizes(face->_face, 0, static_cast<FT_UInt>(kGlyphPixels));

  hb_blob_t* blob = hb_blob_create(reinterpret_cast<const char*>(face->_bytes.data()),
                                   static_cast<unsigned>(face->_bytes.size()),
                                   HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* shaped = hb_face_create(blob, 0);
  face->shaper = hb_font_create(shaped);
  face->unitsPerEm = static_cast<float>(hb_face_get_upem(shaped));
  // The HarfBuzz font holds the face and the face holds the blob, so only the local references end
  // here.
  hb_face_destroy(shaped);
  hb_blob_destroy(blob);

  float em = static_cast<float>(face->_face->units_per_EM);
  face->ascent = static_cast<float>(face->_face->ascender) / em;
  // FreeType gives the descender as negative below the baseline: -200 of 1000 units becomes 0.2.
  face->descent = -static_cast<float>(face->_face->descender) / em;
  return face;
}

// Runs before the members are destroyed, so the bytes are still there while the libraries let go.
// Either part may be missing when Open gave up halfway.
FontFace::~FontFace() {
  if (shaper) hb_font_destroy(shaper);
  if (_face) FT_Done_Face(_face);
}

// Asks FreeType once for each character and remembers the answer; index 0 is the glyph for missing
// characters.
bool FontFace::Has(char32_t character) const {
  auto [known, isNew] = _has.try_emplace(character);
  if (isNew) known->second = FT_Get_Char_Index(_face, character) != 0;
  return known->second;
}

const GlyphImage& FontFace::Glyph(uint32_t index) {
  // The empty entry goes in first, so a space or a glyph that fails to render is remembered as
  // having no picture and is not tried again.
  auto [known, isNew] = _glyphs.try_emplace(index);
  if (!isNew) return known->second;
  FT_GlyphSlot slot = _face->glyph;
  if (FT_Load_Glyph(_face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0)
    return known->second;
  if (slot->format != FT_GLYPH_FORMAT_OUTLINE || slot->outline.n_points == 0) return known->second;
  // Made from a plain picture, since letters whose parts overlap would get seams otherwise.
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || slot->bitmap.width == 0)
    return known->second;
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) != 0) return known->second;
  // Read after the second rendering, since the distance field is larger than the plain picture by
  // the spread on each side. The slot is reused by the next glyph, so Add copies the texels now.
  const FT_Bitmap& picture = slot->bitmap;
  int width = static_cast<int>(picture.width), height = static_cast<int>(picture.rows);
  // The top counts up from the baseline, so a top of 40 with a height of 56 puts the lower edge at
  // -16.
  known->second = GlyphAtlas::Add(width, height, picture.buffer, picture.pitch,
                                  {slot->bitmap_left, slot->bitmap_top - height});
  return known->second;
}
