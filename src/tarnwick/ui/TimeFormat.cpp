#include "tarnwick/ui/TimeFormat.h"

#include <cmath>

#include "engine/runtime/Error.h"
#include "engine/runtime/Text.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

using Engine::DateTime;

namespace {

int64_t ToMilliseconds(double seconds) {
    if (std::isnan(seconds)) throw Engine::ArgumentError("a span of time has to be a number");
    const double milliseconds = std::round(seconds * 1000);
    if (std::abs(milliseconds) >= 9.2e18) throw Engine::OverflowError("the span of time is too long");
    return int64_t(milliseconds);
}

std::string DayAndMonth(const DateTime& time, const std::string& month) {
    return Engine::ToText(time.day) + " " + month;
}

}  // namespace

std::string TimeFormat::TwoDigits(int value) {
    return (value > 9 ? "" : "0") + Engine::ToText(value);
}
std::string TimeFormat::MinutesSeconds(double seconds) {
    const int64_t whole = ToMilliseconds(seconds) / 1000;
    return TwoDigits(int(whole / 60 % 60)) + ":" + TwoDigits(int(whole % 60));
}
std::string TimeFormat::SecondsText(double seconds) {
    return Engine::ToText(ToMilliseconds(seconds) / 1000 % 60) + " s";
}

DateTime DateFormat::FromUnixMilliseconds(int64_t milliseconds) {
    return DateTime::Local(milliseconds);
}
int64_t DateFormat::NowUnixMilliseconds() {
    return DateTime::Now();
}

std::string DateFormat::MessageTime(int64_t milliseconds) {
    const DateTime time = FromUnixMilliseconds(milliseconds), today = DateTime::LocalNow().Date();
    if (time >= today) return TimeOfDay(time);
    if (IsSameDay(time, today.Yesterday())) {
        return LocalizationTerms::Category3::Yesterday().value_or("");
    }
    const std::string day = DayAndMonth(time, ShortMonthName(time.month));
    return time.year == today.year ? day : day + " " + Engine::ToText(time.year);
}
std::string DateFormat::DayHeader(const DateTime& time) {
    if (IsSameDay(time, DateTime::LocalNow())) return LocalizationTerms::Category3::Today().value_or("");
    return DayAndMonth(time, MonthName(time.month)) + " " + Engine::ToText(time.year);
}
std::string DateFormat::TimeOfDay(const DateTime& time) {
    return Engine::ToText(time.hour) + (time.minute < 10 ? ":0" : ":") + Engine::ToText(time.minute);
}
bool DateFormat::IsSameDay(const DateTime& a, const DateTime& b) {
    return a.Date() == b.Date();
}

std::string DateFormat::MonthName(int month) {
    using Names = LocalizationTerms::Category3;
    static constexpr LocalizationTerms::Text (*names[])() = {
        &Names::January,   &Names::February, &Names::March,    &Names::April,
        &Names::May,       &Names::June,     &Names::July,     &Names::August,
        &Names::September, &Names::October,  &Names::November, &Names::December};
    if (month < 1 || month > 12) return "?";
    return names[month - 1]().value_or("");
}
std::string DateFormat::ShortMonthName(int month) {
    const std::string name = MonthName(month);
    std::string_view rest = name;
    for (int i = 0; i < 3 && !rest.empty(); i++) Engine::TakeCharacter(rest);
    return name.substr(0, name.size() - rest.size());
}

}  // namespace Vornhelm::Tarnwick
