#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Play {

/// A mode to choose. Its object bears the mode's name.
class GameModeCard : public View {
    REFLECTED(GameModeCard, View)

  public:
    void ShowMode(const std::string& mode);
    const Ref<Button>& GetButton() const { return _button; }

  private:
    Ref<Panel> _picture;
    Ref<Label> _name, _description;
    Ref<Button> _button;
};

/// Lets the player choose one of all modes. It hides before it says which.
class GameModeDialog : public View {
    REFLECTED(GameModeDialog, View)

  public:
    /// Gets the mode's name.
    void SetChosenHandler(Engine::Action<const std::string&> handler) { _chosen = std::move(handler); }

    void Show() override;

  protected:
    void WhenCreated() override;

  private:
    /// In one row, which becomes smaller when the screen is too narrow for it.
    void Arrange();

    Ref<CloseButton> _closeButton;
    Ref<GameModeCard> _card;  // copied for each mode

    std::vector<Ref<GameModeCard>> _cards;
    Engine::Action<const std::string&> _chosen;
};

}  // namespace Vornhelm::Tarnwick::Main::Play
