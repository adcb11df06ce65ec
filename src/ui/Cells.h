#pragma once
// Cells shows a list as copies of one cell of the template, which itself stays hidden. The copies stand beside it and
// are used again at the next Show.
//   Cells<CommonRewardItem> rewards{this, "Root/Rewards/Item"};
//   rewards.Show(row.Rewards);                                            calls Show(entry) of each cell
//   letters.Show(mail, [](LetterCell& cell, const Letter& letter) {...});
// A cell is a View, or a plain Node. Its type may change what is listed, by a static Listed(entries).

#include "ui/View.h"

template <class T> class Cells final : private PartBase {
 public:
  Cells(View* view, std::string_view path) : PartBase(view, path, Required) {}

  template <class Entries, class Fill> void Show(const Entries& entries, Fill fill) {
    if constexpr (requires { T::Listed(entries); })
      ShowEach(T::Listed(entries), fill);
    else
      ShowEach(entries, fill);
  }
  template <class Entries> void Show(const Entries& entries) {
    Show(entries, [](T& cell, auto& entry) { cell.Show(entry); });
  }

  // Shows that many cells, as they are.
  void Resize(std::size_t count) {
    std::erase(cells_, nullptr);
    while (cells_.size() < count) cells_.push_back(Copy());
    for (std::size_t i = 0; i < cells_.size(); ++i) NodeOf(*cells_[i]).SetActive(i < count);
    shown_ = count;
  }

  // The cells that are shown.
  std::size_t size() const { return shown_; }
  auto begin() const { return cells_.begin(); }
  auto end() const { return cells_.begin() + static_cast<std::ptrdiff_t>(shown_); }
  T& operator[](std::size_t index) const { return *cells_.at(index); }

 private:
  template <class Entries, class Fill> void ShowEach(const Entries& entries, Fill& fill) {
    Resize(std::size(entries));
    std::size_t next = 0;
    for (auto&& entry : entries) fill(*cells_[next++], entry);
  }

  bool Bind(const Node& root) override {
    pattern_ = FindIn(root);
    if (pattern_) pattern_->SetActive(false);
    return static_cast<bool>(pattern_);
  }

  // The copies of "Item" are "Item0", "Item1" ...
  Ref<T> Copy() const {
    auto* copy = pattern_->Clone(pattern_->Parent().get());
    copy->SetName(pattern_->Name() + std::to_string(cells_.size()));
    if constexpr (std::is_same_v<T, Node>)
      return copy;
    else
      return copy->template GetOrAdd<T>();
  }
  static Node& NodeOf(Node& cell) { return cell; }
  static Node& NodeOf(Component& cell) { return *cell.GetNode(); }

  Ref<Node> pattern_;
  std::vector<Ref<T>> cells_;
  std::size_t shown_ = 0;
};
