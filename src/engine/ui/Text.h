#pragma once
// Text shows a line or a paragraph in its node's rectangle. Marks inside the text change a part of it:
// <color=#ff8800>, <size=30>, <b>, <i>, each closed by </...>; <sprite=Atlas/name> stands alone.

#include "engine/ui/Graphic.h"

namespace engine {

class Text : public Graphic {
 public:
  enum Align { Left, Center, Right };
  enum VerticalAlign { Top, Middle, Bottom };

  std::string text;
  std::shared_ptr<Font> font;  // none is the game's own
  float fontSize = 32;
  Align align = Center;
  VerticalAlign verticalAlign = Middle;  // the middle is that of the capitals
  bool wrap = true;                      // into lines of about the same length
  bool fit = false;                      // shrinks, down to half its size, until the text fits
  Color outline{0, 0, 0, 0};
  float outlineWidth = 0;
  float lineSpacing = 1, letterSpacing = 0;
  float wordSpacing = 0, paragraphSpacing = 0;  // layout units, added to each blank and to each line break
  FIELDS_MORE(Text, Graphic, text, font, fontSize, align, verticalAlign, wrap, fit, outline, outlineWidth, lineSpacing,
              letterSpacing, wordSpacing, paragraphSpacing)

  virtual void SetText(std::string value);
  void SetText(std::int64_t value) { SetText(std::to_string(value)); }
  // For what comes from outside, such as a player's name or a mail: it is shown letter for letter, marks and all.
  virtual void SetPlainText(std::string value);
  Vec2 PreferredSize() const;  // in layout units: the width in one line, and the height within the node's width
  bool CutOff() const;         // the text needs more room than its rectangle has
  // Where letters stand in the node, one rectangle a line. They count without the marks.
  std::vector<Rect> PlacesOf(std::size_t first, std::size_t last) const;
  std::vector<std::string> Letters() const;  // each as a text of its own, with its marks; a space is empty
  void Draw(Painter& painter) override;

 private:
  struct Shaped;
  Shaped& Shape() const;
  void Show(std::string value, bool isPlain);
  bool isPlain_ = false;
  mutable std::shared_ptr<Shaped> shaped_;  // holds until the text, its looks or its rectangle change
};

}  // namespace engine
