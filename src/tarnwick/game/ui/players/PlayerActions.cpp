#include "tarnwick/game/ui/players/PlayerActions.h"

#include "tarnwick/backend/client/services/FriendsClient.h"
#include "tarnwick/core/Log.h"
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

/// His messages are no longer shown, and his voice no longer heard.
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
        return AsyncDialogs::RunWithWaitDialog(Skerrow::Instance()->SendPlayerAction(player->UserId()));
    }
};

class SendMessageAction
    : public TitledAction<PlayerActionId::SendMessage, LocalizationTerms::Friends::Text1> {
  public:
    bool IsAvailable(const RoomPlayer& player) const override {
        return bool(Main::Messages::MessagesController::Instance());
    }
    Task<> Execute(RoomPlayer player) const override {
        const auto user = co_await AsyncDialogs::RunWithWaitDialog(
            Brannic::FriendsClient::Instance()->GetFriendById(player->UserId()));
        const auto messages = Main::Messages::MessagesController::Instance();
        if (user && messages) messages->OpenChatWith(user);
    }
};

}  // namespace

PlayerActionMenuModel::Actions& PlayerActionMenuModel::All() {
    static Actions& all = *[] {
        auto* const actions = new Actions;  // lives as long as the process
        AddTo(*actions, std::make_unique<MuteAction>());
        AddTo(*actions, std::make_unique<UnmuteAction>());
        AddTo(*actions, std::make_unique<AddFriendAction>());
        AddTo(*actions, std::make_unique<SendMessageAction>());
        return actions;
    }();
    return all;
}

void PlayerActionMenuModel::Register(std::unique_ptr<const IPlayerAction> action) {
    AddTo(All(), std::move(action));
}

void PlayerActionMenuModel::AddTo(Actions& actions, std::unique_ptr<const IPlayerAction> action) {
    if (action->Title().value_or("").empty()) {
        return Log::Of<PlayerActionMenuModel>().Error(Format("the action {0} has no title", action->Id()));
    }
    actions.push_back(std::move(action));
}

const IPlayerAction& PlayerActionMenuModel::Get(PlayerActionId id) {
    for (const auto& action : All()) {
        if (action->Id() == id) return *action;
    }
    throw InvalidOperationError(Format("there is no action {0}", id));
}

void PlayerActionMenuModel::Execute(PlayerActionId id, const RoomPlayer& player) {
    Detach(Get(id).Execute(player));
}

}  // namespace Vornhelm::Tarnwick::Game::UI
