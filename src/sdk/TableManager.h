#pragma once
// TableManager reads a table whole each time it is asked: a JSON list of rows, in a text that is named after their
// type. While developing, a folder "TestConfig" among the game's data takes the place of the shipped tables.

#include "engine/core/Json.h"
#include "engine/core/TypeName.h"
#include "framework/Singleton.h"

class TableManager : public Singleton<TableManager> {
 public:
  void InitLocation(std::string path) { location_ = std::move(path); }

  template <class T> std::vector<T> GetTable() const { return GetTable<T>(location_, TestFolder()); }
  // From another folder, of the shipped tables or of the device.
  template <class T> std::vector<T> GetTable(const std::string& location) const {
    return GetTable<T>(location, location);
  }
  template <class T> std::optional<T> GetTableByID(int id) const {
    for (auto& row : GetTable<T>())
      if (row.GetID() == id) return row;
    return std::nullopt;
  }

  // A bare list, or an object with the list as its member "v".
  template <class T> static std::vector<T> DeSerialize(std::string_view json) {
    auto document = Json::Parse(json);
    std::vector<T> rows;
    ReadJson(document.IsList() ? document : document["v"], rows);
    return rows;
  }

 private:
  template <class T> static std::vector<T> GetTable(const std::string& location, const std::string& tests) {
    auto text = GetText(TypeName<T>(), location, tests);
    return text ? DeSerialize<T>(*text) : std::vector<T>();
  }
  // None when there is no such table.
  static std::optional<std::string> GetText(std::string_view type, const std::string& location,
                                            const std::string& tests);
  static std::string TestFolder();

  std::string location_;
};
