#include "tarnwick/game/ui/final/WinnersView.h"

#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/game/ui/players/BadgeIcon.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI::Winners {

FIELDS(WinTeamView, _titleText, _teamEmblemImage, _trEmblem, _ctEmblem, _mvpAvatar, _mvpAvatarBorderImage,
       _mvpBadgeImage, _mvpIcon, _mvpText, _ctBorderColor, _trBorderColor)
FIELDS(WinPlayersView, _titleText, _firstPlaceText, _firstPlaceAvatar, _firstPlaceAvatarBorderImage,
       _firstPlaceBadge, _ctBorderColor, _trBorderColor, _secondPlaceTitle, _thirdPlaceTitle,
       _secondPlaceText, _thirdPlaceText, _secondPlaceAvatar, _thirdPlaceAvatar)
FIELDS(WinnersView, _backgroundImage1, _backgroundImage2, _titleText, _ctBackground1Color,
       _ctBackground2Color, _trBackground1Color, _trBackground2Color, _ctTitleColor, _trTitleColor,
       _winPlayers, _winTeamView)

// --- Team ---

void WinTeamView::Show(Team team, const RoomPlayer& mvp, const std::string& mvpText) {
    Show();
    const bool isCt = team == Team::Ct;
    _titleText->SetText(
        (isCt ? LocalizationTerms::Winners::Text2() : LocalizationTerms::Winners::Text3()).value_or(""));
    _teamEmblemImage->SetSprite(isCt ? _ctEmblem : _trEmblem);

    for (const Ref<Component>& part : std::initializer_list<Ref<Component>>{
             _mvpAvatar, _mvpAvatarBorderImage, _mvpText, _mvpIcon, _mvpBadgeImage}) {
        part->GetObject()->SetActive(bool(mvp));
    }
    if (!mvp) return;
    _mvpAvatar->SetSprite(AvatarSupport::GetAvatar(mvp));
    _mvpAvatarBorderImage->SetColor(PlayerProps::IsCt(mvp) ? _ctBorderColor : _trBorderColor);
    _mvpText->SetText(mvpText);
    BadgeIcon::Show(_mvpBadgeImage, mvp);
}

// --- Players ---

void WinPlayersView::Show(const RoomPlayer& first, const RoomPlayer& second, const RoomPlayer& third) {
    if (!first) throw ArgumentNullError("there is no winner to show");
    Show();
    _titleText->SetText(LocalizationTerms::Winners::Text1().value_or(""));
    ShowPlace(first, nullptr, _firstPlaceAvatar, _firstPlaceText);
    _firstPlaceAvatarBorderImage->SetColor(PlayerProps::IsCt(first) ? _ctBorderColor : _trBorderColor);
    BadgeIcon::Show(_firstPlaceBadge, first);
    ShowPlace(second, _secondPlaceTitle, _secondPlaceAvatar, _secondPlaceText);
    ShowPlace(third, _thirdPlaceTitle, _thirdPlaceAvatar, _thirdPlaceText);
}

void WinPlayersView::ShowPlace(const RoomPlayer& player, const Ref<SceneObject>& title,
                               const Ref<Image>& avatar, const Ref<Label>& name) {
    if (title) title->SetActive(bool(player));
    avatar->GetObject()->SetActive(bool(player));
    name->GetObject()->SetActive(bool(player));
    if (!player) return;
    avatar->SetSprite(AvatarSupport::GetAvatar(player));
    name->SetText(player->Name());
}

// --- Screen ---

void WinnersView::ShowWinTeam(Team team, const RoomPlayer& mvp, const std::string& mvpText) {
    ApplyTeamColors(team);
    const Team own = PlayerProps::GetTeam(RoomService::Client().LocalPlayer());
    SetTitle(own == Team::None ? "RoundStates.Over"
             : own == team     ? "RoundStates.Text1"
                               : "RoundStates.Defeat");
    _winPlayers->Hide();
    _winTeamView->Show(team, mvp, mvpText);
    Show();
}

void WinnersView::ShowWinPlayers(const RoomPlayer& first, const RoomPlayer& second, const RoomPlayer& third) {
    ApplyTeamColors(PlayerProps::GetTeam(first));
    SetTitle(first->IsLocal() ? "RoundStates.Text1" : "RoundStates.Over");
    _winTeamView->Hide();
    _winPlayers->Show(first, second, third);
    Show();
}

void WinnersView::Hide() {
    _winPlayers->Hide();
    View::Hide();
}

void WinnersView::SetTitle(const char* term) {
    _titleText->SetText(ToUpper(LocalizationTerms::Get(term).value_or("")));
}

void WinnersView::ApplyTeamColors(Team team) {
    const bool isCt = team == Team::Ct;
    _backgroundImage1->SetColor(isCt ? _ctBackground1Color : _trBackground1Color);
    _backgroundImage2->SetColor(isCt ? _ctBackground2Color : _trBackground2Color);
    _titleText->SetColor(isCt ? _ctTitleColor : _trTitleColor);
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Winners
