/*
 * Turns one source into the entries of a bundle, choosing by the ending of its name and, for XML,
 * by the root element. Atlases and pictures end as TGA, films and sounds are rendered, and the
 * rest is passed on with its bytes unchanged. Ingredients gathers what a drawn result depends on,
 * so that a sum over it changes when the result could.
 */
#include "Convert.h"

#include <filesystem>

#include "Atlas.h"
#include "Film.h"
#include "Picture.h"
#include "Sound.h"
#include "engine/core/Log.h"
#include "engine/core/Xml.h"
#include "engine/io/Files.h"

namespace {

// 32 bits a pixel, the top row first: nothing is left to decode.
std::string ToTga(const Texture& texture) {
  // The header has 18 bytes, and those not set below stay zero. Type 2 is uncompressed true
  // colour.
  std::string tga(18, '\0');
  tga[2] = 2;
  // Sizes take two bytes, the low one first: a width of 576 is 0x240, written as 0x40 and 0x02.
  tga[12] = static_cast<char>(texture.width);
  tga[13] = static_cast<char>(texture.width >> 8);
  tga[14] = static_cast<char>(texture.height);
  tga[15] = static_cast<char>(texture.height >> 8);
  tga[16] = 32;
  // Eight bits of alpha, and rows that start at the top.
  tga[17] = 0x28;
  // A pixel has red in its lowest byte, while TGA wants blue, green, red, alpha: opaque red,
  // 0xff0000ff, becomes 00 00 ff ff.
  for (auto pixel : texture.pixels)
    for (int shift : {16, 8, 0, 24}) tga += static_cast<char>(pixel >> shift);
  return tga;
}

// Copies the sprite's rectangle row by row, so it has to lie wholly within its page.
Texture CutOut(const DrawnAtlas& atlas, const AtlasEntry& sprite) {
  const auto& page = atlas.pages[static_cast<std::size_t>(sprite.page)];
  Texture picture;
  picture.width = sprite.width;
  picture.height = sprite.height;
  for (int y = sprite.y; y < sprite.y + sprite.height; ++y) {
    const auto row = page.pixels.begin() + y * page.width + sprite.x;
    picture.pixels.insert(picture.pixels.end(), row, row + sprite.width);
  }
  return picture;
}

std::vector<PackedEntry> ConvertAtlas(const Source& source, const std::shared_ptr<Look>& look, bool plain) {
  const auto atlas = DrawAtlas(source, look);
  std::vector<PackedEntry> entries;
  // A loose atlas leaves no description behind, just a picture for each sprite under the sprite's
  // own name.
  if (IsLooseAtlas(source)) {
    for (auto& sprite : atlas.file.sprites)
      entries.push_back({ToLower(sprite.name) + ".tga", ToTga(CutOut(atlas, sprite)), plain});
    return entries;
  }
  const auto name = ToLower(source.Stem());
  entries.push_back({name + ".spriteatlas", WriteJson(atlas.file)});
  // Pages are told apart by their index: "trees.0.tga", "trees.1.tga".
  for (std::size_t i = 0; i < atlas.pages.size(); ++i)
    entries.push_back({name + "." + std::to_string(i) + ".tga", ToTga(atlas.pages[i]), plain});
  return entries;
}

std::vector<PackedEntry> ConvertXml(std::string_view folder, const Source& source, const std::shared_ptr<Look>& look) {
  const auto name = ToLower(source.Stem());
  const XmlFile xml(source.bytes, source.file);
  const std::string_view root = xml.Root().name();
  if (root == "Atlas") return ConvertAtlas(source, look, !xml.Root().attribute("deflated").as_bool());
  if (root == "Film") return {{name + ".bytes", ShootFilm(source, look), true}};
  if (root == "Sounds") return PlaySounds(xml);
  if (root == "Clips") return {{name + ".anim", source.bytes}};
  if (root == "Look") return {{name + ".look", source.bytes}};
  // A root that none of the cases above knows is a prefab or plain data, which the folder's path
  // decides.
  return {{name + (folder.find("Prefabs") != folder.npos ? ".prefab" : ".xml"), source.bytes}};
}

}  // namespace

std::vector<PackedEntry> Convert(std::string_view folder, const Source& source, const std::shared_ptr<Look>& look) {
  const auto name = ToLower(source.name);
  try {
    if (name.ends_with(".xml")) return ConvertXml(folder, source, look);
    if (name.ends_with(".png") || name.ends_with(".jpg"))
      return {{ToLower(source.Stem()) + ".tga", ToTga(Picture::FromFile(source.file).ToTexture()), true}};
    // Parsed for the report alone: the bytes are packed as they are, whatever comes out.
    if (name.ends_with(".json")) ParseOrReport(source);
    return {{name, source.bytes}};
  } catch (const std::exception& error) {
    Log::Error("{0}: {1}", source.file, error.what());
    return {};
  }
}

std::string Ingredients(const Source& source, const std::shared_ptr<Look>& look) {
  // The zero bytes keep name and content apart, so that "a" with "bc" differs from "ab" with "c".
  auto all = source.name + '\0' + source.bytes + '\0';
  if (!IsDrawn(source)) return all;
  // Only colours that the source mentions count, so changing another one leaves this result valid.
  // A name that begins a longer one matches as well, which costs at most a needless redraw.
  if (look)
    for (auto& [name, color] : look->colors)
      if (source.bytes.find("@" + name) != source.bytes.npos) all += name + color.Print();
  if (source.bytes.find("<Picture") == source.bytes.npos) return all;
  const XmlFile xml(source.bytes, source.file);
  // Picture files are found beside the source. One that can't be read adds nothing here.
  for (auto& picture : xml.Root().select_nodes("//Picture"))
    all += Files::Read(std::filesystem::path(source.file).replace_filename(picture.node().attribute("file").value()))
               .value_or("");
  return all;
}

bool IsAtlas(const Source& source) {
  return source.name.ends_with(".xml") && source.bytes.find("<Atlas") != source.bytes.npos;
}

bool IsLooseAtlas(const Source& source) {
  return IsAtlas(source) && source.bytes.find(R"( loose="true")") != source.bytes.npos;
}

bool IsDrawn(const Source& source) { return IsAtlas(source) || IsFilm(source); }

std::optional<Json> ParseOrReport(const Source& source) {
  try {
    return Json::Parse(source.bytes);
  } catch (const JsonError& error) {
    constexpr std::string_view kLine = "line ";
    Log::Error("{0}:{1}", source.file, error.what() + kLine.size());
    return {};
  }
}
