#pragma once

#include "realtime/View.h"

namespace Vornhelm::Tarnwick {

/// The running match, as the service's pushes reach it.
class ServiceMatch {
  public:
    virtual ~ServiceMatch() = default;
    /// The sender is none when he is in the room no more.
    virtual void OnChatMessage(const std::string& text, const Realtime::MessageInfo& info,
                               bool isForTeam) = 0;
    /// Only the master client is asked.
    virtual void KickPlayer(const std::string& userId) = 0;
};

}  // namespace Vornhelm::Tarnwick
