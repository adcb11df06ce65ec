#pragma once
// SimpleEnumerable shows a list, or a number of default items, as something to be read by index.

#include <stdexcept>
#include <vector>

template <class T> class SimpleEnumerable {
 public:
  void SetData(const std::vector<T>& list) { list_ = &list; }  // which must outlive this
  void SetData(int size) {
    list_ = nullptr;
    size_ = size;
  }
  int Count() const { return list_ ? static_cast<int>(list_->size()) : size_; }
  T operator[](int index) const {
    if (index < 0 || index >= Count()) throw std::out_of_range("there is no such item");
    return list_ ? (*list_)[static_cast<std::size_t>(index)] : T();
  }

 private:
  const std::vector<T>* list_ = nullptr;
  int size_ = 0;
};
