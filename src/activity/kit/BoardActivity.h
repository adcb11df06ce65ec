#pragma once
// BoardActivity is the model of a live event with a merge board of its own. The items that the player wins for that
// board wait in a queue, "unSetItems" of the record, until they are placed one by one in an EventBoardWindow.
//   class WellModel : public BoardActivity<StorageWell>, public Singleton<WellModel> { int LineId() const override; };

#include "activity/ActivityOf.h"
#include "app/UserData.h"
#include "economy/rewards/CommonRewardManager.h"
#include "merge/MergeManager.h"

// What the window and the entries see of such an event, whatever its record is.
class ItemQueue {
 public:
  int BoardId() const { return boardId_; }
  virtual int LineId() const = 0;                        // of the items that are won
  const MergeItem* GetMergeItemConfig(int level) const;  // none when that line has no such level
  bool IsOfLine(int item) const;

  virtual std::vector<int> Waiting() const = 0;  // the next one first
  int UnSetItemsCount() const;                   // without those whose pictures are still flying to an entry
  // Puts the next item on the free cell nearest to that one, and answers with its cell. -1, and no change, when nothing
  // waits or the board is full.
  int PlaceNext(int nearCell);

 protected:
  struct Arrival {
    std::string_view entry;  // its key
    int item = 0;
    int count = 1;  // that the one picture stands for
    Vec3 from;
    double seconds = 0.8;
  };

  explicit ItemQueue(int boardId) : boardId_(boardId) {}
  ~ItemQueue() = default;

  virtual void DropNext() = 0;
  virtual void OnQueueChanged() = 0;
  // A picture tells of items that are in the queue already. The entries count them when it has landed.
  Task<> FlyIn(Arrival arrival);
  static ResData EnergyFor(const ResData& items);

 private:
  const int boardId_;
  const std::shared_ptr<int> flying_ = std::make_shared<int>(0);
};

template <class Record> class BoardActivity : public ActivityOf<Record>, public ItemQueue {
 public:
  std::vector<int> Waiting() const override { return this->Saved().unSetItems(); }
  EntryState Entry(const ActivityInfo::Entry&) const override { return {.number = UnSetItemsCount()}; }

 protected:
  BoardActivity(auto& inSave, int boardId, ActivityInfo info)
      : ActivityOf<Record>(inSave, std::move(info)), ItemQueue(boardId) {}

  void DropNext() override { this->Edit().unSetItems.RemoveAt(0); }
  void OnQueueChanged() override { this->onChanged(); }

  static void Enqueue(Record& record, const ResData& items) {
    const int count = UserData::Payable(items).count;
    for (int i = 0; i < count; ++i) record.unSetItems.Add(items.id);
  }
  void EnqueueLevel(Record& record, int level, int count = 1) const {
    if (auto* item = GetMergeItemConfig(level))
      Enqueue(record, {item->Id, count});
    else
      Log::Note("找不到合成配置:{0}", level);  // the line has no such level
  }

  // Hands over the goods of a pack that a run has sold, and shows them. Items of the line join that run's queue, or
  // else the current one's. When no board is left for them, energy takes their place.
  void HandOver(std::vector<ResData> goods, Record* sold, ItemChangeReason reason) {
    auto* record = sold;
    if (!sold || Clock::ServerMs() >= sold->activityEndTime()) record = this->IsRunning() ? &this->Edit() : nullptr;
    for (auto& good : goods) {
      if (!record && IsOfLine(good.id)) good = EnergyFor(good);
      if (IsOfLine(good.id))
        Enqueue(*record, good);
      else
        UserData::Instance().AddRes(good, reason, /*isEvent=*/false);
    }
    CommonRewardManager::Instance().PopReward({.rewards = goods});
    this->onChanged();
  }
};
