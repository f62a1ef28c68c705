#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/maths.h"

// Wraps texts in the tags that the game's text renderer understands.
namespace ExtensionsString {

std::string RemoveQuotes(std::string_view text);  // only when both ends are quoted
std::string SetColor(std::string_view text, std::string_view hexDigits);  // without #
std::string SetColor(std::string_view text, const Color& color);          // with its alpha
std::string SetSize(std::string_view text, int size);
std::string ToBold(std::string_view text);
std::string ToItalic(std::string_view text);

}  // namespace ExtensionsString

namespace UtilsText {

// Positions count characters, not bytes.
struct ColorSegment {
  int start;
  int length;
  Color color;
};
struct KeywordHighlight {
  std::string keyword;
  Color color;
};

// Sorts the segments by their start. Where two overlap, the earlier one keeps its characters.
std::string ColorizeText(std::string_view text, std::vector<ColorSegment>& segments);
std::string ColorizeText(std::string_view text, const Color& color = Color::White);
std::string ColorizeText(int number, const Color& color = Color::White);

// Colours the first occurrence of each keyword, or with onlyFirstMatch only the first keyword that
// is found.
std::string ColorizeByKeyword(std::string_view text,
                              const std::vector<KeywordHighlight>& highlights, bool onlyFirstMatch);

std::string ToClockFormatMMSS(float seconds);    // 3600 is "60:00"
std::string ToClockFormatHHMMSS(float seconds);  // 3661 is "01:01:01"

// Returns whether the text has changed. `result` is what to show, `cache` remembers it.
bool SetTextIfChanged(std::string& cache, std::string_view newValue, std::string& result);

}  // namespace UtilsText
