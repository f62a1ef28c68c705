#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Welkor {

// Enciphers the services' own records with the key of the settings. The same text always gives the
// same cipher, which is Base64.
class EncryptUtils {
 public:
  static std::string Encrypt(std::string_view text);
  static std::optional<std::string> Decrypt(std::string_view cipher);  // none: not one of ours
};

}  // namespace Welkor
