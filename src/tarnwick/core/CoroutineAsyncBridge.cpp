#include "tarnwick/core/CoroutineAsyncBridge.h"

#include "engine/runtime/Journal.h"

namespace Vornhelm::Tarnwick {
namespace {

/// Owns the awaited routines.
class Helper : public Component {
    REFLECTED(Helper, Component)

  public:
    static Ref<Helper> Instance() {
        if (!_instance) {
            _instance = SceneObject::CreateWith<Helper>("CoroutineHelper");
            _instance->GetObject()->SetHideFlags(HiddenAndNotSaved);
            _instance->GetObject()->KeepAcrossScenes();
        }
        return _instance;
    }

  protected:
    void WhenDestroyed() override { _instance = nullptr; }

  private:
    static constexpr int HiddenAndNotSaved = 61;
    static inline Ref<Helper> _instance;
};
FIELDS(Helper)

}  // namespace

std::shared_ptr<CoroutineAsyncBridge> CoroutineAsyncBridge::Launch(Routine routine) {
    auto bridge = std::make_shared<CoroutineAsyncBridge>();
    Helper::Instance()->StartRoutine(Wrap(std::move(routine), bridge));
    return bridge;
}

struct CoroutineAsyncBridge::Release {
    std::shared_ptr<CoroutineAsyncBridge> bridge;
    ~Release() { const auto forgotten = std::move(bridge->_continuation); }
};

Routine CoroutineAsyncBridge::Wrap(Routine routine, std::shared_ptr<CoroutineAsyncBridge> bridge) {
    const Release release{bridge};
    try {
        co_yield routine;
    } catch (...) {
        bridge->_failure = std::current_exception();
    }
    bridge->_isCompleted = true;
    if (const auto continuation = std::move(bridge->_continuation)) continuation();
}

void CoroutineAsyncBridge::GetResult() const {
    if (!_isCompleted) throw InvalidOperationError("the awaited routine has not ended yet");
    if (_failure) std::rethrow_exception(_failure);
}

Routine TaskRoutineBase::WaitForTask(AnyTask task) {
    while (!task.IsCompleted()) co_yield Wait::Frame();
    if (task.IsFaulted()) Journal::Error(Describe(task.Error()));
}

}  // namespace Vornhelm::Tarnwick
