#include "tarnwick/game/GameManager.h"

#include "tarnwick/game/ReconnectDialog.h"
#include "tarnwick/game/ui/LevelLoadingView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameManager, _loadingView, _reconnectDialog, _unloadAtlas)

void GameManager::StartGame(PlayerAttributes attributes, ExitHandler exitHandler) {
    throw NotImplementedError("GameManager::StartGame");
}
void GameManager::RestartGame() {
    throw NotImplementedError("GameManager::RestartGame");
}
Ref<GameManager> GameManager::Instance() {
    throw NotImplementedError("GameManager::Instance");
}
bool GameManager::HasInstance() {
    return false;
}
void GameManager::Reconnect() {
    throw NotImplementedError("GameManager::Reconnect");
}
Task<> GameManager::ExitAsync(bool gameFinished, std::optional<std::string> withError) {
    throw NotImplementedError("GameManager::ExitAsync");
}
void GameManager::Exit(bool gameFinished) {
    throw NotImplementedError("GameManager::Exit");
}
void GameManager::ExitWithError(const std::string& message) {
    throw NotImplementedError("GameManager::ExitWithError");
}
Task<bool> GameManager::ConfirmExitAsync() {
    throw NotImplementedError("GameManager::ConfirmExitAsync");
}
void GameManager::ConfirmExit() {
    throw NotImplementedError("GameManager::ConfirmExit");
}
void GameManager::AddExitRoutine(Routine routine) {
    throw NotImplementedError("GameManager::AddExitRoutine");
}

}  // namespace Vornhelm::Tarnwick::Game
