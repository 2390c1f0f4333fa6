#pragma once

#include <thread>

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/FrameTaskScheduler.h"

namespace Vornhelm::Tarnwick {

/// Brings awaiting code back to the main thread: pumps one scheduler in each frame, and another one late in
/// the frame.
class MainThreadScheduler : public Component {
    REFLECTED(MainThreadScheduler, Component)

  public:
    /// Called once when the game starts. From then on, code that awaits on the main thread resumes there.
    static void Initialize();

    static std::thread::id MainThreadId();
    static FrameTaskScheduler& UpdateScheduler();
    static FrameTaskScheduler& LateUpdateScheduler();
    static TaskScheduler& ThreadPoolScheduler() { return TaskScheduler::Default(); }

  protected:
    void EachFrame() override;
    void EachLateFrame() override;
};

}  // namespace Vornhelm::Tarnwick
