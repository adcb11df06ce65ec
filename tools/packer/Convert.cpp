#include "Convert.h"

#include "Atlas.h"
#include "Picture.h"
#include "Sound.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Xml.h"

namespace {

// 32 bits a pixel, the top row first: nothing is left to decode.
std::string ToTga(const Texture& texture) {
  std::string tga(18, '\0');
  tga[2] = 2;
  tga[12] = static_cast<char>(texture.width), tga[13] = static_cast<char>(texture.width >> 8);
  tga[14] = static_cast<char>(texture.height), tga[15] = static_cast<char>(texture.height >> 8);
  tga[16] = 32, tga[17] = 0x28;
  for (auto pixel : texture.pixels)
    for (int shift : {16, 8, 0, 24}) tga += static_cast<char>(pixel >> shift);
  return tga;
}

}  // namespace

std::vector<PackedEntry> Convert(const std::filesystem::path& file, const std::shared_ptr<Look>& look) {
  const auto name = ToLower(file.stem().string()), ending = ToLower(file.extension().string());
  const auto bytes = Files::Read(file).value();

  if (ending == ".png" || ending == ".jpg") return {{name + ".tga", ToTga(Picture::FromFile(file).ToTexture()), true}};
  if (ending != ".xml") return {{name + ending, bytes, false}};

  const auto path = file.string();
  const XmlFile xml(bytes, path);
  const std::string_view root = xml.Root().name();
  if (root == "Atlas") {
    const auto atlas = DrawAtlas(bytes, file, look);
    std::vector<PackedEntry> entries{{name + ".spriteatlas", WriteJson(atlas.file), false}};
    for (std::size_t i = 0; i < atlas.pages.size(); ++i)
      entries.push_back({name + "." + std::to_string(i) + ".tga", ToTga(atlas.pages[i]),
                         !xml.Root().attribute("deflated").as_bool()});
    return entries;
  }
  if (root == "Sounds") return PlaySounds(xml);
  if (root == "Clips") return {{name + ".anim", bytes, false}};
  if (root == "Look") return {{name + ".look", bytes, false}};
  const bool prefab = std::ranges::find(file, "Prefabs") != file.end();
  return {{name + (prefab ? ".prefab" : ".xml"), bytes, false}};
}
