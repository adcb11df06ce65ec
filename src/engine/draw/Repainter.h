#pragma once
// Repainter keeps a picture up to date in software. It paints only where a list draws something else than the one
// before it, so that a small movement costs little.

#include "engine/draw/Painter.h"

namespace engine {

class Repainter {
 public:
  // The parts that were painted, in pixels from the upper left: everything in a picture of another size.
  std::vector<Rect> Paint(const DrawList& list, Texture& picture);

 private:
  void Look(const DrawList& list, const Rect& whole);
  std::vector<Rect> Changes(const Rect& whole) const;

  int columns_ = 0, rows_ = 0;
  std::vector<std::uint64_t> tiles_, before_;  // by tile, a number that stands for all that is drawn there
  std::vector<DrawCommand> shown_;             // keeps the textures, which are told apart by their places in memory
};

}  // namespace engine
