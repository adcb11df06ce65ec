/*
 * Draws the sprites that an XML file describes and packs them onto texture pages. AtlasReader
 * builds each sprite in a picture of its own: Add lays the layers with Lay, then Surround puts
 * outline and shadow around the whole. Read then splits, drops, cuts and shrinks the finished
 * pictures, in that order. DrawAtlas sorts them by height, finds their places on shelves and
 * copies the pixels once the page sizes are known. Shared shapes and copied sprites have to stand
 * above their users in the file.
 */
#include "Atlas.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <set>
#include <sstream>

#include "Picture.h"
#include "engine/core/Log.h"
#include "engine/core/Xml.h"

namespace {

constexpr int kPage = 2048;  // wide and high, unless one sprite needs more
constexpr std::size_t kFew = 6;

struct Drawn {
  AtlasEntry entry;
  Picture picture;
};

Vec2 SizeOf(const Picture& picture) { return {static_cast<float>(picture.width), static_cast<float>(picture.height)}; }

// Cuts off what is empty all around; the pivot keeps its place in the picture.
void Cut(Drawn& drawn) {
  auto& [entry, picture] = drawn;
  int left = picture.width, top = picture.height, right = 0, bottom = 0;
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x) {
      // An alpha of 1 in 255 is about 0.0039 and still counts as empty. Right and bottom lie one
      // past the last pixel that counts.
      if (picture.At(x, y).a <= 0.004f) continue;
      left = std::min(left, x);
      right = std::max(right, x + 1);
      top = std::min(top, y);
      bottom = std::max(bottom, y + 1);
    }
  // Nothing was found, so the bounds are still crossed, and the picture stays as it is.
  if (left >= right) return;
  Picture cut(right - left, bottom - top);
  for (int y = 0; y < cut.height; ++y)
    for (int x = 0; x < cut.width; ++x) cut.At(x, y) = picture.At(left + x, top + y);
  const Vec2 whole = SizeOf(picture), part = SizeOf(cut);
  // The pivot counts from the bottom, the rows from the top. In a picture 100 high with the pivot
  // at 0.5, keeping rows 20 to 59 gives (50 - 100 + 60) / 40 = 0.25.
  entry.pivot = {(entry.pivot.x * whole.x - static_cast<float>(left)) / part.x,
                 (entry.pivot.y * whole.y - whole.y + static_cast<float>(bottom)) / part.y};
  picture = std::move(cut);
}

// To an icon, whose longer side has that size.
void Shrink(Drawn& drawn, float icon) {
  Cut(drawn);
  // Measured after the cut, so that empty margins take no part of the icon. With an icon of 64,
  // 300 by 120 pixels become 64 by 26; a very thin sprite keeps at least one pixel.
  const auto whole = SizeOf(drawn.picture), size = whole * (icon / std::max(whole.x, whole.y));
  auto pixels = [](float side) { return std::max(1, static_cast<int>(std::round(side))); };
  Picture small(pixels(size.x), pixels(size.y));
  small.Draw(drawn.picture, SizeOf(small) / 2, SizeOf(small));
  drawn.picture = std::move(small);
}

class AtlasReader {
 public:
  AtlasReader(const std::string& xml, const std::string& file, const std::shared_ptr<Look>& look)
      : source_(xml, file), folder_(std::filesystem::path(file).parent_path()), look_(look) {}

  std::vector<Drawn> Read() {
    for (auto element : Elements(source_.Root())) {
      if (element.name() == std::string_view("defs")) {
        definitions_ += Shapes(element, true);
        continue;
      }
      if (!element.attribute("name")) {
        source_.Report(element, "a sprite needs a name");
        continue;
      }
      // An exception costs this one sprite only: Add appends to drawn_ as its last step, so
      // nothing half drawn stays behind.
      try {
        Add(element);
      } catch (const std::exception& error) {
        source_.Report(element, "{0}", error.what());
      }
    }
    if (source_.Root().attribute("parts").as_bool()) CutIntoParts();
    // Pieces can go only now, since Copy finds them in drawn_ while the sprites are read.
    std::erase_if(drawn_, [this](auto& each) { return pieces_.contains(each.entry.name); });
    if (source_.Root().attribute("cut").as_bool()) std::ranges::for_each(drawn_, Cut);
    if (const float icon = source_.Root().attribute("icon").as_float(); icon > 0)
      for (auto& each : drawn_) Shrink(each, icon);
    return std::move(drawn_);
  }

 private:
  // An attribute of the sprite or, where it has none, of the whole atlas.
  const char* Of(pugi::xml_node sprite, const char* name) const {
    const auto own = sprite.attribute(name);
    // An empty attribute on the sprite counts as its own, so outline="" switches off the outline
    // of the atlas.
    return own ? own.value() : source_.Root().attribute(name).value();
  }

  void Add(pugi::xml_node element) {
    Drawn drawn;
    drawn.entry.name = element.attribute("name").value();
    if (element.attribute("piece").as_bool()) pieces_.insert(drawn.entry.name);
    if (std::ranges::any_of(drawn_,
                            [&](auto& other) { return CompareNames(other.entry.name, drawn.entry.name) == 0; })) {
      source_.Report(element, "there are two sprites '{0}'", drawn.entry.name);
      return;
    }
    Vec2 size;
    if (!size.Parse(Of(element, "size"))) throw std::runtime_error("the sprite needs a size");
    drawn.picture = Picture(static_cast<int>(size.x), static_cast<int>(size.y));
    const float room = std::strtof(Of(element, "room"), nullptr);

    // A Sprite holds layers; another element is itself the one layer, and its size is that of the
    // sprite.
    if (element.name() == std::string_view("Sprite"))
      for (auto layer : Elements(element)) Lay(drawn.picture, layer, room, false);
    else
      Lay(drawn.picture, element, room, true);
    Surround(drawn.picture, element);

    if (const auto slice = element.attribute("slice")) {
      std::istringstream numbers(slice.value());
      auto& entry = drawn.entry;
      // One number serves for all sides: "12" fails at the second read, and the other three become
      // 12. Four numbers are left, top, right and bottom.
      if (numbers >> entry.left && !(numbers >> entry.top >> entry.right >> entry.bottom))
        entry.top = entry.right = entry.bottom = entry.left;
    }
    if (const auto pivot = element.attribute("pivot")) drawn.entry.pivot.Parse(pivot.value());
    drawn_.push_back(std::move(drawn));
  }

  // A sprite is built on the map part by part: "cottage_1-1", "cottage_1-2" and so on, which lie around one pivot.
  void CutIntoParts() {
    // Gathered apart, because a Copy layer that is laid again looks for its sprite in drawn_.
    std::vector<Drawn> parts;
    for (auto& whole : drawn_) {
      if (pieces_.contains(whole.entry.name)) continue;
      const auto element = source_.Root().find_child_by_attribute("name", whole.entry.name.c_str());
      const float room = std::strtof(Of(element, "room"), nullptr);
      std::map<int, Picture> pictures;
      if (element.name() != std::string_view("Sprite")) pictures[1] = whole.picture;
      for (int part = 1; auto layer : Elements(pictures.empty() ? element : pugi::xml_node())) {
        // A layer without a number joins the part of the one before it. Layers marked 1, nothing,
        // 2 and 1 put the first, second and fourth into part 1.
        part = layer.attribute("part").as_int(part);
        Lay(pictures.try_emplace(part, whole.picture.width, whole.picture.height).first->second, layer, room, false);
      }
      for (auto& [part, picture] : pictures) {
        auto& drawn = parts.emplace_back(Drawn{whole.entry, std::move(picture)});
        drawn.entry.name += "-" + std::to_string(part);
        // The part was drawn at the size of the whole and has its pivot, so after the cut the
        // pivots of all parts still mean the same point.
        Cut(drawn);
      }
    }
    drawn_ = std::move(parts);
  }

  // Outline and shadow of a whole sprite or of one layer.
  void Surround(Picture& picture, pugi::xml_node element) const {
    const bool sprite = element.parent() == source_.Root();
    // Only a whole sprite falls back on the atlas; if layers did, each would get the outline of
    // the atlas as well.
    const std::string outline = sprite ? Of(element, "outline") : element.attribute("outline").value();
    const std::string shadow = sprite ? Of(element, "shadow") : element.attribute("shadow").value();
    std::string color;
    if (std::istringstream words(outline); !outline.empty()) {
      float width = 0;
      words >> width >> color;
      picture.Outline(width, ColorOf(color));
    }
    // Made after the outline, from the outlined picture. A shadow that names no colour takes the
    // outline's, which is still in color.
    if (std::istringstream words(shadow); !shadow.empty()) {
      Vec2 offset;
      float softness = 0;
      words >> offset.x >> offset.y >> softness >> color;
      picture.Shadow(offset, softness, ColorOf(color));
    }
  }

  void Lay(Picture& sprite, pugi::xml_node layer, float room, bool whole) {
    const std::string_view kind = layer.name();
    Picture picture;
    if (kind == "Svg")
      picture = Picture::FromSvg(definitions_ + Shapes(layer, false), sprite.width, sprite.height);
    else if (kind == "Picture")
      picture = Picture::FromFile(folder_ / layer.attribute("file").value());
    else if (kind == "Copy")
      picture = Copy(layer.attribute("sprite").value());
    else
      throw std::runtime_error("there is no layer '" + std::string(kind) + "'");

    if (layer.attribute("hue") || layer.attribute("saturation") || layer.attribute("light"))
      picture.Recolor(layer.attribute("hue").as_float(0), layer.attribute("saturation").as_float(1),
                      layer.attribute("light").as_float(1));
    if (const auto color = layer.attribute("color")) picture.Multiply(ColorOf(color.value()));
    if (const auto tint = layer.attribute("tint")) picture.Tint(ColorOf(tint.value()));
    if (const auto alpha = layer.attribute("alpha")) picture.Fade(alpha.as_float());

    // The longest side takes the size.
    Vec2 size = SizeOf(picture), middle = SizeOf(sprite) / 2;
    const auto own = whole ? pugi::xml_attribute() : layer.attribute("size");
    // An Svg is already drawn at the size of the sprite, so without a size of its own it is not
    // fitted, and room does not count.
    if (kind != "Svg" || own) {
      Vec2 wanted = SizeOf(sprite) - Vec2(room * 2, room * 2);
      if (own) wanted.Parse(own.value());
      // In a sprite of 100 by 100 with a room of 10, a picture of 200 by 50 may fill 80 by 80: the
      // smaller ratio, 0.4, makes it 80 by 20.
      size = size * std::min(wanted.x / size.x, wanted.y / size.y);
    }
    if (const auto at = layer.attribute("at")) middle.Parse(at.value());
    const float turn = layer.attribute("turn").as_float();
    const bool flip = layer.attribute("flip").as_bool();
    if (!whole && (layer.attribute("outline") || layer.attribute("shadow"))) {
      // A sheet of the sprite's size takes the layer scaled and turned, so that its outline is
      // measured in pixels of the sprite and goes round this layer alone.
      Picture alone(sprite.width, sprite.height);
      alone.Draw(picture, middle, size, turn, flip);
      Surround(alone, layer);
      sprite.Draw(alone, SizeOf(sprite) / 2, SizeOf(sprite));
    } else {
      sprite.Draw(picture, middle, size, turn, flip);
    }
  }

  Picture Copy(std::string_view name) const {
    // The copy has the outline and shadow of its model but is not cut, as that comes after all are
    // read.
    const auto found = std::ranges::find(drawn_, name, [](auto& each) -> std::string_view { return each.entry.name; });
    if (found == drawn_.end()) throw std::runtime_error("there is no sprite '" + std::string(name) + "' above");
    return found->picture;
  }

  Color ColorOf(std::string_view text) const {
    Color color;
    // The first character is dropped for the lookup, so "@gold" asks for "gold"; what the palette
    // lacks is parsed as it stands. The min keeps substr from throwing on an empty text.
    if (const auto* named = Look::Find(look_, &Look::colors, text.substr(std::min<std::size_t>(1, text.size()))))
      return *named;
    if (!color.Parse(text)) throw std::runtime_error("there is no colour '" + std::string(text) + "'");
    return color;
  }

  // The inside of an element as text, with the palette's colours written out.
  std::string Shapes(pugi::xml_node element, bool itself) const {
    std::ostringstream out;
    if (itself)
      element.print(out, "", pugi::format_raw);
    else
      for (auto shape : element.children()) shape.print(out, "", pugi::format_raw);
    const auto text = out.str();
    std::string shapes;
    for (std::size_t i = 0; i < text.size();) {
      if (text[i] != '@') {
        shapes += text[i++];
        continue;
      }
      auto end = i + 1;
      while (end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
      shapes += ColorOf(std::string_view(text).substr(i, end - i)).Print().substr(0, 7);
      i = end;
    }
    return shapes;
  }

  XmlFile source_;
  std::filesystem::path folder_;
  std::shared_ptr<Look> look_;
  std::string definitions_;
  std::vector<Drawn> drawn_;
  std::set<std::string> pieces_;  // are only copied, and left out in the end
};

// Copies a sprite onto its page, with its edge repeated all around so that a scaled sprite never shows its neighbour.
void Place(const Texture& sprite, AtlasEntry& entry, Texture& page, int x, int y) {
  // The entry gives the sprite without its border: one 10 wide, placed at 0, has x 1 and fills
  // columns 0 to 11.
  entry.x = x + 1;
  entry.y = y + 1;
  entry.width = sprite.width;
  entry.height = sprite.height;
  for (int row = -1; row <= sprite.height; ++row)
    for (int column = -1; column <= sprite.width; ++column)
      page.pixels[static_cast<std::size_t>((entry.y + row) * page.width + entry.x + column)] =
          sprite.pixels[static_cast<std::size_t>(std::clamp(row, 0, sprite.height - 1) * sprite.width +
                                                 std::clamp(column, 0, sprite.width - 1))];
}

}  // namespace

DrawnAtlas DrawAtlas(const Source& source, const std::shared_ptr<Look>& look) {
  auto drawn = AtlasReader(source.bytes, source.file, look).Read();
  DrawnAtlas atlas;

  // Shelves: the highest sprites first, side by side.
  std::ranges::stable_sort(drawn, std::greater(), [](auto& each) { return each.picture.height; });
  long area = 0;
  int widest = 0;
  for (auto& [entry, picture] : drawn) {
    area += (picture.width + 2) * (picture.height + 2);
    widest = std::max(widest, picture.width + 2);
  }
  // A tenth more than the bare area leaves room for gaps: 400000 pixels give a width of 663.
  const int square = static_cast<int>(std::sqrt(static_cast<double>(area) * 1.1));
  const int width = std::max(widest, std::min(kPage, square));
  // A few large sprites would leave half of a shelf empty.
  const bool onePerPage = drawn.size() <= kFew;
  int x = 0, y = 0, shelf = 0;
  std::vector<Vec2> places;
  for (auto& [entry, picture] : drawn) {
    const int w = picture.width + 2, h = picture.height + 2;
    if (x + w > width) {
      x = 0;
      y += shelf;
      shelf = 0;
    }
    // A sprite higher than kPage also starts a page, which then grows to hold it.
    if (atlas.pages.empty() || onePerPage || y + h > kPage) {
      atlas.pages.emplace_back();
      x = y = shelf = 0;
    }
    entry.page = static_cast<int>(atlas.pages.size()) - 1;
    places.push_back({static_cast<float>(x), static_cast<float>(y)});
    shelf = std::max(shelf, h);
    x += w;
    auto& page = atlas.pages.back();
    page.width = std::max(page.width, x);
    page.height = std::max(page.height, y + h);
  }
  // Place steps from row to row by the page's width, so the pixels are allotted only after the
  // last sprite has widened its page.
  for (auto& page : atlas.pages) page.pixels.resize(static_cast<std::size_t>(page.width * page.height));
  for (std::size_t i = 0; i < drawn.size(); ++i) {
    auto& [entry, picture] = drawn[i];
    Place(picture.ToTexture(), entry, atlas.pages[static_cast<std::size_t>(entry.page)], static_cast<int>(places[i].x),
          static_cast<int>(places[i].y));
    atlas.file.sprites.push_back(entry);
  }
  atlas.file.pages = static_cast<int>(atlas.pages.size());
  std::ranges::sort(atlas.file.sprites, [](auto& a, auto& b) { return CompareNames(a.name, b.name) < 0; });
  return atlas;
}
