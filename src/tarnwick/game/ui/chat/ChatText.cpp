#include "tarnwick/game/ui/chat/ChatText.h"

#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/ui/Colorize.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

void ChatText::SetUp(const Ref<Label>& content, const Ref<TextInput>& field, const Colors& colors) {
    _content = content;
    _field = field;
    _colors = colors;
    _listener = ChatManager::MessageReceived(
        content.Get(), [this](const RoomPlayer& sender, const std::string& text, bool isForAll) {
            OnMessageReceived(sender, text, isForAll);
        });
    // Only Enter sends the text. Players who leave the field, to switch channels or to fight, find their text
    // there again.
    field->Submitted().Add(
        Action<const std::string&>(field.Get(), [this](const std::string& text) { Send(text); }));
    Clear();
}

void ChatText::Clear() {
    _lines.clear();
    // An empty box would not explain its purpose.
    _content->SetText(
        Colorize(LocalizationTerms::Get("MatchChat.Empty").value_or(""), _colors.text.WithAlpha(0.5f)));
}

void ChatText::AddLine(const std::string& markup) {
    constexpr size_t maxLines = 40;
    _lines.push_back(markup);
    if (_lines.size() > maxLines) _lines.erase(_lines.begin());
    _content->SetText(Join(_lines, "\n"));
}

void ChatText::Refresh() {
    Clear();
    if (!ChatManager::HasInstance()) return;
    const auto chat = ChatManager::Instance();
    for (const ChatEntry& entry : _isForAll ? chat->AllMessages() : chat->TeamMessages()) Add(entry);
}

void ChatText::Add(const ChatEntry& entry) {
    const Color& color = entry.senderTeam == Team::Ct   ? _colors.ct
                         : entry.senderTeam == Team::Tr ? _colors.tr
                                                        : _colors.text;
    AddLine(Colorize(entry.senderName, color) + Colorize(": ", _colors.text) +
            Colorize(entry.text, _isForAll ? _colors.text : color));
}

void ChatText::TakeFocusFrom(ChatText& other) {
    if (!other._field->IsFocused()) return;
    const std::string text = other._isForAll == _isForAll ? other._field->Text() : "";
    _field->SetText(text);
    _field->Focus();
}

void ChatText::Listen() {
    if (ChatManager::HasInstance()) ChatManager::Instance()->AddMessageListener(_listener);
}
void ChatText::StopListening() {
    if (ChatManager::HasInstance()) ChatManager::Instance()->RemoveMessageListener(_listener);
}

void ChatText::OnMessageReceived(const RoomPlayer& sender, const std::string& text, bool isForAll) {
    if (isForAll == _isForAll) Add({sender->Name(), PlayerProps::GetTeam(sender), text});
}

void ChatText::Send(const std::string& text) {
    if (text.empty() || !ChatManager::HasInstance()) return;
    _field->SetText("");
    const auto chat = ChatManager::Instance();
    if (_isForAll) {
        chat->SendAllMessage(text);
    } else {
        chat->SendTeamMessage(text);
    }
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
