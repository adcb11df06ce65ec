/*
 * Runs AES through OpenSSL's EVP interface. Encrypt and Decrypt both end in Run, which picks the
 * cipher by mode and key size, works through the data in one go and turns a failed step into an
 * exception. Only the fill for CFB is made here.
 */
#include "sdk/ciphers/Aes.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

namespace Aes {

namespace {

constexpr std::size_t kBlock = 16;

const EVP_CIPHER* Cipher(Mode mode, std::size_t keySize) {
  using Maker = const EVP_CIPHER* (*)();
  constexpr Maker makers[][3] = {{EVP_aes_128_ecb, EVP_aes_192_ecb, EVP_aes_256_ecb},
                                 {EVP_aes_128_cbc, EVP_aes_192_cbc, EVP_aes_256_cbc},
                                 {EVP_aes_128_cfb128, EVP_aes_192_cfb128, EVP_aes_256_cfb128}};
  if (keySize != 16 && keySize != 24 && keySize != 32) throw std::runtime_error("an AES key has 16, 24 or 32 bytes");
  // The rows stand in the order of Mode, and the key size picks the column: 16 / 8 - 2 = 0, 24
  // gives 1 and 32 gives 2.
  return makers[mode][keySize / 8 - 2]();
}

const unsigned char* Input(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string Run(bool encrypt, Mode mode, std::string_view key, std::string_view start, std::string_view data,
                bool padding) {
  if (mode != ECB && start.size() != kBlock) throw std::runtime_error("an AES start has 16 bytes");
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  // One block more than the data, as the fill can add up to 16 bytes: 16 bytes become 32.
  std::string result(data.size() + kBlock, '\0');
  auto* output = reinterpret_cast<unsigned char*>(result.data());
  int written = 0, last = 0;
  // The chain stops at the first failure. The final step writes behind what is already there, and
  // when deciphering it also checks the fill.
  bool done = EVP_CipherInit_ex(context.get(), Cipher(mode, key.size()), nullptr, Input(key), Input(start), encrypt) &&
              EVP_CIPHER_CTX_set_padding(context.get(), padding) &&
              EVP_CipherUpdate(context.get(), output, &written, Input(data), static_cast<int>(data.size())) &&
              EVP_CipherFinal_ex(context.get(), output + written, &last);
  if (!done) throw std::runtime_error("this was not enciphered with the key");
  result.resize(written + last);
  return result;
}

}  // namespace

std::string Encrypt(Mode mode, std::string_view key, std::string_view start, std::string_view data) {
  if (mode != CFB) return Run(true, mode, key, start, data, true);
  // OpenSSL takes CFB for a stream and fills nothing up.
  auto missing = kBlock - data.size() % kBlock;
  // 5 bytes get 11 bytes of the value 11, and 16 bytes get a whole block more, so there is always
  // a fill to read the length from.
  return Run(true, mode, key, start, std::string(data).append(missing, static_cast<char>(missing)), false);
}

std::string Decrypt(Mode mode, std::string_view key, std::string_view start, std::string_view data, bool padding) {
  return Run(false, mode, key, start, data, padding);
}

}  // namespace Aes
