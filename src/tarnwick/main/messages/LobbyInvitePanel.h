#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// Asks in a chat whether the player accepts the partner's invitation to a party.
class LobbyInvitePanel : public View {
    REFLECTED(LobbyInvitePanel, View)

  public:
    void SetInvite(const Brannic::LobbyInvite& invite);

    const Action<>& AcceptAction() const { return _acceptAction; }
    void SetAcceptAction(Action<> action) { _acceptAction = std::move(action); }
    const Action<>& RejectAction() const { return _rejectAction; }
    void SetRejectAction(Action<> action) { _rejectAction = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _nameText;
    Ref<Button> _acceptButton, _rejectButton;

    Action<> _acceptAction, _rejectAction;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages
