#pragma once
// MergeResourceManager finds where the player can get an item: from something on the main board, in the bag or in the
// reward box that gives it, or that gives what gives it.
//   if (sources.HaveMergeItem(rose)) sources.GetMergeResource(rose);      a hand points at the flower cart

#include "merge/MergeManager.h"

class MergeResourceManager : public Singleton<MergeResourceManager> {
 public:
  // With `checkBox` a source doesn't count where it is a box.
  bool HaveMergeItem(int id, bool checkBox = false) const;
  // Marks the first find: a hand over a cell or the reward box, or the bag opens. Nothing happens during the tutorial.
  void GetMergeResource(int id, bool containsSelf = false);
  void CancelMergeResource();
  static void CloseStoreGameView();  // the shop and the piggy bank, which would hide the hand

  int Wanted() const { return wanted_; }  // the item of the last search, or 0
  int MarkedSlot() const { return mark_.type == MergeSourcesType::Pack ? mark_.index : -1; }  // of the bag

 private:
  enum class MergeSourcesType { None, Board, Pack, Reward };
  struct Find {
    MergeSourcesType type = MergeSourcesType::None;
    int index = -1;  // of the cell or the bag's slot
    int id = 0;
    explicit operator bool() const { return type != MergeSourcesType::None; }
  };
  static Find Search(const std::vector<int>& ids);

  Find mark_;
  int wanted_ = 0;
};
