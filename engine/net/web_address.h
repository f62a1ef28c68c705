#pragma once

#include <optional>
#include <string>
#include <string_view>

// The parts of a web address; missing parts are empty.
struct WebAddress {
  static constexpr int kMostRedirects = 5;  // in a row

  std::string scheme;  // in small letters
  std::string host, port, path, query;

  static std::optional<WebAddress> Read(const std::string& address);

  // Whether a server may redirect the game from one address to the other: to http and https only,
  // and never from https to http.
  static bool MayRedirect(const std::string& from, const std::string& to);

  // Replaces every character for which `stays` returns false by %XX.
  static std::string Escaped(std::string_view text, bool (*stays)(char letter),
                             const char* digits = "0123456789ABCDEF");
};
