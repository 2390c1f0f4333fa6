#pragma once

#include <map>

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "engine/input/Key.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// A column of buttons with a title. Each button may also have a key.
class PauseMenuView : public View {
    REFLECTED(PauseMenuView, View)

  public:
    void SetTitle(const std::string& title) { _titleText->SetText(title); }
    /// Adds a button below the others. If two have the same key, the later one gets it. Throws
    /// ArgumentNullError if there is no action.
    Ref<Button> AddItem(const std::string& text, const Action<>& clicked, Key key = Key::None);

  protected:
    void WhenCreated() override { _itemPrefab->GetObject()->SetActive(false); }
    void EachFrame() override;

  private:
    Ref<Label> _titleText;
    Ref<Button> _itemPrefab;
    std::map<Key, Action<>> _keyBindings;
};

}  // namespace Vornhelm::Tarnwick::Game
