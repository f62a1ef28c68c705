#include "engine/core/log.h"

#include <cstdio>
#include <deque>
#include <mutex>

#include <unistd.h>

namespace {

constexpr size_t kKeptLines = 500;

struct State {
  std::recursive_mutex lock;
  std::deque<LogLine> lines;
  std::function<void(const LogLine&)> listener;
  std::string (*namer)(const Object&) = nullptr;
};
State& state = *new State;

// "<color=#ff8800>text</color>" becomes a terminal colour, or nothing when no terminal reads.
std::string WithoutColourTags(const std::string& text, bool terminal) {
  std::string out;
  for (size_t i = 0; i < text.size();) {
    unsigned red, green, blue;
    size_t end = text.find('>', i);
    if (text.compare(i, 8, "<color=#") == 0 && end != std::string::npos &&
        std::sscanf(text.c_str() + i + 8, "%2x%2x%2x", &red, &green, &blue) == 3) {
      if (terminal) {
        char code[32];
        std::snprintf(code, sizeof code, "\x1b[38;2;%u;%u;%um", red, green, blue);
        out += code;
      }
      i = end + 1;
    } else if (text.compare(i, 8, "</color>") == 0) {
      if (terminal) out += "\x1b[0m";
      i += 8;
    } else {
      out += text[i++];
    }
  }
  return out;
}

}  // namespace

void Log::Write(LogLevel level, std::string_view text, std::string context) {
  static const bool terminal = isatty(STDERR_FILENO);
  static constexpr const char* kNames[] = {"info", "warning", "error"};
  std::lock_guard guard(state.lock);
  LogLine line{level, std::string(text), std::move(context)};
  std::string shown = WithoutColourTags(line.text, terminal);
  const char* name = kNames[static_cast<int>(level)];
  if (line.context.empty())
    std::fprintf(stderr, "%s: %s\n", name, shown.c_str());
  else
    std::fprintf(stderr, "%s: %s (%s)\n", name, shown.c_str(), line.context.c_str());
  state.lines.push_back(line);
  if (state.lines.size() > kKeptLines) state.lines.pop_front();
  if (state.listener) state.listener(line);
}

static void WriteAbout(LogLevel level, std::string_view text, const Object* about) {
  Log::Write(level, text, about && state.namer ? state.namer(*about) : "");
}

void Log::Info(std::string_view text, const Object* about) {
  WriteAbout(LogLevel::Info, text, about);
}
void Log::Warning(std::string_view text, const Object* about) {
  WriteAbout(LogLevel::Warning, text, about);
}
void Log::Error(std::string_view text, const Object* about) {
  WriteAbout(LogLevel::Error, text, about);
}

std::vector<LogLine> Log::Last(size_t count) {
  std::lock_guard guard(state.lock);
  size_t skip = state.lines.size() > count ? state.lines.size() - count : 0;
  return {state.lines.begin() + static_cast<std::ptrdiff_t>(skip), state.lines.end()};
}

void Log::SetListener(std::function<void(const LogLine&)> listener) {
  std::lock_guard guard(state.lock);
  state.listener = std::move(listener);
}

void Log::SetNamer(std::string (*namer)(const Object&)) { state.namer = namer; }
