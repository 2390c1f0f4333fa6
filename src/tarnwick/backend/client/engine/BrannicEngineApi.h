#pragma once

#include <optional>

#include "engine/scene/Type.h"
#include "tarnwick/backend/client/core/BrannicClient.h"

namespace Vornhelm::Brannic {

/// What the game was opened with, if it was opened from a notification. The kind determines what the texts
/// mean.
struct LaunchPayload {
    RECORD(LaunchPayload)
    std::int32_t Kind = 0;
    std::string FirstText;
    std::string SecondText;
    std::string ThirdText;

    bool IsKind1() const { return Kind == 1; }
    bool IsKind3() const { return Kind == 3; }  // SecondText is the destination
    bool IsKind5() const { return Kind == 5; }  // FirstText is the destination
};

/// Creates the backend client for the game. Only use this on the main thread.
class BrannicEngineApi {
  public:
    /// Creates the client for this game, this device and the configured host. Call this once, before anything
    /// uses it.
    static void Init();
    static BrannicPlatform GetPlatform();

    static bool HasLaunchPayload() { return _launchPayload.has_value(); }
    /// Returns the payload once.
    static std::optional<LaunchPayload> TakeLaunchPayload();

  private:
    static void ReadLaunchPayload();
    static inline std::optional<LaunchPayload> _launchPayload;
};

}  // namespace Vornhelm::Brannic
