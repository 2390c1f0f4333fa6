#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Play {

/// A game mode to choose. The card's object has the mode's name.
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

/// Lets the player choose a game mode. The dialog hides before it calls the handler.
class GameModeDialog : public View {
    REFLECTED(GameModeDialog, View)

  public:
    /// Called with the mode's name.
    void SetChosenHandler(Engine::Action<const std::string&> handler) { _chosen = std::move(handler); }

    void Show() override;

  protected:
    void WhenCreated() override;

  private:
    /// Puts the cards in one row, and shrinks it if the screen is too narrow.
    void Arrange();

    Ref<CloseButton> _closeButton;
    Ref<GameModeCard> _card;  // copied for each mode

    std::vector<Ref<GameModeCard>> _cards;
    Engine::Action<const std::string&> _chosen;
};

}  // namespace Vornhelm::Tarnwick::Main::Play
