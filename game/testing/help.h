#pragma once

#include <cstdio>
#include <string_view>

namespace Game {

// Prints the text if a program was called with --help.
inline bool PrintsHelp(int count, char** words, const char* text) {
  if (count < 2 || std::string_view(words[1]) != "--help") return false;
  std::fputs(text, stdout);
  return true;
}

}  // namespace Game
