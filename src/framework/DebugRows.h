#pragma once
// DebugRows are the commands and values that features offer to the debug panel. A feature adds its rows in its
// Register function. Adding reads neither tables nor save, and a row captures no record of a map or list.
//   const DebugRows::Category page{"许愿井"};
//   page.Command("FillWell", "装满", [] { WellModel::Instance().Fill(); });
//   page.Value<int>("WellCoins", "金币", [] { return WellModel::Instance().Coins(); });
//   const auto count = page.Input<int>("WellCount", "数量", 10);
//   page.Command("PourIn", "倒入", [count] { WellModel::Instance().PourIn(*count); }).closes = true;

#include "engine/core/Json.h"
#include "framework/Singleton.h"

class DebugRows : public Singleton<DebugRows> {
 public:
  // A command has `run`; a value has `kind` and `get`.
  struct Row {
    std::string category;
    std::string name;  // unique in its category
    std::string label;
    Callback<void()> run;
    const Schema* kind = nullptr;          // a number, bool, text or enumeration
    Callback<Json()> get;                  // an enumeration gives its number
    Callback<bool(std::string_view)> set;  // false, and no change, for a text that can't be read; none: read-only
    int priority = 0;                      // lower first, then as added
    bool closes = false;                   // the panel, before the command runs
  };

  struct Category {
    std::string text;

    Row& Command(std::string_view name, std::string_view label, Callback<void()> run) const;
    template <class T>
    Row& Value(std::string_view name, std::string_view label, Callback<T()> get, Callback<void(T)> set = {}) const;
    // A value that the page keeps for its own commands.
    template <class T> std::shared_ptr<T> Input(std::string_view name, std::string_view label, T first = {}) const;
  };

  const std::deque<Row>& All() const { return rows_; }
  const Row* Find(std::string_view category, std::string_view name) const;

 private:
  Row& Add(std::string_view category, std::string_view name, std::string_view label);

  std::deque<Row> rows_;
};

template <class T> DebugRows::Row& DebugRows::Category::Value(std::string_view name, std::string_view label,
                                                              Callback<T()> get, Callback<void(T)> set) const {
  Row& row = Instance().Add(text, name, label);
  row.kind = &GetSchema<T>();
  row.get = [get] { return Json::Parse(WriteJson(get())); };
  if (!set) return row;
  row.set = [set](std::string_view written) {
    T value{};
    if (!ReadText(GetSchema<T>(), &value, written)) return false;
    set(std::move(value));
    return true;
  };
  return row;
}

template <class T>
std::shared_ptr<T> DebugRows::Category::Input(std::string_view name, std::string_view label, T first) const {
  const auto kept = std::make_shared<T>(std::move(first));
  const Callback<T()> get = [kept] { return *kept; };
  Value<T>(name, label, get, [kept](T value) { *kept = std::move(value); });
  return kept;
}
