#pragma once

#include "tarnwick/game/ui/IPropertiesView.h"
#include "tarnwick/game/ui/PersonalLeaderBoardView.h"
#include "tarnwick/ui/TextView.h"

namespace Vornhelm::Tarnwick::Game {

/// The top of the screen in matches that a single player wins: clock and leader board.
class PersonalGameStatsView : public View, public IPropertiesView {
    REFLECTED(PersonalGameStatsView, View)

  public:
    // --- Clock ---

    /// Sets the remaining time, in seconds.
    void SetTime(double seconds);
    void SetTimeVisible(bool visible);
    /// Shows or hides the time together with its panel.
    void SetTimerVisible(bool visible);

    // --- Leader board ---

    /// Ranks the players. Set once, when the match is set up.
    const std::shared_ptr<const PlayerRowComparer>& Comparer() const { return _comparer; }
    void SetComparer(std::shared_ptr<const PlayerRowComparer> comparer) { _comparer = std::move(comparer); }
    /// Whether each player's score is shown.
    bool ShowScores() const { return _showScores; }
    void SetShowScores(bool show) { _showScores = show; }
    /// Sets whether the best player of each team is marked.
    void SetMarkLeaders(bool mark) { _markLeaders = mark; }
    void RefreshLeaderBoard();

    void Show() override;
    const std::vector<std::string>& PropertyKeys() const override;
    void RefreshAll() override { RefreshLeaderBoard(); }
    void OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) override;

  protected:
    void WhenCreated() override { _timeText->SetText(""); }

  private:
    Ref<SceneObject> _timerPanel;
    Ref<TextView> _timeText;
    Ref<PersonalLeaderBoardView> _personalLeaderBoardView;

    std::shared_ptr<const PlayerRowComparer> _comparer;
    bool _showScores = false;
    bool _markLeaders = false;
};

}  // namespace Vornhelm::Tarnwick::Game
