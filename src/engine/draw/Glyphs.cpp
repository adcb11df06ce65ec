/*
 * Opens fonts, shapes text with HarfBuzz and draws glyphs with FreeType into textures that all
 * faces share. A caller takes a face from Open or Standard, gets glyph numbers and advances from
 * Shape, and passes each number to Draw, which renders it once per style and remembers where it
 * lies. When too many pages have been filled, all are dropped at once and a generation number goes
 * up, by which each face notices that its remembered pictures are stale. Pages, generation and the
 * list of standard fonts are plain globals without locks.
 */
#include "engine/draw/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb.h>

#include <cmath>
#include <filesystem>
#include <map>
#include <utility>

#include "engine/core/Log.h"
#include "engine/io/Files.h"

namespace engine {

namespace {

constexpr int kPage = 512;          // pixels on a side
constexpr std::size_t kPages = 24;  // more are forgotten; texts keep what they show

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// --- Pages ---

struct Place {
  std::shared_ptr<Texture> page;
  int x = 0, y = 0;
};

// Fills textures shelf by shelf.
class Pages {
 public:
  // Leaves a clear pixel around each picture, so that smooth sampling doesn't pick up its
  // neighbour.
  Place Take(int width, int height) {
    // What doesn't fit a page with its margin, so anything above 510 pixels, gets a texture of its
    // own and leaves the current shelf as it is.
    if (width + 2 > kPage || height + 2 > kPage) return {NewPage(width + 2, height + 2), 1, 1};
    // Pictures 100 wide start at 1, 102, 203, 304 and 405; a sixth would end beyond 512 and opens
    // a new shelf. This has to come before the check of the height, since it moves y_.
    if (x_ + width + 1 > kPage) {
      x_ = 1;
      y_ += shelf_ + 1;
      shelf_ = 0;
    }
    if (!page_ || y_ + height + 1 > kPage) {
      page_ = NewPage(kPage, kPage);
      ++count_;
      x_ = y_ = 1;
      shelf_ = 0;
    }
    const Place place{page_, x_, y_};
    x_ += width + 1;
    shelf_ = std::max(shelf_, height);
    return place;
  }
  std::size_t Count() const { return count_; }
  // Only this reference to the page goes. Pictures share its ownership, so a page lives on while
  // somebody still holds one of them.
  void Forget() { *this = {}; }

 private:
  static std::shared_ptr<Texture> NewPage(int width, int height) {
    auto page = std::make_shared<Texture>();
    page->name = "letters";
    page->width = width;
    page->height = height;
    // Clear, but white like the letters themselves, so that blending at their edges brings in no
    // dark colour.
    page->pixels.assign(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), 0x00ffffff);
    return page;
  }

  std::shared_ptr<Texture> page_;
  int x_ = 1, y_ = 1, shelf_ = 0;
  std::size_t count_ = 0;
};

Pages pages;
// Goes up whenever the pages are forgotten. Each face compares it with its own copy at the next
// Draw.
std::uint64_t generation = 0;  // of the pages

// --- Faces ---

class Face : public FontData {
 public:
  // Takes over both handles and releases them in the destructor. HarfBuzz measures in font units
  // unless told otherwise, so unit_ turns its values into parts of the size.
  Face(FT_Face face, hb_font_t* shaper, float weight)
      : face_(face),
        shaper_(shaper),
        unit_(1 / static_cast<float>(hb_face_get_upem(hb_font_get_face(shaper)))),
        weight_(weight) {
    auto* os2 = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
    // The height of capitals is in the OS/2 table only from version 2 on, and FreeType marks a
    // missing table with 0xffff. Otherwise the default of 0.7 stays.
    if (os2 && os2->version >= 2 && os2->version != 0xffff && os2->sCapHeight > 0) capital_ = os2->sCapHeight * unit_;
  }
  ~Face() override {
    hb_font_destroy(shaper_);
    FT_Done_Face(face_);
  }

  bool Has(char32_t letter) const override { return FT_Get_Char_Index(face_, letter) != 0; }
  float CapitalHeight() const override { return capital_; }

  std::vector<Glyph> Shape(std::u32string_view letters) override {
    // One buffer serves all calls and faces, so it has to be emptied first.
    static hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(letters.data()),
                        static_cast<int>(letters.size()), 0, static_cast<int>(letters.size()));
    // Script and direction are guessed from the letters, so these must already be in the buffer.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(shaper_, buffer, nullptr, 0);
    unsigned count = 0;
    auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
    auto* positions = hb_buffer_get_glyph_positions(buffer, &count);
    std::vector<Glyph> glyphs;
    for (unsigned i = 0; i < count; ++i) {
      auto scaled = [&](hb_position_t value) { return static_cast<float>(value) * unit_; };
      const float advance = scaled(positions[i].x_advance);
      glyphs.push_back({infos[i].codepoint,
                        infos[i].cluster,
                        advance > 0 ? advance + weight_ / 2 : advance,
                        {scaled(positions[i].x_offset), scaled(positions[i].y_offset)}});
    }
    return glyphs;
  }

  // The reference points into pictures_, which a later Draw may clear, so copy the picture to keep
  // it.
  const Picture& Draw(std::uint32_t glyph, const Style& style) override {
    // Checked before anything is drawn, so the picture returned by this call always lies on a
    // current page.
    if (pages.Count() > kPages) {
      pages.Forget();
      ++generation;
    }
    if (generation_ != generation) {
      pictures_.clear();
      generation_ = generation;
    }
    // Blank glyphs and failed ones are remembered too, as an empty picture, and aren't tried
    // again.
    auto [found, added] = pictures_.try_emplace({glyph, style});
    if (added) found->second = FT_HAS_COLOR(face_) ? DrawColored(glyph, style) : DrawPlain(glyph, style);
    return found->second;
  }

 private:
  Picture DrawPlain(std::uint32_t glyph, const Style& style) {
    // FreeType counts in 64ths: 20 pixels are 1280. At 72 dots per inch, a point is a pixel.
    const auto size = static_cast<FT_F26Dot6>(std::lround(style.pixels * 64));
    if (size <= 0 || FT_Set_Char_Size(face_, 0, size, 72, 72) ||
        FT_Load_Glyph(face_, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT))
      return {};
    auto& outline = face_->glyph->outline;
    if (const float weight = weight_ + (style.bold ? 0.04f : 0); weight > 0) {
      const auto more = static_cast<FT_Pos>(weight * static_cast<float>(size));
      FT_Outline_Embolden(&outline, more);
      FT_Outline_Translate(&outline, -more / 2, -more / 2);  // it grows to all sides
    }
    if (style.italic) {
      // In 16.16 fixed point 0x3000 is 0.1875, so a point 16 pixels above the baseline moves 3 to
      // the right.
      FT_Matrix slant{0x10000, 0x3000, 0, 0x10000};
      FT_Outline_Transform(&outline, &slant);
    }
    FT_Outline_Translate(&outline, static_cast<FT_Pos>(std::lround(style.shift * 64)), 0);
    FT_Glyph shape = nullptr;
    // A copy of the glyph, which has to be released below; the slot it came from belongs to the
    // face.
    if (FT_Get_Glyph(face_->glyph, &shape)) return {};
    if (style.outline > 0) {
      static FT_Stroker stroker = [] {
        FT_Stroker made = nullptr;
        FT_Stroker_New(Library(), &made);
        return made;
      }();
      FT_Stroker_Set(stroker, static_cast<FT_Fixed>(std::lround(style.outline * 64)), FT_STROKER_LINECAP_ROUND,
                     FT_STROKER_LINEJOIN_ROUND, 0);
      // Replaces the shape by its outer border, which is filled when drawn. The outline is thus a
      // larger letter to lay behind the plain one.
      FT_Glyph_StrokeBorder(&shape, stroker, false, true);
    }
    Picture picture;
    // On success the call frees the old shape and puts the bitmap in its place; on failure the old
    // one stays. Either way FT_Done_Glyph has exactly one to release.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
      auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
      auto& bitmap = drawn->bitmap;
      if (bitmap.width && bitmap.rows) {
        picture = Reserve(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), drawn->left, drawn->top);
        for (int y = 0; y < picture.height; ++y)
          for (int x = 0; x < picture.width; ++x)
            Pixel(picture, x, y) = 0xffffff | static_cast<std::uint32_t>(bitmap.buffer[y * bitmap.pitch + x]) << 24;
      }
    }
    FT_Done_Glyph(shape);
    return picture;
  }

  // Colour fonts bring pictures of one size, which are brought to the right one here.
  Picture DrawColored(std::uint32_t glyph, const Style& style) {
    if (style.outline > 0 || !face_->num_fixed_sizes || FT_Select_Size(face_, 0) ||
        FT_Load_Glyph(face_, glyph, FT_LOAD_COLOR))
      return {};
    auto& bitmap = face_->glyph->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
    // y_ppem is in 64ths too. For 32 pixels from a font of 128 the scale is 2048 / 8192 = 0.25,
    // and a bitmap 100 wide becomes 25.
    const float scale = style.pixels * 64 / static_cast<float>(face_->available_sizes[0].y_ppem);
    auto scaled = [&](float length) { return static_cast<int>(std::lround(length * scale)); };
    const int width = scaled(static_cast<float>(bitmap.width)), height = scaled(static_cast<float>(bitmap.rows));
    if (width <= 0 || height <= 0) return {};
    auto picture = Reserve(width, height, scaled(static_cast<float>(face_->glyph->bitmap_left)),
                           scaled(static_cast<float>(face_->glyph->bitmap_top)));
    picture.colored = true;
    // Each pixel is the mean of what it covers; the font's colours are premultiplied.
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) {
        const auto across = Covered(x, width, bitmap.width), down = Covered(y, height, bitmap.rows);
        float sums[4] = {}, weight = 0;
        for (int row = down.first; row < down.last; ++row)
          for (int column = across.first; column < across.last; ++column) {
            const float part = down.Part(row) * across.Part(column);
            const auto* pixel = bitmap.buffer + row * bitmap.pitch + column * 4;
            for (int i = 0; i < 4; ++i) sums[i] += static_cast<float>(pixel[i]) * part;
            weight += part;
          }
        const float alpha = sums[3] / weight;
        auto color = [&](int i) {
          // Dividing by the summed alpha undoes the premultiplication: 64 at alpha 128 becomes
          // 128. Where all is clear there is nothing to divide by.
          return sums[3] > 0 ? static_cast<std::uint32_t>(std::min(255.0f, sums[i] / sums[3] * 255 + 0.5f)) : 0;
        };
        Pixel(picture, x, y) =
            color(2) | color(1) << 8 | color(0) << 16 | static_cast<std::uint32_t>(alpha + 0.5f) << 24;
      }
    return picture;
  }

  // A stretch of the source, in its pixels: `first` is included, `last` isn't. Part tells how much
  // of one pixel lies within.
  struct Span {
    float from, to;
    int first, last;
    float Part(int pixel) const {
      return std::min(to, static_cast<float>(pixel + 1)) - std::max(from, static_cast<float>(pixel));
    }
  };
  // From 10 pixels to 4 the step is 2.5, so pixel 1 covers 2.5 to 5: half of pixel 2 and all of 3
  // and 4. The 0.001 keeps a rounding error from adding a pixel that has next to no part in it.
  static Span Covered(int pixel, int size, unsigned sourceSize) {
    const float step = static_cast<float>(sourceSize) / static_cast<float>(size);
    const float from = static_cast<float>(pixel) * step, to = std::min(from + step, static_cast<float>(sourceSize));
    return {from, to, static_cast<int>(from), static_cast<int>(std::ceil(to - 0.001f))};
  }

  static Picture Reserve(int width, int height, int left, int top) {
    auto place = pages.Take(width, height);
    // From the first picture on, a page's version isn't 0, so Coverage::Of and Painter's halving
    // leave it alone; both count on pixels that stay.
    ++place.page->version;
    return {place.page, place.x, place.y, width, height, left, top, false};
  }
  static std::uint32_t& Pixel(const Picture& picture, int x, int y) {
    return picture.page->pixels[static_cast<std::size_t>((picture.y + y) * picture.page->width + picture.x + x)];
  }

  FT_Face face_;
  hb_font_t* shaper_;
  float unit_, weight_;
  float capital_ = 0.7f;
  std::uint64_t generation_ = 0;
  std::map<std::pair<std::uint32_t, Style>, Picture> pictures_;
};

// --- The game's own fonts ---

int hanForms = 2;  // the face of the CJK collection: 0 Japanese, 1 Korean, 2 simplified Chinese
std::vector<std::shared_ptr<FontData>> standard;
// Kept apart from the list, so that a system without any of the fonts isn't searched again at each
// call.
bool opened = false;

}  // namespace

std::shared_ptr<FontData> Glyphs::Open(const std::string& file, int face, float weight) {
  FT_Face opened = nullptr;
  if (FT_New_Face(Library(), file.c_str(), face, &opened)) {
    Log::Error("{0} is missing or no font", file);
    return nullptr;
  }
  auto* blob = hb_blob_create_from_file(file.c_str());
  auto* shapes = hb_face_create(blob, static_cast<unsigned>(face));
  auto* shaper = hb_font_create(shapes);
  // The font holds on to its face and the face to its blob, so the local references can go at
  // once.
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);
  return std::make_shared<Face>(opened, shaper, weight);
}

namespace {

struct FontFile {
  const char* path;  // below the system's fonts
  float weight = 0;
  bool hasHanForms = false;  // a face for each
};
// The order is that of Standard's list, so the first file holds the main font.
constexpr FontFile kFonts[] = {
    {.path = "truetype/quicksand/Quicksand-Bold.ttf", .weight = 0.03f},
    {.path = "truetype/manrope/Manrope-Bold.ttf", .weight = 0.025f},  // Cyrillic
    {.path = "opentype/noto/NotoSansCJK-Bold.ttc", .hasHanForms = true},
    {.path = "truetype/noto/NotoColorEmoji.ttf"},
};

// A release brings its fonts along; the developers' game takes those of the system.
std::filesystem::path PlaceOf(const FontFile& font) {
  const std::filesystem::path installed = Files::ShippedFolder() + "/fonts", path = font.path;
  std::error_code error;
  // The release's folder is flat, so only the file name counts there; below the system's fonts it
  // is the whole path.
  return std::filesystem::is_directory(installed, error) ? installed / path.filename() : "/usr/share/fonts" / path;
}

}  // namespace

// The span looks into the global list, so it must not be kept across SetLanguage, which clears
// that list. A font that fails to open is left out, and the others keep their order.
std::span<const std::shared_ptr<FontData>> Glyphs::Standard() {
  if (opened) return standard;
  opened = true;
  for (auto& file : kFonts)
    if (auto font = Open(PlaceOf(file), file.hasHanForms ? hanForms : 0, file.weight))
      standard.push_back(std::move(font));
  if (standard.empty()) Log::Error("no font is installed, so texts stay invisible");
  return standard;
}

std::optional<std::string> Glyphs::MissingFont() {
  std::error_code error;
  for (auto& font : kFonts)
    if (!std::filesystem::is_regular_file(PlaceOf(font), error)) return PlaceOf(font);
  return std::nullopt;
}

void Glyphs::SetLanguage(std::string_view code) {
  // Whatever is neither Japanese nor Korean gets the simplified Chinese forms.
  int forms = 2;
  if (code.starts_with("ja") || code.starts_with("jp")) forms = 0;
  if (code.starts_with("ko") || code.starts_with("kr")) forms = 1;
  // Only a real change drops the fonts; the next call of Standard opens them again. Faces that
  // somebody still holds stay alive.
  if (hanForms != forms) {
    hanForms = forms;
    standard.clear();
    opened = false;
  }
}

}  // namespace engine
