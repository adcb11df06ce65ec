/*
 * Signs and checks tokens without storing any. Make joins the claim and appends its HMAC in
 * hexadecimal. Check takes the name and the expiry out of a token, has Make build the genuine
 * token from them with its own provider and secret, and compares the whole texts. A foreign
 * provider or a changed piece therefore shows up as a difference.
 */
#include "protocol/TestToken.h"

#include <openssl/crypto.h>
#include <openssl/hmac.h>

#include "engine/core/Bytes.h"
#include "framework/text/StringUtils.h"

namespace TestToken {

bool IsNameLetter(char32_t letter) { return (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9'); }

// A dot is no name letter, since it would split the token into more pieces than Check accepts.
bool IsName(std::string_view name) {
  return !name.empty() && name.size() <= kLongestName && std::ranges::all_of(name, &IsNameLetter);
}

std::string Make(std::string_view provider, std::string_view name, std::int64_t expiresAtMs, std::string_view secret) {
  const auto claim = Format("test.{0}.{1}.{2}", {provider, name, expiresAtMs});
  unsigned char sum[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  const auto* made = HMAC(EVP_sha256(), secret.data(), static_cast<int>(secret.size()),
                          reinterpret_cast<const unsigned char*>(claim.data()), claim.size(), sum, &size);
  if (!made) throw std::runtime_error("a token can't be signed");
  return claim + "." + ToHex({reinterpret_cast<const char*>(sum), size});
}

std::optional<std::string> Check(std::string_view token, std::string_view provider, std::int64_t nowMs,
                                 std::string_view secret) {
  enum Piece { Mark, Provider, Name, Expiry, Sum, PieceCount };
  const auto pieces = StringUtils::Split(token, '.');
  if (pieces.size() != PieceCount || !IsName(pieces[Name])) return std::nullopt;
  const auto expiry = StringUtils::ReadWhole<std::int64_t>(pieces[Expiry]);
  // A token that expires at 5000 is still good at 4999 and refused at 5000.
  if (!expiry || *expiry <= nowMs) return std::nullopt;
  const auto genuine = Make(provider, pieces[Name], *expiry, secret);
  // CRYPTO_memcmp reads the same number of bytes from both sides, so the sizes must agree first.
  // Its time doesn't tell where the texts differ.
  if (token.size() != genuine.size() || CRYPTO_memcmp(token.data(), genuine.data(), token.size()) != 0)
    return std::nullopt;
  return std::string(pieces[Name]);
}

}  // namespace TestToken
