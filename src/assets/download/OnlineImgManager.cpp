/*
 * Keeps each picture on disk under the MD5 of its address and notes in memory which addresses this
 * run has stored. A sprite request is a picture request whose callback wraps the texture, so both
 * share one cache and one way of failing, a null result.
 */
#include "assets/download/OnlineImgManager.h"

#include "assets/AssetUtils.h"
#include "assets/FilePathTools.h"
#include "assets/download/CustomDownloadSubsystem.h"
#include "engine/draw/Pictures.h"
#include "engine/io/Files.h"

void OnlineImgManager::LoadImage(const std::string& url, Callback<void(std::shared_ptr<Texture>)> callback,
                                 bool forceUpdateCache) {
  const auto file = FilePathTools::GetBundleLoadPath("room_img/" + AssetUtils::FormatMD5(AssetUtils::CreateMD5(url)));
  // A file left by an earlier run is not in the set, so it is fetched anew. One that is gone or no
  // longer decodes falls through to the download.
  if (!forceUpdateCache && saved_.contains(url))
    if (auto picture = ReadPicture(file)) return callback(picture);
  auto keep = [=, this](bool success, const std::string& content) {
    const auto picture = success ? Pictures::Decode(content) : nullptr;
    // Decoding comes before storing, so a reply that is no picture is never cached. If only the
    // write fails, the caller still gets the picture.
    if (picture && Files::Write(file, content)) saved_.insert(url);
    callback(picture);
  };
  CustomDownloadSubsystem::Instance().Download(url, {this, keep});
}

void OnlineImgManager::LoadSprite(const std::string& url, Callback<void(std::shared_ptr<Sprite>)> callback,
                                  bool forceUpdateCache) {
  LoadImage(
      url, [callback](std::shared_ptr<Texture> picture) { callback(CreateSprite(picture)); }, forceUpdateCache);
}

std::shared_ptr<Texture> OnlineImgManager::ReadPicture(const std::string& file) {
  const auto content = Files::Read(file);
  return content ? Pictures::Decode(*content) : nullptr;
}

std::shared_ptr<Sprite> OnlineImgManager::CreateSprite(std::shared_ptr<Texture> texture) {
  if (!texture) return nullptr;
  auto sprite = std::make_shared<Sprite>();
  sprite->width = texture->width;
  sprite->height = texture->height;
  sprite->pivot = {0, 0};
  sprite->texture = std::move(texture);
  return sprite;
}
