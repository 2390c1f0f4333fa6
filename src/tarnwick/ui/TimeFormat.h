#pragma once

#include <string>

#include "engine/system/DateTime.h"

namespace Vornhelm::Tarnwick {

/// Formats time spans for clocks and waits. The seconds are rounded to milliseconds. Throws ArgumentError if
/// the value is not a number, and OverflowError beyond 64 bits of milliseconds.
class TimeFormat {
  public:
    /// "07", "10".
    static std::string TwoDigits(int value);
    /// "02:05". Leaves out whole hours.
    static std::string MinutesSeconds(double seconds);
    /// "5 s". Leaves out whole minutes.
    static std::string SecondsText(double seconds);
};

/// Formats dates and times for messages, in the player's time zone and language. Milliseconds count from
/// 1970, UTC.
class DateFormat {
  public:
    static Engine::DateTime FromUnixMilliseconds(int64_t milliseconds);
    static int64_t NowUnixMilliseconds();

    /// "14:30" for today and the future, "Yesterday", "3 Apr", "3 Apr 2020".
    static std::string MessageTime(int64_t milliseconds);
    /// "Today", "3 April 2020".
    static std::string DayHeader(const Engine::DateTime& time);
    /// "9:05".
    static std::string TimeOfDay(const Engine::DateTime& time);
    static bool IsSameDay(const Engine::DateTime& a, const Engine::DateTime& b);

    /// The months are 1 to 12. Returns "?" for any other.
    static std::string MonthName(int month);
    /// Returns three letters at most.
    static std::string ShortMonthName(int month);
};

}  // namespace Vornhelm::Tarnwick
