#pragma once

#include <functional>

#include "engine/drawing/Sprite.h"
#include "tarnwick/controls/hud/HudComponentView.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Level {
struct LevelSchema;
}

namespace Vornhelm::Tarnwick::Game::Radar {

/// A place that stays on the radar, like a bomb site.
struct RadarMarker {
    Vector3 Position;
    AssetRef<Engine::Sprite> Sprite;
    Engine::Color Color = Engine::Color::White;
};

/// The level around the player, seen from above, or all of it.
class RadarView : public Controls::HudComponentView {
    REFLECTED(RadarView, Controls::HudComponentView)

  public:
    using PlayerSprites = std::function<AssetRef<Sprite>(const RoomPlayer&)>;

    // --- Set-up ---

    /// Once, before it is first seen.
    void SetLevel(const Level::LevelSchema& schema, int maxPlayers);
    /// Who looks different from the others, like the carrier of the bomb; none for the usual sign.
    void SetPlayerSprites(PlayerSprites sprites) { _playerSprites = std::move(sprites); }
    std::vector<RadarMarker>& Markers() { return _markers; }

    // --- While it is seen ---

    /// All of the level, while the button is held.
    void SetFullVersion(bool full) { _fullVersion = full; }
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    PlayerSprites _playerSprites;
    std::vector<RadarMarker> _markers;
    bool _fullVersion = false;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar
