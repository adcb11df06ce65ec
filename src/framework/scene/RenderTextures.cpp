/*
 * Hands out textures and keeps returned ones by size for the next Create. A texture moves from the
 * spares to those in use and back through Destroy, which lets it go once its size has enough
 * spares.
 */
#include "framework/scene/RenderTextures.h"

#include "engine/draw/Renderer.h"

namespace {
std::shared_ptr<Texture> Make(int width, int height) {
  auto texture = std::make_shared<Texture>();
  texture->width = width;
  texture->height = height;
  texture->pixels.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
  return texture;
}
}  // namespace

std::shared_ptr<Texture> RenderTextureFactory::Create(std::string name, int width, int height) {
  auto& spare = unused_[{width, height}];
  auto texture = spare.empty() ? Make(width, height) : spare.back();
  if (!spare.empty()) spare.pop_back();
  texture->name = std::move(name);
  using_.push_back(texture);
  return texture;
}

void RenderTextureFactory::Destroy(const std::shared_ptr<Texture>& texture) {
  // Erasing nothing means the texture isn't in use, so a second Destroy can't put it among the
  // spares twice.
  if (!texture || !std::erase(using_, texture)) return;
  auto& spare = unused_[{texture->width, texture->height}];
  if (spare.size() < MaxCountAKey) spare.push_back(texture);
}

void RenderTextureFactory::SetAntiAliasing(int level) { Renderer::antiAliasing = level; }

void RenderTextureFactory::Release() {
  // Others may still hold these textures, so they are emptied in place before the factory forgets
  // them.
  for (auto& texture : using_) {
    std::ranges::fill(texture->pixels, 0u);
    ++texture->version;
  }
  using_.clear();
  unused_.clear();
}

std::shared_ptr<Texture> Texture2DFactory::CreateTexture(std::string name) {
  auto texture = Make(2, 2);
  texture->name = std::move(name);
  return texture;
}
