#include <gtest/gtest.h>

#include <list>

#include "engine/runtime/Error.h"
#include "engine/text/Localization.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/core/ChatTextFilter.h"
#include "tarnwick/core/FriendStatusText.h"
#include "tarnwick/core/RandomExtensions.h"
#include "tarnwick/core/TimeFormat.h"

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

TEST(DateFormatTest, SaysWhenAMessageWasWritten) {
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
                                            {3 * day, "27 Dec", "27 Dic"},
                                            {366 * day, "30 Dec 2019", "30 Dic 2019"}}) {
        Engine::Localization::SetLanguage("English");
        EXPECT_EQ(DateFormat::MessageTime(noon - at.ago), at.english);
        Engine::Localization::SetLanguage("Spanish");
        EXPECT_EQ(DateFormat::MessageTime(noon - at.ago), at.spanish);
    }
    EXPECT_EQ(DateFormat::DayHeader(DateTime::LocalNow()), "Hoy");
    EXPECT_EQ(DateFormat::DayHeader(DateTime::Local(noon - 200 * day)), "13 Junio 2020");
    EXPECT_EQ(DateFormat::MonthName(13), "?");
}

TEST(FriendStatusTest, SaysWhatAFriendDoes) {
    using namespace Brannic;
    Engine::Localization::SetLanguage("English");
    const auto describe = [](OnlineStatus status, std::shared_ptr<const PlayInGame> game) {
        BackendPlayer player;
        player.SetStatus(std::make_shared<PlayerStatus>(std::move(game), status));
        return FriendStatusText::Describe(player);
    };
    const auto inRoom = [](std::string name) {
        const auto room = std::make_shared<GameRoomRecord>(GameRoomRecord{"eu", std::move(name), "1"});
        return std::make_shared<PlayInGame>(PlayInGame{"", "", "", room});
    };
    EXPECT_EQ(describe(OnlineStatus::StateOffline, inRoom("Defuse-1")), "Offline");
    EXPECT_EQ(describe(OnlineStatus::StateAway, nullptr), "Away");
    EXPECT_EQ(describe(OnlineStatus::StateOnline, nullptr), "Online");
    EXPECT_EQ(describe(OnlineStatus::StateBusy, inRoom("ArmsRace-5f3")), "Playing (Arms Race)");
    EXPECT_EQ(describe(OnlineStatus::StateBusy, inRoom("5f3")), "Playing");
    EXPECT_EQ(describe(OnlineStatus::StateOnline, std::make_shared<PlayInGame>()), "In the menu");
    EXPECT_EQ(describe(OnlineStatus::StateOnline, std::make_shared<PlayInGame>(PlayInGame{"", "", "7", {}})),
              "In a lobby");
    EXPECT_EQ(FriendStatusText::Describe(BackendPlayer()), "Offline");
}

TEST(ChatTextFilterTest, LeavesNoMarkup) {
    EXPECT_EQ(ChatTextFilter::StripTags("a<b>c</b>d"), "acd");
    EXPECT_EQ(ChatTextFilter::StripTags("x>y"), "xy");
    EXPECT_EQ(ChatTextFilter::StripTags("a<<b"), "a");
}

TEST(RandomElementTest, EveryElementCanCome) {
    Engine::Random::Shared() = Engine::Random(3);
    const std::vector<std::string> words{"a", "b", "c"};
    const std::list<int> numbers{1, 2, 4};
    std::string seen;
    int sum = 0;
    for (int i = 0; i < 50; i++) {
        const std::string word = RandomExtensions::RandomElement(words);
        if (seen.find(word) == std::string::npos) seen += word;
        sum |= RandomExtensions::RandomElement(numbers);
    }
    EXPECT_EQ(seen.size(), 3u);
    EXPECT_EQ(sum, 7);
    EXPECT_EQ(RandomExtensions::RandomElement(std::vector<int>()), 0);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
