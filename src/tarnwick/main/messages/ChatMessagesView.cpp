#include "tarnwick/main/messages/ChatMessagesView.h"

#include "engine/canvas/LayoutGroup.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Main::Messages {

FIELDS(ChatMessagesView, _lobbyInvitePanel, _toolbar, _progressIndicator, _errorView, _retryButton,
       _scrollRect, _textArea, _dayFormat, _ownNameFormat, _textField, _sendButton)

void ChatMessagesView::WhenCreated() {
    _lineFormat = _textArea->Text();
    _textArea->SetText("");
    _progressIndicator->SetActive(false);
    _errorView->SetActive(false);
    _scrollRect->Changed().Add(this, &ChatMessagesView::OnScrolled);
    _retryButton->Clicked().Add(this, &ChatMessagesView::Retry);
    _sendButton->Clicked().Add(this, &ChatMessagesView::OnSubmit);
    _textField->Submitted().Add(Action<const std::string&>(this, [this](const std::string&) { OnSubmit(); }));
}

void ChatMessagesView::SetSource(const Ref<PageSource<MessageRef>>& source, int pageSize) {
    _source = source;
    _pageSize = pageSize;
}

void ChatMessagesView::SetActionListener(const Ref<Friends::FriendActionListener>& listener) {
    _toolbar->SetActionListener(listener);
}

// --- Contents ---

void ChatMessagesView::ShowChat(const ChatMessageItem& chat) {
    if (!chat) throw ArgumentNullError("there is no chat to show");
    Show();
    const bool isOther = !(chat == _currentChat);
    if (isOther) KeepDraft();
    _currentChat = chat;
    if (isOther) {
        _restored.clear();
        _textField->SetText(ServiceScreens::Drafts[chat.Key()]);
        Reload();
    }
    _toolbar->SetConversation(*chat.Conversation());
    _lobbyInvitePanel->SetShown(chat.HasInvite());
    if (chat.HasInvite()) _lobbyInvitePanel->SetInvite(*chat.Invite());
}

void ChatMessagesView::Reload() {
    Clear();
    _scrollRect->SetVerticalPosition(0);
    LoadNextPage();
}

void ChatMessagesView::Hide() {
    View::Hide();
    Clear();
    _currentChat = {};
    _toolbar->Hide();
}

void ChatMessagesView::Clear() {
    _request++;  // answers to earlier requests are ignored
    _nextPage = 0;
    _isLoading = _allLoaded = _loadFailed = false;
    _progressIndicator->SetActive(false);
    _errorView->SetActive(false);
    _textArea->SetText("");
    LayoutGroup::Rebuild(*_scrollRect->Content());
}

// --- Pages ---

void ChatMessagesView::OnScrolled(Vector2 position) {
    constexpr float top = 0.999f;
    if (position.y >= top && _currentChat && !_isLoading && !_loadFailed) LoadNextPage();
}

void ChatMessagesView::LoadNextPage() {
    if (_allLoaded || !_source) return;
    _errorView->SetActive(false);
    _progressIndicator->SetActive(true);
    _isLoading = true;
    _loadFailed = false;
    const int request = ++_request;
    _source->GetPage(
        _nextPage, _pageSize,
        Action<const std::vector<MessageRef>&>(this,
                                               [this, request](const std::vector<MessageRef>& messages) {
                                                   if (request == _request) OnPageLoaded(messages);
                                               }),
        Action<std::exception_ptr>(this, [this, request](const std::exception_ptr& error) {
            if (request == _request) OnPageFailed(error);
        }));
}

void ChatMessagesView::Retry() {
    // The first page includes what was written since, so start over.
    _nextPage == 0 ? Reload() : LoadNextPage();
}

void ChatMessagesView::OnPageLoaded(const std::vector<MessageRef>& messages) {
    _isLoading = false;
    _progressIndicator->SetActive(false);
    for (const MessageRef& message : messages) {
        // New messages shift the pages, so this one may contain some that are already shown.
        if (_nextPage == 0 || message->Time < _oldestTime) PrependMessage(*message);
    }
    if (int(messages.size()) == _pageSize) {
        _nextPage++;
    } else {
        _allLoaded = true;
        if (!_textArea->Text().empty()) Prepend(DayHeader(_topDate));
    }
    // Update the layout at once: a text without a height counts as scrolled to its top, which loads another
    // page.
    LayoutGroup::Rebuild(*_scrollRect->Content());
}

void ChatMessagesView::OnPageFailed(const std::exception_ptr& error) {
    _isLoading = false;
    _loadFailed = true;
    _progressIndicator->SetActive(false);
    _errorView->SetActive(!Task<>::FromError(error).IsCancelled());
}

// --- Lines ---

void ChatMessagesView::PrependMessage(const Message& message) {
    const DateTime time = DateFormat::FromUnixMilliseconds(message.Time);
    if (_textArea->Text().empty()) _topDate = _bottomDate = time;
    if (!DateFormat::IsSameDay(time, _topDate)) Prepend(DayHeader(_topDate));
    _topDate = time;
    _oldestTime = message.Time;
    Prepend(MessageLine(message, time));
}

void ChatMessagesView::AppendMessage(const Message& message) {
    if (_isLoading && _nextPage == 0) return LoadNextPage();  // the page being loaded may lack it
    const DateTime time = DateFormat::FromUnixMilliseconds(message.Time);
    if (_textArea->Text().empty()) _topDate = _bottomDate = time;
    const bool isNewDay = !DateFormat::IsSameDay(time, _bottomDate);
    _bottomDate = time;
    Append((isNewDay ? DayHeader(time) : "") + MessageLine(message, time));
}

void ChatMessagesView::AppendSystemLine(const std::string& text) {
    Append(Format(_lineFormat, LiteralText(text), "", "", ""));
}

void ChatMessagesView::Prepend(const std::string& lines) {
    _textArea->SetText(lines + _textArea->Text());
}

void ChatMessagesView::Append(const std::string& lines) {
    constexpr float nearBottom = 60;  // canvas units
    RectTransform& text = *_scrollRect->Content();
    const float height = text.Height();
    const bool readsOlder = text.AnchoredPosition().y < -nearBottom;
    _textArea->SetText(_textArea->Text() + lines);
    LayoutGroup::Rebuild(text);
    if (readsOlder) {
        text.SetAnchoredPosition(text.AnchoredPosition() - Vector2{0, text.Height() - height});
    } else {
        _scrollRect->SetVerticalPosition(0);
    }
}

std::string ChatMessagesView::DayHeader(const DateTime& day) const {
    return Format(_dayFormat, DateFormat::DayHeader(day));
}

std::string ChatMessagesView::MessageLine(const Message& message, const DateTime& time) const {
    std::string sender =
        LiteralText(message.Sender ? message.Sender->Name() : *LocalizationTerms::Common::Text16());
    const bool isOwn = !message.Sender || Skerrow::Instance()->IsLocalPlayer(*message.Sender);
    if (isOwn) sender = Format(_ownNameFormat, sender);
    return Format(_lineFormat, "", sender, DateFormat::TimeOfDay(time), LiteralText(message.Text));
}

// --- Writing ---

void ChatMessagesView::OnSubmit() {
    const std::string text = _textField->Text();
    _textField->SetText("");
    _restored.clear();
    // Ready for the next message.
    CallLater(0, Action<>(this, [this] { _textField->Focus(); }));
    if (text.empty()) return;
    _scrollRect->SetVerticalPosition(0);
    if (_sendHandler) _sendHandler(text);
}

void ChatMessagesView::KeepDraft() const {
    if (_currentChat) ServiceScreens::Drafts[_currentChat.Key()] = _textField->Text();
}

void ChatMessagesView::ShowSending(const Task<>& sending) {
    constexpr float moment = 1;  // seconds
    CallLater(moment, Action<>(this, [this, sending, chat = _currentChat] {
                  if (sending.IsCompleted() || !(chat == _currentChat)) return;
                  _progressIndicator->SetActive(true);
                  sending.OnCompleted([view = Ref<ChatMessagesView>(this)] {
                      if (view) view->_progressIndicator->SetActive(view->_isLoading);
                  });
              }));
}

void ChatMessagesView::RestoreUnsentText(const std::string& text) {
    // Several messages are put back in the order in which they failed.
    std::string written = _textField->Text();
    if (!written.starts_with(_restored)) _restored.clear();
    written.erase(0, _restored.size());
    _restored += (_restored.empty() ? "" : " ") + text;
    const bool isApart = written.empty() || written.starts_with(' ');
    _textField->SetText(_restored + (isApart ? "" : " ") + written);
}

}  // namespace Vornhelm::Tarnwick::Main::Messages
