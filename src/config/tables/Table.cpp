#include "config/tables/Table.h"

#include <stdexcept>

#include "engine/Assets.h"

TableData::TableData(TableFamily* family, std::string_view key, const Schema& row) : key(key), row(row) {
  family->tables_.push_back(this);
}

bool TableData::Read(const Json& json, void* value) const {
  try {
    ReadJson(json, row, value);
    return true;
  } catch (const JsonError& error) {
    Log::Error("{0} {1}: {2}", row.name, json["Id"].Get<int>(), error.what());
    return false;
  }
}

void TableData::ReportDuplicate(int id) const {
  Log::Error("重复的key 表: {0}\t ID: {1}", row.name, id);
}

void TableFamily::InitConfig(std::string_view configJson) {
  auto parse = [](std::string_view text) {
    try {
      return text.empty() ? Json() : Json::Parse(text);
    } catch (const JsonError&) {
      return Json();
    }
  };
  ConfigFromRemote = true;
  std::string text(configJson);
  auto document = parse(text);
  if (!CheckTable(document)) {
    auto asset = LoadAsset<TextAsset>(path_);
    document = asset ? parse(asset->text) : Json();
    if (!document.IsObject()) {
      Log::Error("Load {0} error!", path_);
      return;
    }
    ConfigFromRemote = false;
    text = asset->text;
  }
  if (ConfigInit && text == loaded_) return;
  for (auto* table : tables_) table->Load(document[table->key]);
  loaded_ = std::move(text);
  ConfigInit = true;
  Trim();
}

bool TableFamily::CheckTable(const Json& document) const {
  return std::all_of(tables_.begin(), tables_.end(), [&](auto* table) { return document.Has(table->key); });
}

const TableData& TableFamily::FindTable(const Schema& row) const {
  for (auto* table : tables_) {
    if (&table->row == &row) return *table;
  }
  throw std::out_of_range("no table of " + path_ + " holds " + std::string(row.name));
}
