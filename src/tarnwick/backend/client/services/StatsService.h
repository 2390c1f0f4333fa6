#pragma once

#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/models/StatsStore.h"
#include "tarnwick/backend/client/remote/PlayerStatsRemoteService.h"

namespace Vornhelm::Brannic {

/// The local player's statistics. The game changes them in the store here, and `StoreStatsAsync` sends all
/// changes to the server in one call.
class StatsService : public ServiceSingleton<StatsService> {
  public:
    explicit StatsService(const std::shared_ptr<RpcSupport::RpcConnection>& connection);

    /// Null before the first sign-in; always the same store after that.
    std::shared_ptr<StatsStore> Store() const { return _store.Get(); }

    // The store's operations. They throw InvalidOperationError before the first sign-in.

    std::int32_t StatCount() const { return LoadedStore()->StatCount(); }
    bool HasPendingChanges() const { return LoadedStore()->HasPendingChanges(); }
    std::int32_t GetInt(const std::string& name) const { return LoadedStore()->GetInt(name); }
    void SetInt(const std::string& name, std::int32_t value) { LoadedStore()->SetInt(name, value); }
    void IncrementStat(const std::string& name) { LoadedStore()->IncrementStat(name); }
    float GetFloat(const std::string& name) const { return LoadedStore()->GetFloat(name); }
    void SetFloat(const std::string& name, float value) { LoadedStore()->SetFloat(name, value); }
    void UpdateAvgRateStat(const std::string& name, float value, double duration) {
        LoadedStore()->UpdateAvgRateStat(name, value, duration);
    }

    // On the server.

    /// Changes that could not be stored stay pending for the next time.
    Engine::Task<> StoreStatsAsync();
    /// The store here keeps its values until the next session.
    Engine::Task<> ResetAllStatsAsync();
    /// In the server's format: see "protocol/backend/Statistics.pb.h".
    Engine::Task<Protobuf::PlayerStats> GetPlayerStatsAsync(std::string playerId);
    Engine::Task<std::int32_t> GetNumberOfCurrentPlayersAsync();

    void Load() override;
    void RegisterListener() override;

  private:
    std::shared_ptr<StatsStore> LoadedStore() const;

    const PlayerStatsRemoteService _remote;
    Guarded<std::shared_ptr<StatsStore>> _store;
    Guarded<std::string> _playerId;  // of the player whose statistics these are
};

}  // namespace Vornhelm::Brannic
