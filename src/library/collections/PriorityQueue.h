#pragma once
// PriorityQueue gives back the smallest of its items first.

#include <algorithm>
#include <functional>
#include <vector>

template <class T> class PriorityQueue {
 public:
  int Count() const { return static_cast<int>(items_.size()); }
  void Enqueue(T item) {
    items_.push_back(std::move(item));
    std::ranges::push_heap(items_, std::greater());
  }
  // A default item when the queue is empty.
  T Dequeue() {
    if (items_.empty()) return T();
    std::ranges::pop_heap(items_, std::greater());
    T item = std::move(items_.back());
    items_.pop_back();
    return item;
  }
  T Peek() const { return items_.empty() ? T() : items_.front(); }
  bool Contains(const T& item) const { return std::ranges::find(items_, item) != items_.end(); }
  void Clear() { items_.clear(); }

 private:
  std::vector<T> items_;
};
