/*
 * Turns marked-up text into glyphs with positions, grouped into lines. Make reads the markup, and
 * a Shaper then finds a direction level for each character, cuts the text into runs of one font
 * and level and shapes these with HarfBuzz. BreakLines needs just the width of each character, so
 * Make can shrink a text by breaking it again at a smaller scale without shaping it again. Placer
 * then puts the runs of each line in visual order and writes the glyphs to the layout. Character
 * indices into the text without its tags tie these stages together.
 */
#include "engine/text/text_layout.h"

#include <algorithm>

#include <fribidi.h>
#include <hb.h>

#include "engine/core/utf8.h"
#include "engine/render/sprite.h"

namespace {

// In ems: added to an advance before the size of the look multiplies it.
constexpr float kBoldWidening = 0.02f;
constexpr float kSpriteHeight = 1.15f;
constexpr float kSmallestShare = 0.5f;  // a text shrinks to half its size at most

// Steers the order of the text and is never drawn itself.
bool IsDirectionMark(char32_t c) {
  return c == 0x200E || c == 0x200F || c == 0x061C || (c >= 0x202A && c <= 0x202E) ||
         (c >= 0x2066 && c <= 0x2069);
}

// Signs belong to their number: "+5%" keeps its order among letters that are read from the right.
void KeepSignsWithNumbers(const FriBidiChar* letters, std::vector<FriBidiCharType>& types) {
  // The types change during the walk, and later steps see it. In "+5%" the plus turns into a
  // number because 5 follows, and the percent sign because 5 stands before it. In "10-20" the
  // hyphen comes after a digit, so it is no sign and keeps its type.
  for (size_t i = 0; i < types.size(); ++i) {
    bool isAfterDigit = i > 0 && types[i - 1] == FRIBIDI_TYPE_EN;
    bool isBeforeDigit = i + 1 < types.size() && types[i + 1] == FRIBIDI_TYPE_EN;
    bool isSign = (letters[i] == '+' || letters[i] == '-') && isBeforeDigit && !isAfterDigit;
    if (isSign || (letters[i] == '%' && isAfterDigit)) types[i] = FRIBIDI_TYPE_EN;
  }
}

// The direction of a line. If it has only enclosed runs, the first of them decides.
FriBidiParType DirectionOf(const std::vector<FriBidiCharType>& types) {
  FriBidiParType direction =
      fribidi_get_par_direction(types.data(), static_cast<FriBidiStrIndex>(types.size()));
  auto enclosed = std::ranges::find_if(types, [](FriBidiCharType type) {
    return type == FRIBIDI_TYPE_RLI || type == FRIBIDI_TYPE_LRI;
  });
  // FRIBIDI_PAR_ON means that no letter outside the enclosed runs gave a direction. A line of "+2"
  // and an RLI run is therefore read from the right.
  if (direction != FRIBIDI_PAR_ON || enclosed == types.end()) return direction;
  return *enclosed == FRIBIDI_TYPE_RLI ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
}

// Scripts without spaces between words: a line may end after any of their characters.
bool IsIdeographic(char32_t c) {
  return (c >= 0x2E80 && c <= 0x9FFF && !(c >= 0x3130 && c <= 0x318F)) ||
         (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF) ||
         (c >= 0x20000 && c <= 0x3FFFF);
}
// Hangul syllables are outside IsIdeographic, so a line does not break between them, but their
// glyphs are still marked as dense.
bool IsHangul(char32_t c) { return c >= 0xAC00 && c <= 0xD7A3; }
bool MayNotBeginLine(char32_t c) {
  static constexpr std::u32string_view set =
      U"、。，．・：；？！ー」』）】〉》〕］｝ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々…‥%,.!?"
      U":;)]}»”’";
  return set.find(c) != set.npos;
}
// Asked only for breaks beside an ideograph, while MayNotBeginLine can forbid a break of any kind,
// even one after a space.
bool MayNotEndLine(char32_t c) {
  static constexpr std::u32string_view set = U"「『（【〈《〔［｛([{«“‘$¥#";
  return set.find(c) != set.npos;
}

// A stretch of text that one font draws in one direction.
struct Run {
  // The end is exclusive, here as in Span.
  int start = 0, end = 0;  // characters
  // The embedding level from FriBidi: odd levels are read from the right.
  int level = 0;
  FontFace* face = nullptr;  // none: a sprite, or characters that no font has
  int firstGlyph = 0, glyphCount = 0;
};
// Advance and offset are in ems, so one shaping serves every size and scale.
struct ShapedGlyph {
  uint32_t index = 0;
  int character = 0;
  float advance = 0;
  Vec2 offset{0, 0};
};

class Shaper {
 public:
  Shaper(const MarkedText& text, const Shared<Font>& font)
      : _text(text), _faces(font->Faces()), _count(static_cast<int>(text.characters.size())) {
    _levels.assign(static_cast<size_t>(_count), 0);
    widths.assign(static_cast<size_t>(_count), 0);
    // The order matters: FindRuns splits where the levels change, and Shape appends to one shared
    // list, so that the glyphs of a run lie side by side.
    FindLevels();
    FindRuns();
    for (Run& run : runs) Shape(run);
  }

  std::vector<Run> runs;            // in reading order
  std::vector<ShapedGlyph> glyphs;  // those of a run from left to right
  std::vector<float> widths;        // of each character, in units at the text's own size

 private:
  char32_t At(int i) const { return _text.characters[static_cast<size_t>(i)]; }
  const TextLook& LookOf(int i) const { return _text.looks[_text.lookOf[static_cast<size_t>(i)]]; }

  void FindLevels() {
    bool hasRightToLeft = std::ranges::any_of(_text.characters, [](char32_t c) {
      return c >= 0x590 && (Utf8::IsRightToLeft(c) || IsDirectionMark(c));
    });
    // The levels are already 0, which means left to right, so plain text needs no work from
    // FriBidi.
    if (!hasRightToLeft) return;
    // Each stretch between line breaks gets a direction of its own. The line breaks themselves
    // stay at level 0 and belong to no run.
    for (int start = 0; start < _count;) {
      int end = start;
      while (end < _count && At(end) != '\n') ++end;
      int length = end - start;
      if (length > 0) {
        const auto* letters = reinterpret_cast<const FriBidiChar*>(_text.characters.data() + start);
        std::vector<FriBidiCharType> types(static_cast<size_t>(length));
        std::vector<FriBidiBracketType> brackets(static_cast<size_t>(length));
        fribidi_get_bidi_types(letters, length, types.data());
        fribidi_get_bracket_types(letters, length, types.data(), brackets.data());
        // Has to come before the direction and the levels are worked out, as both read these
        // types.
        KeepSignsWithNumbers(letters, types);
        FriBidiParType direction = DirectionOf(types);
        // The call returns the highest level plus one, so 0 can only be a failure. The line is
        // then read from left to right.
        if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction,
                                                _levels.data() + start) == 0)
          std::fill_n(_levels.begin() + start, length, FriBidiLevel(0));  // out of memory
      }
      start = end + 1;
    }
  }

  FontFace* FaceFor(char32_t c, FontFace* before) const {
    // Spaces and marks stay with the letters before them.
    if (before && (Utf8::IsWhiteSpace(c) || Utf8::IsMark(c)) && before->Has(c)) return before;
    // The first face in the list that has the character wins, so the order of the font's faces is
    // their priority.
    for (const auto& face : _faces)
      if (face->Has(c)) return face.get();
    // Joiners and variation selectors that no face has still go to the font before them. Otherwise
    // they would cut the run, and the shaper could not join the characters around them.
    if (before && (Utf8::IsWhiteSpace(c) || Utf8::IsMark(c) || c == 0x200D || c == 0x200C ||
                   (c >= 0xFE00 && c <= 0xFE0F)))
      return before;
    return nullptr;
  }

  void FindRuns() {
    FontFace* face = nullptr;
    for (int i = 0; i < _count; ++i) {
      char32_t c = At(i);
      if (c == '\n') continue;
      int level = _levels[static_cast<size_t>(i)];
      // A mark is a run without letters: it separates what it encloses from what stands beside it.
      bool isLetter = !LookOf(i).sprite && !IsDirectionMark(c);
      FontFace* next = isLetter ? FaceFor(c, face) : nullptr;
      // Size and bold do not split a run, since they are applied to each glyph later. Without a
      // face nothing continues, so such a run has exactly one character, as PlaceStandIn expects.
      // The test of the end keeps a run from reaching across a line break.
      bool continues = !runs.empty() && next && runs.back().face == next &&
                       runs.back().level == level && runs.back().end == i;
      if (continues)
        ++runs.back().end;
      else
        runs.push_back({i, i + 1, level, next});
      // Sprites and direction marks leave the face as it was, so a space behind them still finds
      // the font of the letters before.
      if (isLetter) face = next;
    }
  }

  void Shape(Run& run) {
    run.firstGlyph = static_cast<int>(glyphs.size());
    if (run.face)
      ShapeLetters(run);
    else
      PlaceStandIn(run.start);
    run.glyphCount = static_cast<int>(glyphs.size()) - run.firstGlyph;
  }

  void PlaceStandIn(int character) {
    const TextLook& look = LookOf(character);
    float advance = 0.62f;
    if (look.sprite) {
      Vec2 size = look.sprite->Size();
      // A sprite of 64 by 32 is 1.15 * 64 / 32 = 2.3 ems wide, and 2.36 with the gap added below.
      // One without a height counts as square.
      advance = size.y > 0 ? kSpriteHeight * size.x / size.y : kSpriteHeight;
      advance += 0.06f;
    } else if (char32_t c = At(character); Utf8::IsWhiteSpace(c) || Utf8::IsMark(c) ||
                                           IsDirectionMark(c) || c < 0x20 || c == 0x200B ||
                                           c == 0xFEFF) {
      advance = Utf8::IsWhiteSpace(c) ? 0.3f : 0;
    }
    glyphs.push_back({0, character, advance, {0, 0}});
    widths[static_cast<size_t>(character)] = advance * look.size;
  }

  void ShapeLetters(const Run& run) {
    // One buffer serves all calls and is emptied first, so only one thread may shape at a time.
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // The index of the character goes in as its cluster. It comes back with each glyph and leads
    // to its look and its width.
    for (int i = run.start; i < run.end; ++i)
      hb_buffer_add(buffer, At(i), static_cast<unsigned>(i));
    hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    // Set before the guess below, which fills in only what is still unset. HarfBuzz returns the
    // glyphs from left to right for either direction.
    hb_buffer_set_direction(buffer, run.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(run.face->shaper, buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    float unit = 1 / run.face->unitsPerEm;
    for (unsigned i = 0; i < count; ++i) {
      int character = static_cast<int>(infos[i].cluster);
      const TextLook& look = LookOf(character);
      float advance = static_cast<float>(positions[i].x_advance) * unit;
      // Marks without an advance are not widened, or they would push the next letter away.
      if (look.bold && advance > 0) advance += kBoldWidening;
      glyphs.push_back({infos[i].codepoint,
                        character,
                        advance,
                        {static_cast<float>(positions[i].x_offset) * unit,
                         static_cast<float>(positions[i].y_offset) * unit}});
      // Several glyphs of one character add up here. A ligature gives its whole width to the first
      // character of its cluster, and the others stay at 0.
      widths[static_cast<size_t>(character)] += advance * look.size;
    }
  }

  const MarkedText& _text;
  const std::vector<std::shared_ptr<FontFace>>& _faces;
  int _count;
  std::vector<FriBidiLevel> _levels;
};

struct Span {
  int start = 0, end = 0;
  float width = 0;
};

// Cuts the text into lines that are no wider than this. Spaces at a line's end take no room.
std::vector<Span> BreakLines(const MarkedText& text, const std::vector<float>& widths, float scale,
                             float widest, bool* cutsWords = nullptr) {
  // Fills each line as far as it goes. Here breakAt is the latest place where a new line could
  // start, or -1, and inked is the width up to the last character that is no space. Even an empty
  // text yields one line, and a line break at the end yields an empty last one.
  std::vector<Span> lines;
  int count = static_cast<int>(text.characters.size());
  int start = 0, breakAt = -1;
  float width = 0, inked = 0, inkedAtBreak = 0;
  auto end = [&](int stop, int next, float lineWidth) {
    lines.push_back({start, stop, lineWidth});
    start = next;
    breakAt = -1;
    width = inked = 0;
  };
  for (int i = 0; i < count; ++i) {
    char32_t c = text.characters[static_cast<size_t>(i)];
    if (c == '\n') {
      end(i, i + 1, inked);
      continue;
    }
    float own = widths[static_cast<size_t>(i)] * scale;
    // A no-break space counts as ink: it offers no break and keeps its width at the end of a line.
    bool isSpace = Utf8::IsWhiteSpace(c) && c != 0xA0;
    // With letters 10 wide and a limit of 50, "one two" reaches 50 at the t, and the w would make
    // 60. The line ends before the t with a width of 30, and the t is measured again on the next
    // line. A character without width never starts a line here, and the last condition gives each
    // line at least one character.
    if (!isSpace && own > 0 && width + own > widest + 0.01f && i > start) {
      if (breakAt > start) {
        // Kept aside because closing the line resets breakAt. The loop's own step then leads from
        // resume - 1 to the first character of the new line.
        int resume = breakAt;
        end(breakAt, breakAt, inkedAtBreak);
        i = resume - 1;
        continue;
      }
      end(i, i, inked);  // a word wider than the whole line
      if (cutsWords) *cutsWords = true;
    }
    width += own;
    if (!isSpace) inked = width;
    if (i + 1 < count) {
      char32_t next = text.characters[static_cast<size_t>(i + 1)];
      // Before a space there is no break beside an ideograph: the one after the space is used, so
      // that the space stays on the upper line.
      bool may = isSpace || c == '-' || c == 0x200B ||
                 ((IsIdeographic(c) || IsIdeographic(next)) && !MayNotEndLine(c) && next != ' ');
      if (may && !MayNotBeginLine(next)) {
        breakAt = i + 1;
        inkedAtBreak = inked;
      }
    }
  }
  end(count, count, inked);
  return lines;
}

class Placer {
 public:
  Placer(TextLayout& layout, const MarkedText& text, const Shaper& shaped, FontFace* face)
      : _layout(layout), _text(text), _shaped(shaped), _face(face) {}

  void Place(const std::vector<Span>& lines, float baseSize, float scale) {
    // Without a face these add up to 1.2, the value HeightOf uses. The two must agree, or
    // shrinking would measure another height than the one placed.
    float ascent = _face ? _face->ascent : 0.95f, descent = _face ? _face->descent : 0.25f;
    float top = 0;
    // Lines and runs both follow the text, so this index only moves forward. A run that goes on in
    // the next line is visited again there.
    size_t run = 0;
    for (const Span& line : lines) {
      // A line is as high as its largest letters.
      float largest = 0;
      for (int i = line.start; i < line.end; ++i) {
        const TextLook& look = _text.looks[_text.lookOf[static_cast<size_t>(i)]];
        largest = std::max(largest, look.size);
      }
      if (largest == 0) largest = baseSize;
      largest *= scale;
      TextLayout::Line placed;
      placed.firstGlyph = static_cast<int>(_layout.glyphs.size());
      placed.width = line.width;
      // With an ascent of 0.95, a descent of 0.25 and letters of size 20, the first base line is
      // at 19, the next line starts at 24 and its base line is at 43.
      placed.baseLine = top + ascent * largest;
      top += (ascent + descent) * largest;
      while (run < _shaped.runs.size() && _shaped.runs[run].end <= line.start) ++run;
      PlaceRuns(line, run, scale);
      placed.glyphCount = static_cast<int>(_layout.glyphs.size()) - placed.firstGlyph;
      _layout.lines.push_back(placed);
      _layout.size.x = std::max(_layout.size.x, line.width);
    }
    _layout.size.y = top;
  }

 private:
  void PlaceRuns(const Span& line, size_t first, float scale) {
    _order.clear();
    for (size_t i = first; i < _shaped.runs.size() && _shaped.runs[i].start < line.end; ++i)
      _order.push_back(&_shaped.runs[i]);
    // From the highest level down, every stretch of at least that level is turned around.
    int highest = 0, lowestOdd = 127;
    for (const Run* run : _order) {
      highest = std::max(highest, run->level);
      if (run->level % 2) lowestOdd = std::min(lowestOdd, run->level);
    }
    // Levels 1, 2, 1 are letters, a number and letters read from the right. Level 2 turns the
    // number's run alone, which changes nothing, and level 1 then swaps the letters around it.
    // Without an odd level the loop does not run. Only whole runs move, as their glyphs already
    // stand from left to right.
    for (int level = highest; level >= lowestOdd; --level) {
      for (size_t i = 0; i < _order.size(); ++i) {
        if (_order[i]->level < level) continue;
        size_t end = i;
        while (end < _order.size() && _order[end]->level >= level) ++end;
        std::reverse(_order.begin() + static_cast<ptrdiff_t>(i),
                     _order.begin() + static_cast<ptrdiff_t>(end));
        i = end;
      }
    }
    // Spaces at the line's end would push a right-to-left line off its place.
    int inkEnd = line.end;
    while (inkEnd > line.start &&
           Utf8::IsWhiteSpace(_text.characters[static_cast<size_t>(inkEnd - 1)]))
      --inkEnd;
    float pen = 0;
    for (const Run* run : _order) {
      for (int i = run->firstGlyph; i < run->firstGlyph + run->glyphCount; ++i) {
        const ShapedGlyph& glyph = _shaped.glyphs[static_cast<size_t>(i)];
        // A run can reach into neighbouring lines, so glyphs of other lines are skipped, as are
        // the spaces at the end. Neither moves the pen.
        if (glyph.character < line.start || glyph.character >= inkEnd) continue;
        PlaceGlyph(glyph, run->face, pen, scale);
      }
    }
  }

  void PlaceGlyph(const ShapedGlyph& glyph, FontFace* face, float& pen, float scale) {
    uint16_t number = _text.lookOf[static_cast<size_t>(glyph.character)];
    const TextLook& look = _text.looks[number];
    float size = look.size * scale;
    char32_t character = _text.characters[static_cast<size_t>(glyph.character)];
    const GlyphImage* image = nullptr;
    if (face)
      image = &face->Glyph(glyph.index);
    else if (!look.sprite && glyph.advance > 0 && !Utf8::IsWhiteSpace(character))
      image = &GlyphAtlas::MissingBox();
    // Spaces without a font, direction marks and glyphs whose image has no page leave no entry,
    // but the pen still moves by their advance.
    if (look.sprite || (image && image->page))
      _layout.glyphs.push_back({image, Vec2(pen, 0) + glyph.offset * size, size, number,
                                IsIdeographic(character) || IsHangul(character), glyph.character});
    pen += glyph.advance * size;
  }

  TextLayout& _layout;
  const MarkedText& _text;
  const Shaper& _shaped;
  FontFace* _face;
  std::vector<const Run*> _order;
};

// The height that Place would arrive at, found without placing anything, so that each step of
// shrinking stays cheap.
float HeightOf(const std::vector<Span>& lines, const MarkedText& text, FontFace* face,
               float baseSize, float scale) {
  float height = 0;
  for (const Span& line : lines) {
    float largest = 0;
    for (int i = line.start; i < line.end; ++i)
      largest = std::max(largest, text.looks[text.lookOf[static_cast<size_t>(i)]].size);
    height += largest > 0 ? largest : baseSize;
  }
  return height * scale * (face ? face->ascent + face->descent : 1.2f);
}

}  // namespace

TextLayout TextLayout::Make(const TextRequest& request) {
  TextLayout layout;
  // Shaper and Placer keep references to this text, so its looks may be moved out only after Place
  // is done.
  MarkedText text = ReadMarkup(request.content, request.size, request.bold);
  Shaper shaped(text, request.font);
  const auto& faces = request.font->Faces();
  FontFace* face = faces.empty() ? nullptr : faces.front().get();

  constexpr float endless = 1e9f;
  // Measured at full size and without a limit, so neither the box nor shrinking changes it.
  for (const Span& line : BreakLines(text, shaped.widths, 1, endless))
    layout.unwrappedWidth = std::max(layout.unwrappedWidth, line.width);

  float widest = request.wraps && request.box.x > 0 ? request.box.x : endless;
  float scale = 1;
  bool cutsWords = false;
  std::vector<Span> lines = BreakLines(text, shaped.widths, scale, widest, &cutsWords);
  if (request.shrinks && request.box.x > 0 && request.box.y > 0) {
    auto fits = [&] {
      float width = 0;
      for (const Span& line : lines) width = std::max(width, line.width);
      return !cutsWords && width <= request.box.x + 0.5f &&
             HeightOf(lines, text, face, request.size, scale) <= request.box.y + 0.5f;
    };
    // The scale goes 1, 0.94, 0.8836 and so on, and the twelfth step is held at 0.5, which ends
    // the loop. A text that is still too large then stays larger than its box.
    while (!fits() && scale > kSmallestShare) {
      scale = std::max(scale * 0.94f, kSmallestShare);
      // BreakLines only ever sets this flag, so it must be cleared before each try.
      cutsWords = false;
      lines = BreakLines(text, shaped.widths, scale, widest, &cutsWords);
    }
  }
  layout.scale = scale;
  layout.glyphs.reserve(shaped.glyphs.size());
  Placer(layout, text, shaped, face).Place(lines, request.size, scale);
  layout.hasEffects = std::ranges::any_of(
      text.looks, [](const TextLook& look) { return look.effect != TextEffect::None; });
  layout.looks = std::move(text.looks);
  return layout;
}
