#include "app/ServerDay.h"

#include "engine/core/ServerClock.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/ConfigurationController.h"

namespace {

// Until the server has spoken, the device's clock may itself be the one that is wrong.
bool KnowsTheTime() {
  const bool hasServer = !ConfigurationController::Instance().APIServerURL().empty();
  return !hasServer || ServerClock::LastServerMs() != 0;
}

int LocalDay(std::int64_t ms) { return CommonUtils::GetTotalDays(ms + Clock::ZoneOffsetMinutes(ms) * 60'000LL); }

}  // namespace

namespace ServerDay {

int Today() { return CommonUtils::GetTotalDays(Clock::ServerMs()); }
bool IsOver(int notedDay) { return notedDay < Today(); }
bool IsImpossible(int notedDay) { return notedDay > Today() + 1 && KnowsTheTime(); }

}  // namespace ServerDay

namespace PlayersDay {

bool IsOver(std::int64_t noted) { return LocalDay(noted) < LocalDay(Clock::ServerMs()); }
bool IsImpossible(std::int64_t noted) { return LocalDay(noted) > LocalDay(Clock::ServerMs()) + 1 && KnowsTheTime(); }
bool IsToday(std::int64_t noted) { return !IsOver(noted) && !IsImpossible(noted); }

}  // namespace PlayersDay
