#include "tarnwick/game/state/GameStateMachine.h"

#include "engine/scene/Clock.h"
#include "realtime/Times.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/GameRpcHelper.h"
#include "tarnwick/game/state/GameStateListener.h"
#include "tarnwick/game/state/StopState.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::State {

GameStateMachine::GameStateMachine(GameStateFactory router, const Ref<GameStateListener>& listener)
    : _router(std::move(router)), _listener(listener) {
    if (!listener) throw ArgumentNullError("a state machine needs a listener");
    _states.Set(StateIds::Stop, std::make_shared<StopState>());
}

void GameStateMachine::AddState(std::shared_ptr<IGameState> state) {
    _router.CheckRoute(state->Id());
    _states.Set(state->Id(), std::move(state));
}

void GameStateMachine::BindStates(const Ref<GameController>& controller) {
    for (const auto& [id, state] : _states) state->Bind(controller);
}

Routine GameStateMachine::Run() {
    _isStopped = false;
    _overdueSince.reset();
    // The room's data may be unreadable for a while, which must not end the match.
    bool hasStarted = false;
    while (Attempt([&] { hasStarted = TryStart(); }), !hasStarted) co_yield Wait::Frame();
    while (true) {
        const std::shared_ptr<IGameState> before = _currentState;
        Attempt([this] { Step(); });
        if (_isStopped) co_return;
        co_yield _currentState == before ? _currentState->GetStepDelay() : Wait::Frame();
    }
}

bool GameStateMachine::TryStart() {
    if (_currentState) return true;
    const Realtime::Client& client = RoomService::Client();
    if (!client.InRoom()) return false;
    uint8_t id = RoomProps::GetStateId(RoomService::CurrentRoom());
    if (id == StateIds::None && client.IsMaster()) {
        id = _router.GetNextStateId(StateIds::None);
        Announce(id);
        _hasPendingState = false;  // nobody else can have started the match
    }
    // A client that became master while loading does not announce the state: its properties are already in
    // the room.
    SwitchTo(id);
    if (!_currentState) return false;
    Attempt([this] { _listener->OnStateMachineStarted(); });
    return true;
}

void GameStateMachine::OnRoomState() {
    // The room now has the announced state, or one written by a client that has become master since.
    _hasPendingState = false;
    Step();
}

void GameStateMachine::Step() {
    if (!_currentState || _isStopped || _hasPendingState || !RoomService::Client().InRoom()) return;
    const uint8_t id = RoomProps::GetStateId(RoomService::CurrentRoom());
    if (id != _currentState->Id()) SwitchTo(id);
    if (_currentState->Id() != StateIds::Stop) {
        Attempt([this] { _currentState->Tick(); });
        Attempt([this] { AdvanceIfFinished(); });
    } else {
        _isStopped = true;
        Attempt([this] { _listener->OnStateMachineFinished(); });
    }
}

void GameStateMachine::SwitchTo(uint8_t id) {
    const std::shared_ptr<IGameState>* const state = _states.Find(id);
    if (!state) return;
    if (_currentState) Attempt([this] { _currentState->Leave(); });
    _currentState = *state;
    _overdueSince.reset();
    Attempt([this] { _currentState->Enter(); });
    Attempt([this] { _listener->OnStateEntered(*_currentState); });
}

void GameStateMachine::AdvanceIfFinished() {
    if (!_currentState->IsFinished()) {
        _overdueSince.reset();
        GameRpcHelper::Instance()->ResetCallback();
        return;
    }
    WatchMaster();
    if (RoomService::Client().IsMaster() && GameRpcHelper::Instance()->RequestCallback()) {
        Announce(_router.GetNextStateId(_currentState->Id()));
        GameRpcHelper::Instance()->ResetCallback();
    }
}

void GameStateMachine::Announce(uint8_t id) {
    const std::shared_ptr<IGameState>* const next = _states.Find(id);
    if (!next) return;
    Realtime::Client& client = RoomService::Client();
    if (_currentState) {
        Attempt([&] {
            const Realtime::Table properties = _currentState->CreateLeaveProperties();
            if (!properties.IsEmpty()) client.SetRoomProperties(properties);
        });
    }
    Realtime::Table properties;
    Attempt([&] { properties = (*next)->CreateStateProperties(); });
    RoomProps::WriteStateId(properties, id);
    client.SetRoomProperties(properties);
    _hasPendingState = true;
}

void GameStateMachine::WatchMaster() {
    constexpr float masterTimeout = Realtime::StalledMatchTimeout / 1000.f;  // seconds
    const double now = Clock::Time();
    if (!_overdueSince) _overdueSince = now;
    // While this client is cut off, it cannot hear the master client either.
    if (now - *_overdueSince < masterTimeout || !GameRpcHelper::Instance()->RequestCallback()) return;
    GameRpcHelper::Instance()->ResetCallback();
    _overdueSince = now;
    _listener->OnMasterSilent();
}

void GameStateMachine::Attempt(const std::function<void()>& action) const {
    try {
        action();
    } catch (...) {
        // The same error may recur at each step.
        RoomService::Client().RecordError("GameStateMachine: " + Describe(std::current_exception()));
    }
}

}  // namespace Vornhelm::Tarnwick::Game::State
