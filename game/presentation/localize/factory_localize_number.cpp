/*
 * Turns amounts into short texts and swaps the unit letter for the player's own. CompactRounded,
 * Format and CompactVN first make a text in plain letters; LocalizeUnit then splits off the
 * letters at its end and looks them up among BaseUnits. The translated units are cached for one
 * locale code and read again when the code changes. The value goes along with the text, because
 * its size decides whether the unit is translated.
 */
#include "game/presentation/localize/factory_localize_number.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/core/maths.h"
#include "engine/core/run_static.h"
#include "engine/core/utf8.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {
namespace {

// The texts of the units in the language they were read for.
struct UnitTexts {
  // Without a value until the first fill, which is unequal even to the empty code of no selected
  // locale.
  std::optional<std::string> locale;
  std::array<std::string, Factory_Localize_Number::BaseUnits.size()> texts;
};
RunStatic<UnitTexts> s_units;

void EnsureCache() {
  std::string code = Factory_Localize::CurrentLocaleCode();
  if (s_units->locale == code) return;
  // Starts at 1, so the text of unit 0 stays empty and LocalizeUnit leaves such a number as it is.
  for (size_t i = 1; i < s_units->texts.size(); ++i)
    s_units->texts[i] =
        Factory_Localize::Get("UNIT_" + std::string(Factory_Localize_Number::BaseUnits[i]));
  s_units->locale = std::move(code);
}

struct Ending {
  size_t start;  // where the letters at the text's end begin
  int letters = 0;
};
// Each non-letter resets the result, so the run of letters at the very end remains. "1.5K" gives
// start 3 and 1 letter, "12" gives start 2 and 0 letters.
Ending LettersAtEnd(std::string_view text) {
  Ending ending{text.size()};
  for (size_t place = 0; place < text.size();) {
    size_t start = place;
    if (!Utf8::IsLetter(Utf8::Next(text, place)))
      ending = {text.size()};
    else if (ending.letters++ == 0)
      ending.start = start;
  }
  return ending;
}

}  // namespace

std::string Factory_Localize_Number::CompactRounded(double value, int decimalDigits) {
  return LocalizeUnit(FormatCompactRounded(value, decimalDigits), value);
}

std::string Factory_Localize_Number::Format(double value, int decimalDigits) {
  return LocalizeUnit(UtilsNumber::Format(value, decimalDigits), value);
}

std::string Factory_Localize_Number::CompactVN(double value, int decimalDigits) {
  return LocalizeUnit(UtilsNumber::FormatVN(value, decimalDigits), value);
}

// Rounding comes last, so 999999 is "1000K".
std::string Factory_Localize_Number::FormatCompactRounded(double value, int decimalDigits) {
  // The test sees the value before rounding, so 999.6 gives "1000" without a unit.
  if (std::abs(value) < 1000) return NumberText::Format(RoundToEven(value), "0");
  decimalDigits = std::max(decimalDigits, 0);
  int unit = 0;
  constexpr int last = static_cast<int>(BaseUnits.size()) - 1;
  for (; std::abs(value) >= 1000 && unit < last; ++unit) value /= 1000;
  // Still too large after the last base unit: the divisions are undone and the other formatter
  // gets the full value.
  if (std::abs(value) >= 1000)
    return UtilsNumber::FormatVN_CompactRounded(value * PowThousand(unit), decimalDigits);
  return NumberText::WithDecimals(value, decimalDigits) + UtilsNumber::UnitOf(unit);
}

std::string Factory_Localize_Number::LocalizeUnit(const std::string& compact, double value) {
  // The letters of an infinite or NaN text must not be taken for a unit.
  if (!std::isfinite(value)) return compact;
  if (std::abs(value) < EXTENDED_SUFFIX_MIN_VALUE) return LocalizeUnit(compact);
  size_t unit = LettersAtEnd(compact).start;
  return compact.substr(0, unit) + Utf8::ToLower(std::string_view(compact).substr(unit));
}

std::string Factory_Localize_Number::LocalizeUnit(const std::string& compact) {
  Ending ending = LettersAtEnd(compact);
  if (ending.letters != 1) return compact;
  // Compared in capitals, so "12k" and "12K" get the same text.
  auto unit =
      std::ranges::find(BaseUnits, Utf8::ToUpper(std::string_view(compact).substr(ending.start)));
  if (unit == BaseUnits.end()) return compact;
  EnsureCache();
  const std::string& text = s_units->texts[static_cast<size_t>(unit - BaseUnits.begin())];
  return text.empty() ? compact : compact.substr(0, ending.start) + text;
}

double Factory_Localize_Number::PowThousand(int times) {
  double power = 1;
  for (; times > 0; --times) power *= 1000;
  return power;
}

}  // namespace Game
