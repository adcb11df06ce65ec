/*
 * Checks table documents against the schemas of their table family, and merges files of added rows
 * into the documents they extend. CheckTables runs a Checker over each matching source; it follows
 * the parser's events, so mistakes are reported at their byte offsets, and the files of one family
 * share a map of ids. JoinTables rewrites the documents' bytes and drops the additions, so a check
 * made after it could no longer tell which file a row came from.
 */
#include "Tables.h"

#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include <set>
#include <sstream>

#include "Convert.h"
#include "app/Features.h"
#include "config/tables/Table.h"
#include "engine/io/Assets.h"

namespace {

// Climbs from schema to schema through base() until one has the name or has no base.
bool HasColumn(const Schema& row, std::string_view name) {
  return std::ranges::find(row.fields, name, &Field::name) != row.fields.end() ||
         (row.base && HasColumn(row.base(), name));
}

// "guide+guideminigame" names two tables that get the same rows.
std::vector<std::string> TablesOf(std::string_view key) {
  std::vector<std::string> tables;
  std::istringstream names{std::string(key)};
  for (std::string name; std::getline(names, name, '+');) tables.push_back(name);
  return tables;
}

// "GlobalConfig.Cards.json" adds rows to "GlobalConfig.json". Any other file is its own document.
std::string DocumentOf(const Source& source) {
  // Cuts at the first dot, so "A.B.C.json" belongs to "A.json", while "A.json" comes out
  // unchanged. IsAddition relies on that difference.
  return source.name.ends_with(".json") ? source.name.substr(0, source.name.find('.')) + ".json" : source.name;
}
bool IsAddition(const Source& source) { return DocumentOf(source) != source.name; }

using IdPlaces = std::map<std::pair<std::string, std::string>, const Source*>;  // by table and id

// Is told a document of the form {"table": [{"Column": value}]} piece by piece, and so knows where each stands.
class Checker : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Checker> {
 public:
  Checker(const Source& source, const TableFamily& family, IdPlaces& ids)
      : source_(source), family_(family), ids_(ids) {}

  void Check() {
    if (!rapidjson::Reader().Parse(stream_, *this)) return;  // told when it is packed
    if (IsAddition(source_)) return;
    for (auto* table : family_.Tables())
      if (!tables_.contains(table->key)) source_.Report(0, Format("the table '{0}' is missing", {table->key}));
  }

  // The base handler sends the events not overridden here, such as numbers, strings and null. A
  // plain value is fine inside a row, but not where a table or a row should begin. The handlers
  // return true because false would end the parsing.
  bool Default() {
    if (depth_ <= kInTable) ReportForm();
    return true;
  }
  bool StartArray() { return Enter(depth_ == kInDocument); }
  bool StartObject() { return Enter(depth_ != kInDocument); }
  bool EndArray(rapidjson::SizeType) {
    --depth_;
    return true;
  }
  bool EndObject(rapidjson::SizeType) {
    --depth_;
    // Braces nested in a value close at kInRow or deeper, so they don't end the row.
    if (depth_ == kInTable && table_) CheckRow();
    return true;
  }
  bool Key(const char* name, rapidjson::SizeType, bool) {
    if (depth_ == kInDocument) BeginTable(name);
    if (depth_ == kInRow) columns_.push_back(stream_.Tell());
    return true;
  }

 private:
  // How many brackets are open: in {"t": [{"A": 1}]} the key "t" comes at depth 1, the row's brace
  // is met at 2 and "A" comes at 3.
  enum { kInDocument = 1, kInTable, kInRow };

  void ReportForm() {
    if (table_) {
      // Without a table the rest of its rows go unchecked, and the mistake is told once.
      table_ = nullptr;
      source_.Report(stream_.Tell(), "a table is a list of rows in braces");
    }
  }

  bool Enter(bool isRight) {
    if (depth_ <= kInTable && !isRight) ReportForm();
    if (depth_ == kInTable) {
      // The reader has already taken the brace, so it stands one before the present place.
      rowBegin_ = source_.bytes.rfind('{', stream_.Tell() - 1);
      columns_.clear();
    }
    ++depth_;
    return true;
  }

  void BeginTable(std::string_view key) {
    if (!tables_.emplace(key).second) source_.Report(stream_.Tell(), Format("the table '{0}' stands twice", {key}));
    names_ = TablesOf(key);
    // Rows of "guide+guideminigame" are checked by the schema of "guide". Without a plus, find
    // gives npos and substr keeps the whole key.
    const auto found = std::ranges::find(family_.Tables(), key.substr(0, key.find('+')), &TableData::key);
    table_ = found != family_.Tables().end() ? *found : nullptr;
  }

  void CheckId(const std::string& id) {
    for (auto& table : names_) {
      // The first file to use an id keeps it, and later ones are reported against it. Returning at
      // the first clash tells a row that goes to several tables only once.
      const auto [first, isNew] = ids_.try_emplace({table, id}, &source_);
      if (isNew) continue;
      const auto where = first->second == &source_ ? "twice" : "in " + first->second->name + " too";
      return source_.Report(rowBegin_, Format("the Id {0} stands {1}", {id, where}));
    }
  }

  void CheckRow() {
    // The reader has just passed the closing brace, so the slice holds the row with both braces.
    const auto row = Json::Parse(std::string_view(source_.bytes).substr(rowBegin_, stream_.Tell() - rowBegin_));
    if (row.Has("Id")) CheckId(row["Id"].Write());
    for (auto place = columns_.begin(); auto& [name, value] : row.Members()) {
      // Key stored one offset for each column in the order of the text, so the offsets run in step
      // with the members.
      const auto offset = *place++;
      if (!HasColumn(table_->row, name))
        source_.Report(offset, Format("'{0}' has no column '{1}'", {table_->key, name}));
      if (row.Find(name) != &value) source_.Report(offset, Format("'{0}' stands twice", {name}));
      try {
        // Tried one column at a time, so that an error gets its own offset and doesn't hide those
        // of other columns.
        table_->TryRow(Json::Object{{name, value}});
      } catch (const JsonError& error) {
        source_.Report(offset, error.what());
      }
    }
  }

  const Source& source_;
  const TableFamily& family_;
  IdPlaces& ids_;
  // Reads the bytes in place, so they must not change during the check. It must be declared after
  // source_, from which it is initialized.
  rapidjson::MemoryStream stream_{source_.bytes.data(), source_.bytes.size()};
  int depth_ = 0;
  std::set<std::string, std::less<>> tables_;
  std::vector<std::string> names_;    // of the tables that get the present rows
  const TableData* table_ = nullptr;  // none in what the game reads by hand
  std::size_t rowBegin_ = 0;
  std::vector<std::size_t> columns_;  // where those of the row stand
};

void AddRows(const Source& addition, Json& document) {
  const auto tables = ParseOrReport(addition).value_or(Json());
  for (auto& [key, rows] : tables.Members())
    for (auto& table : TablesOf(key)) {
      if (!document[table].IsList()) {
        addition.Report(addition.bytes.find(key), Format("{0} has no table '{1}'", {DocumentOf(addition), table}));
        continue;
      }
      auto joined = document[table].Elements();
      // The document's own rows stay in front, and further additions land behind these.
      joined.insert(joined.end(), rows.Elements().begin(), rows.Elements().end());
      document.Set(table, std::move(joined));
    }
}

void JoinFolder(std::vector<Source>& sources) {
  std::map<std::string, std::map<std::string, const Source*>> additions;  // by their documents and their own names
  for (auto& source : sources)
    if (IsAddition(source)) additions[DocumentOf(source)][source.name] = &source;
  for (auto& [name, files] : additions) {
    const auto source = std::ranges::find(sources, name, &Source::name);
    if (source == sources.end()) {
      files.begin()->second->Report(0, "there is no " + name + " to add these rows to");
      continue;
    }
    auto document = ParseOrReport(*source);
    if (!document) continue;
    for (auto& [file, addition] : files) AddRows(*addition, *document);
    source->bytes = document->Write();
  }
  // Must come last, since additions points into sources and erasing moves the elements.
  std::erase_if(sources, &IsAddition);
}

}  // namespace

void CheckTables(const Content& content) {
  for (auto* family : AllTableFamilies()) {
    // New for each family, so an id may recur in another family.
    IdPlaces ids;
    for (auto& [folder, sources] : content.folders)
      for (auto& source : sources)
        if (CompareNames(folder + "/" + DocumentOf(source), family->Path() + ".json") == 0)
          Checker(source, *family, ids).Check();
  }
}

void JoinTables(Content& content) {
  for (auto& [folder, sources] : content.folders)
    if (folder.starts_with("Configs/")) JoinFolder(sources);
  std::erase_if(content.folders, [](auto& folder) { return folder.second.empty(); });
}
