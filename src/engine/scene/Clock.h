#pragma once

namespace Engine {

/// The engine's time, in seconds. Every value holds still within a frame.
class Clock {
  public:
    static constexpr float PhysicsStepLength = 0.02f;

    /// What moves does not make up for more than this after a long frame.
    static constexpr float MostFrameTime = 0.3f;

    /// Since the start of the engine; scaled, should the game ever be slowed down. It keeps pace with the
    /// clocks of others, also over a frame that lasted a phone call: for waits, and for comparing times.
    static double Time();
    /// Since the last frame, for what moves; from 0 to `MostFrameTime`. During a step of physics, and in
    /// routines that waited for one, it is the length of that step.
    static float FrameTime();
    /// The whole time since the last frame, however long.
    static float UnscaledFrameTime();
    /// Counts the frames since the start.
    static int FrameCount();
};

}  // namespace Engine
