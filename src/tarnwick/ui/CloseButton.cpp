#include "tarnwick/ui/CloseButton.h"

#include "engine/canvas/CanvasSystem.h"
#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
#include "engine/scene/World.h"
#include "tarnwick/ui/AudioManager.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(CloseButton)

void CloseButton::OnPointerClick(const PointerEvent& event) {
    if (_action) _action();
    AudioManager::Instance()->PlayClick();
}

void CloseButton::EachFrame() {
    static int lastFrame = -1;  // in which the key closed something: what lay behind that stays
    static bool endsEditing = false;
    if (Input::WasPressed(Key::Escape)) endsEditing = Input::HasTextFocus();
    if (!Input::WasReleased(Key::Escape) || !_action || endsEditing) return;
    if (lastFrame == Clock::FrameCount() || !IsWithinReach()) return;
    lastFrame = Clock::FrameCount();
    _action();
}

bool CloseButton::IsWithinReach() const {
    const Vector2 center = RectangleOf(*this).ScreenRect().Center();
    const Ref<SceneObject> hit = World::Current().System<CanvasSystem>().ObjectAt(center);
    return hit && hit->GetTransform()->IsChildOf(GetTransform());
}

}  // namespace Vornhelm::Tarnwick::UI
