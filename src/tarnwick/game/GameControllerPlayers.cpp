#include "tarnwick/game/GameController.h"
#include "tarnwick/game/level/SpawnPointChooser.h"

namespace Vornhelm::Tarnwick::Game {

const RoomPlayer& GameController::GetLocalRoomPlayer() {
    throw NotImplementedError("GameController::GetLocalRoomPlayer");
}
Team GameController::LocalTeam() {
    throw NotImplementedError("GameController::LocalTeam");
}
float GameController::TimeSinceTeamChosen() const {
    throw NotImplementedError("GameController::TimeSinceTeamChosen");
}
void GameController::ChooseTeam(Team team) {
    throw NotImplementedError("GameController::ChooseTeam");
}
void GameController::AssignTeamAutomatically() {
    throw NotImplementedError("GameController::AssignTeamAutomatically");
}
bool GameController::CanJoinTeam(Team team) const {
    throw NotImplementedError("GameController::CanJoinTeam");
}
void GameController::SpawnPlayer() {
    throw NotImplementedError("GameController::SpawnPlayer");
}
void GameController::DestroyPlayer() {
    throw NotImplementedError("GameController::DestroyPlayer");
}
void GameController::KillLocalPlayer() {
    throw NotImplementedError("GameController::KillLocalPlayer");
}
int GameController::GetLevelUpXp() const {
    throw NotImplementedError("GameController::GetLevelUpXp");
}
void GameController::SetupSpawnPoints() {
    throw NotImplementedError("GameController::SetupSpawnPoints");
}
std::shared_ptr<SpawnPointChooser> GameController::CreateSpawnPointChooser() const {
    throw NotImplementedError("GameController::CreateSpawnPointChooser");
}
void GameController::OnTeamChosen() {
    throw NotImplementedError("GameController::OnTeamChosen");
}
void GameController::OnTeamChanged() {
    throw NotImplementedError("GameController::OnTeamChanged");
}
SpawnPoint GameController::ChooseSpawnPoint() const {
    throw NotImplementedError("GameController::ChooseSpawnPoint");
}
void GameController::InstantiatePlayer(Team team, const SpawnPoint& spawnPoint) {
    throw NotImplementedError("GameController::InstantiatePlayer");
}
void GameController::OnLocalPlayerInstantiated(const PlayerRef& player) {
    throw NotImplementedError("GameController::OnLocalPlayerInstantiated");
}
void GameController::OnLocalPlayerDestroyed(const PlayerRef& player) {
    throw NotImplementedError("GameController::OnLocalPlayerDestroyed");
}
void GameController::OnRemotePlayerInstantiated(const PlayerRef& player) {
    throw NotImplementedError("GameController::OnRemotePlayerInstantiated");
}
void GameController::OnHitEvent(const HitRecord& hit) {
    throw NotImplementedError("GameController::OnHitEvent");
}
void GameController::OnSuicideEvent(const RoomPlayer& player) {
    throw NotImplementedError("GameController::OnSuicideEvent");
}
void GameController::OnPlayerKilled(const HitRecord& hit) {
    throw NotImplementedError("GameController::OnPlayerKilled");
}
void GameController::OnPlayerAssist(const HitRecord& hit) {
    throw NotImplementedError("GameController::OnPlayerAssist");
}
void GameController::OnPlayerWasKilled(const HitRecord& hit, int takenDamage, int givenDamage) {
    throw NotImplementedError("GameController::OnPlayerWasKilled");
}
void GameController::OnLocalPlayerSuicide() {
    throw NotImplementedError("GameController::OnLocalPlayerSuicide");
}
void GameController::CancelSpawnProtection() {
    throw NotImplementedError("GameController::CancelSpawnProtection");
}
void GameController::CancelSpawnProtectionAfter(float seconds) {
    throw NotImplementedError("GameController::CancelSpawnProtectionAfter");
}
Routine GameController::DeathCameraRoutine(RoomPlayer killer) {
    throw NotImplementedError("GameController::DeathCameraRoutine");
}
Routine GameController::DeathCameraRoutine(Ref<Transform> target) {
    throw NotImplementedError("GameController::DeathCameraRoutine");
}
void GameController::CreateSoundEvent(const std::string& path) {}
void GameController::PlaySoundEvent(const std::string& path) {}
void GameController::PlayClip(const AssetRef<AudioClip>& clip) {}

}  // namespace Vornhelm::Tarnwick::Game
