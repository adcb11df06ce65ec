#pragma once
// What every long list is made of. Track knows where its lines lie, Recycler which cell shows which index.
//   cells.Show(track.Between(scrolled, scrolled + view),
//              [&](int, Ref<Node> cell) { cells.Rest(cell); },
//              [&](int index) { cells.Put(index, Filled(cells.Reuse(), index)); });

#include <algorithm>
#include <deque>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// The remainder that is never negative: where an index lies on a ring.
constexpr int Wrapped(int index, int count) { return (index % count + count) % count; }

struct IndexRange {
  int first = 0, last = -1;  // both belong to it
  bool Empty() const { return last < first; }
  bool Has(int index) const { return index >= first && index <= last; }
  IndexRange Widened(int by) const { return Empty() ? *this : IndexRange{first - by, last + by}; }
  // The entries that fill these lines, in a list of `count` entries.
  IndexRange Entries(int count, int perLine = 1) const {
    return {std::max(first * perLine, 0), std::min((last + 1) * perLine, count) - 1};
  }
  bool operator==(const IndexRange&) const = default;
};

// Lines, one after the other, in layout units from the start of the content.
class Track {
 public:
  explicit Track(float before = 0) : total_(before) {}
  static Track Even(int count, float length, float gap = 0, float before = 0);
  static int LinesFor(int entries, int perLine) { return (entries + perLine - 1) / perLine; }

  void Add(float length, float gapBefore = 0);
  void Resize(int line, float length);  // the later ones move along
  // Makes it a ring: lines go on for ever at both ends, below 0 and beyond the count.
  void Close(float gap) { turn_ = total_ + gap; }

  int Count() const { return static_cast<int>(lines_.size()); }
  bool Has(int line) const { return IsRing() || (line >= 0 && line < Count()); }
  float Total() const { return total_; }  // to the end of the last line
  float Start(int line) const;
  float Length(int line) const;
  float Middle(int line) const { return Start(line) + Length(line) / 2; }
  float End(int line) const { return Start(line) + Length(line); }

  int At(float offset) const;  // the last line that begins there or before, or else the first
  IndexRange Between(float from, float to) const;

 private:
  struct Line {
    float start, length;
  };
  bool IsRing() const { return turn_ > 0 && !lines_.empty(); }

  std::vector<Line> lines_;
  float total_;
  float turn_ = 0;
};

// A Cell is a handle that tests false when its object is gone, such as a Ref.
template <class Cell> class Recycler {
 public:
  // Hands the cells that lie outside `kept` to `leave`, and then calls `enter` for each index of `wanted` that has
  // none. Both may show the list anew; then this pass ends.
  template <class Leave, class Enter> void Show(IndexRange wanted, IndexRange kept, Leave leave, Enter enter) {
    const int pass = ++passes_;
    std::vector<int> leaving;
    for (auto& [index, cell] : live_)
      if (!kept.Has(index)) leaving.push_back(index);
    for (const int index : leaving)
      if (auto cell = pass == passes_ ? Take(index) : Cell()) leave(index, cell);
    for (int index = wanted.first; index <= wanted.last && pass == passes_; ++index)
      if (!At(index)) enter(index);
  }
  template <class Leave, class Enter> void Show(IndexRange wanted, Leave leave, Enter enter) {
    Show(wanted, wanted, leave, enter);
  }
  template <class Leave> void Clear(Leave leave) {
    Show({}, leave, [](int) {});
  }

  // --- The cells that show an index ---
  void Put(int index, Cell cell) { live_[index] = std::move(cell); }
  Cell At(int index) const {
    const auto found = live_.find(index);
    return found == live_.end() ? Cell() : found->second;
  }
  Cell Take(int index) {
    auto taken = live_.extract(index);
    return taken ? std::move(taken.mapped()) : Cell();
  }
  // By rising index. A copy, so that the list may change meanwhile.
  std::vector<std::pair<int, Cell>> Live() const {
    std::vector<std::pair<int, Cell>> live;
    for (auto& entry : live_)
      if (entry.second) live.push_back(entry);
    return live;
  }
  void Renumber(int by) {
    for (auto& [index, cell] : std::exchange(live_, {})) live_[index + by] = cell;
  }

  // --- Those that wait, each kind apart ---
  enum Order { Latest, Oldest };
  void Rest(Cell cell, const std::string& kind = {}) { idle_[kind].push_back(std::move(cell)); }
  Cell Reuse(const std::string& kind = {}, Order order = Latest) {
    for (auto& idle = idle_[kind]; !idle.empty();) {
      auto cell = order == Latest ? idle.back() : idle.front();
      order == Latest ? idle.pop_back() : idle.pop_front();
      if (cell) return cell;
    }
    return {};
  }
  template <class Drop> void DropIdle(Drop drop) {
    for (auto& [kind, idle] : std::exchange(idle_, {}))
      for (auto& cell : idle)
        if (cell) drop(cell);
  }

 private:
  std::map<int, Cell> live_;
  std::map<std::string, std::deque<Cell>> idle_;
  int passes_ = 0;
};

}  // namespace engine
