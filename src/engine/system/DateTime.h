#pragma once

#include <compare>
#include <cstdint>
#include <optional>

namespace Engine {

/// A date and time of day. Points in time are given as milliseconds since 1970 in UTC.
struct DateTime {
    int year = 1970, month = 1, day = 1;  // months and days count from 1
    int hour = 0, minute = 0, second = 0, millisecond = 0;

    auto operator<=>(const DateTime&) const = default;
    /// 1 to 366.
    int DayOfYear() const;
    /// Return the same day at midnight, and the day before that.
    DateTime Date() const { return {year, month, day}; }
    DateTime Yesterday() const;

    /// Throw OutOfRangeError for years outside 1 to 9999.
    static DateTime Utc(std::int64_t milliseconds);
    static DateTime Local(std::int64_t milliseconds);
    static DateTime LocalNow() { return Local(Now()); }

    /// Returns the milliseconds since 1970.
    static std::int64_t Now();

    // --- For tests; nullopt restores the system's value ---

    /// Sets how many minutes local time is ahead of UTC.
    static void SetTimeZone(std::optional<int> minutes);
    static void SetNow(std::optional<std::int64_t> milliseconds);
};

}  // namespace Engine
