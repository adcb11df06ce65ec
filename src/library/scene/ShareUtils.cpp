#include "library/scene/ShareUtils.h"

#include "engine/core/Format.h"
#include "engine/draw/Pictures.h"
#include "engine/io/Files.h"
#include "framework/AppServices.h"

namespace ShareUtils {

std::string ShareImg(std::shared_ptr<Texture> texture, std::string_view waterMarkPath) {
  if (auto watermark = GetWatermark(waterMarkPath)) AddWatermark(*texture, *watermark, 0, 0);
  static int index = 1;
  const auto file = Format("{0}/DownLoad/android/Share/shared_img{1}.jpg", {Files::DataFolder(), index});
  index = 1 - index;
  const auto content = Pictures::EncodeJpeg(*texture, 100);
  if (content.empty() || !Files::Write(file, content)) return {};
  Log::Note("file saved : {0}", file);
  AppServices::Instance().onShare();
  return file;
}

std::shared_ptr<Texture> GetWatermark(std::string_view waterMarkPath) {
  return LoadAsset<Texture>(waterMarkPath.empty() ? "UI/Basic/Login/logo" : waterMarkPath);
}

void AddWatermark(Texture& background, const Texture& watermark, int offsetX, int offsetY) {
  const int left = background.width - watermark.width - offsetX, top = background.height - watermark.height - offsetY;
  for (int y = std::max(0, -top); y < watermark.height && top + y < background.height; ++y)
    for (int x = std::max(0, -left); x < watermark.width && left + x < background.width; ++x) {
      const auto stamp = watermark.pixels[static_cast<std::size_t>(y * watermark.width + x)];
      auto& pixel = background.pixels[static_cast<std::size_t>((top + y) * background.width + left + x)];
      const auto alpha = stamp >> 24;
      std::uint32_t blended = 0;
      for (int shift = 0; shift < 32; shift += 8)
        blended |= (((pixel >> shift & 255) * (255 - alpha) + (stamp >> shift & 255) * alpha + 127) / 255) << shift;
      pixel = blended;
    }
  ++background.version;
}

}  // namespace ShareUtils
