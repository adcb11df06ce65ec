/*
 * Computes MD5 sums of files and of bytes in memory, and empties folders. A file is read in pieces
 * of 64 KiB, so a large bundle never lies in memory as a whole. Its sum comes out as hex text by
 * way of FormatMD5, while CreateMD5 gives the raw bytes.
 */
#include "assets/AssetUtils.h"

#include <openssl/evp.h>

#include <filesystem>
#include <fstream>

#include "engine/core/Bytes.h"

namespace AssetUtils {

std::optional<std::string> BuildFileMd5(const std::string& file) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(file, error)) return std::nullopt;
  std::ifstream in(file, std::ios::binary);
  const std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> sum(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  EVP_DigestInit(sum.get(), EVP_md5());
  // The last read comes up short and fails, yet gcount() still tells what it brought: 70000 bytes
  // arrive as 65536 and 4464.
  for (char piece[1 << 16]; in.read(piece, sizeof piece) || in.gcount() > 0;)
    EVP_DigestUpdate(sum.get(), piece, static_cast<std::size_t>(in.gcount()));
  // Only the end of the file may stop the loop; after a read error there is no sum rather than one
  // of half the file.
  if (!in.eof()) return std::nullopt;
  unsigned char digest[16];
  EVP_DigestFinal(sum.get(), digest, nullptr);
  return FormatMD5({reinterpret_cast<char*>(digest), sizeof digest});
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
