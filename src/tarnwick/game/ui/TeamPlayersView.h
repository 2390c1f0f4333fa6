#pragma once

#include <map>
#include <optional>

#include "engine/canvas/Image.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game {

/// A player at the top of the screen: the avatar, and the health of teammates.
class TeamPlayerView : public View {
    REFLECTED(TeamPlayerView, View)

  public:
    void Bind(const AssetRef<Sprite>& icon, const RoomPlayer& player);

  private:
    Ref<Image> _iconImage, _borderImage, _healthImage;
    Color _ctColor, _trColor, _currentColor;
    float _healthWidth = 64;  // of the bar at full health
};

/// The first five players of a team.
class TeamPlayersView : public View {
    REFLECTED(TeamPlayersView, View)

  public:
    void SetPlayers(const RoomPlayers& players);
    /// Called when the player's health has changed, or when they have died or respawned. Ignores players
    /// without a row.
    void UpdatePlayer(const RoomPlayer& player);

  private:
    void Bind(TeamPlayerView& row, const RoomPlayer& player);

    AssetRef<Sprite> _deathIcon;
    Ref<TeamPlayerView> _playerViewPrefab;
    std::optional<ViewPool<TeamPlayerView>> _rows;
    std::map<int32_t, Ref<TeamPlayerView>> _rowsByActor;
};

}  // namespace Vornhelm::Tarnwick::Game
