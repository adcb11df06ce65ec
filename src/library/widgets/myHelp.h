#pragma once
// Odd jobs of tools with nodes and folders. A node or a folder that is missing is logged and gives nothing.

namespace myHelp {

Ref<Node> CloneAndSetParent(Ref<Node> original, Ref<Node> parent);
Ref<Node> CloneAndSetParent(Ref<Node> original, Ref<Node> parent, Vec3 localPosition, Quat worldRotation, Vec3 scale);
void ClearChildsImmediate(Ref<Node> node);

std::vector<std::string> GetAllFile(const std::string& folder);  // its own first; no ".meta" and no ".DS_Store"
std::vector<std::string> GetAllDirectory(const std::string& folder);
std::string FindAndGetFilePath(const std::string& fileName, const std::string& folder);
// A line of text, in a file whose name is in lower case. False when it can't be written, or would lie elsewhere.
bool CreateFile(const std::string& folder, const std::string& fileName, const std::string& info);
std::string GetAssetRelativePathFormFullPath(std::string_view fullPath);  // from the folder that came with the game

}  // namespace myHelp
