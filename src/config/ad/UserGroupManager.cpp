#include "config/ad/UserGroupManager.h"

#include "config/ad/AdConfigHandle.h"
#include "config/ad/AdConfigManager.h"
#include "framework/events/EventDispatcher.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageCommon.h"

using enum CommercialUserType;

namespace {

constexpr int kDefaultGroup = 100;

auto& Record() { return StorageManager::Instance().GetStorage<StorageAd>().adData; }
auto& Account() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

double HoursAfterInstall() {
  const auto installed = DeviceHelper::GetInstallTime();
  return installed == 0 ? 0 : static_cast<double>(Clock::UtcMs() - installed) / 3'600'000;
}

}  // namespace

void UserGroupManager::Awake() {
  EventDispatcher::Instance().AddEventListener(EventEnum::OnConfigHubUpdated,
                                               {this, &UserGroupManager::OnConfigHubUpdated});
}

void UserGroupManager::Init() {
  if (Record().userGroup == 0) Record().userGroup = UserGroup();
  SetSubUserGroup(JustEntered);
}

int UserGroupManager::UserGroup() const {
  auto& metaData = AdConfigManager::Instance().MetaData;
  return metaData && metaData->GroupId != 0 ? metaData->GroupId : kDefaultGroup;
}

int UserGroupManager::SubUserGroup() const {
  return Record().subUserGroup != 0 ? Record().subUserGroup() : static_cast<int>(JustEntered);
}

void UserGroupManager::SetSubUserGroup(CommercialUserType type) {
  const int group = static_cast<int>(type);
  if (Record().subUserGroup >= group || !AdConfigHandle::Instance().GetCommon(group)) return;
  Log::Note("Set New SubUserGroup {0} for Old type {1}", EnumName(type), Record().subUserGroup);
  Record().subUserGroup = group;
}

void UserGroupManager::UpdateSubUserGroup() {
  if (HoursAfterInstall() >= 96 && Account().revenueUSDCents == 0u) SetSubUserGroup(NotPaidWithin96hours);
}

void UserGroupManager::OnConfigHubUpdated() {
  if (Record().userGroup == 0 || AdConfigManager::Instance().IsRemote) Record().userGroup = UserGroup();
}

void UserGroupManager::OnRevenueCounted() {
  if (Account().revenueCount != 1u) return;
  const double hours = HoursAfterInstall();
  auto group = FirstPayOver96Hours;
  if (hours <= 96) group = FirstPayBetween72To96Hours;
  if (hours <= 72) group = FirstPayBetween48To72Hours;
  if (hours <= 48) group = FirstPayBetween24To48Hours;
  if (hours <= 24) group = FirstPayWithin24hours;
  SetSubUserGroup(group);
}
