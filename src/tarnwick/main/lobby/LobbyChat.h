#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/ScrollArea.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// The party's chat: messages from its members, and notices to the player. Lines are kept only while the view
/// is shown.
class LobbyChat : public View {
    REFLECTED(LobbyChat, View)

  public:
    void AddMemberMessage(const Skerrow::User& member, const std::string& text);
    void AddInfoLine(const std::string& text) { AddLine("", "", LiteralText(text), "", ""); }
    void AddEventLine(const std::string& text) { AddLine("", "", "", LiteralText(text), ""); }
    void AddErrorLine(const std::string& text) { AddLine("", "", "", "", LiteralText(text)); }

    /// Called with each message that the player writes.
    const Action<const std::string&>& SendAction() const { return _sendAction; }
    void SetSendAction(Action<const std::string&> action) { _sendAction = std::move(action); }

    /// Deletes all lines.
    void Hide() override;

  protected:
    void WhenCreated() override;

  private:
    void OnSubmit();
    void AddLine(const std::string& ownName, const std::string& name, const std::string& text,
                 const std::string& event, const std::string& error);

    /// Its text in the scene file is the format of a line: {0} is "You", {1} another member's name, {2} a
    /// message, {3} an event and {4} an error.
    Ref<Label> _messageTemplate;
    /// Scrolls the text.
    Ref<ScrollArea> _scrollRect;
    Ref<TextInput> _field;
    Ref<Button> _sendButton;

    std::string _lineFormat;
    Action<const std::string&> _sendAction;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
