#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/BackendLobby.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

using Brannic::LobbyType;

/// The party's game mode, its levels and who may join. The owner taps an entry to change it.
class LobbyToolbar : public View {
    REFLECTED(LobbyToolbar, View)

  public:
    /// Throws ArgumentError if the type has no text.
    void ShowOptions(const std::string& gameMode, const std::vector<std::string>& levelNames, LobbyType type,
                     bool isOwner);
    /// Shows that the options are not known yet.
    void ShowNoOptions();

    // --- Called on a tap, if set. GameModeAction is called for every member, not only for the owner. ---

    const Engine::Action<>& GameModeAction() const { return _gameModeAction; }
    void SetGameModeAction(Engine::Action<> action) { _gameModeAction = std::move(action); }
    const Engine::Action<>& LevelsAction() const { return _levelsAction; }
    void SetLevelsAction(Engine::Action<> action) { _levelsAction = std::move(action); }
    const Engine::Action<>& LobbyTypeAction() const { return _lobbyTypeAction; }
    void SetLobbyTypeAction(Engine::Action<> action) { _lobbyTypeAction = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    /// Returns the button on a text, and makes it call whatever the action is at the time of the click.
    Ref<Button> FindButton(const Ref<Label>& text, const Engine::Action<>& action);
    void ShowType(LobbyType type);

    Ref<Label> _gameModeText, _levelNamesText, _lobbyTypeText;  // each is on a button
    Ref<Image> _lobbyTypeImage;
    AssetRef<Sprite> _publicTypeSprite, _friendsTypeSprite, _privateTypeSprite;

    Ref<Button> _gameModeButton, _levelsButton, _lobbyTypeButton;
    Engine::Action<> _gameModeAction, _levelsAction, _lobbyTypeAction;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
