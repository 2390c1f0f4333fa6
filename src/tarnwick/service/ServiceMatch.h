#pragma once

#include "realtime/View.h"

namespace Vornhelm::Tarnwick {

/// The running match, which receives the service's pushed messages.
class ServiceMatch {
  public:
    virtual ~ServiceMatch() = default;
    /// The sender is null if they are no longer in the room.
    virtual void OnChatMessage(const std::string& text, const Realtime::MessageInfo& info,
                               bool isForTeam) = 0;
    /// Only called on the master client.
    virtual void KickPlayer(const std::string& userId) = 0;
};

}  // namespace Vornhelm::Tarnwick
