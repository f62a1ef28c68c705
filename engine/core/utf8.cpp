/*
 * Decodes, encodes, measures, splits and classifies UTF-8 text. Next reads one character and moves
 * a byte position on, Append writes one back, and the whole-text functions that decode or rewrite
 * text loop over these two, so they agree on what broken bytes turn into. Questions about kinds
 * and scripts go to HarfBuzz's Unicode tables, letter case beyond ASCII to the C library under a
 * fixed locale.
 */
#include "engine/core/utf8.h"

#include <hb.h>
#include <locale.h>
#include <wctype.h>

namespace Utf8 {
namespace {

hb_unicode_general_category_t CategoryOf(char32_t sign) {
  return hb_unicode_general_category(hb_unicode_funcs_get_default(), sign);
}

// Letter case does not depend on the player's language: a name is found wherever it was typed.
locale_t NeutralLocale() {
  // Made on the first call and kept for the rest of the process. newlocale gives null where the
  // system has no C.UTF-8; the plain C locale then takes its place.
  static locale_t locale = [] {
    locale_t found = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return found ? found : newlocale(LC_CTYPE_MASK, "C", nullptr);
  }();
  return locale;
}

// Next consumes at least one byte each time, so the loop ends. The result may outgrow the reserve:
// a lone broken byte takes three bytes as U+FFFD.
template <class Change>
std::string Changed(std::string_view text, Change change) {
  std::string changed;
  changed.reserve(text.size());
  for (size_t place = 0; place < text.size();) Append(changed, change(Next(text, place)));
  return changed;
}

}  // namespace

char32_t Next(std::string_view text, size_t& place) {
  auto byte = [&](size_t at) { return static_cast<unsigned char>(text[at]); };
  unsigned char first = byte(place++);
  if (first < 0x80) return first;
  // The first byte tells how many follow. For "ế", E1 BA BF, that is two: the mask 0x0F leaves 1,
  // BA makes it 0x7A and BF makes it 0x1EBF.
  int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC2 || first > 0xF4) return kReplacement;

  // The second byte reveals overlong forms, surrogates and codes beyond the last character.
  unsigned char low = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
  unsigned char high = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
  char32_t sign = first & (0x3F >> more);
  for (; more > 0; --more) {
    // The byte that does not fit stays unread and starts the next character: E1 BA z gives one
    // U+FFFD and then z.
    if (place == text.size() || byte(place) < low || byte(place) > high) return kReplacement;
    sign = sign << 6 | (byte(place++) & 0x3F);
    low = 0x80;
    high = 0xBF;
  }
  return sign;
}

void Append(std::string& text, char32_t sign) {
  // Surrogates and values beyond 0x10FFFF have no valid UTF-8 form, so they are written as U+FFFD.
  if (sign > 0x10FFFF || (sign >= 0xD800 && sign < 0xE000)) sign = kReplacement;
  auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (sign < 0x80) {
    add(sign);
  } else if (sign < 0x800) {
    add(0xC0 | sign >> 6);
    add(0x80 | (sign & 0x3F));
  } else if (sign < 0x10000) {
    add(0xE0 | sign >> 12);
    add(0x80 | (sign >> 6 & 0x3F));
    add(0x80 | (sign & 0x3F));
  } else {
    add(0xF0 | sign >> 18);
    add(0x80 | (sign >> 12 & 0x3F));
    add(0x80 | (sign >> 6 & 0x3F));
    add(0x80 | (sign & 0x3F));
  }
}

std::u32string Decode(std::string_view text) {
  std::u32string signs;
  signs.reserve(text.size());
  for (size_t place = 0; place < text.size();) signs += Next(text, place);
  return signs;
}

std::string Encode(std::u32string_view signs) {
  std::string text;
  text.reserve(signs.size());
  for (char32_t sign : signs) Append(text, sign);
  return text;
}

std::string Encode(char32_t sign) { return Encode(std::u32string_view(&sign, 1)); }

size_t Count(std::string_view text) {
  size_t count = 0;
  for (size_t place = 0; place < text.size(); ++count) Next(text, place);
  return count;
}

bool IsValid(std::string_view text) {
  for (size_t place = 0; place < text.size();) {
    size_t start = place;
    // A replacement character that is part of the text itself takes three bytes and is fine.
    if (Next(text, place) == kReplacement && text.substr(start, place - start) != "\xEF\xBF\xBD")
      return false;
  }
  return true;
}

std::string Repaired(std::string_view text) {
  if (IsValid(text)) return std::string(text);
  return Changed(text, [](char32_t sign) { return sign; });
}

bool IsLetter(char32_t sign) {
  switch (CategoryOf(sign)) {
    case HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_MODIFIER_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_OTHER_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_TITLECASE_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER: return true;
    default: return false;
  }
}

bool IsWhiteSpace(char32_t sign) {
  if (sign < 0x80) return sign == ' ' || (sign >= '\t' && sign <= '\r');
  switch (CategoryOf(sign)) {
    case HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR: return true;
    // U+0085, next line, is a control character by category, so the cases above miss it.
    default: return sign == 0x85;
  }
}

// The end stays 0 until the first character that is not white space, since the place behind a
// character is at least 1. Text of white space alone gives an empty view. The result points into
// the given text and must not outlive it.
std::string_view Trimmed(std::string_view text) {
  size_t begin = 0, end = 0;
  for (size_t place = 0; place < text.size();) {
    size_t start = place;
    if (IsWhiteSpace(Next(text, place))) continue;
    if (end == 0) begin = start;
    end = place;
  }
  return text.substr(begin, end - begin);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  // Adding 1 skips the separator, and <= lets an empty part follow a separator at the end: "a,"
  // gives "a" and "". With no separator left, find returns npos and substr cuts the length to what
  // remains.
  for (size_t start = 0; start <= text.size(); start += parts.back().size() + 1)
    parts.push_back(text.substr(start, text.find(separator, start) - start));
  return parts;
}

bool IsRightToLeft(char32_t sign) {
  hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), sign);
  return hb_script_get_horizontal_direction(script) == HB_DIRECTION_RTL;
}

bool IsMark(char32_t sign) {
  switch (CategoryOf(sign)) {
    case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK: return true;
    default: return false;
  }
}

char32_t ToUpper(char32_t sign) {
  if (sign < 0x80) return sign >= 'a' && sign <= 'z' ? sign - 32 : sign;
  // One character maps to one, so ß, whose usual capital form is two letters, stays as it is.
  return static_cast<char32_t>(towupper_l(static_cast<wint_t>(sign), NeutralLocale()));
}

char32_t ToLower(char32_t sign) {
  if (sign < 0x80) return sign >= 'A' && sign <= 'Z' ? sign + 32 : sign;
  return static_cast<char32_t>(towlower_l(static_cast<wint_t>(sign), NeutralLocale()));
}

std::string ToUpper(std::string_view text) {
  return Changed(text, [](char32_t sign) { return ToUpper(sign); });
}

std::string ToLower(std::string_view text) {
  return Changed(text, [](char32_t sign) { return ToLower(sign); });
}

}  // namespace Utf8
