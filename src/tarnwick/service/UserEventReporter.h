#pragma once

#include <exception>
#include <string>

#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/service/CredentialType.h"

namespace Vornhelm::Tarnwick {

/// Reports notable outcomes to the backend, as user events with the value 1. The player does not see any of
/// it, and nothing is recorded outside a session.
class UserEventReporter {
  public:
    /// Reports why the player got no room, counted by region. A cancellation is not a failure. Never throws.
    static void ReportRoomFailure(const std::exception_ptr& error);
    /// `failure` is the name of the error's type.
    static void ReportBackendFailure(const std::string& failure);
    static void ReportSignInFailure(CredentialType type);

    /// Each of these four reports the first item of a reward or, without items, the coins. Gold is ignored.
    static void ReportEndOfMatchReward1(const Brannic::InventoryChange& change);
    static void ReportEndOfMatchReward2(const Brannic::InventoryChange& change);
    static void ReportEndOfMatchReward3(const Brannic::InventoryChange& change);
    static void ReportNextGameReward(const Brannic::InventoryChange& change);
    /// Counted by the rarity of the items that were used up: one below that of the new item.
    static void ReportCraft(const Brannic::ItemDefinition& item);
};

}  // namespace Vornhelm::Tarnwick
