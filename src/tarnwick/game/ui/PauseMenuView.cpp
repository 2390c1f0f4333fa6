#include "tarnwick/game/ui/PauseMenuView.h"

#include "engine/input/Input.h"
#include "tarnwick/ui/BackKey.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PauseMenuView, _titleText, _itemPrefab)

Ref<Button> PauseMenuView::AddItem(const std::string& text, const Action<>& clicked, Key key) {
    if (!clicked) throw ArgumentNullError("a menu item needs an action");
    const Ref<Button> item = Copy(_itemPrefab, _itemPrefab->GetTransform()->Parent());
    item->GetObject()->SetName(text);
    item->GetObject()->SetActive(true);
    item->GetObject()->FindInDescendants<Label>(true)->SetText(text);
    item->Clicked().Add(clicked);
    if (key != Key::None) _keyBindings.insert_or_assign(key, clicked);
    return item;
}

void PauseMenuView::EachFrame() {
    const auto bindings = _keyBindings;  // an action may add items
    for (const auto& [key, action] : bindings) {
        if (key == Key::Escape) {
            if (!BackKey::IsPendingFor(*this)) continue;  // the results of the match may cover it
            BackKey::Consume();
        } else if (!Input::WasReleased(key)) {
            continue;
        }
        action();
    }
}

}  // namespace Vornhelm::Tarnwick::Game
