#include "tarnwick/backend/client/services/StatsService.h"

#include "protocol/backend/Statistics.pb.h"
#include "tarnwick/backend/client/services/PlayerStatusService.h"

namespace Vornhelm::Brannic {

StatsService::StatsService(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection), _remote(connection) {}

void StatsService::Load() {
    const auto stats = _remote.GetStats();
    if (!stats) throw Engine::ArgumentNullError("the backend answered without statistics");
    if (const auto store = Store()) {
        store->Load(*stats);
    } else {
        _store.Set(std::make_shared<StatsStore>(*stats));
    }
}

void StatsService::RegisterListener() {
    // The local player is only known now that every service has loaded. Pending changes of the previous
    // player must not overwrite this player's statistics.
    const auto service = PlayerStatusService::Instance();
    const auto player = service ? service->LocalPlayer() : nullptr;
    if (!player) return;  // the client is shutting down
    const std::string playerId = player->Id();
    const bool isSame =
        _playerId.Change([&](std::string& present) { return std::exchange(present, playerId) == playerId; });
    const auto store = LoadedStore();
    if (isSame || !store->HasPendingChanges()) return;
    store->ClearPendingUpdates(store->GetPendingUpdates());
    Load();
}

std::shared_ptr<StatsStore> StatsService::LoadedStore() const {
    auto store = Store();
    if (!store) throw Engine::InvalidOperationError("the statistics have not been loaded");
    return store;
}

Engine::Task<> StatsService::StoreStatsAsync() {
    return RunAsync([this] {
        const auto store = LoadedStore();
        const auto updates = store->GetPendingUpdates();
        _remote.StoreStats(updates, {});
        store->ClearPendingUpdates(updates);
    });
}

Engine::Task<> StatsService::ResetAllStatsAsync() {
    return RunAsync([this] { _remote.ResetAllStats(); });
}

Engine::Task<Protobuf::PlayerStats> StatsService::GetPlayerStatsAsync(std::string playerId) {
    return RunAsync([=, this] {
        const auto stats = _remote.GetPlayerStats(playerId);
        if (!stats) throw Engine::ArgumentNullError("the backend has no statistics of player " + playerId);
        return *stats;
    });
}

Engine::Task<std::int32_t> StatsService::GetNumberOfCurrentPlayersAsync() {
    return RunAsync([this] { return _remote.GetNumberOfCurrentPlayers(); });
}

}  // namespace Vornhelm::Brannic
