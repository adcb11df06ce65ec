/*
 * Parses XML and logs mistakes with file and line.
 */
#include "engine/core/Xml.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace engine {

XmlFile::XmlFile(std::string_view xml, std::string_view file) : xml_(xml), file_(file) {
  const auto result = document_.load_buffer(xml.data(), xml.size());
  if (!result) Report(result.offset, std::string("this is no XML: ") + result.description());
}

std::string_view XmlFile::Name() const {
  // Without a slash, rfind gives npos, and adding 1 makes it 0, so the whole name is kept.
  const auto name = file_.substr(file_.rfind('/') + 1);
  return name.substr(0, name.find('.'));
}

void XmlFile::Report(std::ptrdiff_t offset, const std::string& mistake) const {
  const auto before = xml_.substr(0, static_cast<std::size_t>(std::max<std::ptrdiff_t>(offset, 0)));
  Log::Error("{0}:{1}: {2}", file_, std::ranges::count(before, '\n') + 1, mistake);
}

}  // namespace engine
