#include "library/sdk/AESUtils.h"

#include <openssl/rand.h>

#include "sdk/ConfigurationController.h"
#include "sdk/ciphers/Aes.h"

namespace AESUtils {

std::string AESEncrypt(std::string_view data) {
  std::string start(16, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(start.data()), 16) != 1) throw std::runtime_error("no random bytes");
  return Aes::Encrypt(Aes::CFB, ConfigurationController::Instance()._AesKey, start, start + std::string(data));
}

std::string AESDecryptBytes(std::string_view encrypted) {
  // Each block hangs on the enciphered one before it, so the first one serves as the start of the rest.
  if (encrypted.size() < 16) throw std::invalid_argument("the start is missing");
  auto key = ConfigurationController::Instance()._AesKey;
  return Aes::Decrypt(Aes::CFB, key, encrypted.substr(0, 16), encrypted.substr(16), false);
}

std::string AESDecrypt(std::string_view encrypted) {
  auto text = AESDecryptBytes(encrypted);
  auto filling = text.empty() ? 0u : static_cast<unsigned char>(text.back());
  if (filling == 0 || filling > 16 || filling > text.size()) throw std::invalid_argument("the text is damaged");
  text.erase(text.size() - filling);
  return text;
}

}  // namespace AESUtils
