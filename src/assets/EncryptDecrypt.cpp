/*
 * Enciphers and deciphers texts with AES in ECB mode, with Base64 around the bytes where text is
 * wanted. The functions that take no key use TextKey from the settings, which must therefore be
 * loaded before the first call.
 */
#include "assets/EncryptDecrypt.h"

#include "assets/AssetConfigController.h"
#include "engine/core/Bytes.h"
#include "sdk/ciphers/Aes.h"

namespace EncryptDecrypt {

std::string Encrypt(std::string_view text) { return ToBase64(EncryptBytes(text)); }

std::string Encrypt(std::string_view text, std::string_view key) {
  return text.empty() ? "" : ToBase64(Aes::Encrypt(Aes::ECB, key, "", text));
}

std::string Decrypt(std::string_view text) { return DecryptBytes(FromBase64(text)); }

std::string EncryptBytes(std::string_view bytes) {
  // An empty text never reaches the cipher, here or in DecryptBytes, so a blank setting stays
  // blank on its way there and back.
  return bytes.empty() ? "" : Aes::Encrypt(Aes::ECB, AssetConfigController::Instance().TextKey, "", bytes);
}

std::string DecryptBytes(std::string_view bytes) {
  return bytes.empty() ? "" : Aes::Decrypt(Aes::ECB, AssetConfigController::Instance().TextKey, "", bytes);
}

}  // namespace EncryptDecrypt
