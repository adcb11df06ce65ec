/*
 * Passes logs and error reports to each member of a group, and stops the game's time while it is
 * covered.
 */
#include "ads/hub/ServiceProvider.h"

void IServiceProvider::DisposePlugin(const std::string&) { m_PluginDefine = {}; }

void GroupLogProvider::SendLog(const std::string& logFilePath) const {
  for (auto& member : allService_) member->SendLog(logFilePath);
}

void GroupLogProvider::SendErrorReport(const PARAMErrorReport& report) const {
  for (auto& member : allService_) member->SendErrorReport(report);
}

void GameCover::OnHideTessary(bool isGameShown) {
  if (isGameShown) {
    if (lastTimeScale_) Clock::SetTimeScale(*lastTimeScale_);
    lastTimeScale_.reset();
  } else if (!lastTimeScale_) {
    // Kept from the first hiding only; a second one would save the 0 set below.
    lastTimeScale_ = Clock::TimeScale();
    Clock::SetTimeScale(0);
  }
}
