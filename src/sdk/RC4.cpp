/*
 * Mixes the key into a table of 256 bytes and XORs the data with the stream drawn from it. Each
 * call starts the stream anew, so a text must be deciphered from its first byte.
 */
#include "sdk/RC4.h"

#include <array>
#include <cstdint>
#include <numeric>
#include <stdexcept>

namespace RC4 {

std::string Encrypt(std::string_view key, std::string_view data) {
  if (key.empty()) throw std::invalid_argument("RC4 needs a key");
  std::array<std::uint8_t, 256> state;
  std::iota(state.begin(), state.end(), 0);
  // Eight bits on purpose: sums wrap at 256, so 250 + 10 gives 4, a valid index.
  std::uint8_t j = 0;
  for (int i = 0; i < 256; ++i) {
    j += state[i] + static_cast<std::uint8_t>(key[i % key.size()]);
    std::swap(state[i], state[j]);
  }
  std::string result(data);
  std::uint8_t i = j = 0;
  for (auto& byte : result) {
    j += state[++i];
    std::swap(state[i], state[j]);
    byte ^= static_cast<char>(state[static_cast<std::uint8_t>(state[i] + state[j])]);
  }
  return result;
}

}  // namespace RC4
