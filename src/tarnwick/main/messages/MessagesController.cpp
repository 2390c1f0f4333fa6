#include "tarnwick/main/messages/MessagesController.h"

#include <algorithm>

#include "tarnwick/main/lobby/LobbyFlow.h"
#include "tarnwick/main/messages/PartyInvites.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Main::Messages {

using namespace ServiceProtocol;
using Main::Lobby::LobbyFlow;

FIELDS(MessagesController, _chatScrollView, _messagesView, _emptyMessagesView, _closeButton)

void MessagesController::Init() {
    constexpr int pageSize = 20;
    TabController::Init();
    _chatScrollView->SetItemSelected({this, &MessagesController::SelectChat});
    _messagesView->SetSource(Ref<PageSource<MessageRef>>(this), pageSize);
    _messagesView->SetSendHandler({this, &MessagesController::SendMessage});
    _messagesView->SetActionListener(Ref<Friends::FriendActionListener>(this));
    _messagesView->InvitePanel()->SetAcceptAction({this, &MessagesController::AcceptInvite});
    _messagesView->InvitePanel()->SetRejectAction({this, &MessagesController::DeclineInvite});
    _closeButton->SetAction({this, &MessagesController::Close});
    Skerrow::Instance()->UnreadMessagesChanged().Add(this, &MessagesController::RaiseBadgeCountChanged);
    Skerrow::Instance()->ChatMessageReceived().Add(this, &MessagesController::OnChatMessageReceived);
    PartyInvites::Changed().Add(this, &MessagesController::ReloadSoon);
}

void MessagesController::OpenChatWith(const Skerrow::UserRef& user) {
    _pendingPartner = user;
    Open();
}

void MessagesController::OnOpen() {
    GetTransform()->SetAsLastSibling();  // a search or a dialog may cover the tabs
    ShowNoChat();
    const bool isPlaying = bool(ServiceScreens::LeaveMatch);
    // It is not known yet whether the list is empty.
    _chatScrollView->SetEmptyText(isPlaying ? LocalizationTerms::Common::PleaseWait() : "");
    _chatScrollView->SetItems({});
    if (isPlaying) {
        CallLater(0, {this, &MessagesController::ReloadSoon});  // a dialog would keep players from fighting
    } else {
        Detach(AsyncDialogs::RunWithWaitDialog(Reload()));
    }
}

void MessagesController::OnClose() {
    _reloads++;
    _chats.clear();
    _chatScrollView->SetItems({});
    ShowNoChat();
    _pendingPartner = nullptr;
    _lastActivePartnerId.clear();
}

void MessagesController::OnActionExecuted(Friends::FriendActionKind kind, const Friends::UserRef&) {
    using enum Friends::FriendActionKind;
    const bool hasInvited = kind == InviteFriendToLobby && Skerrow::Instance()->IsInLobby();
    if (kind == JoinGameOrLobby || hasInvited) Close();
}

// --- The list ---

Task<> MessagesController::Reload() {
    const int reload = ++_reloads;
    std::vector<ChatMessageItem> chats = co_await BuildChatList();
    if (reload != _reloads) co_return;  // a later reload has started, or the tab was closed

    _chats = std::move(chats);
    const auto selected = std::ranges::find(_chats, _selectedChat);
    const bool isListed = selected != _chats.end();
    if (isListed) {
        selected->Conversation()->SetUnreadCount(0);  // it is being read
        _selectedChat = *selected;
        _messagesView->ShowChat(_selectedChat);
    } else if (_selectedChat.HasInvite()) {
        ShowNoChat();  // the chat contained nothing else
    }
    _chatScrollView->SetEmptyText(std::nullopt);
    // The player may be looking for an older chat, so don't scroll.
    _chatScrollView->SetItemsKeepPosition(_chats, isListed ? int(selected - _chats.begin()) : -1);
    if (!isListed && _pendingPartner && !_selectedChat) _chatScrollView->SelectIndex(0);
}

void MessagesController::ReloadSoon() {
    _isOutdated = true;
    if (!_reloading || _reloading.IsCompleted()) Detach(_reloading = ReloadWhileOutdated());
}

Task<> MessagesController::ReloadWhileOutdated() {
    constexpr auto pause = std::chrono::milliseconds(500);
    const Ref<MessagesController> self(this);
    while (self && IsOpened() && std::exchange(_isOutdated, false)) {
        try {
            co_await Reload();
        } catch (const InvalidOperationError&) {
            _isOutdated = true;  // the service is not answering, so try again
        }
        co_await Delay(pause);
    }
}

Task<std::vector<ChatMessageItem>> MessagesController::BuildChatList() {
    auto conversations = co_await Skerrow::Instance()->GetConversations();
    // The service has no conversation with players who have never exchanged a message with the local player.
    const auto findOrAdd = [&conversations](const Skerrow::UserRef& user) {
        const auto found =
            std::ranges::find(conversations, user->Id(), [](const auto& other) { return other->Key(); });
        if (found != conversations.end()) return found;
        return conversations.insert(conversations.begin(),
                                    std::make_shared<Brannic::Conversation>(user, "", 0, 0));
    };
    for (const auto& [id, invite] : PartyInvites::Pending()) findOrAdd(invite->Sender);
    if (_pendingPartner) {
        const auto pending = findOrAdd(_pendingPartner);
        std::rotate(conversations.begin(), pending, pending + 1);
    }

    std::vector<ChatMessageItem> chats;
    for (const auto& conversation : conversations) {
        const auto* const invite = PartyInvites::Pending().Find(conversation->Key());
        chats.emplace_back(conversation, invite ? *invite : nullptr);
    }
    co_return chats;
}

void MessagesController::SelectChat(const ChatMessageItem& chat) {
    if (chat == _selectedChat) return;
    _selectedChat = chat;
    if (const int unread = chat.UnreadCount(); unread > 0) {
        // The service will report the same number once the chat is loaded.
        Skerrow& service = *Skerrow::Instance();
        service.Profile().Data().Set(Profile::Messages, service.GetUnreadMessageCount() - unread);
        service.UnreadMessagesChanged().Invoke();
        chat.Conversation()->SetUnreadCount(0);
        _chatScrollView->RefreshItem(chat);
    }
    _emptyMessagesView->Hide();
    _messagesView->ShowChat(chat);
}

void MessagesController::ShowNoChat() {
    _selectedChat = {};
    _messagesView->Hide();
    _emptyMessagesView->Show();
}

// --- Messages ---

void MessagesController::GetPage(int page, int pageSize, Action<const std::vector<MessageRef>&> loaded,
                                 Failed failed) {
    Detach(Answer(Skerrow::Instance()->GetChatMessages(_selectedChat.Key(), page, pageSize),
                  std::move(loaded), std::move(failed), Log::Of<MessagesController>()));
}

void MessagesController::SendMessage(const std::string& text) {
    Detach(SendAsync(_selectedChat, text));
}

Task<> MessagesController::SendAsync(ChatMessageItem chat, std::string text) {
    const Ref<Skerrow> service = Skerrow::Instance();
    try {
        const Task<> sending = service->SendChatMessage(chat.Key(), text);
        _messagesView->ShowSending(sending);
        co_await sending;
    } catch (const std::exception& error) {
        if (!service->Profile().Data().Contains(Profile::Id)) co_return;  // another player is signing in
        Log::Of<MessagesController>().Error(std::current_exception());
        // If the service has refused the message, the error is in the player's language.
        ReportFailure(chat, text, error.what());
        co_return;
    }
    if (!_messagesView) co_return;  // the screen is gone
    const Brannic::ChatMessage message{.Sender = service->GetLocalPlayer(),
                                       .Text = text,
                                       .Time = DateFormat::NowUnixMilliseconds(),
                                       .IsRead = true};
    if (_messagesView->CurrentChat() == chat) _messagesView->AppendMessage(message);
    if (IsOpened()) UpdateList(chat.Key(), message);
}

void MessagesController::ReportFailure(const ChatMessageItem& chat, const std::string& text,
                                       const std::string& why) {
    const std::string title = LocalizationTerms::Common::ErrorTitle().value_or("");
    if (_messagesView && _messagesView->CurrentChat() == chat) {
        _messagesView->AppendSystemLine(title + ": " + why);
        _messagesView->RestoreUnsentText(text);
    } else {
        // Failed messages go into the chat's draft. There is no alert if a dialog is already open, nor in a
        // match, where it would lock the controls.
        std::string& draft = ServiceScreens::Drafts[chat.Key()];
        draft += (draft.empty() ? "" : " ") + text;
        const bool isInMenu = _messagesView && !ServiceScreens::LeaveMatch;
        if (isInMenu && !Dialogs::IsAnyShown()) Dialogs::ShowAlert(title, why);
    }
}

void MessagesController::OnChatMessageReceived(const Brannic::ChatMessageEventArgs& received) {
    if (!IsOpened()) return;
    Brannic::ChatMessage message = *received.Message;
    const std::string partnerId = message.Sender->Id();
    if (_selectedChat.Key() == partnerId) {
        message.Time = DateFormat::NowUnixMilliseconds();
        _messagesView->AppendMessage(message);
        Skerrow::Instance()->MarkRead(partnerId);
    }
    UpdateList(partnerId, message);
}

void MessagesController::UpdateList(const std::string& partnerId, const Brannic::ChatMessage& latest) {
    // Reload if another conversation, perhaps a new one, now comes first. Otherwise, updating the row is
    // enough.
    if (std::exchange(_lastActivePartnerId, partnerId) != partnerId) return ReloadSoon();
    const auto chat = std::ranges::find(_chats, partnerId, &ChatMessageItem::Key);
    if (chat == _chats.end()) return;
    Brannic::Conversation& conversation = *chat->Conversation();
    conversation.SetLastMessage(latest.Text);
    conversation.SetTime(latest.Time);
    if (!(*chat == _selectedChat) && latest.Sender->Id() == partnerId) conversation.AddUnread();
    _chatScrollView->RefreshItem(*chat);
}

// --- Invitations ---

void MessagesController::AcceptInvite() {
    if (_selectedChat.HasInvite()) Detach(AcceptAsync(_selectedChat.Invite()));
}

Task<> MessagesController::AcceptAsync(InviteRef invite) {
    const Ref<MessagesController> self(this);
    co_await LobbyFlow::JoinLobby(invite->LobbyId);
    if (!self || !IsOpened()) co_return;
    if (Skerrow::Instance()->IsInLobby()) {
        Close();
    } else {
        ReloadSoon();  // the invitation may be gone
    }
}

void MessagesController::DeclineInvite() {
    if (_selectedChat.HasInvite()) Detach(DeclineAsync(_selectedChat.Invite()));
}

Task<> MessagesController::DeclineAsync(InviteRef invite) {
    const Ref<MessagesController> self(this);
    co_await LobbyFlow::DeclineInvite(invite->LobbyId);
    if (!self || !IsOpened()) co_return;
    _pendingPartner = nullptr;
    ShowNoChat();
    ReloadSoon();
}

}  // namespace Vornhelm::Tarnwick::Main::Messages
