#pragma once

#include <algorithm>
#include <cstdio>
#include <string_view>

namespace Game {

// Prints the text if --help is among a program's options.
inline bool PrintsHelp(int count, char** words, const char* text) {
  if (std::find(words, words + count, std::string_view("--help")) == words + count) return false;
  std::fputs(text, stdout);
  return true;
}

}  // namespace Game
