#include "tarnwick/ui/OverlayGroups.h"

#include "engine/canvas/CanvasGroup.h"

namespace Vornhelm::Tarnwick {

void OverlayGroups::Prepare(SceneObject& screen) {
    Ref<CanvasGroup> own = screen.GetComponent<CanvasGroup>();
    if (!own) own = screen.AddComponent<CanvasGroup>();
    own->SetIgnoresParentGroups(true);
    own->SetBlocksPointer(true);
    own->SetInteractable(true);
    _groups = screen.FindAllInAncestors<CanvasGroup>();
}

void OverlayGroups::SetShown(bool shown) {
    for (const Ref<CanvasGroup>& group : _groups) {
        if (group) group->SetAlpha(shown ? 0 : 1);
    }
    if (!_groups.empty()) _groups.front()->SetAlpha(shown ? 1 : 0);
}

}  // namespace Vornhelm::Tarnwick
