#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/event.h"

struct Locale {
  std::string code;         // "ja-JP"
  std::string englishName;  // of the language and region: "Japanese (Japan)"
  std::string nativeName;   // "日本語 (日本)"
  std::string fallback;     // the code of the locale that helps out first; may be empty
};

// A value that a text shows at a {0} or {0:N2}.
class TextArgument {
 public:
  TextArgument(std::string text) : _value(std::move(text)) {}
  TextArgument(std::string_view text) : _value(std::string(text)) {}
  TextArgument(const char* text) : _value(std::string(text)) {}
  template <std::integral T>
  TextArgument(T number) : _value(static_cast<int64_t>(number)) {}
  TextArgument(float number) : _value(number) {}
  TextArgument(double number) : _value(number) {}

  std::string ToText(std::string_view format) const;

 private:
  std::variant<std::string, int64_t, float, double> _value;
};

// The languages of the game and the texts in them, from text/locales.json and one file a locale.
class Locales {
 public:
  static const std::vector<Locale>& Available();  // in their order
  static const Locale* Find(std::string_view code);

  static bool IsReady();  // always: asking reads the texts
  // Calls the function at once.
  static void WhenReady(Object* owner, std::function<void()> call);

  static const Locale* Selected();
  static void Select(std::string_view code);  // an unknown code changes nothing
  static Event<>& SelectedChanged();          // reaches created components, inactive ones too

  // The text of a key, from the selected locale or the one given; where that has none, from its
  // fallback, then English. Empty when no locale has it. {n} and {n:format} are filled in; without
  // arguments a {0} stays as it is.
  static std::string Get(std::string_view table, std::string_view key,
                         const std::vector<TextArgument>& arguments = {},
                         std::string_view code = {});
  static std::string Fill(std::string_view pattern, const std::vector<TextArgument>& arguments);
};
