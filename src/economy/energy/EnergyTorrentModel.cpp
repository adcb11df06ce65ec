/*
 * Keeps the chosen multiplier in the save and decides who may use it. Both setters end in
 * Switch(), which stores the value before it sends the event, so listeners read the new one.
 * SetOpenState() also keeps the older on/off flag, which GetMultiply() reads only when no
 * multiplier is stored.
 */
#include "economy/energy/EnergyTorrentModel.h"

#include "config/tables/GlobalConfigManager.h"
#include "economy/level/ExperenceModel.h"
#include "framework/events/EventDispatcher.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "ui/UIManager.h"

namespace {

StorageEnergyTorrent& Record() { return StorageManager::Instance().GetStorage<StorageHome>().energyTorrent; }

// The prefix picks the set of limits: "energy_frenzy" reads energy_frenzy_level,
// energy_frenzy_quota and energy_frenzy_charge_level.
bool IsUnlocked(const std::string& frenzy) {
  auto number = [&](const char* name) { return GlobalConfigManager::Instance().GetNumValue(frenzy + name); };
  const int level = ExperenceModel::Instance().GetLevel();
  const auto paidCents =
      static_cast<std::int64_t>(StorageManager::Instance().GetStorage<StorageCommon>().revenueUSDCents());
  // The quota is in whole units of money and must be exceeded: at 20, 2,000 cents aren't enough,
  // 2,001 are.
  return level >= number("_level") || (paidCents > number("_quota") * 100LL && level >= number("_charge_level"));
}

void Switch(int multiply) {
  Record().multiply = multiply;
  EventDispatcher::Instance().DispatchEvent(EventEnum::MERGE_BORAD_REFRESH_ENERGY_TORREND);
}

}  // namespace

// Older saves know only on and off.
int EnergyTorrentModel::GetMultiply() const {
  auto& record = Record();
  if (record.multiply < 1) record.multiply = record.isOpen ? 2 : 1;
  return record.multiply;
}

bool EnergyTorrentModel::IsUnlock() const { return IsUnlocked("energy_frenzy"); }

bool EnergyTorrentModel::IsUnlock4Multiply() const { return IsUnlocked("energy_4frenzy"); }

void EnergyTorrentModel::SetMultiply() {
  const int now = GetMultiply();
  const bool canDouble = now == 1 || now == 2;  // a damaged save may have any number
  Switch(canDouble ? now * 2 : 1);
}

void EnergyTorrentModel::SetOpenState() {
  const bool opens = !IsOpen();
  if (opens) Record().isOpened = true;
  Record().isOpen = opens;
  Switch(opens ? 2 : 1);
}

bool EnergyTorrentModel::IsShowStart() const { return Record().isShowStart; }

void EnergyTorrentModel::RecordShowStart() { Record().isShowStart = true; }

bool EnergyTorrentModel::CanShowUI() const {
  // Opening comes last, so that it happens only when both checks pass. RecordShowStart() is left
  // to the window's dismissal.
  return IsUnlock() && !IsShowStart() && UIManager::Instance().OpenWindow(UINameConst::UIPopupEnergyTorrentStart);
}
