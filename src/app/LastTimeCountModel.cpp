/*
 * Compares the server's time with the latest one in the save whenever the scenes are ready, and
 * keeps a short list of the times it went back.
 */
#include "app/LastTimeCountModel.h"

#include "app/SceneHooks.h"
#include "framework/helpers/XUtility.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {
constexpr std::uint64_t kTolerance = 60'000;  // milliseconds
constexpr std::size_t kLines = 100;
}  // namespace

void LastTimeCountModel::Init() { SceneHooks::Instance().onReady += {this, &LastTimeCountModel::UpdateLastTime}; }

void LastTimeCountModel::UpdateLastTime() {
  auto& home = StorageManager::Instance().GetStorage<StorageHome>();
  const auto now = static_cast<std::uint64_t>(Clock::ServerMs());
  const std::uint64_t last = home.lastServerTime;
  // The first comparison keeps the unsigned difference from wrapping. Going back by exactly 60'000
  // ms changes nothing; by 60'001 it is recorded.
  if (now <= last && last - now <= kTolerance) return;
  if (now < last) {
    auto text = [](std::uint64_t ms) { return XUtility::GetTimeString(static_cast<std::int64_t>(ms)); };
    auto& lines = home.illegalTimeRecordList;
    lines.Add("StorageTime=" + text(last) + " ResetTime=" + text(now));
    // The oldest line goes, so the save keeps the last 100.
    if (lines.size() > kLines) lines.RemoveAt(0);
  }
  home.lastServerTime = now;
}
