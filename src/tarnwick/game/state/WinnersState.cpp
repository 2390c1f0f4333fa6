#include "tarnwick/game/state/WinnersState.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/final/WinnersView.h"
#include "tarnwick/player/PlayerRowComparer.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::State {

void WinnersState::Bind(const Ref<GameController>& controller) {
    _controller = controller;
    _winnersView = controller->GetGameView()->GetView<UI::Winners::WinnersView>();
}

void WinnersState::Enter() {
    _controller->DestroyPlayer();
    ShowResult(_winnersView);
}

void WinnersState::Leave() {
    _winnersView->Hide();
}

Realtime::Table WinnersState::CreateStateProperties() {
    Realtime::Table properties = GameState::CreateStateProperties();
    RoomProps::WriteFinalPlayers(properties, RoomService::Players());
    WriteResult(properties, RankedPlayers());
    return properties;
}

RoomPlayers WinnersState::RankedPlayers() const {
    return _controller->CreatePlayerComparer()->SortByRank(RoomService::Players());
}

void WinnersState::WriteResult(Realtime::Table& properties, const RoomPlayers& ranked) {
    const auto place = [&](size_t index) { return index < ranked.size() ? ranked[index] : nullptr; };
    RoomProps::WriteWinPlayers(properties, WinPlayers(place(0), place(1), place(2)));
    RoomProps::WriteFinalWinTeam(properties, FinalWinTeam::ForTeam(PlayerProps::GetTeam(ranked[0])));
}

void WinnersState::ShowResult(const Ref<UI::Winners::WinnersView>& view) {
    const WinPlayers winners = RoomProps::GetWinPlayers(RoomService::CurrentRoom());
    view->ShowWinPlayers(winners.GetFirstPlace(), winners.GetSecondPlace(), winners.GetThirdPlace());
}

void TeamWinnersState::WriteResult(Realtime::Table& properties, const RoomPlayers& ranked) {
    const int tr = RoomProps::GetTeamScore(RoomService::CurrentRoom(), Team::Tr);
    const int ct = RoomProps::GetTeamScore(RoomService::CurrentRoom(), Team::Ct);
    if (tr == ct) {
        RoomProps::WriteFinalWinTeam(properties, FinalWinTeam::Draw());
        return;
    }
    const Team winner = tr < ct ? Team::Ct : Team::Tr;
    RoomProps::WriteFinalWinTeam(properties, FinalWinTeam::ForTeam(winner));
    const RoomPlayers winners = PlayerProps::FilterByTeam(ranked, winner, false);
    RoomProps::WriteMatchMvp(properties, winners.empty() ? nullptr : winners[0]);
}

void TeamWinnersState::ShowResult(const Ref<UI::Winners::WinnersView>& view) {
    const FinalWinTeam result = RoomProps::GetFinalWinTeam(RoomService::CurrentRoom());
    if (result.IsDraw()) return;
    const RoomPlayer best = RoomProps::GetMatchMvp(RoomService::CurrentRoom());
    view->ShowWinTeam(result.Team(), best, best ? Format(_format, best->Name()) : "");
}

}  // namespace Vornhelm::Tarnwick::Game::State
