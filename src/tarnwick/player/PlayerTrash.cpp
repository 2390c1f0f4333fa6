#include "tarnwick/player/PlayerTrash.h"

#include "engine/animation/Animator.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/player/BipedMap.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerTrash)

void PlayerTrash::Register(const Ref<BipedMap>& model) {
    _models.Set(model, {ComponentExtensions::GetRequiredComponent<Engine::Animator>(model),
                        ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(model),
                        model->GetTransform()->Parent()});
}

void PlayerTrash::Park(const Ref<BipedMap>& model) {
    Move(model, GetTransform(), false);
}
void PlayerTrash::Restore(const Ref<BipedMap>& model) {
    Move(model, _models.At(model).Parent, true);
}

void PlayerTrash::Move(const Ref<BipedMap>& model, const Ref<Transform>& parent, bool isShown) {
    const Entry& entry = _models.At(model);
    model->GetTransform()->SetParent(parent, false);
    entry.LodGroup->SetVisible(isShown);
    entry.Animator->SetEnabled(isShown);
}

}  // namespace Vornhelm::Tarnwick::Player
