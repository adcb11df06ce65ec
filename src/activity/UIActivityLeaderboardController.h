#pragma once
// UIActivityLeaderboardController shows the Standings of any live event: three on the podium, the others in a list
// that opens at the player's own row. Once the final rank has a reward, collecting it is the only button.

#include "activity/ActivityEntityBase.h"
#include "engine/ui/Scroll.h"
#include "ui/Cells.h"
#include "ui/CommonRewardItem.h"
#include "ui/UIWindow.h"

// A step of the podium, or a row of the list.
class RankNode : public View {
 public:
  void BindPlayer(const Standings::Player& player, std::size_t rank);

 private:
  Part<Node> head{this, "Head"}, mine{this, "My", Optional};
  Part<Text> name{this, "Name"}, score{this, "Num"}, place{this, "RankingNum", Optional};
  Cells<CommonRewardItem> rewards{this, "RewardGroup/Item"};

  std::optional<AvatarViewState> avatar_;
};

class UIActivityLeaderboardController : public UIWindowController {
  Part<Button> close{this, "Root/CloseButton"}, play{this, "Root/PlayButton"}, collect{this, "Root/ReceiveButton"};
  Part<Text> timeLeft{this, "Root/TimeGroup/TimeText"};
  Part<Node> podium{this, "Root/TopRanking"}, empty{this, "Root/Empty"};
  Part<ScrollArea> list{this, "Root/Scroll View"};
  Cells<RankNode> rows{this, "Root/Scroll View/Viewport/Content/Rank"};

  void PrivateAwake() override;
  void OnOpenWindow(const Args&) override;
  void Refresh();
  void ScrollToMe();

  ActivityEntityBase* event_ = nullptr;
};
