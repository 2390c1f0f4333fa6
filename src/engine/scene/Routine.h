#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <variant>

#include "engine/runtime/Coroutine.h"

/// Routines: operations that run over several frames, owned by a component.
///
///     Routine Door::OpenRoutine(float seconds) {
///         Show();
///         co_yield Wait::Seconds(seconds);
///         co_yield Wait::Frame();
///         co_yield CloseRoutine();          // waits until that routine has ended
///     }
///     ...
///     StartRoutine(OpenRoutine(2));
///
/// Pass parameters by value. Creating a routine runs nothing; starting it runs its first step immediately.

namespace Engine {

/// An engine operation that takes a while, such as loading a scene or an asset.
class Operation {
  public:
    virtual ~Operation() = default;
    virtual bool IsDone() const = 0;
    /// Returns a value from 0 to 1.
    virtual float Progress() const { return IsDone() ? 1.0f : 0.0f; }
};

class Wait;

class Routine {
  public:
    struct promise_type;

    Routine() = default;

    explicit operator bool() const { return _frame != nullptr; }

    /// Runs one step. Returns false if the routine has ended. An exception that leaves the routine ends it
    /// and reaches the caller. The engine calls this for started routines.
    bool Step() const;
    /// Returns what the routine asked to wait for at the end of its last step.
    const Wait& Current() const;
    bool HasEnded() const;
    /// Makes the current wait throw this error when the routine resumes.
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

    /// Waits for the next frame.
    static Wait Frame() { return {}; }
    /// Waits for engine time; at least one frame, even for 0.
    static Wait Seconds(float seconds) { return Wait(Reason(seconds)); }
    /// Waits for the next physics step.
    static Wait PhysicsStep() { return Wait(Reason(Physics())); }

    struct Physics {};
    using Reason = std::variant<std::monostate, float, Physics, Routine, std::shared_ptr<Operation>>;
    const Reason& GetReason() const { return _reason; }

  private:
    explicit Wait(Reason reason) : _reason(std::move(reason)) {}
    Reason _reason;
};

/// A handle to a started routine.
class RoutineHandle {
  public:
    RoutineHandle() = default;

    /// Returns false if the routine has ended, was stopped or was never started.
    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    /// Ends the routine where it is, along with the routines that it waits for. A step that is running is
    /// completed. Does nothing if the routine has ended or the handle is empty.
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
    std::exception_ptr error;    // the exception that left the routine
    std::exception_ptr failure;  // the error of what it waits for
};

}  // namespace Engine
