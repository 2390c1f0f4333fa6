#include <gtest/gtest.h>

#include "tarnwick/backend/client/models/Converters.h"

using namespace Vornhelm::Brannic;

namespace {

Protobuf::RelatedPlayer MakePlayer(const std::string& id) {
    Protobuf::RelatedPlayer player;
    player.mutable_player()->set_id(id);
    player.mutable_player()->set_name("name of " + id);
    return player;
}

}  // namespace

TEST(Records, PlayersAreComparedByClassAndId) {
    const BackendPlayer player("1", "u", "Ann", "", nullptr);
    EXPECT_EQ(player, BackendPlayer("1", "v", "Bob", "a", nullptr));
    EXPECT_FALSE(player == BackendPlayer("2", "u", "Ann", "", nullptr));
    EXPECT_FALSE(player == BackendUser(player));
    EXPECT_EQ(BackendPlayer(), BackendPlayer());
}

TEST(Records, AUserSharesThePlayersStatus) {
    auto message = MakePlayer("1");
    message.mutable_player()->mutable_playerstatus()->set_onlinestatus(Protobuf::StateAway);
    const auto player = BackendPlayerConverter::ToModel(message.player());
    const BackendUser user(*player);
    player->Status()->SetOnlineStatus(OnlineStatus::StateBusy);
    EXPECT_EQ(user.GetOnlineStatus(), OnlineStatus::StateBusy);
    EXPECT_FALSE(user.GetPlayInGame());
    EXPECT_EQ(BackendUserConverter::ToModel(MakePlayer("2"))->GetOnlineStatus(), OnlineStatus::StateOffline);
}

TEST(Records, EnumerationsMatchTheProtocol) {
    EXPECT_EQ(Protobuf::LobbyType_Name(LobbyTypeMapper::ToProto(LobbyType::FriendsOnly)), "FRIENDS_ONLY");
    for (const auto status : Engine::EnumValues<OnlineStatus>()) {
        EXPECT_EQ(Protobuf::OnlineStatus_Name(OnlineStatusMapper::ToProto(status)), Engine::EnumName(status));
    }
    for (const auto status : Engine::EnumValues<RelationshipStatus>()) {
        EXPECT_EQ(Protobuf::RelationshipStatus_Name(RelationshipStatusMapper::ToProto(status)),
                  Engine::EnumName(status));
    }
    EXPECT_THROW(OnlineStatusMapper::ToModel(Protobuf::OnlineStatus(7)), Engine::KeyNotFoundError);
    EXPECT_THROW(RelationshipStatusMapper::ToModelArray({Protobuf::Friend, Protobuf::RelationshipStatus(6)}),
                 Engine::KeyNotFoundError);
}

TEST(Records, ALobbyHasEachMemberOnce) {
    Protobuf::Lobby message;
    message.set_ownerid("2");
    *message.add_members() = MakePlayer("1");
    EXPECT_THROW(BackendLobbyConverter::ToModel(message), Engine::InvalidOperationError);
    *message.add_members() = MakePlayer("2");
    (*message.mutable_data())["key"] = "value";
    const auto lobby = BackendLobbyConverter::ToModel(message);
    EXPECT_EQ(lobby->Owner(), lobby->Members()[1]);
    EXPECT_EQ(lobby->Data().at("key"), "value");
    EXPECT_FALSE(lobby->GameRoom());

    const auto before = lobby->Members();
    lobby->AddMember(BackendUserConverter::ToModel(MakePlayer("1")));
    EXPECT_EQ(lobby->Members(), before);
    lobby->RemoveMember(*before[0]);
    EXPECT_EQ(lobby->Members().size(), 1u);
    EXPECT_EQ(before.size(), 2u);
    EXPECT_THROW(lobby->FindMember("1"), Engine::InvalidOperationError);
    EXPECT_THROW(lobby->SetOwner("1"), Engine::InvalidOperationError);
    EXPECT_EQ(lobby->OwnerId(), "2");
}

TEST(Records, ConversationsAreWithAUserOrAGroup) {
    Protobuf::ChatUser message;
    EXPECT_THROW(ConversationConverter::ToModel(message), Engine::ArgumentNullError);
    EXPECT_THROW(ConversationConverter::ToModel(message, true), Engine::ArgumentNullError);
    *message.mutable_player() = MakePlayer("1");
    message.mutable_group()->set_id("g");
    *message.mutable_group()->add_members() = MakePlayer("2").player();
    EXPECT_EQ(ConversationConverter::ToModel(message)->Key(), "1");
    EXPECT_EQ(ConversationConverter::ToModel(message, true)->Key(), "g");
    EXPECT_EQ(ConversationConverter::ToModel(message, true)->Group()->Members.at(0)->Id(), "2");
}

TEST(Records, ItemsFindTheirDefinition) {
    Protobuf::ItemDefinition definition;
    definition.set_id(7);
    definition.add_buyprice()->set_currencyid(101);
    const InventoryItemConverter items({{7, ItemDefinitionConverter::ToModel(definition)}});
    Protobuf::InventoryItem message;
    message.set_definitionid(7);
    EXPECT_EQ(items.ToModel(message)->Definition()->BuyPrices.at(101), 0);
    message.set_definitionid(8);
    EXPECT_FALSE(items.ToModel(message)->Definition());
    definition.add_buyprice()->set_currencyid(101);
    EXPECT_THROW(ItemDefinitionConverter::ToModel(definition), Engine::DuplicateKeyError);

    CurrencyAmounts amounts;
    amounts.SubtractAmount(7, 5);
    EXPECT_EQ(amounts.At(7), -5);
}
