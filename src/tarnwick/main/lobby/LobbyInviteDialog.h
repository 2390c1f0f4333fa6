#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// Somebody invites the player to his party. It stays until it is answered or closed, or until the next
/// invitation takes its place.
class LobbyInviteDialog : public View {
    REFLECTED(LobbyInviteDialog, View)

  public:
    using InviteRef = std::shared_ptr<const Brannic::LobbyInvite>;

    /// The callback runs when the dialog closes, in whatever way: it must not join the party. That of an
    /// invitation whose place is taken never runs.
    void Show(const InviteRef& invite, Engine::Action<> callback);
    /// Answers nothing.
    void Hide() override;

    Task<> Accept();
    Task<> Decline();

  protected:
    void WhenCreated() override;

  private:
    /// Without an invitation: NotSupportedError.
    void Show() override;
    /// Unless another invitation has come since.
    void HideAfter(const InviteRef& invite);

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
