#pragma once
// The window of the video shop: a ladder with the entry on offer and the next two, which are locked. It follows the
// model: when an entry has been taken and its rewards shown, the next one comes loose.

#include "daily/DailyRVModel.h"
#include "engine/ui/Scroll.h"
#include "ui/Cells.h"
#include "ui/UIWindow.h"

// An entry of the list.
class UIDailyRVItemController : public View {
 public:
  // `distance` is 0 for the entry on offer, and 1 for the next.
  void Show(const DailyRVModel::Entry& entry, int distance, Callback<void()> take);
  void RefreshButton();  // a video may come and go
  void ToDone();
  void ToUnLock(int distance);  // it has come one nearer

 private:
  Part<Animator> card{this, "UIBgNormal"}, background{this, "UIBgNormal/BGGroup"};
  Cells<Node> rewards{this, "UIBgNormal/Rewards/Item"};
  Part<Button> button{this, "UIBgNormal/ReplayButton"}, waiting{this, "UIBgNormal/ReplayGreyButton"};
  Part<Image> buttonColor{this, "UIBgNormal/ReplayButton/ReplayButtonAnim/BG"};
  Part<Node> videoIcon{this, "UIBgNormal/ReplayButton/ReplayButtonAnim/Icon"};
  Part<Node> watchText{this, "UIBgNormal/ReplayButton/ReplayButtonAnim/TextBlue"};
  Part<Image> priceIcon{this, "UIBgNormal/ReplayButton/ReplayButtonAnim/ItemIcon/Image"};
  Part<Text> priceText{this, "UIBgNormal/ReplayButton/ReplayButtonAnim/TextGreen"};
  Part<Animator> lock{this, "UIBgNormal/ReplayButton/ReplayButtonAnim/LockIcon"};

  void PrivateAwake() override;
  void ShowReward(Node& cell, const ResData& reward);
  void ShowPrice(const DailyRVModel::Entry& entry);

  bool offersVideo_ = false;
};

class UIDailyRVController : public UIWindowController {
 public:
  static void Open(std::string_view source);
  static bool CanShowUI();

 private:
  Part<Button> close{this, "Root/TopGroup/CloseSelectButton"};
  Part<Text> timeLeft{this, "Root/TopGroup/TimeGroup/TextTime"};
  Part<ScrollList> list{this, "Root/MiddleGroup/Scroll View"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args& args) override;

  void Tick();
  void OnItemRender(int index, Node* cell);
  void Take(int index);
  void FollowModel();
  Task<> UnLockNext();
  bool IsListOver() const { return DailyRVModel::Instance().ListOpenedAt() != listOpenedAt_; }
  Ref<UIDailyRVItemController> CellAt(int index) const;

  std::vector<const DailyRVModel::Entry*> entries_;
  int shownIndex_ = 0;  // of the entry that is shown on offer; the model may be ahead
  std::int64_t listOpenedAt_ = 0;
  TaskHandle unlocking_;
};
