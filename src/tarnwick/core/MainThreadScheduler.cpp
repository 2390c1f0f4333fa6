#include "tarnwick/core/MainThreadScheduler.h"

#include "engine/runtime/Journal.h"
#include "engine/scene/World.h"

namespace Vornhelm::Tarnwick {

FIELDS(MainThreadScheduler)

namespace {

const World::StartUp startUp(&MainThreadScheduler::Initialize);

/// Never destroyed: threads post to them until the very end.
struct Schedulers {
    std::thread::id mainThread;
    FrameTaskScheduler update{"Update"};
    FrameTaskScheduler lateUpdate{"LateUpdate"};
};
Schedulers& Shared() {
    static Schedulers* const schedulers = new Schedulers;
    return *schedulers;
}

}  // namespace

void MainThreadScheduler::Initialize() {
    Journal::Info("Tarnwick starts");
    Shared().mainThread = std::this_thread::get_id();
    SynchronizationContext::SetCurrent(Shared().update.Context());
    SceneObject::CreateWith<MainThreadScheduler>("MainThreadScheduler")->GetObject()->KeepAcrossScenes();
}

std::thread::id MainThreadScheduler::MainThreadId() {
    return Shared().mainThread;
}
FrameTaskScheduler& MainThreadScheduler::UpdateScheduler() {
    return Shared().update;
}
FrameTaskScheduler& MainThreadScheduler::LateUpdateScheduler() {
    return Shared().lateUpdate;
}

void MainThreadScheduler::EachFrame() {
    Shared().update.Pump();
}
void MainThreadScheduler::EachLateFrame() {
    Shared().lateUpdate.Pump();
}

}  // namespace Vornhelm::Tarnwick
