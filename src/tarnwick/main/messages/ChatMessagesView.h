#pragma once

#include "engine/canvas/ScrollArea.h"
#include "engine/canvas/TextInput.h"
#include "engine/system/DateTime.h"
#include "tarnwick/main/messages/ChatMessageItem.h"
#include "tarnwick/main/messages/ChatMessagesToolbar.h"
#include "tarnwick/main/messages/LobbyInvitePanel.h"
#include "tarnwick/ui/PageSource.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// The open chat, as a single text. New messages are added below, and older ones above, page by page, when
/// the player scrolls to the top.
class ChatMessagesView : public View {
    REFLECTED(ChatMessagesView, View)

  public:
    using Message = Brannic::ChatMessage;
    using MessageRef = std::shared_ptr<Message>;

    // --- Setup ---

    /// Each page must have its newest message first.
    void SetSource(const Ref<PageSource<MessageRef>>& source, int pageSize);
    /// Called with each message that the player writes.
    const Action<const std::string&>& SendHandler() const { return _sendHandler; }
    void SetSendHandler(Action<const std::string&> handler) { _sendHandler = std::move(handler); }
    /// Sets who is notified when an action on the partner is done; may be empty.
    void SetActionListener(const Ref<Friends::FriendActionListener>& listener);
    const Ref<LobbyInvitePanel>& InvitePanel() const { return _lobbyInvitePanel; }

    // --- Contents ---

    /// Loads the chat's messages. If it is already open, only updates the partner's status and invitation.
    void ShowChat(const ChatMessageItem& chat);
    const ChatMessageItem& CurrentChat() const { return _currentChat; }
    /// Starts over with the latest messages.
    void Reload();
    void AppendMessage(const Message& message);
    void AppendSystemLine(const std::string& text);
    /// Shows the progress indicator if sending takes a while.
    void ShowSending(const Task<>& sending);
    /// Puts an unsent message back into the text field, in front of what the player has written since.
    void RestoreUnsentText(const std::string& text);
    /// Also closes the chat.
    void Hide() override;

  protected:
    void WhenCreated() override;
    void WhenDisabled() override { KeepDraft(); }

  private:
    // --- Pages ---
    void OnScrolled(Vector2 position);
    void LoadNextPage();
    void Retry();
    void OnPageLoaded(const std::vector<MessageRef>& messages);
    void OnPageFailed(const std::exception_ptr& error);
    void Clear();

    // --- Lines ---
    void PrependMessage(const Message& message);
    void Prepend(const std::string& lines);
    void Append(const std::string& lines);
    std::string DayHeader(const DateTime& day) const;
    std::string MessageLine(const Message& message, const DateTime& time) const;

    void OnSubmit();
    void KeepDraft() const;

    Ref<LobbyInvitePanel> _lobbyInvitePanel;
    Ref<ChatMessagesToolbar> _toolbar;
    Ref<SceneObject> _progressIndicator, _errorView;
    Ref<Button> _retryButton;
    /// Scrolls the text area.
    Ref<ScrollArea> _scrollRect;
    /// Its text in the scene file is the format of a line: a notice from the game, or a message's sender,
    /// time and text.
    Ref<Label> _textArea;
    std::string _dayFormat;
    std::string _ownNameFormat;  // for the player's own name
    Ref<TextInput> _textField;
    Ref<Button> _sendButton;

    std::string _lineFormat;
    std::string _restored;  // what RestoreUnsentText has put back into the field
    ChatMessageItem _currentChat;
    DateTime _topDate, _bottomDate;  // of the oldest and the newest message
    std::int64_t _oldestTime = 0;    // of the oldest loaded message, ms since 1970

    Ref<PageSource<MessageRef>> _source;
    int _pageSize = 0;
    int _nextPage = 0;
    int _request = 0;  // the latest request's number
    bool _isLoading = false;
    bool _allLoaded = false;
    bool _loadFailed = false;

    Action<const std::string&> _sendHandler;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages
