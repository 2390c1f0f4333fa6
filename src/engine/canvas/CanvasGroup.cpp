#include "engine/canvas/CanvasGroup.h"

#include "engine/canvas/Touchable.h"

namespace Engine {

FIELDS(CanvasGroup, _alpha, _isInteractable, _blocksPointer, _ignoresParentGroups)

void CanvasGroup::WhenCreated() {
    RectangleOf(*this)._group = this;
}
void CanvasGroup::WhenDestroyed() {
    RectangleOf(*this)._group = nullptr;
}
void CanvasGroup::WhenEnabled() {
    Touchable::RefreshBelow(*GetObject());
}
void CanvasGroup::WhenDisabled() {
    Touchable::RefreshBelow(*GetObject());
}

void CanvasGroup::SetInteractable(bool isInteractable) {
    if (isInteractable == _isInteractable) return;
    _isInteractable = isInteractable;
    Touchable::RefreshBelow(*GetObject());
}
void CanvasGroup::SetIgnoresParentGroups(bool ignores) {
    if (ignores == _ignoresParentGroups) return;
    _ignoresParentGroups = ignores;
    Touchable::RefreshBelow(*GetObject());
}

bool CanvasGroup::AllowInteraction(const SceneObject& object) {
    for (const Ref<CanvasGroup>& group : object.FindAllInAncestors<CanvasGroup>()) {
        if (!group->IsEnabled()) continue;
        if (!group->_isInteractable) return false;
        if (group->_ignoresParentGroups) break;
    }
    return true;
}

}  // namespace Engine
