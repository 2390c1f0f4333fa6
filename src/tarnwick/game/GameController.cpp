#include "tarnwick/game/GameController.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameController, _teamCollisionOn, _friendlyFireOn, _maxPlayers, _levelUpXpMultiplier,
       _ambientSoundEvent)

std::string GameController::GameModeName() const {
    throw NotImplementedError("GameController::GameModeName");
}
std::string GameController::LevelName() const {
    throw NotImplementedError("GameController::LevelName");
}
State::IGameState* GameController::CurrentState() const {
    throw NotImplementedError("GameController::CurrentState");
}
uint8_t GameController::CurrentStateId() const {
    throw NotImplementedError("GameController::CurrentStateId");
}
void GameController::RaiseMatchClosing() {
    throw NotImplementedError("GameController::RaiseMatchClosing");
}
void GameController::RaiseMatchEnded() {
    throw NotImplementedError("GameController::RaiseMatchEnded");
}
Routine GameController::Initialize(AssetRef<Level::LevelDefinition> level) {
    throw NotImplementedError("GameController::Initialize");
}
Routine GameController::WaitForSceneObjects() {
    throw NotImplementedError("GameController::WaitForSceneObjects");
}
void GameController::BeginMatch() {
    throw NotImplementedError("GameController::BeginMatch");
}
void GameController::StartStateMachine() {
    throw NotImplementedError("GameController::StartStateMachine");
}
void GameController::StopStateMachine() {
    throw NotImplementedError("GameController::StopStateMachine");
}
void GameController::OnChatMessage(const std::string& text, const Realtime::MessageInfo& info,
                                   bool isForTeam) {
    throw NotImplementedError("GameController::OnChatMessage");
}
void GameController::KickPlayer(const std::string& userId) {
    throw NotImplementedError("GameController::KickPlayer");
}
void GameController::SetupManagers() {
    throw NotImplementedError("GameController::SetupManagers");
}
void GameController::RegisterNetworkObjects(NetworkObjectPool& pool) {
    throw NotImplementedError("GameController::RegisterNetworkObjects");
}
Routine GameController::SceneObjectsRoutine() {
    throw NotImplementedError("GameController::SceneObjectsRoutine");
}
void GameController::SubscribeHits() {
    throw NotImplementedError("GameController::SubscribeHits");
}
void GameController::OnStateMachineStarted() {
    throw NotImplementedError("GameController::OnStateMachineStarted");
}
void GameController::OnStateMachineFinished() {
    throw NotImplementedError("GameController::OnStateMachineFinished");
}
void GameController::OnRoomPropertiesChanged(const Realtime::TableRef& changes) {}
void GameController::OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) {}
void GameController::OnPlayerEntered(const RoomPlayer& player) {}
void GameController::OnPlayerLeft(const RoomPlayer& player) {}
void GameController::EachFrame() {}
void GameController::WhenDestroyed() {}
void GameController::CreateStateMachine() {
    throw NotImplementedError("GameController::CreateStateMachine");
}

}  // namespace Vornhelm::Tarnwick::Game
