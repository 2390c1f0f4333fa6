#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

/// A started routine with those that it waits for.
struct RoutineRun {
    Ref<Component> owner;
    Hold memory;                 // of the owner
    std::vector<Routine> stack;  // the innermost runs, each other waits for the one behind it
    int readyFrame = 0;          // earliest frame in which it may go on
    double readyTime = 0;
    bool isStepping = false;
    bool isEnded = false;
};

/// Advances the started routines of a world.
class RoutineRunner {
  public:
    RoutineHandle Start(Component& owner, Routine routine);
    void StopAll(const Component& owner);

    /// The frame's pass over all routines that do not wait for physics.
    void RunFramePass();
    /// Goes on with those that wait for a step of physics.
    void RunPhysicsPass();

  private:
    void RunPass(bool isPhysics);
    bool IsReady(const RoutineRun& run, bool isPhysics) const;
    /// Runs until the run waits or ends.
    void Advance(RoutineRun& run);

    std::vector<std::shared_ptr<RoutineRun>> _runs;
    bool _isInPass = false;
};

}  // namespace Engine
