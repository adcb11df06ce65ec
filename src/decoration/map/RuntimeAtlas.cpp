/*
 * Gathers the sprites of renderers in batches and copies each batch onto one large texture.
 * Replace feeds an atlas through AddToAtlas, which packs a full batch by itself, but the last
 * batch waits until the caller runs GenerateLast. Packing first lays out copies of the sprites,
 * then copies their pixels, and last points the renderers at the copies. Atlases are kept by world
 * id, or under one shared id.
 */
#include "decoration/map/RuntimeAtlas.h"

#include "decoration/map/QualityLevel.h"

namespace {

constexpr int kPadding = 2;

// Puts sprites that are sorted by height on shelves, each `shrink` times smaller. Empty when they don't fit.
std::vector<std::shared_ptr<Sprite>> Arrange(const std::vector<std::shared_ptr<Sprite>>& sprites, int shrink,
                                             int side) {
  // All copies share this texture. Its size grows with the layout, so the pixels are allocated at
  // the end, when the size is known.
  const auto texture = std::make_shared<Texture>();
  texture->name = "RuntimeAtlas";
  std::vector<std::shared_ptr<Sprite>> placed;
  int x = 0, shelf = 0;
  for (auto& source : sprites) {
    auto& sprite = *placed.emplace_back(std::make_shared<Sprite>(*source));
    sprite.name = "RT_" + source->name;
    sprite.texture = texture;
    sprite.width = std::max(1, source->width / shrink);
    sprite.height = std::max(1, source->height / shrink);
    // Fewer pixels per unit make up for the smaller picture, so it is drawn as large as before.
    sprite.pixelsPerUnit /= static_cast<float>(shrink);
    // With a side of 2048, a sprite 100 wide at x 2000 would end at 2100, so it starts a new
    // shelf. If the texture is 300 high by then, that shelf begins at 302.
    if (x + sprite.width > side) {
      x = 0;
      shelf = texture->height + kPadding;
    }
    sprite.x = x;
    sprite.y = shelf;
    texture->width = std::max(texture->width, x + sprite.width);
    texture->height = std::max(texture->height, shelf + sprite.height);
    x += sprite.width + kPadding;
  }
  // Catches shelves that grew too high as well as a single sprite wider than the side, which a new
  // shelf can't help.
  if (std::max(texture->width, texture->height) > side) return {};
  texture->pixels.resize(static_cast<std::size_t>(texture->width * texture->height));
  return placed;
}

// Takes the nearest source pixel, without blending: from 10 rows to 3, it reads rows 0, 3 and 6.
// At equal sizes it is a plain copy.
void CopyPixels(const Sprite& from, const Sprite& to) {
  for (int y = 0; y < to.height; ++y) {
    const auto* source =
        from.texture->pixels.data() + (from.y + y * from.height / to.height) * from.texture->width + from.x;
    auto* target = to.texture->pixels.data() + (to.y + y) * to.texture->width + to.x;
    for (int x = 0; x < to.width; ++x) target[x] = source[x * from.width / to.width];
  }
}

}  // namespace

RuntimeTextureSetting RuntimeTextureSetting::For(const Device& device) {
  constexpr RuntimeTextureSetting kByLevel[] = {{2048, 2}, {4096, 1}, {4096, 2}, {8192, 1}};
  // The quality level is the index, so it has to lie between 0 and 3.
  const auto setting = kByLevel[static_cast<int>(RateQuality(device))];
  if (!DeviceCheck::GraphicMemeryLeak(device)) return setting;
  // Half the side but at least 2048, and one texture fewer but at least one: {8192, 1} becomes
  // {4096, 1}, and {4096, 2} becomes {2048, 1}.
  return {std::max(2048, setting.maxSize / 2), std::max(1, setting.textureCount - 1)};
}

void RuntimeAtlas::AddToAtlas(SpriteRenderer& renderer) {
  // A sprite counts once towards the batch, however many renderers show it, but each renderer is
  // noted so that it can be switched over.
  if (!std::ranges::count(sprites_, renderer.sprite)) {
    const auto size = renderer.sprite->width * renderer.sprite->height;
    if (pendingSize_ + size >= totalSize_ / setting_.textureCount && textureIndex_ < setting_.textureCount - 1)
      GenerateLast();
    sprites_.push_back(renderer.sprite);
    pendingSize_ += size;
  }
  pending_.emplace_back(&renderer);
}

void RuntimeAtlas::GenerateLast() {
  constexpr int kMostShrinking = 8;
  // The batch is taken out of the members first, so the next one starts empty even if this one
  // can't be packed.
  auto sprites = std::exchange(sprites_, {});
  const auto renderers = std::exchange(pending_, {});
  pendingSize_ = 0;
  ++textureIndex_;
  std::ranges::stable_sort(sprites, std::greater(), &Sprite::height);
  std::vector<std::shared_ptr<Sprite>> placed;
  // Each try lays everything out anew. A batch of 34 million pixels can't fit a 4096 texture,
  // which holds 16777216, but at half the width and height it needs about 8.5 million.
  for (int shrink = 1; placed.empty() && shrink <= kMostShrinking; ++shrink)
    placed = Arrange(sprites, shrink, setting_.maxSize);
  // If even an eighth of the size doesn't fit, the renderers keep the sprites they have.
  if (placed.empty()) return;
  textures_.push_back(placed.front()->texture);
  for (std::size_t i = 0; i < sprites.size(); ++i) {
    CopyPixels(*sprites[i], *placed[i]);
    // A renderer may have been destroyed or given another sprite since it was added, and is then
    // left alone.
    for (auto& renderer : renderers)
      if (renderer && renderer->sprite == sprites[i]) renderer->sprite = placed[i];
  }
}

// Drops the waiting batch and counts textures from zero again. Textures already packed stay in the
// list.
void RuntimeAtlas::ClearTemp() {
  pending_.clear();
  sprites_.clear();
  pendingSize_ = textureIndex_ = 0;
}

RuntimeAtlas& RuntimeAtlasManager::Get(bool useOneAtlas, int worldId) {
  constexpr int kOneSingleAtlasId = 9;
  constexpr std::int64_t kTotalSize = 68054533;
  // An atlas that exists is returned as it is. The size and setting matter just when the id is
  // new.
  return atlases_
      .try_emplace(useOneAtlas ? kOneSingleAtlasId : worldId, kTotalSize, RuntimeTextureSetting::For(Device::Get()))
      .first->second;
}

void RuntimeAtlasManager::Replace(bool useOneAtlas, int worldId, const Node& object) {
  auto& atlas = Get(useOneAtlas, worldId);
  for (auto* renderer : object.AllBelow<SpriteRenderer>())
    if (auto& sprite = renderer->sprite; sprite && sprite->texture && sprite->name != "shadow")
      atlas.AddToAtlas(*renderer);
}

void RuntimeAtlasManager::ReleaseRuntimeTexture() {
  // This gives up the atlases' own hold. A texture lives on while sprites on it are still in use.
  for (auto& [key, atlas] : atlases_) atlas.ReleaseRuntimeTexture();
}
