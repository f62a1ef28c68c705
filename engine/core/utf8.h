#pragma once

#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8. Broken bytes read as U+FFFD, the replacement character.
namespace Utf8 {

constexpr char32_t kReplacement = 0xFFFD;

// Returns the character at a place and moves the place behind it. The place must lie before the
// text's end.
char32_t Next(std::string_view text, size_t& place);
void Append(std::string& text, char32_t sign);

std::u32string Decode(std::string_view text);
std::string Encode(std::u32string_view signs);
std::string Encode(char32_t sign);
size_t Count(std::string_view text);  // characters, not bytes
bool IsValid(std::string_view text);
std::string Repaired(std::string_view text);  // broken bytes become replacement characters

std::string_view Trimmed(std::string_view text);  // without white space around it
// "a,b" is two parts; an empty text is one.
std::vector<std::string_view> Split(std::string_view text, char separator);

bool IsLetter(char32_t sign);  // of any script
bool IsWhiteSpace(char32_t sign);
bool IsRightToLeft(char32_t sign);  // by its script: Hebrew, Arabic and their like
bool IsMark(char32_t sign);         // an accent or the like, drawn on the character before it
char32_t ToUpper(char32_t sign);
char32_t ToLower(char32_t sign);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

}  // namespace Utf8
