#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

class Object;

enum class LogLevel { Info, Warning, Error };

struct LogLine {
  LogLevel level;
  std::string text;     // with its colour tags
  std::string context;  // path of the object it is about, may be empty
};

// The game's log: UTF-8 lines on standard error, colour tags (<color=#RRGGBB>..</color>)
// shown as terminal colours. Can be called from any thread.
class Log {
 public:
  static void Info(std::string_view text, const Object* about = nullptr);
  static void Warning(std::string_view text, const Object* about = nullptr);
  static void Error(std::string_view text, const Object* about = nullptr);
  static void Write(LogLevel level, std::string_view text, std::string context);

  static std::vector<LogLine> Last(size_t count);  // for the debug panel

  // Sees every line, whatever thread wrote it. One listener at a time; none clears it.
  static void SetListener(std::function<void(const LogLine&)> listener);
  // How an object is named in the log; engine/scene supplies its path in the tree.
  static void SetNamer(std::string (*namer)(const Object&));
};

// Calls a hook or a listener. What it throws is logged, and the caller goes on.
template <class Call>
void Guarded(const Object* about, Call&& call) {
  try {
    call();
  } catch (const std::exception& error) {
    Log::Error(error.what(), about);
  } catch (...) {
    Log::Error("something unknown was thrown", about);
  }
}

// Calls that vanish from release builds together with their arguments.
#ifdef NDEBUG
#define DEVELOPMENT_ONLY(...) ((void)0)
#else
#define DEVELOPMENT_ONLY(...) __VA_ARGS__
#endif
