/*
 * Clones nodes and lists, finds and writes files for tools. Both file searches go through
 * FilesBelow, which checks the folder and puts the files nearest to it first. Check logs a wrong
 * path and passes the result on, so callers can use it inside a condition.
 */
#include "library/widgets/myHelp.h"

#include "assets/FilePathTools.h"
#include "engine/io/Assets.h"
#include "engine/io/Files.h"
#include "framework/helpers/CommonUtils.h"

namespace myHelp {

namespace {

bool Check(bool isRight) {
  if (!isRight) Log::Error("目标路径不对");  // "Wrong path"
  return isRight;
}

bool IsFolder(const std::string& folder) {
  // With an error code, is_directory returns false instead of throwing.
  std::error_code error;
  return std::filesystem::is_directory(folder, error);
}

std::vector<std::string> FilesBelow(const std::string& folder) {
  if (!Check(IsFolder(folder))) return {};
  auto files = FilePathTools::GetFiles(folder, "", true);
  // Fewer slashes mean a file nearer to the folder. The sort is stable, so files of equal depth
  // keep the order in which they were listed.
  std::ranges::stable_sort(files, {}, [](const std::string& file) { return std::ranges::count(file, '/'); });
  return files;
}

}  // namespace

Ref<Node> CloneAndSetParent(Ref<Node> original, Ref<Node> parent) {
  if (original && parent) return original->Clone(parent.get());
  Log::Error(original ? "parent为空" : "CloneTarget为空");  // "No parent" or "nothing to clone"
  return nullptr;
}

Ref<Node> CloneAndSetParent(Ref<Node> original, Ref<Node> parent, Vec3 localPosition, Quat worldRotation, Vec3 scale) {
  const auto copy = CloneAndSetParent(original, parent);
  if (!copy) return nullptr;
  // The local rotation that, under this parent, results in the wanted world rotation.
  copy->SetLocalRotation(parent->WorldRotation().Inverse() * worldRotation);
  copy->SetLocalScale(scale);
  copy->SetLocalPosition(localPosition);
  return copy;
}

void ClearChildsImmediate(Ref<Node> node) { CommonUtils::ClearChildGameObject(node); }

std::vector<std::string> GetAllFile(const std::string& folder) {
  auto files = FilesBelow(folder);
  std::erase_if(files, [](const std::string& file) {
    const auto name = FilePathTools::GetFileName(file);
    return name.find(".meta") != name.npos || name.find(".DS_Store") != name.npos;
  });
  return files;
}

std::vector<std::string> GetAllDirectory(const std::string& folder) {
  return Check(IsFolder(folder)) ? FilePathTools::GetDirectories(folder, "") : std::vector<std::string>();
}

std::string FindAndGetFilePath(const std::string& fileName, const std::string& folder) {
  if (!Check(!fileName.empty())) return {};
  // The first match is the nearest one. Letter case counts here, while CreateFile writes names in
  // lower case.
  for (auto& file : FilesBelow(folder))
    if (FilePathTools::GetFileName(file) == fileName) return file;
  return {};
}

bool CreateFile(const std::string& folder, const std::string& fileName, const std::string& info) {
  const auto file = Files::Below(folder, ToLower(fileName));
  // The test of file comes before *file, so an empty result is not dereferenced. A failed write
  // returns false without the message of Check.
  return Check(!folder.empty() && file) && Files::Write(*file, info + "\n");
}

std::string GetAssetRelativePathFormFullPath(std::string_view fullPath) {
  return FilePathTools::ReplaceFirst(FilePathTools::NormalizePath(fullPath), Files::ShippedFolder() + "/", "");
}

}  // namespace myHelp
