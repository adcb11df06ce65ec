#include <cstdio>
#include <filesystem>

#include "Mistakes.h"
#include "Packer.h"

namespace {

constexpr char kUsage[] = R"(usage:
  packer CONTENT SHIPPED                  packs the content for the game
  packer CONTENT publish SHIPPED FOLDER   and once more, compressed, for a resource server
  packer CONTENT show ATLAS PICTURE.png   draws one atlas, to look at
  packer CONTENT hear NAME SOUND          plays one piece of music as .ogg, or one sound as .wav, to listen to
)";

std::string Folder(const char* path) {
  auto folder = std::filesystem::absolute(path).lexically_normal().string();
  if (folder.ends_with('/')) folder.pop_back();
  return folder;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string_view wish = count == 5 ? arguments[2] : "";
  if (count != 3 && wish != "publish" && wish != "show" && wish != "hear") {
    std::fputs(kUsage, stderr);
    return 2;
  }
  Mistakes::Listen();
  try {
    Packer packer(Folder(arguments[1]));
    if (wish == "publish")
      packer.Publish(Folder(arguments[3]), Folder(arguments[4]));
    else if (wish == "show")
      packer.Show(arguments[3], arguments[4]);
    else if (wish == "hear")
      packer.Hear(arguments[3], arguments[4]);
    else
      packer.Pack(Folder(arguments[2]));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}
