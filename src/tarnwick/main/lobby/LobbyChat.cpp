#include "tarnwick/main/lobby/LobbyChat.h"

#include "engine/canvas/LayoutGroup.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

FIELDS(LobbyChat, _messageTemplate, _scrollRect, _field, _sendButton)

void LobbyChat::WhenCreated() {
    _lineFormat = _messageTemplate->Text();
    _messageTemplate->SetText("");
    _field->Submitted().Add(Action<const std::string&>(this, [this](const std::string&) { OnSubmit(); }));
    _sendButton->Clicked().Add(this, &LobbyChat::OnSubmit);
}

void LobbyChat::OnSubmit() {
    const std::string text = _field->Text();
    if (text.empty()) return;
    _field->SetText("");
    CallLater(0, Action<>(this, [this] { _field->Focus(); }));  // ready for the next message
    if (_sendAction) _sendAction(text);
}

void LobbyChat::AddMemberMessage(const Skerrow::User& member, const std::string& text) {
    const bool isOwn = Skerrow::Instance()->IsLocalPlayer(member);
    const std::string name =
        LiteralText(isOwn ? LocalizationTerms::Common::Text16().value_or("") : EmbeddedName(member.Name())) +
        ": ";
    AddLine(isOwn ? name : "", isOwn ? "" : name, LiteralText(text), "", "");
}

void LobbyChat::AddLine(const std::string& ownName, const std::string& name, const std::string& text,
                        const std::string& event, const std::string& error) {
    constexpr size_t longest = 20'000;  // the whole text is redrawn at once
    std::string lines = _messageTemplate->Text() + Format(_lineFormat, ownName, name, text, event, error);
    if (lines.size() > longest) lines.erase(0, lines.find('\n', lines.size() - longest / 2));
    _messageTemplate->SetText(lines);
    LayoutGroup::Rebuild(*_scrollRect->Content());
    _scrollRect->SetVerticalPosition(0);
}

void LobbyChat::Hide() {
    View::Hide();
    _messageTemplate->SetText("");
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
