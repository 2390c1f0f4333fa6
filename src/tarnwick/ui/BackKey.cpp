#include "tarnwick/ui/BackKey.h"

#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::UI {

namespace {

bool endsEditing = false;
int consumedInFrame = -1;

}  // namespace

bool BackKey::IsPending() {
    if (Input::WasPressed(Key::Escape)) endsEditing = Input::HasTextFocus();
    return Input::WasReleased(Key::Escape) && !endsEditing && consumedInFrame != Clock::FrameCount();
}

bool BackKey::IsPendingFor(const Component& button) {
    return IsPending() && UiUtils::IsReachable(button);
}

void BackKey::Consume() {
    consumedInFrame = Clock::FrameCount();
}

void BackKey::Press(const Ref<Button>& button) {
    if (!button || !button->IsInteractable() || !IsPendingFor(*button)) return;
    Consume();
    button->Clicked().Raise();
}

}  // namespace Vornhelm::Tarnwick::UI
