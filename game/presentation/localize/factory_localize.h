#pragma once

#include "engine/text/locales.h"

namespace Game {

// The game's texts in the player's language.
class Factory_Localize {
 public:
  // Selects the saved language, or at the very first start that of the system.
  static void EnsureLocaleInitialized();
  static void ApplyInitialLocale();
  static std::string DetectSystemLocaleCode();
  static void SetLocale(const std::string& code);  // an unknown code changes nothing
  static void SetLocaleAndSave(const std::string& code);

  static const Locale* CurrentLocale();
  static std::string CurrentLocaleCode();  // empty when none is selected
  static std::string CurrentLocaleDisplayName();
  static std::string GetDisplayName(const Locale* locale);  // in English
  static std::string GetDisplayName(const std::string& code);
  static std::string GetNativeName(const std::string& code);

  // Returns the key itself when there is no text.
  static std::string Get(const std::string& key);
  static std::string Get(const std::string& key, const std::vector<TextArgument>& arguments);
  // Returns the text as another language has it; empty when there is none.
  static std::string GetSource(const std::string& key, const std::string& code);

  static std::string FixArabicIfNeeded(const std::string& text);
  static std::string ShapeArabic(const std::string& text);
};

}  // namespace Game
