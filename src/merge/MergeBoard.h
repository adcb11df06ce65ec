#pragma once
// MergeBoard is one merge board on the screen: it shows the cells of the model, hands touches to the rules, and moves
// the items. It never writes the save itself and redraws a cell when the model tells of a change, so that whatever is
// done to the model shows at once. Live events show a board of their own with a class that names another board id.
//
// The board's node needs "Main/Content", the rectangle of the cells that takes the touches, and "Main/Focus".

#include "engine/scene/Input.h"
#include "merge/MergeBoardItem.h"
#include "merge/MergePrompts.h"
#include "merge/MergeRules.h"

struct BaseEvent;
struct CellChange;

class MergeBoard : public View, public PointerListener {
 public:
  struct Grid {
    int id = -1;  // what the view shows
    int state = -1;
    Ref<MergeBoardItem> board;  // none on an empty cell
    double cd = 0;              // game time until which the cell ignores touches: its item is on its way
    bool isAnim = false;        // the item is arriving
  };

  int boardID() const { return rules_.boardId; }
  const std::vector<Grid>& Grids() const { return grids_; }
  const Grid* GetGridByIndex(int index) const;
  std::vector<int> GetGridsById(int id) const;  // open cells that hold the item
  Vec2 GridSize() const { return gridSize_; }
  Node* mContent() const { return content.get(); }
  int SelectIndex() const { return selectIndex_; }
  int activeIndex() const { return activeIndex_; }  // the pressed cell, or -1

  int PosToIndex(Vec2 place) const;  // in the content's space; -1 outside
  Vec3 IndexToPos(int index) const;
  Vec3 IndexToPosition(int index) const { return content->ToWorld(IndexToPos(index)); }
  std::vector<int> FindNearGrid(int index, int near) const;  // the cells of a square ring

  void RefreshGrid(int index, RefreshItemSource source = RefreshItemSource::notDeal, int oldIndex = -1, int oldId = -1);
  void RefreshInitGrids();           // all of them, after the save has changed as a whole
  void RefreshGridState(int index);  // what orders and events want
  void RefreshGridsStatus();
  void RefreshAllGridState();

  // Frames a cell and tells what is selected; -1 takes the frame away.
  void SelectFocus(int index, bool isMergeAnim = false, bool isPlayAnim = true);
  void Deselect();  // and tells that too
  void MoveHome(int index);
  void RestoreInput();  // ends a touch that will not end by itself
  void LockBoard(bool isLocked);
  // A new item that the model already holds comes from elsewhere on the screen. Write the cell first and then let it
  // fly: nothing can take its place meanwhile.
  void FlyFrom(const Vec3& world, int index);

  // --- Hints ---
  // Two items that merge nudge towards each other when the player pauses.
  void AutoTips();
  void ShowTip(std::vector<int> cells, double delay = kPause);  // these, until the player touches the board
  void CancelTip();
  // Webs come first. With a target, the first of that item and its twins.
  std::vector<int> CalculateAutoTip(bool filterTask = true, bool keepTwo = true, int targetId = -1) const;
  const std::vector<int>& mergeTipList() const { return tips_; }

  bool OnPointer(PointerEvent& event) override;

 protected:
  virtual int InitBoardId() { return MergeBoardEnum::Main; }
  virtual void OnUseItem(int /*index*/, int /*id*/) {}
  virtual void OnNewItem(int /*index*/, int /*oldIndex*/, int /*id*/, int /*oldId*/, RefreshItemSource /*source*/) {}
  virtual void MergeToProductActivity(int /*index*/, int /*id*/, int /*oldId*/) {}

  void PrivateAwake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnPause(bool paused) override {
    if (!paused) RestoreInput();
  }

 private:
  static constexpr double kPause = 2.5;  // seconds before a hint

  // --- Cells ---
  MergeManager::ItemPtr At(int index) const { return boards_.GetBoardItem(index, boardID()); }
  bool IsValid(int index) const { return index >= 0 && index < static_cast<int>(grids_.size()); }
  bool IsOpen(int index) const { return boards_.IsOpen(index, boardID()); }
  bool IsMovable(int index) const { return IsOpen(index) || boards_.IsBubble(index, boardID()); }
  bool IsEmpty(int index) const { return grids_[static_cast<std::size_t>(index)].id < 1; }
  Grid& GridAt(int index) { return grids_.at(static_cast<std::size_t>(index)); }
  Ref<MergeBoardItem> ViewAt(int index) const { return IsValid(index) ? GetGridByIndex(index)->board : nullptr; }
  void Uncover(int index, MergeItemStatus cover, RefreshItemSource source);
  void ShowView(int index);
  void ReleaseView(Grid& grid);
  void Arrive(int index, RefreshItemSource source, int oldIndex);
  void OnArrived(const Ref<MergeBoardItem>& view);  // wherever the player has put it meanwhile
  void RefreshALlBoardSide();
  void RefreshAllProduct();
  void OnRefresh(const CellChange* change);
  void OnNew(const CellChange* change);
  void OnUse(const BaseEvent& event);
  void OnSell(const BaseEvent& event);
  void OnOrders(const BaseEvent& event);
  void OnReset(int boardId, int index);
  void Farewell(int boardId, int index);

  // --- Touches ---
  void OnPress(Vec2 place);
  void OnDrag(PointerEvent& event);
  void OnRelease(PointerEvent& event);
  int FindSameIndex(Vec2 place, int index) const;  // the cell of a drop; an equal item nearby draws it in
  void Light(int index);                           // a place where the drop would do something; -1 for none
  void OperateItem(int index);
  void Swap(int source, int target);
  bool GoHome();  // ends a drop that does nothing
  void Prompt(std::string_view key, int index);
  void TellSelected();  // or that nothing is

  // The first of these that takes a drop decides what happens.
  using Procedure = bool (MergeBoard::*)(int target);
  bool Procedure_Guide(int target);
  bool Procedure_BoardOutside(int target);
  bool Procedure_BoardSameGrid(int target);
  bool Procedure_GridCD(int target);
  bool Procedure_SameGridItem(int target);
  bool Procedure_Tool(int target);
  bool Procedure_LockAndNoBubble(int target);
  bool Procedure_EatBuild(int target);
  bool Procedure_SpeedUp(int target);
  bool Procedure_Default(int target);
  static const Procedure kProcedures[];
  bool IsUseful(int target) const;  // whether a drop there would do more than move the item
  void OnMerged(int index, int id, int oldId, bool bubble);
  // Asks before a tool is used. It goes home meanwhile, so a question that nobody answers has been answered with no.
  void Ask(std::string_view window, int target, bool (MergeRules::*use)(int tool, int target, int targetId));

  void EatBuildingTipsAnim();
  void PlayTipsAnimation(double delay = kPause);
  Task<> WaitAndNudge(double delay);
  Task<> PlayTimeSpeedAnimation(int index);

  Part<Node> content{this, "Main/Content"};
  Part<Node> focusNode{this, "Main/Focus"};
  Ref<FocusLogic> focus_;

  MergeManager& boards_ = MergeManager::Instance();
  MergeConfigManager& rows_ = MergeConfigManager::Instance();
  MergeRules rules_{MergeBoardEnum::Main};
  std::vector<Grid> grids_;
  int width_ = 0, height_ = 0;
  Vec2 gridSize_;

  std::optional<int> finger_;  // the one that plays; others wait until it has gone
  int activeIndex_ = -1;       // under the finger
  int selectIndex_ = -1;
  int focusIndex_ = -1;   // to select after the release
  int litIndex_ = -1;     // lit as a place for the drop
  bool isMerge_ = false;  // the last release merged
  bool isDragged_ = false;
  Vec2 pressPlace_, fingerPlace_;
  Tween grip_;  // closes the gap between a lifted item and the finger

  std::vector<int> tips_;
  bool isTipSet_ = false;  // from outside: the board brings no better one
  TaskHandle tipTask_;
  RepeatHandle productTimer_;
};
