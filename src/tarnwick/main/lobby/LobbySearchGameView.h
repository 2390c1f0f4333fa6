#pragma once

#include "tarnwick/room/SearchGameView.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// Takes the place of a party's buttons while a match is searched for it.
class LobbySearchGameView : public SearchGameView {
    REFLECTED(LobbySearchGameView, SearchGameView)

  public:
    void Show() override;
    void Hide() override;
    /// Only the owner may cancel.
    void SetCancelVisible(bool isVisible) { CancelButton()->GetObject()->SetActive(isVisible); }

  private:
    std::vector<Ref<SceneObject>> _hideItems;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
