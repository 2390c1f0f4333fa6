#include "tarnwick/ui/TimeFormat.h"

#include <gtest/gtest.h>

#include "engine/runtime/Error.h"
#include "engine/text/Localization.h"

namespace Vornhelm::Tarnwick {
namespace {

using Engine::DateTime;

TEST(TimeFormatTest, SpansAreRoundedToMilliseconds) {
    EXPECT_EQ(TimeFormat::MinutesSeconds(3725), "02:05");
    EXPECT_EQ(TimeFormat::MinutesSeconds(59.9996), "01:00");
    EXPECT_EQ(TimeFormat::MinutesSeconds(59.9994), "00:59");
    EXPECT_EQ(TimeFormat::SecondsText(65), "5 s");
    EXPECT_THROW(TimeFormat::MinutesSeconds(std::nan("")), Engine::ArgumentError);
    EXPECT_THROW(TimeFormat::SecondsText(1e300), Engine::OverflowError);
}

TEST(DateFormatTest, ShowsWhenAMessageWasWritten) {
    constexpr int64_t hour = 3'600'000, day = 24 * hour;
    constexpr int64_t noon = 1'609'329'600'000 - 60 * 60'000;  // 30 December 2020, 11:00 UTC
    DateTime::SetTimeZone(60);
    DateTime::SetNow(noon);
    struct Case {
        int64_t ago;
        std::string english, spanish;
    };
    for (const Case& at : std::vector<Case>{{0, "12:00", "12:00"},
                                            {3 * hour - 5 * 60'000, "9:05", "9:05"},
                                            {-3 * day, "12:00", "12:00"},
                                            {12 * hour + 1, "Yesterday", "Ayer"},
                                            {3 * day, "27 Dec", "27 dic"},
                                            {366 * day, "30 Dec 2019", "30 dic 2019"}}) {
        Engine::Localization::SetLanguage("English");
        EXPECT_EQ(DateFormat::MessageTime(noon - at.ago), at.english);
        Engine::Localization::SetLanguage("Spanish");
        EXPECT_EQ(DateFormat::MessageTime(noon - at.ago), at.spanish);
    }
    EXPECT_EQ(DateFormat::DayHeader(DateTime::LocalNow()), "Hoy");
    EXPECT_EQ(DateFormat::DayHeader(DateTime::Local(noon - 200 * day)), "13 junio 2020");
    EXPECT_EQ(DateFormat::MonthName(13), "?");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
