#pragma once

namespace Engine {

/// The engine's time, in seconds. Every value holds still within a frame.
class Clock {
  public:
    static constexpr float PhysicsStepLength = 0.02f;

    /// Since the start of the engine; scaled, should the game ever be slowed down.
    static float Time();
    /// Since the last frame; may be 0. During a step of physics, and in routines that waited for one, it is
    /// the length of that step.
    static float FrameTime();
    static float UnscaledFrameTime();
    /// Counts the frames since the start.
    static int FrameCount();
};

}  // namespace Engine
