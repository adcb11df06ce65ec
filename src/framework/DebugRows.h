#pragma once
// DebugRows are the commands that features offer to a debug panel, in the order of adding.
//   DebugRows::Instance().Add("Well", "Fill it", [] { WellModel::Instance().Fill(); });

#include "framework/Singleton.h"

class DebugRows : public Singleton<DebugRows> {
 public:
  struct Row {
    std::string group, title;
    Callback<void()> action;
  };

  void Add(std::string_view group, std::string_view title, Callback<void()> action) {
    rows_.push_back({std::string(group), std::string(title), std::move(action)});
  }
  const std::vector<Row>& All() const { return rows_; }

 private:
  std::vector<Row> rows_;
};
