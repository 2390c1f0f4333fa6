#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/BackendLobby.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

using Brannic::LobbyType;

/// Says what a party plays, where, and who may join it. Its owner changes that by a tap.
class LobbyToolbar : public View {
    REFLECTED(LobbyToolbar, View)

  public:
    /// In words for the player. ArgumentError for a type that has no words.
    void ShowOptions(const std::string& gameMode, const std::vector<std::string>& levelNames, LobbyType type,
                     bool isOwner);
    /// They are not known yet.
    void ShowNoOptions();

    // --- What a tap does; nothing until it is set. That on the mode reaches members as well. ---

    const Engine::Action<>& GameModeAction() const { return _gameModeAction; }
    void SetGameModeAction(Engine::Action<> action) { _gameModeAction = std::move(action); }
    const Engine::Action<>& LevelsAction() const { return _levelsAction; }
    void SetLevelsAction(Engine::Action<> action) { _levelsAction = std::move(action); }
    const Engine::Action<>& LobbyTypeAction() const { return _lobbyTypeAction; }
    void SetLobbyTypeAction(Engine::Action<> action) { _lobbyTypeAction = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    /// The button on a text, which does what the action then is.
    Ref<Button> FindButton(const Ref<Label>& text, const Engine::Action<>& action);
    void ShowType(LobbyType type);

    Ref<Label> _gameModeText, _levelNamesText, _lobbyTypeText;  // each is a button, too
    Ref<Image> _lobbyTypeImage;
    AssetRef<Sprite> _publicTypeSprite, _friendsTypeSprite, _privateTypeSprite;

    Ref<Button> _gameModeButton, _levelsButton, _lobbyTypeButton;
    Engine::Action<> _gameModeAction, _levelsAction, _lobbyTypeAction;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
