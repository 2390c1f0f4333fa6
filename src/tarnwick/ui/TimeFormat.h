#pragma once

#include <string>

#include "engine/system/DateTime.h"

namespace Vornhelm::Tarnwick {

/// Spans of time for clocks and waits. The seconds are rounded to milliseconds. ArgumentError for a value
/// that is no number, OverflowError beyond 64 bits of milliseconds.
class TimeFormat {
  public:
    /// "07", "10".
    static std::string TwoDigits(int value);
    /// "02:05". Whole hours are left out.
    static std::string MinutesSeconds(double seconds);
    /// "5 s". Whole minutes are left out.
    static std::string SecondsText(double seconds);
};

/// Moments for messages, in the player's time zone and language. Times in milliseconds since 1970, UTC.
class DateFormat {
  public:
    static Engine::DateTime FromUnixMilliseconds(int64_t milliseconds);
    static int64_t NowUnixMilliseconds();

    /// "14:30" for today and what is still to come, "Yesterday", "3 Apr", "3 Apr 2020".
    static std::string MessageTime(int64_t milliseconds);
    /// "Today", "3 April 2020".
    static std::string DayHeader(const Engine::DateTime& time);
    /// "9:05".
    static std::string TimeOfDay(const Engine::DateTime& time);
    static bool IsSameDay(const Engine::DateTime& a, const Engine::DateTime& b);

    /// 1 to 12; "?" for any other month.
    static std::string MonthName(int month);
    /// Three letters at most.
    static std::string ShortMonthName(int month);
};

}  // namespace Vornhelm::Tarnwick
