/*
 * Writes each line to standard error, keeps the newest ones in memory and hands each to the
 * listener, if one is set. Info, Warning and Error go through WriteAbout, which turns the object
 * into a name, and on to Write, which does the rest under one lock. That lock keeps output, kept
 * lines and listener calls in the same order across threads.
 */
#include "engine/core/log.h"

#include <charconv>
#include <cstdio>
#include <deque>
#include <mutex>

#include <unistd.h>

#include "engine/core/utf8.h"

namespace {

constexpr size_t kKeptLines = 500;

struct State {
  // Recursive because Write holds it while it calls the listener, and the listener may itself log
  // or call Last on the same thread.
  std::recursive_mutex lock;
  std::deque<LogLine> lines;
  std::function<void(const LogLine&)> listener;
  std::string (*namer)(const Object&) = nullptr;
};
// Made by the first call: classes that register may log before main() starts.
State& LogState() {
  // Never deleted, so destructors that run at exit can still log.
  static State& state = *new State;
  return state;
}

// The length of the "<color=#RRGGBB>" tag at the start of the text, with or without an opacity; 0
// for none.
size_t ColourTag(std::string_view text, unsigned& colour) {
  // The closing bracket is at index 14 without an opacity and at 16 with one, so 17 characters are
  // enough to look at. The opacity is skipped, not read.
  size_t end = text.substr(0, 17).find('>');
  if (!text.starts_with("<color=#") || end == text.npos || end < 14) return 0;
  const char* digits = text.data() + 8;
  return std::from_chars(digits, digits + 6, colour, 16).ptr == digits + 6 ? end + 1 : 0;
}

// Colour tags become terminal colours, or disappear when the output is no terminal. All other
// control characters become blanks.
std::string ForTerminal(std::string_view text, bool terminal) {
  std::string out;
  for (size_t i = 0; i < text.size();) {
    unsigned colour = 0;
    if (size_t length = ColourTag(text.substr(i), colour)) {
      if (terminal)
        out += "\x1b[38;2;" + std::to_string(colour >> 16) + ";" +
               std::to_string(colour >> 8 & 255) + ";" + std::to_string(colour & 255) + "m";
      i += length;
    } else if (text.substr(i).starts_with("</color>")) {
      if (terminal) out += "\x1b[0m";
      i += 8;
    } else {
      char32_t sign = Utf8::Next(text, i);
      // Newlines stay. Tabs, escapes, DEL and the range 0x80 to 0x9F become blanks, so text cannot
      // send its own commands to the terminal.
      bool steers = sign != '\n' && (sign < 0x20 || (sign >= 0x7F && sign < 0xA0));
      Utf8::Append(out, steers ? U' ' : sign);
    }
  }
  return out;
}

}  // namespace

void Log::Write(LogLevel level, std::string_view text, std::string context) {
  static const bool terminal = isatty(STDERR_FILENO);
  static constexpr const char* kNames[] = {"info", "warning", "error"};
  State& state = LogState();
  std::lock_guard guard(state.lock);
  LogLine line{level, std::string(text), std::move(context)};
  std::string shown = line.context.empty() ? line.text : line.text + " (" + line.context + ")";
  shown = ForTerminal(shown, terminal);
  std::fprintf(stderr, "%s: %s\n", kNames[static_cast<int>(level)], shown.c_str());
  state.lines.push_back(line);
  if (state.lines.size() > kKeptLines) state.lines.pop_front();
  // Gets the local line, not the one in the deque: a listener that logs can push that one out.
  if (state.listener) state.listener(line);
}

static void WriteAbout(LogLevel level, std::string_view text, const Object* about) {
  auto* namer = LogState().namer;
  Log::Write(level, text, about && namer ? namer(*about) : "");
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
  State& state = LogState();
  std::lock_guard guard(state.lock);
  // Asking for more than is kept gives all lines, oldest first.
  size_t skip = state.lines.size() > count ? state.lines.size() - count : 0;
  return {state.lines.begin() + static_cast<std::ptrdiff_t>(skip), state.lines.end()};
}

void Log::SetListener(std::function<void(const LogLine&)> listener) {
  State& state = LogState();
  std::lock_guard guard(state.lock);
  state.listener = std::move(listener);
}

void Log::SetNamer(std::string (*namer)(const Object&)) { LogState().namer = namer; }
