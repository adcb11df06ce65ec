#pragma once
// Glyphs turns letters into small pictures on shared textures. Only Text needs it.

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/io/Assets.h"

namespace engine {

// One face of a font.
struct FontData {
  virtual ~FontData() = default;
  virtual bool Has(char32_t letter) const = 0;
  virtual float CapitalHeight() const = 0;  // of the size

  struct Glyph {
    std::uint32_t id = 0;
    std::size_t letter = 0;  // the first of those that it stands for
    float advance = 0;       // of the size, as the next two
    Vec2 offset;
  };
  virtual std::vector<Glyph> Shape(std::u32string_view letters) = 0;

  struct Style {
    float pixels = 0;   // the size
    float outline = 0;  // widened by so many pixels
    float shift = 0;    // to the right, below one pixel
    bool bold = false, italic = false;
    auto operator<=>(const Style&) const = default;
  };
  struct Picture {
    std::shared_ptr<Texture> page;            // none when the glyph is blank
    int x = 0, y = 0, width = 0, height = 0;  // on the page
    int left = 0, top = 0;                    // from the pen, in pixels; up is positive
    bool colored = false;
  };
  virtual const Picture& Draw(std::uint32_t glyph, const Style& style) = 0;
};

class Glyphs {
 public:
  // None, with a log line, when the file is no font.
  // `weight` makes the strokes thicker, by a part of the size.
  static std::shared_ptr<FontData> Open(const std::string& file, int face = 0, float weight = 0);
  // The game's own font, then those that help out with what it lacks.
  static std::span<const std::shared_ptr<FontData>> Standard();
  static std::optional<std::string> MissingFont();  // the file of one of those that isn't installed
  // Han letters look different in Chinese, Japanese and Korean.
  static void SetLanguage(std::string_view code);
};

}  // namespace engine
