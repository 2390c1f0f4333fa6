#include "tarnwick/game/ui/TeamSelectView.h"

#include "tarnwick/core/Log.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI::TeamSelect {

FIELDS(TeamSelectView, _background, _titleText, _teamActiveColor, _teamInactiveColor, _trBorderActiveColor,
       _trBorderInactiveColor, _ctBorderActiveColor, _ctBorderInActiveColor, _trButton, _ctButton, _trBorder,
       _ctBorder, _trPlayers, _ctPlayers, _trSelectButton, _ctSelectButton, _closeButton)

void TeamSelectView::Bind(const Ref<GameController>& controller) {
    if (!controller) throw ArgumentNullError("choosing a team requires a match");
    _controller = controller;
    _trButton->Clicked().Add(this, &TeamSelectView::OnTrTeamClicked);
    _ctButton->Clicked().Add(this, &TeamSelectView::OnCtTeamClicked);
    _trSelectButton->Clicked().Add(this, &TeamSelectView::OnTrSelectClicked);
    _ctSelectButton->Clicked().Add(this, &TeamSelectView::OnCtSelectClicked);
    _closeButton->SetAction({this, &TeamSelectView::OnCloseClicked});
}

void TeamSelectView::OnTrSelectClicked() {
    _controller->ChooseTeam(Team::Tr);
}
void TeamSelectView::OnCtSelectClicked() {
    _controller->ChooseTeam(Team::Ct);
}

void TeamSelectView::OnCloseClicked() {
    if (PlayerProps::HasTeam(RoomService::Client().LocalPlayer())) {
        Hide();
    } else {
        GameManager::Instance()->ConfirmExit();  // without a team, there is no match to return to
    }
}

void TeamSelectView::Show() {
    View::Show();
    _selectedTeam = PlayerProps::GetTeam(RoomService::Client().LocalPlayer());
    SetTitle("Teams.Choose");
    ShowSelectedTeam();
}

void TeamSelectView::SetTitle(const char* term) {
    _titleText->SetText(LocalizationTerms::Get(term).value_or(""));
}

void TeamSelectView::Preselect(Team team) {
    if (PlayerProps::GetTeam(RoomService::Client().LocalPlayer()) == team) return;
    const bool canJoin = _controller->CanJoinTeam(team);
    SetTitle(canJoin ? "Teams.Choose" : "Teams.Full");
    if (!canJoin) return;
    _selectedTeam = team;
    ShowSelectedTeam();
}

void TeamSelectView::ShowSelectedTeam() {
    SetTrSideActive(_selectedTeam == Team::Tr);
    SetCtSideActive(_selectedTeam == Team::Ct);
    RefreshAll();
}

void TeamSelectView::SetTrSideActive(bool active) {
    _trBorder->SetColor(active ? _trBorderActiveColor : _trBorderInactiveColor);
    _trButton->TargetGraphic()->SetColor(active ? _teamActiveColor : _teamInactiveColor);
    _trSelectButton->GetObject()->SetActive(active);
}
void TeamSelectView::SetCtSideActive(bool active) {
    _ctBorder->SetColor(active ? _ctBorderActiveColor : _ctBorderInActiveColor);
    _ctButton->TargetGraphic()->SetColor(active ? _teamActiveColor : _teamInactiveColor);
    _ctSelectButton->GetObject()->SetActive(active);
}

const std::vector<std::string>& TeamSelectView::PropertyKeys() const {
    static const std::vector<std::string> keys{PlayerProps::TeamKey};
    return keys;
}

void TeamSelectView::RefreshAll() {
    if (!IsShown()) return Log::Of<TeamSelectView>().Error("a hidden view cannot be refreshed");
    // Others may have joined the selected team, so that the player no longer can. Its button would have no
    // effect then.
    const Team own = PlayerProps::GetTeam(RoomService::Client().LocalPlayer());
    if (_selectedTeam != own && !_controller->CanJoinTeam(_selectedTeam)) {
        _selectedTeam = own;
        SetTitle("Teams.Full");
        return ShowSelectedTeam();
    }
    const RoomPlayers& all = RoomService::Players();
    RoomPlayers ct = PlayerProps::FilterByTeam(all, Team::Ct, true);
    RoomPlayers tr = PlayerProps::FilterByTeam(all, Team::Tr, true);
    if (_selectedTeam == Team::Tr) tr.push_back(RoomService::Client().LocalPlayer());
    if (_selectedTeam == Team::Ct) ct.push_back(RoomService::Client().LocalPlayer());
    _ctPlayers->SetPlayers(ct);
    _trPlayers->SetPlayers(tr);
}

}  // namespace Vornhelm::Tarnwick::Game::UI::TeamSelect
