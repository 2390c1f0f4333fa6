#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/game/ChatManager.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

/// The messages of one channel of the match in a label, and the field in which the player answers. Both chats
/// of a match have one.
class ChatText {
  public:
    struct Colors {
        Color ct, tr, text;
    };
    /// Once, when the view is created.
    void SetUp(const Ref<Label>& content, const Ref<TextInput>& field, const Colors& colors);

    /// All players read this channel; otherwise only those of the team.
    bool IsForAll() const { return _isForAll; }
    void SetForAll(bool isForAll) { _isForAll = isForAll; }

    void Clear();
    /// All messages of the channel anew.
    void Refresh();
    /// The newest ones push the oldest out.
    void AddLine(const std::string& markup);

    /// Who is writing there goes on here, with what he has written if all would have read it there too.
    void ContinueFrom(ChatText& other);

    /// Shows new messages while it listens.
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
