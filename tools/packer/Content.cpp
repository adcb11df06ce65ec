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

Content::Content(const std::string& root) {
  for (auto& file : FilePathTools::GetFiles(root, "^[^.]", true)) {
    if (file.ends_with(".md")) continue;
    const std::string folder(FilePathTools::GetDirectoryName(std::string_view(file).substr(root.size() + 1)));
    Add(folder, {std::string(FilePathTools::GetFileName(file)), Files::Read(file).value(), file});
  }
}

const Source* Content::Find(std::string_view folder, std::string_view name) const {
  const auto sources = folders.find(folder);
  if (sources == folders.end()) return nullptr;
  const auto found = std::ranges::find(sources->second, name, &Source::name);
  return found != sources->second.end() ? &*found : nullptr;
}

void Content::Add(const std::string& folder, Source source) {
  if (const auto* there = Find(folder, source.name))
    there->Report(0, "the packer writes this file itself, from " + source.file);
  else
    folders[folder].push_back(std::move(source));
}

std::vector<Source> Content::Take(const std::string& folder) {
  auto taken = folders.extract(folder);
  return taken ? std::move(taken.mapped()) : std::vector<Source>();
}
