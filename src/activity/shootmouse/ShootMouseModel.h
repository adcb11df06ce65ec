#pragma once
// ShootMouseModel is the butterfly workshop. Paid taps on the main board bring caterpillars, which merge into
// butterflies on the event's own board. A butterfly that is let go is a shot: it tickles one of the mice, which drops
// its prize. When all have, a new round begins. Beside the rounds, every few shots fill a stage, which gives an item.

#include "activity/kit/BoardActivity.h"
#include "activity/shootmouse/ShootMouseConfigManager.h"
#include "sdk/storage/StorageShootMouse.h"

class ShootMouseModel : public BoardActivity<StorageShootMouse>, public Singleton<ShootMouseModel> {
 public:
  static constexpr int kButterfly = 30305;

  // What a shot has done.
  struct Shot {
    int slot = 0;
    std::vector<ResData> prize = {};  // none when that mouse had dropped it before
    Progress stage = {};              // with this shot's point
    int stageItem = 0;                // has joined the queue, when that point filled the stage
  };

  ShootMouseModel();

  int LineId() const override { return Config().LineId; }
  bool IsJoined() const override { return Saved().isStart; }
  void Join() override;  // with an empty board; once in a run

  // --- Mice ---
  std::vector<ResData> Prizes() const;  // slot 1 first
  int GetButterFlyType(int slot) const;
  bool IsClaimed(int slot) const { return Saved().claimedItem.Contains(slot); }
  bool IsFinish() const { return Saved().claimedItem.size() >= Prizes().size(); }
  int Round() const { return Saved().level + 1; }

  // --- Stages ---
  Progress StageProgress() const;
  int StageItem() const;  // 0 without one

  // --- Playing ---
  std::optional<Shot> Shoot();  // pays at once; none while the event doesn't run
  bool CheckFinish();           // begins the next round when no mouse holds a prize any more

  static int DrawProduct(int draw, int doublings);  // the item for a draw below "MaxWeight", or 0

 private:
  static const ShootMouse::ShootMouseConfig& Config();
  const ShootMouse::StageRewardConfig* GetStageRewardConfig() const;
  const ShootMouse::ShootMouseRewardConfig* GroupOfShot();  // none where the round's line names none for it
  int GetRandomIndex();                                     // the slot that the shot hits
  int FinishFullStage();

  bool IsReady() const override;
  void OnPeriodBegun(StorageShootMouse& record) override;
  void OnRunBegun() override { FinishFullStage(); }  // newer tables may ask for fewer shots
  void OnPaidTap(MergeTap& tap) override;
  std::optional<PackGoods> PackOf(int shopId, const Origin&) const override;
  Delivery PurchaseSuccess(const Purchase& purchase) override;
  EntryState Entry(const ActivityInfo::Entry& entry) const override;
  bool IsDue(const Popup&) const override { return IsRunning(); }
  bool OpenPopup(const Popup& popup) override;
  void Clear() override;
  void AddDebugRows() override;
};
