#pragma once
// RuntimeAtlas moves the sprites of things that are loaded onto a few large textures, so that a graphics card draws
// them in one go. The textures that they came from are freed when nothing else shows them.
//   RuntimeAtlasManager::Instance().Replace(false, worldId, *area);
//   RuntimeAtlasManager::Instance().Get(false, worldId).GenerateLast();

#include "engine/draw/SpriteRenderer.h"
#include "engine/io/Device.h"
#include "framework/Singleton.h"

struct RuntimeTextureSetting {
  int maxSize = 2048;  // of a side
  int textureCount = 1;

  static RuntimeTextureSetting For(const Device& device);
  bool operator==(const RuntimeTextureSetting&) const = default;
};

class RuntimeAtlas {
 public:
  // Each texture gets an equal share of `totalSize` pixels, and the last takes all that is left.
  RuntimeAtlas(std::int64_t totalSize, RuntimeTextureSetting setting) : totalSize_(totalSize), setting_(setting) {}

  void AddToAtlas(SpriteRenderer& renderer);  // packs the batch first when that is full
  void GenerateLast();                        // packs the batch; smaller, if that is what makes it fit
  void ClearTemp();
  void ReleaseRuntimeTexture() { textures_.clear(); }
  const std::vector<std::shared_ptr<Texture>>& TextureList() const { return textures_; }

 private:
  std::int64_t totalSize_, pendingSize_ = 0;
  RuntimeTextureSetting setting_;
  int textureIndex_ = 0;
  std::vector<Ref<SpriteRenderer>> pending_;
  std::vector<std::shared_ptr<Sprite>> sprites_;  // of these, each once
  std::vector<std::shared_ptr<Texture>> textures_;
};

class RuntimeAtlasManager : public Singleton<RuntimeAtlasManager> {
 public:
  RuntimeAtlas& Get(bool useOneAtlas, int worldId);
  void Replace(bool useOneAtlas, int worldId, const Node& object);  // all sprites below it, but those called "shadow"
  void ReleaseRuntimeTexture();
  const std::map<int, RuntimeAtlas>& Atlases() const { return atlases_; }

 private:
  std::map<int, RuntimeAtlas> atlases_;
};
