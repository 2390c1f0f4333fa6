#include "tarnwick/main/messages/LobbyInvitePanel.h"

namespace Vornhelm::Tarnwick::Main::Messages {

FIELDS(LobbyInvitePanel, _nameText, _acceptButton, _rejectButton)

void LobbyInvitePanel::WhenCreated() {
    _acceptButton->Clicked().Add(Action<>(this, [this] {
        if (_acceptAction) _acceptAction();
    }));
    _rejectButton->Clicked().Add(Action<>(this, [this] {
        if (_rejectAction) _rejectAction();
    }));
}

void LobbyInvitePanel::SetInvite(const Brannic::LobbyInvite& invite) {
    _nameText->SetText(invite.Sender->Name());
}

}  // namespace Vornhelm::Tarnwick::Main::Messages
