#pragma once

#include <functional>
#include <optional>

#include "tarnwick/game/ui/players/PlayerActionPopupMenu.h"
#include "tarnwick/game/ui/players/StatisticsPlayerView.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

/// A team on the scoreboard: its first five players.
class StatisticsPlayersView : public View {
    REFLECTED(StatisticsPlayersView, View)

  public:
    using PlayerSprites = std::function<AssetRef<Sprite>(const RoomPlayer&)>;

    void SetPlayers(const RoomPlayers& players, bool showMoney);
    /// Sets a function that returns an icon for what living teammates carry.
    void SetStateIconProvider(PlayerSprites provider) { _stateIconProvider = std::move(provider); }
    /// Shows the team's emblem, which marks the winning team, or both after a draw.
    void ShowTeamImage() { _teamImage->SetEnabled(true); }

  protected:
    void WhenCreated() override;

  private:
    AssetRef<Sprite> StateIcon(const RoomPlayer& player, bool isDead, bool isTeamMate) const;

    Color _normalColor, _currentColor, _deathColor;  // of rows; `current` is for the local player
    Color _normalTextColor, _currentTextColor, _deathTextColor;
    Color _deathIconColor;
    AssetRef<Sprite> _deathSprite;
    Ref<StatisticsPlayerView> _playerViewPrefab;
    Ref<Image> _teamImage;
    Ref<PlayerActionPopupMenu> _popupMenu;

    std::optional<ViewPool<StatisticsPlayerView>> _rows;
    PlayerSprites _stateIconProvider;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics
