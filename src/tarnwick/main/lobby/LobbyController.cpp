#include "tarnwick/main/lobby/LobbyController.h"

#include "engine/runtime/Journal.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/main/lobby/LobbyData.h"
#include "tarnwick/main/lobby/LobbyFlow.h"
#include "tarnwick/room/ErrorMessages.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

using Terms = LocalizationTerms;
using ServiceProtocol::Key::Kind;
using ServiceProtocol::Key::Value;
namespace Key = ServiceProtocol::Key;
namespace Request = ServiceProtocol::Request;
namespace Setting = ServiceProtocol::Setting;

FIELDS(LobbyController, _createLobbyButton, _startButton, _lobbyMembersView, _lobbyChat, _lobbyToolbar,
       _leaveButton, _gameModeDialog, _lobbyTypeSelectDialog, _levelSelectDialog, _matchmakingHelper,
       _searchGameView, _aloneView, _friends, _friendsAlone, _friendsInParty, _lowerPart)

void LobbyController::Init() {
    _service = Skerrow::Instance();
    ServiceScreens::Lobby = Ref<ServiceLobby>(this);
    _createLobbyButton->Clicked().Add([] { Detach(LobbyFlow::CreateLobby()); });
    _leaveButton->Clicked().Add([] { Detach(LobbyFlow::LeaveLobby()); });
    _startButton->Clicked().Add(this, &LobbyController::StartMatchmaking);
    _lobbyChat->SetSendAction({this, &LobbyController::SendChatMessage});
    _lobbyToolbar->SetGameModeAction({this, &LobbyController::OnGameModeButton});
    _lobbyToolbar->SetLevelsAction({this, &LobbyController::OnLevelsButton});
    _lobbyToolbar->SetLobbyTypeAction({this, &LobbyController::OnLobbyTypeButton});
    _searchGameView->Hide();
    _searchGameView->SetCancelAction({this, &LobbyController::CancelSearch});
    _gameModeDialog->Hide();
    _gameModeDialog->SetChosenHandler({this, &LobbyController::SendGameMode});
}

void LobbyController::WhenDestroyed() {
    if (_search) _search->Cancel();
    TabController::WhenDestroyed();
}

// --- Opening and closing ---

void LobbyController::OnOpen() {
    const auto missedRoom = std::exchange(ServiceScreens::MissedRoom, nullptr);
    if (_service->IsInLobby()) {
        OnOpenedInLobby();
        if (missedRoom) OnLobbyEvent({missedRoom});
    } else {
        RefreshLobby();
    }
}

void LobbyController::OnOpenedInLobby() {
    RefreshLobby();
    _lobbyChat->AddInfoLine(Terms::Lobby::Text15().value_or(""));
    if (_service->IsLobbyOwner() && !LobbyData::HasOptions()) SendGameMode("Defuse");
}

void LobbyController::RequestClose(Action<bool> answer) {
    if (!_service->IsInLobby()) return answer(true);
    Detach(AskToLeave(std::move(answer)));
}

Task<> LobbyController::AskToLeave(Action<bool> answer) {
    const Ref<LobbyController> self(this);
    co_await LobbyFlow::LeaveLobby();
    if (self) answer(!_service->IsInLobby());
}

// --- Display ---

namespace {

/// Returns the party's id from its owner's status: the service does not send it with the party itself.
std::string IdOf(const Brannic::BackendLobby& lobby) {
    const auto place = lobby.Owner()->GetPlayInGame();
    return place ? place->LobbyId : "";
}

/// Returns null if the player is not in a match.
std::shared_ptr<const Brannic::GameRoomRecord> RoomOf(const Skerrow::User& player) {
    const auto game = player.GetPlayInGame();
    return game ? game->GameRoom : nullptr;
}

}  // namespace

void LobbyController::RefreshLobby() {
    if (!GetObject()->IsActive()) return;  // the page is closed, and refreshes when it opens
    const auto lobby = _service->IsInLobby() ? _service->GetLobby() : nullptr;
    const std::string id = lobby ? IdOf(*lobby) : "";
    if (std::exchange(_lobbyId, id) != id || !lobby) ForgetParty();
    const bool isOwner = _service->IsLobbyOwner();
    _createLobbyButton->GetObject()->SetActive(!lobby);
    _startButton->GetTransform()->Parent()->GetObject()->SetActive(isOwner);
    _aloneView->SetShown(!lobby);
    for (const Ref<View>& view :
         std::initializer_list<Ref<View>>{_lobbyMembersView, _lobbyChat, _lobbyToolbar}) {
        view->SetShown(bool(lobby));
    }
    if (lobby) {
        ApplyLobbyFlag(*lobby);
        _lobbyMembersView->SetLobby(*lobby);
        Arrange(true);
        RefreshToolbar(*lobby);
    } else {
        Arrange(false);
    }
    _refreshed.Raise();
}

void LobbyController::ForgetParty() {
    _wasIdle = true;
    _isSearchRequested = false;
    CancelSearch();
    _searchGameView->Hide();
    _lobbyChat->Hide();
    // The player may have owned the party and been choosing its options.
    _gameModeDialog->Hide();
    _lobbyTypeSelectDialog->Hide();
    _levelSelectDialog->Hide();
}

void LobbyController::Arrange(bool isInLobby) {
    constexpr float gap = 16;
    const RectTransform& members = RectangleOf(*_lobbyMembersView);
    _lowerPart->SetOffsets(_lowerPart->OffsetMin(),
                           {_lowerPart->OffsetMax().x, members.OffsetMax().y - members.Height() - gap});
    _lowerPart->GetObject()->SetActive(isInLobby);
    _friends->SetParent(isInLobby ? _friendsInParty : _friendsAlone, false);
}

void LobbyController::ApplyLobbyFlag(const Brannic::BackendLobby& lobby) {
    const bool isIdle = lobby.Joinable();
    const bool isOwner = _service->IsLobbyOwner();
    const bool hasChanged = std::exchange(_wasIdle, isIdle) != isIdle;
    _startButton->SetInteractable(isIdle);  // always set: the player may have left another party mid-search
    if (hasChanged) _searchGameView->SetCancelVisible(isOwner);
    if (!isIdle) return isOwner ? LeadBusyParty(hasChanged) : FollowBusyParty(lobby, hasChanged);
    _hasFollowed = false;
    if (!hasChanged) return;
    _lobbyChat->AddEventLine(Terms::Lobby::Text17().value_or(""));
    CancelSearch();
    _searchGameView->Hide();
}

void LobbyController::LeadBusyParty(bool hasChanged) {
    if (_search) return;
    if (std::exchange(_isSearchRequested, false)) return Detach(StartOwnerSearch());
    // An owner whose game crashed or lost its connection rejoins the party's match.
    const auto room = hasChanged && !_hasFollowed ? _service->FindPartyRoom() : nullptr;
    if (room) return Detach(JoinLobbyRoom(room));
    // Nobody is searching: the owner is back from a match, or cancelled the search while disconnected.
    ResetLobbyFlag();
}

void LobbyController::FollowBusyParty(const Brannic::BackendLobby& lobby, bool hasChanged) {
    const Skerrow::User& owner = *lobby.Owner();
    const bool isOwnerOnline = owner.GetOnlineStatus() == Brannic::OnlineStatus::StateOnline;
    // If the owner is offline, other members may still be playing.
    const auto room = isOwnerOnline || !hasChanged ? RoomOf(owner) : _service->FindPartyRoom();
    const bool isOwnerSearching = isOwnerOnline && !room;
    // A member who returns from the match before the owner has nothing to wait for.
    if (hasChanged && (!_hasFollowed || isOwnerSearching)) _searchGameView->Show();
    // A member who is still waiting was disconnected when the party was called into the match.
    if (room && !_search && _searchGameView->IsShown()) Detach(JoinLobbyRoom(room));
}

void LobbyController::RefreshToolbar(const Brannic::BackendLobby& lobby) {
    if (!LobbyData::HasOptions()) return _lobbyToolbar->ShowNoOptions();
    const LobbyOptions options = LobbyData::GetOptions();
    std::vector<std::string> levels;
    for (const Level::LevelRef& level : Level::LevelCatalog::FindByNames(options.Levels)) {
        levels.push_back(level->GetDisplayName());
    }
    _lobbyToolbar->ShowOptions(Game::GameModes::GetLocalizedName(options.GameMode), levels, lobby.Type(),
                               _service->IsLobbyOwner());
}

// --- Options and chat ---

void LobbyController::OnGameModeButton() {
    if (_service->IsLobbyOwner()) _gameModeDialog->Show();
}

void LobbyController::OnLevelsButton() {
    if (!_service->IsLobbyOwner() || _service->GetLobby()->Type() == LobbyType::Public) return;
    if (!LobbyData::HasOptions()) return;
    const LobbyOptions options = LobbyData::GetOptions();
    _levelSelectDialog->ShowLevels(
        Level::LevelCatalog::FindByMode(options.GameMode), options.Levels,
        [this](const LevelSelectDialog::Names& names) { SetSelectedLevels(names); });
}

void LobbyController::OnLobbyTypeButton() {
    if (!_service->IsLobbyOwner()) return;
    _lobbyTypeSelectDialog->Show([this](LobbyType type) { SendLobbyType(type); });
}

void LobbyController::SendSetting(const char* setting, Json value) {
    _service->Send(JsonMap{{Kind, Request::SetLobby}, {Key::Setting, setting}, {Value, std::move(value)}});
}

void LobbyController::SendGameMode(const std::string& mode) {
    SendSetting(Setting::Mode, mode);
}

void LobbyController::SetSelectedLevels(const LevelSelectDialog::Names& names) {
    if (!LobbyData::HasOptions()) throw KeyNotFoundError("a party without a mode has no levels");
    SendSetting(Setting::Levels, JsonList(names.begin(), names.end()));
}

void LobbyController::SendLobbyType(LobbyType type) {
    SendSetting(Setting::Type, int(type));
}

void LobbyController::SendReady(bool isReady) {
    SendSetting(Setting::Flag, isReady);
}

void LobbyController::SendChatMessage(const std::string& text) {
    if (_service->IsInLobby()) _service->Send(JsonMap{{Kind, Request::LobbyChat}, {Value, text}});
}

void LobbyController::OnLobbyChatMessage(const Brannic::LobbyChatMessageEventArgs& message) {
    if (!_service->IsInLobby() || !GetObject()->IsActive()) return;
    const auto members = _service->GetLobby()->Members();
    const auto sender =
        std::ranges::find(members, message.Message.SenderId, [](const auto& member) { return member->Id(); });
    if (sender != members.end()) _lobbyChat->AddMemberMessage(**sender, message.Message.Text);
}

// --- The way into a match ---

void LobbyController::StartMatchmaking() {
    if (!_service->IsLobbyOwner()) return;
    _isSearchRequested = true;
    SendReady(false);
}

namespace {

/// Tells the service which room the party plays in. The service tells all members, including the owner.
Task<> AnnounceRoom(std::string room, CancellationToken cancellation) {
    // The service may be unreachable for a moment. If that lasts, the player is told elsewhere.
    constexpr std::chrono::seconds timeout{15};
    constexpr std::chrono::milliseconds step{20}, pause{250};
    const auto end = std::chrono::steady_clock::now() + timeout;
    while (std::chrono::steady_clock::now() < end) {
        const Task<Json> call =
            Skerrow::Instance()->Request(JsonMap{{Kind, Request::LobbyGame}, {Key::Game, room}});
        while (!call.IsCompleted()) co_await Delay(step, cancellation);
        cancellation.ThrowIfCancelled();
        if (!call.GetResult().IsNull()) co_return;
        co_await Delay(pause, cancellation);
    }
    throw OperationCancelledError("the player service has not answered");
}

}  // namespace

Task<> LobbyController::StartOwnerSearch() {
    const Ref<LobbyController> self(this);
    bool hasRoom = false;
    std::exception_ptr failure;
    try {
        const RoomResult room = co_await FindOrCreateRoom();
        if (!self) co_return;
        hasRoom = true;
        co_await AnnounceRoom(room.FirstText() + "%" + room.SecondText(), _search->Token());
    } catch (...) {
        failure = std::current_exception();
    }
    if (!self || !failure) co_return;
    if (hasRoom) co_await _matchmakingHelper->LeaveRoom();
    if (!self) co_return;
    _search.reset();
    ResetLobbyFlag();
    ReportFailure(failure);
}

Task<RoomResult> LobbyController::FindOrCreateRoom() {
    if (_search) throw InvalidOperationError("the search for a match is already running");
    const LobbyOptions options = LobbyData::GetOptions();
    const auto lobby = _service->GetLobby();
    const auto mode = Game::GameModes::Load(options.GameMode);
    std::vector<std::string> members;
    for (const auto& member : lobby->Members()) members.push_back(member->Id());

    if (lobby->Type() == LobbyType::Public) {
        const auto filter = std::make_shared<RoomSearchFilter>(mode);
        filter->SetTexts(members);
        filter->SetFirstFlag(true);
        filter->SetLocalPlayer();
        filter->SetFlag(RoomClient::FlagForPlayTime(0));
        _search.emplace();
        return _matchmakingHelper->Search(filter, _search);
    }
    const auto room = std::make_shared<CreateRoomOptions>(mode);
    room->SetExpectedPlayers(members);
    room->SetLevels(Level::LevelCatalog::FindByNames(options.Levels));
    room->SetVisibility(ToRoomVisibility(lobby->Type()));
    room->SetLocalPlayer();
    _search.emplace();
    return _matchmakingHelper->Create(room, _search);
}

RoomAccess LobbyController::ToRoomVisibility(LobbyType type) {
    switch (type) {
        case LobbyType::Private:
            return RoomAccess::Private;
        case LobbyType::FriendsOnly:
            return RoomAccess::FriendsOnly;
        case LobbyType::Public:
            return RoomAccess::Public;
        default:
            throw OutOfRangeError("there is no room access for a party of type " + EnumName(type));
    }
}

void LobbyController::CancelSearch() {
    if (!_search) return;
    _search->Cancel();
    RoomClient::AbortOperation();
}

void LobbyController::ResetLobbyFlag() {
    if (_service->IsLobbyOwner() && !_service->GetLobby()->Joinable()) SendReady(true);
}

void LobbyController::OnLobbyEvent(const Brannic::GameRoomEventArgs& room) {
    // The owner may have cancelled since, and a member may already be following.
    if (!_service->IsInLobby() || _service->GetLobby()->Joinable()) return;
    const bool isExpected = _service->IsLobbyOwner() ? _search && !_search->IsCancelled() : !_search;
    if (isExpected) Detach(JoinLobbyRoom(room.GameRoom));
}

Task<> LobbyController::JoinLobbyRoom(std::shared_ptr<const Brannic::GameRoomRecord> room) {
    const Ref<LobbyController> self(this);
    const bool isInRoom = _search.has_value();  // true for an owner whose search found the room
    if (!isInRoom) _search.emplace();           // cancelled if the player leaves the party
    const CancellationToken cancellation = _search->Token();
    std::exception_ptr failure;
    try {
        if (!isInRoom) {
            const auto request = std::make_shared<JoinRoomRequest>(room->RoomName);
            request->SetLocalPlayer();
            const auto showStatus = [self](const RegionRef& region, int players, int ping) {
                if (!self) return;
                self->OnSearchStatus(region, players, ping);
                // Stop if the match has ended: the party cannot play again while its owner tries to rejoin.
                const auto& service = self->_service;
                if (service->IsLobbyOwner() && !service->FindPartyRoom()) self->CancelSearch();
            };
            _searchGameView->Show();
            co_await LobbyFlow::JoinRoom(room->Region, request, showStatus, cancellation);
        }
        if (self) {
            co_await LobbyFlow::RunMenuFlow(cancellation);
            _hasFollowed = true;
        } else if (!isInRoom) {
            co_await RoomClient::Leave();  // the menu is gone, so nobody would play in that room
        }
    } catch (...) {
        failure = std::current_exception();
    }
    if (!self || !failure) co_return;
    if (RoomService::Client().InRoom()) co_await RoomClient::Leave();
    if (!self) co_return;
    _search.reset();
    if (!cancellation.IsCancelled()) _searchGameView->Hide();  // otherwise it may show a new search
    ResetLobbyFlag();
    ReportFailure(failure);
}

void LobbyController::OnSearchStatus(const RegionRef& region, int players, int ping) {
    _searchGameView->ShowStatus(region, players, ping);
}

/// Reports a failed search or join in the chat, unless it was cancelled.
void LobbyController::ReportFailure(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const OperationCancelledError&) {
    } catch (const Room::RoomConnectFailedException& failure) {
        Journal::Info(failure.Message());  // a lost connection is not a bug
        _lobbyChat->AddErrorLine(FormatConnectFailure(failure));
    } catch (const Room::RoomOperationException& failure) {
        Journal::Info(failure.Message());  // the match may have filled up or ended in the meantime
        _lobbyChat->AddErrorLine(ErrorMessages::MessageFor(error));
    } catch (...) {
        Log::Of<LobbyController>().Error(error);
        _lobbyChat->AddErrorLine(Terms::Common::ErrorTitle().value_or("") + ": " +
                                 ErrorMessages::MessageFor(error));
    }
}

std::string LobbyController::FormatConnectFailure(const Room::RoomConnectFailedException& error) {
    const RegionRef region = RegionCatalog::SelectedRegion();
    return Format("{0} ({1}, {2}, {3}, {4})", Terms::Common::Text2(), region ? region->Code() : "-",
                  error.Server(), error.ServerAddress(), error.Cause());
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
