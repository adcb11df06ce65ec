#pragma once
// AssetUtils makes the sums by which version files know their bundles.

namespace AssetUtils {

std::optional<std::string> BuildFileMd5(const std::string& file);  // 32 digits in lower case; none without the file
std::string FormatMD5(std::string_view bytes);
std::string CreateMD5(std::string_view data);  // 16 bytes
void Empty(const std::string& directory);      // the folder itself stays

}  // namespace AssetUtils
