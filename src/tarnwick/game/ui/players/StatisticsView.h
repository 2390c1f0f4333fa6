#pragma once

#include "tarnwick/game/ui/IPropertiesView.h"
#include "tarnwick/game/ui/players/StatisticsHeaderView.h"
#include "tarnwick/game/ui/players/StatisticsPlayersView.h"
#include "tarnwick/ui/TextView.h"

namespace Vornhelm::Tarnwick::Game {
class PlayerRowComparer;
}

namespace Vornhelm::Tarnwick::Game::UI {

/// The scoreboard: both teams with all that their players have reached. It follows the room until the end of
/// the match fills it for good.
class StatisticsView : public View, public IPropertiesView {
    REFLECTED(StatisticsView, View)

  public:
    using PlayerSprites = Statistics::StatisticsPlayersView::PlayerSprites;

    // --- Set-up ---

    /// From then on it follows the room.
    void SetGameModeAndLevel(const std::string& modeName, const std::string& levelName);
    /// How players are ranked.
    void SetComparer(std::shared_ptr<const PlayerRowComparer> comparer) { _comparer = std::move(comparer); }
    /// Whether it tells the money of the player's own team.
    void SetShowMoney(bool show) { _showMoney = show; }
    /// What living team-mates carry, for the place of their state; none for nothing.
    void SetStateIconProvider(const PlayerSprites& provider);
    /// Scores that count stand out.
    void SetScoresActive(bool active);

    // --- During the match ---

    /// A line above everything: what the match waits for. Empty for none.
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

    // --- The end ---

    /// These players, also when they have left. It no longer follows the room.
    void SetPlayers(const RoomPlayers& players);
    /// A text above a team: that it has won, or that nobody has.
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
    bool _isLive = false;  // follows the room
};

}  // namespace Vornhelm::Tarnwick::Game::UI
