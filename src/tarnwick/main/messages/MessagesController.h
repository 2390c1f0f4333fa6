#pragma once

#include "tarnwick/main/messages/ChatMessagesView.h"
#include "tarnwick/main/messages/ChatScrollView.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// The player's conversations, and the one that is open. They cover the current tab or the match.
class MessagesController : public TabController<MessagesController>,
                           public PageSource<ChatMessagesView::MessageRef>,
                           public Friends::FriendActionListener {
    REFLECTED(MessagesController, TabController<MessagesController>)

  public:
    using MessageRef = ChatMessagesView::MessageRef;
    using InviteRef = ChatMessageItem::InviteRef;

    /// Opens the chat with that player.
    void OpenChatWith(const Skerrow::UserRef& user);

    // --- For the tab bar ---

    void Init() override;
    bool IsOverlay() const override { return true; }
    int BadgeCount() const override { return Skerrow::Instance()->GetUnreadMessageCount(); }

    // --- For the open chat ---

    /// Answers with 0, because the service does not report the number of messages.
    void GetCount(Action<int> counted, Failed) override { counted(0); }
    void GetPage(int page, int pageSize, Action<const std::vector<MessageRef>&> loaded,
                 Failed failed) override;
    void OnActionExecuted(Friends::FriendActionKind kind, const Friends::UserRef& user) override;

  protected:
    void OnOpen() override;
    void OnClose() override;
    /// The lists are destroyed with the scene. Only the answers that are still on their way must be dropped.
    void CloseOnDestroy() override { _reloads++; }

  private:
    // --- The list ---
    Task<> Reload();
    /// Reloads the list, but at most twice a second: strangers may send messages and invitations faster than
    /// it loads.
    void ReloadSoon();
    Task<> ReloadWhileOutdated();
    Task<std::vector<ChatMessageItem>> BuildChatList();
    void SelectChat(const ChatMessageItem& chat);
    void ShowNoChat();

    // --- Messages ---
    void SendMessage(const std::string& text);
    Task<> SendAsync(ChatMessageItem chat, std::string text);
    void ReportFailure(const ChatMessageItem& chat, const std::string& text, const std::string& why);
    void OnChatMessageReceived(const Brannic::ChatMessageEventArgs& received);
    void UpdateList(const std::string& partnerId, const Brannic::ChatMessage& latest);

    // --- Invitations ---
    void AcceptInvite();
    Task<> AcceptAsync(InviteRef invite);
    void DeclineInvite();
    Task<> DeclineAsync(InviteRef invite);

    Ref<ChatScrollView> _chatScrollView;
    Ref<ChatMessagesView> _messagesView;
    Ref<View> _emptyMessagesView;  // shown in its place while no chat is open
    Ref<CloseButton> _closeButton;

    std::vector<ChatMessageItem> _chats;  // in the list
    ChatMessageItem _selectedChat;
    /// The player passed to OpenChatWith, who comes first in the list.
    Skerrow::UserRef _pendingPartner;
    /// The partner in the chat that had the latest message since the tab was opened.
    std::string _lastActivePartnerId;
    int _reloads = 0;  // the latest reload's number
    bool _isOutdated = false;
    Task<> _reloading;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages
