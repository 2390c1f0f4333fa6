#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// An invitation to another player's party. It stays open until it is answered, closed or replaced by a newer
/// one.
class LobbyInviteDialog : public View {
    REFLECTED(LobbyInviteDialog, View)

  public:
    using InviteRef = std::shared_ptr<const Brannic::LobbyInvite>;

    /// The callback runs however the dialog is closed, so it must not join the party. It never runs for an
    /// invitation that was replaced.
    void Show(const InviteRef& invite, Engine::Action<> callback);
    /// Closes the dialog without answering the invitation.
    void Hide() override;

    Task<> Accept();
    Task<> Decline();

  protected:
    void WhenCreated() override;

  private:
    /// Throws NotSupportedError: the dialog needs an invitation.
    void Show() override;
    /// Hides the dialog unless it already shows another invitation.
    void HideIfShowing(const InviteRef& invite);

    Ref<RawImage> _avatarImage;
    Ref<Label> _nameText;
    Ref<Button> _applyButton, _rejectButton;
    Ref<CloseButton> _closeButton;

    AvatarPicture _avatar;
    InviteRef _invite;
    Engine::Action<> _callback;
    bool _woken = false;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
