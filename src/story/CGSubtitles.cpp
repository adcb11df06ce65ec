/*
 * Reads subtitle text into timed blocks and plays them on two text fields that take turns. The
 * parser goes through the lines once and queues the blocks in the order of the file. ShowSubtitles
 * then asks each frame for the block of the elapsed time and fades between the fields when the
 * text changes.
 */
#include "story/CGSubtitles.h"

#include "engine/animation/Tween.h"
#include "framework/text/StringUtils.h"

namespace {

constexpr double kFadeSeconds = 0.3;

// The pieces are views into the text, which must outlive them. There is always at least one piece,
// and the separator mustn't be empty or the loop wouldn't end.
std::vector<std::string_view> Split(std::string_view text, std::string_view between) {
  std::vector<std::string_view> pieces;
  for (auto end = text.find(between); end != text.npos; end = text.find(between)) {
    pieces.push_back(text.substr(0, end));
    text.remove_prefix(end + between.size());
  }
  pieces.push_back(text);
  return pieces;
}

std::vector<std::string_view> Lines(std::string_view text) {
  std::vector<std::string_view> lines;
  for (auto end = text.find_first_of("\r\n"); end != text.npos; end = text.find_first_of("\r\n")) {
    lines.push_back(text.substr(0, end));
    text.remove_prefix(end + (text.substr(end, 2) == "\r\n" ? 2 : 1));
  }
  lines.push_back(text);
  return lines;
}

// Digits alone, up to a highest value.
std::optional<int> Number(std::string_view digits, int highest) {
  if (digits.find_first_not_of("0123456789") != digits.npos) return std::nullopt;
  const auto number = StringUtils::ReadWhole<int>(digits);
  return number && *number <= highest ? number : std::nullopt;
}

// "days", or "[days.]hours:minutes[:seconds[.fraction]]".
std::optional<double> ReadTimeSpan(std::string_view text) {
  constexpr int kAny = 9'999'999, kDay = 86'400;
  text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
  text = text.substr(0, text.find_last_not_of(" \t") + 1);
  const double sign = text.starts_with('-') ? -1 : 1;
  if (sign < 0) text.remove_prefix(1);

  // "1.02:00:00" gives one day and two hours, 93600 seconds. "00:00:03.500" gives 3 + 500 / 10^3 =
  // 3.5. Two parts are hours and minutes, so "12:30" is 45000 seconds, and a lone "5" is five
  // days.
  const auto parts = Split(text, ":"), first = Split(parts[0], ".");
  const auto last = Split(parts.size() == 3 ? parts[2] : "0", ".");
  const bool isDays = parts.size() == 1;
  if (parts.size() > 3 || first.size() > (isDays ? 1 : 2) || last.size() > 2) return std::nullopt;
  const auto digits = last.size() == 2 ? last[1] : "0";
  const auto days = Number(isDays || first.size() == 2 ? first[0] : "0", kAny);
  const auto hours = Number(isDays ? "0" : first.back(), 23), minutes = Number(isDays ? "0" : parts[1], 59);
  const auto seconds = Number(last[0], 59), fraction = Number(digits, kAny);
  // Leading zeros slip past the highest value, so the length of the fraction is limited
  // separately.
  if (!days || !hours || !minutes || !seconds || !fraction || digits.size() > 7) return std::nullopt;
  return sign *
         (1.0 * *days * kDay + *hours * 3600 + *minutes * 60 + *seconds + *fraction / std::pow(10, digits.size()));
}

bool ReadTimes(std::string line, SubtitleBlock& block) {
  std::ranges::replace(line, ',', '.');
  auto pieces = Split(line, "-->");
  std::erase(pieces, "");
  if (pieces.size() != 2) return false;
  const auto from = ReadTimeSpan(pieces[0]), to = ReadTimeSpan(pieces[1]);
  if (from && to) {
    block.From = *from;
    block.To = *to;
  }
  return from && to;
}

Tween Fade(const Ref<Text>& text, float alpha) {
  // Ends a fade still running on this text; the new one starts from the alpha reached, without a
  // jump.
  Tweens::Kill(text.get());
  return TweenFloat(text.get(), text->color.a, alpha, kFadeSeconds, {text.get(), &Text::SetAlpha})
      .SetEase(alpha > 0 ? Ease::InSine : Ease::OutSine);
}

}  // namespace

CGSubtitleParser::CGSubtitleParser(std::string_view file) {
  enum { Index, Time, Text } state = Index;
  SubtitleBlock block;
  const auto lines = Lines(file);
  // By reference, because the last line is recognised below by its address. It closes a block that
  // no empty line follows.
  for (auto& line : lines) {
    if (state == Index) {
      const auto number = StringUtils::ReadWhole<int>(line);
      if (number) {
        block = {.Index = *number};
        state = Time;
      }
    } else if (state == Time) {
      // An unreadable line is passed over, and the next one is tried as the times of the same
      // block.
      if (ReadTimes(std::string(line), block)) state = Text;
    } else {
      if (!line.empty()) block.Text.append(block.Text.empty() ? "" : "\r\n").append(line);
      if (line.empty() || &line == &lines.back()) {
        blocks_.push_back(block);
        state = Index;
      }
    }
  }
}

std::optional<SubtitleBlock> CGSubtitleParser::GetForTime(double seconds) {
  // At most one finished block is dropped per call, so this relies on frequent calls with growing
  // times. A block ends exactly at To.
  if (!blocks_.empty() && blocks_.front().To <= seconds) blocks_.pop_front();
  if (blocks_.empty()) return std::nullopt;
  return seconds < blocks_.front().From ? SubtitleBlock() : blocks_.front();
}

Task<> ShowSubtitles(CGSubtitleParser subtitles, Ref<Text> shown, Ref<Text> other) {
  shown->SetAlpha(0);
  other->SetAlpha(0);
  const double start = Clock::Time();
  SubtitleBlock current;
  for (;;) {
    const auto block = subtitles.GetForTime(Clock::Time() - start);
    if (!block) break;
    // A gap comes as an empty text, so it fades the old line out like any change. Consecutive
    // blocks with equal text don't fade. After the swap, "shown" is the field with the new text.
    if (block->Text != current.Text) {
      current = *block;
      std::swap(shown, other);
      shown->SetText(current.Text);
      Fade(other, 0);
      Fade(shown, 1).SetDelay(kFadeSeconds / 3);
    }
    co_await NextFrame();
  }
  Fade(shown, 0);
}
