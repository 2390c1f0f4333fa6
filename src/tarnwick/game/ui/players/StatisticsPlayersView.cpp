#include "tarnwick/game/ui/players/StatisticsPlayersView.h"

#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

FIELDS(StatisticsPlayersView, _normalColor, _currentColor, _deathColor, _normalTextColor, _currentTextColor,
       _deathTextColor, _deathIconColor, _deathSprite, _playerViewPrefab, _teamImage, _popupMenu)

void StatisticsPlayersView::WhenCreated() {
    _rows.emplace(_playerViewPrefab, 5);
    for (const Ref<StatisticsPlayerView>& row : _rows->Take(_rows->Capacity())) {
        row->SetClickHandler([this](const RoomPlayer& player, const PointerEvent& event) {
            _popupMenu->ShowFor(player, event.position, true);
        });
    }
    _rows->Clear();
    _teamImage->SetEnabled(false);
}

void StatisticsPlayersView::SetPlayers(const RoomPlayers& players, bool showMoney) {
    const Team ownTeam = PlayerProps::GetTeam(RoomService::Client().LocalPlayer());
    const int count = std::min(int(players.size()), _rows->Capacity());
    for (size_t i = 0; const Ref<StatisticsPlayerView>& row : _rows->Take(count)) {
        const RoomPlayer& player = players[i++];
        const bool isLocal = player->IsLocal();
        const bool isTeamMate = PlayerProps::GetTeam(player) == ownTeam;
        const bool isDead = Player::PlayerPropertyKeys::IsDead(player);
        const Color& text = isLocal ? _currentTextColor : isDead ? _deathTextColor : _normalTextColor;
        row->SetPlayer(player, isTeamMate && showMoney,
                       {.background = isLocal  ? _currentColor
                                      : isDead ? _deathColor
                                               : _normalColor,
                        .text = text,
                        .stateIcon = StateIcon(player, isDead, isTeamMate),
                        .stateColor = isDead ? _deathIconColor : text});
    }
}

AssetRef<Sprite> StatisticsPlayersView::StateIcon(const RoomPlayer& player, bool isDead,
                                                  bool isTeamMate) const {
    if (isDead) return _deathSprite;
    return isTeamMate && _stateIconProvider ? _stateIconProvider(player) : nullptr;
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics
