#include "config/tables/Table.h"

#include <stdexcept>

#include "engine/io/Assets.h"
#include "sdk/save/ContentVersion.h"

namespace {

// Ids and amounts have seven digits at most. A longer number is a slip of whoever wrote the table, and the game would
// pay it out or count up to it.
constexpr int kLargestNumber = 9'999'999;

bool IsSlip(const Schema& column, const void* value) {
  if (column.kind == Schema::Int32)
    return std::abs(std::int64_t{*static_cast<const std::int32_t*>(value)}) > kLargestNumber;
  if (column.kind != Schema::List && column.kind != Schema::Holder) return false;
  struct Search {
    const Schema& element;
    bool hasSlip = false;
  } search{column.element()};
  column.each(value, &search, [](void* context, const void*, const void* element) {
    auto& found = *static_cast<Search*>(context);
    found.hasSlip |= IsSlip(found.element, element);
  });
  return search.hasSlip;
}

// Of a document that comes from outside, no part counts alone: with a row less, an event could lose a level for good.
// Null unless every table is there and every row can be read.
Json ReadWhole(const TableFamily& family, std::string_view text) {
  if (text.empty()) return {};
  try {
    auto document = Json::Parse(text);
    if (!family.CheckTable(document)) throw JsonError("a table is missing");
    for (auto* table : family.Tables()) {
      auto& rows = document[table->key];
      if (!rows.IsList()) throw JsonError(Format("{0} is no list", {table->key}));
      for (auto& row : rows.Elements()) table->TryRow(row);
    }
    return document;
  } catch (const JsonError& error) {
    Log::Error("The shipped tables stand in for those that came for {0}: {1}", family.Path(), error.what());
    return {};
  }
}

}  // namespace

MissingRow::MissingRow(std::string_view table, int id)
    : out_of_range(Format("the table {0} has no row {1}", {table, id})) {}

TableData::TableData(TableFamily* family, std::string_view key, const RowType& type)
    : key(key), row(type.schema), family_(*family), type_(type) {
  family->tables_.push_back(this);
}

const void* TableData::RowAt(std::size_t index) const {
  if (index >= size_) throw std::out_of_range("the table " + std::string(key) + " has no such row");
  return static_cast<const char*>(Rows()) + index * type_.size;
}

const void* TableData::FindRow(int id) const {
  auto found = byId_.find(id);
  return found == byId_.end() ? nullptr : found->second;
}

bool TableData::MayHave(int id) const {
  return !present_ || !family_.isLatest || FindRow(id) ||
         std::ranges::any_of(unreadable_, [id](int lost) { return lost == id || lost == 0; }) ||
         ContentVersion::Instance().IsOlderThanSave();
}

void TableData::TryRow(const Json& json) const {
  const std::unique_ptr<void, void (*)(void*)> scratch(type_.make(1), type_.free);
  ReadJson(json, row, scratch.get());
  for (auto& column : row.fields)
    if (IsSlip(column.schema(), static_cast<const char*>(scratch.get()) + column.offset))
      throw JsonError(Format("{0} has a number that can't be meant", {column.name}));
}

void TableData::Load(const Json& json) {
  auto& elements = json.Elements();
  present_ = json.IsList();
  size_ = 0;
  byId_.clear();
  unreadable_.clear();
  // One row more than needed stays as it was made, to clear a row that turns out to be unreadable.
  auto* rows = static_cast<char*>(documents_.emplace_back(type_.make(elements.size() + 1), type_.free).get());
  for (auto& element : elements) {
    auto* value = rows + size_ * type_.size;
    const int id = element["Id"].Get<int>();
    try {
      ReadJson(element, row, value);
    } catch (const JsonError& error) {
      Log::Error("{0} {1}: {2}", row.name, id, error.what());
      CopyFields(row, value, rows + elements.size() * type_.size);
      unreadable_.push_back(id);
      continue;
    }
    ++size_;
    // "A key stands twice in this table".
    if (!byId_.emplace(id, value).second) Log::Error("重复的key 表: {0}\t ID: {1}", row.name, id);
  }
}

void TableFamily::InitConfig(std::string_view configJson) {
  auto document = ReadWhole(*this, configJson);
  ConfigFromRemote = document.IsObject();
  std::string text = ConfigFromRemote ? std::string(configJson) : ShippedText();
  if (ConfigInit && text == loaded_) return;
  if (!ConfigFromRemote) document = ParseShipped(text);
  if (!document.IsObject()) return;
  for (auto* table : tables_) {
    LoadTable(*table, document);
    if (!*table && !ConfigFromRemote) Log::Error("{0} lacks the table {1}", path_, table->key);
  }
  loaded_ = std::move(text);
  ConfigInit = true;
  Trim();
}

std::string TableFamily::ShippedText() const {
  const auto asset = LoadAsset<TextAsset>(path_);
  return asset ? asset->text : "";
}

Json TableFamily::ParseShipped(std::string_view text) const {
  Json document;
  if (!text.empty()) Guarded(path_, [&] { document = Json::Parse(text); });
  if (!document.IsObject()) Log::Error("Load {0} error!", path_);
  return document;
}

bool TableFamily::IsWhole() const {
  return std::ranges::all_of(tables_, [](auto* table) { return table->present_; });
}

bool TableFamily::CheckTable(const Json& document) const {
  return std::all_of(tables_.begin(), tables_.end(), [&](auto* table) { return document.Has(table->key); });
}

// By name, since two sources may each have a copy of a row's schema.
const TableData& TableFamily::FindTable(const Schema& row) const {
  for (auto* table : tables_) {
    if (table->row.name == row.name) return *table;
  }
  throw std::out_of_range("no table of " + path_ + " holds " + std::string(row.name));
}
