#pragma once
// Clock is the one source of time. The frame loop moves the game's clocks; the calendar follows the machine until a
// test or script sets it, and then the frames.
//   auto now = Clock::UtcMs();
//   if (Clock::Local(now).day != Clock::Local(then).day) ...

#include <cstdint>
#include <string>

namespace engine {

struct CalendarTime {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  int weekday = 4;  // 0 is Sunday
  int dayOfYear = 1;
  bool operator==(const CalendarTime&) const = default;
};

class Clock {
 public:
  // Game time in seconds. Time and Delta follow the time scale; RealTime runs on while the app is paused.
  static double Time();
  static double UnscaledTime();
  static double RealTime();
  static float Delta();
  static float UnscaledDelta();
  static constexpr float FixedDelta = 0.02f;
  static std::int64_t Frame();
  static float TimeScale();
  static void SetTimeScale(float scale);

  // Unix milliseconds in UTC: of this device, and of the server as it last told.
  static std::int64_t UtcMs();
  static std::int64_t ServerMs();
  static void SetServerMs(std::int64_t now);

  static CalendarTime Utc(std::int64_t ms);
  static CalendarTime Local(std::int64_t ms);
  static std::int64_t FromUtc(const CalendarTime& time);
  static std::int64_t FromLocal(const CalendarTime& time);
  static int ZoneOffsetMinutes(std::int64_t ms);  // daylight saving included
  static std::string ZoneName();

  // From here on the calendar stands at this moment and moves with the frames alone.
  static void SetUtcMs(std::int64_t now);
  static void SetZone(const std::string& name);  // such as "Europe/Berlin"

 private:
  friend class Engine;
  static void Advance(double seconds);
};

}  // namespace engine
