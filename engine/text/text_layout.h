#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/text/font.h"
#include "engine/text/font_face.h"

class Sprite;

enum class TextEffect : uint8_t { None, Rainbow };

// What a piece of marked-up text looks like.
struct TextLook {
  float size = 0;
  bool bold = false, italic = false;
  bool hasColor = false;  // else the text's own colour
  Color color;
  TextEffect effect = TextEffect::None;
  Shared<Sprite> sprite;  // a picture in place of a letter
};

// A text without its tags: every character and the number of its look.
struct MarkedText {
  std::u32string characters;
  std::vector<uint16_t> lookOf;
  std::vector<TextLook> looks;
};
MarkedText ReadMarkup(std::string_view content, float size, bool bold);

struct TextRequest {
  std::string_view content;
  const Shared<Font>& font;
  float size = 36;
  bool bold = false, wraps = false, shrinks = false;
  Vec2 box{0, 0};
};

// Where every letter of a text stands.
struct TextLayout {
  struct Glyph {
    const GlyphImage* image = nullptr;
    Vec2 pen{0, 0};  // from the line's left end and its base line
    float size = 0;
    uint16_t look = 0;
    bool isDense = false;  // so many strokes that bold must not close the gaps between them
    int character = 0;
  };
  struct Line {
    int firstGlyph = 0, glyphCount = 0;
    float width = 0;
    float baseLine = 0;  // below the top of the text
  };

  std::vector<Glyph> glyphs;  // from left to right in each line
  std::vector<Line> lines;
  std::vector<TextLook> looks;
  Vec2 size{0, 0};
  float unwrappedWidth = 0;
  float scale = 1;  // below 1 when it was shrunk
  bool hasEffects = false;

  static TextLayout Make(const TextRequest& request);
};
