#include "assets/EncryptDecrypt.h"

#include "assets/AssetConfigController.h"
#include "engine/core/Bytes.h"
#include "sdk/ciphers/Aes.h"

namespace EncryptDecrypt {

std::string Encrypt(std::string_view text) { return Encrypt(text, AssetConfigController::Instance().TextKey); }

std::string Encrypt(std::string_view text, std::string_view key) {
  return text.empty() ? "" : ToBase64(Aes::Encrypt(Aes::ECB, key, "", text));
}

std::string Decrypt(std::string_view text) {
  return text.empty() ? "" : Aes::Decrypt(Aes::ECB, AssetConfigController::Instance().TextKey, "", FromBase64(text));
}

}  // namespace EncryptDecrypt
