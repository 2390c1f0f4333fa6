#include "tarnwick/game/ui/radar/RadarView.h"

#include "engine/scene/Clock.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/ui/radar/RadarManager.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::Radar {

FIELDS(BallonView, _image)
FIELDS(RadarView, _miniMapImage, _miniMap, _fullMapImage, _fullMap, _ctColor, _trColor, _enemyColor,
       _ballonSprite, _arrowSprite, _diedSprite, _lastPositionSprite, _levelSize, _thisBallonView,
       _ballonView, _ballonTimeout, _ballonColorCurve, _fullVersion)

// Half the side length, in metres, of a level whose map has the width _levelSize.
static constexpr float ReferenceCameraSize = 60;
// How far markers stay away from the edge.
static constexpr float RimWidth = 15;

// --- Set-up ---

void RadarView::SetLevel(const Level::LevelSchema& schema, int maxPlayers) {
    _radius = RectangleOf(*this).Width() / 2 - RimWidth;
    for (const auto& image : {_miniMapImage, _fullMapImage}) {
        image->SetTexture(schema.GetTexture());
        image->SetEnabled(bool(schema.GetTexture()));
    }
    _cameraSize = schema.GetCameraSize() > 0 ? schema.GetCameraSize() : ReferenceCameraSize;
    _cameraPosition = schema.GetCameraPosition();
    _ballonPool.emplace(_ballonView, 2 * maxPlayers);
    ShowMap();
}

void RadarView::ShowMap() {
    _miniMap->SetActive(!_fullVersion);
    _fullMap->SetActive(_fullVersion);
}

void RadarView::SetPlayer(const PlayerRef& player) {
    SetShown(bool(player));
    _player = player;
    if (RadarManager::HasInstance()) RadarManager::Instance()->BindPlayer(player);
}

// --- Colours and icons ---

Color RadarView::GetTeamColor(Game::Team team) const {
    if (team == Game::Team::Tr) return _trColor;
    if (team == Game::Team::Ct) return _ctColor;
    throw ArgumentError(Format("the radar has no colour for the team {0}", team));
}
Color RadarView::GetPlayerColor(Game::Team team, float alpha) const {
    const Color color = team == _player->Team() ? GetTeamColor(team) : _enemyColor;
    return alpha < 1 ? color.WithAlpha(alpha) : color;
}
AssetRef<Sprite> RadarView::SpriteOf(const RoomPlayer& player) const {
    return _playerSprites ? _playerSprites(player) : nullptr;
}

// --- Drawing ---

Vector2 RadarView::ToMap(const Vector3& position) const {
    const Vector3 offset =
        position - (_fullVersion ? _cameraPosition : _player->CachedTransform()->Position());
    const float scale = _fullVersion ? RectangleOf(*_fullMapImage).Width() / (2 * _cameraSize)
                                     : _levelSize / (2 * ReferenceCameraSize);
    const Vector2 point = Vector2(offset.x, offset.z) * scale;
    if (_fullVersion) return point;
    // The round map turns with the player, so that their direction is up.
    const float turn = _heading * DegreesToRadians;
    return {point.x * std::cos(turn) - point.y * std::sin(turn),
            point.x * std::sin(turn) + point.y * std::cos(turn)};
}

void RadarView::Place(const Ref<BallonView>& ballon, Vector2 point, float angle) const {
    const RectTransform& map = RectangleOf(_fullVersion ? *_fullMapImage : *_miniMapImage);
    const RectTransform& signs = RectangleOf(*ballon->GetTransform()->Parent());
    // The round map's image is turned, but the markers' positions already take that into account.
    const Vector2 middle = signs.PointFrom(map, map.LocalRect().Center()) - signs.LocalRect().Center();
    RectangleOf(*ballon).SetAnchoredPosition(middle + point);
    ballon->GetTransform()->SetLocalEulerAngles({0, 0, angle});
}

void RadarView::DrawBallon(const Vector3& position, const Color& color, const AssetRef<Sprite>& sprite,
                           bool pointsOutward) {
    Vector2 point = ToMap(position);
    const bool isOutside = !_fullVersion && point.Length() >= _radius;
    if (!_ballonPool->HasNext()) return;
    if (isOutside) point = point * (_radius / point.Length());
    const Ref<BallonView> ballon = _ballonPool->Next();
    ballon->SetColor(color);
    ballon->SetSprite(sprite ? sprite : isOutside ? _arrowSprite : _ballonSprite);
    Place(ballon, point, isOutside && pointsOutward ? -std::atan2(point.x, point.y) * RadiansToDegrees : 0);
}

void RadarView::DrawLocalBallon() {
    if (_fullMap->IsActive() != _fullVersion) ShowMap();
    _heading = _player->CachedTransform()->EulerAngles().y;
    const Vector3 position = _player->CachedTransform()->Position();
    Place(_thisBallonView, ToMap(position), _fullVersion ? -_heading : 0);
    if (!_fullVersion) {
        const float width =
            RectangleOf(*_miniMapImage).Width() / _levelSize * ReferenceCameraSize / _cameraSize;
        const Vector3 middle = (position - _cameraPosition) / (2 * _cameraSize);
        _miniMapImage->SetPart({middle.x + 0.5f - width / 2, middle.z + 0.5f - width / 2, width, width});
        _miniMapImage->GetTransform()->SetLocalEulerAngles({0, 0, _heading});
    }
    const AssetRef<Sprite> sprite = SpriteOf(_player->RoomPlayer());
    _thisBallonView->SetSprite(sprite ? sprite : _ballonSprite);
    _thisBallonView->SetColor(GetTeamColor(_player->Team()));
}

void RadarView::DrawPlayer(const RoomPlayer& player) {
    const PlayerRef body = Player::PlayerManager::Instance()->FindPlayer(player->ActorNumber());
    if (!body) return;
    DrawBallon(body->CachedTransform()->Position(), GetPlayerColor(body->Team()), SpriteOf(player), true);
}

void RadarView::DrawMark(const RadarPlayerMark& mark, double now, const AssetRef<Sprite>& sprite) {
    const float alpha = _ballonColorCurve.Evaluate(float(now - mark.Time) / _ballonTimeout);
    DrawBallon(mark.Position, GetPlayerColor(mark.Team, alpha), sprite);
}

void RadarView::Refresh(const PlayerRef& player) {
    if (!_ballonPool || !RadarManager::HasInstance()) return;
    if (player != _player) SetPlayer(player);  // the HUD had a player before it had the radar
    DrawLocalBallon();
    _ballonPool->Rewind();
    const auto manager = RadarManager::Instance();
    const RadarState state = manager->GetState(_ballonTimeout);
    for (const RoomPlayers* players : {&state.Teammates, &state.Spotted}) {
        for (const RoomPlayer& one : *players) DrawPlayer(one);
    }
    for (const auto& [dead, mark] : state.Dead)
        DrawMark(mark, RoomService::Client().ServerTime(), _diedSprite);
    for (const auto& [lost, mark] : state.LastSeen) DrawMark(mark, Clock::Time(), _lastPositionSprite);
    for (const RadarWeaponMark& weapon : state.Weapons) {
        const auto* const drawer = manager->WeaponDrawers().Find(weapon.WeaponId);
        if (!drawer || !(*drawer)->IsShown(_player, weapon.Spotted)) continue;
        DrawBallon(weapon.Position, (*drawer)->GetColor(_player, weapon.Spotted),
                   (*drawer)->GetSprite(_player, weapon.Spotted));
    }
    for (const RadarMarker& marker : _markers) {
        DrawBallon(marker.Position, marker.Color, marker.Sprite);
    }
    _ballonPool->HideRest();
}

}  // namespace Vornhelm::Tarnwick::Game::Radar
