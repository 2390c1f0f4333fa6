#include "tarnwick/main/play/MatchmakingHelper.h"

#include "tarnwick/core/CoroutineAsyncBridge.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/UserEventReporter.h"

namespace Vornhelm::Tarnwick {

FIELDS(MatchmakingHelper, _regionSelectDialog, _searchGameView)

Task<RoomResult> MatchmakingHelper::Search(std::shared_ptr<RoomSearchFilter> filter,
                                           std::optional<CancellationSource> cancellationTokenSource) {
    if (!filter) throw ArgumentNullError("a search needs a filter");
    co_return co_await Run(cancellationTokenSource,
                           [=](std::string region, auto handler, CancellationToken token) {
                               return RoomClient::FindRoom(region, filter, handler, token);
                           });
}

Task<RoomResult> MatchmakingHelper::Create(std::shared_ptr<CreateRoomOptions> options,
                                           std::optional<CancellationSource> cancellationTokenSource) {
    if (!options) throw ArgumentNullError("a new room needs options");
    try {
        co_return co_await Run(cancellationTokenSource,
                               [=](std::string region, auto handler, CancellationToken token) {
                                   return RoomClient::Create(region, options, handler, token);
                               });
    } catch (...) {
        UserEventReporter::ReportRoomFailure(std::current_exception());
        throw;
    }
}

Task<RoomResult> MatchmakingHelper::Run(std::optional<CancellationSource> source, Start start) {
    const Ref<MatchmakingHelper> self(this);
    const RegionRef region = co_await ResolveRegion();
    CancellationSource cancellation = source.value_or(CancellationSource());
    _search = cancellation;
    _hasFoundRoom = false;
    _searchGameView->SetCancelAction(Engine::Action<>([cancellation]() mutable {
        cancellation.Cancel();
        RoomClient::AbortOperation();
    }));
    try {
        _searchGameView->Show();
        const auto showStatus = [view = _searchGameView](const RegionRef& server, int players, int ping) {
            view->ShowStatus(server, players, ping);
        };
        const RoomResult room = co_await start(region->Code(), showStatus, cancellation.Token());
        if (self) {
            _hasFoundRoom = true;
            co_return room;
        }
        co_await RoomClient::Leave();
        throw OperationCancelledError("the menu is gone");
    } catch (...) {
        if (_searchGameView) {
            _searchGameView->SetCancelAction(nullptr);
            _searchGameView->Hide();
        }
        throw;
    }
}

void MatchmakingHelper::WhenDestroyed() {
    _search.Cancel();
    if (!_hasFoundRoom || ServiceScreens::LeaveMatch) return;
    // The menu closes before the match has begun, for example because the player service was lost.
    Realtime::Client& client = RoomService::Client();
    if (!client.InRoom()) return;
    client.LeaveRoom();  // a mere disconnect would keep the player's place for a while
    client.Disconnect();
}

void MatchmakingHelper::StayInRoom() {
    _hasFoundRoom = true;
    _searchGameView->SetCancelAction({this, [this] { Detach(LeaveRoom()); }});
    StartRoutine(CountPlayersRoutine());
}

Routine MatchmakingHelper::CountPlayersRoutine() {
    for (; RoomService::Client().InRoom(); co_yield Wait::Seconds(0.25f)) {
        _searchGameView->SetOnlinePlayers(RoomService::Client().PlayerCount());
    }
    _searchGameView->Hide();  // also if the connection was lost
}

Task<> MatchmakingHelper::LeaveRoom() {
    StopAllRoutines();  // otherwise they could hide the view after the next search has shown it
    const Ref<SearchGameView> view = _searchGameView;
    view->SetCancelAction(nullptr);
    co_await RoomClient::Leave();
    if (view) view->Hide();
}

Task<RegionRef> MatchmakingHelper::ResolveRegion() {
    if (const RegionRef stored = RegionCatalog::SelectedRegion()) co_return stored;
    co_await _regionSelectDialog->SelectRoutine();
    const RegionRef chosen = _regionSelectDialog ? _regionSelectDialog->SelectedRegion() : nullptr;
    if (chosen) co_return chosen;
    throw OperationCancelledError("no region was chosen");
}

}  // namespace Vornhelm::Tarnwick
