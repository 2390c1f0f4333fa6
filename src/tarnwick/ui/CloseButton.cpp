#include "tarnwick/ui/CloseButton.h"

#include "engine/canvas/CanvasSystem.h"
#include "engine/scene/World.h"
#include "tarnwick/ui/AudioManager.h"
#include "tarnwick/ui/BackKey.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(CloseButton)

void CloseButton::OnPointerClick(const PointerEvent& event) {
    if (_action) _action();
    AudioManager::Instance()->PlayClick();
}

void CloseButton::EachFrame() {
    if (!BackKey::IsFree() || !_action || !IsWithinReach()) return;
    BackKey::Take();
    _action();
}

bool CloseButton::IsWithinReach() const {
    const Vector2 center = RectangleOf(*this).ScreenRect().Center();
    const Ref<SceneObject> hit = World::Current().System<CanvasSystem>().ObjectAt(center);
    return hit && hit->GetTransform()->IsChildOf(GetTransform());
}

}  // namespace Vornhelm::Tarnwick::UI
