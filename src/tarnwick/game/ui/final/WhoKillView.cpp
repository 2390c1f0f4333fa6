#include "tarnwick/game/ui/final/WhoKillView.h"

#include "tarnwick/game/ui/players/PlayerView.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(WhoKillView, _playerView, _weaponPreview, _weaponText, _damageTakenText, _damageGivenText)

void WhoKillView::Show(const std::string& weaponName, const AssetRef<Sprite>& weaponPicture,
                       const RoomPlayer& killer, int damageTaken, int damageGiven) {
    if (weaponName.empty()) throw ArgumentNullError("the killer's weapon has no name");
    if (!weaponPicture) throw ArgumentNullError("the killer's weapon has no picture");
    if (!killer) throw ArgumentNullError("there is no killer");
    Show();
    _playerView->SetPlayer(killer);
    _weaponPreview->SetSprite(weaponPicture);
    _weaponText->SetText(weaponName);
    _damageTakenText->SetText(Engine::ToText(damageTaken));
    _damageGivenText->SetText(Engine::ToText(damageGiven));
}

}  // namespace Vornhelm::Tarnwick::Game::UI
