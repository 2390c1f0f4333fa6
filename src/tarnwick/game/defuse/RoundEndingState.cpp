#include "tarnwick/game/defuse/RoundEndingState.h"

#include <algorithm>
#include <ranges>

#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/defuse/DefuseController.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/game/ui/final/WinnersView.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/bomb/BombManager.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

using Player::PlayerPropertyKeys;

void RoundEndingState::Bind(const Ref<GameController>& controller) {
    _controller = controller.As<DefuseController>();
    _teamStats = controller->GetGameView()->GetView<TeamGameStatsView>();
    _winnersView = controller->GetGameView()->GetView<UI::Winners::WinnersView>();
}

void RoundEndingState::Enter() {
    const WinTeam result = RoomProps::GetWinTeam(RoomService::CurrentRoom());
    _controller->PayRoundReward(result.GetWinTeam());
    _teamStats->SetTimeVisible(false);
    // Do this last: if it fails, everybody still gets their money.
    const RoomPlayer& mvp = result.GetMvpPlayer();
    _winnersView->ShowWinTeam(result.GetWinTeam(), mvp, GetMvpText(mvp, MvpReason(result.GetMvpCode())));
}

void RoundEndingState::Leave() {
    _winnersView->Hide();
}

// --- The result ---

Realtime::Table RoundEndingState::CreateStateProperties() {
    Realtime::Table properties = GameState::CreateStateProperties();
    WriteWinTeam(properties, DecideRound());
    return properties;
}

WinTeam RoundEndingState::DecideRound() const {
    const auto bomb = Inventory::Bomb::BombManager::Instance();
    const auto win = [](Team team, const RoomPlayer& mvp, MvpReason reason) {
        return WinTeam(team, mvp, uint8_t(reason));
    };
    const RoomPlayers& players = RoomService::Players();
    const bool isCtEliminated = PlayerProps::IsTeamEliminated(players, Team::Ct);
    const Team winner = isCtEliminated ? Team::Tr : Team::Ct;
    if (_controller->IsBombPlantedInTime()) {
        if (bomb->IsDefused()) return win(Team::Ct, bomb->Defuser(), MvpReason::DefusingBomb);
        const RoomPlayers guards = PlayerProps::FilterByTeam(players, Team::Ct, false);
        if (guards.empty()) return win(Team::Tr, nullptr, MvpReason::None);
        // Find out whether the bomb has killed the last guard, or the raiders had done so before.
        const double lastDeath =
            std::ranges::max(guards | std::ranges::views::transform(&PlayerPropertyKeys::DeathTime));
        if (!isCtEliminated || (bomb->IsExploded() && lastDeath > bomb->ExplosionTime())) {
            return win(Team::Tr, bomb->Planter(), MvpReason::PlantingBomb);
        }
    }
    return win(winner, GetBestPlayer(winner), MvpReason::MostEliminations);
}

void RoundEndingState::WriteWinTeam(Realtime::Table& properties, const WinTeam& result) {
    RoomProps::WriteTeamPoint(properties, result.GetWinTeam());
    RoomProps::WriteConsecutiveLoss(properties, TeamExtensions::Opposite(result.GetWinTeam()));
    RoomProps::WriteWinTeam(properties, result);
    if (result.GetMvpPlayer()) PlayerProps::AddMvp(result.GetMvpPlayer());
}

// --- The most valuable player ---

int RoundMvpComparer::Compare(const RoomPlayer& x, const RoomPlayer& y) {
    const auto values = [](const RoomPlayer& player) {
        return std::tuple(PlayerProps::GetRoundKills(player), PlayerProps::GetRoundAssists(player),
                          player->ActorNumber());
    };
    const auto order = values(x) <=> values(y);
    return order < 0 ? -1 : order > 0 ? 1 : 0;
}

RoomPlayer RoundEndingState::GetBestPlayer(Team team) {
    RoomPlayers players = PlayerProps::FilterByTeam(RoomService::Players(), team, false);
    // Players who joined in the middle of the round have only watched it.
    const double start = RoomProps::GetRoundStartTime(RoomService::CurrentRoom());
    std::erase_if(players, [=](const RoomPlayer& player) {
        return PlayerPropertyKeys::IsDead(player) && PlayerPropertyKeys::DeathTime(player) < start;
    });
    const auto best = std::ranges::max_element(players, [](const RoomPlayer& x, const RoomPlayer& y) {
        return RoundMvpComparer::Compare(x, y) < 0;
    });
    return best == players.end() ? nullptr : *best;
}

std::string RoundEndingState::GetMvpText(const RoomPlayer& player, MvpReason reason) {
    using Terms = LocalizationTerms::Defuse;
    if (!player || reason == MvpReason::None) return "";
    const auto text = [&](const LocalizationTerms::Text& term) {
        return Format(term.value_or("{0}"), Engine::EmbeddedName(player->Name()));
    };
    if (reason == MvpReason::PlantingBomb) return text(Terms::Text2());
    if (reason == MvpReason::DefusingBomb) return text(Terms::Text3());
    if (reason == MvpReason::MostEliminations) {
        // A round can be won by waiting, so the best player may not have killed anybody.
        return PlayerProps::GetRoundKills(player) > 0 ? text(Terms::Text1()) : player->Name();
    }
    throw OutOfRangeError(Format("unknown reason for the most valuable player: {0}", int(reason)));
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
