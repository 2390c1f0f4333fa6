#include "tarnwick/game/ChatManager.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(ChatManager)

// --- Writing ---

void ChatManager::SendAllMessage(const std::string& text) {
    Send(text, false);
}
void ChatManager::SendTeamMessage(const std::string& text) {
    Send(text, true);
}
void ChatManager::Send(const std::string& text, bool isForTeam) {
    using namespace ServiceProtocol;
    if (!Skerrow::Instance()) return;
    Skerrow::Instance()->Send(
        JsonMap{{Key::Kind, Request::MatchChat}, {Key::Value, text}, {Key::Team, isForTeam ? 1 : 0}});
}

// --- Reading ---

void ChatManager::OnAllMessage(const std::string& text, const Realtime::MessageInfo& info) {
    Receive(_allMessages, text, info.sender, true);
}
void ChatManager::OnTeamMessage(const std::string& text, const Realtime::MessageInfo& info) {
    const RoomPlayer& local = RoomService::Client().LocalPlayer();
    if (PlayerProps::GetTeam(info.sender) == PlayerProps::GetTeam(local)) {
        Receive(_teamMessages, text, info.sender, false);
    }
}

void ChatManager::Receive(std::deque<ChatEntry>& channel, const std::string& text, const RoomPlayer& sender,
                          bool isForAll) {
    constexpr size_t maxKept = 30;
    if (!sender || IsMuted(sender)) return;
    // Dead players know where the enemy is.
    if (IsDead(sender) && !IsDead(RoomService::Client().LocalPlayer())) return;
    channel.push_back({sender->Name(), PlayerProps::GetTeam(sender), text});
    if (channel.size() > maxKept) channel.pop_front();
    _messageListeners.Raise(sender, text, isForAll);
}

bool ChatManager::IsDead(const RoomPlayer& player) {
    // Once the match is decided nobody is alive, and there is nothing left to give away.
    const Ref<GameController> match = GameController::Instance();
    return !(match && match->IsDecided()) && Player::PlayerPropertyKeys::IsDead(player);
}

void ChatManager::OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) {
    const auto player = playerAndChanges->at(0).As<RoomPlayer>();
    const auto changes = playerAndChanges->at(1).As<Realtime::TableRef>();
    // The former team's messages are not meant for a member of the new one.
    if (player && player->IsLocal() && changes && changes->Contains(PlayerProps::TeamKey)) {
        _teamMessages.clear();
    }
}

// --- Muted players ---

bool ChatManager::IsMuted(const RoomPlayer& player) const {
    return _mutedUserIds.Contains(player->UserId());
}
void ChatManager::Mute(const RoomPlayer& player) {
    _mutedUserIds.Add(player->UserId());
    _muteListeners.Raise(player, true);
}
void ChatManager::Unmute(const RoomPlayer& player) {
    _mutedUserIds.Remove(player->UserId());
    _muteListeners.Raise(player, false);
}
void ChatManager::OnPlayerLeft(const RoomPlayer& player) {
    _mutedUserIds.Remove(player->UserId());
}

void ChatManager::WhenCreated() {
    RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(this));
}
void ChatManager::WhenDestroyed() {
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
    SceneNetworkBehavior::WhenDestroyed();
}

}  // namespace Vornhelm::Tarnwick::Game
