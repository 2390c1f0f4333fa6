#include "tarnwick/effects/camera/HighlightEffect.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/player/PlayerController.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(HighlightEffectParameters, _enemyMaterial)
FIELDS(HighlightEffect)

void HighlightEffect::WhenCreated() {
    _camera = ComponentExtensions::GetRequiredComponent<Camera>(GetObject());
    _commands = std::make_shared<CommandList>();
    _camera->AddCommands(_commands);
    _parameters = ResourceLoader::Load<HighlightEffectParameters>("Settings/HighlightEffectParameters");
}
void HighlightEffect::WhenDestroyed() {
    if (_camera) _camera->RemoveCommands(_commands);
}

void HighlightEffect::BeforeCameraDraws() {
    _commands->Clear();
    if (!_target) return;
    const Ref<SkinnedMeshRenderer>& shown = _target->CharacterLodGroup()->CurrentRenderer();
    if (shown->IsEnabled()) _commands->DrawRenderer(shown, _parameters->EnemyMaterial());
}

}  // namespace Vornhelm::Tarnwick::Effects
