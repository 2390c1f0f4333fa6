#include "tarnwick/game/ui/players/PlayerActions.h"

#include "tarnwick/backend/client/services/FriendsClient.h"
#include "tarnwick/game/ChatManager.h"
#include "tarnwick/main/messages/MessagesController.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI {

namespace {

template <PlayerActionId id, LocalizationTerms::Text (*title)()>
class TitledAction : public IPlayerAction {
  public:
    PlayerActionId Id() const override { return id; }
    std::optional<std::string> Title() const override { return title(); }
};

/// Hides the player's messages and mutes their voice.
class MuteAction : public TitledAction<PlayerActionId::Mute, LocalizationTerms::Chat::Text2> {
  public:
    bool IsAvailable(const RoomPlayer& player) const override {
        return ChatManager::HasInstance() && !ChatManager::Instance()->IsMuted(player);
    }
    Task<> Execute(RoomPlayer player) const override {
        ChatManager::Instance()->Mute(player);
        co_return;
    }
};

class UnmuteAction : public TitledAction<PlayerActionId::Unmute, LocalizationTerms::Chat::Text1> {
  public:
    bool IsAvailable(const RoomPlayer& player) const override {
        return ChatManager::HasInstance() && ChatManager::Instance()->IsMuted(player);
    }
    Task<> Execute(RoomPlayer player) const override {
        ChatManager::Instance()->Unmute(player);
        co_return;
    }
};

class AddFriendAction : public TitledAction<PlayerActionId::AddFriend, LocalizationTerms::Friends::Text2> {
  public:
    bool IsAvailable(const RoomPlayer& player) const override {
        return !player->UserId().empty() && !Skerrow::Instance()->IsFriend(player->UserId());
    }
    Task<> Execute(RoomPlayer player) const override {
        co_await AsyncDialogs::RunWithWaitDialog(Skerrow::Instance()->SendPlayerAction(player->UserId()));
    }
};

class SendMessageAction
    : public TitledAction<PlayerActionId::SendMessage, LocalizationTerms::Friends::Text1> {
  public:
    bool IsAvailable(const RoomPlayer& player) const override {
        return !player->UserId().empty() && Main::Messages::MessagesController::Instance();
    }
    Task<> Execute(RoomPlayer player) const override {
        const auto user = co_await AsyncDialogs::RunWithWaitDialog(
            Brannic::FriendsClient::Instance()->GetFriendById(player->UserId()));
        const auto messages = Main::Messages::MessagesController::Instance();
        if (user && messages) messages->OpenChatWith(user);
    }
};

}  // namespace

ActionList<IPlayerAction>& PlayerActionMenuModel::All() {
    static auto& all =
        ActionList<IPlayerAction>::Make<MuteAction, UnmuteAction, AddFriendAction, SendMessageAction>();
    return all;
}

const std::vector<PlayerActionId>& PlayerActionMenuModel::Ids() {
    static const auto& ids = *new std::vector(EnumValues<PlayerActionId>());
    return ids;
}

}  // namespace Vornhelm::Tarnwick::Game::UI
