#include "tarnwick/ui/BackKey.h"

#include "engine/canvas/CanvasSystem.h"
#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
#include "engine/scene/World.h"

namespace Vornhelm::Tarnwick::UI {

namespace {

bool endsEditing = false;
int takenInFrame = -1;

}  // namespace

bool BackKey::IsFree() {
    if (Input::WasPressed(Key::Escape)) endsEditing = Input::HasTextFocus();
    return Input::WasReleased(Key::Escape) && !endsEditing && takenInFrame != Clock::FrameCount();
}

bool BackKey::IsFreeFor(const Component& button) {
    if (!IsFree()) return false;
    const Vector2 center = RectangleOf(button).ScreenRect().Center();
    const Ref<SceneObject> hit = World::Current().System<CanvasSystem>().ObjectAt(center);
    return hit && hit->GetTransform()->IsChildOf(button.GetTransform());
}

void BackKey::Take() {
    takenInFrame = Clock::FrameCount();
}

}  // namespace Vornhelm::Tarnwick::UI
