#include "tarnwick/game/ChatManager.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(ChatManager)

void ChatManager::SendAllMessage(const std::string& text) {
    throw NotImplementedError("ChatManager::SendAllMessage");
}
void ChatManager::SendTeamMessage(const std::string& text) {
    throw NotImplementedError("ChatManager::SendTeamMessage");
}
bool ChatManager::IsMuted(const RoomPlayer& player) const {
    return false;
}
void ChatManager::Mute(const RoomPlayer& player) {
    throw NotImplementedError("ChatManager::Mute");
}
void ChatManager::Unmute(const RoomPlayer& player) {
    throw NotImplementedError("ChatManager::Unmute");
}
void ChatManager::OnAllMessage(const std::string& text, const Realtime::MessageInfo& info) {}
void ChatManager::OnTeamMessage(const std::string& text, const Realtime::MessageInfo& info) {}

}  // namespace Vornhelm::Tarnwick::Game
