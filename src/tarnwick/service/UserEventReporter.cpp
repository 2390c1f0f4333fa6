#include "tarnwick/service/UserEventReporter.h"

#include "tarnwick/backend/client/services/UserEventQueue.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/inventory/InventoryExtension.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/settings/region/RegionCatalog.h"

namespace Vornhelm::Tarnwick {

namespace {

using Main::Inventory::InventoryExtension;
using Main::Inventory::ItemRarity;

constexpr std::int32_t Coins = 101;

/// What the room service answers, by the names under which it is counted.
enum class RoomErrorCode : std::int32_t {
    Ok = 0,
    OperationNotAllowedInCurrentState = -3,
    InvalidOperation = -2,
    InternalServerError = -1,
    InvalidAuthentication = 32767,
    GameIdAlreadyExists = 32766,
    GameFull = 32765,
    GameClosed = 32764,
    AlreadyMatched = 32763,
    ServerFull = 32762,
    UserBlocked = 32761,
    NoRandomMatchFound = 32760,
    GameDoesNotExist = 32758,
    MaxCcuReached = 32757,
    InvalidRegion = 32756,
    CustomAuthenticationFailed = 32755,
    AuthenticationTicketExpired = 32753,
    PluginReportedError = 32752,
    PluginMismatch = 32751,
    JoinFailedPeerAlreadyJoined = 32750,
    JoinFailedFoundInactiveJoiner = 32749,
    JoinFailedWithRejoinerNotFound = 32748,
    JoinFailedFoundExcludedUserId = 32747,
    JoinFailedFoundActiveJoiner = 32746,
    HttpLimitReached = 32745,
    ExternalHttpCallFailed = 32744,
    SlotError = 32742,
    InvalidEncryptionParameters = 32741,
};
ENUM_NAMES(RoomErrorCode, Ok, OperationNotAllowedInCurrentState, InvalidOperation, InternalServerError,
           InvalidAuthentication, GameIdAlreadyExists, GameFull, GameClosed, AlreadyMatched, ServerFull,
           UserBlocked, NoRandomMatchFound, GameDoesNotExist, MaxCcuReached, InvalidRegion,
           CustomAuthenticationFailed, AuthenticationTicketExpired, PluginReportedError, PluginMismatch,
           JoinFailedPeerAlreadyJoined, JoinFailedFoundInactiveJoiner, JoinFailedWithRejoinerNotFound,
           JoinFailedFoundExcludedUserId, JoinFailedFoundActiveJoiner, HttpLimitReached,
           ExternalHttpCallFailed, SlotError, InvalidEncryptionParameters)

void Report(std::string name, std::string value) {
    if (const auto queue = Brannic::UserEventQueue::Instance()) {
        queue->Enqueue(std::move(name), std::move(value), 1);
    }
}

void ReportReward(std::string name, const Brannic::InventoryChange& change) {
    if (change.HasItems()) {
        const auto definition = change.Items.front()->Definition();
        Report(std::move(name), definition ? definition->Name : "");
    } else if (const std::int32_t* amount = change.Currencies.Find(Coins)) {
        Report(std::move(name), Format("{0} coins", *amount));
    }
}

/// None for a cancelled search.
std::optional<std::string> DescribeRoomFailure(const std::exception_ptr& error) {
    const auto refused = [](std::int16_t code) { return Format("refused: {0}", RoomErrorCode(code)); };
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
    try {
        if (!error) throw ArgumentNullError("no error was given to report");
        const auto value = DescribeRoomFailure(error);
        if (!value) return;
        const auto region = RegionCatalog::SelectedRegion();
        Report(Format("{0} failed in {1}", "matchmaking", region ? region->Code() : ""), *value);
    } catch (...) {
        Log::Of<UserEventReporter>().Error(std::current_exception());
    }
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
