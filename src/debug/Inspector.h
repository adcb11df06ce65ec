#pragma once
// Inspector lays out any value that has a schema as a tree, and changes it in place. What is folded away is not read.
// It keeps no pointer between frames: open folds and searches are remembered by their paths.
//   if (inspector.Inspect("home", "home", {&home, GetSchema<StorageHome>()})) storageChanges.Count(SaveNow);

#include "engine/scene/Node.h"

namespace DataInspector {

struct Slot {
  void* value;
  const Schema& schema;
};

// A search box applies its text half a second after the last key, and once a second while the typing goes on.
class Search {
 public:
  std::string text;

  void Update(bool wasEdited, double now);
  const std::string& Filter() const { return filter_; }

 private:
  std::string filter_;
  std::optional<double> inputStart_;  // of the keys that follow each other closely
  double lastTextChange_ = 0, lastFilterChange_ = 0;
};

class Inspector {
 public:
  struct Options {
    int labelWidth = 360;
    int indentOffset = 15;
    int listBucketSize = 30;    // rows on a page
    int showSearchAtSize = 10;  // elements
    bool sortFields = false;
    FIELDS(Options, labelWidth, indentOffset, listBucketSize, showSearchAtSize, sortFields)
  } options;

  // Both are true when the tester has changed something.
  bool Inspect(const std::string& name, const std::string& path, Slot slot);
  bool Inspect(const std::string& path, Node& node);  // with its components and all below it

 private:
  struct Element {
    std::string key;
    std::size_t index;
    void* value;
  };
  struct Collection {
    std::string path;
    Slot slot;
    std::optional<std::size_t> removed;  // the element whose "-" was pressed
  };

  bool Foldout(const std::string& label, const std::string& path);
  bool InspectScalar(const std::string& name, const std::string& path, Slot slot);
  bool InspectHolder(const std::string& name, const std::string& path, Slot slot);
  bool InspectFields(const std::string& path, Slot record);
  bool InspectElements(const std::string& path, Slot collection);
  bool InspectSize(const std::string& path, Slot list);
  std::vector<Element> ShownElements(const std::string& path, Slot collection);
  bool InspectPages(Collection& collection, std::span<const Element> elements);
  bool InspectElement(Collection& collection, const Element& element);

  std::set<std::string> open_;
  std::map<std::string, Search> searches_;
};

std::string CutName(std::string key);  // a long one loses its middle

}  // namespace DataInspector
