#pragma once

#include <map>
#include <string>
#include <utility>

#include "servers/players/MessageFields.h"
#include "servers/players/PlayerWorld.h"

namespace Servers {

/// What the service does for one player. Each private operation answers one kind of message and returns the
/// fields of the answer. protocol/players/Texts.h describes the messages.
class PlayerClient {
  public:
    /// `network` is where the player connects from: see NetworkOf.
    PlayerClient(PlayerWorld& world, AccountId player, std::string network = {})
        : _world(world), _player(player), _network(std::move(network)) {}

    AccountId Player() const { return _player; }

    /// Throws BadMessage if the message is of an unknown kind or invalid.
    Engine::JsonMap Answer(const Engine::JsonMap& message);
    void Notify(Vornhelm::Tarnwick::ServiceProtocol::Notice notice);

  private:
    using Fields = const MessageFields&;
    using Reply = Engine::JsonMap;
    using Operation = Reply (PlayerClient::*)(Fields);

    static const std::map<std::string, Operation>& Operations();

    // Players and messages.
    Reply Search(Fields message);
    Reply Relations(Fields message);
    Reply Conversations(Fields message);
    Reply History(Fields message);
    Reply Send(Fields message);
    Reply Befriend(Fields message);
    Reply Unfriend(Fields message);
    Reply Avatar(Fields message);
    Reply SetName(Fields message);
    Reply SetAvatar(Fields message);

    // The party lobby.
    Reply CreateLobby(Fields message);
    Reply LeaveLobby(Fields message);
    Reply JoinLobby(Fields message);
    Reply DeclineLobby(Fields message);
    Reply InviteLobby(Fields message);
    Reply KickLobby(Fields message);
    Reply RevokeLobby(Fields message);
    Reply SetLobby(Fields message);
    Reply LobbyChat(Fields message);
    Reply LobbyGame(Fields message);

    // The match.
    Reply EnterMatch(Fields message);
    Reply MatchChat(Fields message);
    Reply MatchStats(Fields message);
    Reply MatchXp(Fields message);
    Reply MatchDrop(Fields message);
    Reply Admit(Fields message);

    // Items.
    Reply ItemState(Fields message);
    Reply BuyItem(Fields message);
    Reply OpenItem(Fields message);
    Reply CraftItems(Fields message);
    Reply Exchange(Fields message);

    Reply ListPlayers(const std::vector<AccountId>& players) const;
    /// Tells the player why something was refused, if it was, and returns an answer that says so.
    Reply ReportRefusal(ItemTrade::Refusal refusal);
    /// Whether the player may write to another player, or invite them, at this moment. Contact with
    /// strangers is limited: each such call counts as one message.
    bool MayContact(AccountId other);
    /// Returns null if the message is not about the player's latest match.
    MatchRewards::OpenRewards* RewardsFor(Fields message);
    /// Returns null unless the player owns their lobby.
    Lobby* OwnLobby() const;

    PlayerWorld& _world;
    const AccountId _player;
    const std::string _network;
};

}  // namespace Servers
