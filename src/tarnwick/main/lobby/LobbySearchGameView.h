#pragma once

#include "tarnwick/game/search/SearchGameView.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// The search for a match, shown in place of the party's toolbar.
class LobbySearchGameView : public SearchGameView {
    REFLECTED(LobbySearchGameView, SearchGameView)

  public:
    void Show() override;
    void Hide() override;
    /// Only the owner can cancel, and only the owner's game knows where it is searching.
    void SetCancelVisible(bool isVisible) {
        CancelButton()->GetObject()->SetActive(isVisible);
        _facts->SetActive(isVisible);
    }

  private:
    std::vector<Ref<SceneObject>> _hideItems;
    Ref<SceneObject> _facts;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
