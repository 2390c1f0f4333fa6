#pragma once

#include <functional>
#include <optional>

#include "engine/drawing/Sprite.h"
#include "engine/math/Curve.h"
#include "tarnwick/controls/hud/HudComponentView.h"
#include "tarnwick/game/ui/radar/BallonView.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Engine {
class RawImage;
}
namespace Vornhelm::Tarnwick::Level {
struct LevelSchema;
}

namespace Vornhelm::Tarnwick::Game::Radar {

struct RadarPlayerMark;

/// A fixed place on the radar, such as a bomb site.
struct RadarMarker {
    Vector3 Position;
    AssetRef<Engine::Sprite> Sprite;
    Engine::Color Color = Engine::Color::White;
};

/// A map of the level around the player, which turns with them, or of the whole level with north at the top.
class RadarView : public Controls::HudComponentView {
    REFLECTED(RadarView, Controls::HudComponentView)

  public:
    using PlayerRef = Ref<Player::PlayerController>;
    using PlayerSprites = std::function<AssetRef<Sprite>(const RoomPlayer&)>;

    // --- Set-up ---

    /// Call this once, before the radar is first shown.
    void SetLevel(const Level::LevelSchema& schema, int maxPlayers);
    /// Sets a function that returns special icons, such as that of the bomb carrier, or null for the default
    /// one.
    void SetPlayerSprites(PlayerSprites sprites) { _playerSprites = std::move(sprites); }
    std::vector<RadarMarker>& Markers() { return _markers; }

    // --- While the radar is shown ---

    /// Sets whether the whole level is shown.
    void SetFullVersion(bool full) { _fullVersion = full; }
    void SetPlayer(const PlayerRef& player) override;
    void Refresh(const PlayerRef& player) override;

  private:
    void ShowMap();
    /// Returns the position in canvas units from the centre of the map.
    Vector2 ToMap(const Vector3& position) const;
    /// Places a marker at a point of the map. The angle is in degrees, counter-clockwise.
    void Place(const Ref<BallonView>& ballon, Vector2 point, float angle) const;
    /// Markers outside the round map are drawn on its edge. `pointsOutward` turns them away from its centre.
    void DrawBallon(const Vector3& position, const Color& color, const AssetRef<Sprite>& sprite,
                    bool pointsOutward = false);
    void DrawLocalBallon();
    void DrawPlayer(const RoomPlayer& player);
    void DrawMark(const RadarPlayerMark& mark, double now, const AssetRef<Sprite>& sprite);
    AssetRef<Sprite> SpriteOf(const RoomPlayer& player) const;
    /// Throws ArgumentError for Team::None.
    Color GetTeamColor(Game::Team team) const;
    Color GetPlayerColor(Game::Team team, float alpha = 1) const;

    Ref<RawImage> _miniMapImage, _fullMapImage;
    Ref<SceneObject> _miniMap, _fullMap;
    Color _ctColor, _trColor, _enemyColor;
    AssetRef<Sprite> _ballonSprite, _arrowSprite, _diedSprite, _lastPositionSprite;
    /// The width of a whole level of 120 m on the round map, in canvas units. A larger value shows less of
    /// the level.
    float _levelSize = 1024;
    Ref<BallonView> _thisBallonView, _ballonView;
    float _ballonTimeout = 5;  // how long a death or last position is marked, in seconds
    Curve _ballonColorCurve;   // the marks' opacity, depending on the elapsed share of that time
    bool _fullVersion = false;

    PlayerRef _player;
    PlayerSprites _playerSprites;
    std::vector<RadarMarker> _markers;
    std::optional<BallonViewPool> _ballonPool;
    float _radius = 0;
    float _heading = 0;  // of the player, in degrees
    float _cameraSize = 0;
    Vector3 _cameraPosition;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar
