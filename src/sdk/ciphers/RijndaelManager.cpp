/*
 * Enciphers with AES in CBC mode under a key and a start that are read from the settings as hex
 * once, when the singleton is made.
 */
#include "sdk/ciphers/RijndaelManager.h"

#include "engine/core/Bytes.h"
#include "sdk/ConfigurationController.h"
#include "sdk/ciphers/Aes.h"

RijndaelManager::RijndaelManager()
    : key_(FromHex(ConfigurationController::Instance().RijndaelKey)),
      start_(FromHex(ConfigurationController::Instance().RijndaelIV)) {}

std::string RijndaelManager::EncryptStringToBytes(std::string_view plainText) const {
  if (plainText.empty()) throw std::invalid_argument("there is nothing to encipher");
  return Aes::Encrypt(Aes::CBC, key_, start_, plainText);
}

std::string RijndaelManager::DecryptStringFromBytes(std::string_view cipherText) const {
  if (cipherText.empty()) throw std::invalid_argument("there is nothing to decipher");
  auto text = Aes::Decrypt(Aes::CBC, key_, start_, cipherText);
  // Drops a leading UTF-8 byte order mark, which a parser of the text could stumble over.
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  return text;
}
