/*
 * Enciphers text into Base64 and deciphers it again. Both ways go through Run, and a flag tells it
 * the direction: Encrypt enciphers and then encodes, Decrypt decodes and then deciphers. The key
 * is derived on each call from preferencesKey, so a stored record stays readable only as long as
 * that setting keeps its value.
 */
#include "sdk/services/encrypt_utils.h"

#include <openssl/evp.h>

#include <memory>

#include "sdk/services/welkor_config.h"

namespace Welkor {

// Two-key Triple DES in ECB mode: outdated, but stored records use it.
static std::optional<std::string> Run(std::string_view bytes, bool enciphers) {
  Shared<WelkorConfig> config = WelkorConfig::CONFIG();
  std::string password = config ? config->preferencesKey : "";
  unsigned char key[EVP_MAX_MD_SIZE];
  // MD5 gives 16 bytes, which are the two 8-byte keys of the cipher.
  EVP_Digest(password.data(), password.size(), key, nullptr, EVP_md5(), nullptr);

  std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(EVP_CIPHER_CTX_new(),
                                                                    &EVP_CIPHER_CTX_free);
  // Padding makes the enciphered text up to one block longer than the input.
  std::string result(bytes.size() + EVP_MAX_BLOCK_LENGTH, '\0');
  auto* out = reinterpret_cast<unsigned char*>(result.data());
  int length = 0, rest = 0;
  bool isDone = EVP_CipherInit_ex(cipher.get(), EVP_des_ede(), nullptr, key, nullptr, enciphers) &&
                EVP_CipherUpdate(cipher.get(), out, &length,
                                 reinterpret_cast<const unsigned char*>(bytes.data()),
                                 static_cast<int>(bytes.size())) &&
                EVP_CipherFinal_ex(cipher.get(), out + length, &rest);
  if (!isDone) return std::nullopt;
  result.resize(static_cast<size_t>(length + rest));
  return result;
}

std::string EncryptUtils::Encrypt(std::string_view text) {
  std::string bytes = Run(text, true).value_or("");
  // 3 bytes become 4 characters, and the encoder adds a closing zero: 8 bytes need 12 + 1, and 8 /
  // 3 * 4 + 5 = 13.
  std::string cipher(bytes.size() / 3 * 4 + 5, '\0');
  int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(cipher.data()),
                               reinterpret_cast<const unsigned char*>(bytes.data()),
                               static_cast<int>(bytes.size()));
  cipher.resize(static_cast<size_t>(length));
  return cipher;
}

std::optional<std::string> EncryptUtils::Decrypt(std::string_view cipher) {
  std::string bytes(cipher.size(), '\0');
  int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                               reinterpret_cast<const unsigned char*>(cipher.data()),
                               static_cast<int>(cipher.size()));
  if (length < 0) return std::nullopt;
  // The decoder counts the padding as bytes.
  size_t padding = cipher.ends_with("==") ? 2 : cipher.ends_with("=") ? 1 : 0;
  // 8 bytes come as 12 characters with one "=". The decoder reports 9, and 9 - 1 = 8 is again a
  // whole block, without which Run would fail.
  bytes.resize(static_cast<size_t>(length) - padding);
  return Run(bytes, false);
}

}  // namespace Welkor
