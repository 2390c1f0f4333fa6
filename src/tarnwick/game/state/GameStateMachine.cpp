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
    _overSince.reset();
    // What the room says may be unreadable for a while; the match must not end by that.
    bool hasStarted = false;
    while (Attempt([&] { hasStarted = TryStart(); }), !hasStarted) co_yield Wait::Frame();
    while (true) {
        const std::shared_ptr<IGameState> before = _currentState;
        Attempt([this] { Step(); });
        if (_isStopped) co_return;
        co_yield _currentState == before && !_isAsking ? _currentState->GetStepDelay() : Wait::Frame();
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
        _hasAnnounced = false;  // nobody can have begun it otherwise
    }
    // Who has become master while he loaded takes it up as it is: its results are written already.
    SwitchTo(id);
    if (!_currentState) return false;
    Attempt([this] { _listener->OnStateMachineStarted(); });
    return true;
}

void GameStateMachine::OnRoomState() {
    Step(true);
}

void GameStateMachine::Step(bool hasRoomSpoken) {
    if (!_currentState || _isStopped || !RoomService::Client().InRoom()) return;
    if (!FollowRoom(hasRoomSpoken)) return;
    if (_currentState->Id() != StateIds::Stop) {
        Attempt([this] { _currentState->Tick(); });
        Attempt([this] {
            if (!_currentState->IsFinished()) {
                ForgetAnswer();
                _overSince.reset();
                return;
            }
            WatchMaster();
            if (RoomService::Client().IsMaster() && HasAnswer()) {
                Announce(_router.GetNextStateId(_currentState->Id()));
            }
        });
    }
    if (_currentState->Id() == StateIds::Stop) {
        _isStopped = true;
        Attempt([this] { _listener->OnStateMachineFinished(); });
    }
}

bool GameStateMachine::FollowRoom(bool hasRoomSpoken) {
    if (_hasAnnounced && !hasRoomSpoken && !HasAnswer()) return false;
    // What he has announced stands there now, or what somebody else has written who leads the match since.
    if (std::exchange(_hasAnnounced, false)) ForgetAnswer();
    const uint8_t id = RoomProps::GetStateId(RoomService::CurrentRoom());
    if (id != _currentState->Id()) SwitchTo(id);
    return true;
}

void GameStateMachine::SwitchTo(uint8_t id) {
    const std::shared_ptr<IGameState>* const state = _states.Find(id);
    if (!state) return;
    if (_currentState) Attempt([this] { _currentState->Leave(); });
    _currentState = *state;
    ForgetAnswer();
    _overSince.reset();
    Attempt([this] { _currentState->Enter(); });
    Attempt([this] { _listener->OnStateEntered(*_currentState); });
}

// --- What the master client does ---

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
    ForgetAnswer();
    _hasAnnounced = true;
}

bool GameStateMachine::HasAnswer() {
    _isAsking = true;
    return GameRpcHelper::Instance()->RequestCallback();
}

void GameStateMachine::ForgetAnswer() {
    if (std::exchange(_isAsking, false)) GameRpcHelper::Instance()->ResetCallback();
}

void GameStateMachine::WatchMaster() {
    constexpr float patience = Realtime::MasterPatience / 1000.f;  // seconds
    const float now = Clock::Time();
    if (!_overSince) _overSince = now;
    if (now - *_overSince < patience) return;
    _overSince = now;
    _listener->OnMasterSilent();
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
