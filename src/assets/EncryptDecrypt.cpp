#include "assets/EncryptDecrypt.h"

#include "assets/AssetConfigController.h"
#include "engine/core/Bytes.h"
#include "sdk/ciphers/Aes.h"

namespace EncryptDecrypt {

std::string Encrypt(std::string_view text) {
  return text.empty() ? "" : ToBase64(Aes::Encrypt(Aes::ECB, AssetConfigController::Instance().TextKey, "", text));
}

std::string Decrypt(std::string_view text) {
  return text.empty() ? "" : Aes::Decrypt(Aes::ECB, AssetConfigController::Instance().TextKey, "", FromBase64(text));
}

}  // namespace EncryptDecrypt
