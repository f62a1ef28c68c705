#pragma once

#include <sstream>
#include <string>

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"

// The operations of ParlexDebug::Development. In release builds the whole call is gone, and its
// arguments are not evaluated:
//   PARLEX_DEBUG(LogWarning("Pool", "full", Color{0, 1, 0, 1}));
//   PARLEX_DEBUG(LogCaller());
#define PARLEX_DEBUG(...) DEVELOPMENT_ONLY(::Parlex::ParlexDebug::Development::__VA_ARGS__)

namespace Parlex {

// A library's messages at each level, worded by its GetLog. Log<T>(message) takes the name of T as
// its header.
template <class Library>
class LeveledLog {
 public:
  template <class T = void, class... Args>
  static void Log(const Args&... args) {
    ::Log::Info(Text<T>(args...));
  }
  template <class T = void, class... Args>
  static void LogWarning(const Args&... args) {
    ::Log::Warning(Text<T>(args...));
  }
  template <class T = void, class... Args>
  static void LogError(const Args&... args) {
    ::Log::Error(Text<T>(args...));
  }

 private:
  template <class T, class... Args>
  static std::string Text(const Args&... args) {
    if constexpr (std::is_void_v<T>)
      return Library::GetLog(args...);
    else
      return Library::GetLog(FieldTypeName<T>(), args...);
  }
};

// Messages with coloured headers. White colours nothing, except in GetCallerLog.
class ParlexDebug {
 public:
  // Where a call is in the code. (Clang 14, which many editors use, lacks std::source_location.)
  struct Place {
    const char* file;
    int line;
    const char* function;
    static Place Current(const char* file = __builtin_FILE(), int line = __builtin_LINE(),
                         const char* function = __builtin_FUNCTION()) {
      return {file, line, function};
    }
  };

  template <class Message>
  static std::string GetLog(const Message& message, const Color& color = Color::White) {
    return Coloured(TextOf(message), color);
  }
  template <class Header, class Message>
  requires(!std::is_same_v<Message, Color>) static std::string
      GetLog(const Header& header, const Message& message, const Color& color = Color::White) {
    return "[" + Coloured(TextOf(header), color) + "] " + TextOf(message);
  }
  static std::string GetCallerLog(const Place& place, const Color& color = Color::White);

  template <class... Args>
  static void LogRuntime(const Args&... args) {
    Log::Info(GetLog(args...));
  }
  static void LogCallerAlways(const Color& color = Color::White, Place place = Place::Current()) {
    Log::Info(GetCallerLog(place, color));
  }
  static void LogWarningCallerAlways(const Color& color = Color::White,
                                     Place place = Place::Current()) {
    Log::Warning(GetCallerLog(place, color));
  }
  static void LogErrorCallerAlways(const Color& color = Color::White,
                                   Place place = Place::Current()) {
    Log::Error(GetCallerLog(place, color));
  }

  // Called through PARLEX_DEBUG.
  class Development : public LeveledLog<ParlexDebug> {
   public:
    static void LogCaller(const Color& color = Color::White, Place place = Place::Current()) {
      LogCallerAlways(color, place);
    }
    static void LogWarningCaller(const Color& color = Color::White,
                                 Place place = Place::Current()) {
      LogWarningCallerAlways(color, place);
    }
    static void LogErrorCaller(const Color& color = Color::White, Place place = Place::Current()) {
      LogErrorCallerAlways(color, place);
    }
  };

 private:
  static std::string Coloured(std::string text, const Color& color);
  template <class T>
  static std::string TextOf(const T& value) {
    if constexpr (std::is_floating_point_v<T>) {
      return NumberText::Shortest(value);
    } else {
      std::ostringstream text;
      text.imbue(std::locale::classic());
      text << value;
      return text.str();
    }
  }
};

}  // namespace Parlex
