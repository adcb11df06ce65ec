/*
 * Reads the content folder into memory, grouped by folder below the root, and lets later steps
 * look up, add and take out sources. Report and Place turn an offset into the bytes into a line
 * for messages.
 */
#include "Content.h"

#include <algorithm>

#include "assets/FilePathTools.h"
#include "engine/io/Files.h"

std::string Source::Place(std::size_t offset) const {
  return file + ":" + std::to_string(std::ranges::count(std::string_view(bytes).substr(0, offset), '\n') + 1);
}

void Source::Report(std::size_t offset, std::string_view mistake) const {
  Log::Error("{0}: {1}", Place(offset), mistake);
}

namespace {
bool IsOfTheWorkshop(std::string_view path) {
  return path.find("/Pretend") != path.npos || path.find("/Debug") != path.npos;
}
}  // namespace

Content::Content(const std::string& root, Audience audience) {
  for (auto& file : FilePathTools::GetFiles(root, "^[^.]", true)) {
    // The 1 is for the slash after the root, which therefore has to come without one at its end.
    const auto path = std::string_view(file).substr(root.size() + 1);
    if (file.ends_with(".md") || (audience == Audience::Players && IsOfTheWorkshop(path))) continue;
    const std::string folder(FilePathTools::GetDirectoryName(path));
    Add(folder, {std::string(FilePathTools::GetFileName(file)), Files::Read(file).value(), file});
  }
}

const Source* Content::Find(std::string_view folder, std::string_view name) const {
  const auto sources = folders.find(folder);
  if (sources == folders.end()) return nullptr;
  const auto found = std::ranges::find(sources->second, name, &Source::name);
  return found != sources->second.end() ? &*found : nullptr;
}

// On a name already taken the old source stays and the new one is dropped after the report. Adding
// may move the folder's sources, so pointers from Find don't outlast it.
void Content::Add(const std::string& folder, Source source) {
  if (const auto* there = Find(folder, source.name))
    there->Report(0, "the packer writes this file itself, from " + source.file);
  else
    folders[folder].push_back(std::move(source));
}

// The folder itself goes too, which keeps the rule that none is empty.
std::vector<Source> Content::Take(const std::string& folder) {
  auto taken = folders.extract(folder);
  return taken ? std::move(taken.mapped()) : std::vector<Source>();
}
