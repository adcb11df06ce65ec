/*
 * Turns a string with marks into textured triangles. Shape, the step in the middle, reads the
 * marks into letters and styles, measures them in runs of one font, breaks them into lines,
 * shrinks them if asked and places the lines; the result stays in shaped_ until the text or
 * something in Looks differs. Measuring calls and Draw go through it. Draw then has Rasterise make
 * the pictures at one pixel scale and reuses those batches from frame to frame. Widths are kept in
 * layout units at full size, with factor and scale applied later.
 */
#include "engine/ui/Text.h"

#include <charconv>
#include <cmath>
#include <optional>

#include "engine/core/Utf8.h"
#include "engine/draw/Glyphs.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"

namespace engine {

namespace {

constexpr float kLineHeight = 1.2f;  // of the size

// Names and mails come from others.
constexpr float kLargestMark = 500;
// At size 500 a letter costs 250000, so sixteen enlarged letters just use this up and the
// seventeenth gets the plain style.
constexpr float kMostEnlarged = 4e6;  // square units of all letters that marks make larger; further ones are plain
// In bytes, with both brackets. A '<' whose '>' comes later is shown as text, which also keeps the
// search short for a text full of '<'.
constexpr std::size_t kLongestMark = 256;
constexpr int kMostAccents = 16;          // on one letter
constexpr std::size_t kLongestRun = 256;  // of letters that are shaped together

// What belongs to the letter before it, whatever font that one comes from.
bool Joins(char32_t c) {
  return (c >= 0x300 && c < 0x370) || c == 0x200d || c == 0x20e3 || (c >= 0xfe00 && c < 0xfe10) ||
         (c >= 0x1f3fb && c < 0x1f400);
}

// --- Marks ---

struct Style {
  // A style is complete in itself: each mark copies the one around it and changes one thing, so a
  // letter needs just one index.
  float size = 0;
  std::optional<Color> color;
  bool bold = false, italic = false;
  std::shared_ptr<Sprite> sprite;  // stands for the letter
  std::string marks;               // that have led to it
};

struct MarkedText {
  std::u32string letters;
  std::vector<std::uint16_t> styleOf;  // of each letter
  std::vector<Style> styles;
};

// Does all its work in the constructor. The names in open_ are views into the text that is read,
// so they hold no longer than that text does.
class MarkReader {
 public:
  MarkReader(std::string_view text, float size, bool isPlain) {
    // Style 0 is the text without marks. Add measures enlargement against it and falls back to it.
    result_.styles.push_back({.size = size});
    while (!text.empty()) {
      if (text.front() == '<' && !isPlain)
        if (const auto end = text.substr(0, kLongestMark).find('>');
            end != text.npos && Read(text.substr(1, end - 1))) {
          text.remove_prefix(end + 1);
          continue;
        }
      Add(TakeLetter(text));
    }
  }
  MarkedText Take() { return std::move(result_); }

 private:
  void Add(char32_t letter) {
    // Counts the joining letters in a row. Those beyond kMostAccents are dropped, as is a carriage
    // return, so that "\r\n" makes one line break.
    accents_ = Joins(letter) ? accents_ + 1 : 0;
    if (letter == '\r' || accents_ > kMostAccents) return;
    result_.letters += letter;
    const float size = result_.styles[now_].size;
    const bool isEnlarged = size > result_.styles[0].size;
    if (isEnlarged) enlarged_ += size * size;
    result_.styleOf.push_back(isEnlarged && enlarged_ > kMostEnlarged ? 0 : now_);
  }

  // False when it is no mark but text.
  bool Read(std::string_view mark) {
    if (mark.starts_with('/')) {
      // Only the innermost open mark can be closed. In "<b><i>x</b>" the "</b>" doesn't match the
      // open "i" and is shown as text.
      if (open_.empty() || open_.back().first != mark.substr(1)) return false;
      now_ = open_.back().second;
      open_.pop_back();
      return true;
    }
    const auto equals = mark.find('=');
    const auto name = mark.substr(0, equals);
    auto value = equals == mark.npos ? std::string_view() : mark.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    // A copy, so a mark that turns out to be invalid leaves no trace in the styles.
    Style style = result_.styles[now_];
    style.marks += "<" + std::string(mark) + ">";
    if (name == "b") {
      style.bold = true;
    } else if (name == "i") {
      style.italic = true;
    } else if (name == "color") {
      Color color;
      if (!color.Parse(value)) return false;
      style.color = color;
    } else if (name == "size") {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), style.size);
      // Put as a negation so that "nan", which from_chars accepts, is refused too.
      if (error != std::errc() || !(style.size > 0 && style.size <= kLargestMark)) return false;
    } else if (name == "sprite") {
      style.sprite = LoadAsset<Sprite>(value);
      result_.styles.push_back(style);
      // The sprite's style holds for one letter, the object replacement character 0xfffc that
      // stands in the text for the picture. Nothing goes onto open_, so the mark needs no closing.
      const auto around = std::exchange(now_, static_cast<std::uint16_t>(result_.styles.size() - 1));
      Add(0xfffc);
      now_ = around;
      return true;
    } else {
      return false;
    }
    // Keeps the style from before the mark, to which the closing mark returns.
    open_.emplace_back(name, now_);
    result_.styles.push_back(style);
    now_ = static_cast<std::uint16_t>(result_.styles.size() - 1);
    return true;
  }

  MarkedText result_;
  std::uint16_t now_ = 0;
  int accents_ = 0;
  float enlarged_ = 0;
  std::vector<std::pair<std::string_view, std::uint16_t>> open_;
};

// --- Where a line may end ---

bool Wide(char32_t c) {  // of the scripts that are written without blanks
  return (c >= 0x2e80 && c < 0xa000) || (c >= 0xf900 && c < 0xfb00) || (c >= 0xff00 && c < 0xff61) ||
         (c >= 0x20000 && c < 0x40000);
}

bool IsHiragana(char32_t c) { return c >= 0x3041 && c < 0x30a0; }
// Without the middle dot, so that a line may end after it in a chain of Katakana words, which
// otherwise stay whole.
bool IsKatakana(char32_t c) { return c >= 0x30a1 && c < 0x3100 && c != U'・'; }

bool IsKanji(char32_t c) { return c >= 0x4e00 && c < 0xa000; }

// In Japanese: after punctuation, and where the endings and particles of one word give way to the next. A lone letter
// between two Kanji, as in 贈り物, may belong to a single word.
bool EndsPhrase(std::u32string_view letters, std::size_t next) {
  // The letters in kInside count only between two Kanji. In 贈り物 the り is one of them, so the word
  // holds together; in 私は猫 the は is not, and the phrase ends before 猫. A leading お or ご stays with
  // the word it belongs to.
  constexpr std::u32string_view kEnds = U" 、。！？：）」』・…を", kPrefixes = U"おご";
  constexpr std::u32string_view kInside = U"いきぎしじちびみりえけげせべめれ";
  const auto before = letters[next - 1], after = letters[next];
  if (kEnds.find(before) != kEnds.npos) return true;
  if (!IsHiragana(before) || IsHiragana(after) || kPrefixes.find(before) != kPrefixes.npos) return false;
  return next < 2 || !IsKanji(letters[next - 2]) || !IsKanji(after) || kInside.find(before) == kInside.npos;
}

// Asks whether a line may end just before the letter at next, which must have a letter before it.
// The order of the tests matters: blanks and Katakana come first, and the rule for wide scripts
// decides what is left.
bool MayBreak(std::u32string_view letters, std::size_t next) {
  constexpr std::u32string_view neverFirst =
      U"、。，．！？：；）」』】〕》〉ーっゃゅょッャュョぁぃぅぇぉァィゥェォ々…‥・,.!?:;)%]}”’";
  constexpr std::u32string_view neverLast = U"（「『【〔《〈([{“‘";
  constexpr std::u32string_view neverFirstAfterBlank = U"!?:;»…%";  // French sets a blank before them, and after «
  const auto before = letters[next - 1], after = letters[next];
  // No line begins with a blank by choice; blanks stay at the end of the line before, where Break
  // leaves them out of its width.
  if (after == ' ' || (IsKatakana(before) && IsKatakana(after))) return false;
  if (before == ' ')
    return neverFirstAfterBlank.find(after) == neverFirstAfterBlank.npos && (next < 2 || letters[next - 2] != U'«');
  if (before == 0x200b) return true;
  // After a hyphen or an en dash only when something above '@' follows: "well-known" may part,
  // while "-5" and "3-4" stay whole.
  if (before == '-' || before == 0x2013) return after > 0x40;
  return (Wide(before) || Wide(after)) && neverFirst.find(after) == neverFirst.npos &&
         neverLast.find(before) == neverLast.npos;
}

using Fonts = std::vector<std::shared_ptr<FontData>>;

// Needs at least one font. The first that has the letter wins, and the first of all stands in when
// none has it, so the result is never null.
FontData* Choose(const Fonts& fonts, char32_t letter, char32_t next) {
  if (next == 0xfe0f && fonts.back()->Has(letter)) return fonts.back().get();  // asks for the coloured form
  for (auto& font : fonts)
    if (font->Has(letter)) return font.get();
  return fonts.front().get();
}

// One glyph or sprite, measured before shrinking and scaling, so neither of them needs the text to
// be shaped again.
struct Spot {
  FontData* font = nullptr;  // none for a sprite
  std::uint32_t glyph = 0;
  std::uint16_t style = 0;
  std::size_t letter = 0;
  float advance = 0;  // in layout units, as the offset
  Vec2 offset;
};

// Holds the letters from first up to but not including last. A line break belongs to no line.
// Blanks at the end are inside the range but not in width, so they don't disturb the alignment.
struct Line {
  std::size_t first = 0, last = 0;  // letters
  float width = 0, height = 0, gapBelow = 0;
  Vec2 place;  // its upper left corner in the node
};

struct Lines {
  std::vector<Line> lines;
  Vec2 size;
  bool brokeWord = false;
};

// As high as the style's size, with the picture's proportions: 64 by 32 pixels at size 30 give a
// width of 60. Without a sprite, or with one of no height, it takes no room.
float SpriteWidth(const Style& style) {
  if (!style.sprite || !style.sprite->height) return 0;
  return style.size * static_cast<float>(style.sprite->width) / static_cast<float>(style.sprite->height);
}

}  // namespace

// --- What is kept of a text ---

struct Text::Shaped {
  // What the shaping depends on besides the text. A new setting that changes lines or pictures
  // must go in here and into LooksOf, or the old shape stays in use. Colours are left out because
  // Draw applies them.
  struct Looks {
    Font* font = nullptr;
    Align align = Center;
    VerticalAlign verticalAlign = Middle;
    bool wrap = false, fit = false, isPlain = false;
    float size = 0, outlineWidth = 0;
    float lineSpacing = 0, letterSpacing = 0, wordSpacing = 0, paragraphSpacing = 0;
    Vec2 corner, room;
    bool operator==(const Looks&) const = default;
  };
  static Looks LooksOf(const Text& text, const Rect& rect) {
    return {.font = text.font.get(),
            .align = text.align,
            .verticalAlign = text.verticalAlign,
            .wrap = text.wrap,
            .fit = text.fit,
            .isPlain = text.isPlain_,
            .size = text.fontSize,
            .outlineWidth = text.outlineWidth,
            .lineSpacing = text.lineSpacing,
            .letterSpacing = text.letterSpacing,
            .wordSpacing = text.wordSpacing,
            .paragraphSpacing = text.paragraphSpacing,
            .corner = rect.Min(),
            .room = rect.Size()};
  }

  std::string text;
  Looks looks;

  Fonts fonts;
  MarkedText marked;
  std::vector<Spot> spots;
  std::vector<float> widths;  // of each letter
  Lines lines;
  float factor = 1;  // of the size, when it had to shrink
  Vec2 preferred;
  bool keepsPhrases = false;  // lines end only where a Japanese phrase does

  // Ready to draw, at one scale; positions are pixels from the node's origin, downwards.
  enum Tint { OutlineColor, TextColor, OwnColor };
  struct Batch {
    std::shared_ptr<Texture> page;
    Tint tint;
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
  };
  std::vector<Batch> batches;
  // The scale at which the batches were made, and the one at the last Draw. They differ while the
  // text grows or shrinks.
  float scale = 0, lastScale = 0;

  void Measure();
  void Wrap(Vec2 room);
  Lines Break(float limit) const;
  void EvenOut();
  void PlaceLines(const Text& owner, const Rect& rect);
  void Rasterise(const Text& owner, float to);
  void Add(const std::shared_ptr<Texture>& page, Tint tint, const Color& color, const Rect& where, const Rect& uv);
};

void Text::Shaped::Measure() {
  auto& letters = marked.letters;
  widths.assign(letters.size(), 0);
  for (std::size_t first = 0; first < letters.size();) {
    const auto styleIndex = marked.styleOf[first];
    auto& style = marked.styles[styleIndex];
    if (letters[first] == '\n') {
      ++first;
      continue;
    }
    // A letter that fell back to style 0, or this character in the text itself, has no sprite and
    // gets a width of 0.
    if (letters[first] == 0xfffc) {
      widths[first] = SpriteWidth(style);
      spots.push_back({nullptr, 0, styleIndex, first, widths[first], {}});
      ++first;
      continue;
    }
    auto next = [&](std::size_t i) { return i + 1 < letters.size() ? letters[i + 1] : 0; };
    auto* font = Choose(fonts, letters[first], next(first));
    std::size_t last = first + 1;
    // A run goes on while style and font stay the same. A joining letter stays in it whatever font
    // has it, since it must be shaped together with the letter before it.
    while (last < std::min(letters.size(), first + kLongestRun) && letters[last] != '\n' && letters[last] != 0xfffc &&
           marked.styleOf[last] == styleIndex &&
           (Joins(letters[last]) || Choose(fonts, letters[last], next(last)) == font))
      ++last;
    for (auto& glyph : font->Shape(std::u32string_view(letters).substr(first, last - first))) {
      // The shaper counts from the start of the run. A letter for which it reports no glyph keeps
      // the width 0, and Break never forces a line to end before such a letter.
      const std::size_t letter = first + glyph.letter;
      float advance = glyph.advance * style.size;
      // Glyphs without an advance, such as accents set over a letter, get no letter spacing, which
      // would push the next letter away.
      if (glyph.advance > 0) advance += looks.letterSpacing;
      if (letters[letter] == ' ') advance += looks.wordSpacing;
      spots.push_back({font, glyph.id, styleIndex, letter, advance, glyph.offset * style.size});
      widths[letter] += advance;
    }
    first = last;
  }
}

// Japanese phrases stay whole, unless that takes room which isn't there.
void Text::Shaped::Wrap(Vec2 room) {
  keepsPhrases = false;
  // First by the ordinary rules, as the measure for the second try.
  lines = Break(room.x);
  if (lines.lines.size() < 2 || std::ranges::none_of(marked.letters, IsHiragana)) return;
  keepsPhrases = true;
  auto byPhrase = Break(room.x);
  // Whole phrases win if no word had to be broken and the text is no higher than the room or the
  // ordinary lines. The flag stays set because EvenOut calls Break again and must follow the same
  // rule.
  keepsPhrases = !byPhrase.brokeWord && byPhrase.size.y <= std::max(room.y, lines.size.y);
  if (keepsPhrases) lines = std::move(byPhrase);
}

// Fills each line as far as it goes and returns to the last place where it may end. With letters
// and blank 10 wide and a limit of 50, "aaa bb" overflows at the second b: the first line ends
// before the first b with a width of 30, and 50 - 40 = 10 is carried over. There is at least one
// line, even for an empty text.
Lines Text::Shaped::Break(float limit) const {
  auto& letters = marked.letters;
  Lines result;
  Line line;
  float width = 0;         // with the blanks at the end
  std::size_t mayEnd = 0;  // the last place where this line may end, and what it measures up to there
  float widthThere = 0, fullWidthThere = 0;
  auto finish = [&](std::size_t last, std::size_t next) {
    line.last = last;
    float size = 0;
    // An empty line takes its height from the letter at its start, usually the line break itself;
    // at the end of the text, from the last letter.
    for (std::size_t i = line.first; i < std::max(last, line.first + 1) && !letters.empty(); ++i)
      size = std::max(size, marked.styles[marked.styleOf[std::min(i, letters.size() - 1)]].size);
    line.height = size * kLineHeight * looks.lineSpacing;
    result.size = {std::max(result.size.x, line.width), result.size.y + line.height};
    result.lines.push_back(line);
    line = {.first = next};
    mayEnd = next;
  };
  for (std::size_t i = 0; i < letters.size(); ++i) {
    if (letters[i] == '\n') {
      finish(i, i + 1);
      // Set after finish, which has stored the line and begun a new one.
      result.lines.back().gapBelow = looks.paragraphSpacing;
      result.size.y += looks.paragraphSpacing;
      width = 0;
      continue;
    }
    if (i > line.first && MayBreak(letters, i) && (!keepsPhrases || EndsPhrase(letters, i))) {
      mayEnd = i;
      widthThere = line.width;
      fullWidthThere = width;
    }
    // Blanks may hang over the end. The first letter of a line stays however wide it is, so that
    // each line takes at least one, and the small allowance absorbs rounding.
    if (letters[i] != ' ' && width + widths[i] > limit + 0.01f && i > line.first && widths[i] > 0) {
      if (mayEnd > line.first) {
        line.width = widthThere;
        width -= fullWidthThere;
        finish(mayEnd, mayEnd);
      } else {
        // No place to end since the line began, so the word is cut right here. Wrap, EvenOut,
        // CutOff and the shrinking in Shape all look at this flag.
        result.brokeWord = true;
        width = 0;
        finish(i, i);
      }
      line.width = width;
    }
    width += widths[i];
    if (letters[i] != ' ') line.width = width;
  }
  finish(letters.size(), letters.size());
  return result;
}

// The narrowest width that needs no more lines, so that the last one isn't left with a single word.
void Text::Shaped::EvenOut() {
  if (lines.lines.size() < 2 || lines.brokeWord) return;
  // Halves the gap between a width taken as too narrow and one that is enough, until 2 units are
  // left. A block 400 wide starts between 200 and 400 and takes seven tries. The lines kept are
  // those of the last width that was enough.
  for (float tooNarrow = lines.size.x / 2, enough = lines.size.x; enough - tooNarrow > 2;) {
    const float width = (tooNarrow + enough) / 2;
    auto tried = Break(width);
    if (tried.brokeWord || tried.lines.size() > lines.lines.size()) {
      tooNarrow = width;
    } else {
      enough = width;
      lines = std::move(tried);
    }
  }
}

Text::Shaped& Text::Shape() const {
  const auto rect = GetNode()->LocalRect();
  const auto looks = Shaped::LooksOf(*this, rect);
  // The reference that is returned holds until a later call finds something changed and replaces
  // the shape.
  if (shaped_ && shaped_->looks == looks && shaped_->text == text) return *shaped_;

  auto made = std::make_shared<Shaped>();
  made->text = text;
  made->looks = looks;
  // A text that changes in the middle of an animation goes on with the same scale, and Draw can
  // still tell whether it rests.
  if (shaped_) {
    made->lastScale = shaped_->lastScale;
    made->scale = shaped_->scale;
  }
  auto standard = Glyphs::Standard();
  // The text's own font comes first. The last of the standard ones is where Choose looks for the
  // coloured form.
  if (font && font->data) made->fonts.push_back(font->data);
  made->fonts.insert(made->fonts.end(), standard.begin(), standard.end());
  if (!made->fonts.empty()) {
    made->marked = MarkReader(text, fontSize, isPlain_).Take();
    made->Measure();
  }

  constexpr float kNoLimit = 1e9f;
  // Ends lines only at line breaks, which gives the preferred width.
  const auto oneLine = made->Break(kNoLimit);
  const bool wraps = wrap && rect.width > 0;
  made->lines = oneLine;
  if (wraps) made->Wrap(rect.Size());
  // Taken before any shrinking, so a layout that asks for it doesn't get a size that depends on
  // factor.
  made->preferred = {oneLine.size.x, made->lines.size.y};
  auto fits = [&] {
    const auto need = made->lines.size * made->factor;
    // A single line may be higher than the rectangle, since its height includes the space between
    // lines.
    return !made->lines.brokeWord && need.x <= rect.width + 0.5f &&
           (need.y <= rect.height + 0.5f || made->lines.lines.size() == 1);
  };
  while (fit && !fits() && made->factor > 0.5f) {
    made->factor = std::max(0.5f, made->factor - 0.05f);
    // Instead of smaller letters, a larger room: at a factor of 0.8 a width of 400 counts as 500
    // at full size.
    if (wraps) made->Wrap(rect.Size() / made->factor);
  }
  if (wraps) made->EvenOut();
  made->PlaceLines(*this, rect);
  shaped_ = std::move(made);
  return *shaped_;
}

std::vector<std::string> Text::Letters() const {
  auto& marked = Shape().marked;
  std::vector<std::string> letters;
  for (std::size_t i = 0; i < marked.letters.size(); ++i) {
    const char32_t letter = marked.letters[i];
    auto& style = marked.styles[marked.styleOf[i]];
    // A joining letter is added to the entry before it, so there can be fewer entries than
    // letters, and their indices then differ from those PlacesOf takes. "<b>Hi</b>" gives "<b>H"
    // and "<b>i"; a line break gives an empty entry, and a sprite its marks alone.
    if (letters.empty() || !Joins(letter)) letters.push_back(letter > U' ' ? style.marks : "");
    if (!style.sprite && letter > U' ') AppendUtf8(letters.back(), letter);
  }
  return letters;
}

void Text::Shaped::Add(const std::shared_ptr<Texture>& page, Tint tint, const Color& color, const Rect& where,
                       const Rect& uv) {
  // Only neighbours share a batch, so what was added later is still drawn later.
  if (batches.empty() || batches.back().page != page || batches.back().tint != tint)
    batches.push_back({page, tint, {}, {}});
  auto& batch = batches.back();
  const auto packed = Painter::Pack(color);
  const auto first = static_cast<std::uint32_t>(batch.vertices.size());
  const auto a = where.Min(), b = where.Max(), c = uv.Min(), d = uv.Max();
  batch.vertices.insert(
      batch.vertices.end(),
      {{a, packed, c}, {{b.x, a.y}, packed, {d.x, c.y}}, {b, packed, d}, {{a.x, b.y}, packed, {c.x, d.y}}});
  batch.indices.insert(batch.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

// Here y points upwards, from the top line down. A line wider than the rectangle has negative room
// and, when centred, hangs over equally on both sides.
void Text::Shaped::PlaceLines(const Text& owner, const Rect& rect) {
  const float height = lines.size.y * factor;
  float y = rect.Center().y + height / 2;
  if (owner.verticalAlign == Top) y = rect.y + rect.height;
  if (owner.verticalAlign == Bottom) y = rect.y + height;
  for (auto& line : lines.lines) {
    const float room = rect.width - line.width * factor;
    float inset = room / 2;
    if (owner.align == Left) inset = 0;
    if (owner.align == Right) inset = room;
    line.place = {rect.x + inset, y};
    y -= (line.height + line.gapBelow) * factor;
  }
}

void Text::Shaped::Rasterise(const Text& owner, float to) {
  scale = to;
  batches.clear();
  const float pixels = scale * factor;

  auto draw = [&](bool outlines) {
    // One pass through the spots serves all lines, so they have to be in the order of their
    // letters.
    auto spot = spots.begin();
    for (auto& line : lines.lines) {
      float x = line.place.x * scale;
      const float middle = line.place.y * scale - line.height * pixels / 2;  // upwards
      // Undoes what Break multiplied in: a height of 38.4 at a line spacing of 1 leads back to the
      // size 32, that of the largest letter in the line. Half the capitals' height below the
      // middle is the baseline, on a whole pixel.
      const float capital = fonts.front()->CapitalHeight() * line.height / kLineHeight / owner.lineSpacing * pixels;
      const float baseline = std::round(middle - capital / 2);
      for (; spot != spots.end() && spot->letter < line.last; ++spot) {
        if (spot->letter < line.first) continue;
        auto& style = marked.styles[spot->style];
        const float advance = spot->advance * pixels;
        if (!spot->font) {
          // Sprites have no outline, but x moves on in both passes, or the outlines after a sprite
          // would miss their letters.
          if (!outlines && style.sprite && style.sprite->texture) {
            const float side = std::round(style.size * pixels), low = std::round(middle - side / 2);
            Add(style.sprite->texture, OwnColor, {}, {std::round(x), -low - side, std::round(advance), side},
                PlaceOnTexture(*style.sprite));
          }
          x += advance;
          continue;
        }
        // Letters stand on quarters of a pixel: 10.3 becomes 10.25, a rectangle at 10 with a
        // picture shifted by 0.25. With the rounded sizes below, this keeps down the number of
        // different pictures asked for.
        const float at = std::round((x + spot->offset.x * pixels) * 4) / 4, whole = std::floor(at);
        const FontData::Style look{.pixels = std::round(style.size * pixels * 8) / 8,
                                   .outline = outlines ? std::round(owner.outlineWidth * scale * 4) / 4 : 0,
                                   .shift = at - whole,
                                   .bold = style.bold,
                                   .italic = style.italic};
        x += advance;
        auto& picture = spot->font->Draw(spot->glyph, look);
        // Nothing to draw for this glyph, though x has already moved past it.
        if (!picture.page) continue;
        const Vec2 size{static_cast<float>(picture.width), static_cast<float>(picture.height)};
        const Vec2 page{static_cast<float>(picture.page->width), static_cast<float>(picture.page->height)};
        const Vec2 corner{whole + static_cast<float>(picture.left),
                          -baseline - std::round(spot->offset.y * pixels) - static_cast<float>(picture.top)};
        const Vec2 uv = Vec2(static_cast<float>(picture.x), static_cast<float>(picture.y)) / page;
        // A letter with a colour mark or a coloured picture must not take on the text's colour, so
        // it goes into a batch of its own kind. The colour of the mark is in the vertices.
        auto tint = style.color || picture.colored ? OwnColor : TextColor;
        if (outlines) tint = OutlineColor;
        Add(picture.page, tint, style.color && !outlines && !picture.colored ? *style.color : Color(),
            Rect::Between(corner, corner + size), Rect::Between(uv, uv + size / page));
      }
    }
  };
  // All outlines come before all letters, so no outline covers the letter next to it.
  if (owner.outlineWidth > 0) draw(true);
  draw(false);
}

// --- Text ---

void Text::SetText(std::string value) { Show(std::move(value), false); }

void Text::SetPlainText(std::string value) { Show(std::move(value), true); }

void Text::Show(std::string value, bool isPlain) {
  if (text == value && isPlain_ == isPlain) return;
  text = std::move(value);
  isPlain_ = isPlain;
  Engine::LayoutChanged();
}

Vec2 Text::PreferredSize() const { return Shape().preferred; }

bool Text::CutOff() const {
  // Unlike the test in Shape, this also counts a single line that is too high.
  auto& shaped = Shape();
  const auto need = shaped.lines.size * shaped.factor, room = GetNode()->Size();
  return shaped.lines.brokeWord || need.x > room.x + 0.5f || need.y > room.y + 0.5f;
}

std::vector<Rect> Text::PlacesOf(std::size_t first, std::size_t last) const {
  auto& shaped = Shape();
  std::vector<Rect> places;
  for (auto& line : shaped.lines.lines) {
    // The part of the range from first up to last that lies in this line. Lines without any of it
    // give no rectangle.
    const auto from = std::max(first, line.first), to = std::min(last, line.last);
    if (from >= to) continue;
    auto width = [&](std::size_t begin, std::size_t end) {
      float sum = 0;
      for (auto i = begin; i < end; ++i) sum += shaped.widths[i];
      return sum * shaped.factor;
    };
    const float height = line.height * shaped.factor;
    places.push_back({line.place.x + width(line.first, from), line.place.y - height, width(from, to), height});
  }
  return places;
}

void Text::Draw(Painter& painter) {
  if (text.empty()) return;
  auto& shaped = Shape();
  if (shaped.fonts.empty()) return;
  auto place = painter.Place(GetNode()->World());
  const float scale = place.up.Length();
  // Too small to see. The negation also stops a scale that is not a number.
  if (!(scale * fontSize > 1)) return;
  // The letters are made for the scale at which the text rests; while it grows or shrinks they are stretched.
  const bool rests = std::abs(scale - std::exchange(shaped.lastScale, scale)) < scale * 1e-4f;
  float wanted = shaped.scale;
  if (rests)
    wanted = scale;
  else if (wanted == 0)
    wanted = scale > 2 * Screen::PixelsPerUnit() ? scale : std::max(scale, Screen::PixelsPerUnit());
  if (shaped.batches.empty() || std::abs(wanted - shaped.scale) > wanted * 1e-4f) shaped.Rasterise(*this, wanted);

  const float stretch = scale / shaped.scale;
  // Upright and at the scale of the pictures, the text is drawn pixel for pixel from a whole
  // pixel, which keeps it sharp. Otherwise its axes are divided by the scale already in the
  // vertices, and up is turned round because those run downwards.
  if (place.right.y == 0 && place.up.x == 0 && place.right.x > 0 && place.up.y < 0 && std::abs(stretch - 1) < 0.002f &&
      std::abs(place.right.x - scale) < 0.002f * scale)
    place = {{1, 0}, {0, 1}, {std::round(place.origin.x), std::round(place.origin.y)}};
  else
    place = {place.right / shaped.scale, -place.up / shaped.scale, place.origin};

  const auto around = painter.tint;
  for (auto& batch : shaped.batches) {
    // Colours come in only here, so fading or recolouring a text needs no new pictures. The
    // outline and the letters with colours of their own follow the text's alpha.
    auto tint = color;
    if (batch.tint == Shaped::OutlineColor) tint = outline.WithAlpha(outline.a * color.a);
    if (batch.tint == Shaped::OwnColor) tint = {1, 1, 1, color.a};
    painter.tint = around * tint;
    painter.Triangles(batch.page, place, batch.vertices, batch.indices);
  }
  painter.tint = around;
}

}  // namespace engine
