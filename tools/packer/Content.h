#pragma once
// Content is everything that gets packed, by the folders that become bundles: the files as they lie on the disk, and
// what the packer writes from them.

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct Source {
  std::string name;  // in its folder, with its ending
  std::string bytes;
  std::string file;  // on the disk, for reports

  std::string Stem() const { return name.substr(0, name.rfind('.')); }
  // Tells a mistake with the line in which it stands.
  void Report(std::size_t offset, std::string_view mistake) const;
  std::string Place(std::size_t offset) const;  // "file:line"
};

// The workshop's content never reaches the players: the looks and texts of stand-ins and of what helps to develop lie
// in folders and files whose names begin with "Pretend" or "Debug".
enum class Audience { Developers, Players };

class Content {
 public:
  Content(const std::string& root, Audience audience);

  const Source* Find(std::string_view folder, std::string_view name) const;
  void Add(const std::string& folder, Source source);  // a name that the folder has already is a mistake
  std::vector<Source> Take(const std::string& folder);

  std::map<std::string, std::vector<Source>, std::less<>> folders;  // by their paths below the root; none is empty
};
