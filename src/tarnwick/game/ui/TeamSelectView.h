#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/game/ui/IPropertiesView.h"
#include "tarnwick/game/ui/TeamSelectPlayersView.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Game {
class GameController;
}

namespace Vornhelm::Tarnwick::Game::UI::TeamSelect {

/// Lets the player choose a team. Tapping a team that the player can join shows them in it, and a button that
/// calls `GameController::ChooseTeam`. Players who already have a team can stay in it.
class TeamSelectView : public View, public IPropertiesView {
    REFLECTED(TeamSelectView, View)

  public:
    /// Call this once, before the view is first shown. Throws ArgumentNullError if there is no controller.
    void Bind(const Ref<GameController>& controller);
    /// Sets a picture of the level, which is shown behind everything else.
    void SetBackground(const AssetRef<Texture>& picture) { _background->SetTexture(picture); }

    void Show() override;
    const std::vector<std::string>& PropertyKeys() const override;
    void RefreshAll() override;
    void OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) override {
        RefreshAll();
    }

  private:
    void OnTrTeamClicked() { Preselect(Team::Tr); }
    void OnCtTeamClicked() { Preselect(Team::Ct); }
    void OnTrSelectClicked();
    void OnCtSelectClicked();
    void OnCloseClicked();
    void Preselect(Team team);
    void ShowSelectedTeam();
    void SetTrSideActive(bool active);
    void SetCtSideActive(bool active);
    void SetTitle(const char* term);

    Ref<RawImage> _background;
    Ref<Label> _titleText;
    Color _teamActiveColor, _teamInactiveColor;
    Color _trBorderActiveColor, _trBorderInactiveColor;
    Color _ctBorderActiveColor, _ctBorderInActiveColor;
    Ref<Button> _trButton, _ctButton;
    Ref<Image> _trBorder, _ctBorder;
    Ref<TeamSelectPlayersView> _trPlayers, _ctPlayers;
    Ref<Button> _trSelectButton, _ctSelectButton;
    Ref<CloseButton> _closeButton;

    Ref<GameController> _controller;
    Team _selectedTeam = Team::None;  // the team in which the local player is shown
};

}  // namespace Vornhelm::Tarnwick::Game::UI::TeamSelect
