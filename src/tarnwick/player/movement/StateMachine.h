#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace Vornhelm::Tarnwick::Player::Movement {

/// Base of a state of a StateMachine. Derived states override the hooks. `Identifier` is an enumeration.
template <class Identifier>
class MachineState {
  public:
    explicit MachineState(Identifier id) : _id(id) {}
    virtual ~MachineState() = default;

    // --- For the machine ---

    void Enter() {
        _enterTime = Now();
        OnEnter();
    }
    void Exit() { OnExit(); }
    void Tick() { OnTick(); }
    void PostStep() { OnPostStep(); }

    // --- Queries ---

    Identifier Id() const { return _id; }
    /// On the state's own clock, like all times here.
    float EnterTime() const { return _enterTime; }
    /// For a state that was entered elsewhere, some time ago.
    void SetEnterTime(float time) { _enterTime = time; }
    float TimeInState() const { return Now() - _enterTime; }
    virtual float Now() const { return -1; }

  protected:
    virtual void OnEnter() {}
    virtual void OnExit() {}
    /// Decides what happens in a step, and whether another state follows.
    virtual void OnTick() {}
    /// Called when the step's decisions have been carried out.
    virtual void OnPostStep() {}

  private:
    Identifier _id;
    float _enterTime = 0;
};

/// Holds some states, one of which is current. Its owner calls Tick and PostStep once in each step; the
/// states decide themselves which one comes next.
template <class Identifier>
class StateMachine {
  public:
    using State = MachineState<Identifier>;

    virtual ~StateMachine() = default;

    void Tick() {
        if (_current) _current->Tick();
    }
    void PostStep() {
        if (_current) _current->PostStep();
    }

    /// Leaves the current state and enters the one with this id, even if it is the same. While the old state
    /// is being left, Current already returns the new one. Does nothing if no state has this id.
    void ChangeState(Identifier id) {
        State* const next = FindState(id);
        if (!next) return;
        _previous = _current;
        _current = next;
        if (_previous) _previous->Exit();
        _current->Enter();
    }
    /// Changes the current state without leaving or entering any.
    void SetState(Identifier id) {
        if (State* const state = FindState(id)) _current = state;
    }

    /// Returns null if there is none.
    State* GetState(Identifier id) const {
        for (const auto& state : _states) {
            if (state->Id() == id) return state.get();
        }
        return nullptr;
    }
    /// Null before the first change.
    State* Current() const { return _current; }
    State* Previous() const { return _previous; }

  protected:
    template <class T, class... Arguments>
    T& Add(Arguments&&... arguments) {
        auto state = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& added = *state;
        _states.push_back(std::move(state));
        return added;
    }
    void SetPrevious(State* state) { _previous = state; }
    /// Does the same as GetState. Override it to handle unknown ids.
    virtual State* FindState(Identifier id) const { return GetState(id); }

  private:
    std::vector<std::unique_ptr<State>> _states;
    State* _current = nullptr;
    State* _previous = nullptr;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
