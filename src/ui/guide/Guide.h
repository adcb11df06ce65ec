#pragma once
// The tutorial, as every feature meets it. A view registers what a step may point at, tells where the player has come,
// and says when the deed is done. Which steps there are is a matter of the table "guide" alone; without one that fits,
// nothing happens and everything is allowed.
//   Tutorial().RegisterTarget(GuideTargetType::BuyNode, buy->GetNode(), {.topLayers = {buy->GetNode()}});
//   Tutorial().Trigger(GuideTriggerPosition::BuyNode, std::to_string(nodeId));
//   Tutorial().FinishCurrent(GuideTargetType::BuyNode, std::to_string(nodeId));
// A step shows only while its target is on the screen and no popup, story or movie is in the way. When that ends it
// steps back by itself and returns later, so that it never locks the player in.

#include "config/tables/StoryTables.h"
#include "framework/Hook.h"
#include "ui/guide/GuideEnums.h"
#include "ui/guide/StoryHooks.h"

struct GuideTarget {
  std::string param;                 // tells several targets of one type apart
  std::vector<Ref<Node>> moveTo;     // the hand drags to one, or points at several in turn; shared by the whole type
  std::vector<Ref<Node>> topLayers;  // drawn above the darkness; without any, the target is seen through a hole
  bool isReplace = true;
};

// What the tutorial asks of the merge board.
struct GuideHooks : Singleton<GuideHooks> {
  Hook<void()> checkBoard;
  Hook<bool()> isBoardFull;
  Hook<void()> restoreInput;         // ends a touch that a step has cut short
  Hook<void(Node* target)> pointAt;  // the small hand of a weak step; none takes it away
};

class GuideSubSystem : public Manager<GuideSubSystem> {
 public:
  static constexpr int kFirstStep = 101;  // to the board

  bool isOn = false;          // off, every step counts as finished
  bool InGuideChain = false;  // a feature that leads through several steps keeps popups away between them

  // --- Targets ---
  void RegisterTarget(GuideTargetType type, Ref<Node> target, GuideTarget more = {});
  void ClearTarget(GuideTargetType type) { targets_.erase(type); }
  Ref<Node> GetTarget(GuideTargetType type, const std::string& param = {}) const;
  std::vector<Ref<Node>> GetTopLayers(GuideTargetType type, const std::string& param = {}) const;
  std::vector<Ref<Node>> GetMoveTarget(GuideTargetType type) const;

  // --- Steps ---
  // Starts the first open step of a position and parameter, in place of any other. True when one is current for it.
  bool Trigger(GuideTriggerPosition position, const std::string& param = {}, const std::string& targetParam = {});
  bool Trigger(const Global::Guide* step, const std::string& targetParam = {});
  bool TriggerCurrent() { return Trigger(current_, targetParam_); }
  // Something has changed on the board or around it: looks for the step that fits now.
  void CheckBoard() const { GuideHooks::Instance().checkBoard(); }
  // The player has done a deed. It finishes the current step if that waits for it.
  void FinishCurrent(GuideTargetType deed, const std::string& param = {}, bool isSkip = false);
  void FinishCurrent(bool isSkip);  // whatever it waits for
  void ForceFinished(int id);
  void HideCurrent();              // until its position is triggered again
  void CloseCurrent(bool isInit);  // drops it unfinished; with `isInit` everything is allowed again
  void SaveStorage(GuideTriggerPosition position) { Save(Match(position)); }  // its step never starts again
  void SaveCurrentStorage() { Save(current_); }
  void CleanGuideList(const std::vector<int>& ids);  // these steps come again
  void CleanGuide();                                 // forgets the targets and what was finished but not saved

  // --- Questions ---
  const Global::Guide* CurrentConfig() const { return current_; }
  const Global::Guide* Match(GuideTriggerPosition position,
                             const std::string& param = {}) const;  // what a trigger would start
  bool isFinished(int id) const;
  bool isFinished(GuideTriggerPosition position, const std::string& param = {}) const;  // all of its steps
  std::vector<std::string> GetActionParams(GuideTriggerPosition position) const;  // "FinishParam" of those that are due
  std::string GetActionParams() const { return current_ ? current_->FinishParam : ""; }
  int GetIntActionParams() const;  // -1 when it is no number
  bool IsActionParams(const std::string& param) const;
  bool IsTargetParams(const std::string& param) const { return current_ && current_->TriggerParam == param; }
  bool IsTargetTypeGuide(GuideTargetType type) const { return current_ && TargetOf(*current_) == type; }
  bool IsShowingGuide() const { return InGuideChain || (current_ && !current_->IsWeak && !isStranded_); }
  bool ShieldDecoClose() const { return current_ && IsShowingGuide() && current_->ShieldDecoClose; }
  bool AutoChoose() const { return current_ && IsShowingGuide() && current_->AutoChose; }
  bool CanBackHome() const { return allowed_.backHome; }
  bool CanProduct() const { return allowed_.product; }
  bool CanEnterGame() const { return allowed_.enterGame; }
  int MergeStartIndex() const { return current_ ? merge_.first : -1; }  // the one merge that counts; below 1: any
  int MergeEndIndex() const { return current_ ? merge_.second : -1; }
  void SetMergeIndexes(int start, int end) { merge_ = {start, end}; }

  static GuideTargetType TargetOf(const Global::Guide& step) { return static_cast<GuideTargetType>(step.TargetType); }

 private:
  struct Registered {
    Ref<Node> target;
    std::vector<Ref<Node>> topLayers;
  };
  struct Targets {
    std::map<std::string, Registered> byParam;
    std::vector<Ref<Node>> moveTo;
  };
  struct Permissions {
    bool backHome = true, product = true, enterGame = true;
  };

  const Registered* FindRegistered(GuideTargetType type, const std::string& param) const;
  std::vector<const Global::Guide*> StepsAt(GuideTriggerPosition position, const std::string& param) const;
  bool IsDue(const Global::Guide& step) const;
  void SetFinished(const Global::Guide* step);
  void Save(const Global::Guide* step);
  void Withdraw();
  Ref<Node> CurrentTarget() const { return GetTarget(TargetOf(*current_), targetParam_); }
  bool HasTarget() const;
  bool CanShow() const;
  Task<> KeepShown();
  Task<> WaitUntilItCanShow();
  void Show();
  Task<> PointWeakly();
  Task<> Unlock(const Global::Guide* step);

  std::map<GuideTargetType, Targets> targets_;
  std::vector<int> finished_;  // since the start, saved or not
  const Global::Guide* current_ = nullptr;
  std::string targetParam_;
  std::pair<int, int> merge_;
  Permissions allowed_;  // those of the step that was shown last
  TaskHandle showing_;
  bool isHidden_ = false, isLocked_ = false, isPointing_ = false;
  bool isStranded_ = false;  // its target has been away for a while, so it holds up nothing
};
extern template class Manager<GuideSubSystem>;

inline GuideSubSystem& Tutorial() { return GuideSubSystem::Instance(); }
