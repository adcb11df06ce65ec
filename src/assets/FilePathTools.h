#pragma once
// FilePathTools knows where bundles lie, on this device and on the server, and looks through folders. Paths are written
// with "/".

#include <filesystem>

namespace FilePathTools {

inline constexpr std::string_view targetName = "android";  // the platform's folder, here and on the server

// Bundles and the version file that were downloaded or copied here, and the bundles that came with the game.
std::string persistentDataPath_Platform();
std::string streamingAssetsPath_Platform();
std::string AssetBundleDownloadPath();  // on the resource server

// Where a bundle is stored. An address that leads out of the folder throws std::invalid_argument.
std::string GetBundleLoadPath(std::string_view relativePath);
bool IsFileExists(std::string_view relativePath);

std::string NormalizePath(std::string_view path);
std::string NormalizeDirectory(std::string_view path);     // with "/" at its end, unless it is empty
std::string_view GetDirectoryName(std::string_view path);  // "a/b/c.ab" -> "a/b"
std::string_view GetDirectoryPath(std::string_view path);  // "a/b/"
std::string_view GetFileName(std::string_view path);       // "c.ab"
std::string_view GetFileExtension(std::string_view name);  // ".ab"
std::string ReplaceFirst(std::string_view text, std::string_view oldValue, std::string_view newValue);

void CreateFolder(const std::string& path);
void CreateFolderByFilePath(const std::string& path);
void CopyFile(const std::string& from, const std::string& to);  // makes the folder and replaces the file
void CopyDirectory(const std::string& from, const std::string& to);
bool DeleteDirectory(const std::string& path, bool recursive);  // true when it is gone

// What a folder holds, or with `deep` every folder below it too, sorted by path. A pattern is a regular expression that
// the name or, in GetDirectoriesEx, the whole path must contain, whatever its case. A folder that can't be read is
// logged and has nothing in it.
std::vector<std::string> GetFiles(const std::string& path);  // every file below, without ".meta" files
std::vector<std::string> GetFiles(const std::string& path, const std::string& pattern, bool deep = false);
std::vector<std::string> GetDirectories(const std::string& path, const std::string& pattern, bool deep = false);
std::vector<std::string> GetDirectoriesEx(const std::string& path, const std::string& pathPattern, bool deep = false);

}  // namespace FilePathTools
