#include "tarnwick/main/messages/LobbyInvitePanel.h"

namespace Vornhelm::Tarnwick::Main::Messages {

FIELDS(LobbyInvitePanel, _nameText, _acceptButton, _rejectButton, _unavailableNote)

void LobbyInvitePanel::WhenCreated() {
    _acceptButton->Clicked().Add(Action<>(this, [this] {
        if (_acceptAction) _acceptAction();
    }));
    _rejectButton->Clicked().Add(Action<>(this, [this] {
        if (_rejectAction) _rejectAction();
    }));
    SetAcceptAction(_acceptAction);
}

void LobbyInvitePanel::SetInvite(const Brannic::LobbyInvite& invite) {
    _nameText->SetText(invite.Sender->Name());
}

void LobbyInvitePanel::SetAcceptAction(Action<> action) {
    _acceptAction = std::move(action);
    _acceptButton->SetInteractable(bool(_acceptAction));
    _unavailableNote->SetActive(!_acceptAction);
}

}  // namespace Vornhelm::Tarnwick::Main::Messages
