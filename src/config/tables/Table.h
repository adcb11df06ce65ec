#pragma once
// Tables hold the numbers that designers fill in. A family of tables is one JSON document; a row is a plain struct:
//   namespace Well {
//   struct Level : TableBase {
//     int Id = 0;
//     ListColumn<int> Coins;
//     FIELDS(Level, Id, Coins)
//   };
//   }
//   class WellConfigManager : public TableTrimSingleton<WellConfigManager> {
//    public:
//     WellConfigManager() : TableTrimSingleton("Configs/Well/WellConfig") {}  // where TableLoading.h is included
//     Table<Well::Level> LevelList{this, "level"};
//   };
//   auto& level = WellConfigManager::Instance().LevelList.Get(id);
// Rows stay where they are for the whole run, also when a newer document replaces them: keep the pointer.

#include "engine/core/Json.h"
#include "framework/Singleton.h"

struct TableBase {};

// A row that the game counts on isn't there. The engine catches it at the next callback, and the frame goes on.
struct MissingRow : std::out_of_range {
  MissingRow(std::string_view table, int id);
};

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
    static const Schema schema{
        .kind = Schema::Holder,
        .name = "list",
        .element = &GetSchema<std::vector<T>>,
        .size = [](const void* column) -> std::size_t { return static_cast<const ListColumn<T>*>(column)->present_; },
        .each =
            [](const void* column, void* context, void (*visit)(void*, const void*, const void*)) {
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
  TableData(const TableData&) = delete;

  const std::string_view key;  // of the table in the family's document
  const Schema& row;
  // Whether the document had the table. Without it there are no rows.
  explicit operator bool() const { return present_; }
  std::size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }
  const void* RowAt(std::size_t index) const;  // throws std::out_of_range
  const void* FindRow(int id) const;           // the first one with the id, or none
  // False only when the id is surely not in the table: a table that is absent, a newer one than this, such as the save
  // has met, or a row that couldn't be read may have it.
  bool MayHave(int id) const;
  // Throws a JsonError when the row can't be read, or has a number that nobody can have meant.
  void TryRow(const Json& json) const;

 protected:
  // How the rows of a document are made and freed.
  struct RowType {
    const Schema& schema;
    std::size_t size;
    void* (*make)(std::size_t count);
    void (*free)(void*);
  };
  TableData(TableFamily* family, std::string_view key, const RowType& type);
  ~TableData() = default;
  const void* Rows() const { return documents_.empty() ? nullptr : documents_.back().get(); }

 private:
  friend TableFamily;
  void Load(const Json& json);

  const TableFamily& family_;
  RowType type_;
  std::vector<std::unique_ptr<void, void (*)(void*)>> documents_;  // the last one counts, older rows live on
  std::size_t size_ = 0;
  bool present_ = false;
  std::unordered_map<int, const void*> byId_;
  std::vector<int> unreadable_;  // ids; 0 where not even that could be read
};

// The rows of one table in the order of the document.
template <class Row> class Table final : public TableData {
  // Two rows of one name in different sources would share one schema, and read each other's columns.
#ifndef __clang__  // which leaves an anonymous namespace out of the name
  static_assert(TypeName<Row>().find("::") != std::string_view::npos, "a row stands in the namespace of its family");
#endif

 public:
  Table(TableFamily* family, std::string_view key);  // in TableLoading.h

  const Row* begin() const { return static_cast<const Row*>(Rows()); }
  const Row* end() const { return begin() + size(); }
  const Row& operator[](std::size_t index) const { return *static_cast<const Row*>(RowAt(index)); }
  // The first row with the id. Get throws MissingRow; Find is for rows that may be absent.
  const Row& Get(int id) const {
    if (auto* found = Find(id)) return *found;
    throw MissingRow(key, id);
  }
  const Row* Find(int id) const { return static_cast<const Row*>(FindRow(id)); }
  // The first row that fits, or none.
  template <class Test> const Row* First(Test test) const {
    auto* found = std::find_if(begin(), end(), test);
    return found == end() ? nullptr : found;
  }
};

// One document of tables. The server may hand over one that replaces the shipped one.
class TableFamily {
 public:
  explicit TableFamily(std::string_view path) : path_(path) {}
  virtual ~TableFamily() = default;

  bool ConfigFromRemote = false;  // the rows come from the JSON that was handed to InitConfig
  bool ConfigInit = false;        // rows were loaded at least once
  bool isLatest = true;           // no newer document may be on the server
  const std::string& Path() const { return path_; }

  // Loads the given document when it is complete, else the shipped one. Without either the rows stay as they are.
  void InitConfig(std::string_view configJson = {});
  // Whether the document has every table of the family.
  bool CheckTable(const Json& document) const;
  bool IsWhole() const;  // every table was loaded

  // The table that holds rows of this type; throws std::out_of_range when the family has none.
  template <class Row> const Table<Row>& GetConfig() const {
    return static_cast<const Table<Row>&>(FindTable(GetSchema<Row>()));
  }
  const std::vector<TableData*>& Tables() const { return tables_; }

 protected:
  // Runs after each load, to build what look-ups need beyond Find.
  virtual void Trim() {}
  Json ReadShipped() const { return ParseShipped(ShippedText()); }  // null, after a log line, when it can't be read
  static void LoadTable(TableData& table, const Json& document) { table.Load(document[table.key]); }

 private:
  friend TableData;
  const TableData& FindTable(const Schema& row) const;
  std::string ShippedText() const;
  Json ParseShipped(std::string_view text) const;

  std::string path_;
  std::string loaded_;  // the text that the rows were read from
  std::vector<TableData*> tables_;
};

template <class T> class TableTrimSingleton : public TableFamily, public Singleton<T> {
 protected:
  using TableFamily::TableFamily;
};
