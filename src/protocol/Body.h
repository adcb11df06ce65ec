#pragma once
// Body is an encoded message as it travels: compressed when that is worth it, then enciphered with the shared secret.
// The cipher only keeps casual eyes away; it is TLS that protects the way.

#include <string>
#include <string_view>

struct Body {
  static constexpr std::size_t kLargest = 32 << 20;  // what one may inflate to

  static Body Seal(std::string_view secret, std::string_view encoded, bool mayCompress);
  std::string Open(std::string_view secret, std::size_t largest = kLargest) const;  // throws std::runtime_error

  std::string bytes;
  bool gzip = false;
};
