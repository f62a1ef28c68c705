#include "game/presentation/localize/factory_localize_number.h"

#include "base/ui/numbers/utils_number.h"
#include "engine/core/maths.h"
#include "engine/core/utf8.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {
namespace {

constexpr double kBeyondNamedUnits = 1e15;

// How many bytes the letters at the end take, and how many letters they are.
std::pair<size_t, size_t> LettersAtEnd(const std::string& text) {
  std::u32string signs = Utf8::Decode(text);
  size_t count = 0;
  while (count < signs.size() && Utf8::IsLetter(signs[signs.size() - 1 - count])) ++count;
  return {Utf8::Encode(std::u32string_view(signs).substr(signs.size() - count)).size(), count};
}

// K, M, B and T in the player's language; further units in lower case.
std::string LocalizeUnit(const std::string& text, double value) {
  auto [length, count] = LettersAtEnd(text);
  if (count == 0) return text;
  std::string number = text.substr(0, text.size() - length), unit = text.substr(number.size());
  if (std::abs(value) >= kBeyondNamedUnits) return number + Utf8::ToLower(unit);
  std::string upper = Utf8::ToUpper(unit);
  if (upper != "K" && upper != "M" && upper != "B" && upper != "T") return text;
  std::string localized = Factory_Localize::Get("UNIT_" + upper);
  return localized.empty() ? text : number + localized;
}

std::string FormatCompactRounded(double value, int decimals) {
  if (std::abs(value) < 1000) return NumberText::Format(RoundToEven(value), "0");
  decimals = std::max(0, decimals);
  if (std::abs(value) >= kBeyondNamedUnits)
    return UtilsNumber::FormatVN_CompactRounded(value, decimals);
  size_t unit = 0;
  for (; std::abs(value) >= 1000 && unit + 1 < UtilsNumber::BaseUnits.size(); ++unit) value /= 1000;
  return NumberText::WithDecimals(value, decimals) + std::string(UtilsNumber::BaseUnits[unit]);
}

}  // namespace

std::string Factory_Localize_Number::CompactRounded(double value, int decimals) {
  return LocalizeUnit(FormatCompactRounded(value, decimals), value);
}

std::string Factory_Localize_Number::Format(double value, int decimals) {
  return LocalizeUnit(UtilsNumber::Format(value, decimals), value);
}

}  // namespace Game
