#pragma once
// ActivityOf gives a live event its record: one in the save for each run, made when the run opens, and released when it
// is over and settled and the next one has come.
//   class WellModel : public ActivityOf<StorageWell>, public Singleton<WellModel> { ... };
//   if (Saved().buckets > 0) --Edit().buckets;
// Nothing else is kept of the player, so the model serves whichever save is loaded.

#include "activity/ActivityEntityBase.h"
#include "activity/ActivityResHotUpdate.h"
#include "engine/core/Json.h"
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

  static std::string KeyOf(const ActivityEntityBase& event, std::string_view id) { return event.StorageKeyOf(id); }
  Record* Find(const std::string& key) const { return records.Contains(key) ? &*records[key] : nullptr; }
  Record& Make(const std::string& key) const { return *records.GetOrAdd(key); }
  void Remove(const std::string& key) const { records.Remove(key); }
  void Clear() const { records.Clear(); }
};

// Or there is one, which names its run. It stays until the next run clears it, and so can owe nothing.
template <class Record> struct OneRecord {
  Record& record;

  static std::string KeyOf(const ActivityEntityBase&, std::string_view id) { return std::string(id); }
  Record* Find(const std::string& key) const { return record.activityId == key ? &record : nullptr; }
  Record& Make(const std::string&) const {
    Clear();
    return record;
  }
  void Remove(const std::string& key) const {
    if (Find(key)) Clear();
  }
  void Clear() const { ClearStorage(record); }
};

template <class Record, template <class> class Place = RecordForEachRun> class ActivityOf : public ActivityEntityBase {
 public:
  // That of the current run. Asking never makes one: without it, all reads as at the beginning.
  const Record& Saved() const {
    static const Record blank;
    return HasRecord() ? *RecordOf(ActivityId()) : blank;
  }
  bool HasRecord() const { return IsInitFromServer() && RecordOf(ActivityId()); }

  // That of any run, also of one that the server no longer lists; none when the save has none. An empty id means the
  // current run. Keep the id and not the pointer: the save may be replaced.
  Record* RecordOf(std::string_view activityId) const {
    const std::string_view id = activityId.empty() ? std::string_view(ActivityId()) : activityId;
    return id.empty() ? nullptr : place_.Find(place_.KeyOf(*this, id));
  }

  // Those whose end has come, by the save alone; the latest first.
  std::vector<Record*> Ended() const {
    std::vector<Record*> ended;
    if constexpr (kHasMany)
      for (auto& [key, record] : place_.records)
        if (Clock::ServerMs() >= Read(EndOf(*record))) ended.insert(ended.begin(), &*record);
    return ended;
  }

  // The id of a record's run.
  std::string IdOf(const Record& record) const {
    if constexpr (kHasMany) {
      for (auto& [key, each] : place_.records)
        if (&*each == &record && key.starts_with(Info().keyPrefix)) return key.substr(Info().keyPrefix.size());
      return {};
    } else {
      return record.activityId;
    }
  }

 protected:
  ActivityOf(auto& inSave, ActivityInfo info) : ActivityEntityBase(std::move(info)), place_{inSave} {
    static_assert(
        !kHasMany || requires(Record record) { record.endTime; } || requires(Record record) { record.activityEndTime; },
        "a record without the time of its end would never be released");
  }

  // That of the current run, made if the save lacks it. Throws std::logic_error while no run is known.
  Record& Edit() {
    if (!IsInitFromServer()) throw std::logic_error(std::string(Guid()) + " has no run");
    if (!HasRecord()) MakeRecord();
    auto& record = *RecordOf(ActivityId());
    KeepTimes(record, CurrentRun());
    return record;
  }

  // A new record has got its run's id, times and files.
  virtual void OnPeriodBegun(Record&) {}
  // After OnPeriodBegun, and whenever the record's start or end has moved: for the times that its parts keep.
  virtual void OnTimesChanged(Record&) {}

  // --- A record whose run is over ---
  // What the common window pays, also when the server has long forgotten the run.
  virtual std::vector<ResData> Owed(const Record& record) const {
    if constexpr (kHasBook) return RewardBook::Read(record.unCollectRewards);
    return {};
  }
  // In the step that pays it. The record owes nothing afterwards, and never again, should its run go on after all.
  virtual void OnOwedPaid(Record& record) {
    if constexpr (kHasBook) record.unCollectRewards.Clear();
  }
  // Only then is it released, and not while a payment for its run is open.
  virtual bool IsSettled(const Record& record) const { return Owed(record).empty(); }
  // Meanwhile a later run gets no record, and stays Closed.
  virtual bool BlocksNext(const Record&) const { return false; }

 private:
  static constexpr bool kHasBook = requires(Record record) { RewardBook::Read(record.unCollectRewards); };
  static constexpr bool kHasMany = requires(Place<Record> place) { place.records; };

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

  static std::int64_t Read(const Stored<std::int64_t>* time) { return time ? (*time)() : 0; }
  static std::pair<std::int64_t, std::int64_t> TimesOf(Record& record) {
    return {Read(StartOf(record)), Read(EndOf(record))};
  }

  void MakeRecord() {
    auto& record = place_.Make(place_.KeyOf(*this, ActivityId()));
    if constexpr (requires { record.activityId; }) record.activityId = ActivityId();
    if constexpr (requires { record.activityResList; })
      for (auto& entry : CurrentRun().resources) record.activityResList.Add(ActivityResHotUpdate::GetFilePath(entry));
    CopyTimes(record, CurrentRun());
    OnPeriodBegun(record);
    OnTimesChanged(record);
  }

  static void CopyTimes(Record& record, const ActivityRun& run) {
    if (auto* start = StartOf(record)) *start = run.startTime;
    if (auto* end = EndOf(record)) *end = run.manualEnd ? std::min((*end)(), Clock::ServerMs()) : run.endTime;
    if constexpr (requires { record.manualEnd; }) record.manualEnd = run.manualEnd;
  }

  void KeepTimes(Record& record, const ActivityRun& run) {
    const auto before = TimesOf(record);
    CopyTimes(record, run);
    if (TimesOf(record) != before) OnTimesChanged(record);
  }

  void KeepTimesOf(const ActivityRun& other) final {
    if (HasRecordOf(other.id)) KeepTimes(*RecordOf(other.id), other);
  }

  bool HasRecordOf(const std::string& activityId) const final { return !activityId.empty() && RecordOf(activityId); }

  bool HasOpenRecord() const final {
    if constexpr (kHasMany)
      for (auto& [key, record] : place_.records)
        if (Clock::ServerMs() < Read(EndOf(*record))) return true;
    return false;
  }

  void KeepRecord(bool mayBegin) final {
    if (mayBegin || HasRecord()) Edit();
  }

  std::vector<EndedRun> EndedRuns() const final {
    std::vector<EndedRun> runs;
    for (auto* record : Ended())
      runs.push_back({.activityId = IdOf(*record),
                      .endTime = TimesOf(*record).second,
                      .owed = Owed(*record),
                      .isSettled = IsSettled(*record)});
    return runs;
  }

  bool WaitsForEndedRun() const final {
    return !HasRecord() && std::ranges::any_of(Ended(), [this](auto* record) { return BlocksNext(*record); });
  }

  void MarkPaid(const std::string& activityId) final {
    if (auto* record = place_.Find(place_.KeyOf(*this, activityId))) OnOwedPaid(*record);
  }
  void ReleaseRecord(const std::string& activityId) final { place_.Remove(place_.KeyOf(*this, activityId)); }
  void ReleaseAllRecords() final { place_.Clear(); }
  std::string RecordAsJson() const final { return WriteJson(Saved()); }

  const Place<Record> place_;
};
