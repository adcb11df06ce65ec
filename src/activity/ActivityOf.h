#pragma once
// ActivityOf gives a live event its record: one in the save for each run, made when the run opens, and released when it
// is over and owes nothing.
//   class WellModel : public ActivityOf<StorageWell>, public Singleton<WellModel> { ... };
//   if (Saved().buckets > 0) --Edit().buckets;
// Nothing else is kept of the player, so the model serves whichever save is loaded.

#include "activity/ActivityEntityBase.h"
#include "sdk/Stored.h"

// Rewards that are earned and not yet collected: a count for each id.
namespace RewardBook {

using Book = StorageDictionary<int, int>;

void Enter(Book& book, const std::vector<ResData>& rewards);
void Strike(Book& book, const std::vector<ResData>& rewards);
std::vector<ResData> Read(const Book& book);

}  // namespace RewardBook

// A count that stops at the largest number instead of turning over.
inline int CountedOn(int count, int more) {
  return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{count} + more, 0, INT_MAX));
}

template <class Record> class ActivityOf : public ActivityEntityBase {
 public:
  // That of the current run. Asking never makes one: without it, all reads as at the beginning.
  const Record& Saved() const {
    static const Record blank;
    return HasRecord() ? *records_[StorageKey()] : blank;
  }
  bool HasRecord() const { return IsInitFromServer() && records_.Contains(StorageKey()); }

 protected:
  ActivityOf(StorageDictionary<std::string, Record>& records, ActivityInfo info)
      : ActivityEntityBase(std::move(info)), records_(records) {}

  Record& Edit() {
    const bool isNew = !HasRecord();
    auto& record = *records_.GetOrAdd(StorageKey());
    CopyTimes(record);
    if (isNew) OnPeriodBegun(record);
    return record;
  }

  virtual void OnPeriodBegun(Record&) {}
  // What is paid once the record's run is over, also when the server has long forgotten it.
  virtual std::vector<ResData> Owed(const Record& record) const {
    if constexpr (requires { RewardBook::Read(record.unCollectRewards); })
      return RewardBook::Read(record.unCollectRewards);
    return {};
  }

 private:
  // The save has two pairs of names for them.
  static auto TimesOf(Record& record) {
    if constexpr (requires { record.activityEndTime; })
      return std::tie(record.startActivityTime, record.activityEndTime);
    else
      return std::tie(record.startTime, record.endTime);
  }

  void CopyTimes(Record& record) const {
    auto [start, end] = TimesOf(record);
    start = CurrentRun().startTime;
    end = CurrentRun().manualEnd ? std::min(end(), Clock::ServerMs()) : CurrentRun().endTime;
  }

  void KeepRecord() final {
    if (HasRecord() || IsOpenForPlayer()) Edit();
  }

  std::vector<Ended> EndedRecords() const final {
    std::vector<Ended> ended;
    for (auto& [key, record] : records_)
      if (Clock::ServerMs() >= std::get<1>(TimesOf(*record))()) ended.insert(ended.begin(), {key, Owed(*record)});
    return ended;
  }

  void ReleaseRecord(const std::string& key) final { records_.Remove(key); }

  StorageDictionary<std::string, Record>& records_;
};
