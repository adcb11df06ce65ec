#pragma once
// MergeGuideLogic finds the step of the tutorial that the board calls for: whether the player is shown a merge, a
// generator, an order or the reward box depends on what lies there. It looks once in a frame in which something has
// happened, and waits while a finger holds an item. A step whose occasion has gone is dropped, and comes again with the
// next one.
//   MergeGuideLogic::Instance().checks += [] { return IsOpen() && MergeGuideLogic::CheckEntry("Dc_GameWell", kWell); };

#include "merge/MergeBoard.h"
#include "merge/MergeNeighbours.h"
#include "ui/guide/Guide.h"

class MergeGuideLogic : public Manager<MergeGuideLogic> {
 public:
  void CheckMergeGuide(bool isPointerUp);
  void OnMoment(MergeNeighbours::Moment moment, int item);
  // An event's board is on show, or none any more. Meanwhile merges are all that is taught, and on that board: by the
  // steps whose "TriggerParam" is the board's id.
  void TeachOn(Ref<MergeBoard> board);
  MergeBoard* BoardOnShow() const;  // that one, or else the main board; none before the merge screen is made

  // Of further features; they go before the board's own. True when a step is current for it.
  Hooks<bool()> checks;
  // Points at an entry of the order strip, and brings it into view.
  static bool CheckEntry(std::string_view key, GuideTriggerPosition position);

 protected:
  void LateUpdate() override;

 private:
  void RunChecks(MergeBoard& board, bool isPointerUp);
  void CheckBackHomeDecoNodeGuide(Node& wayHome);
  Task<> HintAtFirstGenerator();

  bool isDue_ = false, isOnlyRelease_ = true;
  const Global::Guide* found_ = nullptr;  // by the last run
  Ref<MergeBoard> eventBoard_;
  TaskHandle hint_;
  Ref<Node> homeHand_;
};
