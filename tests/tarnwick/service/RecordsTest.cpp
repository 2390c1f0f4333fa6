#include <gtest/gtest.h>

#include "engine/system/DateTime.h"
#include "engine/text/Localization.h"
#include "tarnwick/inventory/ItemName.h"
#include "tarnwick/service/ServiceClock.h"
#include "tarnwick/service/SkerrInventory.h"
#include "tarnwick/service/Skerrow.h"

using namespace Vornhelm::Tarnwick;
using Vornhelm::Brannic::OnlineStatus;

TEST(ServiceRecords, DescribePlayers) {
    const auto ann = Skerrow::ParsePlayerRecord("1;p7;Ann;4;;");
    EXPECT_EQ(ann->Id(), "p7");
    EXPECT_EQ(ann->Uid(), "p7");
    EXPECT_EQ(ann->Name(), "Ann");
    EXPECT_EQ(ann->AvatarId(), "");  // too short for an id
    EXPECT_EQ(ann->GetPlayInGame()->GameRoom, nullptr);

    const auto bo = Skerrow::ParsePlayerRecord("6;p9;Bo;av1;L5;eu%room1");
    EXPECT_EQ(bo->AvatarId(), "av1");
    EXPECT_EQ(bo->GetOnlineStatus(), OnlineStatus::StateLookingToPlay);
    EXPECT_EQ(bo->GetPlayInGame()->LobbyId, "L5");
    EXPECT_EQ(bo->GetPlayInGame()->GameRoom->Region, "eu");
    EXPECT_EQ(bo->GetPlayInGame()->GameRoom->RoomName, "room1");

    for (const char* const text : {"1;p7;Ann;;", "1;p7;Ann;;;room1", "x;p7;Ann;;;", ""}) {
        EXPECT_THROW(Skerrow::ParsePlayerRecord(text), Engine::ArgumentError) << text;
    }
}

TEST(ServiceRecords, ContainMessagesWithAnyText) {
    const auto message = Skerrow::ParseChatMessage("1;p7;Ann;42;;%100 % sure; 50%%5");
    EXPECT_EQ(message->Sender->Name(), "Ann");
    EXPECT_EQ(message->Text, "100 % sure; 50%");
    EXPECT_EQ(message->Time, 5);
    EXPECT_TRUE(message->IsRead);
    for (const char* const text : {"1;p7;Ann;42;;%hi", "1;p7;Ann;42;;%hi%soon", "hi"}) {
        EXPECT_THROW(Skerrow::ParseChatMessage(text), Engine::ArgumentError) << text;
    }
}

TEST(ServiceRecords, GreetNewPlayersInTheirLanguage) {
    Engine::Localization::SetLanguage("Spanish");
    const auto textFrom = [](const std::string& name) {
        return Skerrow::ParseChatMessage("1;p7;" + name + ";42;;%Shall we play a round later?%5")->Text;
    };
    EXPECT_EQ(textFrom("Iris"), "¿Jugamos una ronda más tarde?");
    EXPECT_EQ(textFrom("Ann"), "Shall we play a round later?") << "a player's message was translated";
}

TEST(ServiceRecords, GiveAMessageTheSameTimeAtEachReading) {
    using std::chrono::steady_clock;
    ServiceClock::Set(Engine::DateTime::Now() - 499);  // the service sends its time in whole seconds
    const auto end = steady_clock::now() + std::chrono::milliseconds(5);
    while (steady_clock::now() < end) {
        ASSERT_EQ(Skerrow::ParseChatMessage("1;p7;Ann;42;;%hi%5")->Time, 5);
    }
}

TEST(ServiceRecords, DescribeItems) {
    EXPECT_THROW(Skerrow::ParseInventoryItem("5001;301;1"), Engine::KeyNotFoundError);
    SkerrInventory::AddDefinition("301;0;25;;Origin");
    SkerrInventory::AddDefinition("45002;1;10;;Origin");
    const auto item = Skerrow::ParseInventoryItem("5001;301;1");
    EXPECT_EQ(item->Id(), 5001);
    EXPECT_EQ(item->Flags(), 1);
    EXPECT_EQ(item->Quantity(), 1);
    const auto& crate = *item->Definition();
    EXPECT_EQ(crate.Name, "Case \"Origin\"");
    EXPECT_EQ(crate.BuyPrices, (std::map<int, int>{{102, 100}}));
    EXPECT_EQ(crate.SellPrices, (std::map<int, int>{{102, 25}}));
    const auto& skin = *Skerrow::ParseInventoryItem("1;45002;0")->Definition();
    EXPECT_EQ(skin.Name, "AKR12 \"Pixel Camouflage\"");
    EXPECT_EQ(skin.BuyPrices, (std::map<int, int>{{101, 100}}));
    EXPECT_EQ(skin.Properties.at("collection"), "Origin");
}

TEST(SkerrProfile, SkipsMissingKeys) {
    SkerrProfile profile;
    EXPECT_TRUE(profile.GetValue("a").IsMap());
    EXPECT_FALSE(profile.IsLoaded());
    profile.SetAll(Json::Parse(R"({"a": {"b": 5}})"));
    EXPECT_EQ(profile.GetValue("a/b").AsInt64(), 5);
    EXPECT_EQ(profile.GetValue("a/x/b").AsInt64(), 5);
    EXPECT_EQ(profile.GetValue("a//b").AsInt64(), 5);
    EXPECT_TRUE(profile.GetValue("x").IsSame(profile.GetValue("y")));
    EXPECT_EQ(profile.GetValue("a/b/c").AsInt64(), 5);
    EXPECT_THROW(profile.SetAll("text"), Engine::InvalidCastError);
    EXPECT_TRUE(profile.IsLoaded());
}
