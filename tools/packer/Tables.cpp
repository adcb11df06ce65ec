#include "Tables.h"

#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include <set>

#include "app/Features.h"
#include "config/tables/Table.h"
#include "engine/io/Assets.h"

namespace {

bool HasColumn(const Schema& row, std::string_view name) {
  return std::ranges::find(row.fields, name, &Field::name) != row.fields.end() ||
         (row.base && HasColumn(row.base(), name));
}

// Is told a document of the form {"table": [{"Column": value}]} piece by piece, and so knows where each stands.
class Checker : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Checker> {
 public:
  Checker(const Source& source, const TableFamily& family) : source_(source), family_(family) {}

  void Check() {
    if (!rapidjson::Reader().Parse(stream_, *this)) return;  // told when it is packed
    for (auto* table : family_.Tables())
      if (!tables_.contains(table->key)) source_.Report(0, Format("the table '{0}' is missing", {table->key}));
  }

  bool Default() {
    if (depth_ <= kInTable) ReportForm();
    return true;
  }
  bool StartArray() { return Enter(depth_ == kInDocument); }
  bool StartObject() { return Enter(depth_ != kInDocument); }
  bool EndArray(rapidjson::SizeType) { return --depth_, true; }
  bool EndObject(rapidjson::SizeType) {
    if (--depth_ == kInTable && table_) CheckRow();
    return true;
  }
  bool Key(const char* name, rapidjson::SizeType, bool) {
    if (depth_ == kInDocument) BeginTable(name);
    if (depth_ == kInRow) columns_.push_back(stream_.Tell());
    return true;
  }

 private:
  enum { kInDocument = 1, kInTable, kInRow };

  void ReportForm() {
    if (std::exchange(table_, nullptr)) source_.Report(stream_.Tell(), "a table is a list of rows in braces");
  }

  bool Enter(bool isRight) {
    if (depth_ <= kInTable && !isRight) ReportForm();
    if (depth_++ == kInTable) rowBegin_ = source_.bytes.rfind('{', stream_.Tell() - 1), columns_.clear();
    return true;
  }

  void BeginTable(std::string_view key) {
    if (!tables_.emplace(key).second) source_.Report(stream_.Tell(), Format("the table '{0}' stands twice", {key}));
    const auto found = std::ranges::find(family_.Tables(), key, &TableData::key);
    table_ = found != family_.Tables().end() ? *found : nullptr;
    ids_.clear();
  }

  void CheckRow() {
    const auto row = Json::Parse(std::string_view(source_.bytes).substr(rowBegin_, stream_.Tell() - rowBegin_));
    if (row.Has("Id") && !ids_.insert(row["Id"].Write()).second)
      source_.Report(rowBegin_, Format("the Id {0} stands twice", {row["Id"].Write()}));
    for (auto place = columns_.begin(); auto& [name, value] : row.Members()) {
      const auto offset = *place++;
      if (!HasColumn(table_->row, name))
        source_.Report(offset, Format("'{0}' has no column '{1}'", {table_->key, name}));
      if (row.Find(name) != &value) source_.Report(offset, Format("'{0}' stands twice", {name}));
      try {
        table_->TryRow(Json::Object{{name, value}});
      } catch (const JsonError& error) {
        source_.Report(offset, error.what());
      }
    }
  }

  const Source& source_;
  const TableFamily& family_;
  rapidjson::MemoryStream stream_{source_.bytes.data(), source_.bytes.size()};
  int depth_ = 0;
  std::set<std::string, std::less<>> tables_, ids_;
  const TableData* table_ = nullptr;  // none in what the game reads by hand
  std::size_t rowBegin_ = 0;
  std::vector<std::size_t> columns_;  // where those of the row stand
};

}  // namespace

void CheckTables(const Content& content) {
  for (auto* family : AllTableFamilies())
    for (auto& [folder, sources] : content.folders)
      for (auto& source : sources)
        if (CompareNames(folder + "/" + source.name, family->Path() + ".json") == 0) Checker(source, *family).Check();
}
