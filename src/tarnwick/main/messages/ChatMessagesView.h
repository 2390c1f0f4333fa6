#pragma once

#include "engine/canvas/ScrollArea.h"
#include "engine/canvas/TextInput.h"
#include "engine/system/DateTime.h"
#include "tarnwick/main/messages/ChatMessageItem.h"
#include "tarnwick/main/messages/ChatMessagesToolbar.h"
#include "tarnwick/main/messages/LobbyInvitePanel.h"
#include "tarnwick/ui/PageSource.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// The open chat. All of it is one text that stands on its lower end: new messages come below it, and older
/// ones above it, page by page, when the player scrolls there.
class ChatMessagesView : public View {
    REFLECTED(ChatMessagesView, View)

  public:
    using Message = Brannic::ChatMessage;
    using MessageRef = std::shared_ptr<Message>;

    // --- Set-up ---

    /// Pages come with the newest message first.
    void SetSource(const Ref<PageSource<MessageRef>>& source, int pageSize);
    /// Gets what the player writes.
    const Action<const std::string&>& SendHandler() const { return _sendHandler; }
    void SetSendHandler(Action<const std::string&> handler) { _sendHandler = std::move(handler); }
    /// Who is told when something was done with the partner; may be empty.
    void SetActionListener(const Ref<Friends::FriendActionListener>& listener);
    const Ref<LobbyInvitePanel>& InvitePanel() const { return _lobbyInvitePanel; }

    // --- What it shows ---

    /// Loads the messages unless they are those of the same partner; then only what is new of him shows.
    void ShowChat(const ChatMessageItem& chat);
    const ChatMessageItem& CurrentChat() const { return _currentChat; }
    /// Begins anew with the latest messages.
    void Reload();
    void AppendMessage(const Message& message);
    void AppendSystemLine(const std::string& text);
    /// The player sees that it takes a while.
    void ShowSending(const Task<>& sending);
    /// Gives the player back what could not be sent, before what he is writing meanwhile.
    void ReturnText(const std::string& text);
    /// Forgets the chat.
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
    /// Its content is the text area.
    Ref<ScrollArea> _scrollRect;
    /// Its text is the format of a line: what the game itself says, who writes, when, and what.
    Ref<Label> _textArea;
    std::string _dayFormat;
    std::string _ownNameFormat;  // of the player's own name
    Ref<TextInput> _textField;
    Ref<Button> _sendButton;

    std::string _lineFormat;
    std::string _returned;  // what has come back lately
    ChatMessageItem _currentChat;
    DateTime _topDate, _bottomDate;  // of the oldest and the newest message
    std::int64_t _oldestTime = 0;    // of the oldest message, as the service says

    Ref<PageSource<MessageRef>> _source;
    int _pageSize = 0;
    int _nextPage = 0;
    int _request = 0;  // counts them
    bool _isLoading = false;
    bool _allLoaded = false;
    bool _loadFailed = false;

    Action<const std::string&> _sendHandler;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages
