#pragma once
// The smaller windows around rewards. The common popup, the tip and what an event still owes open through
// CommonRewardManager.

#include "economy/rewards/CommonRewardManager.h"
#include "engine/ui/Groups.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"

// A list of rewards to look at. It pays nothing.
class UIPopupRewardItemController : public UIWindowController {
 public:
  static void Show(std::vector<ResData> rewards, Callback<void()> closed = {});

 private:
  Part<Button> close{this, "Root/CloseButton"};
  Cells<CommonRewardItem> cards{this, "Root/Scroll View/Viewport/Content/Item"};

  void PrivateAwake() override { BindClose(close); }
  void OnOpenWindow(const Args& args) override;
};

// The bubble that shows what is in a box. It goes after three seconds, or at a tap beside it.
class RewardTipController : public UIWindow {
 public:
  // A tap on a registered node, such as the box of another tip, leaves the bubble open.
  static void RegisterTips(Ref<Node> button);
  static void UnRegisterTips(Ref<Node> button);
  void SetLocalScale(float scale);
  void StayOpen() { closing_.Stop(); }  // until the player touches something else

 protected:
  void Update() override;

 private:
  Part<GridGroup> grid{this, "Root"};
  Part<Node> arrow{this, "Root/Arrow"};
  Cells<CommonRewardItem> cards{this, "Root/Item"};

  void OnOpenWindow(const Args& args) override;
  void PointAtPlace();
  Task<> CloseLater();

  Vec3 place_;
  Vec2 side_;  // from the place towards the bubble
  TaskHandle closing_;
};

// A chest that opens and shows its rewards.
enum class ChestType { Level, Stage };
class UIGameGetRewardController : public UIWindow {
 public:
  // With a reason the rewards are paid at once.
  static void Show(std::vector<ResData> rewards, ChestType type, Callback<void()> closed = {},
                   std::optional<ItemChangeReasonArgs> pay = {});

 private:
  Part<Animator> animator{this, ""};
  Part<Button> claim{this, "Root/ButtonGroup/GetButton"};
  Part<Node> levelChest{this, "Root/Box/UIGameGetRewardBox1"}, stageChest{this, "Root/Box/UIGameGetRewardBox2"};
  Cells<CommonRewardItem> cards{this, "Root/RewardGroup/Item"};

  void OnOpenWindow(const Args& args) override;
  void OnCloseWindow(bool) override;
  Task<> OpenChest(ChestType type, std::vector<ResData> rewards);
};

// A parcel that comes to the middle of the screen, and leaves again.
class UIMainRewardItemController : public UIWindowController {
 public:
  void RewardBoxShow(double seconds) { RewardBoxHide({}, seconds); }
  void RewardBoxHide(Vec3 to, double seconds);
  Callback<void()> onClickEnd;

 private:
  Part<Node> parcel{this, "Root/Package"};
  Part<Button> start{this, "Root/ButtonStart"};

  void PrivateAwake() override {
    Bind(start, [this] { onClickEnd(); });
  }
};

namespace RewardModal {
// "101,20#102,500". None for an empty text; throws std::invalid_argument when a piece is not two numbers.
std::optional<std::vector<ResData>> ParseReward(std::string_view text);
}  // namespace RewardModal

// Hands out rewards half a second apart. It shows nothing of them.
class RewardTipsManager : public Manager<RewardTipsManager> {
 public:
  void ShowRewardTips(const std::vector<ResData>& rewards, std::optional<ItemChangeReasonArgs> pay = {},
                      Callback<void()> onEnd = {});
};
