/*
 * Builds the paths of bundles on the device and on the server, cuts paths into parts, and copies,
 * deletes and searches folders. The four searches share List, which takes a test for the entries
 * and turns a folder that can't be read into an empty result. The functions that cut paths know
 * only "/", so one with backslashes goes through NormalizePath first. Creating and copying throw
 * on failure, while deleting and listing log a warning.
 */
#include "assets/FilePathTools.h"

#include <regex>

#include "engine/io/Files.h"
#include "sdk/ConfigurationController.h"

namespace fs = std::filesystem;

namespace FilePathTools {

std::string persistentDataPath_Platform() { return Files::DataFolder() + "/DownLoad/" + std::string(targetName); }
std::string streamingAssetsPath_Platform() { return Files::ShippedFolder() + "/assetpack"; }
std::string AssetBundleDownloadPath() {
  const auto& server = ConfigurationController::Instance().ResServerURL();
  // The slash is added only where the setting lacks it, so "x" and "x/" both give "x/android".
  return server + (server.ends_with('/') ? "" : "/") + std::string(targetName);
}

std::string GetBundleLoadPath(std::string_view relativePath) {
  if (auto file = Files::Below(persistentDataPath_Platform(), relativePath)) return *file;
  throw std::invalid_argument("the bundle's address '" + std::string(relativePath) + "' leads out of its folder");
}

bool IsFileExists(std::string_view relativePath) {
  // With an error code a missing file or folder is simply false, though GetBundleLoadPath still
  // throws for an address that leads outside.
  std::error_code error;
  return fs::is_regular_file(GetBundleLoadPath(relativePath), error);
}

std::string NormalizePath(std::string_view path) {
  std::string normal(path);
  std::ranges::replace(normal, '\\', '/');
  return normal;
}

std::string NormalizeDirectory(std::string_view path) {
  auto normal = NormalizePath(path);
  if (!normal.empty() && normal.back() != '/') normal += '/';
  return normal;
}

std::string_view GetDirectoryName(std::string_view path) {
  const auto slash = path.rfind('/');
  // A bare name has no folder and gives an empty view. Like its neighbours this returns a part of
  // the argument, whose text must outlive the result.
  return slash == path.npos ? std::string_view() : path.substr(0, slash);
}

std::string_view GetDirectoryPath(std::string_view path) { return path.substr(0, path.rfind('/') + 1); }
std::string_view GetFileName(std::string_view path) { return path.substr(path.rfind('/') + 1); }

std::string_view GetFileExtension(std::string_view name) {
  // Expects a name and not a path: "a.tar.gz" gives ".gz", but "v1.2/file" would give ".2/file".
  const auto point = name.rfind('.');
  return point == name.npos ? std::string_view() : name.substr(point);
}

std::string ReplaceFirst(std::string_view text, std::string_view oldValue, std::string_view newValue) {
  std::string replaced(text);
  if (const auto at = text.find(oldValue); at != text.npos) replaced.replace(at, oldValue.size(), newValue);
  return replaced;
}

void CreateFolder(const std::string& path) { fs::create_directories(path); }
void CreateFolderByFilePath(const std::string& path) { CreateFolder(fs::path(path).parent_path()); }

void CopyFile(const std::string& from, const std::string& to) {
  // copy_file makes no folders, so the one for the target has to come first.
  CreateFolderByFilePath(to);
  fs::copy_file(from, to, fs::copy_options::overwrite_existing);
}

void CopyDirectory(const std::string& from, const std::string& to) {
  // Makes the target folder itself, but not the ones above it, which must exist.
  fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

bool DeleteDirectory(const std::string& path, bool recursive) {
  std::error_code error;
  // Without `recursive` a folder goes only when it is empty. A path that doesn't exist is no error
  // to either call and counts as deleted.
  recursive ? fs::remove_all(path, error) : fs::remove(path, error);
  if (error) Log::Warning("Delete directory failed : {0}\n{1}", path, error.message());
  return !error;
}

namespace {

// `wanted` picks the entries. The result is sorted because directory iterators promise no order of
// their own.
template <class Wanted>
std::vector<std::string> List(std::string_view what, const std::string& path, bool deep, const Wanted& wanted) {
  std::vector<std::string> found;
  auto look = [&](auto entries) {
    for (auto& entry : entries)
      if (wanted(entry)) found.push_back(entry.path().generic_string());
  };
  try {
    if (deep)
      look(fs::recursive_directory_iterator(path));
    else
      look(fs::directory_iterator(path));
  } catch (const std::exception& error) {
    // Opening a folder can throw, and so can stepping to the next entry. What was found until then
    // is dropped, so that nobody takes half a list for the whole.
    Log::Warning("Get {0} failed from : {1}\n{2}", what, path, error.what());
    found.clear();
  }
  std::ranges::sort(found);
  return found;
}

// A malformed pattern throws std::regex_error to the caller, since the searches compile it before
// List and its try block begin.
std::regex Pattern(const std::string& pattern) { return std::regex(pattern, std::regex::icase); }

}  // namespace

std::vector<std::string> GetFiles(const std::string& path) {
  return List("files", path, true,
              [](auto& entry) { return !entry.is_directory() && entry.path().extension() != ".meta"; });
}

std::vector<std::string> GetFiles(const std::string& path, const std::string& pattern, bool deep) {
  return List("files", path, deep, [name = Pattern(pattern)](auto& entry) {
    // The pattern may match anywhere in the name: "\.xml" also finds "a.xml.bak" unless it ends in
    // "$".
    return !entry.is_directory() && std::regex_search(entry.path().filename().string(), name);
  });
}

std::vector<std::string> GetDirectories(const std::string& path, const std::string& pattern, bool deep) {
  return List("directories", path, deep, [name = Pattern(pattern)](auto& entry) {
    return entry.is_directory() && std::regex_search(entry.path().filename().string(), name);
  });
}

std::vector<std::string> GetDirectoriesEx(const std::string& path, const std::string& pathPattern, bool deep) {
  return List("directories", path, deep, [whole = Pattern(pathPattern)](auto& entry) {
    return entry.is_directory() && std::regex_search(entry.path().generic_string(), whole);
  });
}

}  // namespace FilePathTools
