#include "tarnwick/game/GameProfileTools.h"

#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameProfileTools, _canvas)

void GameProfileTools::Toggle() {
    if (!_canvas) {
        const Ref<SceneObject> tools = SceneObject::Find("ProfileTools");
        if (!tools) return;
        _canvas = ComponentExtensions::GetRequiredComponent<Canvas>(tools);
    }
    _canvas->SetEnabled(!_canvas->IsEnabled());
}

}  // namespace Vornhelm::Tarnwick::Game
