/*
 * Picks the locale at the start and fetches texts in it. A start hook waits until the locales are
 * ready, then selects the saved code, or detects one from the device and saves it. After that, Get
 * reads from a single table, puts the key in place of a missing text and marks Arabic as
 * right-to-left before the caller shows it. The selected locale itself lives in Locales, and no
 * copy of it is kept here.
 */
#include "game/presentation/localize/factory_localize.h"

#include <algorithm>
#include <optional>

#include "engine/core/utf8.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/text/text.h"
#include "game/presentation/localize/data_localize.h"

namespace Game {
namespace {

constexpr char kTable[] = "LOCALIZE";

// "es" for "es-MX".
std::string LanguageOf(std::string_view code) {
  // Without a hyphen, find gives npos and substr takes the whole code, so "EN" becomes "en".
  return Utf8::ToLower(code.substr(0, code.find('-')));
}

bool IsArabic(std::string_view code) { return LanguageOf(code) == "ar"; }

// "English (United States)" without the part in brackets.
std::string BeforeBracket(std::string name) {
  // Without a bracket, find gives npos, the largest size_t, and min keeps the full length.
  name.resize(std::min(name.find('('), name.size()));
  while (!name.empty() && name.back() == ' ') name.pop_back();
  return name;
}

// The part inside a tag that wraps the whole text: <color=#FF0000>...</color>. Two tags of the same
// name side by side don't count as one.
struct Span {
  size_t start, end;
};
// For "<b>Hi</b>", opening is "<b", closing is "</b>" and the span runs from 3 to 5.
std::optional<Span> FindWrapped(std::string_view text) {
  size_t nameEnd = text.find_first_of("=>");
  if (!text.starts_with('<') || nameEnd == text.npos || nameEnd < 2) return std::nullopt;
  const std::string opening(text.substr(0, nameEnd));
  const std::string closing = "</" + opening.substr(1) + ">";
  const size_t start = text.find('>') + 1;
  int depth = 1;
  for (size_t at = text.find('<', start); at != text.npos; at = text.find('<', at + 1)) {
    std::string_view rest = text.substr(at);
    // The character after the name is checked too, so that <br> inside <b> doesn't raise the
    // depth.
    if (rest.starts_with(opening + ">") || rest.starts_with(opening + "=")) ++depth;
    if (!rest.starts_with(closing) || --depth > 0) continue;
    // More text after the closing tag means that the tag covers just a part: "<b>A</b> B" gives
    // none.
    return rest.size() == closing.size() ? std::optional(Span{start, at}) : std::nullopt;
  }
  return std::nullopt;
}

// Even the first scene is in the player's language.
const StartHook s_takesLanguage(StartMoment::BeforeFirstScene,
                                &Factory_Localize::EnsureLocaleInitialized);

}  // namespace

void Factory_Localize::EnsureLocaleInitialized() {
  Locales::WhenReady(nullptr, &Factory_Localize::ApplyInitialLocale);
}

void Factory_Localize::ApplyInitialLocale() {
  const std::string& saved = Data_Localize::LocaleCode().Value();
  // A detected code is saved as well, so later starts keep it even when the device's language has
  // changed.
  if (saved.empty())
    SetLocaleAndSave(DetectSystemLocaleCode());
  else
    SetLocale(saved);
}

// The exact code wins, then the first available locale of the same language, then "en". A device
// set to "es-MX" gets "es-ES" if that is the one Spanish locale.
std::string Factory_Localize::DetectSystemLocaleCode() {
  const std::string& device = DeviceInfo::Facts().language;
  if (Locales::Find(device)) return device;
  auto sameLanguage = [&](const Locale& locale) {
    return LanguageOf(locale.code) == LanguageOf(device);
  };
  auto found = std::ranges::find_if(Locales::Available(), sameLanguage);
  return found == Locales::Available().end() ? "en" : found->code;
}

void Factory_Localize::SetLocale(const std::string& code) { Locales::Select(code); }
void Factory_Localize::SetLocaleAndSave(const std::string& code) {
  SetLocale(code);
  Data_Localize::LocaleCode().SetValue(code);
}

const Locale* Factory_Localize::CurrentLocale() { return Locales::Selected(); }
std::string Factory_Localize::CurrentLocaleCode() {
  const Locale* locale = CurrentLocale();
  return locale ? locale->code : "";
}
std::string Factory_Localize::CurrentLocaleDisplayName() { return GetDisplayName(CurrentLocale()); }

std::string Factory_Localize::GetDisplayName(const Locale* locale) {
  if (!locale) return "";
  return locale->englishName.empty() ? locale->code : BeforeBracket(locale->englishName);
}
std::string Factory_Localize::GetDisplayName(const std::string& code) {
  return GetDisplayName(Locales::Find(code));
}

// An unknown code, or a locale without a native name, shows the code. Whether to mark Arabic
// depends on the argument and not on the selected locale, so a list of languages can show Arabic
// correctly while the game is in English.
std::string Factory_Localize::GetNativeName(const std::string& code) {
  const Locale* locale = Locales::Find(code);
  const std::string& name = locale && !locale->nativeName.empty() ? locale->nativeName : code;
  return IsArabic(code) ? ShapeArabic(name) : name;
}

std::string Factory_Localize::Get(const std::string& key) { return Get(key, {}); }

std::string Factory_Localize::Get(const std::string& key,
                                  const std::vector<TextArgument>& arguments) {
  if (key.empty()) return "";
  std::string text = Locales::Get(kTable, key, arguments);
  return FixArabicIfNeeded(text.empty() ? key : text);
}

std::string Factory_Localize::GetSource(const std::string& key, const std::string& code) {
  return key.empty() || !Locales::Find(code) ? "" : Locales::Get(kTable, key, {}, code);
}

std::string Factory_Localize::FixArabicIfNeeded(const std::string& text) {
  const Locale* locale = CurrentLocale();
  if (text.empty() || !locale || !IsArabic(locale->code)) return text;
  // The wrapping tag stays outside the marking: "<b>X</b>" becomes "<b>", the enclosed X and
  // "</b>".
  if (std::optional<Span> inner = FindWrapped(text))
    return text.substr(0, inner->start) +
           ShapeArabic(text.substr(inner->start, inner->end - inner->start)) +
           text.substr(inner->end);
  return ShapeArabic(text);
}

// The text renderer joins and orders the letters; it only has to know which part is Arabic.
std::string Factory_Localize::ShapeArabic(const std::string& text) {
  return EncloseRightToLeft(text);
}

}  // namespace Game
