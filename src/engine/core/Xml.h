#pragma once
// XmlFile is a parsed file that tells the place of a mistake in it. Only .cpp files include this.

#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/core/Format.h"

namespace engine {

class XmlFile {
 public:
  // Text that is no XML is reported; what stands before the mistake can be read. The text must outlive this.
  XmlFile(std::string_view xml, std::string_view file);

  pugi::xml_node Root() const { return document_.document_element(); }
  std::string_view Name() const;  // of the file, without folders and ending

  template <class... A> void Report(pugi::xml_node place, std::string_view format, const A&... args) const {
    Report(place.offset_debug(), Format(format, {Value(args)...}));
  }

 private:
  void Report(std::ptrdiff_t offset, const std::string& mistake) const;

  std::string_view xml_, file_;
  pugi::xml_document document_;
};

// The elements below another one, without texts and comments between them.
inline auto Elements(pugi::xml_node parent) {
  struct Range {
    pugi::xml_node parent;
    struct Iterator {
      pugi::xml_node at;
      void Skip() {
        while (at && at.type() != pugi::node_element) at = at.next_sibling();
      }
      pugi::xml_node operator*() const { return at; }
      Iterator& operator++() {
        at = at.next_sibling();
        Skip();
        return *this;
      }
      bool operator!=(const Iterator& other) const { return at != other.at; }
    };
    Iterator begin() const {
      Iterator first{parent.first_child()};
      first.Skip();
      return first;
    }
    Iterator end() const { return {}; }
  };
  return Range{parent};
}

}  // namespace engine
