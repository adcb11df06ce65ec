// The runs of the live events, and how they come from the server. The wires are laid in ActivityWires.cpp.
#include "activity/ActivityManager.h"

#include "assets/AssetConfigController.h"
#include "economy/level/ExperenceModel.h"
#include "engine/core/Bytes.h"
#include "engine/core/Json.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "protocol/activity.pb.h"
#include "sdk/ciphers/RijndaelManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"

namespace {

constexpr std::string_view kCache = "ACTIVITY_DATA_CACHE";

std::vector<ActivityRun> RunsOf(const Protocol::SGetResActivities& answer) {
  // Capped at half the signed range, so that a huge unsigned time can't turn negative in the cast
  // and sums with it have room.
  auto time = [](std::uint64_t ms) { return static_cast<std::int64_t>(std::min<std::uint64_t>(ms, INT64_MAX / 2)); };
  std::vector<ActivityRun> runs;
  for (auto& run : answer.activities())
    runs.push_back({.id = run.activity_id(),
                    .type = run.activity_type(),
                    .startTime = time(run.start_time()),
                    .endTime = time(run.end_time()),
                    .rewardEndTime = time(run.reward_end_time()),
                    .manualEnd = run.manual_end(),
                    .config = run.config(),
                    .subType = run.activity_sub_type(),
                    .resources = {run.resource_path().begin(), run.resource_path().end()}});
  return runs;
}

}  // namespace

ActivityEntityBase* ActivityManager::Find(std::string_view guid) const {
  const auto found = std::ranges::find(models_, guid, &ActivityEntityBase::Guid);
  return found == models_.end() ? nullptr : *found;
}

std::pair<ActivityEntityBase*, const ActivityInfo::Entry*> ActivityManager::OwnerOfEntry(std::string_view key) const {
  for (auto* model : models_)
    for (auto& entry : model->Info().entries)
      if (entry.key == key) return {model, &entry};
  throw std::out_of_range("no live event has the entry " + std::string(key));
}

std::pair<ActivityEntityBase*, const ActivityInfo::Poster*> ActivityManager::OwnerOfPoster(
    std::string_view path) const {
  // A poster is found by the path as its row has it, or by the one that the model's PathOf makes
  // of it.
  for (auto* model : models_)
    for (auto& poster : model->Info().posters)
      if (poster.path == path || model->PathOf(poster.path) == path) return {model, &poster};
  throw std::out_of_range("no live event has the poster " + std::string(path));
}

// --- The clock ---

void ActivityManager::InitImmediately() {
  Every(1, &ActivityManager::Tick);
  Every(5, &ActivityManager::AskAgain);
}

// The models move to their new state first, so that what hangs on onSecond_ sees the state of this
// second.
void ActivityManager::Tick() {
  UpdateActivityState();
  onSecond_();
}

void ActivityManager::UpdateActivityState() {
  for (auto* model : models_) Guarded(model->Guid(), [&] { model->UpdateActivityState(); });
}

// --- Asking the server ---

bool ActivityManager::HasFreshAnswer() const { return fetchedAt_ && Clock::RealTime() - *fetchedAt_ < kFetchSeconds; }

// Some seconds later, so that the server too has come to the next run.
void ActivityManager::AskSoon() {
  constexpr double kPause = 3;
  // Sets the answer's age back until three seconds of it are left: at 1000, one fetched at 950
  // counts as fetched at 823 and lapses at 1003. The next AskAgain after that sends the request.
  // The minimum keeps an older answer from growing younger.
  if (fetchedAt_) fetchedAt_ = std::min(*fetchedAt_, Clock::RealTime() - kFetchSeconds + kPause);
}

// When the last answer has lapsed, or the first has never come.
void ActivityManager::AskAgain() {
  const bool isOnline = Device::Get().reachability != Reachability::None;
  const bool mayAsk = hasAsked_ && !isAsking_ && isOnline;
  if (mayAsk && !HasFreshAnswer()) RequestActivityInfosFromServer();
}

void ActivityManager::RequestActivityInfosFromServer() {
  // Set even when nothing can be sent yet, as without a server or a login: AskAgain then tries
  // every five seconds until an answer holds.
  hasAsked_ = true;
  const bool canAsk = APIManager::Instance().HasServer() && AccountManager::Instance().Status() != LoginStatus::LOGOUT;
  if (HasFreshAnswer() || !canAsk) return UpdateActivityState();
  Protocol::CGetResActivities request;
  request.set_platform(Protocol::PLATFORM_GOOGLE);
  request.set_version(std::strtoull(AssetConfigController::Instance().VersionCode.c_str(), nullptr, 10));
  // fetchedAt_ stays as it was, so that a failed request is repeated by AskAgain and not put off
  // for the whole 180 seconds.
  auto failed = [this](const APIError& error) {
    isAsking_ = false;
    Log::Warning("The server doesn't list its live events: {0}, {1}", error.Name(), error.message);
  };
  // Before Send, so that a callback which came at once would have the last word; set afterwards,
  // the flag could stay on and stop AskAgain for good.
  isAsking_ = true;
  APIManager::Instance().Send(request, {this, &ActivityManager::OnAnswer}, {this, failed});
}

void ActivityManager::OnAnswer(const Protocol::SGetResActivities& answer) {
  isAsking_ = false;
  Apply(RunsOf(answer));
  // Only after Apply: if that throws, the answer doesn't count as fresh and is asked for again.
  fetchedAt_ = Clock::RealTime();
  const auto json = Protocol::ToJson(answer).Write();
  Preferences::SetText(kCache, ToBase64(RijndaelManager::Instance().EncryptStringToBytes(json)));
}

// Leaves fetchedAt_ alone, so a cached list never keeps the server from being asked. A text that
// can't be read is emptied, and so fails only once. Apply stands outside the try, since an error
// in taking runs says nothing against the cache.
void ActivityManager::LoadFromCache() {
  const auto cached = Preferences::GetText(kCache);
  if (cached.empty()) return;
  Protocol::SGetResActivities answer;
  try {
    Protocol::FromJson(Json::Parse(RijndaelManager::Instance().DecryptStringFromBytes(FromBase64(cached))), answer);
  } catch (const std::exception& error) {
    Log::Warning("The cached list of live events can't be read: {0}", error.what());
    return Preferences::SetText(kCache, "");
  }
  Apply(RunsOf(answer));
}

// --- Taking runs ---

void ActivityManager::Apply(const std::vector<ActivityRun>& runs) {
  hasList_ = true;
  // The first pass picks one run for each type, the second hands them all out, as a later run may
  // still displace an earlier one. The keys are views into runs, which outlives the map.
  std::map<std::string_view, const ActivityRun*> current;  // by type
  for (auto& run : runs) {
    auto& chosen = current[run.type];
    auto* model = Find(run.type);
    // With A and B open and C not yet begun, B displaces A and C is passed over. If the model goes
    // on with A, and not with B, A stays. When none is open and none goes on, the last in the list
    // is chosen.
    const bool wouldHideOpenOne = chosen && chosen->IsOpen() && !run.IsOpen();
    const bool wouldInterrupt = chosen && model && model->GoesOn(*chosen) && !model->GoesOn(run);
    if (!wouldHideOpenOne && !wouldInterrupt) chosen = &run;
  }
  for (auto& run : runs) Guarded(run.type, [&] { Take(run, /*isCurrent=*/&run == current[run.type]); });
  // The files are looked at before the states are updated, because an event that lacks its files
  // counts as closed.
  CheckActivityResState();
  UpdateActivityState();
  TryPullActivityRes();
}

void ActivityManager::Take(const ActivityRun& run, bool isCurrent) {
  auto* model = Find(run.type);
  if (!model || !model->CanDownLoadRes()) return;
  // A run that wasn't chosen can still have a record in the save; its times are kept up to date
  // there, while the model stays with the current run.
  if (!isCurrent) return model->KeepTimesOf(run);
  const std::tuple times{run.startTime, run.endTime, run.rewardEndTime, run.manualEnd};
  // The same list comes again every few minutes, and a model that already has this run isn't set
  // up anew. Only id, times and manual end are compared: a longer endTime gets through, a change
  // of config alone doesn't.
  if (model->ActivityId() == run.id && takenTimes_[run.id] == times) return;
  takenTimes_[run.id] = times;
  if (!run.manualEnd) SetActivityResList(run.id, run.resources);
  model->InitFromServerData(run);
}

void ActivityManager::StartByHand(const ActivityRun& run) {
  auto* model = Find(run.type);
  if (!model) throw std::runtime_error("no live event has the type " + run.type);
  // The level is touched only while the event is locked, so a player who is past it isn't set
  // back.
  if (const auto unlock = model->Info().unlock; !FunctionUnlock::IsOpen(unlock))
    StorageManager::Instance().GetStorage<StorageHome>().level = FunctionUnlock::GetUnlockValue(unlock);
  Apply({run});
}

bool ActivityManager::CheckOpenType(const std::vector<int>& types, const std::vector<int>& values) {
  const int level = ExperenceModel::Instance().GetLevel();
  const std::uint64_t installedAt = StorageManager::Instance().GetStorage<StorageCommon>().installedAt;
  const auto age = (static_cast<std::uint64_t>(Clock::UtcMs()) - installedAt) / 1000;
  // Conditions are paired by position and must all hold; what one list has beyond the other is
  // ignored, and empty lists admit everybody. Types {1, 5} with values {10, 20} admit levels 10 to
  // 20, both ends included.
  for (std::size_t i = 0; i < std::min(types.size(), values.size()); ++i) {
    const auto seconds = static_cast<std::uint64_t>(values[i]);
    if ((types[i] == 1 && level < values[i]) || (types[i] == 5 && level > values[i])) return false;
    if ((types[i] == 3 && age < seconds) || (types[i] == 4 && age > seconds)) return false;
  }
  return true;
}
