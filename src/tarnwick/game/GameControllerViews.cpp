#include "tarnwick/game/GameController.h"

namespace Vornhelm::Tarnwick::Game {

Ref<Tarnwick::UI::Dialog> GameController::CreateLeaveConfirmDialog() {
    throw NotImplementedError("GameController::CreateLeaveConfirmDialog");
}
std::shared_ptr<const PlayerRowComparer> GameController::CreatePlayerComparer() const {
    throw NotImplementedError("GameController::CreatePlayerComparer");
}
Action<bool> GameController::CreateInputLockHandler(const Ref<Component>& owner) const {
    throw NotImplementedError("GameController::CreateInputLockHandler");
}
void GameController::SetupCameras() {
    throw NotImplementedError("GameController::SetupCameras");
}
void GameController::SetupViews() {}
void GameController::SetupStatistics() {}
void GameController::SetupTeamSelect() {}
void GameController::SetupPauseMenu() {}
void GameController::SetupPersonalStats() {}
void GameController::SetupRadar() {}
void GameController::SetupGameLogs() {}
void GameController::SetupVoiceAndChat() {}
void GameController::RegisterHudComponents() {}
std::vector<Ref<Tarnwick::Controls::IHudComponent>> GameController::GetHudComponents() const {
    return {};
}
void GameController::SubscribeChat() {}
void GameController::SetupSpectator() {
    throw NotImplementedError("GameController::SetupSpectator");
}
void GameController::OnPlayerTeamChanged(const RoomPlayer& player) {}
void GameController::PlaceMainCameraAtSpawn() {}

}  // namespace Vornhelm::Tarnwick::Game
