#pragma once
// Tables hold the numbers that designers fill in. A family of tables is one JSON document; a row is a plain struct:
//   struct Well : TableBase {
//     int Id = 0;
//     ListColumn<int> Coins;
//     FIELDS(Well, Id, Coins)
//   };
//   class WellConfigManager : public TableTrimSingleton<WellConfigManager> {
//    public:
//     WellConfigManager();  // both in the .cpp, or everybody who includes this compiles all of the tables
//     ~WellConfigManager() override;
//     Table<Well> WellList{this, "well"};
//   };
//   if (auto* well = WellConfigManager::Instance().WellList.Find(id)) ...
// Rows stay where they are for the whole run, also when a newer document replaces them: keep the pointer.

#include <deque>

#include "engine/Json.h"
#include "framework/Singleton.h"

struct TableBase {};

// A list that a row may lack. A missing list reads like an empty one; where the difference counts, test the column.
template <class T> class ListColumn : public std::vector<T> {
 public:
  ListColumn() = default;
  ListColumn(std::initializer_list<T> values) : std::vector<T>(values), present_(true) {}
  explicit operator bool() const { return present_; }
  bool Has(const T& value) const { return std::find(this->begin(), this->end(), value) != this->end(); }

 private:
  friend SchemaFor<ListColumn>;
  bool present_ = false;
};

template <class T> struct engine::SchemaFor<ListColumn<T>> {
  static const Schema& Get() {
    static const Schema schema{.kind = Schema::Holder, .name = "list", .element = &GetSchema<std::vector<T>>,
      .size = [](const void* column) -> std::size_t { return static_cast<const ListColumn<T>*>(column)->present_; },
      .each = [](const void* column, void* context, void (*visit)(void*, const void*, const void*)) {
        auto& list = *static_cast<const ListColumn<T>*>(column);
        if (list) visit(context, nullptr, static_cast<const std::vector<T>*>(&list));
      },
      .add = [](void* column, const void*) -> void* {
        auto& list = *static_cast<ListColumn<T>*>(column);
        list.present_ = true;
        return static_cast<std::vector<T>*>(&list);
      },
      .clear = [](void* column) { *static_cast<ListColumn<T>*>(column) = {}; },
      .assign = &detail::Assign<ListColumn<T>>};
    return schema;
  }
};

class TableFamily;

// What every table of a family has, whatever its rows are.
class TableData {
 public:
  TableData(TableFamily* family, std::string_view key, const Schema& row);
  TableData(const TableData&) = delete;
  virtual ~TableData() = default;

  const std::string_view key;  // of the table in the family's document
  const Schema& row;
  virtual std::size_t size() const = 0;
  virtual const void* RowAt(std::size_t index) const = 0;

 protected:
  friend TableFamily;
  virtual void Load(const Json& rows) = 0;
  // Fills a row, or reports it and gives false.
  bool Read(const Json& json, void* row) const;
  void ReportDuplicate(int id) const;
};

// The rows of one table in the order of the document. Absent before the first load and when the document lacks them.
template <class Row> class Table final : public TableData {
 public:
  Table(TableFamily* family, std::string_view key) : TableData(family, key, GetSchema<Row>()) {}

  explicit operator bool() const { return present_; }
  auto begin() const { return Rows().begin(); }
  auto end() const { return Rows().end(); }
  bool empty() const { return Rows().empty(); }
  std::size_t size() const override { return Rows().size(); }
  const Row& operator[](std::size_t index) const { return Rows().at(index); }

  // The first row with the id, or none.
  const Row* Find(int id) const {
    auto found = byId_.find(id);
    return found == byId_.end() ? nullptr : found->second;
  }
  // The first row that fits, or none.
  template <class Test> const Row* First(Test test) const {
    auto found = std::find_if(begin(), end(), test);
    return found == end() ? nullptr : &*found;
  }

 private:
  const std::vector<Row>& Rows() const { return documents_.back(); }
  const void* RowAt(std::size_t index) const override { return &Rows().at(index); }
  void Load(const Json& json) override {
    auto& rows = documents_.emplace_back();
    present_ = json.IsList();
    rows.reserve(json.Elements().size());
    for (auto& element : json.Elements()) {
      if (Row row; Read(element, &row)) rows.push_back(std::move(row));
    }
    byId_.clear();
    for (auto& row : rows) {
      if (!byId_.emplace(row.Id, &row).second) ReportDuplicate(row.Id);
    }
  }

  std::deque<std::vector<Row>> documents_{1};  // the last one counts, those before it keep their rows alive
  bool present_ = false;
  std::unordered_map<int, const Row*> byId_;
};

// One document of tables. The server may hand over one that replaces the shipped one.
class TableFamily {
 public:
  explicit TableFamily(std::string_view path) : path_(path) {}
  virtual ~TableFamily() = default;

  bool ConfigFromRemote = false;  // the rows come from the JSON that was handed to InitConfig
  bool ConfigInit = false;        // rows were loaded at least once

  // Loads the given document when it is complete, else the shipped one. Without either the rows stay as they are.
  void InitConfig(std::string_view configJson = {});
  // Whether the document has every table of the family.
  bool CheckTable(const Json& document) const;

  // The table that holds rows of this type; throws std::out_of_range when the family has none.
  template <class Row> const Table<Row>& GetConfig() const {
    return static_cast<const Table<Row>&>(FindTable(GetSchema<Row>()));
  }
  const std::vector<TableData*>& Tables() const { return tables_; }

 protected:
  // Runs after each load, to build what look-ups need beyond Find.
  virtual void Trim() {}

 private:
  friend TableData;
  const TableData& FindTable(const Schema& row) const;

  std::string path_;
  std::string loaded_;  // the text that the rows were read from
  std::vector<TableData*> tables_;
};

template <class T> class TableTrimSingleton : public TableFamily, public Singleton<T> {
 protected:
  using TableFamily::TableFamily;
};
