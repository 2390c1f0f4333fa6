#include "tarnwick/test/TestCharacaterInspector.h"

#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/player/PlayerController.h"

namespace Vornhelm::Tarnwick::Player::Test {

FIELDS(TestCharacaterInspector)

void TestCharacaterInspector::SetPlayer(const Ref<PlayerController>& player) {
    _player = player;
    player->AttachMainCamera(MainCamera);
    player->AttachFpsCamera(FpsCamera);
    player->SwitchToFpsView();
    Controls::PlayerControls::Instance()->SetPlayer(player);
}

void TestCharacaterInspector::ShowThirdPerson() {
    if (_player) _player->SwitchToTpsView();
}
void TestCharacaterInspector::ShowFirstPerson() {
    if (_player) _player->SwitchToFpsView();
}

}  // namespace Vornhelm::Tarnwick::Player::Test
