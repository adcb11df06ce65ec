/*
 * Finds a table's text by the name of its row type: the name is turned into that of the table,
 * which is then read from a test folder or from the shipped assets.
 */
#include "sdk/TableManager.h"

#include <filesystem>

#include "engine/io/Assets.h"
#include "engine/io/Files.h"
#include "sdk/ConfigurationController.h"

std::string TableManager::TestFolder() { return Files::DataFolder() + "/TestConfig"; }

std::optional<std::string> TableManager::GetText(std::string_view type, const std::string& location,
                                                 const std::string& tests) {
  // "Board::TableGrid" is the table "board.grid".
  std::string name;
  for (char letter : type) name += static_cast<char>(std::tolower(letter));
  for (auto at = name.find("::"); at != name.npos; at = name.find("::")) name.replace(at, 2, ".");
  for (auto at = name.find("table"); at != name.npos; at = name.find("table")) name.erase(at, 5);

  // Once that folder exists it stands in for the assets as a whole: a table with no file there is
  // not looked for among them.
  if (ConfigurationController::Instance().version != VersionStatus::RELEASE && std::filesystem::is_directory(tests))
    return Files::Read(tests + "/" + name + ".json");
  auto asset = LoadAsset<TextAsset>(location + "/" + name);
  return asset ? std::optional(asset->text) : std::nullopt;
}
