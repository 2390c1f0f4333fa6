#include "tarnwick/controls/hud/PlayerStatsView.h"

#include "tarnwick/player/PlayerController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(PlayerStatsView, _hpImg, _armorImg, _hpFillImg, _armorFillImg, _hpText, _armorText, _normalColor,
       _criticalColor)

static constexpr int CriticalHealth = 20;

void PlayerStatsView::Refresh(const Ref<Player::PlayerController>& player) {
    const int health = player->Health(), armor = player->Armor();
    _hpFillImg->SetFillAmount(float(health) / 100);
    _armorFillImg->SetFillAmount(float(armor) / 100);
    _hpText->SetText(std::to_string(health));
    _armorText->SetText(std::to_string(armor));

    const Color& color = health <= CriticalHealth ? _criticalColor : _normalColor;
    _hpImg->SetColor(color);
    _hpFillImg->SetColor(color);
    _hpText->SetColor(color);
}

}  // namespace Vornhelm::Tarnwick::Controls
