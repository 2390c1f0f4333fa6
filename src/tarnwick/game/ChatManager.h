#pragma once

#include <deque>

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Game {

struct ChatEntry {
    std::string senderName;
    Team senderTeam = Team::None;
    std::string text;  // unescaped: the code that shows it must handle markup
};

/// The chat of a match. Until the match is decided, messages from dead players are only shown to the dead.
/// Messages from muted players are not shown.
class ChatManager : public SceneNetworkBehavior<ChatManager> {
    REFLECTED(ChatManager, SceneNetworkBehavior<ChatManager>)

  public:
    // --- Writing. Players receive their own messages like everybody else's. ---

    void SendAllMessage(const std::string& text);
    void SendTeamMessage(const std::string& text);

    // --- Reading: the last 30 messages of each channel, oldest first ---

    const std::deque<ChatEntry>& AllMessages() const { return _allMessages; }
    const std::deque<ChatEntry>& TeamMessages() const { return _teamMessages; }

    /// The author, the text, and whether it is for everybody.
    using MessageReceived = Action<const RoomPlayer&, const std::string&, bool>;
    void AddMessageListener(MessageReceived listener) { _messageListeners.Add(std::move(listener)); }
    void RemoveMessageListener(const MessageReceived& listener) { _messageListeners.Remove(listener); }

    // --- Players whom the local player has muted ---

    bool IsMuted(const RoomPlayer& player) const;
    void Mute(const RoomPlayer& player);
    void Unmute(const RoomPlayer& player);
    /// The player, and whether they are muted now.
    using MuteChanged = Action<const RoomPlayer&, bool>;
    void AddMuteListener(MuteChanged listener) { _muteListeners.Add(std::move(listener)); }
    void RemoveMuteListener(const MuteChanged& listener) { _muteListeners.Remove(listener); }

    // --- Incoming events; `info` is only used for its sender ---

    void OnAllMessage(const std::string& text, const Realtime::MessageInfo& info);
    void OnTeamMessage(const std::string& text, const Realtime::MessageInfo& info);

    void OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) override;
    void OnPlayerLeft(const RoomPlayer& player) override;

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    static void Send(const std::string& text, bool isForTeam);
    void Receive(std::deque<ChatEntry>& channel, const std::string& text, const RoomPlayer& sender,
                 bool isForAll);
    static bool IsDead(const RoomPlayer& player);

    std::deque<ChatEntry> _allMessages, _teamMessages;
    OrderedSet<std::string> _mutedUserIds;
    Event<const RoomPlayer&, const std::string&, bool> _messageListeners;
    Event<const RoomPlayer&, bool> _muteListeners;
};

}  // namespace Vornhelm::Tarnwick::Game
