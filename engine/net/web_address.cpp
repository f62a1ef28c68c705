/*
 * Splits an address with libcurl's URL parser and copies the pieces into plain strings, so no curl
 * memory outlives Read. The redirect rule parses both addresses this way and refuses if either
 * cannot be read.
 */
#include "engine/net/web_address.h"

#include <curl/curl.h>

#include <memory>

std::optional<WebAddress> WebAddress::Read(const std::string& address) {
  std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), &curl_url_cleanup);
  if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(),
                   CURLU_NON_SUPPORT_SCHEME | CURLU_PATH_AS_IS) != CURLUE_OK)
    return std::nullopt;
  auto part = [&url](CURLUPart which) {
    char* text = nullptr;
    curl_url_get(url.get(), which, &text, 0);
    std::string copy = text ? text : "";
    curl_free(text);
    return copy;
  };
  return WebAddress{part(CURLUPART_SCHEME), part(CURLUPART_HOST), part(CURLUPART_PORT),
                    part(CURLUPART_PATH), part(CURLUPART_QUERY)};
}

bool WebAddress::MayRedirect(const std::string& from, const std::string& to) {
  std::optional<WebAddress> here = Read(from), there = Read(to);
  return here && there &&
         (there->scheme == "https" || (there->scheme == "http" && here->scheme != "https"));
}

std::string WebAddress::Escaped(std::string_view text, bool (*stays)(char), const char* digits) {
  std::string escaped;
  for (char letter : text) {
    // A plain char may be negative and would then index outside the digits. The byte 0xE9 gives 14
    // and 9, so it becomes %E9.
    auto code = static_cast<unsigned char>(letter);
    if (stays(letter))
      escaped += letter;
    else
      escaped += {'%', digits[code >> 4], digits[code & 15]};
  }
  return escaped;
}
