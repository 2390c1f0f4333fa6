#include "tarnwick/ui/ButtonEx.h"

#include "tarnwick/ui/AudioManager.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(ButtonEx)
FIELDS(ButtonClickPlay)

void ButtonEx::WhenCreated() {
    Super::WhenCreated();
    _label = GetObject()->FindInDescendants<Label>();
}

void ButtonEx::ShowState(TouchState state, bool instant) {
    Super::ShowState(state, instant);
    if (!_label || !GetObject()->IsActive() || Transition() != TouchTransition::ColorTint) return;
    const Color& color = Colors().Of(state);
    const float times = Colors().multiplier;
    _label->FadeTo({color.r * times, color.g * times, color.b * times, color.a * times},
                   instant ? 0 : Colors().fadeDuration);
}

void ButtonClickPlay::WhenCreated() {
    static const Action<> playClick([] { AudioManager::Instance()->PlayClick(); });
    if (const Ref<Button> button = GetComponent<Button>()) button->Clicked().Add(playClick);
}

}  // namespace Vornhelm::Tarnwick::UI
