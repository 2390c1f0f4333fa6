#pragma once

#include "tarnwick/game/ui/IPropertiesView.h"
#include "tarnwick/ui/View.h"

namespace Engine {
class Texture;
}

namespace Vornhelm::Tarnwick::Game {
class GameController;
}

namespace Vornhelm::Tarnwick::Game::UI::TeamSelect {

/// Lets the player choose his side. The choice goes to `GameController::ChooseTeam`, which also says which
/// sides are open.
class TeamSelectView : public View, public IPropertiesView {
    REFLECTED(TeamSelectView, View)

  public:
    /// Once, before it is first shown. ArgumentNullError without a controller.
    void Bind(const Ref<GameController>& controller);
    /// A picture of the level, behind everything else.
    void SetBackground(const AssetRef<Texture>& picture);

    void Show() override;
    const std::vector<std::string>& PropertyKeys() const override;
    void RefreshAll() override;
    void OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) override;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::TeamSelect
