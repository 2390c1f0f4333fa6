#include "tarnwick/main/play/GameModeDialog.h"

namespace Vornhelm::Tarnwick::Main::Play {

FIELDS(GameModeDialog, _closeButton, _deathMatchButton, _defusebutton, _armsRaceButton)

void GameModeDialog::WhenCreated() {
    _closeButton->SetAction({this, &GameModeDialog::Hide});
    const Ref<Button> buttons[] = {_deathMatchButton, _defusebutton, _armsRaceButton};
    for (std::size_t i = 0; i < _handlers.size(); i++) {
        buttons[i]->Clicked().Add(Engine::Action<>(this, [this, i] {
            Hide();
            if (_handlers[i]) _handlers[i]();
        }));
    }
}

}  // namespace Vornhelm::Tarnwick::Main::Play
