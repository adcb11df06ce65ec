/*
 * The command line of the packer. It finds the wish among the arguments, checks their number
 * against it, makes a Packer for the right audience and calls the one method that fits. It returns
 * 0 when that came through, 1 after an exception and 2 after a wrong call.
 */
#include <cstdio>
#include <filesystem>

#include "Mistakes.h"
#include "Packer.h"

namespace {

constexpr char kUsage[] = R"(usage:
  packer CONTENT SHIPPED                  packs the content for the developers' game
  packer CONTENT release SHIPPED          takes out of a copy of it what no player gets
  packer CONTENT publish SHIPPED FOLDER   packs what players get, and puts it compressed into a resource server's folder
  packer CONTENT show ATLAS PICTURE.png   draws one atlas, to look at
  packer CONTENT hear NAME SOUND          plays one piece of music as .ogg, or one sound as .wav, to listen to
)";

std::string Folder(const char* path) {
  auto folder = std::filesystem::absolute(path).lexically_normal().string();
  // The normal form keeps a slash at the end, so this makes "content/" and "content" the same.
  if (folder.ends_with('/')) folder.pop_back();
  return folder;
}

}  // namespace

int main(int count, char** arguments) {
  // What can be wished for, and how many words that takes.
  const std::map<std::string_view, int> kWishes{{"pack", 3}, {"release", 4}, {"publish", 5}, {"show", 5}, {"hear", 5}};
  // The count includes the program's own name. With three words there is no room for a wish, and
  // the third is the folder to pack into.
  const std::string_view wish = count > 3 ? arguments[2] : "pack";
  const auto known = kWishes.find(wish);
  if (known == kWishes.end() || known->second != count) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  // Before the Packer is made, since its constructor already gets the content's folder to work on.
  Mistakes::Listen();
  try {
    const bool isForPlayers = wish == "release" || wish == "publish";
    Packer packer(Folder(arguments[1]), isForPlayers ? Audience::Players : Audience::Developers);
    if (wish == "release")
      packer.Pack(Folder(arguments[3]));
    else if (wish == "publish")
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
