#pragma once

#include "engine/canvas/Graphic.h"
#include "tarnwick/game/ui/IPropertiesView.h"
#include "tarnwick/game/ui/TeamPlayersView.h"
#include "tarnwick/ui/TextView.h"

namespace Vornhelm::Tarnwick::Game {

/// The head of the screen in matches of two teams: scores, clock, and who is alive. A mode shows either this
/// one or `PersonalGameStatsView`.
class TeamGameStatsView : public View, public IPropertiesView {
    REFLECTED(TeamGameStatsView, View)

  public:
    void SetCtScore(int score);
    void SetTrScore(int score);

    // --- The clock, or a bomb in its place: switching either one on or off hides the other ---

    /// What is left, in seconds.
    void SetTime(double seconds);
    void SetTimeVisible(bool visible);
    /// In the colour that calls for haste.
    void SetCriticalTime(bool critical);
    /// It lights up each time it is switched on.
    void SetBombTimerVisible(bool visible);

    // --- The players ---

    void Show() override;
    /// Both rows anew, after changes that no property tells of.
    void RefreshPlayers();
    const std::vector<std::string>& PropertyKeys() const override;
    void RefreshAll() override { RefreshPlayers(); }
    void OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) override;

  protected:
    void WhenCreated() override;

  private:
    Ref<TextView> _timeText;
    Color _criticalTimeColor, _timeColor;
    Ref<Graphic> _bombTimer;
    Ref<TextView> _ctScoreText, _trScoreText;
    Ref<TeamPlayersView> _ctTeamPlayersView, _trTeamPlayersView;
};

}  // namespace Vornhelm::Tarnwick::Game
