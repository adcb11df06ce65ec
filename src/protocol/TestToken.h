#pragma once
// TestToken is what the test sign-in gives in place of a social network's token, and the local server accepts:
// "test.PROVIDER.NAME.EXPIRY.SUM". The sum is the HMAC-SHA256 of what stands before it, under the server's secret.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace TestToken {

inline constexpr std::size_t kLongestName = 32;
bool IsNameLetter(char32_t letter);  // a to z, 0 to 9
bool IsName(std::string_view name);

std::string Make(std::string_view provider, std::string_view name, std::int64_t expiresAtMs, std::string_view secret);
// Whom it names. None when it is forged, has expired or is another provider's.
std::optional<std::string> Check(std::string_view token, std::string_view provider, std::int64_t nowMs,
                                 std::string_view secret);

}  // namespace TestToken
