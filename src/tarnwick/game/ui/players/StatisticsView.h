#pragma once

#include "tarnwick/game/ui/IPropertiesView.h"
#include "tarnwick/game/ui/players/StatisticsHeaderView.h"
#include "tarnwick/game/ui/players/StatisticsPlayersView.h"
#include "tarnwick/ui/TextView.h"

namespace Vornhelm::Tarnwick::Game {
class PlayerRowComparer;
}

namespace Vornhelm::Tarnwick::Game::UI {

/// The scoreboard, with the results of both teams' players. It follows the room until SetPlayers shows the
/// final results.
class StatisticsView : public View, public IPropertiesView {
    REFLECTED(StatisticsView, View)

  public:
    using PlayerSprites = Statistics::StatisticsPlayersView::PlayerSprites;

    // --- Set-up ---

    /// The scoreboard follows the room from now on.
    void SetGameModeAndLevel(const std::string& modeName, const std::string& levelName);
    /// Sets how players are ranked during the match.
    void SetComparer(std::shared_ptr<const PlayerRowComparer> comparer) { _comparer = std::move(comparer); }
    /// Sets whether the money of the player's own team is shown.
    void SetShowMoney(bool show) { _showMoney = show; }
    /// Sets a function that returns an icon for what living teammates carry, or null for nothing.
    void SetStateIconProvider(const PlayerSprites& provider);
    /// Sets whether the teams' scores decide the match; if so, they are highlighted.
    void SetScoresActive(bool active);

    // --- During the match ---

    /// Sets the line at the top, which says what the match is waiting for. Empty for none.
    void SetHeader(const std::string& text) { _header->SetDescription(text); }
    void SetCtScore(int score) { _ctScore->SetScore(score); }
    void SetTrScore(int score) { _trScore->SetScore(score); }
    void Show() override;
    void Hide() override;
    const std::vector<std::string>& PropertyKeys() const override;
    void RefreshAll() override;
    void OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) override {
        RefreshAll();
    }

    // --- End of the match ---

    /// Shows these players, even if they have left. From now on, the scoreboard no longer follows the room.
    void SetPlayers(const RoomPlayers& players);
    /// Show a text above a team, which says that it has won, or that nobody has.
    void ShowCtWin(const std::string& text);
    void ShowTrWin(const std::string& text);

  protected:
    void WhenCreated() override;

  private:
    void Fill(const RoomPlayers& players);

    Ref<Statistics::StatisticsHeaderView> _header;
    Ref<Statistics::StatisticsScoreView> _ctScore, _trScore;
    Ref<TextView> _ctWinView, _trWinView;
    Ref<Statistics::StatisticsPlayersView> _ctPlayerStatistics, _trPlayerStatistics;
    Ref<PlayerActionPopupMenu> _popupMenu;

    std::shared_ptr<const PlayerRowComparer> _comparer;
    bool _showMoney = false;
    bool _isLive = false;  // whether it follows the room
};

}  // namespace Vornhelm::Tarnwick::Game::UI
