#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/game/ChatManager.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

/// The messages of one channel of the match in a label, with a field for writing. Both chats of a match use
/// it.
class ChatText {
  public:
    struct Colors {
        Color ct, tr, text;
    };
    /// Call this once, when the view is created.
    void SetUp(const Ref<Label>& content, const Ref<TextInput>& field, const Colors& colors);

    /// Whether all players read this channel, and not only the team.
    bool IsForAll() const { return _isForAll; }
    void SetForAll(bool isForAll) { _isForAll = isForAll; }

    void Clear();
    /// Replaces all lines with the channel's latest messages.
    void Refresh();
    /// Adds a line, and removes the oldest one if there are too many.
    void AddLine(const std::string& markup);

    /// If the player is writing in the other chat, moves the focus here. Also moves the text, if both are the
    /// same channel.
    void TakeFocusFrom(ChatText& other);

    /// Starts showing new messages.
    void Listen();
    void StopListening();

  private:
    void Send(const std::string& text);
    void OnMessageReceived(const RoomPlayer& sender, const std::string& text, bool isForAll);
    void Add(const ChatEntry& entry);

    Ref<Label> _content;
    Ref<TextInput> _field;
    Colors _colors;
    bool _isForAll = true;
    std::vector<std::string> _lines;
    ChatManager::MessageReceived _listener;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
