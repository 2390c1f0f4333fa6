#include "engine/system/DateTime.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <limits>

#include "engine/runtime/Error.h"

namespace Engine {
namespace {

constexpr std::int64_t Unset = std::numeric_limits<std::int64_t>::min();
std::atomic<std::int64_t> fixedNow = Unset;
std::atomic<std::int64_t> fixedZone = Unset;

std::chrono::sys_days DaysOf(const DateTime& time) {
    return std::chrono::year(time.year) / time.month / time.day;
}

}  // namespace

int DateTime::DayOfYear() const {
    return (DaysOf(*this) - DaysOf({year, 1, 1})).count() + 1;
}

DateTime DateTime::Yesterday() const {
    const std::chrono::year_month_day before = DaysOf(*this) - std::chrono::days(1);
    return {int(before.year()), int(unsigned(before.month())), int(unsigned(before.day()))};
}

DateTime DateTime::Utc(std::int64_t milliseconds) {
    using namespace std::chrono;
    static const std::int64_t first = DaysOf({1, 1, 1}).time_since_epoch() / 1ms;
    static const std::int64_t end = DaysOf({10000, 1, 1}).time_since_epoch() / 1ms;
    if (milliseconds < first || milliseconds >= end) {
        throw OutOfRangeError("there is no date for " + std::to_string(milliseconds) + " ms since 1970");
    }
    const sys_time<std::chrono::milliseconds> moment{std::chrono::milliseconds(milliseconds)};
    const sys_days day = floor<days>(moment);
    const year_month_day date = day;
    const hh_mm_ss time(moment - day);
    return {int(date.year()),
            int(unsigned(date.month())),
            int(unsigned(date.day())),
            int(time.hours().count()),
            int(time.minutes().count()),
            int(time.seconds().count()),
            int(time.subseconds().count())};
}

DateTime DateTime::Local(std::int64_t milliseconds) {
    Utc(milliseconds);  // throws if it is outside the calendar
    std::int64_t minutes = fixedZone;
    if (minutes == Unset) {
        const std::time_t seconds =
            std::chrono::floor<std::chrono::seconds>(std::chrono::milliseconds(milliseconds)).count();
        std::tm parts{};
        localtime_r(&seconds, &parts);
        minutes = parts.tm_gmtoff / 60;
    }
    return Utc(milliseconds + minutes * 60'000);
}

std::int64_t DateTime::Now() {
    const std::int64_t fixed = fixedNow;
    if (fixed != Unset) return fixed;
    return std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
}

void DateTime::SetTimeZone(std::optional<int> minutes) {
    fixedZone = minutes ? *minutes : Unset;
}
void DateTime::SetNow(std::optional<std::int64_t> milliseconds) {
    fixedNow = milliseconds.value_or(Unset);
}

}  // namespace Engine
