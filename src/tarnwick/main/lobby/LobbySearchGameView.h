#pragma once

#include "tarnwick/game/search/SearchGameView.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// Takes the place of a party's buttons while a match is searched for it.
class LobbySearchGameView : public SearchGameView {
    REFLECTED(LobbySearchGameView, SearchGameView)

  public:
    void Show() override;
    void Hide() override;
    /// Only the owner may cancel. Where his game searches, the others don't know.
    void SetCancelVisible(bool isVisible) {
        CancelButton()->GetObject()->SetActive(isVisible);
        _facts->SetActive(isVisible);
    }

  private:
    std::vector<Ref<SceneObject>> _hideItems;
    Ref<SceneObject> _facts;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
