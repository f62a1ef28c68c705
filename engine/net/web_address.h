#pragma once

#include <optional>
#include <string>
#include <string_view>

// The parts of an address of the web; what it does not say is empty.
struct WebAddress {
  static constexpr int kMostRedirects = 5;  // in a row

  std::string scheme;  // in small letters
  std::string host, port, path, query;

  static std::optional<WebAddress> Read(const std::string& address);

  // Whether who answers at one address may send the game on to the other: to http and https only,
  // and never from https to http.
  static bool MayRedirect(const std::string& from, const std::string& to);

  // Letters that do not stay become %XX.
  static std::string Escaped(std::string_view text, bool (*stays)(char letter),
                             const char* digits = "0123456789ABCDEF");
};
