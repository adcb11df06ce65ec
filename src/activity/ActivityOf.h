#pragma once
// ActivityOf gives a live event its record: one in the save for each run, made when the run opens, and released when it
// is over and owes nothing.
//   class WellModel : public ActivityOf<StorageWell>, public Singleton<WellModel> { ... };
//   if (Saved().buckets > 0) --Edit().buckets;
// Nothing else is kept of the player, so the model serves whichever save is loaded.

#include "activity/ActivityEntityBase.h"
#include "sdk/save/Stored.h"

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

// Where the records lie: in a map of the save, by StorageKey.
template <class Record> struct RecordForEachRun {
  StorageDictionary<std::string, Record>& records;

  static std::string KeyOf(const ActivityEntityBase& event) { return event.StorageKey(); }
  Record* Find(const std::string& key) const { return records.Contains(key) ? &*records[key] : nullptr; }
  Record& Make(const std::string& key) const { return *records.GetOrAdd(key); }
  void Remove(const std::string& key) const { records.Remove(key); }
};

// Or there is one, which names its run. It stays until the next run clears it, and so can owe nothing.
template <class Record> struct OneRecord {
  Record& record;

  static std::string KeyOf(const ActivityEntityBase& event) { return event.ActivityId(); }
  Record* Find(const std::string& key) const { return record.activityId == key ? &record : nullptr; }
  Record& Make(const std::string& key) const {
    ClearStorage(record);
    record.activityId = key;
    return record;
  }
  void Remove(const std::string& key) const {
    if (Find(key)) ClearStorage(record);
  }
};

template <class Record, template <class> class Place = RecordForEachRun> class ActivityOf : public ActivityEntityBase {
 public:
  // That of the current run. Asking never makes one: without it, all reads as at the beginning.
  const Record& Saved() const {
    static const Record blank;
    return HasRecord() ? *place_.Find(Key()) : blank;
  }
  bool HasRecord() const { return IsInitFromServer() && place_.Find(Key()); }

 protected:
  ActivityOf(auto& inSave, ActivityInfo info) : ActivityEntityBase(std::move(info)), place_{inSave} {}

  // Throws std::logic_error while no run is known.
  Record& Edit() {
    if (!IsInitFromServer()) throw std::logic_error(std::string(Guid()) + " has no run");
    const bool isNew = !HasRecord();
    auto& record = isNew ? place_.Make(Key()) : *place_.Find(Key());
    CopyTimes(record);
    if (isNew) OnPeriodBegun(record);
    return record;
  }

  virtual void OnPeriodBegun(Record&) {}
  // What is paid once the record's run is over, also when the server has long forgotten it.
  virtual std::vector<ResData> Owed(const Record& record) const {
    if constexpr (kHasBook) return RewardBook::Read(record.unCollectRewards);
    return {};
  }
  // In the step that pays it. The record owes nothing afterwards, and never again, should its run go on after all.
  virtual void OnOwedPaid(Record& record) {
    if constexpr (kHasBook) record.unCollectRewards.Clear();
  }

 private:
  static constexpr bool kHasBook = requires(Record record) { RewardBook::Read(record.unCollectRewards); };

  std::string Key() const { return place_.KeyOf(*this); }

  // The save has two names for each time, and some records lack them.
  static Stored<std::int64_t>* StartOf(Record& record) {
    if constexpr (requires { record.startActivityTime; }) return &record.startActivityTime;
    if constexpr (requires { record.startTime; }) return &record.startTime;
    return nullptr;
  }
  static Stored<std::int64_t>* EndOf(Record& record) {
    if constexpr (requires { record.activityEndTime; }) return &record.activityEndTime;
    if constexpr (requires { record.endTime; }) return &record.endTime;
    return nullptr;
  }

  void CopyTimes(Record& record) const {
    auto& run = CurrentRun();
    if (auto* start = StartOf(record)) *start = run.startTime;
    if (auto* end = EndOf(record)) *end = run.manualEnd ? std::min((*end)(), Clock::ServerMs()) : run.endTime;
  }

  void KeepRecord() final {
    if (HasRecord() || IsOpenForPlayer()) Edit();
  }

  std::vector<Ended> EndedRecords() const final {
    std::vector<Ended> ended;
    if constexpr (requires { place_.records; })
      for (auto& [key, record] : place_.records)
        if (auto* end = EndOf(*record); end && Clock::ServerMs() >= (*end)())
          ended.insert(ended.begin(), {key, Owed(*record)});
    return ended;
  }

  void MarkPaid(const std::string& key) final {
    if (auto* record = place_.Find(key)) OnOwedPaid(*record);
  }
  void ReleaseRecord(const std::string& key) final { place_.Remove(key); }
  void ReleaseCurrentRecord() final { place_.Remove(Key()); }

  const Place<Record> place_;
};
