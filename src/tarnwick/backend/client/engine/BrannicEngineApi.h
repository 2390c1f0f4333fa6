#pragma once

#include <optional>

#include "engine/scene/Type.h"
#include "tarnwick/backend/client/core/BrannicClient.h"

namespace Vornhelm::Brannic {

/// What the game was opened with, when that was done from a notification. The kind decides what the texts
/// are.
struct LaunchPayload {
    RECORD(LaunchPayload)
    std::int32_t Kind = 0;
    std::string FirstText;
    std::string SecondText;
    std::string ThirdText;

    bool IsKind1() const { return Kind == 1; }
    bool IsKind3() const { return Kind == 3; }  // SecondText tells where to
    bool IsKind5() const { return Kind == 5; }  // FirstText does
};

/// Brings the backend client into the game. For the main thread.
class BrannicEngineApi {
  public:
    /// Makes the client for this game, this device and the configured host. Once, before anything uses it.
    static void Init();
    static BrannicPlatform GetPlatform();

    static bool HasLaunchPayload() { return _launchPayload.has_value(); }
    /// Hands the payload out once.
    static std::optional<LaunchPayload> TakeLaunchPayload();

  private:
    static void ReadLaunchPayload();
    static inline std::optional<LaunchPayload> _launchPayload;
};

}  // namespace Vornhelm::Brannic
