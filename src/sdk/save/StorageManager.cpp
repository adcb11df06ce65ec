#include "sdk/save/StorageManager.h"

#include "engine/core/Json.h"
#include "engine/io/Preferences.h"
#include "framework/events/QueuedEvents.h"
#include "platform/AttributionPlugin.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/SafetyCopy.h"
#include "sdk/storage/StorageASMR.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageBaseAsmr.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageMerge.h"
#include "sdk/storage/StorageMiniGameVersion.h"
#include "sdk/storage/StorageOrder.h"
#include "sdk/storage/StoragePlot.h"

// The root records, which the save names by their classes, in this order.
struct StorageManager::Save {
  StorageCommon common;
  StorageHome home;
  StorageMerge merge;
  StorageOrder order;
  StorageAd ad;
  StorageDecoration decoration;
  StorageGlobal global;
  StorageASMR asmr;
  StorageMiniGameVersion miniGameVersion;
  StoragePlot plot;
  StorageBaseAsmr baseAsmr;

  struct Own {
    const Schema* schema = nullptr;  // none until a feature asks for the record
    std::shared_ptr<void> record;
    std::string asNew;   // a record that is written like this is left out
    std::string asRead;  // what waits for its feature
    std::string Write() const { return schema ? WriteJson(*schema, record.get(), {.nullMembers = false}) : asRead; }
    void Fill(std::string_view name, const Json& json);
  };
  OrderedMap<std::string, Own> own;

  void Fill(const Json& json);
  std::string Write(JsonStyle style = {}) const;
  void Clear();
  bool Read();  // what the device keeps

  static Save& Only() {
    static auto* save = new Save;
    return *save;
  }
  static constexpr std::string_view kName = "save";
  static std::span<const Field> Fields() {
#define ROOT(member) \
  { decltype(member)::kName, offsetof(Save, member), &GetSchema<decltype(member)> }
    static constexpr Field fields[] = {ROOT(common),     ROOT(home),   ROOT(merge), ROOT(order),           ROOT(ad),
                                       ROOT(decoration), ROOT(global), ROOT(asmr),  ROOT(miniGameVersion), ROOT(plot),
                                       ROOT(baseAsmr)};
#undef ROOT
    return fields;
  }
  static bool IsRoot(std::string_view name) {
    return std::ranges::find(Fields(), name, &Field::name) != Fields().end();
  }
};

// One that can't be read begins anew, and costs no other. Like all reading, that counts as no change.
void StorageManager::Save::Own::Fill(std::string_view name, const Json& json) {
  try {
    ReadJson(json, *schema, record.get());
  } catch (const JsonError& error) {
    Log::Error("The record {0} begins anew: {1}", name, error.what());
    const auto changes = storageChanges;
    ClearStorage(*schema, record.get());
    storageChanges = changes;
  }
}

void StorageManager::Save::Fill(const Json& json) {
  ReadJson(json, *this);
  for (auto& [name, value] : json.Members()) {
    if (IsRoot(name)) continue;
    auto& added = own[name];
    if (added.schema)
      added.Fill(name, value);
    else
      added.asRead = value.Write();
  }
}

std::string StorageManager::Save::Write(JsonStyle style) const {
  std::string text = WriteJson(*this, style);
  text.pop_back();  // the closing brace
  for (auto& [name, added] : own) {
    const auto value = added.Write();
    if (value != added.asNew) text += "," + Json(name).Write() + ":" + value;
  }
  text += '}';
  return text;
}

void StorageManager::Save::Clear() {
  ClearStorage(*this);
  for (auto& [name, added] : own) {
    if (added.schema) ClearStorage(*added.schema, added.record.get());
    added.asRead.clear();
  }
}

namespace {

constexpr std::string_view kStorage = "StorageData", kStorageSum = "StorageSum", kDamagedStorage = "StorageDataDamaged",
                           kLocalVersion = "StorageVersion", kRemoteVersionAck = "RemoteStorageVersion",
                           kRemoteVersionSyn = "RemoteVersionLocal", kSentSaves = "SentSaves", kRunOnce = "RunOnce";

// More than any save changes between two safety copies, so that none of the lost versions is counted a second time.
constexpr std::uint64_t kLostVersions = 1'000'000;

// None when it is gone or damaged.
std::optional<std::uint64_t> ReadVersion(std::string_view key) try {
  return Json(Utils::ReadFromLocal(key, "none")).TryGet<std::uint64_t>();
} catch (const std::exception&) {
  return std::nullopt;
}

// Puts the safety copy in the place of a save that is damaged or lost.
void GoBack() {
  if (Preferences::Has(kStorage)) {
    SafetyCopy::goneBackTo = 0;
    Preferences::SetText(kDamagedStorage, Preferences::GetText(kStorage));
    Preferences::Delete(kStorage);
  }
  if (SafetyCopy::Exists()) SafetyCopy::goneBackTo = 0;
  const auto copy = SafetyCopy::Read();
  if (!copy) return;
  for (auto& [key, value] : *copy) Preferences::SetText(key, value);
}

// Of a save that has been read.
void KeepCopy() {
  SafetyCopy::Values values;
  for (auto key : {kStorage, kStorageSum, kLocalVersion, kRemoteVersionAck, kRemoteVersionSyn, kSentSaves})
    values.emplace(key, Preferences::GetText(key));
  SafetyCopy::Keep(values);
}

// Of what was written last, if it can also be read.
void KeepCopyOfWritten() {
  try {
    Json::Parse(Utils::ReadFromLocal(kStorage));
    KeepCopy();
  } catch (const std::exception& error) {
    Log::Error("The save that was written can't be read: {0}", error.what());
  }
}

// A payment and what live events count for it reach the disk together.
void SaveWhole(StorageManager& storage) {
  Guarded("queued events", &QueuedEvents::Deliver);
  storage.SaveToLocal();
}

}  // namespace

// False when the preferences hold no save that can be read. One that isn't what was written gives way to a safety copy,
// and without one is taken as it is.
bool StorageManager::Save::Read() {
  if (!Preferences::Has(kStorage)) return false;
  const auto sum = SafetyCopy::SumOf(Preferences::GetText(kStorage));
  try {
    if (Preferences::GetText(kStorageSum, sum) != sum && SafetyCopy::Read())
      throw std::runtime_error("it isn't what was written");
    Fill(Json::Parse(Utils::ReadFromLocal(kStorage)));
    Preferences::SetText(kStorageSum, sum);
    return true;
  } catch (const std::exception& error) {
    Log::Error("The save can't be read and is kept aside: {0}", error.what());
    Clear();
    return false;
  }
}

StorageManager::StorageManager() : save_(Save::Only()) {}

void StorageManager::InitImmediately() { ReadFromLocal(); }

void* StorageManager::Root(std::string_view name) {
  for (auto& field : Save::Fields())
    if (field.name == name) return reinterpret_cast<char*>(&save_) + field.offset;
  throw std::out_of_range("no root record is called " + std::string(name));
}

void* StorageManager::OwnRecord(std::string_view name, const Schema& schema, std::shared_ptr<void> (*make)()) {
  auto& own = save_.own[std::string(name)];
  // Each source that asks for a schema may have it at an address of its own, but the list of fields is there once.
  const bool isAnothers = own.schema && own.schema->fields.data() != schema.fields.data();
  if (isAnothers || Save::IsRoot(name))
    throw std::logic_error("two records of the save are called " + std::string(name));
  if (!own.schema) {
    own.record = make();
    own.schema = &schema;
    own.asNew = own.Write();
    if (!own.asRead.empty()) own.Fill(name, Json::Parse(own.asRead));
  }
  return own.record.get();
}

std::vector<StorageManager::Record> StorageManager::Records() {
  std::vector<Record> records;
  for (auto& field : Save::Fields()) records.push_back({Root(field.name), field.schema()});
  for (auto& [name, own] : save_.own)
    if (own.schema) records.push_back({own.record.get(), *own.schema});
  return records;
}

std::string StorageManager::ToJson() const { return save_.Write(); }

void StorageManager::FromJson(std::string_view json) {
  save_.Fill(Json::Parse(json));
  TellRebuild();
}

void StorageManager::TellRebuild() {
  CheckOwner();
  onRebuild();
}

void StorageManager::Clear() { save_.Clear(); }

bool StorageManager::SaveToLocal(bool waitForDisk) {
  storageChanges.saveNow = QueuedEvents::Any();  // what their listeners count follows in the next frame
  localTick_ = 0;
  auto version = LocalVersion();
  save_.common.updatedAt = Clock::UtcMs();
  storageChanges.localVersion = version;  // the stamp is no change of its own

  Utils::SaveToLocal(kStorage, save_.Write({.nullMembers = false}));
  Preferences::SetText(kStorageSum, SafetyCopy::SumOf(Preferences::TextInPlace(kStorage)));
  Utils::SaveToLocal(kLocalVersion, std::to_string(version));
  Utils::SaveToLocal(kRemoteVersionAck, std::to_string(remoteVersionAck_));
  Utils::SaveToLocal(kRemoteVersionSyn, std::to_string(remoteVersionSyn_));
  Preferences::SetText(kSentSaves, sentSaves_);
  writeFailed_ = !(waitForDisk ? Preferences::FlushToDisk() : Preferences::Flush());
  if (writeFailed_) return false;
  savedVersion_ = version;
  diskFullTold_ = false;
  if (waitForDisk) KeepCopyOfWritten();
  return true;
}

void StorageManager::ReadFromLocal() {
  Clear();
  SafetyCopy::goneBackTo.reset();
  bool isRead = save_.Read();
  if (!isRead) {
    GoBack();
    isRead = save_.Read();
  }
  if (!isRead) {
    // A fresh save gets what a new player gets, and never counts as newer than the one that the server may have.
    Preferences::Delete(kRunOnce);
    return SetVersions(0, 0, 0);
  }
  // A counter is never worth the save. Without its own, the save counts as ahead of the server's.
  const auto ack = ReadVersion(kRemoteVersionAck).value_or(0), syn = ReadVersion(kRemoteVersionSyn).value_or(0);
  SetVersions(ReadVersion(kLocalVersion).value_or(std::max(ack, syn) + 1), ack, syn);
  sentSaves_ = Preferences::GetText(kSentSaves);
  if (SafetyCopy::goneBackTo) {
    SafetyCopy::goneBackTo = save_.common.updatedAt;
    storageChanges.localVersion += kLostVersions;
  }
  KeepCopy();
}

void StorageManager::SetVersions(std::uint64_t local, std::uint64_t ack, std::uint64_t syn) {
  storageChanges = {.localVersion = local};
  savedVersion_ = local;
  remoteVersionAck_ = ack;
  remoteVersionSyn_ = syn;
  sentSaves_.clear();
}

bool StorageManager::RunOnce(const std::function<void()>& action) {
  if (Preferences::Has(kRunOnce)) return false;
  action();
  Preferences::SetText(kRunOnce, "True");
  SaveToLocal();  // together with what the action did
  return true;
}

void StorageManager::ClearAll() {
  Preferences::DeleteAll();
  Clear();
  OnServerProfileConfict({.json = ToJson(), .force = true});
}

void StorageManager::SetLocalInterval(float seconds) {
  if (seconds > 0) localInterval_ = seconds;
}
void StorageManager::Update() {
  // Real time: a game that stands still is saved too.
  auto seconds = Clock::UnscaledDelta();
  localTick_ += seconds;
  if (storageChanges.saveNow || (localTick_ > localInterval_ && LocalVersion() > savedVersion_)) SaveWhole(*this);
  if (writeFailed_ && !diskFullTold_) {
    diskFullTold_ = true;
    EventBus::Send(DiskFullEvent{});
  }
  KeepInStep(seconds);

  refreshTick_ += seconds;
  if (refreshTick_ > refreshInterval_) {
    refreshTick_ = 0;
    if (refreshInterval_ < 64) refreshInterval_ *= 2;
    UpdateStorageCommon();
  }
}

void StorageManager::OnPause(bool paused) {
  if (paused) SaveWhole(*this);
}
void StorageManager::OnQuit() { SaveWhole(*this); }
void StorageManager::OnDestroy() {
  if (LocalVersion() > savedVersion_) SaveToLocal();  // what others have changed while they ended
  KeepCopyOfWritten();
}

bool StorageManager::TakeSave(const ServerProfile& profile) {
  Json json;
  try {
    json = Json::Parse(profile.json);
    if (!json.IsObject()) throw JsonError("it is no record");
    ReadJson(json, *std::make_unique<Save>());
  } catch (const JsonError& error) {
    Log::Error("The server's save can't be read, so this device's stays: {0}", error.what());
    return false;
  }
  auto pushToken = save_.common.firebaseInstanceId;
  Clear();
  save_.Fill(json);
  if (!pushToken().empty()) save_.common.firebaseInstanceId = pushToken;
  SetVersions(profile.version, profile.version, profile.version);
  return true;
}

void StorageManager::UpdateStorageCommon() {
  auto& common = save_.common;
  auto fill = [](Stored<std::string>& member, const std::string& value) {
    if (member().empty()) member = value;
  };
  common.platform = DeviceHelper::GetPlatform();
  if (auto* plugin = AttributionPlugin::current) {
    if (common.adjustId().empty()) common.adjustId = plugin->GetTrackeeID();
    fill(common.inviteCode, plugin->GetInviteCode());
    fill(common.idfa, plugin->GetIdfa());
    if (common.playerId != 0) plugin->SetSessionParameter("playerId", std::to_string(common.playerId));
    if (!common.firebaseInstanceId().empty()) plugin->SetPushToken(common.firebaseInstanceId);
    if (auto attribution = plugin->GetAdjustAttribution()) {
      fill(common.marketing.tracker, attribution->TrackerName);
      fill(common.marketing.network, attribution->Network);
      fill(common.marketing.campaign, attribution->Campaign);
      fill(common.marketing.adGroup, attribution->Adgroup);
      fill(common.marketing.creative, attribution->Creative);
      fill(common.marketing.clickLabel, attribution->ClickLabel);
    }
  }
  fill(common.deviceType, DeviceHelper::GetDeviceType());
  fill(common.deviceModel, DeviceHelper::GetDeviceModel());
  fill(common.deviceMemory, std::to_string(DeviceHelper::GetTotalMemory()));

  auto version = std::to_string(WrenlyNativeBridge::GetVersionCode());
  if (!common.naviveVersion().empty() && common.naviveVersion != version) {
    EventBus::Send(NativeVersionChanged{common.naviveVersion, version});
    SendCommonGameEvent(CommonGameEventType::NativeVersionChanged, {common.naviveVersion, version});
  }
  common.naviveVersion = version;
}

template class Manager<StorageManager>;
