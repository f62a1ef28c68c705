/*
 * Builds rich text by putting tags around whole texts, character ranges or keywords, and formats
 * clock texts. Ranges are cut from the decoded text in one pass from left to right, while keywords
 * are inserted into the growing result, which therefore has to keep track of its own tags. Input
 * text is copied as it is, so tags already in it stay in effect.
 */
#include "base/ui/utils/utils_text.h"

#include <algorithm>
#include <cmath>

#include "engine/core/number_text.h"
#include "engine/core/utf8.h"

namespace {

std::string Concat(std::initializer_list<std::string_view> parts) {
  std::string text;
  for (std::string_view part : parts) text += part;
  return text;
}

// Writes eight digits, alpha last. Channels are rounded and then clamped, so each takes exactly
// two digits: 0.5 is 127.5, rounded to 128, or 80; -1 gives 00 and 2 gives FF.
std::string ToHtmlStringRGBA(const Color& color) {
  std::string text = "#";
  for (float channel : {color.r, color.g, color.b, color.a})
    text += NumberText::Format(std::clamp(ToInt(std::nearbyint(channel * 255)), 0, 255), "X2");
  return text;
}

std::string OpeningTag(const Color& color) {
  // Alpha is set to 1 so that the tag has only the six colour digits.
  return Concat({"<color=", color.WithAlpha(1).ToHex(), ">"});
}
constexpr std::string_view kClosingTag = "</color>";

std::string TwoDigits(int number) { return NumberText::Format(number, "00"); }

}  // namespace

namespace ExtensionsString {

std::string RemoveQuotes(std::string_view text) {
  // The size test keeps a single quote from counting as both ends, which would make the length
  // below wrap around.
  bool quoted = text.size() >= 2 && text.front() == '"' && text.back() == '"';
  return std::string(quoted ? text.substr(1, text.size() - 2) : text);
}

std::string SetColor(std::string_view text, std::string_view hexDigits) {
  return Concat({"<color=#", hexDigits, ">", text, kClosingTag});
}

std::string SetColor(std::string_view text, const Color& color) {
  return Concat({"<color=", ToHtmlStringRGBA(color), ">", text, kClosingTag});
}

std::string SetSize(std::string_view text, int size) {
  return Concat({"<size=", std::to_string(size), ">", text, "</size>"});
}

std::string ToBold(std::string_view text) { return Concat({"<b>", text, "</b>"}); }
std::string ToItalic(std::string_view text) { return Concat({"<i>", text, "</i>"}); }

}  // namespace ExtensionsString

namespace UtilsText {

std::string ColorizeText(std::string_view text, std::vector<ColorSegment>& segments) {
  if (text.empty() || segments.empty()) return std::string(text);
  // Segments with the same start keep their given order, so the one listed first gets the
  // characters. The caller's vector stays sorted afterwards.
  std::stable_sort(segments.begin(), segments.end(),
                   [](const ColorSegment& a, const ColorSegment& b) { return a.start < b.start; });

  // Positions count characters, so the text is decoded first; cutting the bytes could split a
  // character.
  std::u32string signs = Utf8::Decode(text);
  std::u32string_view all = signs;
  auto size = static_cast<int64_t>(all.size());
  auto part = [&](int64_t from, int64_t to) {
    return Utf8::Encode(all.substr(static_cast<size_t>(from), static_cast<size_t>(to - from)));
  };
  std::string colored;
  int64_t cursor = 0;
  for (const ColorSegment& segment : segments) {
    // Starting no earlier than the cursor is what gives overlapping characters to the earlier
    // segment.
    int64_t start = std::clamp<int64_t>(segment.start, cursor, size);
    // The end counts from the segment's own start, so an overlapped segment is shortened, not
    // shifted: after one that ended at 3, start 2 with length 3 covers 3 to 5. The sum is made in
    // 64 bits because two large ints could overflow. A segment with nothing left still writes an
    // empty pair of tags.
    int64_t end = std::clamp(int64_t{segment.start} + segment.length, start, size);
    colored +=
        Concat({part(cursor, start), OpeningTag(segment.color), part(start, end), kClosingTag});
    cursor = end;
  }
  return colored + part(cursor, size);
}

std::string ColorizeText(std::string_view text, const Color& color) {
  return Concat({OpeningTag(color), text, kClosingTag});
}

std::string ColorizeText(int number, const Color& color) {
  return ColorizeText(std::to_string(number), color);
}

std::string ColorizeByKeyword(std::string_view text,
                              const std::vector<KeywordHighlight>& highlights,
                              bool onlyFirstMatch) {
  std::string colored(text);
  // Marks the bytes of our own tags: a keyword like "color" must not match inside them.
  std::string tags(text.size(), ' ');
  // Both strings must change together, since a position in one is used in the other.
  auto insert = [&](size_t place, std::string_view tag) {
    colored.insert(place, tag);
    tags.insert(place, tag.size(), 'T');
  };
  for (const auto& [keyword, color] : highlights) {
    if (keyword.empty()) continue;
    size_t place = colored.find(keyword);
    // Moves on while a tag byte lies within the match. If no tag follows, find returns npos, which
    // is larger than any end, and the match is accepted.
    while (place != colored.npos && tags.find('T', place) < place + keyword.size())
      place = colored.find(keyword, place + 1);
    if (place == colored.npos) continue;
    // The closing tag goes in first, because inserting the opening tag would shift the end of the
    // keyword.
    insert(place + keyword.size(), kClosingTag);
    insert(place, OpeningTag(color));
    if (onlyFirstMatch) break;
  }
  return colored;
}

// Fractions are cut and minutes do not wrap at the hour: 125.7 is 02:05 and 3600 is 60:00.
std::string ToClockFormatMMSS(float seconds) {
  return TwoDigits(ToInt(seconds / 60)) + ":" + TwoDigits(ToInt(std::fmod(seconds, 60.0f)));
}

std::string ToClockFormatHHMMSS(float seconds) {
  return TwoDigits(ToInt(seconds / 3600)) + ":" + ToClockFormatMMSS(std::fmod(seconds, 3600.0f));
}

// The result is written even when nothing changed, so the caller can use it either way. An empty
// first value counts as unchanged if the cache starts empty.
bool SetTextIfChanged(std::string& cache, std::string_view newValue, std::string& result) {
  bool changed = newValue != cache;
  if (changed) cache = newValue;
  result = cache;
  return changed;
}

}  // namespace UtilsText
