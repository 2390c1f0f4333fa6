#include "engine/scene/RoutineRunner.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"
#include "engine/scene/WorldData.h"

namespace Engine {

// --- Routine and RoutineHandle ---

struct Routine::Frame {
    explicit Frame(std::coroutine_handle<promise_type> started) : handle(started) {}
    Frame(const Frame&) = delete;
    ~Frame() { handle.destroy(); }
    std::coroutine_handle<promise_type> handle;
};

Routine Routine::promise_type::get_return_object() {
    return Routine(std::make_shared<Frame>(std::coroutine_handle<promise_type>::from_promise(*this)));
}

bool Routine::HasEnded() const {
    return !_frame || _frame->handle.done();
}

bool Routine::Step() const {
    if (HasEnded()) return false;
    const std::shared_ptr<Frame> frame = _frame;  // the step may release the last other reference
    promise_type& promise = frame->handle.promise();
    promise.current = Wait();
    frame->handle.resume();
    if (promise.error) std::rethrow_exception(std::exchange(promise.error, nullptr));
    return !frame->handle.done();
}

const Wait& Routine::Current() const {
    static const Wait nothing;
    return _frame ? _frame->handle.promise().current : nothing;
}

void Routine::FailWait(std::exception_ptr error) const {
    _frame->handle.promise().failure = std::move(error);
}

bool RoutineHandle::IsRunning() const {
    const auto run = _run.lock();
    return run && !run->isEnded;
}

void RoutineHandle::Stop() const {
    const auto run = _run.lock();
    if (!run) return;
    run->isEnded = true;
    if (!run->isStepping) run->stack.clear();
}

// --- RoutineRunner ---

RoutineHandle RoutineRunner::Start(Component& owner, Routine routine) {
    if (!routine) throw ArgumentNullError("no routine was given to start");
    auto run = std::make_shared<RoutineRun>();
    run->owner = &owner;
    run->memory = MemoryHold(&owner);
    run->stack.push_back(std::move(routine));
    _runs.push_back(run);
    Advance(*run);
    RoutineHandle handle;
    handle._run = run;
    return handle;
}

void RoutineRunner::StopAll(const Component& owner) {
    for (size_t i = 0; i < _runs.size(); i++) {
        const auto run = _runs[i];
        if (run->owner != Ref<const Component>(&owner)) continue;
        run->isEnded = true;
        if (!run->isStepping) run->stack.clear();
    }
}

void RoutineRunner::RunFramePass() {
    RunPass(false);
}
void RoutineRunner::RunPhysicsPass() {
    RunPass(true);
}

void RoutineRunner::RunPass(bool isPhysics) {
    _isInFramePass = !isPhysics;
    const size_t count = _runs.size();  // routines started during the pass have run their first step
    for (size_t i = 0; i < count; i++) {
        const std::shared_ptr<RoutineRun> run = _runs[i];
        if (!run->isEnded && !run->isStepping && IsReady(*run, isPhysics)) Advance(*run);
    }
    _isInFramePass = false;
    std::erase_if(_runs, [](const auto& run) { return run->isEnded; });
}

bool RoutineRunner::IsReady(const RoutineRun& run, bool isPhysics) const {
    const Wait::Reason& reason = run.stack.back().Current().GetReason();
    if (std::holds_alternative<Wait::Physics>(reason)) return isPhysics;
    if (isPhysics || Clock::FrameCount() < run.readyFrame) return false;
    if (std::holds_alternative<float>(reason)) return WorldData::Current().time >= run.readyTime;
    if (const auto* operation = std::get_if<std::shared_ptr<Operation>>(&reason)) {
        return !*operation || (*operation)->IsDone();
    }
    // It waits for a frame, or for an inner routine that has ended: a running one would be at the top.
    return true;
}

void RoutineRunner::Advance(RoutineRun& run) {
    run.isStepping = true;
    bool hasBegunInner = false;
    while (!run.isEnded) {
        const Routine current = run.stack.back();
        std::exception_ptr error;
        bool goesOn = false;
        try {
            goesOn = current.Step();
        } catch (...) {
            error = std::current_exception();
        }

        if (!goesOn) {
            run.stack.pop_back();
            if (run.stack.empty()) {
                run.isEnded = true;
                if (error) Journal::Record(error, "a routine of " + run.owner->GetType().Name());
                break;
            }
            // Throw the error where the outer routine waits.
            if (error) run.stack.back().FailWait(error);
            if (!hasBegunInner) continue;
            // An inner routine ended in its first step: the outer one resumes in the next frame pass.
            run.readyFrame = _isInFramePass ? Clock::FrameCount() + 1 : 0;
            break;
        }

        const Wait::Reason& reason = current.Current().GetReason();
        run.readyFrame = Clock::FrameCount() + 1;
        if (const float* seconds = std::get_if<float>(&reason)) {
            run.readyTime = WorldData::Current().time + double(*seconds);
        }
        const Routine* inner = std::get_if<Routine>(&reason);
        if (!inner || inner->HasEnded()) break;
        run.stack.push_back(*inner);
        hasBegunInner = true;
    }
    run.isStepping = false;
    if (run.isEnded) run.stack.clear();
}

}  // namespace Engine
