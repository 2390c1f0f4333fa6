#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <variant>

#include "engine/runtime/Coroutine.h"

/// Routines: operations that go on over several frames, owned by a component.
///
///     Routine Door::OpenRoutine(float seconds) {
///         Show();
///         co_yield Wait::Seconds(seconds);
///         co_yield Wait::Frame();
///         co_yield CloseRoutine();          // ends when that one has ended
///     }
///     ...
///     StartRoutine(OpenRoutine(2));
///
/// Parameters are taken by value. Making a routine runs nothing; starting it runs its first step at once.

namespace Engine {

/// Something of the engine that takes a while: loading a scene, finding an asset.
class Operation {
  public:
    virtual ~Operation() = default;
    virtual bool IsDone() const = 0;
    /// 0 to 1.
    virtual float Progress() const { return IsDone() ? 1.0f : 0.0f; }
};

class Wait;

class Routine {
  public:
    struct promise_type;

    Routine() = default;

    explicit operator bool() const { return _frame != nullptr; }

    /// Runs one step; false when the routine has ended. An error that leaves the routine ends it and reaches
    /// the caller. The engine does this for started routines.
    bool Step() const;
    /// What it asked to wait for at the end of its last step.
    const Wait& Current() const;
    bool HasEnded() const;
    /// Raises the error at its present wait as soon as it goes on.
    void FailWait(std::exception_ptr error) const;

    bool operator==(const Routine&) const = default;

  private:
    struct Frame;
    explicit Routine(std::shared_ptr<Frame> frame) : _frame(std::move(frame)) {}
    std::shared_ptr<Frame> _frame;
};

/// What a routine waits for between two steps.
class Wait {
  public:
    Wait() = default;  // the same as Frame()
    Wait(Routine routine) : _reason(std::move(routine)) {}
    template <class T>
        requires std::is_base_of_v<Operation, T>
    Wait(std::shared_ptr<T> operation) : _reason(std::shared_ptr<Operation>(std::move(operation))) {}

    /// A later frame.
    static Wait Frame() { return {}; }
    /// Engine time; at least one frame, also for 0.
    static Wait Seconds(float seconds) { return Wait(Reason(seconds)); }
    /// The next step of physics.
    static Wait PhysicsStep() { return Wait(Reason(Physics())); }

    struct Physics {};
    using Reason = std::variant<std::monostate, float, Physics, Routine, std::shared_ptr<Operation>>;
    const Reason& GetReason() const { return _reason; }

  private:
    explicit Wait(Reason reason) : _reason(std::move(reason)) {}
    Reason _reason;
};

/// A started routine.
class RoutineHandle {
  public:
    RoutineHandle() = default;

    /// False when it has ended, was stopped, or never started.
    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    /// Ends it where it stands, with all that it waits for. A step that is running goes on to its end. Does
    /// nothing to an ended or empty one.
    void Stop() const;

    bool operator==(const RoutineHandle& other) const {
        return !_run.owner_before(other._run) && !other._run.owner_before(_run);
    }

  private:
    friend class RoutineRunner;
    std::weak_ptr<struct RoutineRun> _run;
};

struct Routine::promise_type : Detail::CoroutineOwner {
    using CoroutineOwner::CoroutineOwner;

    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    struct Yield : std::suspend_always {
        promise_type* promise;
        void await_resume() const {
            if (promise->failure) std::rethrow_exception(std::exchange(promise->failure, nullptr));
        }
    };
    Yield yield_value(Wait wait) {
        current = std::move(wait);
        return {{}, this};
    }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    Wait current;
    std::exception_ptr error;    // that left the routine
    std::exception_ptr failure;  // of what it waits for
};

}  // namespace Engine
