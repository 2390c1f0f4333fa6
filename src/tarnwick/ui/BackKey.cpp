#include "tarnwick/ui/BackKey.h"

#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
#include "tarnwick/ui/UiUtils.h"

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
    return IsFree() && UiUtils::IsReachable(button);
}

void BackKey::Take() {
    takenInFrame = Clock::FrameCount();
}

void BackKey::Press(const Ref<Button>& button) {
    if (!button || !button->IsInteractable() || !IsFreeFor(*button)) return;
    Take();
    button->Clicked().Raise();
}

}  // namespace Vornhelm::Tarnwick::UI
