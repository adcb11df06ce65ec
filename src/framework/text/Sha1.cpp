/*
 * Hashes a text with OpenSSL and writes the raw digest as Base64 or as hexadecimal digits.
 */
#include "framework/text/Sha1.h"

#include <openssl/sha.h>

#include "engine/core/Bytes.h"

namespace Sha1 {

namespace {

std::string Digest(std::string_view text) {
  // 20 raw bytes, which may include zeros; SHA1 writes straight into the string.
  std::string digest(SHA_DIGEST_LENGTH, '\0');
  SHA1(reinterpret_cast<const unsigned char*>(text.data()), text.size(),
       reinterpret_cast<unsigned char*>(digest.data()));
  return digest;
}

}  // namespace

std::string Hash(std::string_view text) { return ToBase64(Digest(text)); }
std::string HashEx(std::string_view text) { return ToHex(Digest(text)); }

}  // namespace Sha1
