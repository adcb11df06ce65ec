/*
 * Keeps the start and length of lines laid one after the other and finds the lines at an offset.
 * Even() and Add() append lines and keep total_ at the end of the last one; Between() asks At()
 * for both ends of a stretch. On a ring, line numbers outside the count are mapped onto the stored
 * lines and moved by whole turns.
 */
#include "engine/ui/Recycler.h"

#include <cmath>

namespace engine {

Track Track::Even(int count, float length, float gap, float before) {
  Track track(before);
  // Multiplied, since a sum of thousands drifts.
  for (int line = 0; line < count; ++line)
    track.lines_.push_back({before + static_cast<float>(line) * (length + gap), length});
  if (count > 0) track.total_ = track.End(count - 1);
  return track;
}

void Track::Add(float length, float gapBefore) {
  lines_.push_back({total_ + gapBefore, length});
  total_ += gapBefore + length;
}

void Track::Resize(int line, float length) {
  const float grown = length - std::exchange(lines_.at(static_cast<std::size_t>(line)).length, length);
  for (auto later = lines_.begin() + line + 1; later != lines_.end(); ++later) later->start += grown;
  total_ += grown;
}

float Track::Start(int line) const {
  const int own = IsRing() ? Wrapped(line, Count()) : line;
  const float start = lines_.at(static_cast<std::size_t>(own)).start;
  return start + static_cast<float>((line - own) / Count()) * turn_;
}

float Track::Length(int line) const {
  return lines_.at(static_cast<std::size_t>(IsRing() ? Wrapped(line, Count()) : line)).length;
}

int Track::At(float offset) const {
  const float turns = IsRing() ? std::floor(offset / turn_) : 0;
  const auto after = std::ranges::upper_bound(lines_, offset - turns * turn_, {}, &Line::start);
  return std::max(static_cast<int>(after - lines_.begin()) - 1, 0) + static_cast<int>(turns) * Count();
}

IndexRange Track::Between(float from, float to) const {
  return lines_.empty() ? IndexRange() : IndexRange{At(from), At(to)};
}

}  // namespace engine
