#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Statistics of players and of the backend.
class PlayerStatsRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit PlayerStatsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Returns the local player's statistics.
    std::optional<Protobuf::PlayerStats> GetStats(const CancellationToken& token = {}) const;
    std::optional<Protobuf::PlayerStats> GetPlayerStats(const std::string& playerId,
                                                        const CancellationToken& token = {}) const;
    void StoreStats(const std::vector<Protobuf::StatUpdate>& stats,
                    const std::vector<Protobuf::AchievementUpdate>& achievements,
                    const CancellationToken& token = {}) const;
    void ResetAllStats(const CancellationToken& token = {}) const;
    std::vector<Protobuf::Stat> GetGlobalStats(std::optional<std::int32_t> number,
                                               const CancellationToken& token = {}) const;
    std::int32_t GetNumberOfCurrentPlayers(const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
