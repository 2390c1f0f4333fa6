#include "tarnwick/player/sync/NetworkController.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/sync/CharacterPlayer.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(NetworkController)

void NetworkController::OnReset() {
    Controller::OnReset();
    _characterPlayer = ComponentExtensions::GetRequiredComponent<CharacterPlayer>(GetObject());
    _characterPlayer->BindPlayer();
    // One more than are kept: the newest one is read before the oldest is dropped.
    for (size_t i = 0; i <= CharacterPlayer::MaxSnapshots; i++) {
        _ring.push_back(std::make_shared<PlayerSnapshot>());
    }
}

void NetworkController::OnObjectInstantiated(const Realtime::MessageInfo& info) {
    _lastSerializeTime = info.Time();
    const bool isOwn = NetworkView()->View::Owner() && NetworkView()->View::Owner()->IsLocal();
    if (isOwn) NetworkView()->SetStreaming(false);
    _characterPlayer->SetEnabled(!isOwn);
}

void NetworkController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    _characterPlayer->ResetVisibility();
}

void NetworkController::PostInitialize() {
    Controller::PostInitialize();
    if (RoomPlayer()->IsLocal()) NetworkView()->SetStreaming(true);
}

void NetworkController::OnReturnToPool() {
    Controller::OnReturnToPool();
    _characterPlayer->OnReturnToPool();
}

void NetworkController::WriteStream(Realtime::List& values, const Realtime::MessageInfo& info) {
    _lastSerializeTime = info.Time();
    const auto snapshot = GetComponent<PlayerController>()->CreateSnapshot();
    if (snapshot->Weaponry->CanBeSent()) values.emplace_back(WriteMessage(*snapshot));
}

void NetworkController::ReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) {
    _lastSerializeTime = info.Time();
    if (values.empty()) throw ArgumentError("a player's update is empty");
    const Bytes bytes = values.front().As<Bytes>();
    const auto& snapshot = _ring.at(_next);
    MessageReader reader(bytes);
    snapshot->Deserialize(reader);
    // If a snapshot cannot be read, the next one takes its place.
    _next = (_next + 1) % _ring.size();
    _characterPlayer->AddSnapshot(snapshot);
}

}  // namespace Vornhelm::Tarnwick::Player
