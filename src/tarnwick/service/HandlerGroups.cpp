#include "tarnwick/service/HandlerGroups.h"

#include "tarnwick/service/ServiceDialogs.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/SkerrInventory.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick {
namespace Handlers {

using namespace ServiceProtocol;
using MessageName = const std::optional<std::string>&;

JsonMap& ProfileData() {
    return Skerrow::Instance()->Profile().Data();
}

void Merge(const JsonMap& changes) {
    for (const auto& [key, value] : changes) {
        if (key != Key::Kind) ProfileData().Set(key, value);
    }
}

/// The first field of a record identifies what it describes.
std::string_view FirstField(std::string_view record) {
    return record.substr(0, record.find(';'));
}

/// The player's profile, the service's configuration, and notices about what it refuses.
class Main : public SkerrowHandlerGroup {
    void Handle(MessageName name, Json payload) override {
        if (name == Name::Profile) TakeProfile(payload);
        if (name == Name::Config) TakeConfiguration(payload);
        if (name == Name::Notice) ServiceDialogs::ShowNotice(payload.AsMap().At(Key::Number).ToInt32());
    }

    void TakeProfile(const Json& payload) {
        Skerrow& service = *Skerrow::Instance();
        if (service.Profile().IsLoaded()) {
            const bool wasInLobby = service.IsInLobby();
            Merge(payload.AsMap());
            service.ProfileReceived().Invoke();
            service.UnreadMessagesChanged().Invoke();
            if (!payload.AsMap().Contains(Profile::Lobby)) return;
            // The whole profile arrives again if the connection was lost during a search. A restarted service
            // knows no party.
            if (wasInLobby && !service.IsInLobby()) ServiceDialogs::ShowLobbyLost();
            if (ServiceScreens::Lobby) ServiceScreens::Lobby->RefreshLobby();
        } else if (payload.AsMap().Contains(Profile::Id)) {
            service.Profile().SetAll(payload);
            service.UnreadMessagesChanged().Invoke();  // some may have arrived while disconnected
        } else {
            Merge(payload.AsMap());  // a change that was sent before the login; the whole profile follows
        }
    }

    void TakeConfiguration(const Json& payload) {
        for (const Json& text : payload.AsMap().At(Config::Definitions).AsList()) {
            SkerrInventory::AddDefinition(text.AsText());
        }
        Skerrow::Instance()->ConfigProfile().SetAll(payload);
    }
};

/// Items and money.
class Inventory : public SkerrowHandlerGroup {
    void Handle(MessageName name, Json payload) override {
        const SkerrProfile& profile = Skerrow::Instance()->Profile();
        if (name != Name::Update || !profile.IsLoaded()) return;
        for (const Json& change : payload.AsMap().At(Key::List).AsList()) {
            const std::string& value = change.AsMap().At(Key::Value).AsText();
            switch (InventoryChangeType(change.AsMap().At(Key::Type).ToInt32())) {
                case InventoryChangeType::Balance:
                    SetBalance(profile.GetValue(Profile::InventoryCurrencies).AsList(), value);
                    SkerrInventory::CurrencyChanged().Raise();
                    break;
                case InventoryChangeType::Item:
                    ChangeItem(profile.GetValue(Profile::InventoryItems).AsList(), value, false);
                    break;
                case InventoryChangeType::ItemGone:
                    ChangeItem(profile.GetValue(Profile::InventoryItems).AsList(), value, true);
                    break;
            }
        }
        SkerrInventory::ItemsChanged().Raise();
    }

    static void SetBalance(JsonList& currencies, const std::string& value) {
        const auto parts = Split(value, "%");
        const auto index = TryParse<size_t>(parts[0]);
        const auto amount = parts.size() > 1 ? TryParse<int32_t>(parts[1]) : std::nullopt;
        if (!index || !amount || *index >= currencies.size()) {
            throw ArgumentError("not a change of a balance: " + value);
        }
        currencies[*index] = *amount;
    }

    static void ChangeItem(JsonList& items, const std::string& record, bool isGone) {
        const auto found = std::ranges::find_if(
            items, [&](const Json& item) { return FirstField(item.AsText()) == FirstField(record); });
        if (isGone) {
            if (found != items.end()) items.erase(found);
        } else if (found != items.end()) {
            *found = record;
        } else {
            items.push_back(record);
        }
    }
};

/// Experience and counters. Their changes raise no event.
class StateHandlerGroup : public SkerrowHandlerGroup {
    void Handle(MessageName name, Json payload) override {
        if (name == Name::Update) Merge(payload.AsMap());
    }
};

/// The match's chat messages, including the local player's own, and requests to kick a player.
class Game : public SkerrowHandlerGroup {
    void Handle(MessageName name, Json payload) override {
        if (!ServiceScreens::Match) return;
        const JsonMap& message = payload.AsMap();
        const Realtime::Client& rooms = RoomService::Client();
        if (name == Name::Chat) {
            Realtime::MessageInfo info;
            info.sender = FindPlayer(message.At(Key::Id).AsText());
            if (info.sender) info.senderActorNumber = info.sender->ActorNumber();
            ServiceScreens::Match->OnChatMessage(message.At(Key::Value).AsText(), info,
                                                 message.At(Key::Team).ToInt32() == 1);
        } else if (name == Name::Kick && rooms.IsMaster()) {
            ServiceScreens::Match->KickPlayer(message.At(Key::Id).AsText());
        }
    }

    static RoomPlayer FindPlayer(const std::string& userId) {
        const RoomPlayers& players = RoomService::Players();
        const auto found = std::ranges::find_if(
            players, [&](const RoomPlayer& player) { return player->UserId() == userId; });
        return found == players.end() ? nullptr : *found;
    }
};

/// The party, its chat, its match, and invitations to other parties.
class LobbyHandlerGroup : public SkerrowHandlerGroup {
    void Handle(MessageName name, Json payload) override {
        const JsonMap& message = payload.AsMap();
        const Ref<ServiceLobby>& panel = ServiceScreens::Lobby;
        if (name == Name::Update) {
            ProfileData().Set(Profile::Lobby, message.At(Key::Lobby));
            if (panel) panel->RefreshLobby();
        } else if (name == Name::Chat) {
            if (!panel || !Skerrow::Instance()->IsInLobby()) return;
            panel->OnLobbyChatMessage(
                {{message.At(Key::Sender).AsText(), message.At(Key::Value).AsText(), 0}});
        } else if (name == Name::Game) {
            const auto room = Skerrow::ParseGameRoom(message.At(Key::Game).AsText());
            const Realtime::Room* const own = RoomService::Client().CurrentRoom();
            if (panel) {
                panel->OnLobbyEvent({room});
            } else if (!own || own->name != room->RoomName) {
                ServiceScreens::MissedRoom = room;
            }
        } else if (name == Name::Invite) {
            const auto invite = std::make_shared<const Brannic::LobbyInvite>(
                message.At(Key::Id).AsText(), Skerrow::ParsePlayerRecord(message.At(Key::Sender).AsText()),
                DateFormat::NowUnixMilliseconds());
            if (ServiceScreens::Menu) {
                ServiceScreens::Menu->ShowLobbyInvite(invite);
            } else {
                ServiceScreens::MissedInvites.push_back(invite);
            }
        }
    }
};

/// New, removed and changed friends, and new friend requests.
class FriendsHandlerGroup : public SkerrowHandlerGroup {
    void Handle(MessageName name, Json payload) override {
        const JsonMap& message = payload.AsMap();
        if (name == Name::Update) {
            if (Skerrow::Instance()->Profile().IsLoaded()) {
                TakeFriend(message.At(Key::Friend).AsText(), message.Contains(Key::Removed));
            }
        } else if (name == Name::Ask) {
            const auto user = Skerrow::ParsePlayerRecord(message.At(Key::Friend).AsText());
            if (ServiceScreens::Menu) ServiceScreens::Menu->ShowFriendRequestNotification(user);
        }
    }

    static void TakeFriend(const std::string& record, bool isRemoved) {
        const Skerrow::UserRef user = Skerrow::ParsePlayerRecord(record);
        JsonList& friends = ProfileData().At(Profile::Friends).AsList();
        const auto found = std::ranges::find_if(friends, [&](const Json& text) {
            return Skerrow::ParsePlayerRecord(text.AsText())->Id() == user->Id();
        });
        if (isRemoved) {
            if (found != friends.end()) friends.erase(found);
        } else if (found != friends.end()) {
            *found = record;
        } else {
            friends.push_back(record);
        }
        Skerrow::Instance()->FriendChanged().Invoke(user);
    }
};

/// Private messages.
class NotificationHandlerGroup : public SkerrowHandlerGroup {
    void Handle(MessageName name, Json payload) override {
        if (name != Name::Message) return;
        const Brannic::ChatMessageEventArgs message{
            Skerrow::ParseChatMessage(payload.AsMap().At(Key::Message).AsText())};
        if (ServiceScreens::Menu) ServiceScreens::Menu->ShowMessageNotification(message);
        Skerrow::Instance()->ChatMessageReceived().Invoke(message);
    }
};

}  // namespace Handlers

HandlerGroups CreateHandlerGroups() {
    using namespace ServiceProtocol;
    return {{Group::Main, std::make_shared<Handlers::Main>()},
            {Group::Inventory, std::make_shared<Handlers::Inventory>()},
            {Group::Profile, std::make_shared<Handlers::StateHandlerGroup>()},
            {Group::Lobby, std::make_shared<Handlers::LobbyHandlerGroup>()},
            {Group::Friends, std::make_shared<Handlers::FriendsHandlerGroup>()},
            {Group::Game, std::make_shared<Handlers::Game>()},
            {Group::Notification, std::make_shared<Handlers::NotificationHandlerGroup>()}};
}

}  // namespace Vornhelm::Tarnwick
