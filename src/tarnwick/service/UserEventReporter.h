#pragma once

#include <exception>
#include <string>

#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/service/CredentialType.h"

namespace Vornhelm::Tarnwick {

/// Tells the platform about notable outcomes, as user events with the count 1. The player sees nothing of it,
/// and outside of a session nothing is sent.
class UserEventReporter {
  public:
    /// Why no room was found, counted by region. A cancelled search is no failure. Never throws.
    static void ReportRoomFailure(const std::exception_ptr& error);
    /// `failure` is the name of the error's type.
    static void ReportBackendFailure(const std::string& failure);
    static void ReportSignInFailure(CredentialType type);

    /// What the requests at the end of a match gave; nothing is reported when they gave nothing.
    static void ReportEndOfMatchReward1(const Brannic::InventoryChange& change);
    static void ReportEndOfMatchReward2(const Brannic::InventoryChange& change);
    static void ReportEndOfMatchReward3(const Brannic::InventoryChange& change);
    static void ReportNextGameReward(const Brannic::InventoryChange& change);
    /// Counted by the rarity of what was crafted from: one below the item's own.
    static void ReportCraft(const Brannic::ItemDefinition& item);
};

}  // namespace Vornhelm::Tarnwick
