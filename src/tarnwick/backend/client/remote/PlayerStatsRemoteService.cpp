#include "tarnwick/backend/client/remote/PlayerStatsRemoteService.h"

#include "protocol/backend/Statistics.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

PlayerStatsRemoteService::PlayerStatsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "PlayerStatsRemoteService") {}

std::optional<Protobuf::PlayerStats> PlayerStatsRemoteService::GetStats(
    const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::PlayerStats>>("getStats", token);
}

std::optional<Protobuf::PlayerStats> PlayerStatsRemoteService::GetPlayerStats(
    const std::string& playerId, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::PlayerStats>>("getPlayerStats", token, playerId);
}

void PlayerStatsRemoteService::StoreStats(const std::vector<Protobuf::StatUpdate>& stats,
                                          const std::vector<Protobuf::AchievementUpdate>& achievements,
                                          const CancellationToken& token) const {
    Invoke<void>("storeStats", token, stats, achievements);
}

void PlayerStatsRemoteService::ResetAllStats(const CancellationToken& token) const {
    Invoke<void>("resetAllStats", token);
}

std::vector<Protobuf::Stat> PlayerStatsRemoteService::GetGlobalStats(std::optional<std::int32_t> number,
                                                                     const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::Stat>>("getGlobalStats", token, number);
}

std::int32_t PlayerStatsRemoteService::GetNumberOfCurrentPlayers(const CancellationToken& token) const {
    return Invoke<std::int32_t>("getNumberOfCurrentPlayers", token);
}

}  // namespace Vornhelm::Brannic
