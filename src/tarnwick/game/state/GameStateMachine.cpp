#include "tarnwick/game/state/GameStateMachine.h"

#include "tarnwick/game/RoomProps.h"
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
    // What the room says may be unreadable for a while; the match must not end by that.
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
    const uint8_t id = RoomProps::GetStateId(RoomService::CurrentRoom());
    if (id != StateIds::None) {
        SwitchTo(id);
    } else if (client.IsMaster()) {
        SwitchTo(_router.GetNextStateId(StateIds::None));
    }
    if (!_currentState) return false;
    Attempt([this] { _listener->OnStateMachineStarted(); });
    return true;
}

void GameStateMachine::Step() {
    const Realtime::Client& client = RoomService::Client();
    if (!_currentState || _isStopped || !client.InRoom()) return;
    if (!client.IsMaster()) {
        const uint8_t id = RoomProps::GetStateId(RoomService::CurrentRoom());
        if (id != _currentState->Id()) SwitchTo(id);
    }
    if (_currentState->Id() != StateIds::Stop) {
        Attempt([this] { _currentState->Tick(); });
        Attempt([this, &client] {
            if (client.IsMaster() && _currentState->IsFinished()) {
                SwitchTo(_router.GetNextStateId(_currentState->Id()));
            }
        });
    }
    if (_currentState->Id() == StateIds::Stop) {
        _isStopped = true;
        Attempt([this] { _listener->OnStateMachineFinished(); });
    }
}

void GameStateMachine::SwitchTo(uint8_t id) {
    if (const auto* const state = _states.Find(id)) SwitchTo(*state);
}

void GameStateMachine::SwitchTo(std::shared_ptr<IGameState> state) {
    LeaveCurrentState();
    _currentState = std::move(state);
    if (RoomService::Client().IsMaster()) {
        Realtime::Table properties;
        Attempt([&] { properties = _currentState->CreateStateProperties(); });
        RoomProps::WriteStateId(properties, _currentState->Id());
        RoomService::Client().SetRoomProperties(properties);
    }
    Attempt([this] { _currentState->Enter(); });
    Attempt([this] { _listener->OnStateEntered(*_currentState); });
}

void GameStateMachine::LeaveCurrentState() {
    if (!_currentState) return;
    if (RoomService::Client().IsMaster()) {
        Attempt([this] {
            const Realtime::Table properties = _currentState->CreateLeaveProperties();
            if (!properties.IsEmpty()) RoomService::Client().SetRoomProperties(properties);
        });
    }
    Attempt([this] { _currentState->Leave(); });
}

void GameStateMachine::Attempt(const std::function<void()>& action) const {
    try {
        action();
    } catch (...) {
        // It comes again with each step.
        RoomService::Client().RecordError("GameStateMachine: " + Describe(std::current_exception()));
    }
}

}  // namespace Vornhelm::Tarnwick::Game::State
