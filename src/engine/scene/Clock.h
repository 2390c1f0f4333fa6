#pragma once

namespace Engine {

/// The engine's time, in seconds. No value changes within a frame, except for FrameTime in physics steps.
class Clock {
  public:
    static constexpr float PhysicsStepLength = 0.02f;

    /// The most time that movement catches up on after a long frame.
    static constexpr float MaxFrameTime = 0.3f;

    /// Returns the time since the engine started. It keeps pace with other players' clocks, even if a frame
    /// lasts as long as a phone call. For waits and comparing times.
    static double Time();
    /// Returns the time since the last frame, for movement; from 0 to `MaxFrameTime`. During a physics step,
    /// and in routines that waited for one, returns the length of that step.
    static float FrameTime();
    /// Returns the full time since the last frame, however long.
    static float UnscaledFrameTime();
    /// Returns the number of frames since the start.
    static int FrameCount();
};

}  // namespace Engine
