#include "tarnwick/main/lobby/LobbyToolbar.h"

#include "engine/runtime/Text.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

using Terms = LocalizationTerms;

FIELDS(LobbyToolbar, _gameModeText, _levelNamesText, _lobbyTypeText, _lobbyTypeImage, _publicTypeSprite,
       _friendsTypeSprite, _privateTypeSprite)

void LobbyToolbar::WhenCreated() {
    _gameModeButton = FindButton(_gameModeText, _gameModeAction);
    _levelsButton = FindButton(_levelNamesText, _levelsAction);
    _lobbyTypeButton = FindButton(_lobbyTypeText, _lobbyTypeAction);
}

Ref<Button> LobbyToolbar::FindButton(const Ref<Label>& text, const Engine::Action<>& action) {
    const auto button = ComponentExtensions::GetRequiredComponent<Button>(text);
    button->Clicked().Add(Engine::Action<>(this, [&action] {
        if (action) action();
    }));
    return button;
}

void LobbyToolbar::ShowOptions(const std::string& gameMode, const std::vector<std::string>& levelNames,
                               LobbyType type, bool isOwner) {
    // Players in a public party cannot choose their levels.
    const bool hasLevels = !levelNames.empty() && type != LobbyType::Public;
    _gameModeText->SetText(gameMode);
    _levelNamesText->SetText(hasLevels ? Join(levelNames, ", ") : Terms::Lobby::Text3().value_or(""));
    ShowType(type);
    _levelsButton->SetInteractable(isOwner && type != LobbyType::Public);
    _lobbyTypeButton->SetInteractable(isOwner);
}

void LobbyToolbar::ShowType(LobbyType type) {
    const auto show = [this](const Terms::Text& text, const AssetRef<Sprite>& sprite) {
        _lobbyTypeText->SetText(text.value_or(""));
        _lobbyTypeImage->SetSprite(sprite);
    };
    switch (type) {
        case LobbyType::Private:
            return show(Terms::Lobby::Text2(), _privateTypeSprite);
        case LobbyType::FriendsOnly:
            return show(Terms::Lobby::Text4(), _friendsTypeSprite);
        case LobbyType::Public:
            return show(Terms::Lobby::Text5(), _publicTypeSprite);
        default:
            throw ArgumentError("there is no text for a party of type " + EnumName(type));
    }
}

void LobbyToolbar::ShowNoOptions() {
    for (const Ref<Label>& text : {_levelNamesText, _lobbyTypeText}) {
        text->SetText(Terms::Common::Text4().value_or(""));
    }
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
