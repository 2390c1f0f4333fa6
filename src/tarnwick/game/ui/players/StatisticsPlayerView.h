#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

/// A player on the scoreboard. A tap offers what can be done with that player.
class StatisticsPlayerView : public View, public PointerClickListener {
    REFLECTED(StatisticsPlayerView, View)

  public:
    struct Look {
        Color background, text;
        AssetRef<Sprite> stateIcon;  // null for none
        Color stateColor;
    };
    void SetPlayer(const RoomPlayer& player, bool showsMoney, const Look& look);
    void SetClickHandler(Action<const RoomPlayer&, const PointerEvent&> handler) {
        _clickHandler = std::move(handler);
    }
    void OnPointerClick(const PointerEvent& event) override {
        if (_clickHandler) _clickHandler(_player, event);
    }

  protected:
    void WhenCreated() override;

  private:
    void ShowText(const Ref<Label>& label, const std::string& text, const Color& color);

    Ref<Image> _avatarImage, _avatarBackgroundImage, _stateImage, _badgeImage;
    Ref<Label> _nameText, _pingText, _moneyText, _killsText, _assistsText, _deathText, _scoreText;
    Ref<SceneObject> _muteState;
    Ref<View> _mvpIcon;        // one for each round in which the player was the best
    float _mvpTopMargin = 10;  // how far the name moves up for these icons

    std::optional<ViewPool<View>> _mvpIcons;
    float _nameWidth = 0;  // next to the money
    RoomPlayer _player;
    Action<const RoomPlayer&, const PointerEvent&> _clickHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics
