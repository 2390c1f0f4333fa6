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

/// A place that stays on the radar, like a bomb site.
struct RadarMarker {
    Vector3 Position;
    AssetRef<Engine::Sprite> Sprite;
    Engine::Color Color = Engine::Color::White;
};

/// The level around the player, seen from above and turning with him, or all of it with the north up.
class RadarView : public Controls::HudComponentView {
    REFLECTED(RadarView, Controls::HudComponentView)

  public:
    using PlayerRef = Ref<Player::PlayerController>;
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
    void SetPlayer(const PlayerRef& player) override;
    void Refresh(const PlayerRef& player) override;

  private:
    void ShowMap();
    /// In canvas units from the middle of the map.
    Vector2 ToMap(const Vector3& position) const;
    /// At a point of the map; the angle in degrees, counter-clockwise.
    void Place(const Ref<BallonView>& ballon, Vector2 point, float angle) const;
    /// On the round map, what lies outside of it is drawn on its rim; players point outward there.
    void DrawBallon(const Vector3& position, const Color& color, const AssetRef<Sprite>& sprite,
                    bool pointsOutward = false);
    void DrawLocalBallon();
    void DrawPlayer(const RoomPlayer& player);
    void DrawMark(const RadarPlayerMark& mark, double now, const AssetRef<Sprite>& sprite);
    AssetRef<Sprite> SpriteOf(const RoomPlayer& player) const;
    /// ArgumentError for no team.
    Color GetTeamColor(Game::Team team) const;
    Color GetPlayerColor(Game::Team team, float alpha = 1) const;

    Ref<RawImage> _miniMapImage, _fullMapImage;
    Ref<SceneObject> _miniMap, _fullMap;
    Color _ctColor, _trColor, _enemyColor;
    AssetRef<Sprite> _ballonSprite, _arrowSprite, _diedSprite, _lastPositionSprite;
    /// The width that all of a level of 120 m would have on the round map, in canvas units: larger shows less
    /// of it.
    float _levelSize = 1024;
    Ref<BallonView> _thisBallonView, _ballonView;
    float _ballonTimeout = 5;  // how long marks of the dead and of lost enemies are seen, in seconds
    Curve _ballonColorCurve;   // how well, from 0 at their beginning to 1 at their end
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
