#include "tarnwick/service/UserEventReporter.h"

#include "engine/runtime/Journal.h"
#include "tarnwick/backend/client/services/UserEventQueue.h"
#include "tarnwick/inventory/InventoryExtension.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/settings/region/RegionCatalog.h"

namespace Vornhelm::Tarnwick {

namespace {

using Main::Inventory::CurrencyType;
using Main::Inventory::InventoryExtension;
using Main::Inventory::ItemRarity;

void Report(std::string name, std::string value) {
    if (const auto queue = Brannic::UserEventQueue::Instance()) {
        queue->Enqueue(std::move(name), std::move(value), 1);
    }
}

void ReportReward(std::string name, const Brannic::InventoryChange& change) {
    if (change.HasItems()) {
        const auto definition = change.Items.front()->Definition();
        Report(std::move(name), definition ? definition->Name : "");
    } else if (const std::int32_t* amount = change.Currencies.Find(std::int32_t(CurrencyType::Coins))) {
        Report(std::move(name), Format("{0} coins", *amount));
    }
}

/// Returns nullopt for a cancellation.
std::optional<std::string> DescribeRoomFailure(const std::exception_ptr& error) {
    const auto refused = [](std::int16_t code) {
        return Format("refused: {0}", Realtime::RoomErrorCode(code));
    };
    try {
        std::rethrow_exception(error);
    } catch (const OperationCancelledError&) {
        return std::nullopt;
    } catch (const Room::RoomCreateFailedException& failure) {
        return refused(failure.Code());
    } catch (const Room::RoomJoinFailedException& failure) {
        return refused(failure.Code());
    } catch (const Room::RoomConnectFailedException& failure) {
        return Format("no connection to {0}: {1}", failure.Server(), failure.Cause());
    } catch (const Room::WrongPeerStateException& failure) {
        return Format("{0} while {1}", failure.ErrorMessage(), failure.PeerState());
    } catch (const std::exception& failure) {
        return NameOf(typeid(failure));
    }
}

}  // namespace

void UserEventReporter::ReportRoomFailure(const std::exception_ptr& error) {
    Guard("reporting a room failure", [&] {
        if (!error) throw ArgumentNullError("no error was given to report");
        const auto value = DescribeRoomFailure(error);
        if (!value) return;
        const auto region = RegionCatalog::SelectedRegion();
        Report(Format("{0} failed in {1}", "matchmaking", region ? region->Code() : ""), *value);
    });
}

void UserEventReporter::ReportBackendFailure(const std::string& failure) {
    Report("backend connection failed", failure);
}
void UserEventReporter::ReportSignInFailure(CredentialType type) {
    Report("sign-in failed", EnumName(type));
}

void UserEventReporter::ReportEndOfMatchReward1(const Brannic::InventoryChange& change) {
    ReportReward("first reward of a match", change);
}
void UserEventReporter::ReportEndOfMatchReward2(const Brannic::InventoryChange& change) {
    ReportReward("second reward of a match", change);
}
void UserEventReporter::ReportEndOfMatchReward3(const Brannic::InventoryChange& change) {
    ReportReward("third reward of a match", change);
}
void UserEventReporter::ReportNextGameReward(const Brannic::InventoryChange& change) {
    ReportReward("reward before the next match", change);
}

void UserEventReporter::ReportCraft(const Brannic::ItemDefinition& item) {
    const auto rarity = ItemRarity(std::int32_t(InventoryExtension::GetRarity(item)) - 1);
    Report(Format("crafted from {0}", rarity), item.Name);
}

}  // namespace Vornhelm::Tarnwick
