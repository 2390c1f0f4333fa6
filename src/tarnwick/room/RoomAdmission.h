#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Asks the player service whether the player may stay in a room. The service's client registers itself here.
class RoomAdmission {
  public:
    virtual ~RoomAdmission() = default;
    /// Returns 0 if the player may stay, another number if not, and nullopt if the service does not answer.
    virtual Task<std::optional<int32_t>> Ask(std::string userId, std::string roomName) = 0;

    static std::shared_ptr<RoomAdmission>& Current() {
        static auto* const current = new std::shared_ptr<RoomAdmission>;
        return *current;
    }
};

}  // namespace Vornhelm::Tarnwick
