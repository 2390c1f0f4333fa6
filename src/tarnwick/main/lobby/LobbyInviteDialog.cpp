#include "tarnwick/main/lobby/LobbyInviteDialog.h"

#include "tarnwick/main/lobby/LobbyFlow.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

FIELDS(LobbyInviteDialog, _avatarImage, _nameText, _applyButton, _rejectButton, _closeButton)

void LobbyInviteDialog::WhenCreated() {
    _avatar.SetImage(_avatarImage);
    _applyButton->Clicked().Add(Engine::Action<>(this, [this] { Detach(Accept()); }));
    _rejectButton->Clicked().Add(Engine::Action<>(this, [this] { Detach(Decline()); }));
    _closeButton->SetAction({this, &LobbyInviteDialog::Hide});
    _woken = true;
}

void LobbyInviteDialog::Show() {
    throw NotSupportedError("the dialog needs an invitation");
}

void LobbyInviteDialog::Show(const InviteRef& invite, Engine::Action<> callback) {
    if (!invite) throw ArgumentNullError("there is no invitation to show");
    if (!callback) throw ArgumentNullError("there is no callback for the closed invitation");
    _invite = invite;
    _callback = std::move(callback);
    if (!_woken) {
        const Ref<SceneObject> place = SceneObject::Find("Overlay");
        if (place) GetTransform()->SetParent(place->GetTransform(), false);
    }
    View::Show();
    // In front of settings, messages and searches, which cover the other tabs.
    GetTransform()->Parent()->SetAsLastSibling();
    _nameText->SetText(invite->Sender->Name());
    _avatar.Show(*invite->Sender);
}

void LobbyInviteDialog::Hide() {
    View::Hide();
    _invite = nullptr;
    const Engine::Action<> callback = std::exchange(_callback, {});
    if (callback) callback();
}

Task<> LobbyInviteDialog::Accept() {
    const InviteRef invite = _invite;
    const Ref<LobbyInviteDialog> self = this;
    co_await LobbyFlow::JoinLobby(invite->LobbyId);
    if (self) HideIfShowing(invite);
}

Task<> LobbyInviteDialog::Decline() {
    const InviteRef invite = _invite;
    const Ref<LobbyInviteDialog> self = this;
    co_await LobbyFlow::DeclineInvite(invite->LobbyId);
    if (self) HideIfShowing(invite);
}

void LobbyInviteDialog::HideIfShowing(const InviteRef& invite) {
    if (_invite == invite) Hide();
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
