#pragma once
// The subtitles of a film: numbered blocks with their times, as in an SRT file.
//   1
//   00:00:01,000 --> 00:00:03,500
//   It began with a light.

#include <deque>

#include "engine/ui/Text.h"

struct SubtitleBlock {
  int Index = 0;
  double From = 0, To = 0;  // seconds
  std::string Text;
};

class CGSubtitleParser {
 public:
  explicit CGSubtitleParser(std::string_view file);  // what can't be read is skipped

  // For a time that goes on: the block to show, an empty one between two, none after the last.
  std::optional<SubtitleBlock> GetForTime(double seconds);

 private:
  std::deque<SubtitleBlock> blocks_;
};

// Shows them from now on, one text fading over into the other.
Task<> ShowSubtitles(CGSubtitleParser subtitles, Ref<Text> shown, Ref<Text> other);
