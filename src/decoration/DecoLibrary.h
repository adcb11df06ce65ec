#pragma once
// DecoLibrary finds every level of every world by its id, and lists them in the order of the tables. It owns nothing.

#include "framework/OrderedMap.h"

class DecoArea;
class DecoItem;
class DecoNode;
class DecoStage;
class DecoWorld;

struct DecoLibrary {
  template <class T> struct Shelf : OrderedMap<int, T*> {
    T* Find(int id) const {
      const auto found = this->find(id);
      return found == this->end() ? nullptr : found->second;
    }
  };

  Shelf<DecoWorld> WorldLib;
  Shelf<DecoArea> AreaLib;
  Shelf<DecoStage> StageLib;
  Shelf<DecoNode> NodeLib;
  Shelf<DecoItem> ItemLib;
  std::vector<DecoNode*> SuggestNode;                                          // as of the last building
  std::map<std::string, std::vector<DecoItem*>, std::less<>> ActivityItemLib;  // by the kind of event that gives them
};
