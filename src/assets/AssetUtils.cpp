#include "assets/AssetUtils.h"

#include <openssl/evp.h>

#include <filesystem>

#include "engine/Bytes.h"
#include "engine/Files.h"

namespace AssetUtils {

std::optional<std::string> BuildFileMd5(const std::string& file) {
  const auto content = Files::Read(file);
  if (!content) return std::nullopt;
  return FormatMD5(CreateMD5(*content));
}

std::string FormatMD5(std::string_view bytes) { return ToHex(bytes); }

std::string CreateMD5(std::string_view data) {
  unsigned char digest[16];
  EVP_Digest(data.data(), data.size(), digest, nullptr, EVP_md5(), nullptr);
  return {reinterpret_cast<char*>(digest), sizeof digest};
}

void Empty(const std::string& directory) {
  for (auto& entry : std::filesystem::directory_iterator(directory)) std::filesystem::remove_all(entry.path());
}

}  // namespace AssetUtils
