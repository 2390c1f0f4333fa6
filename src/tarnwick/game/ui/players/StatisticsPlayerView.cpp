#include "tarnwick/game/ui/players/StatisticsPlayerView.h"

#include "tarnwick/game/ChatManager.h"
#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/game/ui/players/BadgeIcon.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/ui/MoneyText.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

FIELDS(StatisticsPlayerView, _avatarImage, _avatarBackgroundImage, _stateImage, _badgeImage, _nameText,
       _pingText, _moneyText, _killsText, _assistsText, _deathText, _scoreText, _muteState, _mvpIcon,
       _mvpTopMargin)

void StatisticsPlayerView::WhenCreated() {
    _mvpIcons.emplace(_mvpIcon, 20);
    _nameWidth = RectangleOf(*_nameText).Width();
}

void StatisticsPlayerView::ShowText(const Ref<Label>& label, const std::string& text, const Color& color) {
    label->SetText(text);
    label->SetColor(color);
}

void StatisticsPlayerView::SetPlayer(const RoomPlayer& player, bool showsMoney, const Look& look) {
    using Engine::ToText;
    _player = player;
    GetComponent<Image>()->SetColor(look.background);
    _avatarImage->SetSprite(AvatarSupport::GetAvatar(player));
    _avatarBackgroundImage->GetObject()->SetActive(player->IsLocal());
    _stateImage->SetEnabled(bool(look.stateIcon));
    _stateImage->SetSprite(look.stateIcon);
    _stateImage->SetColor(look.stateColor);
    BadgeIcon::Show(_badgeImage, player);
    _muteState->SetActive(ChatManager::HasInstance() && ChatManager::Instance()->IsMuted(player));

    ShowText(_nameText, player->Name(), look.text);
    ShowText(_pingText, ToText(PlayerProps::GetPing(player)), look.text);
    ShowText(_moneyText, MoneyText(PlayerProps::GetMoney(player)), look.text);
    _moneyText->GetObject()->SetActive(showsMoney);
    ShowText(_killsText, ToText(PlayerProps::GetKills(player)), look.text);
    ShowText(_assistsText, ToText(PlayerProps::GetAssists(player)), look.text);
    ShowText(_deathText, ToText(PlayerProps::GetDeaths(player)), look.text);
    ShowText(_scoreText, ToText(PlayerProps::GetScore(player)), look.text);

    const int awards = std::clamp(PlayerProps::GetMvpCount(player), 0, _mvpIcons->Capacity());
    _mvpIcons->Take(awards);
    RectTransform& name = RectangleOf(*_nameText);
    name.SetWidth(showsMoney ? _nameWidth : _nameWidth + RectangleOf(*_moneyText).Width());
    name.SetAnchoredPosition({name.AnchoredPosition().x, awards > 0 ? _mvpTopMargin : 0});
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics
