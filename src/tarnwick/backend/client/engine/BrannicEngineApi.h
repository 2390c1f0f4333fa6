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

    bool IsKind1() const { return Kind == 1; }  // a friend request
    bool IsKind3() const { return Kind == 3; }  // a message from the friend whose ID is SecondText
    bool IsKind5() const { return Kind == 5; }  // an invitation to the lobby whose ID is FirstText
};

/// Creates the backend client for the game. Only use this on the main thread.
class BrannicEngineApi {
  public:
    /// Creates the client for this game, this device and the configured host. Call this once, before anything
    /// uses it.
    static void Init();
    static BrannicPlatform GetPlatform();

    static bool HasLaunchPayload() { return _launchPayload.has_value(); }
    /// Returns the payload and forgets it.
    static std::optional<LaunchPayload> TakeLaunchPayload();

  private:
    static void ReadLaunchPayload();
    static inline std::optional<LaunchPayload> _launchPayload;
};

}  // namespace Vornhelm::Brannic
