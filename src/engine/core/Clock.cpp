/*
 * Keeps the frame clocks, the calendar and the server's time in variables shared by the whole
 * process. Advance moves the frame clocks, and the calendar as well once it is set by hand. The
 * server's time is the calendar plus one offset, which Synchronise renews after weighing a new
 * telling against the device and earlier tellings. The conversions to and from calendar parts rest
 * on the C library and work in whole seconds.
 */
#include "engine/core/Clock.h"

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <optional>
#include <utility>

#include "engine/core/ServerClock.h"

namespace engine {

namespace {
double time_ = 0, unscaled = 0;
float delta = 0, unscaledDelta = 0, scale = 1;
std::int64_t frame = 0;
std::optional<double> calendar;  // set by hand, in milliseconds
constexpr std::int64_t kTrustedMs = 2 * 3'600'000, kLatestMs = 4'102'444'800'000;

// What a server has told, and the device's two clocks then: anybody can set its calendar, and the other one may stop
// while it sleeps.
struct ToldTime {
  std::int64_t serverMs = 0, utcMs = 0;
  double realTime = 0;
};
// Milliseconds to add to the device's calendar to get the server's time.
std::int64_t serverAhead = 0;
std::optional<ToldTime> believed;  // the last one that has set the server's time
ToldTime lastTold;

// Whether as much time lies between them as one of the device's clocks has counted, give or take two hours.
bool Agree(const ToldTime& earlier, const ToldTime& later) {
  const auto passed = later.serverMs - earlier.serverMs;
  const auto isNear = [passed](std::int64_t ms) { return std::abs(passed - ms) <= kTrustedMs; };
  // One matching clock is enough. If the server counts 10 hours and the calendar was moved a day
  // ahead, the calendar shows 34, but a steady clock that counted 8 to 12 hours still agrees.
  return isNear(later.utcMs - earlier.utcMs) || isNear(std::llround((later.realTime - earlier.realTime) * 1000));
}

// The C library counts years from 1900, and months and days of the year from 0.
CalendarTime FromParts(const std::tm& parts) {
  return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour,
          parts.tm_min,         parts.tm_sec,     parts.tm_wday, parts.tm_yday + 1};
}
// Whole seconds, rounded down before 1970 too.
std::time_t ToSeconds(std::int64_t ms) { return static_cast<std::time_t>(ms >= 0 ? ms / 1000 : -((999 - ms) / 1000)); }
std::tm LocalParts(std::int64_t ms) {
  const auto seconds = ToSeconds(ms);
  std::tm parts{};
  localtime_r(&seconds, &parts);
  return parts;
}
}  // namespace

double Clock::Time() { return time_; }
double Clock::UnscaledTime() { return unscaled; }
float Clock::Delta() { return delta; }
float Clock::UnscaledDelta() { return unscaledDelta; }
std::int64_t Clock::Frame() { return frame; }
float Clock::TimeScale() { return scale; }
void Clock::SetTimeScale(float value) { scale = value; }

double Clock::RealTime() {
  // With a calendar set by hand this clock moves with the frames too, so Agree compares times from
  // the same source.
  if (calendar) return unscaled;
  // The count starts at the first call, so only differences between two results mean anything.
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void Clock::Advance(double seconds) {
  ++frame;
  // The calendar is a double so that the fractions of a millisecond in each frame add up; UtcMs
  // cuts them off only when read.
  if (calendar) *calendar += seconds * 1000;
  unscaledDelta = static_cast<float>(seconds);
  // A scale of 0 stops Delta and Time, while the unscaled pair goes on.
  delta = unscaledDelta * scale;
  unscaled += seconds;
  time_ += seconds * scale;
}

std::int64_t Clock::UtcMs() {
  if (calendar) return static_cast<std::int64_t>(*calendar);
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
      .count();
}

std::int64_t Clock::ServerMs() {
  // While the clock stands still, the sum is exactly the server's time as last believed: utcMs +
  // (serverMs - utcMs).
  return (ServerClock::StandsStill() ? ServerClock::LastLocalMs() : UtcMs()) + serverAhead;
}

void Clock::SetServerMs(std::int64_t now) {
  serverAhead = now - UtcMs();
  // With nothing believed, StandsStill is false, and Forget leaves this offset alone.
  believed.reset();
}

void ServerClock::Synchronise(std::int64_t serverMs) {
  if (serverMs <= 0 || serverMs > kLatestMs) return;
  const ToldTime told{serverMs, Clock::UtcMs(), Clock::RealTime()};
  // The telling is remembered even if it is refused below. A server that jumps three days is
  // refused once, but its next telling fits this one and is taken.
  const bool isToldTwice = Agree(std::exchange(lastTold, told), told);
  const bool isDevicesTime = std::abs(serverMs - told.utcMs) <= kTrustedMs;
  // A first telling is taken as it is; a later one needs one of three supports: the telling before
  // it, the device's calendar or the believed one.
  if (believed && !isToldTwice && !isDevicesTime && !Agree(*believed, told)) return;
  believed = told;
  serverAhead = serverMs - told.utcMs;
}

void ServerClock::Forget() {
  if (believed) serverAhead = 0;
  believed.reset();
}

bool ServerClock::StandsStill() {
  const auto passed = Clock::UtcMs() - LastLocalMs();
  // True when the calendar lies before the last believed telling or over two hours after it, be it
  // changed or simply run on. A 0 means that nothing is believed.
  return LastLocalMs() != 0 && (passed < 0 || passed > kTrustedMs);
}

std::int64_t ServerClock::LastServerMs() { return believed ? believed->serverMs : 0; }
std::int64_t ServerClock::LastLocalMs() { return believed ? believed->utcMs : 0; }

CalendarTime Clock::Utc(std::int64_t ms) {
  const auto seconds = ToSeconds(ms);
  std::tm parts{};
  gmtime_r(&seconds, &parts);
  return FromParts(parts);
}

CalendarTime Clock::Local(std::int64_t ms) { return FromParts(LocalParts(ms)); }

namespace {
std::tm ToParts(const CalendarTime& time) {
  std::tm parts{};
  parts.tm_year = time.year - 1900;
  parts.tm_mon = time.month - 1;
  parts.tm_mday = time.day;
  parts.tm_hour = time.hour;
  parts.tm_min = time.minute;
  parts.tm_sec = time.second;
  // A negative value lets mktime find out whether daylight saving applies at that time.
  parts.tm_isdst = -1;
  return parts;
}
}  // namespace

// Parts out of range carry over, so January 32 is February 1. Weekday and day of the year are not
// read.
std::int64_t Clock::FromUtc(const CalendarTime& time) {
  auto parts = ToParts(time);
  return static_cast<std::int64_t>(timegm(&parts)) * 1000;
}

std::int64_t Clock::FromLocal(const CalendarTime& time) {
  auto parts = ToParts(time);
  return static_cast<std::int64_t>(mktime(&parts)) * 1000;
}

int Clock::ZoneOffsetMinutes(std::int64_t ms) { return static_cast<int>(LocalParts(ms).tm_gmtoff / 60); }
std::string Clock::ZoneName() {
  auto parts = LocalParts(UtcMs());
  return parts.tm_zone ? parts.tm_zone : "UTC";
}

void Clock::SetUtcMs(std::int64_t now) { calendar = static_cast<double>(now); }

void Clock::SetZone(const std::string& name) {
  setenv("TZ", name.c_str(), 1);
  // localtime_r need not look at TZ again by itself, so the change is announced here.
  tzset();
}

}  // namespace engine
