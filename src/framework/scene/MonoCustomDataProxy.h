#pragma once
// MonoCustomDataProxy keeps loose values on a node for whoever works with it.

#include <any>
#include <map>

#include "engine/core/Args.h"

class MonoCustomDataProxy : public Component {
 public:
  void SetCustomData(Value value) { data_ = std::move(value); }
  const Value& GetCustomData() const { return data_; }
  template <class T> T GetCustomData() const { return data_.Get<T>(); }

  void SetCustomData(std::string_view key, Value value) { byKey_.insert_or_assign(std::string(key), std::move(value)); }
  bool HasCustomData(std::string_view key) const { return byKey_.contains(key); }
  // A default value without the key; throws std::bad_any_cast when the value is of another type.
  template <class T> T GetCustomData(std::string_view key) const {
    auto found = byKey_.find(key);
    if (found == byKey_.end()) return {};
    if (!found->second.Is<T>()) throw std::bad_any_cast();
    return found->second.Get<T>();
  }

 private:
  Value data_;
  std::map<std::string, Value, std::less<>> byKey_;
};
