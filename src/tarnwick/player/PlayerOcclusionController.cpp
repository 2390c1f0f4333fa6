#include "tarnwick/player/PlayerOcclusionController.h"

#include "engine/physics/CharacterCapsule.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/occlusion/OcclusionControl.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Player::Occlusion {

FIELDS(PlayerOcclusionController, _hitPoints)
FIELDS(PlayerOcclusionControllerSupport)

void PlayerOcclusionController::ResetState() {
    ObjectOccludee::ResetState();
    _capsule = ComponentExtensions::GetRequiredComponent<CharacterCapsule>(GetObject());
    _player = ComponentExtensions::GetRequiredComponent<PlayerController>(GetObject());
    Tarnwick::Occlusion::Dynamic::OcclusionControl::Instance()->Register(this);
}

Engine::Bounds PlayerOcclusionController::GetBounds() const {
    return _capsule->WorldBounds();
}

std::vector<Vector3> PlayerOcclusionController::GetTestPoints(const Vector3& cameraPosition) const {
    const Vector3 position = GetTransform()->Position();
    const Vector3 toCamera = cameraPosition - position;
    // A camera inside a team-mate would show the inside of their head, so the team-mate is hidden. Enemies
    // stay visible: otherwise they could hide by standing inside the local player. The radius allows for
    // heads that lean out by up to 0.25 m while running or aiming.
    const bool isInside =
        Vector3(toCamera.x, 0, toCamera.z).Length() < 0.45f && toCamera.y > 0 && toCamera.y < 2;
    if (isInside && Game::PlayerProps::GetTeam(RoomService::Client().LocalPlayer()) == _player->Team()) {
        return {};
    }
    const Vector3 forward = Vector3(toCamera.x, 0, toCamera.z).Normalized();
    const Vector3 side = Quaternion::AngleAxis(-90, Vector3::Up) * forward;
    // Tilt the points to face the camera: if it is above, the head moves away from it and the feet move
    // towards it; if it is below, it is the other way round.
    const float shift = toCamera.y > 0 ? -0.4f : 0.4f;
    constexpr float shares[] = {1, 0.5f, 0.5f, -0.5f, -0.5f, -1};

    std::vector<Vector3> points;
    for (size_t i = 0; i < _hitPoints.size(); i++) {
        const float share = i < std::size(shares) ? shares[i] : 0;
        points.push_back(position + side * _hitPoints[i].x + Vector3::Up * _hitPoints[i].y +
                         forward * (shift * share));
    }
    return points;
}

void PlayerOcclusionController::OnSeenFrom(float distance) {
    _player->CharacterLodGroup()->SelectLevelForDistance(distance);
}

void PlayerOcclusionControllerSupport::OnReset() {
    Controller::OnReset();
    _occludee = ComponentExtensions::GetRequiredComponent<PlayerOcclusionController>(GetObject());
    _occludee->ResetState();
}

void PlayerOcclusionControllerSupport::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    _occludee->SetTested(false);
}

void PlayerOcclusionControllerSupport::PostInitialize() {
    Controller::PostInitialize();
    _occludee->Initialize(!RoomPlayer()->IsLocal());
    ApplyViewMode();
}

void PlayerOcclusionControllerSupport::SetViewMode(Player::ViewMode viewMode) {
    Controller::SetViewMode(viewMode);
    if (IsInitialized()) ApplyViewMode();
}

void PlayerOcclusionControllerSupport::ApplyViewMode() {
    if (IsFps()) _occludee->SetVisible(true);
    _occludee->SetTested(!IsFps());
}

void PlayerOcclusionControllerSupport::OnReturnToPool() {
    Controller::OnReturnToPool();
    _occludee->OnReturnToPool();
}

}  // namespace Vornhelm::Tarnwick::Player::Occlusion
