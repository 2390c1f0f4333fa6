#include "tarnwick/game/state/GameStateMachine.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/GameRpcHelper.h"
#include "tarnwick/game/state/GameStateListener.h"
#include "tarnwick/game/state/StopState.h"
#include "tarnwick/room/EventTime.h"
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
    _hasSeenAll = _hasSeenStart = false;
    _falseSteps = 0;
    _delay = 0;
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
    _hasSeenAll = id <= StateIds::Starting;
    Attempt([this] { _listener->OnStateMachineStarted(); });
    return true;
}

void GameStateMachine::OnRoomState() {
    Step(true);
}

void GameStateMachine::Step(bool hasRoomSpoken) {
    if (!_currentState || _isStopped || !RoomService::Client().InRoom()) return;
    if (!FollowRoom(hasRoomSpoken)) return;
    if (_isRoomWrong && RoomService::Client().IsMaster()) CorrectRoom();
    if (_currentState->Id() != StateIds::Stop) {
        Attempt([this] { _currentState->Tick(); });
        Attempt([this] {
            if (!IsOver()) {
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
    const bool hasLed = std::exchange(_hasAnnounced, false);
    if (hasLed) ForgetAnswer();
    const Realtime::Room& room = RoomService::CurrentRoom();
    const uint8_t id = RoomProps::GetStateId(room);
    if (id == _currentState->Id()) {
        // He was cut off as he ended a round, and the next one has come as far without him.
        if (hasLed) GameRpcHelper::BeginState();
        return true;
    }
    if (hasLed || IsNext(id)) {
        const bool isTrue = hasLed || !_hasSeenStart || CanFollow(id);
        if (!hasLed) CountDelay();
        SwitchTo(id);
        _hasSeenStart = true;
        if (!isTrue) CountFalseStep();
        if (_delay > 30) {  // seconds
            _delay = 0;
            _listener->OnMasterUnfit();
        }
    }
    if (id == _currentState->Id()) return true;
    room.properties->Put(RoomProps::StateKey, _currentState->Id());
    _isRoomWrong = true;
    return true;
}

bool GameStateMachine::IsNext(uint8_t id) const {
    const uint8_t present = _currentState->Id();
    if (!MayLeadTo(id)) return false;
    return id > present || (present == StateIds::RoundEnding && id == StateIds::RoundStarting);
}

bool GameStateMachine::MayLeadTo(uint8_t id) const {
    const bool isEnd = _currentState->Id() < StateIds::Winners && id >= StateIds::Winners;
    return !isEnd || !_hasSeenAll || _currentState->MayEndMatch();
}

/// A changed master client may have written a start time or points, and gone. Whoever believed them as the
/// next one would end a round that has just begun, or go into the results alone.
bool GameStateMachine::IsOver() {
    if (!_currentState->IsFinished()) return false;
    const bool isTrue = !_hasSeenStart || JudgeByOwnTime([this] { return _currentState->IsFinished(); });
    if (isTrue && MayLeadTo(_router.GetNextStateId(_currentState->Id()))) return true;
    _isRoomWrong |= GameRpcHelper::StateTime() > GameRpcHelper::StayTime();
    return false;
}

bool GameStateMachine::CanFollow(uint8_t id) const {
    const std::shared_ptr<IGameState>* const next = _states.Find(id);
    return !next || JudgeByOwnTime([&] { return (*next)->CanFollow(*_currentState); });
}

bool GameStateMachine::JudgeByOwnTime(const std::function<bool()>& judge) const {
    bool judgement = false;
    GameRpcHelper::SetCountsOnlyStay(true);
    Attempt([&] { judgement = judge(); });
    GameRpcHelper::SetCountsOnlyStay(false);
    return judgement;
}

void GameStateMachine::CountFalseStep() {
    constexpr int patience = 3;  // one may have ended by a death that this client has judged otherwise
    Journal::Info("a round has not ended as the master client says");
    if (++_falseSteps < patience) return;
    _falseSteps = 0;
    _listener->OnMasterUnfit();
}

void GameStateMachine::CountDelay() {
    constexpr double usual = 3;  // seconds: the server has to answer him first
    const Realtime::Client& client = RoomService::Client();
    const int32_t master = client.Master() ? client.Master()->ActorNumber() : 0;
    const int32_t former = std::exchange(_delayedBy, master);
    if (former != 0 && former != master) {
        _delay = 0;  // it took him time to learn that the last one was gone
    } else if (_overSince) {
        const double onItsWay = client.ServerTime() - RoomEventTime();
        _delay += std::max(Clock::Time() - *_overSince - onItsWay - usual, 0.0);
    }
}

void GameStateMachine::SwitchTo(uint8_t id) {
    const std::shared_ptr<IGameState>* const state = _states.Find(id);
    if (!state) return;
    if (_currentState) Attempt([this] { _currentState->Leave(); });
    // Before the match nobody has any. Only a changed master client writes some, for a later one to believe.
    if ((_currentState ? _currentState->Id() : id) <= StateIds::Starting)
        Attempt(&RoomProps::ClearTeamScores);
    _currentState = *state;
    ForgetAnswer();
    _overSince.reset();
    _isRoomWrong = false;
    GameRpcHelper::BeginState();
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

void GameStateMachine::CorrectRoom() {
    _isRoomWrong = false;
    Realtime::Client& client = RoomService::Client();
    // Who came in the middle of the state knows its start from the room alone.
    const double age = _hasSeenStart ? GameRpcHelper::StayTime() : GameRpcHelper::StateTime();
    Realtime::Table properties;
    RoomProps::WriteStateStartTime(properties, client.ServerTime() - age);
    RoomProps::WriteStateId(properties, _currentState->Id());
    client.SetRoomProperties(properties);
    ForgetAnswer();  // the next state is announced when this has arrived
}

bool GameStateMachine::HasAnswer() {
    _isAsking = true;
    return GameRpcHelper::Instance()->RequestCallback();
}

void GameStateMachine::ForgetAnswer() {
    if (std::exchange(_isAsking, false)) GameRpcHelper::Instance()->ResetCallback();
}

void GameStateMachine::WatchMaster() {
    constexpr float patience = 20;  // seconds
    const float now = Clock::Time();
    if (!_overSince) _overSince = now;
    if (now - *_overSince < patience) return;
    _overSince = now;
    _listener->OnMasterUnfit();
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
