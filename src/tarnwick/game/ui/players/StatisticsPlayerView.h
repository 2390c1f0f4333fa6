#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

/// A player on the scoreboard.
class StatisticsPlayerView : public View {
    REFLECTED(StatisticsPlayerView, View)

  public:
    struct Look {
        Color background, text;
        AssetRef<Sprite> stateIcon;  // none for nothing
        Color stateColor;
    };
    void SetPlayer(const RoomPlayer& player, bool showsMoney, const Look& look);

  protected:
    void WhenCreated() override;

  private:
    void ShowText(const Ref<Label>& label, const std::string& text, const Color& color);

    Ref<Image> _avatarImage, _avatarBackgroundImage, _stateImage, _badgeImage;
    Ref<Label> _nameText, _pingText, _moneyText, _killsText, _assistsText, _deathText, _scoreText;
    Ref<SceneObject> _muteState;
    Ref<View> _mvpIcon;        // one for each round of which he was the best player
    float _mvpTopMargin = 10;  // makes room for them below his name

    std::optional<ViewPool<View>> _mvpIcons;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics
