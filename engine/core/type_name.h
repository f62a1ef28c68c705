#pragma once

#include <string_view>

// The name of a type as written in the code, also when it is only declared.
template <class T>
constexpr std::string_view TypeNameOf() {
  std::string_view text = __PRETTY_FUNCTION__;
  size_t begin = text.find("T = ") + 4;
  return text.substr(begin, text.find_first_of(";]", begin) - begin);
}
