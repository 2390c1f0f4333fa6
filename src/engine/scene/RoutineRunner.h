#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

/// A started routine and those that it waits for.
struct RoutineRun {
    Ref<Component> owner;
    MemoryHold memory;           // of the owner
    std::vector<Routine> stack;  // the last one runs, each of the others waits for the next
    int readyFrame = 0;          // the earliest frame in which it may resume, unless it waits for physics
    double readyTime = 0;
    bool isStepping = false;
    bool isEnded = false;
};

/// Advances the started routines of a world.
class RoutineRunner {
  public:
    RoutineHandle Start(Component& owner, Routine routine);
    void StopAll(const Component& owner);

    /// Resumes the routines whose wait is over, except those that wait for physics.
    void RunFramePass();
    /// Resumes those that wait for a physics step.
    void RunPhysicsPass();

  private:
    void RunPass(bool isPhysics);
    bool IsReady(const RoutineRun& run, bool isPhysics) const;
    /// Runs steps until the routine waits or ends.
    void Advance(RoutineRun& run);

    std::vector<std::shared_ptr<RoutineRun>> _runs;
    bool _isInFramePass = false;
};

}  // namespace Engine
