/*
 * Checks the UTF-8 functions on broken bytes, on characters of several scripts and on splitting
 * and trimming, with the expected results written out.
 */
#include "engine/core/utf8.h"

#include <gtest/gtest.h>

namespace {

TEST(Utf8, BrokenBytesBecomeReplacementCharacters) {
  struct Case {
    std::string text, repaired;
  };
  const std::string sign = "\xEF\xBF\xBD";
  for (const auto& [text, repaired] : std::initializer_list<Case>{
           {"a\xE1\xBA\xBF z", "aế z"},
           {"\xF0\x9F\x98\x80", "😀"},
           {"a\xE1\xBA", "a" + sign},  // cut off
           {"\xE1\xBAz", sign + "z"},
           {"\xC0\xAF", sign + sign},             // overlong
           {"\xED\xA0\x80", sign + sign + sign},  // half of a surrogate pair
           {"\xF4\x90\x80\x80", sign + sign + sign + sign},
           {"\x80", sign},
           {sign, sign}}) {
    EXPECT_EQ(Utf8::Repaired(text), repaired);
    // Repaired leaves valid text alone, so a text is valid exactly when it equals its repaired
    // form. A genuine U+FFFD, the last case, counts as valid.
    EXPECT_EQ(Utf8::IsValid(text), text == repaired);
    EXPECT_EQ(Utf8::Encode(Utf8::Decode(text)), repaired);
  }
  EXPECT_EQ(Utf8::Count("ế😀"), 2u);
  EXPECT_EQ(Utf8::Encode(char32_t{0xD800}), sign);
}

TEST(Utf8, KindsOfCharacters) {
  // The loop also visits the literal's closing zero, which is no letter; hence the comparison
  // instead of a plain true.
  for (char32_t letter : U"aZßếЖ字あש한") EXPECT_EQ(Utf8::IsLetter(letter), letter != 0);
  for (char32_t other : U"1 ٣-_∞😀") EXPECT_FALSE(Utf8::IsLetter(other));
  EXPECT_TRUE(Utf8::IsRightToLeft(U'ש'));
  EXPECT_TRUE(Utf8::IsRightToLeft(U'م'));
  EXPECT_FALSE(Utf8::IsRightToLeft(U'a'));
  EXPECT_TRUE(Utf8::IsWhiteSpace(0x3000));
  EXPECT_EQ(Utf8::ToUpper(std::string_view("ếжß1a")), "ẾЖß1A");
  EXPECT_EQ(Utf8::ToLower(std::string_view("ẾЖİI")), "ếжii");
}

TEST(Utf8, PartsOfATextWithoutTheWhiteSpaceAroundThem) {
  std::vector<std::string_view> parts = Utf8::Split(" a b ,,\u3000ế\t", ',');
  for (std::string_view& part : parts) part = Utf8::Trimmed(part);
  EXPECT_EQ(parts, (std::vector<std::string_view>{"a b", "", "ế"}));
  EXPECT_EQ(Utf8::Split("", ',').size(), 1u);
}

}  // namespace
