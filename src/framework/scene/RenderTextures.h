#pragma once
// Where cameras draw to when it isn't the screen. Pictures of one size are used again.
//   auto picture = RenderTextureFactory::Instance().Create("portrait", 256, 256);

#include "engine/io/Assets.h"
#include "framework/SubSystem.h"

class RenderTextureFactory : public GlobalSystem<RenderTextureFactory>, public IInitable {
 public:
  static constexpr std::size_t MaxCountAKey = 2;  // spare pictures of each size

  void Init() override {}
  void Release() override;  // the pictures in use are emptied too

  std::shared_ptr<Texture> Create(std::string name, int width, int height);
  void Destroy(const std::shared_ptr<Texture>& texture);  // gives it back; nothing for one that isn't in use
  void ClearUnUsed() { unused_.clear(); }
  static void SetAntiAliasing(int level);  // of all pictures, from their next drawing on

 private:
  std::vector<std::shared_ptr<Texture>> using_;
  std::map<std::pair<int, int>, std::vector<std::shared_ptr<Texture>>> unused_;  // by size
};

// Texture2DFactory makes textures whose content comes later.
class Texture2DFactory : public GlobalSystem<Texture2DFactory> {
 public:
  std::shared_ptr<Texture> CreateTexture(std::string name);
  void DestroyTexture(const std::shared_ptr<Texture>&) {}  // gone with its last user
};
