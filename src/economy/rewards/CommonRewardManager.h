#pragma once
// CommonRewardManager hands rewards to the player and shows them, one popup after the other.
//   CommonRewardManager::Instance().PopCommonReward(rewards, ItemChangeReason::DailyBonus, {this, &UIDaily::Close});
// Rewards are in the wallet when the call returns, whatever becomes of their popup. A popup shows eight at most.

#include <deque>

#include "economy/bar/CurrencyGroupManager.h"
#include "net/GameBIManager.h"

enum class ShowRewardType { Common, RoomBox, TaskBox };  // how the popup opens
enum class TipDirection { Top, Bottom, Left, Right };    // the side of a place on which its tip stands

struct RewardPopup {
  std::vector<ResData> rewards;
  std::optional<ItemChangeReasonArgs> pay = {};  // the wallet's reason; none when the caller has paid them already
  ShowRewardType type = ShowRewardType::Common;
  Callback<void()> closed = {};   // once, when the last popup has gone, whoever closed it
  Callback<void()> claimed = {};  // at the player's tap on the first
};

class CommonRewardManager : public Singleton<CommonRewardManager> {
 public:
  using Reason = ItemChangeReasonArgs;
  static constexpr std::size_t kRewardsInAPopup = 8;

  void PopReward(RewardPopup popup);
  void PopCommonReward(std::vector<ResData> rewards, const Reason& reason, Callback<void()> closed = {});
  void PopTaskBoxReward(std::vector<ResData> rewards, const Reason& reason, Callback<void()> closed = {});
  void PopRoomBoxReward(std::vector<ResData> rewards, Callback<void()> closed = {});  // only shows them
  // Shows the oldest waiting popup, unless one is open.
  void PopupCacheReward();

  // What a live event still owes the player. It is paid at the tap, when `collected` runs too.
  void PopActivityUnCollectReward(std::vector<ResData> rewards, const Reason& reason, Callback<void()> closed = {},
                                  Callback<void()> collected = {});
  // A bubble that points at a place of the world and shows what is in a box there.
  void ShowNormalBoxReward(Vec3 at, std::vector<ResData> rewards, TipDirection direction = TipDirection::Top);

 private:
  struct Waiting {
    RewardPopup popup;
    CurrencyGroupManager::Hold hold;
  };
  std::deque<Waiting> waiting_;
};
