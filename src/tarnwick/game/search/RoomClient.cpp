#include "tarnwick/game/search/RoomClient.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"
#include "engine/system/Device.h"
#include "realtime/LobbyFilter.h"
#include "realtime/Times.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/core/ServiceSettings.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/MatchFiles.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/StateIds.h"
#include "tarnwick/room/RoomAdmission.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/room/RoomOperations.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick {

using namespace std::chrono_literals;
using Game::RoomProps;
using Game::State::StateIds;
using Realtime::DisconnectCause;
using Room::RoomConnectFailedException;
using Room::RoomJoinFailedException;

namespace {

constexpr int ConnectAttempts = 10;
constexpr int JoinAttempts = 3;
constexpr float AdmissionTimeout = 5;  // seconds

const Log& Logger() {
    return Log::Of<RoomClient>();
}

/// Returns a filter for the rooms that a search may enter.
std::string MakeFilter(const AssetRef<Game::GameMode>& mode,
                       const std::vector<AssetRef<Level::LevelDefinition>>& levels, int minState,
                       int maxState, TriState sandbox) {
    Realtime::LobbyFilter filter{.mode = mode->GetName(), .maxState = maxState, .minState = minState};
    for (const auto& level : levels) filter.levels.push_back(level->GetName());
    if (sandbox != TriState::None) filter.sandbox = int32_t(sandbox);
    return filter.ToText();
}

template <class T>
void CheckArguments(const std::optional<std::string>& region, const std::shared_ptr<T>& request) {
    if (!region) throw ArgumentNullError("no region was given");
    if (!request) throw ArgumentNullError("no request was given");
}

}  // namespace

std::string RoomClient::ModeQualifiedName(const std::string& text, const AssetRef<Game::GameMode>& mode) {
    return mode->GetName() + "-" + text;
}

int RoomClient::MeetingRoomNumber(const std::string& room) {
    const int number = TryParse<int>(room.substr(room.find('-') + 1)).value_or(0);
    return 0 < number && number < 5 ? number + 1 : 1;
}

// --- Operations ---

Task<RoomResult> RoomClient::Create(std::optional<std::string> region,
                                    std::shared_ptr<CreateRoomOptions> options, StatusHandler handler,
                                    CancellationToken cancellationToken) {
    CheckArguments(region, options);
    while (IsEnding()) co_await Delay(100ms);
    Begin(*region, *options, handler, cancellationToken);
    const RegionRef server = _region;
    co_await Run([=] { return CreateSession(options); });
    co_return RoomResult(server->Code(), RoomService::CurrentRoom().name);
}

Task<RoomResult> RoomClient::FindRoom(std::optional<std::string> region,
                                      std::shared_ptr<RoomSearchFilter> filter, StatusHandler handler,
                                      CancellationToken cancellationToken) {
    CheckArguments(region, filter);
    while (IsEnding()) co_await Delay(100ms);
    Begin(*region, *filter, handler, cancellationToken);
    const RegionRef server = _region;
    co_await Run([=] { return FindSession(filter); });
    co_return RoomResult(server->Code(), RoomService::CurrentRoom().name);
}

Task<> RoomClient::JoinRoom(std::optional<std::string> region, std::shared_ptr<JoinRoomRequest> request,
                            StatusHandler handler, CancellationToken cancellationToken) {
    CheckArguments(region, request);
    while (IsEnding()) co_await Delay(100ms);
    Begin(*region, *request, handler, cancellationToken);
    co_await Run([=] { return JoinSession(request); });
}

Task<> RoomClient::CreateSession(std::shared_ptr<CreateRoomOptions> options) {
    co_await Connect();
    ReportStatus();
    co_await Retry([=]() -> Task<> {
        co_await CreateRoom(options->GameMode(), options->Levels(), options->ExpectedPlayers(),
                            options->Flag(), options->Text(), options->Visibility(), options->Number());
    });
    ReportStatus();
}

Task<> RoomClient::FindSession(std::shared_ptr<RoomSearchFilter> filter) {
    while (true) {
        co_await Connect();
        ReportStatus();
        co_await Retry([=] { return SearchOrCreate(filter); });
        if (filter->FirstFlag() || co_await WaitForPlayers()) co_return;
        co_await Disconnect();  // alone: another search may find others
    }
}

Task<> RoomClient::JoinSession(std::shared_ptr<JoinRoomRequest> request) {
    ReportStatus();
    co_await Connect();
    ReportStatus();
    co_await Retry([=] { return JoinRoom(request->RoomName(), Texts()); });
    ReportStatus();
    CheckPrivateRoomAccess(*request);
}

Task<> RoomClient::Disconnect() {
    return RoomOperations::Disconnect();
}

Task<> RoomClient::Leave() {
    try {
        if (RoomService::Client().InRoom()) co_await RoomOperations::LeaveRoom();
    } catch (const Room::RoomOperationException& error) {
        Journal::Info(error.Message());
    }
    co_await Disconnect();
}

void RoomClient::AbortOperation() {
    Realtime::Client& client = RoomService::Client();
    if (!client.InRoom()) client.Disconnect();
}

bool RoomClient::HasPlayersInOtherRooms() {
    Realtime::Client& client = RoomService::Client();
    const Realtime::Room& room = RoomService::CurrentRoom();
    client.SetWantedRooms(MakeFilter(Game::GameModes::Load(RoomProps::GetGameModeName(room)), {},
                                     StateIds::FirstBegun, StateIds::LastJoinable,
                                     RoomProps::GetSandboxFlag(room)));
    return client.HasBetterRoom();
}

bool RoomClient::HasPlayableMatch() {
    const Realtime::Room& room = RoomService::CurrentRoom();
    try {
        // A match reads all of these.
        const bool hasRegion = RegionCatalog::FindByCode(RoomProps::GetRegion(room)) != nullptr;
        RoomProps::GetSandboxFlag(room);
        RoomProps::GetSessionId(room);
        const std::string name = RoomProps::GetLevelName(room);
        const Levels levels = Level::LevelCatalog::FindByMode(RoomProps::GetGameModeName(room));
        return hasRegion && RoomProps::IsPublic(room) &&
               std::ranges::any_of(levels, [&](const auto& level) { return level->GetName() == name; });
    } catch (const Error& error) {  // something is missing, or has the wrong type
        Journal::Info(error.Message());
        return false;
    }
}

// --- Sessions ---

void RoomClient::Begin(const std::string& regionCode, const RoomRequest& request, StatusHandler handler,
                       CancellationToken cancellationToken) {
    if (_isActive) throw InvalidOperationError("another search, creation or join is running");
    const RegionRef region = RegionCatalog::FindByCode(regionCode);
    if (!region) throw ArgumentError("there is no region '" + regionCode + "'");

    _cancellationToken = cancellationToken;
    _lobbyName = request.ThirdText().empty() ? Device::Current().applicationVersion : request.ThirdText();
    _region = region;
    _statusHandler = std::move(handler);
    _isActive = true;
    _unansweredSince.reset();
    Game::MatchFiles::ReadAhead();

    Realtime::Client& client = RoomService::Client();
    if (!request.FirstText().empty()) client.SetUserId(request.FirstText());
    client.SetNickName(request.SecondText());
}

void RoomClient::End() {
    _isActive = false;
    _cancellationToken = CancellationToken();
    _region = nullptr;
    _statusHandler = nullptr;
    _lobbyName.clear();
}

Task<> RoomClient::Run(std::function<Task<>()> work) {
    std::exception_ptr failure;
    try {
        co_await work();
        _cancellationToken.ThrowIfCancelled();  // do not take a player who has just cancelled into the room
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure) {
        Game::MatchFiles::Drop();
        if (Logger().IsDebugEnabled()) Logger().Debug(Describe(failure));
        try {
            co_await Leave();
        } catch (...) {
            failure = std::current_exception();
        }
        // If the player has cancelled the operation, don't report any other error.
        if (_cancellationToken.IsCancelled()) {
            failure = OperationCancelledError("the operation was cancelled").ToPointer();
        }
    }
    End();
    if (failure) std::rethrow_exception(failure);
}

void RoomClient::ReportStatus() {
    _cancellationToken.ThrowIfCancelled();
    const Realtime::Client& client = RoomService::Client();
    if (client.IsConnected() && _statusHandler) {
        _statusHandler(_region, client.ClientsOnline(), client.RoundTripTime());
    }
}

Task<> RoomClient::Retry(std::function<Task<>()> operation) {
    const Realtime::Client& client = RoomService::Client();
    for (int attempt = 0; attempt < ConnectAttempts; attempt++) {
        _cancellationToken.ThrowIfCancelled();
        std::chrono::milliseconds pause = 0ms;
        try {
            if (!client.IsConnected()) co_await ConnectToRegion(_region);
            co_await operation();
            co_return;
        } catch (const RoomConnectFailedException& error) {
            if (error.Cause() == DisconnectCause::DisconnectByServerUserLimit) pause = RetryDelay;
            if (error.Cause() == DisconnectCause::ExceptionOnConnect) pause = RetryDelayWithoutNetwork;
        } catch (const Room::WrongPeerStateException&) {
            if (client.IsConnected()) throw;
            pause = 100ms;  // the connection was lost between two steps, and may still be closing
        }
        co_await Delay(pause, _cancellationToken);
    }
    throw RoomConnectFailedException(DisconnectCause::DisconnectByServerUserLimit);
}

Task<> RoomClient::Connect() {
    return Retry([]() -> Task<> { co_return; });
}

Task<> RoomClient::ConnectToRegion(RegionRef server) {
    const std::string version = Device::Current().applicationVersion;
    const std::string applicationId = ServiceSettings::Instance()->RoomApplicationId();
    bool hasFailed = false;
    try {
        co_await RoomOperations::Connect(server->Address(), Realtime::DefaultPort, applicationId, version);
    } catch (const RoomConnectFailedException& error) {
        if (error.Cause() == DisconnectCause::DisconnectByServerLogic) throw Room::RoomVersionException();
        hasFailed = true;
    }
    if (!hasFailed) co_return;
    _cancellationToken.ThrowIfCancelled();
    co_await RoomOperations::Disconnect();
    co_await RoomOperations::Connect(server->FallbackAddress(), Realtime::DefaultPort, applicationId,
                                     version);
}

Realtime::Lobby RoomClient::Lobby() {
    return {_lobbyName};
}

// --- Finding and creating rooms ---

Task<> RoomClient::SearchOrCreate(std::shared_ptr<RoomSearchFilter> request) {
    const Levels levels = request->Levels();
    const AssetRef<Game::GameMode> gameMode = request->GameMode();
    const Texts expectedPlayers = request->Texts();
    const bool createAfterFirst = request->SecondFlag();
    const auto filterUpTo = [=](int maxState) {
        return MakeFilter(gameMode, levels, StateIds::None, maxState, request->Flag());
    };
    if (!request->FormerRoom().empty() && co_await JoinMeetingRoom(request)) co_return;
    bool joined = co_await JoinRandomRoom(gameMode, filterUpTo(StateIds::LastEarly), expectedPlayers);
    ReportStatus();
    if (joined) co_return;
    if (!createAfterFirst) {
        joined = co_await JoinRandomRoom(gameMode, filterUpTo(StateIds::LastJoinable), expectedPlayers);
        ReportStatus();
        if (joined) co_return;
    }
    // Others may have found nothing at the same moment. The first one creates a room, and the rest join it.
    joined =
        co_await CreateRoom(gameMode, levels, expectedPlayers, request->Flag(), "", RoomAccess::Public, 0,
                            filterUpTo(createAfterFirst ? StateIds::LastEarly : StateIds::LastJoinable));
    if (joined && !co_await StayIfAdmitted()) {
        co_await CreateRoom(gameMode, levels, expectedPlayers, request->Flag(), "", RoomAccess::Public, 0);
    }
    ReportStatus();
}

Task<bool> RoomClient::JoinMeetingRoom(std::shared_ptr<RoomSearchFilter> request) {
    const std::string playing =
        MakeFilter(request->GameMode(), {}, request->MinState(), StateIds::LastJoinable, request->Flag());
    bool isExistingRoom = false;
    try {
        isExistingRoom = co_await CreateRoom(request->GameMode(), {}, {}, request->Flag(),
                                             std::to_string(MeetingRoomNumber(request->FormerRoom())),
                                             RoomAccess::Public, 0, playing);
    } catch (const Room::RoomCreateFailedException& error) {
        Journal::Info(error.Message());  // for example, the room is full
        co_return false;
    }
    ReportStatus();
    co_return !isExistingRoom || co_await StayIfAdmitted();
}

Task<bool> RoomClient::JoinRandomRoom(AssetRef<Game::GameMode> gameMode, std::string filter,
                                      Texts expectedPlayers) {
    for (int attempt = 0; attempt < JoinAttempts; attempt++) {
        Realtime::RoomErrorCode code{};
        try {
            co_await RoomOperations::JoinRandomRoom(nullptr, uint8_t(gameMode->GetMaxPlayers()),
                                                    Realtime::MatchmakingMode::FillRoom, Lobby(), filter,
                                                    expectedPlayers, false);
            co_return co_await StayIfAdmitted();
        } catch (const RoomJoinFailedException& error) {
            code = Realtime::RoomErrorCode(error.Code());
        }
        co_await Delay(RetryDelay, _cancellationToken);
        switch (code) {
            case Realtime::RoomErrorCode::GameFull:
            case Realtime::RoomErrorCode::GameDoesNotExist:
            case Realtime::RoomErrorCode::SlotError:
            case Realtime::RoomErrorCode::MaxCcuReached:
                continue;
            case Realtime::RoomErrorCode::NoRandomMatchFound:
                co_return false;
            default:
                Logger().Error(Format("a random join failed with code {0}", int(code)));
                co_return false;
        }
    }
    co_return false;
}

Task<bool> RoomClient::CreateRoom(AssetRef<Game::GameMode> gameMode, Levels levels, Texts expectedPlayers,
                                  TriState sandboxFilter, std::string roomName, RoomAccess gameType,
                                  int32_t sessionId, std::string joinFilter) {
    const auto level = levels.empty() ? Level::LevelCatalog::RandomLevelOfMode(gameMode->GetName())
                                      : levels[size_t(Random::Shared().Int(0, int(levels.size())))];
    Realtime::RoomOptions options;
    options.maxPlayers = uint8_t(gameMode->GetMaxPlayers());
    options.playerTimeToLive = Realtime::PlaceTimeout;
    options.isVisible = gameType == RoomAccess::Public;
    options.properties = Realtime::MakeTable({{RoomProps::GameModeKey, gameMode->GetName()},
                                              {RoomProps::LevelKey, level->GetName()},
                                              {RoomProps::StateKey, uint8_t(0)},
                                              {RoomProps::SandboxKey, sandboxFilter},
                                              {RoomProps::RegionKey, _region->Code()},
                                              {RoomProps::AccessKey, gameType},
                                              {RoomProps::SessionKey, sessionId}});
    options.lobbyKeys = {RoomProps::GameModeKey, RoomProps::LevelKey, RoomProps::StateKey,
                         RoomProps::SandboxKey};
    const std::string name = ModeQualifiedName(roomName.empty() ? NewGuid() : roomName, gameMode);
    if (joinFilter.empty()) {
        co_await RoomOperations::CreateRoom(name, options, Lobby(), expectedPlayers);
    } else {
        co_await RoomOperations::FindOrCreateRoom(joinFilter, name, options, Lobby(), expectedPlayers);
    }
    co_return RoomService::Client().LocalPlayer()->ActorNumber() > 1;
}

Task<> RoomClient::JoinRoom(std::string roomName, Texts expectedPlayers) {
    ReportStatus();
    co_await RoomOperations::JoinRoom(roomName, expectedPlayers, false);
}

Task<bool> RoomClient::WaitForPlayers() {
    const double start = Clock::Time();
    const float limit = Random::Shared().Float(3, 9);
    const Realtime::Client& client = RoomService::Client();
    while (client.PlayerCount() <= 1 && Clock::Time() - start < limit) {
        ReportStatus();
        co_await Delay(500ms);
    }
    co_return client.PlayerCount() > 1;
}

// --- Admission ---

void RoomClient::CheckPrivateRoomAccess(const JoinRoomRequest& request) {
    const Realtime::Room& room = RoomService::CurrentRoom();
    if (RoomProps::GetRoomAccess(room) != RoomAccess::Private) return;
    if (std::ranges::count(room.expectedUsers, request.FirstText()) > 0) return;
    // After a crash, the player is no longer expected, but may rejoin their party. While it plays, the party
    // accepts no new members.
    const Ref<Skerrow> service = Skerrow::Instance();
    const bool isPartyPlaying = service && service->IsInLobby() && !service->GetLobby()->Joinable();
    const auto isOfParty = [&](const RoomPlayer& player) {
        return !player->IsLocal() && service->IsInOwnLobby(player->UserId());
    };
    if (!isPartyPlaying || std::ranges::none_of(RoomService::Players(), isOfParty)) {
        throw Room::RoomOperationAbortedException("the room is private");
    }
}

Task<bool> RoomClient::StayIfAdmitted() {
    const Admission admission = co_await CheckAdmission();
    if (admission == Admission::Accepted) co_return true;
    co_await LeaveRejectedRoom(admission);
    co_return false;
}

void RoomClient::CheckInRoom() {
    if (!RoomService::Client().InRoom()) {
        throw RoomConnectFailedException(DisconnectCause::DisconnectByClientTimeout);
    }
}

Task<RoomClient::Admission> RoomClient::CheckAdmission() {
    CheckInRoom();
    if (!HasPlayableMatch()) co_return Admission::Unplayable;
    const auto service = RoomAdmission::Current();
    if (!service) co_return Admission::Unanswered;
    while (true) {
        const double askedAt = Clock::Time();
        const Task<std::optional<int32_t>> question =
            service->Ask(RoomService::Client().LocalPlayer()->UserId(), RoomService::CurrentRoom().name);
        while (!question.IsCompleted()) {
            co_await Delay(20ms);
            _cancellationToken.ThrowIfCancelled();
        }
        CheckInRoom();
        if (const auto answer = question.GetResult()) {
            _unansweredSince.reset();
            co_return *answer == 0 ? Admission::Accepted : Admission::Rejected;
        }
        if (!_unansweredSince) _unansweredSince = askedAt;  // an unavailable service takes long to fail
        if (Clock::Time() - *_unansweredSince >= AdmissionTimeout) co_return Admission::Unanswered;
        co_await Delay(250ms);
        _cancellationToken.ThrowIfCancelled();
        CheckInRoom();
    }
}

Task<> RoomClient::LeaveRejectedRoom(Admission reason) {
    Realtime::Client& client = RoomService::Client();
    if (Logger().IsDebugEnabled()) Logger().Debug("refused by " + RoomService::CurrentRoom().name);
    client.SetMessageQueueRunning(true);
    // Without an answer, there is no reason to hide the room from later searches.
    if (reason != Admission::Unanswered) client.SetRoomVisible(false);
    if (reason != Admission::Unplayable) co_await Delay(RetryDelay, _cancellationToken);
    co_await RoomOperations::LeaveRoom();
}

}  // namespace Vornhelm::Tarnwick
